/*
 * Lets hunts run in simulated time and judges them by the requests they send, the target they
 * choose and where the player goes. A test first fills the options and the bag, then BeginHunt
 * plays the server's word that a hunt has begun, and RunFor or RunUntil lets the hunter act.
 * Requests are read as hex by their opening digits: 5904 uses an item, 42 a skill, 41 is a blow
 * and FA00 asks for the end. The server answers only where a test calls Receive, so whatever waits
 * for an answer keeps waiting otherwise. TakeRequests also empties the list, which is why it is
 * often called just before the part that counts.
 */
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "windows/events/UIAuto2.h"
#include "windows/events/UIBoardGame.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/movement/PathGrid.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using namespace sample_skill;

namespace
{
constexpr int kWolf = 20001;
constexpr int kWolfRow = 2101;
constexpr int32_t kFury = 7401;
// Potency is counted in units of 60,000 to the percent, so a full gauge is 6,000,000.
constexpr int32_t kOnePercent = 60'000;

CMyPlayer& Me()
{
    return *g_pMyPlayer;
}

// The window reads the account's options when it is made.
AutoHuntOptions& Options()
{
    g_pUIHandler->GetUIAuto2();
    return g_AutoHunt.options;
}

void BeginHunt(TestWorld& world)
{
    // An empty gauge would end the hunt at once, so it gets 30%, but a value that the test has set
    // itself is kept. The requests made by the beginning are thrown away.
    if (Me().m_info.potency == 0)
        Me().m_info.potency = 30 * kOnePercent;
    world.Receive("FA 0700 01");
    world.TakeRequests();
}

// Hostile even in the village.
void AddWolf(TestWorld& world, int sid, const Vector3& position)
{
    world.AddNpc(sid, kWolfRow, position, -1);
}

// Cell n of the row holds the skill kWillowCut + n, so Learn({0, 2}) teaches 7101 and 7103. Places
// may only name skills taught this way, as others are not learned.
void Learn(std::initializer_list<int> cells)
{
    g_SkillBook.SetRow(0, kWillowSword);
    for (const int cell : cells)
        g_SkillBook.SetRowItem(0, cell, kWillowCut + cell, 1);
}

TEST(AutoHunter, TakesTheItemThatIsMostNeeded)
{
    struct Case
    {
        int hp, mp, gauge;
        int slot;  // 0: nothing
    };
    // Of 100 health and mana. The places hold the bag's slots from 20 on.
    const Case cases[] = {
        {100, 100, 30, 0}, {70, 100, 30, 20}, {45, 100, 30, 21}, {45, 10, 60, 21},
        {100, 45, 30, 23}, {65, 65, 30, 20},  {100, 65, 30, 22}, {60, 60, 50, 25},
    };

    TestWorld world;
    // The count rises with every refill, so that each update really changes the stack that the bag
    // holds.
    int count = 5;
    for (int i = 0; i < 7; ++i)
    {
        const ItemInstance item = ItemAt(20 + i, i == 5 ? 14002 : sample_item::kPotion, 5);
        Me().AddInvenItem(item);
        Options().character.items[static_cast<size_t>(i)] = item;
    }
    BeginHunt(world);
    for (const Case& c : cases)
    {
        Me().SetHP(c.hp);
        Me().SetMP(c.mp);
        Me().m_info.potency = c.gauge * kOnePercent;
        // No use is answered in this test. What is pending is cleared by hand, or the use of one
        // row would hold up the next.
        g_PendingItems = {};
        for (const ItemInstance& item : Options().character.items)
            Me().UpdateInvenItem(ItemAt(item.slot, item.itemId, ++count));
        world.TakeRequests();
        world.RunFor(1.8);
        // A use names the id and then the slot, both little-endian: item 14002 in slot 25 gives
        // 5904 B2360000 1900. For a row without a use the bare 5904 is looked for, so that any
        // item at all would fail it.
        const std::string use =
            c.slot == 0
                ? "5904"
                : ToHex(Hex(fmt::format("5904 {} {:02X}00", c.slot == 25 ? "B2360000" : "B90B0000", c.slot)));
        if (c.slot == 0)
            EXPECT_THAT(world.TakeRequests(), Not(Contains(StartsWith(use))));
        else
            EXPECT_THAT(world.TakeRequests(), Contains(StartsWith(use))) << &c - cases;
    }

    // A bottle that has been emptied gives way to the next best.
    ItemInstance bottle = ItemAt(27, 12001);
    // The bottle's first option is what it still holds. The place keeps a copy with 1 left while
    // the one in the bag is then emptied, so the hunter has to look at the bag.
    bottle.options[0] = 1;
    Me().AddInvenItem(bottle);
    Options().character.items[1] = bottle;
    bottle.options = {};
    Me().UpdateInvenItem(bottle);
    Me().SetHP(45);
    Me().SetMP(100);
    Me().m_info.potency = 30 * kOnePercent;
    g_PendingItems = {};
    // Health of 45 would call for place 1, whose bottle is empty. The potion of place 0 in slot
    // 20, or 14 in hex, is due at 70 as well and takes over.
    Me().UpdateInvenItem(ItemAt(20, sample_item::kPotion, ++count));
    world.TakeRequests();
    world.RunFor(1.8);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("5904B90B00001400")));

    // A body without mana lacks none.
    Me().SetMaxMP(0);
    // Health is full and the gauge at 1%, so that a mana of 0 out of 0 is the only thing that
    // could call for an item.
    Me().SetHP(100);
    Me().m_info.potency = kOnePercent;
    g_PendingItems = {};
    world.TakeRequests();
    world.RunFor(1.8);
    EXPECT_THAT(world.TakeRequests(), Not(Contains(StartsWith("5904"))));
}

