/*
 * Checks the light step, the leap that carries a running player over ground it cannot walk on. The
 * tests put the movement art into its slot, choose running at the middle level, order a move and
 * then watch position and requests. Requests that begin with 26 mark the leap, so their presence
 * or absence tells whether it took place. Two tests let it happen, one interrupts the run-up
 * before it, and one gives other orders while it is under way.
 */
#include "base/Clock.h"
#include "data/rows/BuffRows.h"
#include "procedures/GameProcMain.h"
#include "procedures/MainInput.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/items/ItemUse.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIHandler.h"
#include "world/movement/MoveController.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

namespace
{
// Adds a strip of terrain with a shore to the player fixture, so that a goal beyond it can only be
// reached by leaping.
class LightStep : public MyPlayerFixture
{
protected:
    // Ten cells to the east of the start.
    void PutShoreAhead()
    {
        constexpr int kShore = 10;
        const GridCell start = GridCell::Of(world.Near(0, 0));
        // The strip runs from 2 cells behind the start to 15 ahead and is 5 cells wide. The cell
        // at x = 10 can be both walked on and leapt over, the one at x = 11 only leapt over.
        for (int x = -2; x <= kShore + 5; ++x)
            for (int z = -2; z <= 2; ++z)
                g_pTerrain->SetTileFlags(start.x + x, start.z + z,
                                         tile_flag::kArcPassable | (x <= kShore ? tile_flag::kWalkable : 0));
    }
};
}  // namespace

TEST_F(LightStep, RunsUpToTheShoreAndLeapsFromThere)
{
    PutShoreAhead();
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
    me.SetMoveMode(MoveMode::Run);
    me.m_runLevel = RunLevel::Middle;
    me.m_bArrived = true;  // from the walk before

    const Vector3 goal = GridCellCentre(world.Near(28, 0));
    ASSERT_TRUE(g_pMyPlayer->MoveToPoint(goal));
    // After one second the player must still be running up. The interruption test below relies on
    // this same second to strike before the leap.
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("26"), IsEmpty());
    world.RunFor(6);
    EXPECT_THAT(world.TakeRequests("26"), Not(IsEmpty()));
    EXPECT_LT((me.GetPosition() - goal).Flat().Magnitude(), 1);
}

TEST_F(LightStep, ALongWalkGoesOnAfterTheLeapThatItBeginsWith)
{
    PutShoreAhead();
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
    me.SetMoveMode(MoveMode::Run);
    me.m_runLevel = RunLevel::Middle;

    // Where the frames fall decides whether the body has landed when it comes near the next leg.
    for (const float x : {0.0f, 6.0f, 10.0f, 16.0f})
    {
        me.Teleport(GridCellCentre(world.Near(22, 0)));
        me.ResetToStand();
        const Vector3 goal = GridCellCentre(world.Near(x, 4));
        ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
        world.RunFor(4);
        EXPECT_LT(me.GetPosition().FlatDistance(goal), 1) << x;
    }
}

TEST_F(LightStep, WhatInterruptsARunUpCallsOffTheLeap)
{
    // The buff keeps only a pointer to this row, so the row has to outlive every buff made from
    // it.
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    const std::pair<const char*, std::function<void()>> events[] = {
        {"a blow", [] { g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::Hit}); }},
        {"the weapon", [this] { me.ToggleStance(); }},
        {"a root", [&] { me.AddBuff({.row = &rooted}); }},
        {"walking", [this] { me.ToggleRun(false); }},
        {"no mana", [this] { me.SetMP(0); }},
    };
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
    PutShoreAhead();
    for (const auto& [what, happen] : events)
    {
        SCOPED_TRACE(what);
        // Undoes what the previous event left behind. A root, a walking pace or empty mana carried
        // over would prevent the leap by itself, and the round would pass without testing its own
        // event.
        me.m_buffs.clear();
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        me.SetMP(100);
        me.SetMoveMode(MoveMode::Run);
        me.m_runLevel = RunLevel::Middle;
        world.Frames(3);
        ASSERT_TRUE(me.MoveToPoint(GridCellCentre(world.Near(28, 0))));
        world.RunFor(1);
        happen();
        world.RunFor(6);
        EXPECT_THAT(world.TakeRequests("26"), IsEmpty());
        // The place shown and the place the mover computes must agree, or the player would jump
        // when it next moves.
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        EXPECT_FALSE(me.HasPendingAction());
    }
    // The fixture outlives the local row, so no buff may go on pointing to it, whichever event
    // comes last.
    me.m_buffs.clear();
}

