#pragma once

#include "ui/J8UIBase.h"

#include <array>

class J8UIProgress;

// Shows how far the local player's cast has come. The player keeps the time; the bar only reads it.
class CUICastingBar : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "ui\\ui_cast.uif";

    enum class Mode
    {
        Cast = 0,
        Appraisal = 1,
    };

    ~CUICastingBar() override;

    // A cast of no length is not shown.
    void Start(float seconds, Mode mode);
    Mode GetMode() const { return m_byMode; }

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    J8UIProgress& Bar(Mode mode) const { return *m_apProgress[static_cast<size_t>(mode)]; }
    void PlaceLight();
    void StopSound();

    std::array<J8UIProgress*, 2> m_apProgress{};
    CJ8UIBase* m_pLight = nullptr;  // rides along the bar of an appraisal
    int m_hCastSound = -1;
    Mode m_byMode = Mode::Cast;
};