TEST(AutoHunter, CaresForItsPetWhileThatIsOut)
{
    constexpr int32_t kFeed = 14021;
    struct Case
    {
        bool isOut;
        uint8_t health;  // of 100
        std::string used{};
    };
    // At 80 the pet needs nothing, and at 30 it gets the potion from slot 20. A pet that is out
    // with a health of 0 gets the feed from slot 21, which is 15 in hex. The same 0 on a pet that
    // is not out calls for nothing.
    const Case cases[] = {
        {true, 80}, {true, 30, "5904B90B00001400"}, {false, 0}, {true, 0, "5904C53600001500"}};

    TestWorld world;
    Options().pet = {.flags = {true, false, false, true}, .items = {ItemAt(20, sample_item::kPotion, 5)}};
    // Only the potion is named in the pet's options. The feed is not, and must be found in the
    // bag.
    Me().AddInvenItem(ItemAt(20, sample_item::kPotion, 5));
    Me().AddInvenItem(ItemAt(21, kFeed, 5));
    BeginHunt(world);
    for (const Case& c : cases)
    {
        ItemInstance pet = ItemAt(item_slot::kPet, sample_item::kFox);
        pet.grade = 1;
        pet.options[0] = c.health;
        Me().UpdateInvenItem(pet);
        g_OwnPet.isOut = c.isOut;
        g_pPetMgr->Delete(TestWorld::kMyPetSid);
        // With no health left there is no pet in the world to read from, and the hunter must go by
        // the item in the pet's slot.
        if (c.health > 0)
            world.AddPet(TestWorld::kMyPetSid, sample_item::kFox, TestWorld::Near(2, 0)).SetHP(c.health);
        g_PendingItems = {};
        world.TakeRequests();
        world.RunFor(1.8);
        const std::vector<std::string> sent = world.TakeRequests("5904");
        // Sixteen digits cover the request's code, the item's id and the slot. What follows them
        // is of no concern here.
        EXPECT_EQ(sent.empty() ? "" : sent[0].substr(0, 16), c.used) << &c - cases;
    }
}