TEST_F(LightStep, ALeapGoesOnWhateverIsPressedMeanwhile)
{
    const auto clickFoe = [] {
        const Point foe = ProjectToScreen(FindEntity(kFoe)->GetMidPos()).value().point;
        CGameProc::s_pProcMain->Input().ClickGround(foe);
    };
    const auto pressLeft = [this] {
        world.KeyDown(platform::Key::A);
        world.RunFor(0.2);
        world.KeyUp(platform::Key::A);
    };
    // What the player orders waits until it has landed.
    const std::tuple<const char*, std::function<void()>, const char*> events[] = {
        {"the run key", [this] { me.ToggleRun(false); }, ""},
        {"the call for a pet",
         [this] {
             ItemInstance fox = ItemAt(item_slot::kPet, kFox);
             fox.options[0] = 90;
             me.AddInvenItem(fox);
             g_pUIHandler->GetUIPetStateButton()->ToggleRide();
         },
         ""},
        {"a direction key", pressLeft, ""},
        {"the key for the next foe",
         [this] {
             // Tab has to find the foe even during a leap. The target is cleared before and after,
             // so the check cannot pass on an old choice and no foe stays chosen for the rounds
             // that follow.
             g_pLifeEntityMgr->SelectTarget(kNoSid);
             world.Press(platform::Key::Tab);
             EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kFoe);
             g_pLifeEntityMgr->SelectTarget(kNoSid);
         },
         ""},
        {"a click elsewhere", [this] { me.SetOff(GridCellCentre(world.Near(12, 0))); }, "26"},
        {"a skill", [this] { me.UseSkill(kIronVigour); }, "42"},
        {"a scroll", [this] { UseItem(*me.GetInvenItem(20)); }, ""},
        {"a foe",
         [&] {
             clickFoe();
             clickFoe();
             EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kFoe);
         },
         "43"},
    };
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
    PutShoreAhead();
    world.AddNpc(kFoe, 2001, world.Near(26, 6), -1);  // in view
    me.AddInvenItem(ItemAt(20, kReturnScroll));
    const Vector3 goal = GridCellCentre(world.Near(28, 0));
    for (const auto& [what, happen, afterwards] : events)
    {
        SCOPED_TRACE(what);
        // Earlier events can leave a journey, a drawn weapon or a walking pace behind, so all of
        // it is reset before the next leap.
        me.EndTravel();
        me.SetCombatStance(false, true);
        me.Teleport(world.Near(18, 0));
        me.ResetToStand();
        me.SetMoveMode(MoveMode::Run);
        me.m_runLevel = RunLevel::Middle;
        world.Frames(3);
        me.SetOff(goal);
        world.RunFor(0.3);
        // Without this the event might fall before the take-off or after the landing, and the
        // round would prove nothing about a leap.
        ASSERT_EQ(me.GetActionState(), ActionState::LightStep);
        world.TakeRequests();
        happen();
        EXPECT_TRUE(world.RunUntil([this] { return !me.IsLeaping(); }, 4));
        // Each also holds for an empty list, so this only forbids other kinds of request, such as
        // the 42 or 43 that must wait for the landing.
        EXPECT_THAT(world.TakeRequests(),
                    Each(AnyOf(StartsWith("26"), StartsWith("27"), StartsWith("CF"), StartsWith("59"))));
        EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
        world.RunFor(1);
        // Compares emptiness on both sides: for "42" some request must have come, for "" none.
        EXPECT_EQ(world.TakeRequests(afterwards).empty(), std::string_view(afterwards).empty());
    }
}
