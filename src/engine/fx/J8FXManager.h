#pragma once

#include "data/J8TableBase.h"
#include "data/rows/EffectRows.h"
#include "engine/fx/J8FXBundle.h"

#include <functional>
#include <memory>
#include <vector>

// Starts, ticks and draws the effects of the effect table. A handle is never given out twice, so one
// that is kept after its effect has ended finds nothing. FXRef wraps one.
class CJ8FXManager
{
public:
    CJ8FXManager();
    CJ8FXManager(const CJ8FXManager&) = delete;
    CJ8FXManager& operator=(const CJ8FXManager&) = delete;
    ~CJ8FXManager();

    // Deletes every running effect.
    void Release();

    // Null for number 0 and, with a log line, for one that the table lacks. The bundle is the manager's
    // and may be gone after the next Tick: keep its handle, not the pointer.
    CJ8FXBundle* TriggerFX(int32_t number, const Vector3& position, const Vector3* direction = nullptr);
    // False when the handle's effect is not running.
    bool StopFX(int32_t handle, bool immediate = false);
    CJ8FXBundle* GetFX(int32_t handle) const;
    const FXTableRow* FindRow(int32_t number) const { return m_table.Find(number); }
    size_t GetCount() const { return m_running.size(); }

    void Tick();
    void Render();

    // Loads every effect of the table, so that none is read during play. `showProgress` gets the loading
    // screen's percentage: once at the end with `singleReport`, else every half second.
    void PreloadAll(bool singleReport, const std::function<void(int percent)>& showProgress);

private:
    // The handle is kept here too, so that a search need not visit the bundles on its way.
    struct Running
    {
        int32_t handle;
        std::unique_ptr<CJ8FXBundle> bundle;
    };

    J8TableBase<FXTableRow> m_table;
    std::vector<Running> m_running;  // by rising handle
    int32_t m_lastHandle = 0;
};

inline CJ8FXManager* g_pFXManager = nullptr;
