/*
 * Checks how the player's attacks run from the order to the report of the hit. A test usually
 * places foes near the player, gives an order or a granted blow, lets the world run and reads the
 * requests that went out. A request that starts with 41 asks for a blow, and FE followed by a
 * sequence number reports that it has struck. Around this path the tests vary walls, buffs,
 * weapons, targets, zone changes and interruptions. TakeRequests also empties the list, so many
 * tests call it first to leave out earlier traffic.
 */
#include "data/rows/BuffRows.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "tests/support/Messages.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "world/movement/PathGrid.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

using MyPlayerAttack = MyPlayerFixture;

TEST_F(MyPlayerAttack, WalksUpAttacksReportsTheHitAndGoesOnUntilTheFoeIsDead)
{
    // The far foe calls for a walk, the near one for a step to the cell centre at most. In both
    // cases the first AttackTarget sends no attack yet.
    for (const float distance : {14.0f, 2.0f})
    {
        SCOPED_TRACE(distance);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        CHumanEntity& foe = FaceFoe(world.Near(distance, 0));

        EXPECT_EQ(me.AttackTarget(), AttackResult::NotSent);
        ASSERT_TRUE(world.RunUntil([this] { return me.m_skillLocks.request.IsOut(); }));
        std::vector<std::string> requests = world.TakeRequests();
        EXPECT_EQ(requests.back(), "4100");
        requests.pop_back();
        std::erase_if(requests,
                      [](const std::string& body) { return body.starts_with("27"); });  // a new cell
        // One to four moves are allowed, since their number depends on the distance. Whichever
        // they are, the attack request must come after them.
        EXPECT_THAT(requests,
                    AllOf(SizeIs(AllOf(Ge(1u), Le(4u))), Each(AllOf(StartsWith("2201"), EndsWith("01")))));
        EXPECT_TRUE(me.IsOnCellCentre());

        GrantAttack(42);
        world.Frames(2);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        ASSERT_TRUE(world.RunUntil([this] { return me.GetActionState() != ActionState::MeleeAttack; }));
        world.Frames();
        // 2A is 42, the sequence granted above. The report comes first, and the next attack is
        // asked for without a new order.
        EXPECT_THAT(world.TakeRequests(), ElementsAre("FE2A", "4100"));

        foe.SetHP(0);
        world.RunFor(1);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        // The next round creates its foe under the same id.
        g_pLifeEntityMgr->Delete(kFoe);
    }
}

TEST_F(MyPlayerAttack, AFoeIsReachedThoughTheCellBeforeItIsWalledIn)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    Vector3 before;
    ASSERT_EQ(me.CheckRange(RangeKind::Attack, *g_pLifeEntityMgr->GetTarget(), &before),
              RangeResult::Approach);
    // CheckRange has just named the cell the player would walk to. Blocking exactly that one
    // forces the search to find another place to strike from.
    Tile& wall = TileAt(before);
    const Tile open = wall;
    wall.flags &= ~tile_flag::kWalkable;
    world.Press(platform::Key::Space);
    world.RunFor(6);
    // The tile belongs to the terrain, so it gets its old flags back before anything else uses it.
    wall = open;
    EXPECT_THAT(world.TakeRequests("41"), Not(IsEmpty()));
}

TEST_F(MyPlayerAttack, AFoeThatStandsInsideSomethingIsReachedFromBesideIt)
{
    constexpr int kRival = 20;
    me.m_duel.running = true;
    me.m_fReach = 1;
    const Vector3 middle = GridCellCentre(world.Near(10, 0));
    Tile& wall = TileAt(middle);
    const Tile open = wall;
    wall.flags &= ~tile_flag::kWalkable;
    // Tries nine places around the centre of the blocked cell, so that the result does not depend
    // on which side of it the rival leans to.
    for (const float east : {-0.9f, 0.0f, 0.9f})
        for (const float north : {-0.9f, 0.0f, 0.9f})
        {
            me.Teleport(world.Near(0, 0));
            me.ResetToStand();
            // The chained assignment puts both players in the same camp.
            world.AddPlayer(kRival, middle + Vector3{east, 0, north}).m_iCamp = me.m_iCamp =
                TestWorld::kEnemyCamp;
            g_pLifeEntityMgr->SelectTarget(kRival);
            world.Press(platform::Key::Space);
            world.RunFor(4);
            EXPECT_THAT(world.TakeRequests("41"), Not(IsEmpty())) << east << ", " << north;
            g_pLifeEntityMgr->Delete(kRival);
        }
    wall = open;
}

