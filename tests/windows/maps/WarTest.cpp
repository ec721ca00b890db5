/*
 * Drives the guild and faction war windows through the client as a whole: a test feeds hex message
 * bodies to the world, lets frames or time pass, then reads the texts, visibility and requests
 * that result. What a message leads to depends on state set beforehand, above all the player's
 * zone, faction and guild id, so those come before the message. Windows are found by the ids of
 * their controls, and a missing control stands for a closed window. Joined texts let one
 * comparison cover several cells, so an expected "456600" is 4, 5, 6 and 600.
 */
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestWorld.h"
#include "tests/support/WarBodies.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"
#include "windows/maps/UIMuhanWarView.h"
#include "windows/maps/UIOccupation.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int kOreZone = 235;
constexpr int kScoreZone = 249;

// Shared setup for the war tests. The order of its members matters, because two of them are
// references bound through a global while the fixture is being built.
class War : public testing::Test
{
protected:
    // Changes the zone id and nothing else: no message is handled and no window is closed. A test
    // can therefore switch zones midway and keep its windows; leaving properly takes LeaveZone or
    // an entry message.
    void EnterZone(int zone) { g_pMyPlayer->m_info.zoneId = zone; }

    // Members are initialised in the order they are declared, so the world is set up before
    // g_pUIHandler is read for the two references below.
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    CUIZazaHome& home = *g_pUIHandler->GetUIZazaHome();
};

// The first texts are a side's name, its figures 1, 2 and 3, and what it holds.
constexpr std::string_view kHeraldOfFirst = "01 'A' 01000000 02000000 03000000 01 5F0B0000";
// Numbers are little-endian, and a byte before each text gives its length. The last byte counts
// the held things: 01 is followed by one id, here 5F0B0000 = 0x0B5F = 2911, while 00 means none
// and FF means the side reports no map.
constexpr std::string_view kNothing = "01 'B' 04000000 05000000 06000000 00";
constexpr std::string_view kNoMap = "01 'B' 04000000 05000000 06000000 FF";
// 0x0258 = 600, which the score window shows as it is.
constexpr std::string_view kTime = "58020000";

TEST_F(War, ItsMapShowsWhoHoldsWhat)
{
    EnterZone(kScoreZone);
    CUIWarMap& map = *ui.GetUIWarMap();
    // Position of the mark relative to the map, so that dragging the map does not count as a
    // change. Both helpers take the mark to be the last child of the map, and holder also casts it
    // to CJ8FileObject; a child added after it would break them.
    const auto place = [&] { return map.GetChildren().back()->GetPos() - map.GetPos(); };
    const auto holder = [&] {
        const CJ8UIBase* mark = map.GetChildren().back();
        return std::string(static_cast<const CJ8FileObject*>(mark)->GetFileName());
    };
    const auto report = [&](std::string_view first, std::string_view second) {
        world.Receive(fmt::format("65 03 {} {} {}", first, second, kTime));
    };

    // With FF for both sides the map stays hidden, but the scores are still shown.
    report(kNoMap, kNoMap);
    EXPECT_FALSE(map.IsVisible());
    EXPECT_TRUE(home.IsVisible());
    EXPECT_EQ(TextOf("text_playdat1") + TextOf("text_numdat2") + TextOf("String_f1") + TextOf("text_time"),
              "456600");
    EXPECT_TRUE(TestClient::Find("img_f1"));

    report(kHeraldOfFirst, kNothing);
    EXPECT_TRUE(map.IsVisible());
    EXPECT_EQ(holder(), "ui\\warmap_jung.uif");
    const Point before = place();
    // A new screen size must keep the holder that was last reported.
    g_pJ8UIManager->SetScreen({1280, 1024}, true);
    EXPECT_EQ(holder(), "ui\\warmap_jung.uif");
    map.MoveOffset(-20, 10);
    // One side with map data is enough: the first sends FF, yet the second side's mark appears.
    // The map was moved just before, so the equal place shows that the mark follows it.
    report(kNoMap, kHeraldOfFirst);
    EXPECT_EQ(holder(), "ui\\warmap_sa.uif");
    EXPECT_EQ(place(), before);
    report(kNothing, kNothing);
    EXPECT_EQ(holder(), "ui\\warmap_none.uif");

    // Other wars have no scores.
    home.SetVisible(false);
    EnterZone(TestWorld::kZoneId);
    report(kNoMap, kNoMap);
    EXPECT_FALSE(TestClient::Find("String_f1") || TestClient::Find("img_f1"));
}

