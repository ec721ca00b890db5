// What the client holds back until the server answers, when the server does not.
#include "net/EntryWait.h"
#include "net/commands/SessionCommands.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIInitiate.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIChamhap.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/ExitCountdown.h"
#include "world/Trade.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// In the messages below this id appears as 6500, since 101 is 0x65 and the low byte comes first.
constexpr int kSora = 101;
constexpr int32_t kNameTag = 11063;

class Holds : public testing::Test
{
protected:
    // The body runs after world and ui have been initialised, although they are declared further
    // down. Whatever adding the player sends is dropped, so that a test sees only its own
    // requests.
    Holds()
    {
        world.AddPlayer(kSora, TestWorld::Near(1, 1));
        world.TakeRequests();
    }

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

TEST_F(Holds, TwoQuickClicksAskOnceAndSilenceLetsThePlayerAskAgain)
{
    world.Receive("D0 02 0A000000 01000000");
    CUIItemPetRename& rename = *ui.GetUIItemPetRename();
    const struct
    {
        const char* what;
        // Start of the requests to be counted, so that others sent in the same frames do not
        // disturb the number.
        const char* command;
        std::function<void()> open;
        const char* button;
        const char* refusal = "";
    } cases[] = {
        {"a vote", "D003",
         [&] {
             ui.GetUISurvey()->SetMode(CUISurvey::Mode::Question);
             world.Click("btnselect1");
         },
         "btnvote"},
        {"a pet's name", "",
         [&] {
             g_pMyPlayer->UpdateInvenItem(ItemAt(10, sample_item::kFox));
             g_pMyPlayer->UpdateInvenItem(ItemAt(11, kNameTag));
             rename.SetPet(ItemAt(10, sample_item::kFox), ItemAt(11, kNameTag));
             rename.SetVisible(true);
             for (const char* edit : {"EDIT_CHANGE", "EDIT_CONFIRM"})
                 rename.GetChildByID<CJ8UIEdit>(edit)->SetString("Rex");
             // This press is still preparation: what it sends is dropped before the counting
             // starts, and the loop then presses the button of the same name again.
             world.Click("BTN_CONFIRM");
         },
         "BTN_CONFIRM", "CE 01 4208"},
    };
    for (const auto& [what, command, open, button, refusal] : cases)
    {
        open();
        world.TakeRequests();
        // The first click must send one request and the second none, with no answer and no waiting
        // in between.
        for (const size_t sent : {1, 0})
        {
            world.Click(button);
            EXPECT_EQ(world.TakeRequests(command).size(), sent) << what;
        }
        // A refusal has to lift the hold at once, before the clock is moved. The click that
        // follows sets a new hold, and it is this one that the silence below must end.
        if (*refusal)
        {
            world.Receive(refusal);
            world.Click(button);
            EXPECT_EQ(world.TakeRequests(command).size(), 1u) << what << " after a refusal";
        }
        // No answer comes for the last request; the time that passes is all that can release the
        // button.
        world.GetClock().Advance(6);
        world.Click(button);
        EXPECT_EQ(world.TakeRequests(command).size(), 1u) << what;
        ui.CloseOpenWindows();
    }
}

TEST_F(Holds, APictureUsesUpOneFireworkHoweverLateThatIsLaunched)
{
    constexpr int32_t kRocket = 14053;
    g_pMyPlayer->AddInvenItem(ItemAt(12, kRocket, 9));
    ui.GetUIBoom()->SetFirework(*g_pMyPlayer->GetInvenItem(12));
    // Each number is what one call of SendPicture may send. The launch is reported before the
    // first and the fourth round only. The two rounds between try again after 1.2 and 2.4 and stay
    // held, so waiting alone does not free the next picture.
    for (const size_t sent : {1, 0, 0, 1})
    {
        // The body is 12 + 2 + 1 + 32 + 104 = 151 bytes of zero, written as 302 hex digits.
        if (sent == 1)
            world.Receive("72 09 0700" + std::string(2 * (12 + 2 + 1 + 32 + 104), '0'));
        ui.GetUIBoom()->SendPicture();
        EXPECT_EQ(world.TakeRequests("7209").size(), sent);
        world.RunFor(1.2);
    }
}

TEST_F(Holds, ATradeThatNeverOpensMakesWayForTheNext)
{
    world.Receive("53 01 0A00 6500");
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302016500"));
    world.RunFor(10.5);
    // After the silence the client itself sends 530300 with the partner's id, without any click.
    EXPECT_THAT(world.TakeRequests("53"), ElementsAre("5303006500"));
    // The same invitation again: it can raise a question only if the trade that was accepted
    // before no longer counts.
    world.Receive("53 01 0A00 6500");
    EXPECT_NE(world.MessageBoxText(), "");
}

TEST_F(Holds, AnInitiationThatIsNeverAnsweredIsForgotten)
{
    CUIInitiate& hub = *ui.GetUIInitiate();
    hub.Invite(kSora);
    world.GetClock().Advance(101);
    world.Frames(2);
    // Takes away the first invitation, so that the one found below must come from the second call.
    world.TakeRequests();
    hub.Invite(kSora);
    EXPECT_THAT(world.TakeRequests("A5"), ElementsAre("A5016500"));

    hub.SetVisible(false);
    // Now the other side invites and is accepted, but nothing begins. That must lapse as well,
    // after a much shorter wait than an invitation of one's own, or the last Invite would send
    // nothing.
    world.Receive("A5 01 0A00 6500");
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests("A5"), ElementsAre("A502016500"));
    world.RunFor(10.5);
    hub.Invite(kSora);
    EXPECT_THAT(world.TakeRequests("A5"), ElementsAre("A5016500")) << "that never began";
}

