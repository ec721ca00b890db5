#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CUIMenuSlot;

enum class StateButton
{
    Run = 0,
    LightStep = 1,
    AttackRepeat = 2,
    Meditation = 3,  // only shows
};

// The switches for how the local player moves and attacks. The hotkeys work them too.
class CUIMyStateButton : public CJ8UIBase
{
public:
    CUIMyStateButton();

    // Lays the pictures that the bottom-menu table names over the buttons.
    void LoadMenuSlots();
    void SetButtonState(StateButton button, bool on);
    bool IsOn(StateButton button) const { return m_bState[static_cast<size_t>(button)]; }
    void SetTooltip(StateButton button, std::string_view text);

    void OnStateClick(StateButton button);
    // Between walking and running. A forced switch is made even while the player is on the move.
    void OnButton0(bool forced);
    // Into the light step and out of it.
    void ToggleMoveMode(bool forced);
    // Between single and repeated attacks.
    void OnButton2();
    // Draws the weapon or sheathes it.
    void RequestStateToggle();

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr size_t kButtonCount = 4;

    void RunAfterLightStep(bool forced);
    void LeaveLightStep();
    void EnterLightStep();
    // Lights one of the two buttons for moving.
    void ShowPace(StateButton lit);

    std::array<bool, kButtonCount> m_bState{};
    std::array<CJ8UIBase*, kButtonCount> m_pIcon{};
    std::array<UIPtr<CUIMenuSlot>, kButtonCount> m_pMenuSlot;
};