TEST(AutoHunter, WhatIsRefusedGivesWayAndIsToldOnce)
{
    TestWorld world;
    // Places 0 and 2 are for health and mana, and both are due at 70. With 60 of each, set anew
    // every second, neither need ever goes away.
    for (const size_t item : {0, 2})
    {
        Options().character.items[item] = ItemAt(20 + static_cast<int>(item), sample_item::kPotion, 5);
        Me().AddInvenItem(Options().character.items[item]);
    }
    AddWolf(world, kWolf, world.Near(4, 0));  // in a safe place, so that no blow is allowed
    BeginHunt(world);
    Messages messages;
    std::map<std::string, int> uses;
    for (int second = 0; second < 60; ++second)
    {
        Me().SetHP(60);
        Me().SetMP(60);
        world.RunFor(1);
        for (const std::string& request : world.TakeRequests())
        {
            EXPECT_FALSE(request.starts_with("41")) << "a blow";
            if (request.starts_with("5904"))
            {
                // After four digits of code and eight of id come two for the slot, "14" for slot
                // 20 and "16" for slot 22. Each use is refused at once.
                ++uses[request.substr(12, 2)];
                world.Receive("59 04 2627");
            }
        }
    }
    // Both slots must have had a turn, though the first is preferred. At most four tries in a
    // minute show that a refused item is left alone for a while and not asked for every second.
    EXPECT_EQ(uses.size(), 2);
    EXPECT_LE(uses["14"], 4);
    const std::vector<std::string> said = messages.Take();
    // A set drops what is double, so equal sizes mean that no message was shown twice.
    EXPECT_EQ(std::set(said.begin(), said.end()).size(), said.size()) << testing::PrintToString(said);
}

TEST(AutoHunter, WhatThePlayerHoldsKeepsItFromHealingNoLongerThanItIsHeld)
{
    TestWorld world;
    Options().character.items[0] = ItemAt(20, sample_item::kPotion, 5);
    Me().AddInvenItem(Options().character.items[0]);
    Me().AddInvenItem(ItemAt(21, sample_item::kSword));
    // An item that is in hand when the hunt begins is put back, so that the hunt does not start
    // out blocked.
    g_pUIHandler->PickUpItem(OwnIconAt(21));
    BeginHunt(world);
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());

    g_pUIHandler->GetInventory()->SetVisible(true);
    // One that is picked up during the hunt stays in hand. Healing waits until it is put down and
    // then goes on.
    g_pUIHandler->PickUpItem(OwnIconAt(21));
    const auto heals = [&world] {
        Me().SetHP(60);
        world.RunFor(2);
        return !world.TakeRequests("5904").empty();
    };
    EXPECT_FALSE(heals());
    CUIItemWndBase::CancelPickedItem();
    EXPECT_TRUE(heals());

    // What is used every few minutes would otherwise miss its turn.
    Options().character.items[6] = ItemAt(22, 14002, 5);
    Me().AddInvenItem(Options().character.items[6]);
    // The item is due every minute. It is left 50 seconds and then held back for 20, so its time
    // comes while the player's hand is full. It must be used within 3 seconds of the release and
    // not a whole minute later.
    Options().character.thresholds[6] = 1;
    Me().SetHP(100);
    world.RunFor(50);
    g_pUIHandler->PickUpItem(OwnIconAt(21));
    world.RunFor(20);
    CUIItemWndBase::CancelPickedItem();
    world.TakeRequests();
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("5904B23600001600")));
}

