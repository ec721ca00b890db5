/*
 * Feeds packets, mostly written as hex, to the packet handler and checks what they leave in the
 * game's global objects: creatures, players, pets, the bag, dropped items, statistics and open
 * dialogs. Each test builds a TestWorld before it touches those globals. Bodies go in either
 * through TestWorld::Receive or through IsRefused, which also reports whether the reader ran into
 * a failure and by itself advances no frame. Numbers in the hex stand low byte first, so 0900 is 9
 * and 0A00 is 10. Replies to the server are read back with TakeRequests.
 */
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/world/J8ShapeMgr.h"
#include "packets/PacketHandler.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "ui/UIMsgBox.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/ExitCountdown.h"
#include "world/SecondInventory.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemRequests.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using namespace sample_skill;

namespace
{
// 20001 is 0x4E21, which the bodies below spell 214E. The neighbour kWolf + 1 is 224E.
constexpr int kWolf = 20001;  // 214E
constexpr int kWolfTid = 2101;
// Written 0900 in the bodies. The player's own sid is 7 (0700), and 99 (6300) is used for somebody
// who is not in the world.
constexpr int kOther = 9;

// x 252, z 232, height 0
const std::string kPoint = " 00007C43 00006843 00000000 ";
// Thirty zero bytes, since two digits make one. Item records carry them between the slot and the
// closing four bytes.
const std::string kNoOptions(60, '0');

// Only the ids are set here. The level of 12, the 80 of 100 HP, the 5 MP and the place near (252,
// 232) that the tests expect come from the defaults of the body.
const CreatureInViewBody kWolfAppears{.sid = kWolf, .tableId = kWolfTid};

// Its sword claims 255 upgrades.
const PlayerInViewBody kPlayerAppears{.job = 2,
                                      .standing = 77,
                                      .attackSpeed = 1200,
                                      .combatStance = true,
                                      .items = {{sample_item::kSword, item_slot::kWeapon, 0xFF}},
                                      .autoHunting = true};

// Both arguments are two-byte hex with the low byte first, and the count precedes the slot in the
// record although it is the second parameter. PotionsAt("0B00", "0200") is two potions in slot 11.
std::string PotionsAt(const std::string& slot, const std::string& count)
{
    return "B90B0000 00 A1" + count + slot + kNoOptions + "00000000";
}

// An empty slot counts as 0, so callers can't tell it from a stack of none.
int CountAt(int slot)
{
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
    return item ? item->count : 0;
}

// True when the handler left the reader in its failed state. That covers malformed bodies only: a
// well-formed reply that says "no" to a request is still false here. The body is handled at once
// and no frame runs afterwards, which some tests rely on to catch the state in between.
bool IsRefused(const Bytes& body)
{
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
    return in.Failed();
}

TEST(WorldReplies, AnNpcAppearsOnlyFromAWholeAndSensibleRecord)
{
    TestWorld world;
    // Drops one byte per round and tries every length from one short of the whole down to a single
    // byte, so a check forgotten after any field would show up.
    for (Bytes body = kWolfAppears.Data(); body.size() > 1;)
    {
        body.pop_back();
        EXPECT_TRUE(IsRefused(body)) << body.size();
    }
    constexpr float kBeyondTheZone = 20'000;
    // NaN needs its own case because every ordered comparison with it is false: a test such as "x
    // < 0 or x > limit" would let it through.
    for (const float x : {-1.0f, std::nanf(""), std::numeric_limits<float>::infinity(), kBeyondTheZone})
    {
        CreatureInViewBody strayed = kWolfAppears;
        strayed.position.x = x;
        EXPECT_TRUE(IsRefused(strayed.Data())) << x;
    }
    EXPECT_FALSE(g_pLifeEntityMgr->Find(kWolf));

    world.Receive(ToHex(kWolfAppears.Data()));
    const CLifeEntity* wolf = g_pLifeEntityMgr->Find(kWolf);
    ASSERT_TRUE(wolf);
    EXPECT_EQ(std::tuple(wolf->GetTID(), wolf->GetLevel(), wolf->GetHP(), wolf->GetMaxHP(), wolf->GetMP()),
              std::tuple(kWolfTid, 12, 80, 100, 5));
    EXPECT_LT((wolf->GetPosition() - TestWorld::Near(2, 2)).Magnitude(), 1);

    // The same sid arrives again with no HP. The pointer from before is still used below, so the
    // record must act on the wolf that is already there and mark it as leaving.
    CreatureInViewBody dead = kWolfAppears;
    dead.hp = 0;
    world.Receive(ToHex(dead.Data()));
    EXPECT_TRUE(wolf->IsLeaving());
}

TEST(WorldReplies, APlayerAppearsAndIsDressedFrameByFrame)
{
    TestWorld world;
    const std::string record = ToHex(kPlayerAppears.Data(kOther));
    // Two hex digits are one byte, so this is the record without its last byte.
    world.Receive(record.substr(0, record.size() - 2));
    EXPECT_FALSE(g_pLifeEntityMgr->Find(kOther));

    world.Receive(record);
    const CPlayer* player = g_pLifeEntityMgr->FindPlayer(kOther);
    ASSERT_TRUE(player);
    EXPECT_EQ(player->GetName(), "Bora");
    EXPECT_EQ(std::tuple(player->GetLevel(), player->m_iJob, player->m_info.standing, player->m_wAttackSpeed),
              std::tuple(20, 2, 77, 1200));
    EXPECT_TRUE(player->m_bCombatStance);
    EXPECT_TRUE(player->GetPlate()->GetChildByID("AutoHunting")->IsVisible());
    // The looks arrive later than the rest: name, level and job can be read already, but the sword
    // decides the kind of attack only once frames have run.
    EXPECT_NE(player->m_attackKind, AttackKind::Sword);

    world.Frames();
    const ItemInstance* weapon = player->m_outfit.FindEquipRecord(item_slot::kWeapon);
    ASSERT_TRUE(weapon);
    // The 255 upgrades that were sent don't reach the equipment record: its last option holds
    // 0xD0, which is 208.
    EXPECT_EQ(std::tuple(weapon->itemId, weapon->options.back(), weapon->appearanceId),
              std::tuple(sample_item::kSword, 0xD0, 0));

    // The first departure names the player's own sid, 7, and must be ignored. The second names the
    // other player, who does leave.
    world.Receive("21 02 0700 00");
    world.Receive("21 02 0900 01");
    EXPECT_TRUE(player->IsLeaving());
    EXPECT_FALSE(g_pMyPlayer->IsLeaving());

    // Another comes on a snow wolf, which wears what is in the last slot for a pet's gear.
    constexpr int kSnowWolf = 6002, kCoat = 1999;
    ItemTableRow& coat = g_pTableMgr->items.Add(kCoat);
    coat.petKind = 1;
    // The coat borrows the body part of the snow wolf, so that its model has a part to load and
    // the file name checked below can be filled.
    coat.petModels[0].body = PetTable::Find(kSnowWolf)->parts[0];
    const PlayerInViewBody rider{
        .items = {{kSnowWolf, item_slot::kPet}, {kCoat, item_slot::kPetEquipment.last}}};
    world.Receive(ToHex(rider.Data(10)));
    world.Frames();
    const CHumanEntity* mount = g_pLifeEntityMgr->FindPlayer(10)->GetMount();
    ASSERT_TRUE(mount);
    EXPECT_TRUE(mount->Model().GetPart(4) && !mount->Model().GetPart(4)->GetFileName().empty());
}

TEST(WorldReplies, APlayerWaitingToAppearIsLeftBehindByAZoneChange)
{
    TestWorld world;
    // IsRefused runs no frames, so the zone changes before the newcomer has had one to appear in.
    // Running frames first would defeat the test.
    ASSERT_FALSE(IsRefused(kPlayerAppears.Data(kOther)));
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    world.Frames(3);
    EXPECT_EQ(g_pLifeEntityMgr->FindPlayer(kOther), nullptr);
}

TEST(WorldReplies, AFloodOfPlayersIsNeitherLostNorHoarded)
{
    TestWorld world;
    ASSERT_FALSE(IsRefused(kPlayerAppears.Data(kOther)));
    // Sid 99 belongs to nobody, so these 3000 bodies change nothing themselves. They are handled
    // back to back without a frame between them, and the player who came before them must still be
    // found.
    const Bytes strangerLeaves = Hex("21 02 6300 00");
    for (int count = 0; count < 3000; ++count)
        IsRefused(strangerLeaves);
    EXPECT_TRUE(g_pLifeEntityMgr->FindPlayer(kOther));
}

TEST(WorldReplies, AMoveStartsWhereTheNpcIsSeenWhenOneCoordinateIsNear)
{
    TestWorld world;
    const CLifeEntity& wolf = world.AddNpc(kWolf, kWolfTid, TestWorld::Near(0, 2));
    // The wolf is shown at (250, 232), while the body has it start from (253, 280) and go to (252,
    // 232). The x is 3 off and the z 48 off, yet the wolf must not jump: it walks from where it is
    // seen and still reaches the goal.
    world.Receive("33 214E 01  00007D43 00008C43 00000000" + kPoint + "00000040 00");
    EXPECT_LT((wolf.GetPosition() - TestWorld::Near(0, 2)).Magnitude(), 1);
    world.RunFor(2);
    EXPECT_LT((wolf.GetPosition() - TestWorld::Near(2, 2)).Magnitude(), 1);
}

TEST(WorldReplies, AnAssailantBecomesTheTargetUntilItIsKilled)
{
    TestWorld world;
    const CLifeEntity& wolf = world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));

    // The wolf strikes sid 7. An NPC's blow has no sequence byte after the attacker's sid, unlike
    // the player's own blow further down.
    world.Receive("41 00 214E 0700 01 00 01 00");
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kWolf);
    EXPECT_EQ(wolf.m_action.type, ActionType::MeleeAttack);

    // The one who is hit comes first, then the one who hits. 5A is 90 HP, 32 is 50 MP, and
    // FFFFFFFF in the place of the skill means a plain blow. The last three numbers follow here
    // because the player is the one hit; the second of them, 3, is not checked.
    world.Receive("16 0700 214E 5A000000 32000000 FFFFFFFF 00 00000000 00 00 02000000 03000000 04000000");
    EXPECT_EQ(std::tuple(g_pMyPlayer->GetHP(), g_pMyPlayer->GetMP(), g_pMyPlayer->m_iExtraMP),
              std::tuple(90, 50, 4));
    EXPECT_EQ(g_pMyPlayer->m_info.potency, 2);

    // Sets up a blow that still waits for its answer, so that the reply has a lock to release. Its
    // sequence byte 2A is 42, and the next one to be used must therefore be 43.
    g_pMyPlayer->m_skillLocks.request = true;
    g_pMyPlayer->m_attack.targetSid = kWolf;
    EXPECT_FALSE(IsRefused(Hex("41 00 0700 2A 214E 00 00 01 00")));
    EXPECT_FALSE(g_pMyPlayer->m_skillLocks.request);
    EXPECT_EQ(g_pMyPlayer->m_AttackSync.NextSequence(), 43);

    // Of others' fights the statistics take no notice.
    world.AddNpc(kWolf + 1, kWolfTid, TestWorld::Near(2, 1));
    world.Receive("16 224E 0900 5A000000 00000000 FFFFFFFF 00 00000000 00 00");

    // The death is reported twice but may count once. The first report takes the wolf from 100 to
    // 0, which gives the critical damage of 100, and the second finds nothing left to take. The 10
    // on the other side are the player's own fall from 100 to 90.
    for (int repeat = 0; repeat < 2; ++repeat)
        world.Receive("16 214E 0700 00000000 00000000 FFFFFFFF 00 00000000 01 00");
    EXPECT_TRUE(wolf.IsDyingOrDead());
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
    const CPlayStats::RecordSet& fights = g_pPlayStats->GetRecord(CPlayStats::Group::AllFights);
    EXPECT_EQ(fights.kills, 1);
    EXPECT_EQ(fights.sides[CPlayStats::kOwnSide].critical.damage, 100);
    EXPECT_EQ(fights.sides[CPlayStats::kOtherSide].normal.damage, 10);
}

