/*
 * Checks the parts of the screen that follow the player's state: bars, gauges, menus, state icons
 * and the buttons that open windows. The tests change the player, the skill book or the dungeon
 * room directly, or feed in a server message, and then run frames, because much of the display
 * catches up with the state once a frame. What the player does in return is checked through the
 * requests sent. The tests of the pace and of the state texts call the logic itself and look at
 * its results.
 */
#include "data/TableMgr.h"
#include "net/commands/TradeCommands.h"
#include "tests/support/Hex.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/character/StateTexts.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/character/UIFuryNew.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/Dungeon.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace
{
class HeadsUp : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;

    // Declared first because the two references below are bound through global pointers that must
    // be set by then.
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
    CMyPlayer& me = *g_pMyPlayer;
};

TEST_F(HeadsUp, RefillsTheExperienceBarWhenOnlyTheGoalChanges)
{
    const CUICharExp& bar = *ui.GetUICharExp();
    me.m_iLevel = 1;
    g_SkillBook.experience = 250;
    me.m_info.nextLevelExperience = 1000;
    world.Frames();
    EXPECT_EQ(bar.GetChildByID<J8UIProgress>("Progress_Exp_2")->GetValue(), 50);
    EXPECT_EQ(TextOf(bar, "StrExp"), "Experience 25.00%");

    // The experience stays at 250, so a bar that watched that number alone would keep showing 25
    // percent.
    me.m_info.nextLevelExperience = 500;
    world.Frames();
    EXPECT_EQ(bar.GetChildByID<J8UIProgress>("Progress_Exp_4")->GetValue(), 50);

    // A goal of 0 leaves nothing to divide by, and the text is left empty instead.
    me.m_info.nextLevelExperience = 0;
    world.Frames();
    EXPECT_EQ(TextOf(bar, "StrExp"), "") << "at the highest level";
}

TEST_F(HeadsUp, OffersFullFuryAndSpendsItOverTheCountdown)
{
    CUIMyStateNew& state = *ui.GetUIMyStateNew();
    // C8000000 is 200, which is a full gauge: the text shows 100 percent, and the window with the
    // fury arts opens.
    world.Receive("2F FE 0700 C8000000");
    world.Frames();
    EXPECT_EQ(TextOf(state, "Text_Value_3"), "100 %");
    EXPECT_TRUE(ui.GetUIFuryNew()->IsVisible());

    g_SkillBook.AddArt(art_code::kFirstFury, 7401);
    me.SetWeaponKind(item_kind::kSword);
    world.TakeRequests();
    ui.GetUIFuryNew()->UseSlot(0);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("42")));
    // The countdown lasts two seconds. After half a second 1.5 are left, shown rounded up as 2,
    // and the text counts seconds instead of percent.
    me.m_fury.LetLoose(2);
    world.RunFor(0.5);
    EXPECT_EQ(TextOf(state, "Text_Value_3"), "2 ");
    // A second use during the countdown must send nothing. By the check below 2.5 seconds have
    // passed, so the gauge is empty and the window is gone.
    ui.GetUIFuryNew()->UseSlot(0);
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "its key works without the window";
    EXPECT_EQ(TextOf(state, "Text_Value_3"), "0 %");
    EXPECT_EQ(me.m_iFuryState, 0);
    EXPECT_FALSE(ui.GetUIFuryNew()->IsVisible());

    // What fills meanwhile is kept, and a form ends.
    for (const auto& [fury, left] : {std::pair("C8", 200), {"CB", 0}})
    {
        world.Receive("2F FE 0700 C8000000");
        me.m_fury.LetLoose(1);
        // Arrives while the one-second countdown runs. A value of C8, or 200, is still there after
        // the end, while CB, or 203, is reset to 0.
        world.Receive(fmt::format("2F FE 0700 {}000000", fury));
        world.RunFor(1.5);
        EXPECT_EQ(me.m_iFuryState, left);
    }
}

