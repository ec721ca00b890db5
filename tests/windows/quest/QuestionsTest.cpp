/*
 * Drives the riddle, survey, server move and killer search windows from the outside: server
 * messages go in as hex bytes, clicks and keys act on the windows, and the requests that come out
 * are compared as hex text. Each test gets its own world from the fixture, while order counts
 * within a test, because a reply acts on the state that earlier messages and clicks have left.
 * TakeRequests is also used to empty the list, so that a later comparison sees just what follows
 * it. Multi-byte numbers in the messages are little-endian: 11000000 is 17.
 */
#include "base/Random.h"
#include "data/TableMgr.h"
#include "settings/Account.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIScrollBar.h"
#include "ui/UIMsgBox.h"
#include "windows/community/UIFriendList.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/quest/UIQuestion.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/ServerList.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Questions : public testing::Test
{
protected:
    // Closing the box just records the answer with it; the frames that follow let the window that
    // asked act on it, so requests can be read straight afterwards.
    void AnswerBox(BoxAnswer answer)
    {
        g_pMsgBox->Close(answer);
        world.Frames();
    }

    // Must stay above ui: members are initialised in the order of declaration, and ui dereferences
    // a global pointer that needs the world to exist first.
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

TEST_F(Questions, ARiddleTakesThreeAnswers)
{
    // The operands are 17 and 25, so the two texts joined read 1725 and the right answer is 42,
    // which is 2A in the request.
    CUIQuestion& window = *ui.GetUIQuestion();
    // Types a text, double-clicks the button and hands back the riddle requests that this caused.
    // A double click stands for an impatient player and must still give one request at most.
    const auto answer = [&](std::string_view text) {
        window.GetChildByID<CJ8UIEdit>("Edit_Reply")->SetString(text);
        world.DoubleClick(*window.GetChildByID("Button_Qs"));
        return world.TakeRequests("72");
    };
    world.Receive("72 05 11000000 19000000");
    EXPECT_EQ(TextOf(window, "Text_Q1") + TextOf(window, "Text_Q2"), "1725");
    // The riddle has just appeared, so even a correct answer is ignored until about a second has
    // passed.
    EXPECT_THAT(answer("42"), IsEmpty()) << "the click was on its way to something else";
    world.RunFor(1);
    // A trailing space does not spoil the number, and an empty field counts as 0. The second press
    // in each round comes before the server's reply and must send nothing.
    for (const auto& [text, request] : {std::pair{"42 ", "7206002A000000"}, {"", "72060000000000"}})
    {
        EXPECT_THAT(answer(text), ElementsAre(request));
        EXPECT_THAT(answer(""), IsEmpty()) << "a press too many would be a wrong answer";
        world.Receive("72 06 01");
        EXPECT_TRUE(window.IsVisible());
    }
    // The third answer goes by the Enter key instead of the button. Its rejection is the third in
    // a row, and that closes the window.
    window.SetEditFocus(true);
    window.GetChildByID<CJ8UIEdit>("Edit_Reply")->SetString("7");
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(world.TakeRequests("72"), ElementsAre("72060007000000"));
    world.Receive("72 06 01");
    EXPECT_FALSE(window.IsVisible());
    // A new riddle starts the count again: one rejection leaves it open, where a count carried
    // over from before would have closed it. The reply 00 closes it at once.
    world.Receive("72 05 11000000 19000000");
    world.Receive("72 06 01");
    EXPECT_TRUE(window.IsVisible());
    world.Receive("72 06 00");
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Questions, ARiddleWithoutAnAnswerLeavesTheEnterKeyToOthers)
{
    using Key = TestClient::Key;
    // The riddle is open but its field stays empty, so the digit and the Enter belong to the
    // keypad. The request carries 5 as an eight-byte amount.
    world.Receive("72 05 11000000 19000000");
    ui.GetUIChrInventory2()->SetVisible(true);
    ui.GetUICalculation()->Ask(*ui.GetUIChrInventory2(), KeypadMode::Withdraw);
    for (const Key key : {Key::Digit5, Key::Enter})
        world.Press(key);
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests("63"), ElementsAre("63020500000000000000"));
}