TEST(WorldReplies, AnotherPlayersBlowsLookAsTheyWereStruck)
{
    TestWorld world;
    world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));
    std::vector<int> clips;
    // The order 0, 2, 1 is deliberate: clips that were merely taken in turn would give offsets 0,
    // 1, 2 and fail. The player is added afresh for each blow, so no clip is left over from the
    // one before.
    for (const char* blow : {"00", "02", "01"})
    {
        const CPlayer& other = world.AddPlayer(kOther, TestWorld::Near(2, 1));
        world.Receive(fmt::format("41 00 0900 2A 214E {} 00 01 00", blow));
        clips.push_back(other.GetClip());
        g_pLifeEntityMgr->Delete(kOther);
    }
    EXPECT_THAT(clips, ElementsAre(clips[0], clips[0] + 2, clips[0] + 1));
}

TEST(WorldReplies, AFallEndsTheCastAndIsCountedAgainstTheSkillThatCausedIt)
{
    TestWorld world;
    world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));
    g_SkillBook.SetRow(0, kWillowSword);
    g_SkillBook.SetRowItem(0, 4, kFallingStar, 1);
    // Starts the player's own cast of C11B0000, which is kFallingStar, at the wolf. The skill was
    // put in the book first.
    world.Receive("49 10 0700" + kPoint + "214E C11B0000");
    ASSERT_TRUE(g_pMyPlayer->m_casting.IsCastingBarShown());

    // The order of these two matters. This body brings the HP to 0 and names BD1B0000, kWillowCut,
    // as the cause, while the next one reports the fall without any cause, so the skill has to be
    // remembered from here.
    world.Receive("16 0700 214E 00000000 32000000 BD1B0000 00 00000000 00 00 00000000 00000000 00000000");
    world.Receive("12 01");
    EXPECT_TRUE(g_pMyPlayer->IsDyingOrDead());
    EXPECT_FALSE(g_pMyPlayer->m_casting.IsCastingBarShown());
    EXPECT_EQ(g_pPlayStats->GetRecord(CPlayStats::Group::Skills).deaths, 1);
}

