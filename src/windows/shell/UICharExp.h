#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;
class J8UIProgress;

// How far the local player has come in its level: ten segments along the bottom of the screen.
class CUICharExp : public CJ8UIBase
{
public:
    CUICharExp();

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr int kSegmentCount = 10;

    void ToggleTextAt(Point point);
    void Update(int64_t experience, int64_t next);
    void ShowPercentage(int64_t gained, int64_t needed);

    int64_t m_i64ShownExp = 0;
    int64_t m_i64ShownNext = 0;
    std::array<J8UIProgress*, kSegmentCount> m_pExpBar{};
    CJ8UIString* m_pStrExp = nullptr;
    bool m_bTextVisible;  // by the settings
};