TEST_F(Holds, TheWayOutIsOpenWhileAPortalIsUnansweredAndThePortalIsGivenUp)
{
    // Sets the waiting state directly, with no portal request sent. While it lasts SendCommand
    // returns false for a party request but still lets the one for leaving the game through.
    g_EntryWait.awaitsAnswer = true;
    g_EntryWait.AwaitPortal();
    EXPECT_FALSE(SendCommand(Request(Command::Party)));
    EXPECT_TRUE(SendCommand(Request(Command::Session, SessionSub::LeaveGame)));
    world.RunFor(2);
    EXPECT_NE(world.MessageBoxText(), "");
    // The notice seen after 2 is gone after 11 in all, and with it the block on other commands.
    world.RunFor(9);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_TRUE(SendCommand(Request(Command::Party)));
}

TEST_F(Holds, WhoRefusesThePriceOfARevivalChoosesAgain)
{
    CUIWarpMenu& menu = *ui.GetUIWarpMenu();
    g_pMyPlayer->ForcedStop();
    ASSERT_TRUE(world.RunUntil([] { return g_pMyPlayer->IsDyingOrDead(); }));
    menu.SetVisible(true);
    menu.SetVisible(true);
    menu.SetReady(true, 0);
    world.Click("Button_0");
    world.TakeRequests();
    // The first two answers carry a price, E803000000000000 being 1000 in eight bytes with the
    // lowest first; the third carries none. The button is not pressed again between them, so each
    // answer by itself must leave the menu open for a new choice.
    for (const char* answer : {"57 30 0A00 E803000000000000", "57 30 0000 E803000000000000", "57 30 D107"})
    {
        world.Receive(answer);
        g_pMsgBox->Close(BoxAnswer::Cancel);
        world.Frames();
        EXPECT_TRUE(menu.IsVisible()) << answer;
        EXPECT_NE(menu.GetChildByID("Button_0")->GetState(), UIState::Disabled) << answer;
    }
    // The loop takes no requests, so this covers all three answers: two refusals of a price, and
    // nothing for the answer without one.
    EXPECT_THAT(world.TakeRequests("57"), ElementsAre("57300001", "57300001")) << "one for each price";

    // Who is revived by somebody else, before the question or after it, pays nothing.
    world.Receive("57 30 0A00 E803000000000000");
    // Revived while the question is open: the refusal must go out although nobody closes the box.
    // A price that comes after the revival is refused at once, without a box.
    g_pMyPlayer->Revive();
    world.Frames();
    EXPECT_THAT(world.TakeRequests("57"), ElementsAre("57300001"));
    world.Receive("57 30 0A00 E803000000000000");
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests("57"), ElementsAre("57300001"));
}

TEST_F(Holds, AMixingTryIsKeptUntilItHasBeenPlayedAndTheNextFollows)
{
    // Asks the button anew at each call, so the same name serves before and after every step.
    const auto isLit = [&] { return ui.GetUIAlramButton()->HasAlarm(AlarmKind::MixGame); };
    world.Receive("A2 06 3C000000");
    world.Receive("A2 04");
    EXPECT_TRUE(isLit());
    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::MixGame);
    EXPECT_TRUE(ui.GetUIChamhap()->IsVisible());
    EXPECT_FALSE(isLit());
    // Closing the window before Button_Mix is pressed gives the try back, and the alarm lights
    // again.
    ui.HideExisting<CUIChamhap>();
    EXPECT_TRUE(isLit()) << "closed unused";

    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::MixGame);
    world.Click("Button_Mix");
    world.Receive("A2 04");  // another one while the bowl turns
    world.RunFor(3);
    world.Click("Button_Stop");
    // The polling also takes the requests away, so the result counts as sent once A20004 has been
    // seen. The test stops here if it never comes, since the answer below would make no sense.
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("A20004").empty(); }));
    world.Receive("A2 03");
    ASSERT_TRUE(world.RunUntil([this] { return !ui.IsAnyVisible<CUIChamhap>(); }));
    // Two tries were given and one is played, so the one that arrived during play is still due.
    EXPECT_TRUE(isLit());

    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::MixGame);
    world.Click("Button_Mix");
    world.RunFor(3);
    world.Click("Button_Stop");
    // This time no A2 03 is delivered, and the window must close all the same. Both tries are now
    // used up, so the alarm stays dark until the late message lights it.
    ASSERT_TRUE(world.RunUntil([this] { return !ui.IsAnyVisible<CUIChamhap>(); }));
    EXPECT_FALSE(isLit());
    world.Receive("A2 05 01");
    EXPECT_TRUE(isLit()) << "won, but told late";
}

TEST_F(Holds, SilenceKeepsNobodyInTheCashShopOrInTheGame)
{
    world.Receive("64 01 0A00");
    world.TakeRequests();
    world.Click("btn_close");
    world.Press(TestClient::Key::Escape);
    // The button and the key both ask to leave, yet one request goes out. The shop stays open
    // while the answer is awaited and closes without it in the end.
    EXPECT_THAT(world.TakeRequests("6402"), ElementsAre("6402"));
    EXPECT_TRUE(ui.IsAnyVisible<CUIZazaCashNew>());
    world.RunFor(5.5);
    EXPECT_FALSE(ui.IsAnyVisible<CUIZazaCashNew>());

    // Starts the countdown from the present moment without going through the menu. When it ends
    // the client asks the server first and keeps running; with no answer it must stop by itself.
    g_ExitCountdown = {ExitKind::LeaveGame, GetElapsedTime()};
    ASSERT_TRUE(world.RunUntil([this] { return !world.TakeRequests("0906").empty(); }));
    EXPECT_TRUE(world.IsRunning());
    EXPECT_TRUE(world.RunUntil([this] { return !world.IsRunning(); }));
}
}  // namespace