TEST(AutoHunter, AnItemsSkillStrikesItsTarget)
{
    TestWorld world;
    // The row in the table is changed in place, so that the item carries a skill that needs a
    // target.
    auto& row = const_cast<ItemTableRow&>(*ItemTable::Find(14002));
    row.kind = item_kind::kSkillItem;
    row.skillId = kWillowCut;
    Options().character.items[6] = ItemAt(20, row.id, 5);
    Options().character.thresholds[6] = 1;
    Me().AddInvenItem(Options().character.items[6]);
    Me().Teleport(world.Near(-17, 56));
    BeginHunt(world);
    // After 70 seconds the item's minute is over, but without an enemy its skill would be wasted,
    // so it is not used.
    world.RunFor(70);
    EXPECT_THAT(world.TakeRequests(), Not(Contains(StartsWith("5904"))));

    AddWolf(world, kWolf, Me().GetPosition());
    ASSERT_TRUE(world.RunUntil([&world] { return !world.TakeRequests("5904").empty(); }, 20));
    // The server confirms the use of slot 20 (1400) with 4 of the 5 left. Only now does the skill
    // go out, aimed at the wolf, whose number 20001 reads 214E.
    world.Receive("59 04 0A00 B2360000 1400 0400");
    EXPECT_THAT(world.TakeRequests(), Contains(AllOf(StartsWith("42"), HasSubstr("214E01214E"))));
}

TEST(AutoHunter, AFullGaugeSendsItHomeAndAnEmptyOneEndsTheHunt)
{
    TestWorld world;
    BeginHunt(world);
    Me().m_info.potency = 100 * kOnePercent;
    // The command travels as text within a request, so its bytes are looked for anywhere in it.
    const auto isHome = [](const std::string& request) {
        return request.find(ToHex(Hex("'/home'"))) != std::string::npos;
    };
    // Then it waits for a while before it asks again.
    for (const int asked : {1, 0, 1})
    {
        world.RunFor(6);
        EXPECT_EQ(std::ranges::count_if(world.TakeRequests(), isHome), asked);
    }

    Me().m_info.potency = 0;
    world.RunFor(2);
    EXPECT_EQ(std::ranges::count_if(world.TakeRequests(),
                                    [](const std::string& request) { return request.starts_with("FA00"); }),
              1);
    // The first request was not answered, so the hunter is still hunting and asks once more. The
    // hunt ends with the server's packet.
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FA00")));
    Messages messages;
    world.Receive("FA 0700 00");
    EXPECT_THAT(messages.Take(), ElementsAre("Potency: 0%", "The hunt is over."));
}

TEST(AutoHunter, LeavesThePlayerItsOwnWayToAttack)
{
    TestWorld world;
    Me().m_iAttackRepeat = CMyPlayer::kSingleAttack;
    // The server's word comes twice. The second beginning must not take the hunt's own way to
    // attack for the player's, or the end would restore the wrong one.
    for (int told = 0; told < 2; ++told)
    {
        BeginHunt(world);
        world.RunFor(1);
        EXPECT_NE(Me().m_iAttackRepeat, CMyPlayer::kSingleAttack);
    }
    world.Receive("FA 0700 00");
    EXPECT_EQ(Me().m_iAttackRepeat, CMyPlayer::kSingleAttack);
}

TEST(AutoHunter, AZoneWithoutHuntingEndsTheHunt)
{
    TestWorld world;
    BeginHunt(world);
    g_pTableMgr->zones.Find(TestWorld::kZoneId)->autoHunting = 0;
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("FA00")));
}

TEST(AutoHunter, WhatTakesThePlayersTimeEndsTheHunt)
{
    // The beginnings are kept as functions because each needs the world of its own round, which
    // does not exist yet when the table is built.
    const std::pair<const char*, void (*)()> beginnings[] = {
        {"a stall", [] { g_pUIHandler->GetUIPersonShop()->SetVisible(true); }},
        {"a board game", [] { g_pUIHandler->GetUIBoardGame()->SetVisible(true); }},
        {"a promotion", [] { Me().m_classChange.StartClassChange(63); }},
    };
    for (const auto& [name, begin] : beginnings)
    {
        SCOPED_TRACE(name);
        TestWorld world;
        BeginHunt(world);
        begin();
        Messages messages;
        world.RunFor(1);
        EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("FA00")));
        // The hunt ends without a message, as the player has begun the other thing himself.
        EXPECT_THAT(messages.Take(), IsEmpty());
    }
}