TEST(WorldReplies, SweepsAndSkillsListOnlyTheTargetsInView)
{
    TestWorld world;
    const CLifeEntity& wolf = world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));
    const CLifeEntity& other = world.AddPlayer(kOther, TestWorld::Near(2, 2));

    // Nine entries name sid 99, whom nobody can find. They have to be read past without failing
    // the body, and the other player, named at both ends, is listed once.
    std::string sweep = "44 00 214E 00 0900 00 00 0C";
    for (int hit = 0; hit < 9; ++hit)
        sweep += "6300 00 01";
    EXPECT_FALSE(IsRefused(Hex(sweep + "0900 00 00")));
    EXPECT_THAT(wolf.m_hitTargets, ElementsAre(kOther));
    EXPECT_EQ(other.GetHitResult(kWolf), 1);

    // Two targets are announced, 99 and the wolf, and only the wolf is kept.
    EXPECT_FALSE(IsRefused(Hex("42 0A00 0900 01 BD1B0000" + kPoint + "00 214E 02 6300 01 214E 01")));
    EXPECT_THAT(other.m_hitTargets, ElementsAre(kWolf));
    EXPECT_EQ(std::tuple(other.m_action.type, other.m_action.skillId),
              std::tuple(ActionType::Skill, kWillowCut));
}

