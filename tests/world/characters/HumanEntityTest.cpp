/*
 * Plays whole scenes with characters in a TestWorld: appearing, fighting, buffs, labels and
 * leaving. Actions mostly enter through g_pLifeEntityMgr, as reports about a sid, and time then
 * runs in frames until the effect, clip or request that a test waits for shows up. EffectWatch
 * tells which effects have started since it was last asked, and TakeRequests does the same for
 * what was sent to the server. Entities can be deleted while others still refer to them, so
 * several tests look them up again by sid.
 */
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXManager.h"
#include "procedures/GameProc.h"
#include "tests/support/TestWorld.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/flight/MissileMgr.h"
#include "world/items/ItemInstance.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/HouseNamePlate.h"
#include "world/overhead/UIChatBoard.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace
{
constexpr int kElder = 1001;
constexpr int kBandit = 2001;
constexpr int kArcher = 2002;
constexpr int kWolf = 2101;
constexpr int kFreeId = 987000;  // in any table
constexpr int kSid = 20001;
constexpr int kOtherSid = 20002;
constexpr int kPetSid = 2509;
constexpr int kFox = 6001;

// The files of the effects that have started since it was made.
class EffectWatch
{
public:
    // The first Take throws away what started earlier.
    EffectWatch() { Take(); }

    std::vector<std::string> Take()
    {
        const int32_t probe = g_pFXManager->TriggerFX(3, {})->GetHandle();
        std::vector<std::string> files;
        for (int32_t handle = m_last + 1; handle < probe; ++handle)
        {
            if (const CJ8FXBundle* effect = g_pFXManager->GetFX(handle))
                files.push_back(effect->GetFileName());
        }
        m_last = probe;
        return files;
    }

private:
    int32_t m_last = 0;
};

auto IsEffect(const char* stem)
{
    return testing::HasSubstr(stem);
}

BuffEntry Buff(int kind)
{
    return TestWorld::Buff(static_cast<BuffKind>(kind));
}

std::vector<int> RunningSlots(const CHumanEntity& character)
{
    std::vector<int> slots;
    // Slots are visited in ascending order, so expected lists must be sorted by slot and not by
    // buff.
    for (int slot = 0; slot < kStateSlotCount; ++slot)
    {
        if (character.GetStateFX(static_cast<StateSlot>(slot)))
            slots.push_back(slot);
    }
    return slots;
}

// A held one throws the weapon; another calls down lightning.
int AddSkill(bool held, float dashSpeed = 0)
{
    // A held skill gets the next id, 987001, so both kinds can be in the table at once.
    SkillTableRow& row = g_pTableMgr->skills.Add(kFreeId + held);
    row.statCode = held ? 20 : 1;
    // The clip and the dash go into the first phase of a held skill and the second phase of the
    // other.
    row.phases[held ? 0 : 1] = {npc_clip::kFirstSkill, dashSpeed};
    row.hitEffect = 504;
    row.strikeSeconds = 0.3f;
    return row.id;
}

float FrameInClip(const CHumanEntity& character)
{
    // Frames are numbered through the whole model, so the clip's first frame is taken off.
    const AnimState& state = character.Model().Primary();
    return state.frame - state.clip->startFrame;
}
}  // namespace