TEST_F(MyPlayerAttack, WhoeverIsHeldInPlaceFightsOnFromThere)
{
    AddFoe(kFoe, 2, 2);
    // A player who can walk moves to a cell centre before striking. Here it stands off the centre
    // with zero speed, so the attack has to be sent from where it is.
    me.Teleport(me.GetPosition() + Vector3{0.3f, 0, 0.2f});
    ASSERT_FALSE(me.IsOnCellCentre());
    me.SetSpeeds(0, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    EXPECT_EQ(me.AttackTarget(), AttackResult::Sent);
    world.RunFor(1);
    EXPECT_EQ(me.UseSkill(kWillowCut), SkillResult::Sent);
}

TEST_F(MyPlayerAttack, StaysInAFightWhereItStandsWhenItsLeaderGoesOn)
{
    me.Teleport(GridCellCentre(world.Near(0, 0)));
    AddFoe(kFoe, 2, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.m_iFollowSid = 8;
    EXPECT_EQ(me.AttackTarget(), AttackResult::Sent);
    // Had the leader's id stayed, following would pull the player out of the fight.
    EXPECT_EQ(me.m_iFollowSid, kNoSid);
}

TEST_F(MyPlayerAttack, WhatKeepsItFromFightingOnIsToldOnce)
{
    CPlayer& rival = world.AddPlayer(8, world.Near(1, 2));
    rival.m_iCamp = -1;
    rival.SetHP(100);
    me.Teleport(GridCellCentre(me.GetPosition()));
    me.ResetToStand();
    Messages messages;
    for (const BuffKind kind : {BuffKind::Rooted, BuffKind::Stunned, BuffKind::Protection})
    {
        SCOPED_TRACE(static_cast<int>(kind));
        g_pLifeEntityMgr->SelectTarget(8);
        me.AddBuff(TestWorld::Buff(kind));
        // Repeating makes the player try again during the whole second, so a message for each try
        // would show up as more than one.
        me.m_attack.repeats = true;
        world.RunFor(1);
        EXPECT_THAT(messages.Take(), SizeIs(1));
        me.RemoveBuff(me.m_buffs.front().row->id);
        world.Frames(2);
    }
}

TEST_F(MyPlayerAttack, ABlowFallsOnItsOwnTargetThoughAnotherHasBeenChosen)
{
    AddFoe(kFoe, 2, 2);
    AddFoe(kFoe + 1, 16, 0);
    // The chosen target and the target of the blow differ on purpose. The action in progress must
    // take the second, or the hit would go to a foe that was never struck.
    me.m_attack.targetSid = kFoe + 1;
    BeginBlow();
    ASSERT_EQ(me.GetMotion(), Motion::MeleeAttack);
    EXPECT_EQ(me.m_actionInProgress.targetSid, kFoe);
}

TEST_F(MyPlayerAttack, ABlowLandsThoughTheServerGrantsMoreOfThemMeanwhile)
{
    AddFoe(kFoe, 2, 2);
    world.TakeRequests();
    // A grant arrives every 0.2 seconds, before the running blow is over. Starting afresh each
    // time would keep it from ever striking, so only the first is reported, while the counter
    // still moves on from 4 to 5.
    for (const char* sequence : {"01", "02", "03", "04"})
    {
        world.Receive(fmt::format("41 00 0700 {} 214E 00 00 01 00", sequence));
        world.RunFor(0.2);
    }
    EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE01"));
    EXPECT_EQ(me.m_AttackSync.NextSequence(), 5) << "they count all the same";
}

// The server has decided one hit, and the clips show two.
TEST_F(MyPlayerAttack, ABlowIsReportedOnceHoweverOftenItStrikes)
{
    AddFoe(kFoe, 2, 2);
    const std::pair<const char*, std::function<void()>> attackers[] = {
        {"a sword", [&] { me.m_attackKind = AttackKind::Sword; }},
        {"a fan", [&] { me.m_attackKind = AttackKind::Fan; }},
        {"a thrown weapon", [&] { me.m_attackKind = AttackKind::Thrown; }},
        {"a bandit's shape", [&] { me.TransformToNpc(kBandit); }},
    };
    for (const auto& [what, arm] : attackers)
    {
        arm();
        world.RunFor(2);
        world.TakeRequests();
        BeginBlow();
        world.Frames();
        // The clip can be reached only once the blow is playing, hence the frame before. It gets
        // two strike events, at frames 3 and 15 from its start, and its own are put back after the
        // check because the clip is not a copy.
        J8AnimClip& clip = const_cast<J8AnimClip&>(*me.Model().Primary().clip);
        const auto events =
            std::exchange(clip.motionEventFrames, {clip.startFrame + 3, clip.startFrame + 15});
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests("FE"), ElementsAre("FE01")) << what;
        clip.motionEventFrames = events;
    }
}

TEST_F(MyPlayerAttack, WhoLeavesTheZoneReportsNoBlowThere)
{
    // Taken before any of the ways is tried, so that each round can return to the same spot.
    const std::string home = HexOf(me.GetPosition());
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a portal", [] { g_EntryWait.AwaitPortal(); }},
        {"into the same zone", [&] { world.Receive("73 02" + home); }},
        {"into another",
         [&] {
             world.Receive("73 03" + HexOf({100, 0, 120}));
         }},
        {"on another server", [&] { world.Receive("01 07 0A00 02" + home + "0700 01000000 02000000"); }},
    };
    for (const auto& [way, leave] : ways)
        for (const bool isSkill : {false, true})
        {
            SCOPED_TRACE(way);
            world.Receive("73 02" + home);
            world.Receive("24" + home.substr(0, 16));
            AddFoe(kFoe, 2, 2);
            me.SetCombatStance(true, true);
            world.RunFor(1);
            isSkill ? BeginVigour() : BeginBlow();
            world.Frames(2);
            // The blow or skill must be under way at the moment of leaving, or the missing report
            // would mean nothing.
            ASSERT_TRUE(me.IsMotionLocked());
            leave();
            // Long enough for the strike to come if the motion were wrongly carried on.
            world.RunFor(2);
            EXPECT_THAT(world.TakeRequests("FE"), IsEmpty());
        }
}

