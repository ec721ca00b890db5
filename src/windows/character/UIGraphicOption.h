#pragma once

#include "ui/J8UIBase.h"

#include <array>

class ChildBinder;
class CJ8UIButton;
class CJ8UIScrollBar;

// How the game is drawn. Levels and switches count from "Apply" on; the sliders show at once what they do.
// What has not been applied is dropped with the window.
class CUIGraphicOption : public CJ8UIBase
{
public:
    CUIGraphicOption() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr size_t kQualityCount = 6;
    static constexpr size_t kLevelCount = 3;
    static constexpr size_t kSwitchCount = 6;
    static constexpr size_t kSliderCount = 4;

    void BindQualities(const ChildBinder& bind);
    void BindSwitches(const ChildBinder& bind);
    void BindSliders(const ChildBinder& bind);
    void ReadFromSettings();
    void SelectLevel(size_t quality, int level);
    void ToggleOption(size_t index);
    void SaveOptions();
    void RestoreDefaults();

    std::array<std::array<CJ8UIButton*, kLevelCount>, kQualityCount> m_levelButtons{};
    std::array<int, kQualityCount> m_levels{};
    std::array<CJ8UIBase*, kSwitchCount> m_boxes{};
    std::array<CJ8UIBase*, kSwitchCount> m_ticks{};
    std::array<bool, kSwitchCount> m_on{};
    std::array<CJ8UIScrollBar*, kSliderCount> m_sliders{};
};