TEST(HumanEntity, AppearsWalksAttacksDiesFadesAndLeaves)
{
    TestWorld world;
    const Vector3 start = world.Near(1, 6);
    const Vector3 goal = world.Near(1, 2);
    AppearInfo record = world.NpcRecord(kSid, kBandit, start);
    record.destination = goal;
    record.speed = 2;
    ASSERT_TRUE(g_pLifeEntityMgr->AddOrUpdateNpc(record));
    CHumanEntity& bandit = *g_pLifeEntityMgr->FindHuman(kSid);
    EXPECT_EQ(bandit.GetName(), "Bandit");
    EXPECT_EQ(bandit.m_attackKind, AttackKind::Sabre);
    EXPECT_LT(bandit.GetAlpha(), 1);

    world.RunFor(1);
    EXPECT_EQ(bandit.GetClip(), npc_clip::kWalk);
    // At a speed of 2 the first second covers half of the 4 units; the tolerance allows for a few
    // frames more or less.
    EXPECT_NEAR(bandit.GetPosition().z, start.z - 2, 0.15f);
    EXPECT_NEAR(bandit.GetDirection().z, -1, 0.001f);
    world.RunFor(2);
    EXPECT_EQ(bandit.GetPosition(), goal);
    EXPECT_EQ(bandit.GetClip(), npc_clip::kStand);
    EXPECT_EQ(bandit.GetAlpha(), 1);

    // The hit shows when the blade falls, not when the attack is reported.
    CHumanEntity& wolf = world.AddNpc(kOtherSid, kWolf, world.Near(3, 2));
    EffectWatch effects;
    // The first variant is chosen so that the frame at which the blade falls is known.
    bandit.m_iAttackVariant = 0;
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::MeleeAttack, kOtherSid});
    EXPECT_NEAR(bandit.GetDirection().x, 1, 0.001f);
    ASSERT_TRUE(world.RunUntil([&] { return wolf.GetClip() == npc_clip::kHit; }, 1));
    EXPECT_NEAR(FrameInClip(bandit), 12.5f, 1.6f);
    EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("hit")));
    world.RunFor(1);
    // The rest of the clip must not strike a second time.
    EXPECT_THAT(effects.Take(), IsEmpty());
    EXPECT_EQ(bandit.GetClip(), npc_clip::kBattleStand);
    // The blow was struck by someone else, so this client has nothing to report.
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    bandit.AddBuff(Buff(6));
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Die});
    ASSERT_TRUE(world.RunUntil([&] { return bandit.GetLifeState() == LifeState::Dead; }, 2));
    EXPECT_EQ(bandit.GetClip(), npc_clip::kFall);
    EXPECT_THAT(RunningSlots(bandit), IsEmpty());
    // The body stays opaque for 2.9 seconds and is visibly fading at 3.7. After that the entity is
    // deleted, which is why the last check looks it up by sid and no longer uses the reference.
    world.RunFor(2.9);
    EXPECT_EQ(bandit.GetAlpha(), 1);
    world.RunFor(0.8);
    EXPECT_LT(bandit.GetAlpha(), 0.8f);
    EXPECT_TRUE(world.RunUntil([] { return !g_pLifeEntityMgr->Find(kSid); }, 2));
}

TEST(HumanEntity, TheLocalPlayersBlowIsReportedOnceAtItsEventAndAWardedOneLooksDifferent)
{
    TestWorld world;
    CHumanEntity& wolf = world.AddNpc(kSid, kWolf, world.Near(0, 2));
    world.RunFor(0.5);
    const struct
    {
        uint8_t result;
        bool critical;
        const char* effect;
    } cases[] = {{0, false, "hit"}, {0, true, "critical"}, {1, false, "parry"}};
    for (const auto& blow : cases)
    {
        SCOPED_TRACE(blow.effect);
        EffectWatch effects;
        // Requests left from the round before are thrown away, so that the FE expected below
        // belongs to this blow.
        world.TakeRequests();
        wolf.SetHitResult(TestWorld::kMySid, blow.result);
        wolf.SetHitStyle(blow.critical);
        g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MeleeAttack, kSid});
        world.Frames(5);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());

        std::vector<std::string> shown;
        // The predicate keeps what it took, because a second Take would no longer return the
        // effect that ended the wait.
        ASSERT_TRUE(world.RunUntil([&] { return !(shown = effects.Take()).empty(); }, 1));
        EXPECT_THAT(shown, ElementsAre(IsEffect(blow.effect)));
        // The stored result is used up by the blow, so a parry cannot colour the next one.
        EXPECT_EQ(wolf.GetHitResult(TestWorld::kMySid), 0);
        // The requests are read long after the strike, so a second report of the same blow would
        // be caught.
        world.RunFor(1.5);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FE")));
    }
}

TEST(HumanEntity, AFastAttackerStrikesEveryBlow)
{
    TestWorld world;
    CHumanEntity& bandit = world.AddNpc(kSid, kBandit, world.Near(0, 4));
    world.AddNpc(kOtherSid, kWolf, world.Near(0, 6));
    world.RunFor(0.5);
    EffectWatch effects;
    for (int blow = 0; blow < 3; ++blow)
    {
        bandit.m_iAttackVariant = 0;
        g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::MeleeAttack, kOtherSid});
        // The next attack arrives at 90 percent of the clip, before the last one has ended.
        // Restarting it must neither lose the blow nor show it twice.
        world.RunFor(0.9 * bandit.GetClipLength(npc_clip::kFirstAttack));
        EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("hit")));
    }
}

