// Whatever the server says, the body finishes what it has begun, and the player can go on afterwards.

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/GameBoards.h"
#include "world/movement/MoveController.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

namespace
{
// Brings the player's body into some state, lets the server interfere, and checks that the body
// comes out of it. Arrive and ComeToRest lead back to a neutral state at m_home, and ExpectFree
// proves with a walk, a blow and a skill that orders are accepted again. ExpectFree needs kFoe in
// the world, so a test has to add it first.
class Body : public MyPlayerFixture
{
protected:
    static constexpr int kOther = 8;
    // A body that dies while mounted may show this clip instead of its usual fall.
    static constexpr int kFallFromSaddle = 155;

    Body()
    {
        // To the south there is nothing to walk on.
        const GridCell start = GridCell::Of(world.Near(0, 0));
        // The rows from z = -12 to -2 can be crossed only in the air, while -1 and 0 can be
        // walked. LeapHomeFrom relies on this: from down there the body cannot simply walk home.
        for (int x = -3; x <= 3; ++x)
            for (int z = -12; z <= 0; ++z)
                g_pTerrain->SetTileFlags(start.x + x, start.z + z,
                                         tile_flag::kArcPassable | (z < -1 ? 0 : tile_flag::kWalkable));
        g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 7};
        me.AddInvenItem({.itemId = 6002, .slot = item_slot::kPet, .options = {100}});
        me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
        me.m_iClass = 50;  // which takes other forms
    }

    void Arrive(const Vector3& place)
    {
        // The message carries just the first 8 bytes of the position, which are 16 hex digits. The
        // body must be there at once, without a frame in between.
        world.Receive("24" + HexOf(place).substr(0, 16));
        EXPECT_LT(me.GetPosition().FlatDistance(place), 0.1f);
    }
    void Call() { world.Receive("51 01 0A00 00"); }
    void UseHeldSkill()
    {
        SkillTableRow& held = *g_pTableMgr->skills.Find(kWillowCut);
        // The phases are swapped on the first call only. Later calls find 20 already in place;
        // swapping again would undo the change, as the table row is shared by all rounds of a
        // test.
        if (std::exchange(held.statCode, uint8_t{20}) != 20)
            std::swap(held.phases[0], held.phases[1]);
        // BD1B0000 is the id of kWillowCut with its low byte first, 0x1BBD or 7101. 0700 is the
        // player's own sid, so the skill starts as if the server had granted it.
        world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
    }
    void LeapHomeFrom(float distance)
    {
        me.Teleport(GridCellCentre(world.Near(0, -distance)));
        me.ResetToStand();
        me.SetMoveMode(MoveMode::Run);
        me.m_runLevel = RunLevel::Middle;
        me.SetOff(m_home);
        world.RunFor(0.2);
        // A failed ASSERT leaves this helper but not the test that called it, so the test would go
        // on without a leap.
        ASSERT_EQ(me.GetActionState(), ActionState::LightStep);
    }
    void LeapOntoBoard() { ShowWorldMove(TestWorld::kMySid, kOther, 1, 1, {3, 3}); }
    // The time decides how far the death has come: after 0.1 seconds the body is still falling,
    // after 5 it lies on the ground.
    void Die(double seconds)
    {
        world.Receive("12 01");
        world.RunFor(seconds);
    }

    // The player has nothing on its hands any more.
    void ComeToRest()
    {
        // Whatever may still hold the body is ended one by one, since the wait at the end needs a
        // body that is ready for commands and has no answer outstanding.
        if (me.m_classChange.presenting)
            me.m_classChange.EndClassChange();
        me.m_casting.CancelCasting(false);
        me.ShowMarketStall(false);
        // A dead body does not get up by itself; the server's order to another place brings it
        // back to life.
        if (me.IsDyingOrDead())
            Arrive(m_home);
        // The request is a toggle, so without this check it would start a meditation instead of
        // ending one.
        if (me.m_bMeditating)
            g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
        world.Receive("38");
        world.Receive("51 02 0A00");
        // Getting off takes time, so the mount has to be gone before the states below are looked
        // at.
        EXPECT_TRUE(world.RunUntil(
            [this] { return !me.GetMount() && me.IsReadyForCommand() && !me.AwaitsAnswer(); }));
        EXPECT_FALSE(me.IsRiding() || me.IsTransformed() || me.IsDyingOrDead() || me.m_bMeditating);
    }

    bool IsReported()
    {
        // Polls for up to 3 seconds for the FE01 that the client sends when a blow or skill lands.
        // Taking the request removes it, so a second call waits for a new report.
        return world.RunUntil([this] { return !world.TakeRequests("FE01").empty(); }, 3);
    }