// The friend list keeps the key from the chat, and does nothing with it.
TEST_F(Questions, AnEnterFromBeforeARiddleDoesNotSendItsFirstDigit)
{
    ui.GetUIFriendList()->SetVisible(true);
    world.Press(TestClient::Key::Enter);
    world.Receive("72 05 11000000 19000000");
    world.RunFor(1);
    world.Click("Image_QS");
    world.Type("42");
    // These frames give an Enter left over from before the riddle the chance to act on the typed
    // digits. The answer may go out only after the new press, and then as 42 and not as 4.
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests("72"), IsEmpty());
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(world.TakeRequests("72"), ElementsAre("7206002A000000"));
}

TEST_F(Questions, TheQuickRiddleEndsAfterTwentySeconds)
{
    world.Receive("72 10 01000000 02000000");
    world.RunFor(19.5);
    // Half a second is left here, and the label shows whole seconds rounded down, hence 0 while
    // nothing has been sent yet.
    EXPECT_THAT(world.TakeRequests("7211"), IsEmpty());
    EXPECT_EQ(TextOf(*ui.GetUIQuestion(), "Text_Time"), "0");
    world.RunFor(2);
    // Running out of time answers by itself with the number 0. The byte before the number is 1
    // here, while typed answers to the slow riddle carry 0 there.
    EXPECT_THAT(world.TakeRequests("7211"), ElementsAre("72110100000000"));
    EXPECT_FALSE(ui.GetUIQuestion()->IsVisible());

    // However many have run out, the next may be answered wrongly twice.
    for (int late = 0; late < 2; ++late)
        world.Receive("72 11 01");
    // If the two late rejections still counted, the next one would be the third and would close
    // this riddle.
    world.Receive("72 10 01000000 02000000");
    world.Receive("72 11 01");
    EXPECT_TRUE(ui.GetUIQuestion()->IsVisible());
}

TEST_F(Questions, ADarkNumberGetsOneBrightComponent)
{
    CUIQuestion& window = *ui.GetUIQuestion();
    // The script fixes the random numbers. The first colour draws 10, 20, 30, which is too dark,
    // so its middle component is raised from 20 to 9D, or 157. The second draws 129, 130, 5 and
    // stays as it is, 81 82 05.
    Random::Script({10, 20, 30, 129, 130, 5, 7, 1, 3});
    window.Ask(CUIQuestion::Family::Slow, 1, 2);
    EXPECT_EQ(window.GetChildByID<CJ8UIString>("Text_Q1")->GetColor(), 0xFF0A9D1E);
    EXPECT_EQ(window.GetChildByID<CJ8UIString>("Text_Q2")->GetColor(), 0xFF818205);
}

TEST_F(Questions, ASurveyIsOpenedByItsAlarmAndTakesOneVote)
{
    CUISurvey& window = *ui.GetUISurvey();
    const auto hasAlarm = [&] { return ui.GetUIAlramButton()->HasAlarm(AlarmKind::Survey); };
    g_strAccount = "mira";
    world.Receive("D0 02 0A000000 01000000");
    EXPECT_TRUE(hasAlarm());
    EXPECT_FALSE(window.IsVisible());

    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::Survey);
    EXPECT_FALSE(hasAlarm());
    // Voting without a choice sends nothing, and leaving without a vote brings the alarm back, so
    // the survey can be opened again later.
    world.Click("btnvote");
    EXPECT_THAT(world.TakeRequests("D0"), IsEmpty());
    world.Click("btnexit");
    EXPECT_TRUE(hasAlarm());

    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::Survey);
    world.Click("btnselect3");
    world.Click("btnselect2");
    // The opinion is typed before the survey is announced anew, and it still arrives with the
    // vote: the request ends in 04 and the four letters of More.
    window.GetChildByID<CJ8UIEdit>("editOpinion")->SetString("More");
    world.Receive("D0 02 0A000000 01000000");  // a new one
    world.Click("btnselect2");
    world.Click("btnvote");
    // The account mira goes out in capitals, as 4D495241. Towards the end come survey 10, choice 2
    // and the opinion with its length in front.
    EXPECT_THAT(world.TakeRequests("D0"),
                ElementsAre("D003044D495241044D495241010000000A00000002044D6F7265"));
    world.Click("btnexit");
    EXPECT_FALSE(hasAlarm());
}