TEST(HumanEntity, AnArcherLoosesOneMissileAnAttack)
{
    // A pet is looked up differently from an NPC, so both kinds of target are tried, each in a new
    // world.
    for (const int target : {kOtherSid, kPetSid})
    {
        TestWorld world;
        world.AddNpc(kSid, kArcher, world.Near(-8, 4));
        world.AddNpc(kOtherSid, kWolf, world.Near(8, 4));
        world.AddPet(kPetSid, kFox, world.Near(8, 6));
        g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::RangedAttack, target});
        world.Frames(5);
        EXPECT_THAT(g_pMissileMgr->All(), IsEmpty());
        world.RunFor(0.7);
        // Archer and target stand 16 units apart, which keeps the missile in the air at the time
        // of counting.
        EXPECT_EQ(g_pMissileMgr->All().size(), 1u);
    }
}

TEST(HumanEntity, ASweepReachesPetsToo)
{
    TestWorld world;
    world.AddPet(kPetSid, kFox, world.Near(0, 2)).SetHitResult(TestWorld::kMySid, 1);
    // The targets of a sweep come from this list, so it must be filled before the action is set.
    g_pMyPlayer->m_hitTargets = {kPetSid};
    world.TakeRequests();
    g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MultiAttack, kPetSid});
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FE")));
    EXPECT_EQ(FindCombatant(kPetSid)->GetHitResult(TestWorld::kMySid), 0);
}

TEST(HumanEntity, ASkillHitsEachListedTargetThatIsStillThere)
{
    TestWorld world;
    CHumanEntity& bandit = world.AddNpc(kSid, kBandit, world.Near(0, 4));
    world.AddNpc(kOtherSid, kWolf, world.Near(2, 4));
    const CHumanEntity& second = world.AddNpc(kOtherSid + 1, kWolf, world.Near(-2, 4));
    // No entity has the sid 29999; it stands in the middle to show that a gap does not end the
    // list.
    bandit.m_hitTargets = {kOtherSid, 29999, kOtherSid + 1};
    EffectWatch effects;
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Skill, kOtherSid, AddSkill(false)});
    world.RunFor(0.8);
    EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("lightning"), IsEffect("lightning")));
    // The second wolf stands at x -2 and the bandit at 0, so turning towards the attacker means
    // facing along positive x.
    EXPECT_NEAR(second.GetDirection().x, 1, 0.001f);
    EXPECT_TRUE(world.RunUntil([&] { return bandit.GetActionState() == ActionState::Standing; }, 2));
}

TEST(HumanEntity, ADashClimbsTheSlope)
{
    TestWorld world;
    const Vector3 foot = OnGround({320, 0, 316});
    const CHumanEntity& bandit = world.AddNpc(kSid, kBandit, foot);
    world.AddNpc(kOtherSid, kWolf, OnGround({332, 0, 316}));
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Skill, kOtherSid, AddSkill(false, 6)});
    world.RunFor(0.8);
    EXPECT_GT(bandit.GetPosition().y, foot.y + 1);
    // The height must be that of the ground below at each step and not a straight line between the
    // two ends.
    EXPECT_EQ(bandit.GetPosition().y, OnGround(bandit.GetPosition()).y);
}

TEST(HumanEntity, ADashLeadsNoFurtherThanToItsTargetHoweverLongTheFrames)
{
    TestWorld world;
    const CHumanEntity& bandit = world.AddNpc(kSid, kBandit, world.Near(0, 0));
    const CHumanEntity& wolf = world.AddNpc(kOtherSid, kWolf, world.Near(0, 8));
    SkillTableRow& leap = g_pTableMgr->skills.Add(kFreeId);
    // At a speed of 20, a frame of 0.2 seconds covers 4 units. Two such steps would end on top of
    // the wolf 8 units away, so the second one must be cut short, 3 units before it.
    leap.phases[0] = {npc_clip::kFirstSkill, 20};
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Skill, kOtherSid, leap.id});
    for (int frame = 0; frame < 10; ++frame)
    {
        world.GetClock().Advance(0.2);
        world.Frames();
    }
    EXPECT_NEAR(wolf.GetPosition().z - bandit.GetPosition().z, 3, 0.1f);
}