TEST_F(War, EnterClosesTheWindowWithWhichItBegins)
{
    world.Receive("65 04 02 01'a' 01'b' 01'c'");
    const CJ8UIBase* const window = TestClient::Find("String_Text9")->GetParent();
    ASSERT_TRUE(window->IsVisible());
    world.RunFor(1);
    // The window has to use up the key press, so that the same Enter does not also open the chat
    // input.
    world.Press(TestClient::Key::Enter);
    EXPECT_FALSE(TestClient::Find("String_Text9"));
    EXPECT_FALSE(ui.IsChatInputActive());
}

TEST_F(War, TheHeraldMustBeHeldForFiveMinutes)
{
    // Collects the messages shown; Take also empties the collection, so each check sees only what
    // came since the previous one.
    Messages messages;
    const auto pass = [&](double seconds) {
        world.GetClock().Advance(seconds);
        world.Frames();
    };
    EnterZone(kScoreZone);
    ui.GetUIWarMap()->SetVisible(true);
    // The body is the id of the thing taken, then the side. Only 2911, the Herald, starts the five
    // minutes; 0x0835 = 2101 is just announced as taken.
    world.Receive("65 07 5F0B0000 01");
    world.Receive("65 07 5F0B0000 03");  // no side
    world.Receive("65 07 35080000 02");
    EXPECT_THAT(messages.Take(), ElementsAre("Azure League must hold the Herald for five minutes.",
                                             "The Ember Pact has taken Grey Wolf."));
    pass(200);
    // Taking the Herald again starts the count anew. 200 + 299 = 499 seconds after the first
    // capture there is still silence, and 299 + 2 = 301 seconds after the second the five minutes
    // are over.
    world.Receive("65 07 5F0B0000 01");
    messages.Take();
    pass(299);
    EXPECT_THAT(messages.Take(), IsEmpty());
    pass(2);
    EXPECT_THAT(messages.Take(), ElementsAre("Azure League has held the War Herald for long enough."));

    // The next war begins anew.
    world.Receive("65 07 5F0B0000 01");
    // The result ends the war and must drop the running count, or the 400 seconds below would
    // complete it.
    world.Receive("65 06 01 0000");
    messages.Take();
    pass(400);
    // The map is shown again so that the silence cannot be put down to a hidden map.
    ui.GetUIWarMap()->SetVisible(true);
    world.Frames();
    EXPECT_THAT(messages.Take(), IsEmpty());
}