TEST(WorldReplies, AnAfterimageLastsAsLongAsTheSkillOrJumpThatItBelongsTo)
{
    TestWorld world;
    world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));
    const CPlayer& other = world.AddPlayer(kOther, TestWorld::Near(2, 2));
    world.RunFor(1);

    // Ends just before the number of targets, so a case can add "01 214E 01" for one hit on the
    // wolf or "00" for none.
    const std::string skill = "42 0A00 0900 01 BD1B0000" + kPoint + "01 214E ";
    const struct
    {
        std::string body;
        bool expected;
    } cases[] = {
        {skill + "01 214E 01", true},
        {skill + "00", false},  // it hits nobody, and is not shown
        {"22 0900 02" + kPoint + "00008043 00006843 00000000 00004041 00 01", true},
        {"26 0900 04" + kPoint + "00008043 00006843 00000000 00004041 01", true},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.body);
        world.Receive(c.body);
        EXPECT_EQ(other.Model().IsMarked(), c.expected);
        // Long enough for the skill and for both jumps to finish, so the mark must be gone and the
        // next case starts without one.
        world.RunFor(3);
        EXPECT_FALSE(other.Model().IsMarked());
    }

    world.Receive(skill + "01 214E 01");
    // Another action takes the place of the skill. The mark has to go within two frames instead of
    // waiting for the time the skill would have taken.
    g_pLifeEntityMgr->SetActionOf(kOther, {ActionType::Cheer});
    world.Frames(2);
    EXPECT_FALSE(other.Model().IsMarked()) << "the skill has been cut short";
}

TEST(WorldReplies, ACastThatStopsOutOfSightIsOver)
{
    TestWorld world;
    // Sixty units away, which puts the caster out of sight. The end of the cast must reach such a
    // player too, or he would stay in the casting state for good, as the check after five seconds
    // of waiting shows.
    CPlayer& other = world.AddPlayer(kOther, TestWorld::Near(60, 0));
    other.m_cast = {.firstClip = 351, .secondClip = 352};
    g_pLifeEntityMgr->SetActionOf(kOther, {ActionType::Cast});
    world.RunFor(5);
    ASSERT_EQ(other.GetActionState(), ActionState::Casting);
    world.Receive("49 11 0900");
    EXPECT_EQ(other.GetActionState(), ActionState::Standing);
}

TEST(WorldReplies, APetAppearsShootsWithoutASequenceAndDiesByNarrowValues)
{
    // 2509 is 0x09CD, hence CD09 in the bodies.
    constexpr int kPet = 2509;  // CD09
    TestWorld world;
    world.AddPlayer(kOther, TestWorld::Near(3, 3));
    world.AddNpc(kWolf, kWolfTid, TestWorld::Near(1, 1));
    const CreatureInViewBody fox{.sid = kPet, .tableId = 6001, .camp = 0, .owner = "Bora|Fox"};
    EXPECT_FALSE(IsRefused(fox.Data()));
    const CPet* pet = g_pPetMgr->Find(kPet);
    ASSERT_TRUE(pet);

    // A shot by a pet goes straight from its own sid to the target's, with no sequence byte
    // between them.
    EXPECT_FALSE(IsRefused(Hex("45 00 CD09 214E 01 00 01 00")));
    EXPECT_EQ(std::tuple(pet->m_action.type, pet->m_action.targetSid),
              std::tuple(ActionType::RangedAttack, kWolf));

    // HP and MP take two bytes each when a pet is hit, and four for players and NPCs. The handler
    // must therefore know whom the sid belongs to before it reads on: the bytes 28 00 03 00 are 40
    // and 3 here, but read as one number they would be 196648.
    world.Receive("16 CD09 214E 2800 0300 FFFFFFFF 00 00000000 00 00");
    EXPECT_EQ(std::tuple(pet->GetHP(), pet->GetMP()), std::tuple(40, 3));
    world.Receive("16 CD09 214E 0000 0000 FFFFFFFF 00 00000000 00 00");
    EXPECT_TRUE(pet->IsDyingOrDead());
}