TEST(HumanEntity, AThrownWeaponVisitsItsTargetsAndComesBackWhateverVanishes)
{
    TestWorld world;
    const int skill = AddSkill(true);
    const struct
    {
        const char* what;
        std::function<void(CHumanEntity&)> inFlight;
        // Deleting a target on the list costs its hit alone, while taking the weapon from the hand
        // costs both.
        size_t hits;
    } cases[] = {
        {"nothing", [](CHumanEntity&) {}, 2},
        {"the first target", [](CHumanEntity&) { g_pLifeEntityMgr->Delete(kOtherSid); }, 1},
        {"the weapon", [](CHumanEntity& thrower) { thrower.Model().PlugAlloc(0); }, 0},
    };
    for (const auto& flight : cases)
    {
        SCOPED_TRACE(flight.what);
        // The thrower of the round before may have lost its weapon, so each round starts with a
        // new one.
        g_pLifeEntityMgr->Delete(kSid);
        CHumanEntity& bandit = world.AddNpc(kSid, kBandit, world.Near(0, 4));
        world.AddNpc(kOtherSid, kWolf, world.Near(4, 4));
        world.AddNpc(kOtherSid + 1, kWolf, world.Near(4, 8));
        bandit.m_hitTargets = {kOtherSid, kOtherSid + 1};
        const CJ8ThrowWeapon& hand = *bandit.Model().GetThrowWeapon(0);
        g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Skill, kOtherSid, skill});
        ASSERT_TRUE(world.RunUntil([&] { return hand.GetState() != CJ8ThrowWeapon::State::Idle; }, 1));

        // Made after the weapon has left the hand, so that what it counts are the hits.
        EffectWatch effects;
        size_t hits = 0;
        flight.inFlight(bandit);
        EXPECT_TRUE(world.RunUntil([&] {
            hits += effects.Take().size();
            return hand.GetFlight() == CJ8ThrowWeapon::Flight::Arc;
        }));
        EXPECT_EQ(hits, flight.hits);
        world.Frames();
        // The weapon is fetched again and compared with the thrower's middle, because the flight
        // has to end near the hand in all three cases.
        const Vector3 place = bandit.Model().GetThrowWeapon(0)->GetFlightMatrix().GetPos();
        EXPECT_LT(place.Distance(bandit.GetMidPos()), 1.5f);
    }
}

TEST(HumanEntity, BuffsStartAndStopTheirSlots)
{
    TestWorld world;
    CHumanEntity& bandit = world.AddNpc(kSid, kBandit, world.Near(0, 4));
    const struct
    {
        std::vector<int> held;
        std::vector<int> slots;
        // Removing the last buff shows which slot was its own. Of 3 and 4, for example, 4 goes and
        // slot 12 stops with it, so 13 belongs to 3. Buff 16 takes no slot away, and 1 and 26
        // start none.
        std::vector<int> slotsWithoutTheLast;
    } cases[] = {
        {{3, 4}, {12, 13}, {13}}, {{5, 3}, {13, 16}, {16}},     {{6, 7, 21}, {10, 11, 25}, {10, 11}},
        {{8, 22}, {7, 8}, {8}},   {{23, 16}, {9, 29}, {9, 29}}, {{1, 26}, {}, {}},
    };
    for (const auto& buffs : cases)
    {
        std::vector<BuffEntry> entries;
        std::ranges::transform(buffs.held, std::back_inserter(entries), Buff);
        // SetBuffs replaces the whole set, so the slots of the case before must be gone as well.
        bandit.SetBuffs(entries);
        world.Frames();
        EXPECT_EQ(RunningSlots(bandit), buffs.slots);
        bandit.OnBuffRemoved(entries.back());
        EXPECT_EQ(RunningSlots(bandit), buffs.slotsWithoutTheLast);
    }

    bandit.AddBuff(Buff(11));
    bandit.SetPosition(world.Near(5, 5));
    world.Frames();
    // The reference outlives its owner on purpose: it must become empty when the effect ends and
    // not point at freed memory.
    const FXRef venom = bandit.GetStateFX(StateSlot::FirstBuff);
    EXPECT_EQ(venom.Get()->GetPosition(), bandit.GetMidPos());
    g_pLifeEntityMgr->Delete(kSid);
    EXPECT_TRUE(world.RunUntil([&] { return !venom; }));
}

