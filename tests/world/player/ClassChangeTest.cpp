/*
 * Plays a player's class change through and checks that camera, music, quick slot and another
 * player's halo come back afterwards. The tests call StartClassChange or feed in the message that
 * leads to it, then advance the test world and look at the state. They cover a hit during the
 * scene, a start in mid-walk, a start on a mount, and a change without a scene.
 */
#include "base/Clock.h"
#include "data/rows/PlayerRows.h"
#include "procedures/GameProcMain.h"
#include "tests/support/Hex.h"
#include "tests/support/TestSkills.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/ConversationMusic.h"
#include "world/GameEng.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using namespace testing;
using ClassChange = MyPlayerFixture;

TEST_F(ClassChange, APromotionGivesTheScreenBackHoweverItEnds)
{
    const auto isBack = [this] {
        return !me.m_classChange.presenting && CGameProc::s_pEng->IsFollowing() &&
               !g_ConversationMusic.playing;
    };
    g_SkillBook.SetRow(0, sample_skill::kWillowSword);
    g_SkillBook.SetRowItem(0, 0, sample_skill::kWillowCut, 1);
    // One shortcut record takes 7 bytes. The text fills the first and resize pads the rest with
    // zeros, so the reader gets a whole table of kSlotCount records.
    Bytes shortcuts = Hex("03 0000 BD1B0000");
    shortcuts.resize(7 * CUIQuickSlot::kSlotCount);
    ByteReader in(shortcuts);
    g_pUIHandler->GetUIQuickSlot()->LoadFromServer(in);

    CPlayer& other = world.AddPlayer(20, world.Near(2, 2));
    other.AddBuff(TestWorld::Buff(BuffKind::Halo));
    // The second number says how many phases are cut short by hand. With 0, as for class 54, the
    // inner loop is skipped and the change must run out by itself within RunUntil.
    for (const auto& [classCode, timedPhases] : {std::pair{54, 0}, {63, 5}, {73, 1}})
    {
        me.SetActionState(ActionState::Skill);
        me.m_classChange.StartClassChange(classCode);
        world.Frames(2);
        me.SetAction({ActionType::Hit});
        for (int phase = 0; phase < timedPhases; ++phase)
        {
            ASSERT_TRUE(world.RunUntil([this] { return me.m_classChange.phaseStart > TimePoint{}; }));
            EXPECT_FALSE(isBack() || other.GetStateFX(StateSlot::Halo));
            // Being below TimePoint{}, this value also keeps the wait above from passing until
            // phaseStart is set anew, so no round counts the same phase twice.
            me.m_classChange.phaseStart = TimePoint{-30};  // its time is up
        }
        EXPECT_TRUE(world.RunUntil(isBack));
        EXPECT_EQ(me.m_pClassRow->id, classCode);
        world.Frames();
        EXPECT_TRUE(other.GetStateFX(StateSlot::Halo));
        EXPECT_TRUE(g_pUIHandler->GetUIQuickSlot()->GetSlotIcon(0)) << "the skill is still known";
    }

    ASSERT_TRUE(me.MoveToPoint(world.Near(-3, 20)));
    world.Frames(3);
    world.TakeRequests();
    me.m_classChange.StartClassChange(65);
    EXPECT_THAT(world.TakeRequests("22"), SizeIs(1)) << "or others would see it walk on";
    EXPECT_FALSE(me.m_classChange.EndClassChange());
    world.Frames(2);
    EXPECT_TRUE(isBack() && me.IsReadyForCommand());
}

TEST_F(ClassChange, NobodyRidesInTheSceneHoweverLatelyItGotOn)
{
    const auto isOnFoot = [this] { return !me.IsRiding() && !me.GetMount(); };
    me.AddInvenItem({.itemId = sample_item::kSnowWolf, .count = 1, .slot = item_slot::kPet});
    for (const float seconds : {0.0f, 0.3f, 0.8f, 3.0f})
    {
        SCOPED_TRACE(seconds);
        world.Receive("51 01 0A00 00");
        world.RunFor(seconds);
        ASSERT_FALSE(isOnFoot());
        // The first message starts the scene on a rider, the second mounts again in the middle of
        // it. Each must leave the player on foot and send 5102 exactly once.
        for (const char* news : {"57 21 3F", "51 01 0A00 00"})
        {
            world.TakeRequests();
            world.Receive(news);
            EXPECT_TRUE(me.m_classChange.presenting && isOnFoot()) << news;
            EXPECT_THAT(world.TakeRequests("51"), ElementsAre("5102")) << news;
        }
        world.Receive("51 02 0A00");
        me.m_classChange.EndClassChange();
        EXPECT_TRUE(world.RunUntil([this] { return me.IsReadyForCommand(); }));
        EXPECT_TRUE(isOnFoot());
    }
}

TEST_F(ClassChange, TheFigureInTheCharacterWindowIsPromotedWithoutASceneToo)
{
    CUIChr_View& view = *g_pUIHandler->GetUICharacterInfo()->GetChrView();
    view.ShowMyCharacter();
    world.Receive("12 01");
    world.RunFor(5);
    // The last byte, 3F, is 63, the class expected of the figure below.
    world.Receive("57 21 3F");
    EXPECT_FALSE(me.m_classChange.presenting);
    EXPECT_EQ(view.GetCharacter()->m_iClass, 63);
}
