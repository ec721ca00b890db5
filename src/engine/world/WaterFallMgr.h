#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/world/WaterFall.h"

#include <vector>

// The waterfalls and streams of a zone (".flw").
class CWaterFallMgr : public CJ8FileObject
{
public:
    CWaterFallMgr();
    CWaterFallMgr(const CWaterFallMgr&) = delete;
    CWaterFallMgr& operator=(const CWaterFallMgr&) = delete;
    ~CWaterFallMgr() override;

    void Release() override;
    // A zone need not have the file: without it, or with a damaged one, the manager is empty.
    bool Load(std::string_view fileName);
    bool Load(LoadContext& file) override;

    void Tick();
    // After the opaque world. Leaves the device's states as they were.
    void Render() const;

    void SetVisible(bool visible) { m_visible = visible; }
    size_t GetCount() const { return m_strips.size(); }

private:
    std::vector<CWaterFall> m_strips;
    bool m_visible = true;
};

// The manager that was made last, for as long as it lives.
inline CWaterFallMgr* g_pWaterFallMgr = nullptr;