TEST(HumanEntity, StealthHidesAndDeselectsUnlessItIsSeenThrough)
{
    TestWorld world;
    CPlayer& thief = world.AddPlayer(20, world.Near(0, 4));
    thief.AddBuff(Buff(6));
    g_pLifeEntityMgr->SelectTarget(20);
    thief.AddBuff(TestWorld::Buff(BuffKind::Stealth));
    EXPECT_TRUE(thief.m_bHidden);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
    // The slot of buff 6 stops as well, since an effect would show where the thief stands.
    EXPECT_THAT(RunningSlots(thief), IsEmpty());

    // The sight is granted before the buffs are set again, because it is SetBuffs that decides
    // anew between hidden and faint.
    g_pMyPlayer->m_bSeesHidden = true;
    thief.SetBuffs(std::vector{TestWorld::Buff(BuffKind::Stealth)});
    EXPECT_FALSE(thief.m_bHidden);
    EXPECT_EQ(thief.GetAlpha(), 0.2f);
    thief.SetBuffs({});
    EXPECT_EQ(thief.GetAlpha(), 1);
}

TEST(HumanEntity, SetUpChoosesBetweenWalkingAndFacing)
{
    TestWorld world;
    const Vector3 place{251.1f, world.Near(1, 4).y, 234.1f};
    const struct
    {
        const char* what;
        int camp;
        float toGo;
        int16_t facing;
        float degrees;  // -1: it walks
    } cases[] = {
        {"a monster under way", 1000, 3, 90, -1},
        {"less than a unit to go", 1000, 0.5f, 90, 90},
        {"any facing", 1000, 0, kAnyFacing, 77},
        {"a villager neither walks nor takes the facing", kNoCamp, 3, 90, 77},
    };
    for (const auto& arrival : cases)
    {
        SCOPED_TRACE(arrival.what);
        AppearInfo record = world.NpcRecord(kSid, kBandit, place, arrival.camp);
        record.destination.x += arrival.toGo;
        record.speed = 3;
        record.facing = arrival.facing;
        CHumanEntity npc(EntityKind::Npc);
        // The scripted 77 is the random facing that the third and fourth case fall back on.
        Random::Script({77});
        ASSERT_TRUE(npc.Create(record, false));
        EXPECT_EQ(npc.m_action.type == ActionType::Move, arrival.degrees < 0);
        // The walker heads along positive x, which is a yaw of 0, so std::max turns its -1 into
        // the expected angle; the 90 in its record is ignored.
        EXPECT_NEAR(ToDegrees(npc.GetYaw()), std::max(arrival.degrees, 0.0f), 0.01f);
        EXPECT_EQ(npc.GetSignBoard() != nullptr, arrival.camp == kNoCamp);
    }

    // What a damaged or unknown record gives must not harm the frame.
    AppearInfo odd = world.NpcRecord(kSid, 99999, place);
    // Without a table row for the kind, Create fails, and the manager must cope with the same
    // record.
    EXPECT_FALSE(CHumanEntity(EntityKind::Npc).Create(odd, false));
    g_pLifeEntityMgr->AddOrUpdateNpc(odd);
    odd = world.NpcRecord(kOtherSid, kWolf, place);
    // A destination that is no number, an endless speed and an attack speed of 0 must not spread
    // into the position or the attack interval.
    odd.destination = {NAN, 1e30f, -5};
    odd.speed = INFINITY;
    odd.attackSpeed = 0;
    g_pLifeEntityMgr->AddOrUpdateNpc(odd);
    world.RunFor(0.5);
    CHumanEntity& wolf = *g_pLifeEntityMgr->FindHuman(kOtherSid);
    EXPECT_TRUE(wolf.GetPosition().IsFinite());
    EXPECT_FALSE(wolf.SetMove({.start = place, .end = {-1, 0, 5}, .speed = 1}));
    EXPECT_TRUE(std::isfinite(wolf.GetAttackInterval()));
}