TEST_F(MyPlayerAttack, ABlowLandsWhicheverWeaponIsInHandByThen)
{
    constexpr uint8_t kSwordKind = 102;
    constexpr uint8_t kSpearKind = 104;
    constexpr uint8_t kBowKind = 105;
    constexpr uint8_t kFanKind = 70;
    FaceFoe(world.Near(2, 0));
    world.AddNpc(kFoe + 1, kBandit, world.Near(2, 1), -1);
    me.m_iAttackRepeat = CHumanEntity::kSingleAttack;
    me.m_hitTargets = {kFoe + 1, kFoe};
    me.m_attack.targetSid = kFoe;
    uint8_t sequence = 41;
    // The action is chosen for the first weapon and granted after the change to the second: a
    // spear's MultiAttack with a fan in hand, then a sword's MeleeAttack with a bow. The sequence
    // is raised before use, so the reports are FE2A for 42 and FE2B for 43.
    for (const auto& [before, after] : {std::pair{kSpearKind, kFanKind}, {kSwordKind, kBowKind}})
    {
        me.SetWeaponKind(before);
        me.m_attack.action = before == kSpearKind ? ActionType::MultiAttack : ActionType::MeleeAttack;
        world.TakeRequests();
        me.SetWeaponKind(after);
        GrantAttack(++sequence);
        world.RunFor(2);
        EXPECT_THAT(world.TakeRequests("FE"), ElementsAre(fmt::format("FE{:02X}", sequence))) << +after;
    }
}