TEST_F(HeadsUp, SendsTheChoicesOfTheRoomMenu)
{
    const CUIMyStateNew& state = *ui.GetUIMyStateNew();
    const int closedHeight = state.GetHeight();
    // The room has number 9, with 1 and 2 as its last two values. Choosing the present level sends
    // nothing and leaves the menu open for the next click.
    g_Dungeon.room = {DungeonRoom::Leader::Me, 9, 1, 2};
    world.Click(state, Button::Right);
    world.Click("Btn_Main_1");
    world.Click("Btn_Sub_3");  // the present level
    world.Click("Btn_Sub_0");

    world.Click(state, Button::Right);
    world.Click("Btn_Main_0");
    world.Type("Jin");
    world.Press(TestClient::Key::Enter);
    // The first request names room 9, changes the 1 to 4 and repeats the 2. So Btn_Sub_3 stands
    // for 1 and Btn_Sub_0 for 4. The second holds the length 3 and the letters of Jin.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("C012090000000402", "C003034A696E"));
    EXPECT_EQ(state.GetHeight(), closedHeight);
}

TEST_F(HeadsUp, TheRoomMenuClosesWhenTheLeadPasses)
{
    using enum DungeonRoom::Leader;
    const CUIMyStateNew& state = *ui.GetUIMyStateNew();
    // Leaders and members have different menus, so the change is tried in both directions.
    for (const auto& [before, after] : {std::pair{Me, Other}, {Other, Me}})
    {
        g_Dungeon.room = {before, 9, 1, 2};
        world.Click(state, Button::Right);
        // Found before the lead changes and clicked after it, like a player whose click is already
        // on its way. The click must close the menu without sending the old choice.
        const CJ8UIBase* leaves = world.Find("Btn_Main_2");
        ASSERT_TRUE(leaves);
        g_Dungeon.room.leader = after;
        world.Click(*leaves);
        EXPECT_FALSE(world.Find("Btn_Main_0") || world.Find("Btn_Sub_0"));
    }
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(HeadsUp, RunsOnlyWithALightStep)
{
    // Without the art the toggle has no effect. With the art at level 7 it leads to a middle
    // running pace, and the light of the button goes on.
    me.SetMoveMode(MoveMode::Walk);
    me.ToggleRun(false);
    EXPECT_EQ(me.m_moveMode, MoveMode::Walk);

    g_SkillBook.AddArt(8, 7302, 7);
    me.ToggleRun(false);
    EXPECT_EQ(me.m_moveMode, MoveMode::Run);
    EXPECT_EQ(me.m_runLevel, RunLevel::Middle);
    EXPECT_TRUE(me.m_stateLights.IsOn(StateButton::Run));
}

TEST_F(HeadsUp, TakesTheLightStepOnlyWithBothLevels)
{
    const struct
    {
        int level;
        int artLevel;
        // The pace that the toggle should end in. Level 79 with an art of 10 falls back to
        // running, level 80 with an art of 9 stays at walking, and just 80 with 10 gives the light
        // step.
        MoveMode mode;
    } cases[] = {{79, 10, MoveMode::Run}, {80, 9, MoveMode::Walk}, {80, 10, MoveMode::LightStep}};

    g_pTableMgr->zones.Clear();
    // The zone has to permit the light step, or the last case would fail for a reason that has
    // nothing to do with the levels.
    g_pTableMgr->zones.Add(me.GetZoneId()).byMove = zone_move::kNoLightStep + 1;
    for (const auto& test : cases)
    {
        // Each case starts from walking, as the pace of the one before would otherwise turn the
        // toggle round. The art's level is set anew as well, and goes down from 10 to 9 in
        // between.
        me.SetMoveMode(MoveMode::Walk);
        me.m_iLevel = test.level;
        g_SkillBook.AddArt(8, 7302, test.artLevel);
        me.ToggleLightStep(false);
        EXPECT_EQ(me.m_moveMode, test.mode) << test.level << " with an art of " << test.artLevel;
        EXPECT_EQ(me.m_stateLights.IsOn(StateButton::LightStep), test.mode == MoveMode::LightStep);
    }
}

TEST_F(HeadsUp, ShowsThePaceAfterAPromotionAndOnAMount)
{
    // Compares both lights with the pace itself, so a light that stays on by mistake is noticed as
    // well as one that is missing.
    const auto showsPace = [this] {
        return me.m_stateLights.IsOn(StateButton::Run) == (me.m_moveMode == MoveMode::Run) &&
               me.m_stateLights.IsOn(StateButton::LightStep) == (me.m_moveMode == MoveMode::LightStep);
    };
    me.m_iLevel = 100;
    g_SkillBook.AddArt(8, 7302, 10);
    g_pTableMgr->zones.Find(me.GetZoneId())->byMove = zone_move::kNoLightStep + 1;
    me.SetMoveMode(MoveMode::Walk);
    me.ToggleRun(false);
    // A promotion changes the character while the run is on; the lights must still match
    // afterwards. The same is asked after mounting, where the pace comes from the light step.
    me.m_classChange.StartClassChange(63);
    me.m_classChange.EndClassChange();
    EXPECT_TRUE(showsPace());

    me.ToggleLightStep(false);
    EXPECT_TRUE(me.m_moveMode == MoveMode::LightStep && showsPace());
    me.AddInvenItem(ItemAt(item_slot::kPet, sample_item::kSnowWolf));
    me.RefreshPet();
    EXPECT_TRUE(me.IsRiding() && showsPace());
}

TEST_F(HeadsUp, IsGoneUntilAPromotionsSceneHasEnded)
{
    // True as soon as one of the three is visible, so a false result means that all of them are
    // hidden.
    const auto isShown = [this] { return ui.IsAnyVisible<CUIQuickSlot, CUIQuestHelper, CUIMap>(); };
    world.Receive("57 40 01000000 0100" + std::string(80, '0'));
    // The round that ends the quest has to be the second, since both rounds begin with the quest
    // helper on screen.
    for (const bool endsQuest : {false, true})
    {
        ASSERT_TRUE(ui.IsAnyVisible<CUIQuestHelper>());
        me.m_classChange.StartClassChange(63);
        EXPECT_FALSE(isShown());
        world.Receive("57 04");
        EXPECT_FALSE(isShown()) << "a villager's farewell";
        // The quest ends while everything is hidden. The other windows return after the scene, but
        // the helper has nothing left to show and must stay away.
        if (endsQuest)
            world.Receive("57 40 01000000 0200");
        me.m_classChange.EndClassChange();
        EXPECT_TRUE(ui.IsAnyVisible<CUIQuickSlot>() && ui.IsAnyVisible<CUIMap>());
        EXPECT_EQ(ui.IsAnyVisible<CUIQuestHelper>(), !endsQuest);
    }
}

TEST_F(HeadsUp, OpensTheBagByItsButtonAndLetsGoWhenItCloses)
{
    const CUIInfoMainLeft& panel = *ui.GetUIInfoMainLeft();
    world.Click(*panel.GetChildByID("Button_3"));
    EXPECT_TRUE(ui.GetInventory()->IsVisible());
    ui.CloseOpenWindows();
    EXPECT_FALSE(ui.GetInventory()->IsVisible());
    // The button notices the closed window in the next frame, not in the call that closes it.
    world.Frames();
    EXPECT_EQ(panel.GetChildByID("Button_3")->GetState(), UIState::Normal);
}

TEST_F(HeadsUp, HoldsAButtonDownOnlyWhileItsWindowShows)
{
    for (int i = 0; i < static_cast<int>(InfoButton::Count); ++i)
    {
        const auto button = static_cast<InfoButton>(i);
        // Counts the visible windows at the top level, which works for each button without knowing
        // which window belongs to it.
        const auto shownWindows = [] {
            return std::ranges::count_if(g_pJ8UIManager->GetChildren(), &CJ8UIBase::IsVisible);
        };
        const auto before = shownWindows();
        ui.SetInfo(button, true);
        // A button may stay down only if one more window has appeared. Where a window refuses to
        // open, both sides must be false.
        EXPECT_EQ(ui.IsInfoOn(button), shownWindows() > before) << "button " << i;
        ui.SetInfo(button, false);
    }
}

TEST_F(HeadsUp, AButtonFollowsItsWindowHoweverThatCloses)
{
    const CJ8UIBase& button = *ui.GetUIInfoMainLeft()->GetChildByID("Button_1");
    CUIMunpaSimple_ex& guild = *ui.GetUIMunpaSimple_ex();
    world.Click(button);
    // The window is closed behind the button's back. The next click must open it again and not be
    // used up by letting the button go.
    guild.SetVisible(false);
    world.Click(button);
    EXPECT_TRUE(guild.IsVisible());

    // The donations stand in for the guild.
    guild.SetVisible(false);
    ui.GetUIDonation()->SetVisible(true);
    // With the donations open, the toggle counts the guild as shown, so it closes them and does
    // not open the guild window on top.
    ui.ToggleInfo(InfoButton::Guild);
    EXPECT_FALSE((ui.IsAnyVisible<CUIMunpaSimple_ex, CUIDonation>()));
}

TEST_F(HeadsUp, AForgottenFuryArtLeavesTheGauge)
{
    constexpr int32_t kArt = 7401;
    const CJ8UIBase& lit = *ui.GetUIFuryNew()->GetChildByID("image_fury_on_0");
    world.Receive("2F FE 0700 C8000000");
    g_SkillBook.AddArt(art_code::kFirstFury, kArt, 1);
    world.Frames();
    EXPECT_TRUE(lit.IsVisible());
    // The fury stays full, so the lamp goes out because of the missing art alone.
    g_SkillBook.RemoveArt(art_code::kFirstFury, kArt);
    world.Frames();
    EXPECT_FALSE(lit.IsVisible());
}

TEST_F(HeadsUp, AsksForTheCashShopOnceAfterAYes)
{
    CUIInfoMainRight& panel = *ui.GetUIInfoMainRight();
    ASSERT_TRUE(panel.AskOpenCashShop(panel));
    g_pMsgBox->Close(BoxAnswer::Ok);
    world.Frames(2);
    // One request is still unanswered, so asking again is refused and the list below holds a
    // single 6401. The shop's opening command settles it, and the question may be put again.
    EXPECT_FALSE(panel.AskOpenCashShop(panel));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("6401"));

    ui.OnZazaCashCommand(CashShopSub::Open, true);
    EXPECT_TRUE(panel.AskOpenCashShop(panel));
    EXPECT_TRUE(g_pMsgBox->IsVisible());
}