TEST(HumanEntity, AMonsterThatIsRevivedInItsFallWalksOn)
{
    TestWorld world;
    AppearInfo record = world.NpcRecord(kSid, kWolf, world.Near(2, 2));
    record.destination = world.Near(2, 6);
    record.speed = 1;
    g_pLifeEntityMgr->AddOrUpdateNpc(record);
    world.RunFor(0.3);
    g_pLifeEntityMgr->SetActionOf(kSid, {ActionType::Die});
    world.RunFor(0.3);
    CLifeEntity& wolf = *g_pLifeEntityMgr->Find(kSid);
    // This move waits for the end of the fall. At a speed of 30 it would carry the wolf its 28
    // units within a second, so the last check would notice if the revival let it through.
    wolf.SetPendingMove(TrackRecord{.start = world.Near(2, 2), .end = world.Near(2, 30), .speed = 30});
    g_pLifeEntityMgr->AddOrUpdateNpc(record);
    world.RunFor(2);
    EXPECT_TRUE(wolf.IsLifeNormal());
    // Two seconds at a speed of 1 lead from z 2 to z 4, with a tolerance of 1.
    EXPECT_LT(wolf.GetPosition().FlatDistance(world.Near(2, 4)), 1) << "by the way that the record names";
}

TEST(HumanEntity, ARingTellsWhoseSideAnNpcIsOn)
{
    TestWorld world;
    constexpr int kCamp = 2100;
    NpcTableRow& row = g_pTableMgr->npcs.Add(kFreeId);
    row = *NpcTable::Find(kBandit);
    // Copying the bandit's row has overwritten the id too, so it is set again.
    row.id = kFreeId;
    row.npcType = static_cast<uint8_t>(NpcType::SideMarked);
    EffectWatch effects;
    const CHumanEntity& guard = world.AddNpc(kSid, kFreeId, world.Near(2, 2), kCamp);
    EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("aura_red")));
    g_pMyPlayer->m_iCamp = kCamp;
    world.Frames(2);
    // The player's own side has changed, not the guard's, so the ring must be compared anew as
    // frames pass.
    EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("aura_blue")));
    // 214E is the guard's sid 20001 and E8030000 is camp 1000, no longer the player's 2100.
    world.Receive("01 B6 0A00 214E0000 E8030000");
    EXPECT_THAT(effects.Take(), ElementsAre(IsEffect("aura_red"))) << "it has changed sides";

    const size_t count = g_pFXManager->GetCount();
    world.Receive("36 214E 00");
    EXPECT_TRUE(guard.m_bHidden);
    // Hiding the guard must end the ring as well, which shows in the falling number of effects.
    EXPECT_TRUE(world.RunUntil([&] { return g_pFXManager->GetCount() < count; })) << "it would give it away";
}

TEST(HumanEntity, PlateAndBalloonFollowTheHeadAnywhereOnTheScreen)
{
    TestWorld world;
    CHumanEntity& wolf = world.AddNpc(kSid, kWolf, world.Near(1, -1));
    g_pLifeEntityMgr->SelectTarget(kSid);
    wolf.ShowChatBoard("Grr", 0);
    world.RunFor(5);
    const Point head = ProjectToScreen(wolf.GetTopPos())->point;
    ASSERT_GT(head.y, 768 / 2) << "the lower half is where plates got lost";
    EXPECT_TRUE(wolf.GetPlate()->IsVisible());
    EXPECT_LT(wolf.GetChatBoard()->GetPos().y, head.y);

    // The first text has already been up for 5 seconds. The second is still there after 6.9 and
    // gone after 7.1, so a new text starts the 7 seconds from the beginning.
    wolf.ShowChatBoard("Grrr", 0);
    world.RunFor(6.9);
    EXPECT_TRUE(wolf.GetChatBoard()->IsVisible());
    world.RunFor(0.2);
    EXPECT_FALSE(wolf.GetChatBoard()->IsVisible());

    wolf.SetHidden(true);
    world.Frames();
    EXPECT_FALSE(wolf.GetPlate()->IsVisible());
}