TEST_F(War, ItsWindowsComeAndGoWithIt)
{
    EnterZone(kOreZone);
    // In the first text "||" parts the two sides and "|" the lines of one side: A and B for the
    // first, C and D for the second. The second text is empty and the third is R.
    world.Receive("65 04 02  08 'A|B||C|D' 00 01 'R'");
    EXPECT_EQ(TextOf("String_Text0") + TextOf("String_Text2") + TextOf("String_Text6"), "ACR");
    EXPECT_EQ(TextOf("String_Text9"), "The terms have been accepted.");
    auto* bar = dynamic_cast<CJ8UIScrollBar*>(TestClient::Find("Scroll_Bar0"));
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->GetMaxPos(), 1);
    bar->SetCurrentPos(1);
    // Setting the position only moves the bar; its parent changes the texts when it gets the
    // Scrolled message, so the test sends that itself. One step turns A into B and C into D.
    bar->GetParent()->ReceiveMessage(bar, UIMessage::Scrolled);
    EXPECT_EQ(TextOf("String_Text0") + TextOf("String_Text2"), "BD");

    // The start of the war replaces the window with the terms. 0x015E = 350 is the score of side
    // 2.
    world.Receive("65 01 02 01 5E010000");
    EXPECT_FALSE(TestClient::Find("String_Text0"));
    EXPECT_TRUE(home.HasMineralScore());
    EXPECT_EQ(TextOf("String_0"), "350");
    const CJ8UIBase* first = TestClient::Find("Image_0");
    ASSERT_TRUE(first);
    // 65 03 is read according to the zone: here a side and its score, in zone 249 the two full
    // reports, and in zone 147 below just a time.
    world.Receive("65 03 02 5F010000");
    EXPECT_EQ(TestClient::Find("Image_0"), first) << "the window is not made anew";

    EnterZone(147);
    // Five pairs of an id and a holder's name. A long name is cut to eight characters and two
    // dots, and an empty one appears as X.
    const std::string list =
        "65 0B  5F0B0000 0A 'White Peak'  6C0B0000 00  01000000 00  02000000 00  03000000 00";
    world.Receive(list);
    world.Receive("65 03 2A000000");
    // Sending the list again must not wipe the time: 0x2A = 42 still stands beside the second row.
    world.Receive(list);  // has no time
    EXPECT_EQ(TextOf("sz_0") + TextOf("sz_munpa_0") + TextOf("sz_munpa_1") + TextOf("sz_time_1"),
              "War HeraldWhite Pe..X42");
    world.Receive("65 0A 6C0B0000 04 'Mist'");
    EXPECT_EQ(TextOf("sz_munpa_1"), "Mist");

    // Five pairs again, now with one byte for the zone: 0x93 = 147 is Endless Hollow, held by
    // Mist.
    world.Receive("65 0C 93 04 'Mist' C8 00 01 00 01 00 01 00");
    EXPECT_EQ(TextOf("sz_zone_0"), "Endless Hollow");

    const CJ8UIBase& score = *home.GetMunpaUnLimitWar();
    // CloseAll only hides the score window. It stays alive with its rows, so the reference remains
    // usable and the next time message shows it again with Mist in place. LeaveZone drops it, and
    // the getter then returns null.
    ui.CloseAll();
    EXPECT_FALSE(score.IsVisible() || ui.GetUIMuhanWarView()->IsVisible());
    world.Receive("65 03 29000000");
    EXPECT_TRUE(score.IsVisible());
    EXPECT_EQ(TextOf("sz_munpa_1"), "Mist");
    ui.LeaveZone();
    EXPECT_FALSE(home.HasMineralScore() || home.GetMunpaUnLimitWar());
}

TEST_F(War, AndADuelStayBehindWhenThePlayerLeavesTheZone)
{
    const std::string place = "0000C842 0000F042 00000000";
    // Two different messages that bring the player into a zone. The windows are opened afresh in
    // each round, since the entry before has closed them.
    for (const std::string& entry : {"73 03" + place, "01 07 0A00 02" + place + "0700 01000000 02000000"})
    {
        world.Receive("66 10 01000000 1E000000 02000000 14000000 03000000 0A000000 58020000");
        world.Receive("65 04 00 01 'A' 01 'B' 01 'C'");
        world.Receive("65 06 01 0000");
        world.Receive("2A 04");
        EXPECT_TRUE(ui.IsAnyVisible<CUITriWarScore>() && TestClient::Find("String_Text0") &&
                    TestClient::Find("String_Win"));
        world.Receive(entry);
        EXPECT_FALSE(ui.IsAnyVisible<CUITriWarScore>() || TestClient::Find("String_Text0") ||
                     TestClient::Find("String_Win"))
            << entry;
        EXPECT_FALSE(g_pMyPlayer->m_duel.running) << entry;
    }
}

TEST_F(War, ItsResultIsAnsweredByThePlayerAlone)
{
    constexpr const char* kAnswer = "2800";
    const auto isShown = [] { return TestClient::Find("String_Win") != nullptr; };
    world.Receive("65 06 01 0000");
    world.Press(TestClient::Key::Escape);  // nobody has read it yet
    ui.CloseOpenWindows();
    world.Receive("12 01");
    world.RunFor(4);
    world.Receive("1A 0A00");
    // With the bag open as well, the first Escape closes the bag and only the second reaches the
    // result.
    ui.SetInfo(InfoButton::Inventory, true);
    world.Press(TestClient::Key::Escape);
    EXPECT_TRUE(isShown()) << "that was meant for the bag";
    // No requests were taken earlier, so this covers the whole test so far: neither the attempts
    // to close the window nor the messages sent an answer.
    EXPECT_THAT(world.TakeRequests(kAnswer), IsEmpty());
    world.Press(TestClient::Key::Escape);
    EXPECT_FALSE(isShown());
    EXPECT_THAT(world.TakeRequests(kAnswer), ElementsAre(kAnswer));
}