TEST_F(MyPlayerAttack, ASpearStrikesWhoeverStandsBesideTheTargetOnceEach)
{
    AddFoe(kFoe, 2, 0);
    AddFoe(kFoe + 1, 2, 0.5f);
    AddFoe(kFoe + 2, -2, 0);
    me.m_attackKind = AttackKind::Spear;
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.AttackTarget();
    ASSERT_TRUE(world.RunUntil([&] { return me.m_skillLocks.request.IsOut(); }));
    // After the target 214E comes the count 02 and then the two struck, 214E and 224E. The ids
    // have their low byte first, so 224E is kFoe + 1. The third foe stands on the opposite side of
    // the player and must be missing.
    EXPECT_THAT(world.TakeRequests("44"), ElementsAre(MatchesRegex("44......214E02214E..224E..")));
}

TEST_F(MyPlayerAttack, ABlowThatASkillCutsOffDoesNotDelayTheNextOnes)
{
    FaceFoe(world.Near(2, 0));
    me.m_attack.targetSid = kFoe;
    GrantAttack(42);
    // The skill replaces the motion before the blow is through. Its report, FE2A, is still owed,
    // and if it were lost or kept waiting, blow 43 would be held up as well.
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Skill, kFoe, kWillowCut});
    world.RunFor(2);
    GrantAttack(43);
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), AllOf(Contains("FE2A"), Contains("FE2B")));
}

TEST_F(MyPlayerAttack, TheButtonForRepeatedAttacksShowsHowItAttacks)
{
    AddFoe(kFoe, 4, 0);
    me.ToggleAttackRepeat();
    me.SetCombatStance(false, true);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.Press(platform::Key::Space);
    ASSERT_TRUE(me.m_bCombatStance);
    // Compares the light with the mode itself, so the test does not depend on which mode the
    // toggle ends in.
    EXPECT_EQ(me.m_stateLights.IsOn(StateButton::AttackRepeat),
              me.m_iAttackRepeat == CMyPlayer::kRepeatingAttack);
}

TEST_F(MyPlayerAttack, WhoeverStrikesItBecomesItsTargetButNotWhoHelps)
{
    AddFoe(kFoe, 2, 2);
    BeginVigour();
    // The skill the player uses on itself must not make it its own target. Only the foe's skill in
    // the message below sets one.
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
    world.Receive("42 0A00 214E BD1B0000" + HexOf(me.GetPosition()) + "0700 01 0700 01");
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kFoe);
}

TEST_F(MyPlayerAttack, ConfusionAllowsNoTargetUntilItsLastBuffIsGone)
{
    AddFoe(kFoe, 4, 0);
    const auto keepsTarget = [this] {
        g_pLifeEntityMgr->SelectTarget(kFoe);
        world.Frames(2);
        return g_pLifeEntityMgr->GetTargetSID() == kFoe;
    };
    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    // Doubles the buff, so that removing one leaves another. A plain flag cleared at the first
    // removal would let the player choose a target too early.
    me.m_buffs.push_back(me.m_buffs.back());
    me.RemoveBuff(me.m_buffs.front().row->id);
    EXPECT_FALSE(keepsTarget());
    me.RemoveBuff(me.m_buffs.front().row->id);
    EXPECT_TRUE(keepsTarget());

    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    // Replacing the whole list does not go through RemoveBuff in this test, yet it must lift the
    // confusion too.
    me.SetBuffs({});
    EXPECT_TRUE(keepsTarget()) << "a new record of the character no longer names it";
}

TEST_F(MyPlayerAttack, AConfusedFighterStrikesWhoeverIsNearButStaysWhereItIs)
{
    AddFoe(kFoe, 8, 0);
    me.ResetToStand();
    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    me.m_attack.repeats = true;
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("22"), IsEmpty());
    // The foe is moved instead of the player, which shows that it strikes once somebody is in
    // reach, although it sent no move of its own while the foe was 8 away.
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(2, 0));
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("41"), Not(IsEmpty()));
}