TEST(HumanEntity, AClickOnASignBoardSelectsItsOwner)
{
    TestWorld world;
    const CHumanEntity& elder = world.AddNpc(kSid, kElder, world.Near(1, 2), kNoCamp);
    world.RunFor(0.5);
    ASSERT_TRUE(elder.GetSignBoard()->IsVisible());
    EXPECT_FALSE(elder.GetPlate()->IsVisible());
    world.Click(*elder.GetSignBoard());
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kSid);

    CHumanEntity& bandit = world.AddNpc(kOtherSid, kBandit, world.Near(-1, 2));
    // A monster has no sign board at first; giving up its camp must create one while it is in the
    // world.
    bandit.SetCamp(kNoCamp);
    world.Frames(2);
    EXPECT_TRUE(bandit.GetSignBoard() && bandit.GetSignBoard()->IsVisible()) << "it has made peace";
}

TEST(HumanEntity, ALabelIsClickedLikeTheBodyBelowIt)
{
    for (const bool isHouse : {false, true})
    {
        SCOPED_TRACE(isHouse);
        TestWorld world;
        const CJ8UIBase* label = nullptr;
        if (isHouse)
        {
            auto house = std::make_unique<CHouseEntity>();
            house->Create({.sid = kSid, .tid = 1, .position = world.Near(0, 16), .ownerName = "Hana"});
            // The label is owned by the house. Moving the unique_ptr leaves the house where it is
            // in memory, so the pointer stays valid.
            label = house->GetPlate();
            g_pLifeEntityMgr->Add(std::move(house));
        }
        else
            label = world.AddNpc(kSid, kElder, world.Near(0, 16), kNoCamp).GetSignBoard();
        for (int frame = 0; frame < 60; ++frame)
            CGameProc::s_pEng->Tilt(-0.1f);
        world.RunFor(3);

        // Whoever meditates stands up first.
        g_pLifeEntityMgr->SelectTarget(kSid);
        g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
        world.RunFor(4);
        world.TakeRequests();
        world.Click(*label);
        // While meditating, the click leads to this one request and not yet to the walk or the
        // talk.
        EXPECT_THAT(world.TakeRequests(), ElementsAre("820500"));
        world.RunFor(4);

        CUIMunpaInventory& storehouse = *g_pUIHandler->GetUIMunpaInventory();
        storehouse.SetVisible(true);
        storehouse.SetPos(0, 300);
        world.Click(*label);
        // The click closes the storehouse and still reaches the owner of the label, so one click
        // does both.
        EXPECT_FALSE(storehouse.IsVisible());
        EXPECT_THAT(world.TakeRequests(), Not(IsEmpty())) << "it walks up or talks";
    }
}

TEST(HumanEntity, APetModelWearsOnlyWhatFitsAndTakesItOffAgain)
{
    TestWorld world;
    const auto part = [](const char* name) { return fmt::format("Character\\Chr\\{}.j8cpart", name); };
    PetTableRow& pet = g_pTableMgr->pets.Add(kFreeId);
    pet.kind = 2;
    pet.modelKind = 1;
    pet.modelFile = "Character\\Chr\\snow_wolf.j8chr";
    // "null" marks a place in the list that has no part.
    pet.parts = {part("snow_wolf"), "null", "null", "null", "null", "null"};
    ItemTableRow& saddle = g_pTableMgr->items.Add(kFreeId);
    saddle.petModels[0] = {part("saddle"), "null"};

    CHumanEntity model(EntityKind::Pet);
    ASSERT_TRUE(model.CreatePetModel({.sid = 17500, .tid = pet.id}, false));
    EXPECT_EQ(model.GetKind(), EntityKind::Companion);
    // The part can remain in place without its skins, so both are asked for.
    const auto isSaddled = [&] { return model.Model().GetPart(2) && model.Model().GetPart(2)->GetSkins(); };
    for (const uint8_t fits : {1, 2})
    {
        saddle.petKind = fits;
        model.SetCostumePart({.itemId = saddle.id}, 318, 0);
        // The saddle for kind 1 must be refused by a pet of kind 2, although modelKind is 1.
        EXPECT_EQ(isSaddled(), fits == pet.kind);
    }
    model.ResetCostumeParts();
    EXPECT_FALSE(isSaddled());
    // Taking the costume off must leave the pet's own body in part 0.
    EXPECT_TRUE(model.Model().GetPart(0)->GetSkins());
}