TEST_F(Questions, ASurveysResultsArePercentagesOfAllVotes)
{
    CUISurvey& window = *ui.GetUISurvey();
    const auto shares = [&] {
        return TextOf(window, "strvalue1") + TextOf(window, "strvalue2") + TextOf(window, "strvalue3");
    };
    world.Receive("D0 02 0A000000 01000000");
    // After the survey's number and one more value come five counts and then the total. Counts of
    // 1, 1 and 2 out of 4 give 25, 25 and 50 percent.
    world.Receive("D0 04 0A000000 01000000 01000000 02000000 00000000 00000000 04000000");
    EXPECT_EQ(shares(), "25%25%50%");
    EXPECT_EQ(window.GetChildByID<J8UIProgress>("prg3")->GetValue(), 50);
    // It is too late for this player to vote.
    world.Click("btnexit");
    EXPECT_FALSE(ui.GetUIAlramButton()->HasAlarm(AlarmKind::Survey));
    // With no votes at all the total is 0, so the shares must come out as 0% without a division.
    world.Receive("D0 04 0A000000 01000000 00000000 00000000 00000000 00000000 00000000");
    EXPECT_EQ(shares(), "0%0%0%");

    // A zero in the second number means that there is nothing to vote on: the open window closes,
    // and neither an alarm nor a message box appears.
    world.Receive("D0 02 0A000000 00000000");
    EXPECT_FALSE(window.IsVisible());
    EXPECT_FALSE(ui.GetUIAlramButton()->HasAlarm(AlarmKind::Survey));
    EXPECT_EQ(world.MessageBoxText(), "");
}

TEST_F(Questions, ASurveyTakesThePlaceOfTheOneThatIsStillOpen)
{
    // These texts form survey 20: the line with the survey's own number is the question, and the
    // numbers that follow it, 21 and 22, are its answers. With two answers there is no third
    // button.
    for (const char* line : {"14000000 01'A'", "15000000 01'B'", "16000000 01'C'"})
        world.Receive("D5 01 " + std::string(line) + " 00000000 00");
    world.Receive("D0 02 0A000000 01000000");  // it has a third answer
    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::Survey);
    // This choice belongs to survey 10. It must not survive into survey 20, where the first vote
    // has to find nothing chosen.
    world.Click("btnselect3");
    world.Receive("D0 02 14000000 01000000");
    EXPECT_FALSE(world.Find("btnselect3"));
    world.Click("btnvote");
    EXPECT_THAT(world.TakeRequests("D0"), IsEmpty()) << "nothing has been chosen yet";
    world.Click("btnselect2");
    world.Click("btnvote");
    EXPECT_THAT(world.TakeRequests("D0"), testing::SizeIs(1));
    world.Click("btnexit");
    EXPECT_FALSE(ui.GetUIAlramButton()->HasAlarm(AlarmKind::Survey));
}