    void ExpectFree()
    {
        // Has to move more than 1 unit of the 4 within 2 seconds, which also rules out a body that
        // merely slides on the spot.
        const Vector3 start = me.GetPosition();
        me.SetOff(start + Vector3{4, 0, 0});
        EXPECT_TRUE(world.RunUntil([&] { return me.GetPosition().FlatDistance(start) > 1; }, 2))
            << "it can walk";

        // Back home, because the walk may have led out of reach of the foe.
        Arrive(m_home);
        // Clears a cool-down that the deed before may have left, which would otherwise refuse the
        // blow or the skill.
        g_SkillBook.StartSharedCoolDown(0);
        me.SetCombatStance(true, true);
        g_pLifeEntityMgr->SelectTarget(kFoe);
        EXPECT_EQ(me.AttackTarget(), AttackResult::Sent) << "it can strike";
        // AttackTarget has only asked. BeginBlow plays the server's consent, and the body must be
        // ready again before the skill is tried.
        BeginBlow();
        EXPECT_TRUE(IsReported());
        EXPECT_TRUE(world.RunUntil([this] { return me.IsReadyForCommand(); }, 3));
        EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Sent) << "it can use a skill";
        BeginVigour();
        EXPECT_TRUE(IsReported());
    }

    const Vector3 m_home = GridCellCentre(world.Near(0, 0));
};
}  // namespace

TEST_F(Body, FinishesWhatItHasBegunWhateverTheServerSays)
{
    // One thing the body can be doing when the server's message arrives. Every deed meets every
    // answer, 15 times 19 or 285 rounds, so a new entry in either table is tried against the whole
    // of the other.
    struct Deed
    {
        const char* name;
        std::function<void()> begin;
        // The deed owes the server an FE01 report, which must still come whatever happens
        // meanwhile, unless the body dies.
        bool strikes = false;
        // The leap is aimed at m_home and must end there if the body goes on.
        bool leaps = false;
    };
    const Deed deeds[] = {
        {"stands", [] {}},
        {"walks", [this] { me.SetOff(world.Near(0, 12)); }},
        {"strikes", [this] { BeginBlow(); }, true},
        {"shoots, without a missile",
         [this] { me.SetAction({.type = ActionType::RangedAttack, .targetSid = kFoe, .hitNumber = 1}); },
         true},
        {"uses a skill", [this] { BeginVigour(); }, true},
        {"holds a skill", [this] { UseHeldSkill(); }, true},
        {"casts", [this] { BeginStar(world.Near(2, 2)); }},
        {"leaps", [this] { LeapHomeFrom(10); }, false, true},
        {"leaps far", [this] { LeapHomeFrom(20); }, false, true},
        {"leaps onto a board", [this] { LeapOntoBoard(); }},
        {"falls", [this] { Die(0.1); }},
        {"lies dead", [this] { Die(5); }},
        {"meditates",
         [this] {
             me.SetCombatStance(false, true);
             g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
         }},
        {"gets on", [this] { Call(); }},
        {"rides",
         [this] {
             Call();
             world.RunFor(3);
         }},
    };

    // How a round should end: the body finishes its deed, lies dead, or stands alive in another
    // place. The last also holds for a body that was dead before.
    enum Outcome
    {
        kGoesOn,
        kDies,
        kCarriedOff,
    };
    const std::tuple<const char*, std::function<void()>, Outcome> answers[] = {
        {"nothing", [] {}, kGoesOn},
        {"a mount", [this] { Call(); }, kGoesOn},
        {"the mount goes", [this] { world.Receive("51 02 0A00"); }, kGoesOn},
        {"another shape", [this] { world.Receive("37 D1070000"); }, kGoesOn},
        {"a shape and back",
         [this] {
             world.Receive("37 D1070000");
             world.RunFor(0.2);
             world.Receive("38");
         },
         kGoesOn},
        {"another form", [this] { world.Receive("4D 02 AD1F0000 01 0A000000 01"); }, kGoesOn},
        {"its own form again", [this] { world.Receive("4D 03 AD1F0000"); }, kGoesOn},
        {"a promotion", [this] { world.Receive("57 21 3C"); }, kGoesOn},
        {"a scene", [this] { world.Receive("57 50 07000000 FFFFFFFF 0A000000 00000000 00000000"); }, kGoesOn},
        {"an emote", [this] { world.Receive("71 09 0700 09 00000000"); }, kGoesOn},
        {"an appraisal", [this] { me.m_casting.OnAppraiseConfirmed(); }, kGoesOn},
        {"a stall", [this] { me.ShowMarketStall(true); }, kGoesOn},
        {"a move at the board", [this] { LeapOntoBoard(); }, kGoesOn},
        {"a hit", [] { g_pLifeEntityMgr->ReactToHit(kFoe, TestWorld::kMySid); }, kGoesOn},
        {"a blow", [this] { world.Receive("41 00 0700 02 224E 00 00 01 00"); }, kGoesOn},
        {"a death", [this] { Die(0.2); }, kDies},
        {"a second death order",
         [this] {
             // The order to die is repeated with no hit points left and again with full ones;
             // neither may raise the body or disturb its death.
             Die(1);
             me.SetHP(0);
             Die(1);
             me.SetHP(100);
             Die(1);
         },
         kDies},
        {"a place near by", [this] { Arrive(world.Near(0, 4)); }, kCarriedOff},
        {"a summons",
         [this] {
             // A target, a repeating attack and a clicked command are set up first, since being
             // carried 40 units away has to drop all three.
             g_pLifeEntityMgr->SelectTarget(kFoe);
             me.m_attack.repeats = true;
             me.SetClickCommand(ClickCommand::Attack);
             Arrive(world.Near(0, 40));
             EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
             EXPECT_FALSE(me.m_attack.repeats || me.m_click.command != ClickCommand::None);
         },
         kCarriedOff},
    };

    // Both foes and the other player are needed by entries of the tables: 224E in "a blow" is the
    // sid of the second foe, and the move at the board needs a partner.
    AddFoe(kFoe, 2, 2);
    AddFoe(kFoe + 1, 2, 0);
    world.AddPlayer(kOther, world.Near(-3, 0));
    for (const Deed& deed : deeds)
    {
        for (const auto& [answer, happen, outcome] : answers)
        {
            SCOPED_TRACE(fmt::format("{}, {}", deed.name, answer));
            Arrive(m_home);
            me.SetHP(100);
            me.SetCombatStance(true, true);
            // A repeating attack would strike by itself and send reports that do not belong to the
            // deed.
            me.m_attack.repeats = false;
            world.RunFor(0.5);
            // Empties the list, so that a report found later can only come from this round.
            world.TakeRequests();
            deed.begin();
            world.RunFor(0.15);
            // Worked out before the answer arrives, while the state still comes from the deed
            // alone. "Lies dead" with "nothing" stays dead, but with "a summons" it lives again.
            const bool dies = outcome == kDies || (me.IsDyingOrDead() && outcome != kCarriedOff);
            happen();
            // The report is looked for only once the body is free. Asked in the other order, an
            // early report would be taken out and lost while the body is still busy, and the wait
            // could not succeed.
            const auto isOver = [&] {
                if (dies)
                    return me.GetLifeState() == LifeState::Dead && g_pUIHandler->IsAnyVisible<CUIWarpMenu>();
                return me.GivesWayTo(ActionType::Stand) &&
                       (!deed.strikes || !world.TakeRequests("FE01").empty());
            };
            EXPECT_TRUE(world.RunUntil(isOver, 7));
            EXPECT_EQ(me.IsDyingOrDead(), dies);
            // Dying at any moment must end in a proper fall, either the clip for the present shape
            // or the one from the saddle.
            if (dies)
                EXPECT_THAT(me.Model().Primary().clipIndex, AnyOf(me.GetFallClip(), kFallFromSaddle));
            if (deed.leaps && outcome == kGoesOn)
                EXPECT_LT(me.GetPosition().FlatDistance(m_home), 1);

            ComeToRest();
            ExpectFree();
        }
    }
}