TEST(WorldReplies, APetInAPlayersShapeIsMetOnItsWay)
{
    constexpr int kPet = 2509;
    TestWorld world;
    world.Receive(ToHex(CreatureInViewBody{.sid = kPet,
                                           .tableId = 6001,
                                           .camp = 0,
                                           .owner = "Bora|Fox",
                                           .destination = TestWorld::Near(6, 2),
                                           .shape = PlayersShape("Shadow")}
                            .Data()));
    const CPet* pet = g_pPetMgr->Find(kPet);
    ASSERT_TRUE(pet);
    // Name, level and weapon come from the shape, not from the pet's own record, whose owner text
    // ends in "Fox". The table id checked at the end stays that of the pet.
    EXPECT_EQ(std::tuple(pet->GetName(), pet->GetLevel(), pet->m_attackKind),
              std::tuple("Shadow", 30, AttackKind::Sword));
    // The record gives a destination as well as a position. The pet has to start at the position
    // and walk the four units, not appear at the goal.
    EXPECT_LT(pet->GetPosition().FlatDistance(TestWorld::Near(2, 2)), 1);
    world.RunFor(3);
    EXPECT_LT(pet->GetPosition().FlatDistance(TestWorld::Near(6, 2)), 1);
    EXPECT_EQ(pet->GetTID(), 6001) << "it is still the same pet";
}

TEST(WorldReplies, PurchasesAreSwappedSortedAndSold)
{
    TestWorld world;
    const auto idAt = [](int slot) {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        return item ? item->itemId : 0;
    };
    // The eight bytes after the options are the new balance, 2 to the power of 32. Its lower half
    // is zero, so a balance read as 32 bits would come out as 0.
    const std::string paid = kNoOptions + "00000000 0000000001000000 3C000000";
    world.Receive("58 01 0A00 E9030000 00 A1 0100 0B00" + paid);
    world.Receive("58 01 0A00 B90B0000 00 A1 0500 0C00" + paid);
    // Both purchases report the same balance and it stands unchanged after the second, so the
    // client takes over the server's number and subtracts nothing itself.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, int64_t{1} << 32);

    // Each item is named with its old and its new slot: the sword goes from 11 to 12 and the
    // potions from 12 to 11.
    world.Receive("59 07 0A00 00 E9030000 0B00 0C00 B90B0000 0C00 0B00");
    EXPECT_EQ(std::tuple(idAt(11), idAt(12)), std::tuple(sample_item::kPotion, sample_item::kSword));

    g_PendingItems.refill = true;
    // A count of 0 empties slot 11, and the same body ends the wait for a refill.
    world.Receive("78 02 B90B0000 00 A1 0000 0B00" + kNoOptions + "00000000 01 01 0000");
    EXPECT_FALSE(g_PendingItems.refill);
    // The sword in slot 12 is sold. The 7 replaces the old balance and is not added to it.
    world.Receive("58 02 0A00 E9030000 0C00 0700000000000000 00000000");
    EXPECT_EQ(std::tuple(idAt(11), idAt(12), g_pMyPlayer->m_llMoney), std::tuple(0, 0, 7));
}

TEST(WorldReplies, WhoseSwordTheServerTakesStandsWithBareHands)
{
    constexpr int32_t kBareHands = 10'000'000;
    // A weapon can be taken in two ways: with an item id of 0, or with the sword's id and a count
    // of 0. Both name slot 3, and both must lead to the same bare hands.
    for (const char* record : {"00000000 00 00 0000 0300", "E9030000 00 A1 0000 0300"})
    {
        TestWorld world;
        g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, sample_item::kSword));
        world.Receive("78 02" + (record + kNoOptions) + "00000000 01 00 0000");
        EXPECT_EQ(g_pMyPlayer->m_outfit.FindEquipRecord(item_slot::kWeapon)->itemId, kBareHands) << record;
    }
}

