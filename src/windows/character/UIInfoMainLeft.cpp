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

// It goes by whether it is open, whatever the button says.
void ToggleCharacterWindow()
{
    CUICharacterInfo& window = *g_pUIHandler->GetUICharacterInfo();
    const bool show = !window.IsVisible();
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

CJ8UIBase& CUIInfoMainLeft::WindowOf(InfoButton button) const
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::AutoHunting: return *ui.GetUIAuto2();
    case InfoButton::Guild: return *ui.GetUIMunpaSimple_ex();
    case InfoButton::Master: return *ui.GetUIMasterInfo();
    case InfoButton::Inventory: return *ui.GetInventory();
    default: return *ui.GetUICharacterInfo();
    }
}

void CUIInfoMainLeft::ShowWindow(InfoButton button, bool on)
{
    CJ8UIBase& window = WindowOf(button);
    switch (button)
    {
    case InfoButton::AutoHunting: window.SetVisible(on && !IsMyPlayerDead()); break;
    case InfoButton::Guild:
        window.SetVisible(on);
        if (!on && g_pUIHandler->IsAnyVisible<CUIDonation>())
            g_pUIHandler->HideExisting<CUIDonation>();
        break;
    case InfoButton::Inventory:
        if (window.IsVisible() != on)
            window.SetVisible(on);
        DockCharacterWindow();
        break;
    case InfoButton::Character: ToggleCharacterWindow(); break;
    default: window.SetVisible(on);
    }
}