TEST_F(Body, ComesDownFromABoardInAnyShape)
{
    world.AddPlayer(kOther, world.Near(-3, 0));
    for (const char* shape : {"38", "37 D1070000"})
    {
        world.Receive(shape);
        const Vector3 place = me.GetPosition();
        LeapOntoBoard();
        // The body already stands before the leap, so without waiting for it to rise the next wait
        // would be over at once.
        EXPECT_TRUE(world.RunUntil([&] { return me.GetPosition().y > place.y + 2; })) << shape;
        EXPECT_TRUE(world.RunUntil([this] { return me.GetMotion() == Motion::Stand; })) << shape;
        // Compared exactly: the leap must not leave the body even slightly beside or above its old
        // place.
        EXPECT_EQ(me.GetPosition(), place) << shape;
    }
}

TEST_F(Body, LeavesItsMountForWhatNobodyDoesInTheSaddle)
{
    for (const char* news : {"37 D1070000", "57 31"})
    {
        // The moments reach from the very start of getting on to riding steadily, because the
        // mount has to be given up at each of them, with exactly one 5102.
        for (const float seconds : {0.0f, 0.3f, 0.8f, 3.0f})
        {
            SCOPED_TRACE(fmt::format("{}, {}", news, seconds));
            Call();
            world.RunFor(seconds);
            world.TakeRequests();
            world.Receive(news);
            EXPECT_THAT(world.TakeRequests("51"), ElementsAre("5102"));
            // Closes the windows that the news may have opened.
            g_pUIHandler->CloseAll();
            ComeToRest();
        }
    }

    // The other way round: the shape is there first and the mount comes late, so it is sent away
    // again.
    world.Receive("37 D1070000");
    world.TakeRequests();
    Call();
    EXPECT_THAT(world.TakeRequests("51"), ElementsAre("5102")) << "it was asked for before";
    EXPECT_FALSE(me.IsRiding());
}