TEST_F(Questions, TheServersOwnSurveyTextsComeFirst)
{
    CUISurvey& window = *ui.GetUISurvey();
    // The text is Wh~ and the number after it is item 3001, the reward. No notice of the survey
    // has come, yet these lines are enough to raise the alarm.
    world.Receive("D5 01 0A000000 03 57687E B90B0000 01");
    for (const char* choice : {"0B", "0C", "0D", "0E", "0F", "10"})  // one more than there are lines
        world.Receive("D5 01 " + std::string(choice) + "000000 01 61 00000000 01");
    EXPECT_TRUE(ui.GetUIAlramButton()->HasAlarm(AlarmKind::Survey));
    window.SetMode(CUISurvey::Mode::Question);
    EXPECT_EQ(TextOf(window, "strsubtitle"), "Wh~");
    EXPECT_EQ(TextOf(window, "strselect5"), "a");
    // Looks for the reward by its type among the window's children, since it has to notice the
    // absence of an icon as well.
    const auto hasReward = [&] {
        return std::ranges::any_of(window.GetChildren(), [](const CJ8UIBase* child) {
            return dynamic_cast<const CUIItemIcon*>(child) != nullptr;
        });
    };
    EXPECT_TRUE(hasReward());

    // The fifth answer has no votes, but its line and its bar are still shown in the results.
    world.Receive("D0 04 0A000000 01000000 00000000 00000000 00000000 00000000 01000000");
    EXPECT_EQ(TextOf(window, "str2_5"), "a");
    EXPECT_TRUE(window.GetChildByID("prg5")->IsVisible());

    // The question of survey 20 names item 0, so the icon of the reward before it has to go.
    world.Receive("D5 01 14000000 01 61 00000000 01");
    EXPECT_FALSE(hasReward());

    // The one that is asked counts, and not the one whose texts came last. It leaves the open results alone.
    world.Receive("D5 01 15000000 01 62 00000000 01");
    // Taken before the notice, so that the comparison after it shows whether the open results were
    // touched. Switching to the question then shows the texts of survey 10 and not the b that came
    // last.
    const std::vector<std::string> results = ShownTexts(window.GetRegion());
    world.Receive("D0 02 0A000000 01000000");
    EXPECT_EQ(ShownTexts(window.GetRegion()), results);
    window.SetMode(CUISurvey::Mode::Question);
    EXPECT_EQ(TextOf(window, "strsubtitle") + TextOf(window, "strselect1"), "Wh~a");
}

constexpr int32_t kFerryPass = 10012;

TEST_F(Questions, AMoveToAnotherServerNeedsItsRequirementsAndAYes)
{
    for (const int16_t id : {0, 1, 3})
        g_ServerGroups[0].servers[id].name = "Server " + std::to_string(id);
    CUIItemServerMove& window = *ui.GetUIItemServerMove();
    g_pMyPlayer->AddInvenItem(ItemAt(0x0123, kFerryPass));
    window.AskServers(ItemAt(0x0123, kFerryPass));
    EXPECT_THAT(world.TakeRequests("8D"), ElementsAre("8D01"));
    world.Receive("8D 02 00 01 01 00 01 00");
    world.Click("Btn_SelectServer");
    // In the list, and not the chosen one above it.
    const auto press = [&](std::string_view name) {
        const CJ8UIString* option = nullptr;
        for (const CJ8UIBase* child : window.GetChildren())
            if (const auto* text = dynamic_cast<const CJ8UIString*>(child); text && text->GetString() == name)
                option = text;
        ASSERT_TRUE(option);
        world.Click(*option);
    };
    press("Server 3");
    // The request carries the server's own id, 3, and not its place among the three named ones.
    EXPECT_THAT(world.TakeRequests("8D"), ElementsAre("8D0303"));

    // Two answers to two choices in quick succession do not add up.
    const CJ8UIScrollBar& scrollBar = *window.GetChildByID<CJ8UIScrollBar>("Scroll");
    world.Receive("8D 04 00 00 00 00 00 00 00 00");
    const int64_t hidden = scrollBar.GetMaxPos();
    world.Receive("8D 04 00 00 00 00 00 00 00 00");
    EXPECT_EQ(scrollBar.GetMaxPos(), hidden);

    const struct
    {
        const char* reply;
        // Whether the player ticks the confirmation before pressing OK. The first case meets the
        // requirements but lacks the tick; the second has the tick but fails the last requirement.
        bool ticked;
        bool asks;
    } kCases[] = {
        {"8D 04 01 01 01 01 00 01 01 01", false, false},
        {"8D 04 01 01 01 01 00 01 01 00", true, false},
        {"8D 04 01 01 01 01 02 01 01 01", true, true},  // the faction does not count
    };
    for (const auto& c : kCases)
    {
        world.Click("Btn_SelectServer");
        press("Server 1");
        world.Receive(c.reply);
        if (c.ticked)
            world.Click("Image_check_base");
        world.Click("OK");
        EXPECT_EQ(world.MessageBoxText() != "", c.asks) << c.reply;
    }
    // The question does not say which server it is about.
    world.Click("Btn_SelectServer");
    // The last case left its question open. Choosing another server has to take it away, or a yes
    // would be given for a server that the player did not have in mind.
    press("Server 3");
    EXPECT_EQ(world.MessageBoxText(), "");
    world.Click("Btn_SelectServer");
    press("Server 1");
    world.Receive(kCases[2].reply);
    world.Click("Image_check_base");
    world.Click("OK");
    // Empties the list of the requests that the choices made, so that the move alone is compared:
    // server 1, then slot 0x0123 with its low byte first.
    world.TakeRequests("8D");
    AnswerBox(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests("8D"), ElementsAre("8D05012301"));
}

