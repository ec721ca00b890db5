#include "world/player/MyPlayer.h"

#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISingong.h"
#include "windows/character/UISkillItem.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>
#include <random>

using namespace testing;

namespace
{
constexpr int kBandit = 2001;
constexpr int kFox = 6001;
constexpr int kCub = 6004;
constexpr int kFoe = 20001;
constexpr int kTechnique = 7001;
constexpr int kFirstSkill = 7101;
constexpr int kSkillCount = 5;
constexpr int kBagSlot = 11;

CMyPlayer& Me()
{
    return *g_pMyPlayer;
}

CHumanEntity& FaceFoe(TestWorld& world, const Vector3& position)
{
    CHumanEntity& foe = world.AddNpc(kFoe, kBandit, position, -1);
    Me().SetCombatStance(true, true);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.Frames(2);
    world.TakeRequests();
    return foe;
}

// As the server's answer to the player's attack does.
void GrantAttack(uint8_t sequence)
{
    if (g_pLifeEntityMgr->SetActionOf(Me().GetSID(), {Me().m_attack.action, Me().m_attack.targetSid}))
        Me().m_AttackSync.Add(sequence, Me().m_attack.targetSid, HitKind::Attack, 0);
}

Tile& TileAt(const Vector3& position)
{
    const GridCell cell = GridCell::Of(position);
    return *g_pPathGrid->GetTileMap().GetTile(cell.x, cell.z);
}

// Learns the skills, fills the bag's first slot, and puts them all on the bar.
void Stock(TestWorld& world, int32_t itemId)
{
    if (g_SkillBook.techniques[0].id == 0)
        g_SkillBook.SetRow(0, kTechnique);
    Me().AddInvenItem(ItemAt(kBagSlot, itemId));
    Me().SetMP(100);

    ByteWriter slots = Request(Command::QuickSlots, QuickSlotSub::Load);
    for (int cell = 0; cell < kSkillCount; ++cell)
    {
        g_SkillBook.SetRowItem(0, cell, kFirstSkill + cell, 1);
        slots.U8(static_cast<uint8_t>(IconKind::Skill)).U16(0).I32(kFirstSkill + cell);
    }
    for (int slot = kSkillCount; slot < CUIQuickSlot::kSlotCount; ++slot)
        slots.U8(static_cast<uint8_t>(IconKind::Item)).U16(kBagSlot).I32(slot == kSkillCount ? itemId : 0);
    world.Receive(ToHex(slots.Data()));
}
}  // namespace

TEST(AttackSync, HitsAreTakenInOrderAndExpire)
{
    DrivenClock clock;
    CAttackSync sync;
    sync.Add(7, kFoe, HitKind::Attack, 0);
    sync.Add(8, kFoe, HitKind::Skill, 5);
    sync.Add(250, kFoe, HitKind::Attack, 0);
    sync.RemoveOthers(9, kFoe, HitKind::Skill, 5);
    EXPECT_EQ(sync.NextSequence(), 1);

    clock.Advance(4.9);
    sync.Expire();
    EXPECT_EQ(sync.Take(kFoe, HitKind::Skill, 5), 1);
    EXPECT_EQ(sync.Take(kFoe, HitKind::Attack, 0), 7);
    clock.Advance(0.2);
    sync.Expire();
    EXPECT_EQ(sync.Take(kFoe, HitKind::Attack, 0), 1);
}

TEST(MyPlayer, WalksUpAttacksReportsTheHitAndGoesOnUntilTheFoeIsDead)
{
    for (const float distance : {14.0f, 2.0f})
    {
        SCOPED_TRACE(distance);
        TestWorld world;
        CHumanEntity& foe = FaceFoe(world, world.Near(distance, 0));

        EXPECT_EQ(Me().AttackTarget(), AttackResult::NotSent);
        ASSERT_TRUE(world.RunUntil([] { return Me().m_skillLocks.request.IsOut(); }));
        std::vector<std::string> requests = world.TakeRequests();
        EXPECT_EQ(requests.back(), "4100");
        requests.pop_back();
        std::erase_if(requests,
                      [](const std::string& body) { return body.starts_with("27"); });  // a new cell
        EXPECT_THAT(requests,
                    AllOf(SizeIs(AllOf(Ge(1u), Le(4u))), Each(AllOf(StartsWith("2201"), EndsWith("01")))));
        EXPECT_TRUE(Me().IsOnCellCentre());

        GrantAttack(42);
        world.Frames(2);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        ASSERT_TRUE(world.RunUntil([] { return Me().GetActionState() != ActionState::MeleeAttack; }));
        world.Frames();
        EXPECT_THAT(world.TakeRequests(), ElementsAre("FE2A", "4100"));

        foe.SetHP(0);
        world.RunFor(1);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
    }
}