TEST(WorldReplies, LootFallsIsPickedUpSplitMovedAndUsed)
{
    TestWorld world;
    // Here one argument holds both the count and the slot, in that order: "0500 0B00" is five
    // potions in slot 11.
    const auto potions = [](const char* countAndSlot) {
        return std::string(" B90B0000 00 A1 ") + countAndSlot + kNoOptions + "00000000 ";
    };
    const auto countAt = [](int slot) {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        return item ? item->count : 0;
    };

    // Unlike kPoint, drops give the height between x and z: this one lies at x 252, height 0, z
    // 232. The check on posZ would find 0 if the two were mixed up.
    world.Receive("67 02 0500 01 00 00007C43 00000000 00006843" + potions("0500 0000") + "07000000");
    // Two drops in one body. Number 6 is money, 9 of it, with eight bytes for the amount; number 7
    // is of another kind and ends after its position. What follows a position thus depends on the
    // kind.
    world.Receive("67 01 0200 0600 02 00 00007C43 00000000 00006843 0900000000000000 FFFFFFFF"
                  "           0700 09 00 00007C43 00000000 00006843");
    ASSERT_TRUE(g_pDropedItemMgr->Find(5) && g_pDropedItemMgr->Find(6));
    EXPECT_EQ(g_pDropedItemMgr->Find(5)->GetItem().posZ, 232);
    EXPECT_EQ(g_pDropedItemMgr->Find(5)->GetOwner(), TestWorld::kMySid);
    EXPECT_EQ(g_pDropedItemMgr->Find(6)->GetItem().itemId, ItemInstance::kMoneyPileId);

    // On the bridge, and not in the river under it.
    world.Receive("67 02 0800 01 00 00009643 00000000 00006643" + potions("0500 0000") + "07000000");
    ASSERT_TRUE(g_pDropedItemMgr->Find(8));
    // The body says height 0, so the drop has to be lifted to what the shape manager reports for
    // that spot.
    EXPECT_EQ(g_pDropedItemMgr->Find(8)->GetPos().y, g_pShapeMgr->GetHeight({300, 0, 230}, 100));

    g_pMyPlayer->m_llMoney = 100;
    // 6D is 109, the balance after the pick-up and not the amount found. The statistics get the
    // difference: 109 - 100 = 9.
    world.Receive("59 01 0A00 02 6D00000000000000");
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 109);
    EXPECT_EQ(g_pPlayStats->GetItemTotals().money, 9);

    // Five potions land in slot 11, a split leaves 3 there and puts 2 in slot 12, those 2 move to
    // slot 20, and one from slot 11 is used up. That makes 2, 0 and 2.
    world.Receive("59 01 0A00 01" + potions("0500 0B00") + "0500");
    world.Receive("59 09 0A00" + potions("0300 0B00") + potions("0200 0C00"));
    world.Receive("59 03 0A00 B90B0000 0C00 1400");
    world.Receive("59 04 0A00 B90B0000 0B00 0200");
    EXPECT_EQ(std::tuple(countAt(11), countAt(12), countAt(20)), std::tuple(2, 0, 2));
    // The merge reports what both slots hold afterwards, 0 and 4, and not how many were moved.
    world.Receive("59 06 0A00 B90B0000 0B00 0000 1400 0400");
    EXPECT_EQ(std::tuple(countAt(11), countAt(20)), std::tuple(0, 4));

    // Three are announced but only two sids follow. Nothing may be removed, not even drop 5, whose
    // sid could be read, so the list must be complete before it is acted on.
    world.Receive("7A 0300 0500 0600");
    EXPECT_TRUE(g_pDropedItemMgr->Find(5));
    world.Receive("7A 0200 0500 0600");
    EXPECT_FALSE(g_pDropedItemMgr->Find(5) || g_pDropedItemMgr->Find(6));
}

TEST(WorldReplies, ARefusalEndsTheWaitForItsRequest)
{
    TestWorld world;
    using Requests = PendingItemRequests;
    // Pairs the head of each reply with the flag it must clear. Several replies share a flag: 59
    // 03 and 59 21 both end a move.
    const std::pair<const char*, Pending Requests::*> cases[] = {
        {"59 03", &Requests::move}, {"59 21", &Requests::move},  {"59 07", &Requests::swap},
        {"59 22", &Requests::swap}, {"59 06", &Requests::merge}, {"59 09", &Requests::merge},
        {"59 04", &Requests::use},  {"59 08", &Requests::use},   {"58 01", &Requests::buy},
        {"58 02", &Requests::sell},
    };
    for (const auto& [reply, flag] : cases)
    {
        Requests& pending = g_PendingItems;
        pending.*flag = true;
        // 2627 is 10022, where a reply that grants the request has 10. The body is well formed, so
        // the handler must read it without failure and still end the wait. Any() also shows that
        // no other flag was raised.
        EXPECT_FALSE(IsRefused(Hex(reply + std::string("2627")))) << reply;
        EXPECT_FALSE(pending.Any()) << reply;
    }
}