TEST_F(Questions, KillersAreFoundForAFeeAndTheLastOneIsFirst)
{
    CUIKillerSearch& window = *ui.GetUIKillerSearch();
    g_pMyPlayer->m_iLevel = 10;
    // One short of the fee of 250,000, so the later click on the search button must not even ask.
    g_pMyPlayer->m_llMoney = 249'999;
    world.Receive("2F F2 00");
    EXPECT_FALSE(window.IsVisible());
    // Each record holds an id, a name, month, day, hour and minute, and a count that the fee
    // depends on. The list comes oldest first and is shown in reverse, so B with id 2 stands in
    // row 2.
    world.Receive("2F F2 04 01000000 01 41 01 02 03 04 00000000  02000000 01 42 01 02 03 04 03000000"
                  "  03000000 01 43 01 02 03 04 00000000  04000000 01 44 01 02 03 04 00000000");
    EXPECT_TRUE(window.IsVisible());
    EXPECT_EQ(TextOf(window, "name0") + TextOf(window, "name1") + TextOf(window, "name2"), "DCB");
    EXPECT_EQ(TextOf(window, "time0"), "01-02 03:04");
    EXPECT_EQ(TextOf(window, "coord0") + TextOf(window, "zone0") + TextOf(window, "server0"), "");

    world.Click("button2");
    EXPECT_EQ(world.MessageBoxText(), "");
    g_pMyPlayer->m_llMoney = 250'000;
    world.Click("button2");
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("250"));
    AnswerBox(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests("2F"), ElementsAre("2FF302000000"));
    world.Click("button2");
    EXPECT_EQ(world.MessageBoxText(), "") << "the fee is about to rise";

    // The reply raises the count of B from 3 to 4, and with it the fee from 250 to 300 thousand.
    // The two floats are 100 and 200, the coordinates.
    world.Receive("2F F3 0000 02000000 01 42 15000000 01000000 02 0000C842 00004843 04000000");
    g_pMyPlayer->m_llMoney = 1'000'000;
    world.Click("button2");
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("300"));
    AnswerBox(BoxAnswer::Cancel);
    EXPECT_EQ(TextOf(window, "coord2"), "(100,200)");
    EXPECT_EQ(TextOf(window, "zone2"), "Willow Valley");
    EXPECT_EQ(TextOf(window, "server2"), "2. channel");
    EXPECT_EQ(window.GetChildByID("mark2")->GetChildren().size(), 1u);

    world.Click("delete0");
    AnswerBox(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests("2F"), ElementsAre("2FF404000000"));
    // Row 0 was D with id 4. Once the server confirms the deletion, the others move up by one.
    world.Receive("2F F4 04000000");
    EXPECT_EQ(TextOf(window, "name0") + TextOf(window, "name1") + TextOf(window, "name2"), "CBA");

    // Nothing else would open it again.
    g_pLifeEntityMgr->SetActionOf(g_pMyPlayer->GetSID(), {ActionType::Die});
    // The menu for the fallen appears some time after the death, so the test runs until it is
    // there. Both windows must then be usable side by side, without overlapping.
    ASSERT_TRUE(world.RunUntil([this] { return ui.IsAnyVisible<CUIWarpMenu>(); }));
    EXPECT_TRUE(window.IsVisible());
    EXPECT_TRUE(window.GetRegion().Intersection(ui.GetUIWarpMenu()->GetRegion()).IsEmpty());
}
}  // namespace
