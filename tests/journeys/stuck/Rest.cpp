// How a player ends whatever has begun.

#include "data/TableMgr.h"
#include "sandbox/server/Script.h"
#include "tests/journeys/stuck/Abilities.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/events/UIAuto2.h"
#include "windows/events/UIBoardGame.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/quest/UIQuestion.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/AutoHunt.h"
#include "world/player/MyPlayer.h"

namespace never_stuck
{
namespace
{
using platform::Key;

// In place of what stands there.
void TypeInto(Player& player, std::string_view edit, const CJ8UIBase& window, std::string_view text)
{
    // The click gives the field the focus and End puts the cursor behind the text, so that the
    // Backspaces reach all of it. The length is read once, before the text begins to shrink.
    player.ClickButton(edit, &window);
    player.client.Press(Key::End);
    for (size_t i = window.GetChildByID<CJ8UIString>(edit)->GetString().size(); i > 0; --i)
        player.client.Press(Key::Backspace);
    player.client.Type(text);
}

// With a no, where there is one.
void AnswerQuestions(Player& player)
{
    // Looks for the box again before the second button, as the first click may have closed it.
    for (const std::string_view button : {"Button_Center", "Button_Cancel"})
        if (g_pMsgBox->IsVisible())
            player.ClickButton(button, g_pMsgBox);
    if (const CJ8UIBase* password = g_pUIHandler->IfVisible<CUIAutoPassword>())
    {
        // The window shows the very text that it wants typed, so it is copied from there.
        TypeInto(player, "edit_password", *password,
                 password->GetChildByID<CJ8UIString>("text_password")->GetString());
        player.ClickButton("button_accept", password);
    }
    // Escape closes none of these.
    const std::pair<const CJ8UIBase*, std::string_view> windows[] = {
        {g_pUIHandler->IfVisible<CUIPartyInvite>(), "Button_1"},
        {g_pUIHandler->IfVisible<CUIMunpa_Recommend>(), "Button_1"},
        {g_pUIHandler->IfVisible<CUIZazaCashNew>(), "btn_close"},
        {g_pUIHandler->IfVisible<CUIMunpaInvenRental>(), "Button_Cancel"},
        {g_pUIHandler->IfVisible<CUIQuestInfo>(), "Button_Close"},
    };
    // Windows that are not showing stand in the list as null.
    for (const auto& [window, button] : windows)
        if (window)
            player.ClickButton(button, window);
    if (const CJ8UIBase* riddle = g_pUIHandler->IfVisible<CUIQuestion>())
    {
        TypeInto(player, "Edit_Reply", *riddle, "42");
        player.ClickButton("Button_Qs", riddle);
    }
}

// Hunting by itself goes on until the player ends it.
bool StopsHunting(Player& player)
{
    return player.Until(
        6, [] { return !g_AutoHunt.running; },
        [&] {
            // Until acts once before it looks. Without this check the start button, which also
            // ends the hunt, would begin a new one.
            if (!g_AutoHunt.running)
                return;
            // While the chat line is open, H would be written into it.
            if (g_pUIHandler->IsChatInputActive())
                player.client.Press(Key::Escape);
            if (!g_pUIHandler->IsAnyVisible<CUIAuto2>())
                player.client.Press(Key::H);
            // If the window has not opened yet, the next try comes 0.7 seconds later.
            player.ClickButton("Btn_Start", g_pUIHandler->IfVisible<CUIAuto2>());
        });
}

// At the board no key closes a window, and others may lie over its buttons.
void GiveUpBoardGame(Player& player)
{
    if (!g_pUIHandler->IsAnyVisible<CUIBoardGame>())
        return;
    // The list is made once, so visibility is asked again before each button: an earlier click may
    // have closed the window. Windows that were open from the start are left alone.
    for (const CJ8UIBase* window : Player::OpenWindows())
        for (const std::string_view button :
             {"Button_Cancel", "btn_close", "Btn_AutoEnd", "Button_Close", "Button_Exit"})
            if (!player.IsUsual(*window) && window->IsVisible())
                player.ClickButton(button, window);
    // It may cover the whole board, and its pages have buttons of the same name.
    if (const CJ8UIBase* character = g_pUIHandler->IfVisible<CUICharacterInfo>())
        player.client.Click(*character->GetChildByID("Button_0"));
    for (const std::string_view button : {"Button_Lose", "Button_Close"})
        if (const CJ8UIBase* game = g_pUIHandler->IfVisible<CUIBoardGame>())
        {
            // The buttons of the game are of no use while something lies over them, so it comes to
            // the front in both rounds. The box that asks for confirmation is answered right
            // after.
            player.BringToFront(*game);
            player.ClickButton(button, game);
            player.ClickButton("Button_OK", g_pMsgBox);
        }
}

bool ComesBackToLife(Player& player)
{
    constexpr double kLongestWait = 25;
    // Must return here, since Until would act at least once and press Escape for somebody who is
    // alive.
    if (!g_pMyPlayer->IsDyingOrDead())
        return true;
    return player.Until(
        kLongestWait, [] { return !g_pMyPlayer->IsDyingOrDead(); },
        [&] {
            AnswerQuestions(player);
            GiveUpBoardGame(player);
            for (int press = 0; press < 2; ++press)  // the first puts down what a click has picked up
                player.client.Press(Key::Escape);
            // The menu may come up only some time after death, which is why the tries go on for up
            // to 25 seconds.
            if (const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUIWarpMenu>())
                player.ClickButton("Button_0", menu);
        });
}

bool StandsUp(Player& player)
{
    return player.Until(
        6, [] { return !g_pMyPlayer->m_bMeditating; },
        [&] {
            // A player who stands already gets no key.
            if (g_pMyPlayer->m_bMeditating)
                player.client.Press(Key::Z);
        });
}
}  // namespace

void CalmDown(Player& player)
{
    stand_in::Visit visit = player.Visit();
    // The dead stay dead here, and ComesBackToLife takes them through the menu as a player would.
    if (!visit.IsDead())
        visit.character.hpLost = 0;
    SendVitals(visit);
    // Figures that are still provoked could kill the player again while the steps that follow are
    // under way.
    for (auto& [sid, figure] : visit.scene.figures)
        figure.provoked = false;
    constexpr uint8_t kStateEnds = 3;
    // Ends all states of the table, whether the player has them or not, so nobody needs to keep
    // count of what was begun.
    for (const BuffTableRow& state : g_pTableMgr->buffs)
        visit.Send(stand_in::Body(stand_in::kTimedState).U8(kStateEnds).I32(state.id));
}

// Escape closes one thing after another and opens the system menu once nothing is left to close.
// So the menu's appearance is the proof that all else is shut, and the menu is then closed itself.
bool ClosesEverything(Player& player)
{
    const auto isMenuOpen = [] { return g_pUIHandler->IsAnyVisible<CUISystemMenu>(); };
    const auto closesMenu = [&] {
        return player.Until(
            3, [&] { return !isMenuOpen(); },
            [&] {
                AnswerQuestions(player);
                if (const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUISystemMenu>())
                    player.ClickButton("Button_5", menu);
                // Asked again after the click, for an Escape after the menu has closed would open
                // it once more.
                if (isMenuOpen())  // behind something
                    player.client.Press(Key::Escape);
            });
    };
    const auto isDone = [&] { return isMenuOpen() && !g_pMsgBox->IsVisible(); };
    // The menu is closed before as well, or one that was open from the start would pass for the
    // proof at once.
    return closesMenu() && player.Until(10, isDone, [&] {
        AnswerQuestions(player);
        GiveUpBoardGame(player);
        player.client.Press(Key::Escape);
    }) && closesMenu();
}

std::string ComesToRest(Player& player, Dice& dice)
{
    constexpr double kQuietSeconds = 8;
    constexpr int kLeavesPercent = 30;

    // From here on the server answers plainly, and GiveOwed hands out what it still held back. The
    // quiet seconds let all that arrive before anything is judged.
    player.answers.manner = Manner::Done;
    player.LetGo();
    player.client.MoveMouse({512, 300});
    player.answers.GiveOwed();
    player.client.RunFor(kQuietSeconds);
    // The player's own choice, or the end of a visit: nothing is lost.
    if (!player.IsInWorld())
        return "";
    // Nothing of the last visit may be left in the next one.
    if (dice.Happens(kLeavesPercent) && !player.ComeBack())
        return "come back from the list of characters";

    player.SendGuestsAway();
    // The order matters: the guests go and the rest calm down before the player revives, and
    // hunting ends before the windows are closed, because ending it opens one.
    CalmDown(player);
    if (!ComesBackToLife(player))
        return "come back to life";
    if (!StopsHunting(player))
        return "stop hunting";
    if (!ClosesEverything(player))
        return "close the windows";
    player.client.RunFor(1);
    // An empty string means that the player is at rest; otherwise it names what could not be done.
    // Standing up comes last, when no window is left to take the key.
    return StandsUp(player) ? "" : "stand up";
}

}  // namespace never_stuck