TEST_F(War, ItsFightersAreRankedBySide)
{
    const auto row = [](int i) {
        return TextOf(fmt::format("String_Name_{}", i)) + TextOf(fmt::format("String_Grade_{}", i));
    };
    // Decides which side is listed first: the player's own, here the second.
    g_pMyPlayer->m_byFaction = 2;
    // Mira and Dorn fought for the second side, and Xan for none.
    world.Receive("65 06 01 0400  04'Mira' 02 05000000 07000000  04'Dorn' 02 09000000 01000000"
                  "              04'Anna' 01 06000000 06000000  03'Xan' 03 01000000 01000000");
    EXPECT_EQ(TextOf("String_Win"), "The Ember Pact has won!");
    // Ranked by the first figure, Dorn's 9 comes before Mira's 5. The third row is empty because
    // Anna belongs to the other side's list and Xan to neither.
    EXPECT_EQ(row(0) + row(1) + row(2), "Dorn1Mira2");
    EXPECT_EQ(dynamic_cast<CJ8UIString*>(TestClient::Find("String_Kill_1"))->GetColor(), 0xFFBFB303);
    world.RunFor(1);
    world.Click("Btn_sort_3");
    // Sorting by the second figure puts Mira's 7 before Dorn's 1, but the grades stay with their
    // fighters and are not dealt out again.
    EXPECT_EQ(row(0) + row(1), "Mira2Dorn1");
    world.Click("String_Jung");
    EXPECT_EQ(row(0) + row(1), "Anna1");
    EXPECT_TRUE(TestClient::Find("image_0"));
}

TEST_F(War, AHundredGuildsCanBeReadToTheEnd)
{
    g_pMyPlayer->m_iMunpaId = 5;
    // Gives the player's guild, id 5, the name found in the second row, which is why that row has
    // the special colour below.
    g_pMunpaDataMgr->UpdateMunpaMark({.dwID = 5, .strName = "Guild 2"});
    world.Receive(GuildRankingBody(100));
    EXPECT_EQ(TextOf("String_Win"), "The gates have fallen");
    // This is "Guild 1" followed by its damage of 1, not a guild numbered 11.
    EXPECT_EQ(TextOf("String_Name_0") + TextOf("String_Damage_0"), "Guild 11");
    EXPECT_EQ(dynamic_cast<CJ8UIString*>(TestClient::Find("String_Name_1"))->GetColor(), 0xFFBFB303);

    const auto* bar = dynamic_cast<const CJ8UIScrollBar*>(TestClient::Find("Scroll"));
    ASSERT_TRUE(bar);
    // 100 guilds less the 20 visible rows leave 80 steps. The 90 turns of the wheel go past that
    // and must stop at the end, where row 19 shows entry 80 + 19 + 1 = 100.
    EXPECT_EQ(bar->GetMaxPos(), 80);
    world.MoveMouse(TestClient::Find("String_Name_5")->GetRegion().Center());
    for (int i = 0; i < 90; ++i)
        world.Wheel(-1);
    EXPECT_EQ(TextOf("String_Name_19"), "Guild 100");
    world.Click("Btn_sort_1");
    EXPECT_EQ(TextOf("String_Name_19"), "Guild 1");
    EXPECT_EQ(TextOf("String_Damage_19"), "1");

    world.Receive("65 08 03 'End'");
    EXPECT_EQ(TextOf("String_Win"), "Azure League - [End]");
    // Empties the queue, so that the answer below can only come from the button.
    world.TakeRequests();
    world.Click("Btn_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("2800"));
    EXPECT_FALSE(TestClient::Find("Btn_Ok"));

    world.Receive(GuildRankingBody(1));
    world.RunFor(1);
    world.Press(TestClient::Key::Escape);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("2800"));
    EXPECT_FALSE(TestClient::Find("Btn_Ok"));
}