TEST(MyPlayer, AWeaponThatFliesOnReportsItsSkillAndNotTheNextBlow)
{
    TestWorld world;
    FaceFoe(world, world.Near(0, 8));
    Me().AddInvenItem(ItemAt(item_slot::kWeapon, sample_item::kSword));
    g_pOptionMgr->motionBlurLevel = 0;
    SkillTableRow& thrown = *g_pTableMgr->skills.Find(kFirstSkill);
    thrown.statCode = 20;
    thrown.strikeSeconds = 1.5f;
    std::swap(thrown.phases[0], thrown.phases[1]);

    Me().m_hitTargets = {kFoe};
    g_pLifeEntityMgr->SetActionOf(Me().GetSID(), {ActionType::Skill, kFoe, kFirstSkill});
    Me().m_AttackSync.Add(41, kFoe, HitKind::Skill, kFirstSkill);
    ASSERT_TRUE(world.RunUntil([] { return Me().GetMotion() == Motion::Stand; }, 1.4));
    Me().m_attack.targetSid = kFoe;
    GrantAttack(42);
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests(), AllOf(Contains("FE29"), Contains("FE2A")));
}

TEST(MyPlayer, ABlowThatASkillCutsOffDoesNotDelayTheNextOnes)
{
    TestWorld world;
    FaceFoe(world, world.Near(2, 0));
    Me().m_attack.targetSid = kFoe;
    GrantAttack(42);
    g_pLifeEntityMgr->SetActionOf(Me().GetSID(), {ActionType::Skill, kFoe, kFirstSkill});
    world.RunFor(2);
    GrantAttack(43);
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), AllOf(Contains("FE2B"), Not(Contains("FE2A"))));
}

TEST(MyPlayer, ABlowLandsWhicheverWeaponIsInHandByThen)
{
    constexpr uint8_t kSword = 102;
    constexpr uint8_t kSpear = 104;
    constexpr uint8_t kBow = 105;
    constexpr uint8_t kFan = 70;
    TestWorld world;
    FaceFoe(world, world.Near(2, 0));
    Me().m_iAttackRepeat = CHumanEntity::kSingleAttack;
    Me().m_hitTargets = {kFoe};
    Me().m_attack.targetSid = kFoe;
    for (const auto& [before, after] : {std::pair{kSword, kBow}, {kSpear, kFan}})
    {
        Me().SetWeaponKind(before);
        Me().m_attack.action = before == kSpear ? ActionType::MultiAttack : ActionType::MeleeAttack;
        world.TakeRequests();
        Me().SetWeaponKind(after);
        GrantAttack(42);
        world.RunFor(2);
        EXPECT_THAT(world.TakeRequests(), Contains("FE2A")) << +after;
    }
}

TEST(MyPlayer, RelationsFollowCampFactionDuelAndSafety)
{
    struct Case
    {
        int myCamp, camp;
        uint8_t faction;
        bool duel, safe;
        Relation expected;
    };
    using enum Relation;
    const Case cases[] = {
        {2000, -9999, 0, false, false, NeutralObject}, {2000, -5, 0, false, true, Hostile},
        {2000, 2000, 1, false, true, Friendly},        {2000, 2000, 0, true, true, Hostile},
        {2000, 2500, 1, false, false, Hostile},        {2000, 2500, 1, false, true, Neutral},
        {2000, 2500, 0, false, false, Neutral},        {1500, 2500, 0, false, false, Hostile},
        {2000, 3500, 0, false, false, Hostile},        {1500, 3500, 0, true, false, Neutral},
        {2000, 1500, 0, true, false, Hostile},
    };

    TestWorld world;
    CPlayer& other = world.AddPlayer(8, world.Near(6, 0));
    TileAt(Me().GetPosition()).flags = tile_flag::kWalkable;
    for (const Case& c : cases)
    {
        Me().m_iCamp = c.myCamp;
        Me().m_duel.running = c.duel;
        other.m_iCamp = c.camp;
        other.m_byGuildGrade = c.faction;
        TileAt(other.GetPosition()).flags = c.safe ? tile_flag::kSafeZone : 0;
        EXPECT_EQ(GetRelationTo(other), c.expected) << "case " << &c - cases;
    }
}

