#pragma once

#include "ui/J8UIBase.h"
#include "world/player/StateLights.h"

#include <array>

class CUIMenuSlot;

// The switches for how the local player moves and attacks. The hotkeys work them too.
class CUIMyStateButton : public CJ8UIBase
{
public:
    CUIMyStateButton();

    // Lays the pictures that the bottom-menu table names over the buttons.
    void LoadMenuSlots();
    void SetTooltip(StateButton button, std::string_view text);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static void OnStateClick(StateButton button);

    StateLights m_shown;
    std::array<CJ8UIBase*, StateLights::kCount> m_pIcon{};
    std::array<UIPtr<CUIMenuSlot>, StateLights::kCount> m_pMenuSlot;
};