TEST_F(War, ANewGuildTakesTheLineOfOneThatHasLeft)
{
    for (const int id : {1, 2, 3, 4})
        g_pMunpaDataMgr->UpdateMunpaMark({.dwID = id, .strName = fmt::format("G{}", id)});
    // Three pairs of guild id and score, then the seconds left: 0x0E8D = 3725 = 62 * 60 + 5, shown
    // as 62 : 05.
    world.Receive("66 10 01000000 0A000000 02000000 14000000 03000000 1E000000 8D0E0000");
    EXPECT_EQ(TextOf("Name_0") + TextOf("Name_1") + TextOf("Name_2") + TextOf("time"), "G1G2G362 : 05");
    // Guilds 3 and 1 keep their lines although the order in the message has changed, and guild 4
    // gets the middle line that guild 2 gave up. The scores go along: 11, 40 and 31.
    world.Receive("66 10 03000000 1F000000 04000000 28000000 01000000 0B000000 8D0E0000");
    EXPECT_EQ(TextOf("Name_0") + TextOf("Name_1") + TextOf("Name_2"), "G1G4G3");
    EXPECT_EQ(TextOf("Score_0") + TextOf("Score_1") + TextOf("Score_2"), "114031");

    // Of a guild that nobody has met, the server is asked once.
    world.TakeRequests();
    const std::string strangers = "66 10 03000000 1F000000 09000000 28000000 01000000 0B000000 8D0E0000";
    world.Receive(strangers);
    world.Receive(strangers);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("830909000000"));
    g_pMunpaDataMgr->UpdateMunpaMark({.dwID = 9, .strName = "G9"});
    // The name that has arrived is picked up with the next score message.
    world.Receive(strangers);
    EXPECT_EQ(TextOf("Name_0") + TextOf("Name_1") + TextOf("Name_2"), "G1G9G3");
}

TEST_F(War, TheNoticeWaitsBehindItsAlarm)
{
    const CUIZazaWarNotice& window = *ui.GetUIZazaWarNotice();
    const auto hasAlarm = [&] { return ui.GetUIAlramButton()->HasAlarm(AlarmKind::WarNotice); };
    const auto lineColour = [&] { return window.GetChildByID<CJ8UIString>("string_3")->GetColor(); };
    g_pMyPlayer->m_byFaction = 1;

    // Outside the war zone nothing is shown, but the name is remembered: the next message has an
    // empty one and the window still says Peak.
    world.Receive("9C 01000000 04 'Peak' 0000");
    EXPECT_FALSE(window.IsVisible() || hasAlarm());
    EnterZone(kOreZone);
    world.Receive("9C 01000000 00 0000");
    EXPECT_TRUE(window.IsVisible() && window.GetChildByID("image_0")->IsVisible());
    EXPECT_EQ(TextOf("string_munpa"), "Peak");
    // The player's faction is 1: a message that begins with 1 colours the line red, one that
    // begins with 2 leaves it white.
    EXPECT_EQ(lineColour(), 0xFFFF0000);

    world.Click(*window.GetChildByID("area"));
    EXPECT_TRUE(!window.IsVisible() && hasAlarm());
    world.TakeRequests();
    // Clicking the alarm only sends a request; the window comes back with the server's reply,
    // which also takes the alarm away.
    ui.GetUIAlramButton()->OnAlarmClicked(AlarmKind::WarNotice);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("9C"));
    world.Receive("9C 02000000 00 0000");
    EXPECT_EQ(lineColour(), kWhite);
    EXPECT_FALSE(hasAlarm());
    ui.CloseAll();
    EXPECT_TRUE(hasAlarm());
    ui.LeaveZone();
    EXPECT_FALSE(hasAlarm());
}

TEST_F(War, TheNearestKeeperShowsHisLeaning)
{
    constexpr int kKeeper = 2924;
    const CUIOccupation& window = *ui.GetUIOccupation();
    const auto markerAt = [&] {
        // The marker is brought up to date as frames run, so a change of MP or of the keepers is
        // visible only after them.
        world.Frames(2);
        return window.GetChildByID("pos")->GetPos().x - window.GetChildByID("back_bar")->GetPos().x;
    };
    CHumanEntity& near = world.AddNpc(20001, kKeeper, TestWorld::Near(5, 0), kNoCamp);
    near.SetMP(50);
    world.AddNpc(20002, kKeeper, TestWorld::Near(60, 0), kNoCamp);
    // The whole way is 174, so 50 of 100 MP gives 87.
    EXPECT_EQ(markerAt(), 87);  // half of the way
    EXPECT_TRUE(window.IsVisible());
    near.SetMP(100);
    EXPECT_EQ(markerAt(), 174);
    EXPECT_TRUE(window.GetChildByID("sa_win")->IsVisible());
    // The other keeper, 60 away, still exists but is too far off to keep the window open. The
    // reference to the deleted one is not used from here on.
    g_pLifeEntityMgr->Delete(20001);
    world.Frames(2);
    EXPECT_FALSE(window.IsVisible());
}
}  // namespace