TEST(MyPlayer, PetsAndCompanionsAreJudgedAsTheirOwnerIs)
{
    TestWorld world;
    CPlayer& owner = world.AddPlayer(8, world.Near(6, 0));
    CPet& pet = world.AddPet(2508, kFox, world.Near(4, 0), 2500);
    CPet& second = world.AddPet(5008, kFox, world.Near(4, 1), 2500);
    g_pCompanionMgr->Create(TestWorld::NpcRecord(17508, kCub, world.Near(5, 0), 2500));
    TileAt(Me().GetPosition()).flags = TileAt(owner.GetPosition()).flags = tile_flag::kWalkable;
    Me().m_iCamp = 2000;
    Me().m_fReach = 10;
    owner.m_iCamp = 2500;
    g_pLifeEntityMgr->SelectTarget(pet.GetSID());
    for (const uint8_t faction : {1, 0})
    {
        owner.m_byGuildGrade = faction;
        const bool isFoe = faction != Me().m_byGuildGrade;
        for (const CLifeEntity* creature : {static_cast<CLifeEntity*>(&second), g_pCompanionMgr->Find(17508)})
            EXPECT_EQ(GetRelationTo(*creature), isFoe ? Relation::Hostile : Relation::Neutral);
        EXPECT_EQ(ClassifyTarget(pet.GetSID(), TargetType::Enemy) == TargetVerdict::Allowed, isFoe);
        CollectAreaTargets();
        EXPECT_EQ(Me().m_hitTargets.size(), isFoe ? 2 : 1);
    }
}

TEST(MyPlayer, RequestsCarryItsState)
{
    TestWorld world;
    FaceFoe(world, world.Near(2, 0));

    Me().m_hitTargets.assign(25, 0x0102);
    Me().m_attack.targetSid = Me().m_skillInHand.targetSid = kFoe;
    Me().m_skillInHand.id = 9;
    Me().m_skillInHand.point = {1, 2, 4};
    Me().m_skillInHand.needsOtherWeapon = true;
    SendSkill();
    SendSweep();
    Me().UpdateGridCell();
    SendRegionCell();
    SendTalk(kFoe);
    EXPECT_THAT(world.TakeRequests(),
                ElementsAre(MatchesRegex("420301090000000000803F0000804000000040214E14(0201){20}"),
                            MatchesRegex("44020000214E15(020100){21}"), "2707000700", "5701214E00000000"));

    Me().m_bReturning = true;
    Me().StartWalk(world.Near(9, 1), MovePurpose::Plain);
    world.RunFor(1);
    EXPECT_EQ(Me().GetPosition().Flat(), world.Near(0, 0).Flat());
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    Me().m_bReturning = false;
    TileAt(Me().GetPosition()).area = 1001;
    Me().StartWalk(world.Near(9, 1), MovePurpose::Plain);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000"));
}

TEST(MyPlayer, WhoStopsInAPortalGoesThroughItToo)
{
    TestWorld world;
    TileAt(Me().GetPosition()).area = 1001;
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), Contains("28E9030000").Times(1));

    // One that refuses is asked again by a step, but not by standing there.
    world.Receive("28 05000000");
    Me().ReportMove();
    world.Receive("28 05000000");
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), Contains("28E9030000").Times(1));
}

