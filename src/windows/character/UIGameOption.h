#pragma once

#include "ui/J8UIBase.h"

#include <array>

class ChildBinder;
class CJ8UIScrollBar;

// Switches for how the game is played, and the volumes. The switches count from "Apply" on; the volumes are
// heard at once. What has not been applied is dropped with the window.
class CUIGameOption : public CJ8UIBase
{
public:
    CUIGameOption() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr size_t kSwitchCount = 9;

    void AddOptionRow(const ChildBinder& bind, int index);
    void ReadFromSettings();
    void DropChanges();
    void ToggleOption(size_t index);
    void SetVolumeFromSlider(int slider);
    void SaveOptions();
    void RestoreDefaults();

    std::array<bool, kSwitchCount> m_on{};
    std::array<CJ8UIBase*, kSwitchCount> m_ticks{};
    std::array<CJ8UIScrollBar*, 2> m_volumes{};  // effects, music
};