// Each case starts from what the ones before it have left.
TEST(WorldReplies, SmallRepliesTakeEffectOnlyWhenWhole)
{
    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
    CPlayer& other = world.AddPlayer(kOther, world.Near(3, 0));
    // Gives the case that clears m_bHidden something to clear: each case needs a value that
    // differs from the expected one beforehand.
    other.AddBuff(TestWorld::Buff(BuffKind::Stealth));
    CUIQuickSlot& bar = *g_pUIHandler->GetUIQuickSlot();
    g_SkillBook.SetRow(0, kWillowSword);
    g_SkillBook.SetRowItem(0, 4, kFallingStar, 1);

    // The -1 stands for "no state at all", which keeps a removed state apart from one with 0
    // seconds left.
    const auto stateSeconds = [&] { return me.m_buffs.empty() ? -1 : me.m_buffs.front().seconds; };
    // Reads the icon in slot 0 without a null check, so it may be called only after the CC 01 case
    // has filled that slot. Rounding absorbs the little time that passes.
    const auto slotDelay = [&] { return std::lround(bar.GetSlotIcon(0)->delay.GetRemaining()); };
    // The order is part of the data. Slot 12, for example, gets 5 potions, drops to 3, takes in
    // the 2 from slot 11 and reports 7; these move to slot 13 and are then gone. A new case must
    // fit the state at its place and may disturb the ones after it.
    const struct
    {
        std::string body;
        // Called three times per case: before, after the cut body and after the whole one. Flags
        // and small fields are widened to 64 bits, so one type serves them and the money alike.
        std::function<int64_t()> value;
        int64_t expected;
    } cases[] = {
        {"2F F1 0900 01000000 02", [&] { return other.m_byTitleClass; }, 2},
        {"2F FD 0700 F6FFFFFF", [&] { return me.m_info.standing; }, -10},
        {"2F FE 0900 02000000", [&] { return other.m_iFuryState; }, 2},
        {"2F FF 03", [&] { return me.m_byFaction; }, 3},
        {"49 10 0700" + kPoint + "214E C11B0000",
         [&] { return me.m_casting.running ? me.m_casting.targetSid : 0; }, kWolf},
        {"49 11 0700", [&] { return me.m_casting.IsCastingBarShown(); }, false},
        {"CC 01 03 0000 C11B0000" + HexZeros(39 * 7), [&] { return bar.GetSlotIcon(0) != nullptr; }, true},
        {"CC 00", [] { return g_ExitCountdown.quickSlotsSaved; }, true},
        {"4A 0700 11 C11B0000 1E000000", slotDelay, 30},
        {"4A 0700 12 3C000000", slotDelay, 60},
        {"4D 02 A51F0000 01 3C000000 01", [&] { return std::ssize(me.m_buffs); }, 1},
        {"4D 00 A51F0000 14000000", stateSeconds, 20},
        {"4D 03 A51F0000", stateSeconds, -1},
        {"4D 01 35" + HexZeros(4 * 2) + "6400" + HexZeros(19 * 2),
         [] { return std::lround(g_SkillBook.FindSkill(kFallingStar)->coolDown.Remaining()); }, 10},
        {"26 0900 03" + kPoint + "00008043 00006843 00000000 00004041 00",
         [&] { return other.m_vJumpTarget.x; }, 256},
        {"AD 02 00000000 0000803F", [&] { return me.m_bDropsFarTargets; }, 1},
        {"AD 01", [&] { return me.m_bDropsFarTargets; }, 0},
        {"60 02 0A00" + PotionsAt("0B00", "0200"), [] { return CountAt(11); }, 2},
        {"64 05 0A00" + PotionsAt("4701", "0300") + HexZeros(8), [] { return CountAt(327); }, 3},
        {"80 02" + PotionsAt("4300", "0400") + "01", [] { return CountAt(67); }, 4},
        {"80 02" + PotionsAt("4300", "0000") + "01", [] { return CountAt(67); }, 0},
        {"59 42 0A00" + PotionsAt("0C00", "0500"), [] { return CountAt(12); }, 5},
        {"69 01 0C00 0300", [] { return CountAt(12); }, 3},
        {"59 06 0A00 B90B0000 0B00 0000 0C00 0700", [] { return CountAt(12) - CountAt(11); }, 7},
        {"59 21 0A00 0C00 3C000000 B90B0000 0D00", [] { return CountAt(13); }, 7},
        {"59 02 0A00 01 B90B0000 0D00", [] { return CountAt(13); }, 0},
        {"59 12 0A00 01 0B", [&] { return other.m_bHidden; }, false},
        {"63 00 0500000001000000" + HexZeros(8), [&] { return me.m_llMoney; }, 0x100000005},
        {"63 00" + HexZeros(8) + "0900000000000000", [] { return g_SecondInventory.money; }, 9},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.body);
        const int64_t before = c.value();
        // A value that is already right would prove nothing. The test stops here instead of going
        // on, because later cases build on this one.
        ASSERT_NE(before, c.expected);

        // One byte short is the hardest cut to notice, as all but the last field can be read. The
        // value must stay as it was, so a handler has to read everything before it changes
        // anything.
        Bytes cut = Hex(c.body);
        cut.pop_back();
        EXPECT_TRUE(IsRefused(cut));
        EXPECT_EQ(c.value(), before);

        EXPECT_FALSE(IsRefused(Hex(c.body)));
        ASSERT_EQ(c.value(), c.expected);
    }

    // The earlier body of this kind, for sid 7, set the delay to its number. Without a look at the
    // sid this one would set it to 0.
    world.Receive("4A 0900 12 00000000");  // somebody else's
    EXPECT_EQ(slotDelay(), 10);            // as the reported cool-downs have left it
}
TEST(WorldReplies, AnNpcsShapeComesInItsOwnSizeAndGoesAgain)
{
    constexpr int kSnowWolf = 2102;  // 0836
    TestWorld world;
    const CJ8Chr& model = g_pMyPlayer->Model();
    const int ownParts = model.GetPartCount();
    const float ownSize = model.GetScale().y;
    // 150 percent makes the expected scale 1.5. It has to be set before the body arrives, as the
    // size is taken from the table when the shape is put on.
    g_pTableMgr->npcs.Find(kSnowWolf)->scalePercent = 150;

    world.Receive("37 36080000");
    EXPECT_EQ(std::tuple(model.GetPartCount(), model.GetScale().y), std::tuple(1, 1.5f));
    // An id of 0 ends the shape. Part count and scale must return to the values noted at the
    // start, not to fixed defaults.
    world.Receive("37 00000000");
    EXPECT_EQ(std::tuple(model.GetPartCount(), model.GetScale().y), std::tuple(ownParts, ownSize));
}