// The sanitizers are the judge.
TEST(MyPlayer, AnythingMayGoAwayAtAnyMoment)
{
    TestWorld world;
    std::mt19937 chance(11);
    const auto below = [&](int bound) { return static_cast<int>(chance() % static_cast<unsigned>(bound)); };
    const auto somewhere = [&] {
        const auto east = static_cast<float>(below(30) - 15);
        return world.Near(east, static_cast<float>(below(30) - 15));
    };
    const auto cast = [](CastKind kind, int sid) {
        Me().m_casting.kind = kind;
        Me().m_casting.targetSid = sid;
        Me().m_casting.slot = kBagSlot;
        Me().m_casting.running = true;
        Me().m_casting.total = 0.3f;
        Me().m_casting.countedAt = GetElapsedTime();
    };
    const auto someSkill = [&] { return kFirstSkill + below(kSkillCount); };
    const auto meet = [&](int sid) -> CHumanEntity& {
        CHumanEntity& npc = world.AddNpc(sid, kBandit, somewhere(), -1);
        g_pLifeEntityMgr->SelectTarget(sid);
        return npc;
    };
    // No skill may be used on the village's safe tiles.
    for (float east = -16; east <= 16; east += 1)
        for (float north = -16; north <= 16; north += 1)
            TileAt(world.Near(east, north)).flags &= ~tile_flag::kSafeZone;

    const std::function<void(int)> events[] = {
        [&](int sid) { world.AddNpc(sid, kBandit, somewhere(), -1); },
        [&](int sid) { world.AddNpc(sid, kBandit, somewhere(), -1); },
        [](int sid) { g_pLifeEntityMgr->Delete(sid); },
        [](int sid) { g_pLifeEntityMgr->SetActionOf(sid, {ActionType::Die}); },
        [](int sid) {
            g_pLifeEntityMgr->SetActionOf(sid, {ActionType::MeleeAttack, TestWorld::kMySid});
        },
        [](int sid) { g_pLifeEntityMgr->SelectTarget(sid); },
        [](int) { Me().SetCombatStance(true, true); },
        [](int) { Me().SetClickCommand(ClickCommand::Attack); },
        [](int) { GrantAttack(1); },
        [&](int) { Me().m_attackKind = static_cast<AttackKind>(below(kAttackKindCount)); },
        [&](int) { Me().WalkToward(somewhere(), 4); },
        [&](int) { Me().Teleport(somewhere()); },
        [&](int sid) { cast(static_cast<CastKind>(below(3)), sid); },
        [](int) { g_pFXManager->Release(); },
        [](int) { Me().m_duel.CreateVsFlag(250, 230); },
        [](int) { Me().MountPet({.tid = 6002}); },
        [](int) { Me().Dismount(false); },
        [&](int) { Stock(world, below(2) ? sample_item::kPotion : sample_item::kSword); },
        [&](int) { g_pUIHandler->GetUIQuickSlot()->UseByHotkey(below(kSkillCount + 1)); },
        [](int) { g_pUIHandler->PickUpItem(OwnIconAt(kBagSlot)); },
        [&](int) {
            const CUINewChosicInfo* panel = g_pUIHandler->GetUISingong()->GetPanel(0);
            if (CUISkillItem* icon = panel ? panel->GetIcon(below(kSkillCount)) : nullptr)
                CUIItemWndBase::PickUpItem(icon, PickMode::Skill);
        },
        [](int) { g_pUIHandler->RejectPickedItem(); },  // reads the icon that the pick came from
        [](int) { Me().DeleteInvenItem(kBagSlot); },
        [&](int) { g_SkillBook.RemoveRow(0, kTechnique); },
        [&](int) { g_SkillBook = {}; },
        [&](int sid) {
            meet(sid);
            Stock(world, sample_item::kPotion);
            Me().SetCombatStance(true, true);
            Me().UseSkill(someSkill());
        },
        [&](int sid) {
            const Vector3 place = meet(sid).GetPosition();
            Me().SetInteractTarget(below(2) ? InteractKind::Npc : InteractKind::GroundObject, sid, place, 0);
            Me().Interact();
        },
    };

    std::set<MovePurpose> approaches;
    for (int step = 0; step < 1000; ++step)
    {
        const auto& event = events[below(std::size(events))];
        event(kFoe + below(2));
        world.Frames(below(5));
        ASSERT_TRUE(Me().GetPosition().IsFinite());
        if (Me().IsInSpecialAction())
            approaches.insert(Me().m_move.purpose);
    }
    EXPECT_THAT(approaches,
                IsSupersetOf({MovePurpose::Attack, MovePurpose::Interaction, MovePurpose::Skill}));
}
