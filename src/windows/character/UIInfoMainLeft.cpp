#include "windows/character/UIInfoMainLeft.h"

#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/MyPlayer.h"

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

void CUIInfoMainLeft::ShowWindow(InfoButton button, bool on)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::AutoHunting: ui.GetUIAuto2()->SetVisible(on && !IsMyPlayerDead()); break;
    case InfoButton::Guild:
        ui.GetUIMunpaSimple_ex()->SetVisible(on);
        if (!on && ui.IsAnyVisible<CUIDonation>())
            ui.HideExisting<CUIDonation>();
        break;
    case InfoButton::Master: ui.GetUIMasterInfo()->SetVisible(on); break;
    case InfoButton::Inventory:
        if (ui.GetInventory()->IsVisible() != on)
            ui.GetInventory()->SetVisible(on);
        DockCharacterWindow();
        break;
    default: ToggleCharacterWindow();
    }
}

// It goes by whether it is open, whatever the button says.
void CUIInfoMainLeft::ToggleCharacterWindow()
{
    CUICharacterInfo& window = *g_pUIHandler->GetUICharacterInfo();
    const bool show = !window.IsVisible();
    if (show && window.GetPage() == CharacterPage::Transient)
        window.SetPage(CharacterPage::Character);
    window.SetVisible(show);
    DockCharacterWindow();
    StoreToggle(InfoButton::Character, show);
}
