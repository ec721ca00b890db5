#include "windows/character/UIInfoMainLeft.h"

#include "ui/WindowId.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextFirstLabel = 768;

bool IsMyPlayerDead()
{
    return g_pMyPlayer && g_pMyPlayer->GetLifeState() == LifeState::Dead;
}

void DockCharacterWindow()
{
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    if (CUICharacterInfo* character = g_pUIHandler->IfVisible<CUICharacterInfo>();
        character && bag.IsVisible())
        character->PlaceNextTo(bag, ui_side::kLeft | ui_side::kCentreY);
}

void ShowCharacterWindow(bool show)
{
    CUICharacterInfo& window = *g_pUIHandler->GetUICharacterInfo();
    if (show && window.GetPage() == CharacterPage::Transient)
        window.SetPage(CharacterPage::Character);
    window.SetVisible(show);
    DockCharacterWindow();
}
}  // namespace

CUIInfoMainLeft::CUIInfoMainLeft() : CUIInfoPanel("CUIInfoMainLeft", InfoButton::AutoHunting, kTextFirstLabel)
{}

void CUIInfoMainLeft::SetInfo(InfoButton button, bool on)
{
    if (button == InfoButton::Inventory && IsMyPlayerDead())
        return;
    if (button == InfoButton::Character && g_pUIHandler->IsWindowVisible(WindowId::ItemShop))
        g_pUIHandler->HideExisting<CUIItemShop>();
    CUIInfoPanel::SetInfo(button, on);
}

// The donations take the place of the guild's window.
bool CUIInfoMainLeft::IsOn(InfoButton button) const
{
    const CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::AutoHunting: return ui.IsAnyVisible<CUIAuto2>();
    case InfoButton::Guild: return ui.IsAnyVisible<CUIMunpaSimple_ex, CUIDonation>();
    case InfoButton::Master: return ui.IsAnyVisible<CUIMasterInfo>();
    case InfoButton::Inventory: return ui.GetInventory()->IsVisible();
    case InfoButton::Character: return ui.IsAnyVisible<CUICharacterInfo>();
    default: return false;
    }
}

void CUIInfoMainLeft::ShowWindow(InfoButton button, bool on)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::AutoHunting: return ui.GetUIAuto2()->SetVisible(on && !IsMyPlayerDead());
    case InfoButton::Guild: ui.GetUIMunpaSimple_ex()->SetVisible(on); return ui.HideVisible<CUIDonation>();
    case InfoButton::Master: return ui.GetUIMasterInfo()->SetVisible(on);
    case InfoButton::Inventory:
        if (ui.GetInventory()->IsVisible() != on)
            ui.GetInventory()->SetVisible(on);
        return DockCharacterWindow();
    default: return ShowCharacterWindow(on);
    }
}