TEST_F(HeadsUp, ClosesTheGapOfAStateThatEndsAndCancelsByRightPress)
{
    CUICharacterStatus2& strip = *ui.GetUICharacterStatus2();
    // The first two messages add states 8101 and 8102 for 30 seconds each. The third gives 8101 a
    // time of FFFFFFFF, which ends it.
    for (const char* state :
         {"A51F0000 01 1E000000 01", "A61F0000 01 1E000000 01", "A51F0000 01 FFFFFFFF 01"})
        world.Receive(std::string("4D 02") + state);
    EXPECT_EQ(me.m_buffs.size(), 1u);
    // A point inside the first icon. State 8102 has moved there, so the request names A61F0000; a
    // gap left behind would have sent nothing.
    world.Click(strip.GetPos() + Point{12, 12}, Button::Right);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("4D03A61F0000"));
}

TEST_F(HeadsUp, WordsTheTimesAndValuesOfAState)
{
    // The labels change just above a full unit: 60 is still in seconds and 3600 still in minutes.
    // The values fit a division after taking off one second: 119 / 60 is 1, 3599 / 60 is 59, and
    // 7200 / 3600 is 2.
    const std::pair<int32_t, const char*> labels[] = {{60, "60s"},   {61, "1min"},    {120, "1min"},
                                                      {125, "2min"}, {3600, "59min"}, {7201, "2h"}};
    for (const auto& [seconds, label] : labels)
        EXPECT_EQ(FormatStateLabel(seconds), label);
    // The second number is the whole duration and decides on the hours: a state of 3600 seconds
    // shows 60 minutes, while one of 7200 splits 3930 into 1 h, 5 min and 30 s.
    EXPECT_EQ(FormatStateTimeLeft(3930, 7200), "Time left: [1]h [5]min [30]s");
    EXPECT_EQ(FormatStateTimeLeft(330, 3600), "Time left: [5]min [30]s");
    EXPECT_EQ(FormatStateTimeLeft(3600, 3600), "Time left: [60]min [0]s");

    BuffTableRow row{};
    row.description = "[] then [] then []";
    // At level 3 the floats give 0.5 + 3 * 1 = 3.50, the bytes 10 + 3 * 2 = 16, and entry 3 of the
    // tenths 25 / 10 = 2.5. They fill the brackets in that order, and the 9 finds no bracket left.
    row.values.firstTenths[3] = 25;
    row.values.bytes[0] = {10, 2};
    row.values.firstFloats[1] = {0.5f, 1};
    row.values.singleByte = 9;
    EXPECT_EQ(BuildDescription(row, 3), "3.50 then 16 then 2.5");
}
}  // namespace