TEST_F(Body, KeepsItsShapeWhereTheOtherOneHasNone)
{
    // Without a model file there is nothing to change into, so the player keeps its own shape and
    // has to stay able to act.
    g_pTableMgr->npcs.Find(kBandit)->modelFile.clear();
    world.Receive("37 D1070000");
    EXPECT_FALSE(me.IsTransformed());
    AddFoe(kFoe, 2, 2);
    ExpectFree();
}

TEST_F(Body, ThatHasFallenIsNotBackOnItsMountInTheNextZone)
{
    Call();
    world.RunFor(3);
    ASSERT_TRUE(me.IsRiding());
    // No message takes the mount away here; the fall and the change of zone have to end the ride.
    Die(0.1);
    world.Receive(fmt::format("01 07 0A00 {:02X}{}0700 01000000 02000000", me.GetZoneId(), HexOf(m_home)));
    EXPECT_FALSE(me.IsRiding());
    Arrive(m_home);
    EXPECT_TRUE(me.IsLifeNormal());
}

TEST_F(Body, LandsNoBlowThatNobodySees)
{
    AddFoe(kFoe, 2, 2);
    // The number is how many reports the deed itself owes. The blow that arrives in the middle of
    // it must add none, so a leap ends with no report at all.
    const std::tuple<const char*, std::function<void()>, size_t> deeds[] = {
        {"strikes", [this] { BeginBlow(); }, 1},
        {"uses a skill", [this] { BeginVigour(); }, 1},
        {"leaps", [this] { LeapHomeFrom(10); }, 0},
    };
    for (const auto& [deed, begin, reports] : deeds)
    {
        Arrive(m_home);
        world.RunFor(1);
        begin();
        world.RunFor(0.1);
        // Clears what the deed has sent so far; its own report comes later than 0.1 seconds and is
        // still counted.
        world.TakeRequests();
        world.Receive("41 00 0700 02 214E 00 00 01 00");
        world.RunFor(4);
        EXPECT_THAT(world.TakeRequests("FE"), AllOf(SizeIs(reports), Each("FE01"))) << deed;
    }
}

TEST_F(Body, LeavesTheMouseToThePlayerMeanwhile)
{
    AddFoe(kFoe, 2, 2);
    const Vector3 place = GridCellCentre(world.Near(-3, 6));
    const CPlayer& other = world.AddPlayer(kOther, place);
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"strikes", [this] { BeginBlow(); }},
        {"leaps", [this] { LeapHomeFrom(10); }},
    };
    for (const auto& [deed, begin] : deeds)
    {
        SCOPED_TRACE(deed);
        // The first round clicks on free ground. The second holds Shift and clicks on the other
        // player, which must count as a walk to that place and not select anybody.
        for (const bool pastSomebody : {false, true})
        {
            Arrive(m_home);
            world.RunFor(1);
            world.Press(platform::Key::Enter);
            world.Type("a");
            begin();
            world.Frames(2);
            // The click is tested only if the body is locked and the chat line is open, as it has
            // to close the chat and still be remembered.
            ASSERT_TRUE(me.IsMotionLocked() && g_pUIHandler->IsChatInputActive());
            if (pastSomebody)
                world.KeyDown(platform::Key::LeftShift);
            const Vector3 goal = pastSomebody ? other.GetMidPos() : GridCellCentre(world.Near(3, 8));
            world.Click(ProjectToScreen(goal).value().point);
            world.KeyUp(platform::Key::LeftShift);
            EXPECT_FALSE(g_pUIHandler->IsChatInputActive());
            EXPECT_NE(g_pLifeEntityMgr->GetTargetSID(), kOther);
            world.RunFor(5);
            // The goals lie about 6.7 and 8.5 units from home, so more than 4 means that the click
            // was carried out after the deed.
            EXPECT_GT(me.GetPosition().FlatDistance(m_home), 4) << "it goes there";
        }
    }

    // The right button has to work in mid-leap too and open the menu of the player under the
    // mouse.
    LeapHomeFrom(10);
    world.MoveMouse(ProjectToScreen(other.GetMidPos()).value().point);
    world.MouseDown(platform::MouseButton::Right);
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIPartyMenuTarget>());
}