TEST(AutoHunter, GetsUpWhenItHasRestedEnough)
{
    TestWorld world;
    Me().SetHP(60);
    // The player sits down before the hunt begins. With a health of 60 the hunter must leave him
    // resting, and with 80 it must get him up.
    CUIGameInfo::RequestModeToggle();
    BeginHunt(world);
    world.RunFor(3);
    EXPECT_TRUE(Me().m_bMeditating);

    Me().SetHP(80);
    EXPECT_TRUE(world.RunUntil([] { return Me().m_bCombatStance; }));
    EXPECT_THAT(world.TakeRequests(), Contains("820500"));
}

TEST(AutoHunter, UsesItsSkillsInTurnAndSkipsWhatIsRefused)
{
    TestWorld world;
    Learn({0, 2});
    // The two skills stand in places 0 and 4 with a gap between, so empty places must be passed
    // over.
    Options().skills.skills[0].itemId = kWillowCut;
    Options().skills.skills[4].itemId = kThunderBolt;
    Options().skills.intervals[4] = 30;
    // Skills do not work in the village.
    Me().Teleport(world.Near(-17, 56));
    AddWolf(world, kWolf, world.Near(-16, 56));
    BeginHunt(world);

    // Waits up to 4 seconds in steps of half a second and gives the skill's first two bytes, as in
    // BD1B for 7101. It is empty if no skill was asked for, and the last one counts if a step
    // brings several.
    const auto nextSkill = [&] {
        std::string skill;
        for (int step = 0; step < 8 && skill.empty(); ++step)
        {
            world.RunFor(0.5);
            for (const std::string& request : world.TakeRequests())
                if (request.starts_with("42"))
                    skill = request.substr(6, 4);
        }
        return skill;
    };
    EXPECT_EQ(nextSkill(), "BD1B");
    // The server takes it, and then refuses the other.
    world.Receive("42 0A00 0700 01 BD1B0000 00000000 00000000 00000000 00 214E 00");
    // By the time that the player has come to, the first could be used again.
    Me().AddBuff(TestWorld::Buff(BuffKind::Confused));
    // The confusion keeps the hunter idle until the first skill is ready again. The second must
    // still come next, which a search that starts at the first place each time would get wrong.
    world.RunFor(2.5);
    Me().SetBuffs({});
    world.TakeRequests();
    EXPECT_EQ(nextSkill(), "BF1B");
    // The second skill is refused, and the next two turns both go to the first one.
    world.Receive("42 2FCF");
    EXPECT_EQ(nextSkill(), "BD1B");
    EXPECT_EQ(nextSkill(), "BD1B");
}

TEST(AutoHunter, StrikesThoughItsOnlySkillIsAlwaysReadyOrAlwaysRefused)
{
    const struct
    {
        int32_t skill;
        const char* answer;
    } cases[] = {
        {kIronVigour, "42 0A00 0700 01 C01B0000 00000000 00000000 00000000 00 0700 01 0700 01"},
        {kWillowCut, "42 E803"},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.answer);
        TestWorld world;
        // The difference is the skill's cell in the row, such as 7104 - 7101 = 3.
        Learn({c.skill - kWillowCut});
        const_cast<SkillTableRow&>(*SkillTable::Find(kIronVigour)).reuseBase = 0;
        Options().skills.skills[0].itemId = c.skill;
        Me().Teleport(world.Near(-17, 56));
        AddWolf(world, kWolf, world.Near(-16, 56));
        BeginHunt(world);
        EXPECT_TRUE(world.RunUntil([&] {
            const std::vector<std::string> requests = world.TakeRequests();
            if (std::ranges::any_of(requests, [](const auto& request) { return request.starts_with("42"); }))
                world.Receive(c.answer);
            // A plain blow is the whole request 4100, so it is compared in full.
            return std::ranges::count(requests, "4100") > 0;
        }));
    }
}