TEST(WorldReplies, ASummonsIsAnsweredOnce)
{
    // Longer than a summons waits for an answer: once this much time has passed, an open one is
    // declined by itself.
    constexpr double kPatience = 61;
    TestWorld world;
    for (const BoxAnswer answer : {BoxAnswer::Ok, BoxAnswer::Cancel})
    {
        world.Receive("76 01 0500 04 'Sora'");
        EXPECT_EQ(world.MessageBoxText(), "Sora calls you. Will you go?");
        g_pMsgBox->Close(answer);
        // The time runs out after the player has answered. If closing the box did not end the
        // wait, a second, declining request would follow.
        world.GetClock().Advance(kPatience);
        world.Frames(2);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(answer == BoxAnswer::Ok ? "7602010500" : "7602000500"));
    }

    world.Receive("76 01 0500 04 'Sora'");
    // Here the time runs out first and the refusal goes out. The Ok that comes after it must send
    // nothing more.
    world.GetClock().Advance(kPatience);
    world.Frames(2);
    g_pMsgBox->Close(BoxAnswer::Ok);
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("7602000500"));

    // With this option no box opens, and the refusal is sent at once.
    g_pOptionMgr->summonRefuse = true;
    world.Receive("76 01 0500 04 'Sora'");
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("7602000500"));
}

TEST(WorldReplies, AChallengeIsPutToThePlayerUnlessItWantsNone)
{
    TestWorld world;
    world.AddPlayer(kOther, TestWorld::Near(1, 1));
    // Discards whatever was sent while the scene was set up, so the list below holds the answer
    // alone.
    world.TakeRequests();
    world.Receive("2A 01 0900");
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("challenges you to a duel"));
    g_pMsgBox->Close(BoxAnswer::Ok);
    world.Frames(2);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("2A02090001"));

    g_pOptionMgr->pvpPermit = false;
    world.Receive("2A 01 0900");
    // Nobody with sid 99 is in the world, so this challenge gets no answer, not even a refusal.
    // The one request found below belongs to sid 9.
    world.Receive("2A 01 6300");
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("2A02090000"));

    // Gives the place of the duel, (252, 232). The duel is checked as running after the next body
    // and as over after 2A 05.
    world.Receive("2A 02 00007C43 00006843");
    world.Receive("2A 04");
    EXPECT_TRUE(g_pMyPlayer->m_duel.running);
    world.Receive("2A 05");
    EXPECT_FALSE(g_pMyPlayer->m_duel.running);
}

TEST(WorldReplies, TheBagsExtensionsFollowTheServer)
{
    TestWorld world;
    // Nineteen characters of text and a byte after them. Text in quotes stands for its own
    // characters, not for hex digits.
    const std::string until = "'2027-01-31 12:00:00' 00";
    for (const bool open : {true, false})
    {
        const std::string state = (open ? " 01 " : " 00 ") + until;
        // Two bodies that differ in their second byte carry the same state, and both the second
        // inventory and the second tab must follow. Opening and then closing shows that neither
        // flag merely sticks.
        world.Receive("A3 01" + state);
        world.Receive("A3 02" + state);
        EXPECT_EQ(g_SecondInventory.extended, open);
        EXPECT_EQ(g_pMyPlayer->m_bSecondTabOpen, open);
    }
    EXPECT_EQ(g_SecondInventory.extendedUntil, "2027-01-31 12:00:00");
    // Four characters where the full text is expected: the body ends too early and has to be
    // refused.
    EXPECT_TRUE(IsRefused(Hex("A3 01 01 '2027'")));
}
}  // namespace