TEST(HumanEntity, TheSelectedTargetShakesWhenHitButIsNeverPulledBack)
{
    TestWorld world;
    CHumanEntity& wolf = world.AddNpc(kSid, kWolf, world.Near(3, 0));
    const Vector3 resting = wolf.GetPosition();
    g_pLifeEntityMgr->SelectTarget(kSid);

    g_pLifeEntityMgr->ReactToHit(TestWorld::kMySid, kSid);
    world.Frames(1);
    EXPECT_NEAR(wolf.GetPosition().Distance(resting), 0.12f, 0.001f);
    int swings = 0;
    for (int frame = 0; frame < 30; ++frame)
    {
        const Vector3 before = wolf.GetPosition();
        // The clock is moved by hand and the wolf ticked directly, so exactly 30 steps of 0.005
        // seconds pass. Five changes of place in 0.15 seconds mean one every 0.03, not one a
        // frame.
        world.GetClock().Advance(0.005);
        wolf.Tick();
        swings += wolf.GetPosition() != before;
    }
    EXPECT_EQ(swings, 5) << "in 0.15 s, however many frames that takes";
    world.RunFor(0.5f);
    // The swings must cancel out exactly, or each hit would push the target a little from its
    // place.
    EXPECT_EQ(wolf.GetPosition(), resting);

    g_pLifeEntityMgr->ReactToHit(TestWorld::kMySid, kSid);
    // The wolf is moved while it still shakes. If the end of the shake restored the place stored
    // at its start, the wolf would jump back.
    wolf.SetPosition(world.Near(8, 0));
    world.RunFor(0.5f);
    EXPECT_EQ(wolf.GetPosition(), world.Near(8, 0));
}

TEST(HumanEntity, TheLocalPlayerIsOpaqueAgainOnceItStopsBlinking)
{
    TestWorld world;
    g_pMyPlayer->SetBlink(true);
    // Blinking is stopped just while the player is transparent, since otherwise the old alpha
    // could be 1 by chance.
    ASSERT_TRUE(world.RunUntil([] { return g_pMyPlayer->GetAlpha() < 1; }));
    g_pMyPlayer->SetBlink(false);
    world.Frames(1);
    EXPECT_EQ(g_pMyPlayer->GetAlpha(), 1);
}

TEST(HumanEntity, NothingDanglesWhenFightersComeAndGoAtRandom)
{
    TestWorld world;
    constexpr int kTids[] = {kElder, kBandit, kArcher, kWolf};
    constexpr ActionType kActions[] = {
        ActionType::MeleeAttack, ActionType::MultiAttack, ActionType::RangedAttack, ActionType::Skill,
        ActionType::Move,        ActionType::Hit,         ActionType::Die,          ActionType::LieDead};
    // Six sids for 400 steps mean that attackers, targets and list entries often name someone
    // deleted, replaced or identical with the attacker.
    const auto anySid = [] { return static_cast<uint16_t>(kSid + Random::Below(6)); };
    const auto anyPlace = [&] { return world.Near(Random::Unit() * 8 - 4, Random::Unit() * 8); };
    const int skills[] = {AddSkill(false), AddSkill(true)};
    // A fixed seed makes the sequence repeatable, so a failure can be studied again.
    Random::Seed(7);
    for (int step = 0; step < 400; ++step)
    {
        const int sid = anySid();
        CHumanEntity* npc = g_pLifeEntityMgr->FindHuman(sid);
        if (!npc)
        {
            world.AddNpc(sid, kTids[Random::Below(4)], anyPlace());
        }
        else if (Random::Below(8) == 0)
        {
            g_pLifeEntityMgr->Delete(sid);
        }
        else
        {
            // The kinds drawn are 3 to 23, and they pile up until the character is deleted.
            npc->AddBuff(Buff(3 + Random::Below(21)));
            npc->m_hitTargets = {anySid(), anySid()};
            npc->m_attackKind = static_cast<AttackKind>(Random::Below(kAttackKindCount));
            const int skill = skills[Random::Below(2)];
            g_pLifeEntityMgr->SetActionOf(sid, {kActions[Random::Below(8)], anySid(), skill, anyPlace()});
        }
        world.Frames(3);
    }

    g_pLifeEntityMgr->Clear();
    // An effect that still ran after its owner and target are gone would keep the count above
    // zero.
    EXPECT_TRUE(world.RunUntil([] { return g_pFXManager->GetCount() == 0; }));
}
