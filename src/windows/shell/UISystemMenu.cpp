/*
 * Offers the options, three ways out and a way back into the game. The ways out all end in Choose,
 * which notes the kind of exit and the time in g_ExitCountdown, sends the quick slots to be saved
 * and closes the menu. Nothing here carries out the exit itself.
 */
#include "windows/shell/UISystemMenu.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/Texts.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "windows/character/UIOption.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"

namespace
{
constexpr int32_t kTextServerList = 11;
constexpr int32_t kTextCharacters = 12;
constexpr int32_t kTextTitle = 26;
constexpr int32_t kTextOptions = 115;
constexpr int32_t kTextLeaveGame = 186;
constexpr int32_t kTextResume = 187;

// Zones with these menu kinds have no character selection to go back to.
constexpr int32_t kKindsWithoutCharacterSelect[] = {1, 2};
}  // namespace

bool CUISystemMenu::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUISystemMenu");
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));

    const ChildBinder menu = bind.Optional();
    menu.Button("Button_1").Caption(GetUIString(kTextOptions)).OnClick([this] { OpenOptions(); });
    menu.Button("Button_2").Caption(GetUIString(kTextCharacters)).OnClick([this] {
        ChooseCharacterSelect();
    });
    menu.Button("Button_3").Caption(GetUIString(kTextServerList)).OnClick([this] {
        Choose(ExitKind::ToLogin);
    });
    menu.Button("Button_4").Caption(GetUIString(kTextLeaveGame)).OnClick([this] { ChooseLeaveGame(); });
    menu.Button("Button_5").Caption(GetUIString(kTextResume)).OnClick([this] { Close(); });
    return true;
}

void CUISystemMenu::SetVisible(bool visible)
{
    // Only opening the menu hides the other windows; closing it does not bring them back.
    if (visible)
        HideWindows(while_open::kClosesForMenu);
    CJ8UIBase::SetVisible(visible);
}

void CUISystemMenu::OpenOptions()
{
    g_pUIHandler->GetUIOption()->SetVisible(true);
    Close();
}

void CUISystemMenu::ChooseCharacterSelect()
{
    // Without a current zone the click does nothing and the menu stays open. A zone of menu kind 2
    // leads to the login, one of kind 3 to the character selection.
    if (const ZoneTableRow* zone = GetCurrentZone())
        Choose(std::ranges::count(kKindsWithoutCharacterSelect, zone->menuKind) > 0
                   ? ExitKind::ToLogin
                   : ExitKind::ToCharacterSelect);
}

void CUISystemMenu::ChooseLeaveGame()
{
    WriteLog("Game Exit");
    Choose(ExitKind::LeaveGame);
}

void CUISystemMenu::Choose(ExitKind kind)
{
    // This replaces the whole record, so quickSlotsSaved has to be set after it.
    g_ExitCountdown = {kind, GetElapsedTime()};
    // SendSlots returns false if the bar is not known yet or the request did not go out, and the
    // slots then count as saved at once. After a request that was sent, the flag starts as false.
    g_ExitCountdown.quickSlotsSaved = !g_pUIHandler->GetUIQuickSlot()->SendSlots(QuickSlotSub::Save);
    Close();
}