TEST(AutoHunter, PointsAtItsTargetForASkillThatStrikesASpot)
{
    TestWorld world;
    Learn({4});
    // Such a skill takes two steps: a 49 request points at the spot, and the 42 that uses the
    // skill follows the server's answer.
    Options().skills.skills[0].itemId = kFallingStar;
    Me().Teleport(world.Near(-17, 56));
    AddWolf(world, kWolf, world.Near(-12, 56));
    BeginHunt(world);
    std::string cast;
    ASSERT_TRUE(world.RunUntil([&] {
        for (const std::string& request : world.TakeRequests())
            if (request.starts_with("4910C11B0000"))
                cast = request;
        return !cast.empty();
    }));

    // Twelve digits are cut off, four of code and eight of the skill's id. The rest is the spot
    // and the target, which the answer has to repeat before the id.
    const std::string pointAndTarget = cast.substr(12);
    world.Receive("49 10 0700" + pointAndTarget + "C11B0000");
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests(), Contains(AllOf(StartsWith("42"), HasSubstr("C11B0000"))));
}

// Bare hands cannot use it, and the server does not answer the sword's.
TEST(AutoHunter, FightsOnWithoutAFuryThatDoesNotCome)
{
    for (const bool armed : {false, true})
    {
        TestWorld world;
        g_SkillBook.AddArt(5, kFury);
        Options().technique.item.itemId = kFury;
        // The fury is ready from the start, so the hunter would try it before anything else.
        Me().m_iFuryState = Fury::kFull;
        if (armed)
            Me().AddInvenItem(ItemAt(item_slot::kWeapon, sample_item::kSword));
        Me().Teleport(world.Near(-17, 56));
        AddWolf(world, kWolf, world.Near(-16, 56));
        BeginHunt(world);
        // Plain blows must come within 3 seconds, whether the fury cannot be used at all or was
        // asked for in vain.
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("4100"))) << armed;
    }
}

TEST(AutoHunter, KeepsToItsAreaAndToWhomItMayHunt)
{
    TestWorld world;
    // The area reaches 10 from where the hunt began. The wolf at 12 is left alone, and the one at
    // 4 is taken.
    Options().range = {true, 10};
    AddWolf(world, kWolf, world.Near(12, 0));
    BeginHunt(world);
    world.RunFor(0.6);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);

    AddWolf(world, kWolf + 1, world.Near(4, 0));
    EXPECT_TRUE(world.RunUntil([] { return g_pLifeEntityMgr->GetTargetSID() == kWolf + 1; }));

    // A villager is none of its business.
    world.AddNpc(kWolf + 2, 1001, world.Near(2, 0), kNoCamp);
    g_pLifeEntityMgr->SelectTarget(kWolf + 2);
    EXPECT_TRUE(world.RunUntil([] { return g_pLifeEntityMgr->GetTargetSID() == kWolf + 1; }));

    g_pLifeEntityMgr->Delete(kWolf + 1);
    // At 16 from home the player is outside the area. With no target left the hunter walks back
    // until it is within 10 again.
    Me().Teleport(world.Near(-16, 0));
    world.TakeRequests();
    EXPECT_TRUE(world.RunUntil([] { return Me().GetPosition().FlatDistance(g_AutoHunt.home) < 10; }));

    // In the next zone it hunts around where it has arrived.
    world.Receive("73 03" + HexFloat(112) + HexFloat(128) + HexFloat(0));
    world.Receive("24" + HexFloat(112) + HexFloat(128));
    // The wolf stands 4 from the point of arrival at 112, 128. It can count as near only if the
    // centre of the area has moved along with the player.
    AddWolf(world, kWolf, OnGround({116, 0, 128}));
    EXPECT_TRUE(world.RunUntil([] { return g_pLifeEntityMgr->GetTargetSID() == kWolf; }));
}

TEST(AutoHunter, GoesOnWithoutWhomItCannotReach)
{
    TestWorld world;
    Me().Teleport(world.Near(-17, 56));
    const Vector3 prison = world.Near(-7, 56);
    const GridCell centre = GridCell::Of(prison);
    // Closes the border of a square of 5 by 5 tiles, 16 in all, around the wolf. The tiles inside
    // stay open, so the wolf itself stands on good ground.
    for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z)
            if (std::max(std::abs(x), std::abs(z)) == 2)
                g_pTerrain->SetTileFlags(centre.x + x, centre.z + z, 0);
    AddWolf(world, kWolf, prison);
    // The shut-in wolf is 10 away and this one 14, so the hunter first tries the nearer and has to
    // give it up.
    AddWolf(world, kWolf + 1, world.Near(-17, 42));
    BeginHunt(world);
    EXPECT_TRUE(world.RunUntil([&world] { return !world.TakeRequests("4100").empty(); }, 50));
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kWolf + 1);
}

TEST(AutoHunter, GoesOnWithoutWhomItStrikesInVain)
{
    TestWorld world;
    Me().Teleport(world.Near(-17, 56));
    AddWolf(world, kWolf, world.Near(-16, 56));
    AddWolf(world, kWolf + 1, world.Near(-17, 36));
    BeginHunt(world);
    // The server confirms no blow, so the wolf never loses health. The hunter holds on for 50
    // seconds, as a hard fight may last, but has turned to the other, 20 away, by 70.
    world.RunFor(50);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kWolf);
    world.RunFor(20);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kWolf + 1);
}

TEST(AutoHunter, StrikesAsSoonAsItsEnemiesLetIt)
{
    constexpr int kWolves = 8;
    constexpr int kFramesBetweenBlows = 45;
    TestWorld world;
    Me().Teleport(world.Near(-17, 56));
    for (int i = 0; i < kWolves; ++i)
        AddWolf(world, kWolf + i, world.Near(-16, 56));
    BeginHunt(world);
    // Each wolf strikes every 45 frames, and the eight are spread over that time: 0, 5, 11, 16 and
    // so on up to 39. A blow thus lands every five or six frames, and the hunter must find its own
    // turn between them.
    for (int frame = 0; frame < 900; ++frame)
    {
        for (int i = 0; i < kWolves; ++i)
            if (frame % kFramesBetweenBlows == i * kFramesBetweenBlows / kWolves)
                g_pLifeEntityMgr->SetActionOf(kWolf + i, {ActionType::MeleeAttack, TestWorld::kMySid});
        world.Frames();
    }
    EXPECT_GE(std::ranges::count(world.TakeRequests(), "4100"), 8);
}

TEST(AutoHunter, StrollsThroughNoPortal)
{
    TestWorld world;
    const GridCell centre = GridCell::Of(Me().GetPosition());
    // Lays a closed ring of portal tiles three steps from the player, so that no walk can lead out
    // of it without touching one.
    for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
            if (std::max(std::abs(x), std::abs(z)) == 3)
                const_cast<Tile*>(g_pPathGrid->GetTile(centre + GridCell{x, z}))->area = 1001;
    BeginHunt(world);
    world.RunFor(30);
    const std::vector<std::string> requests = world.TakeRequests();
    // The 22 requests show that it did stroll. Without them a hunter that stood still would pass
    // as well.
    EXPECT_THAT(requests, Contains(StartsWith("22")));
    EXPECT_THAT(requests, Not(Contains(StartsWith("28"))));
}

TEST(AutoHunter, OneWhoIsStuckGivesUpItsTarget)
{
    TestWorld world;
    // The wolf stands within reach in the village, where no blow is allowed, so this target can
    // never be dealt with.
    AddWolf(world, kWolf, world.Near(1, 0));
    BeginHunt(world);
    world.RunFor(1);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kWolf);

    // No blow is answered.
    const Vector3 place = Me().GetPosition();
    // Moving more than 1 away shows that the hunter has let go of the wolf. The limit of 130
    // seconds leaves it time to notice that nothing comes of it.
    EXPECT_TRUE(world.RunUntil([place] { return Me().GetPosition().FlatDistance(place) > 1; }, 130));
}
}  // namespace
