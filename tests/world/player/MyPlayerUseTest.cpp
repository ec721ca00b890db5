// What the local player does with items, skills and the things around it.

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "procedures/GameProcMain.h"
#include "procedures/MainInput.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatMode.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/ConversationMusic.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/OwnPet.h"
#include "world/PetFigures.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/creatures/Pet.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"
#include "world/player/WalkUpTo.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;

namespace
{
// In messages, ids are little-endian hex: 20001 is 0x4E21 and appears as 214E, 20002 as 224E. The
// player's own id 7 appears as 0700.
constexpr int kFoe = 20001;
// Skill ids take four bytes in messages. 7101 is 0x1BBD and appears as BD1B0000, 7102 as BE1B0000,
// 7104 as C01B0000 and 7105 as C11B0000.
constexpr int kStrike = 7101;
constexpr int kWhirl = 7102;
constexpr int kIronVigour = 7104;
constexpr int kFallingStar = 7105;
constexpr int32_t kReturnScroll = 3004;

// As packets hold a point.
std::string HexOf(const Vector3& point)
{
    // The order is x, z, y. Each float takes 8 digits, so a point has 24, and its first 16 are the
    // position on the ground without the height.
    return ToHex(ByteWriter().F32(point.x).F32(point.z).F32(point.y).Data());
}

// Gives each test a fresh world with a player that has five skills, full mana and a drawn weapon.
// Tests act on the player or feed in server messages, let time pass, and look at the requests that
// went out.
class MyPlayerUse : public Test
{
protected:
    MyPlayerUse()
    {
        // The five cells receive ids 7101 to 7105, so the constants above match skills that the
        // player has really learned.
        LearnedTechnique& technique = g_SkillBook.techniques[0] = {.id = 7001};
        for (int cell = 0; cell < 5; ++cell)
            technique.PlaceSkill(cell, kStrike + cell, 1);
        me.SetMP(100);
        me.SetCombatStance(true, true);
        // Two frames let the change of stance take effect before the test gives its first order.
        world.Frames(2);
    }

    // The ground between the player and the foe is no safe zone any more.
    void AddFoe(int sid, float east, float north)
    {
        // An NPC without a fight-free camp is only half of it: skills are refused on safe tiles.
        // The flag is cleared from 2 cells west to 15 cells east of the start, in the five rows
        // around it.
        world.AddNpc(sid, 2001, world.Near(east, north), -1);
        const GridCell start = GridCell::Of(world.Near(0, 0));
        for (int x = start.x - 2; x <= start.x + 15; ++x)
            for (int z = start.z - 2; z <= start.z + 2; ++z)
                g_pTerrain->SetTileFlags(x, z, g_pTerrain->GetTileFlags(x, z) & ~tile_flag::kSafeZone);
    }

    // Ten cells to the east of the start.
    void PutShoreAhead()
    {
        // Columns -2 to 10 can be walked on and 11 to 15 can only be leapt over. Setting the whole
        // flag value also removes the safe-zone flag there.
        constexpr int kShore = 10;
        const GridCell start = GridCell::Of(world.Near(0, 0));
        for (int x = -2; x <= kShore + 5; ++x)
            for (int z = -2; z <= 2; ++z)
                g_pTerrain->SetTileFlags(start.x + x, start.z + z,
                                         tile_flag::kArcPassable | (x <= kShore ? tile_flag::kWalkable : 0));
    }

    // Lays down money with the drop id 5, which later shows up as 0500 in the request to pick it
    // up.
    static void DropCoins(const Vector3& place)
    {
        auto coins = std::make_unique<CDropedItem>();
        coins->Setup({.dropId = 5,
                      .itemId = ItemInstance::kMoneyPileId,
                      .posX = place.x,
                      .posZ = place.z,
                      .posY = place.y,
                      .dropKind = DropKind::Money},
                     true, kNoSid);
        g_pDropedItemMgr->Add(std::move(coins));
    }

    // Just over the ground there.
    static Point PixelOf(const Vector3& place)
    {
        // The value call throws if the place has no projection, so a test that clicks on something
        // out of view fails at once instead of clicking somewhere else.
        return ProjectToScreen(place + Vector3{0, 0.1f, 0}).value().point;
    }

    // The requests of one command since the last call.
    std::vector<std::string> Sent(std::string_view command)
    {
        // The whole queue is emptied, including requests of other commands, which are lost to
        // later calls. A bare call serves to forget what was sent so far, and a prefix such as 4
        // takes in 41, 42, 43, 44 and 49.
        std::vector<std::string> requests = world.TakeRequests();
        std::erase_if(requests, [&](const std::string& body) { return !body.starts_with(command); });
        return requests;
    }

    // Members are initialised in the order of declaration, so the player's pointer is read only
    // after the world has been constructed. The two lines must stay in this order.
    TestWorld world;
    CMyPlayer& me = *g_pMyPlayer;
};
}  // namespace

TEST_F(MyPlayerUse, AnIconKnowsItsSlotAndNoPickOutlivesIt)
{
    me.AddInvenItem(ItemAt(11, kPotion, 5));
    me.AddInvenItem(ItemAt(12, kSword));
    // The first two moves change nothing: slot 12 is taken and 402 is no place for the potion. The
    // third finds it still in slot 11 and puts it into 70, from where the swap exchanges it with
    // the sword in 12.
    me.MoveInvenItem(11, 12);
    me.MoveInvenItem(11, 402);
    me.MoveInvenItem(11, 70);
    me.SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, ItemAt(70, kPotion), ItemAt(12, kSword)));
    EXPECT_EQ(OwnIconAt(12)->item, ItemAt(12, kPotion, 5));
    EXPECT_EQ(OwnIconAt(70)->item, ItemAt(70, kSword));

    g_pUIHandler->PickUpItem(OwnIconAt(12));
    // The result is 2 when an occupied slot changes, and 1 when an empty one is filled, as in the
    // next test. The picked icon stays picked and shows the new item.
    EXPECT_EQ(me.UpdateInvenItem(ItemAt(12, kPelt, 7)), 2);
    ASSERT_TRUE(CUIItemWndBase::IsItemPicked());
    EXPECT_EQ(CUIItemWndBase::s_pPickedIcon->item.itemId, kPelt);
    // A count of 0 removes the item and its icon. The pick points to that icon, so it has to end
    // with it.
    me.SetInvenItemCount(ItemAt(12, kPelt, 0));
    EXPECT_FALSE(OwnIconAt(12) || CUIItemWndBase::IsItemPicked());
}

TEST_F(MyPlayerUse, APetInTheBagIsOnePieceHoweverItFares)
{
    // For a pet the count packs two values into one number: 80 << 8 | 100 is 20580. It is no
    // number of pieces, so a count of 0 must not remove the pet.
    ItemInstance fox = ItemAt(12, kFox, 80 << 8 | 100);
    EXPECT_EQ(me.UpdateInvenItem(fox), 1);

    fox.count = 0;                         // starved and without trust
    fox.grade = item_grade::kNotStorable;  // its level
    fox.options[10] = 1;
    me.UpdateInvenItem(fox);
    EXPECT_THAT(me.GetInvenItem(12), Pointee(fox));
    // The grade field holds the pet's level here. Even when it equals the value that marks an
    // ordinary item as not storable, the pet must not be treated as bound to its owner.
    EXPECT_FALSE(StaysWithItsOwner(fox));
}

TEST_F(MyPlayerUse, TheBodyShowsTheLookThatAWornItemTakes)
{
    constexpr int32_t kPlate = 2002;
    ItemInstance jerkin = ItemAt(item_slot::kClothes, kJerkin);
    me.AddInvenItem(jerkin);
    // The item id stays that of the jerkin. The model has to follow the appearance id when it is
    // set, and also when that arrives as an update to something already worn.
    jerkin.appearanceId = kPlate;
    me.UpdateInvenItem(jerkin);
    EXPECT_THAT(me.Model().GetPart(body_part::kClothes)->GetFileName(), HasSubstr("plate"));
}

TEST_F(MyPlayerUse, AHelpingSkillIsForThePlayerWhileItsPetIsSelected)
{
    constexpr int kFoxPet = 6001;
    // The skill is turned into one for friends, and the pet, of the same camp and selected, would
    // be a valid friend too. The request must still name player 7 as target and as the one person
    // reached.
    g_pTableMgr->skills.Find(kIronVigour)->targetType = static_cast<uint8_t>(TargetType::Friend);
    me.m_iCamp = 2000;
    world.AddPet(TestWorld::kMyPetSid, kFoxPet, world.Near(1, 0), me.m_iCamp);
    g_pLifeEntityMgr->SelectTarget(TestWorld::kMyPetSid);
    world.TakeRequests();
    me.UseSkill(kIronVigour);
    world.RunFor(1);
    EXPECT_THAT(Sent("42"), ElementsAre(EndsWith("0700010700")));
}

TEST_F(MyPlayerUse, ANewItemJoinsTheCoolDownOfItsGroup)
{
    // The first tonic is already running, with about 120 seconds to go. The second has no delay of
    // its own and takes over that of its group, then keeps it when moved. Once the running one is
    // deleted, the sweep on the other ends as well.
    me.AddInvenItem(ItemAt(11, kTonic, 2, ItemState::Running));
    me.AddInvenItem(ItemAt(12, kTonic));
    me.MoveInvenItem(12, 20);
    EXPECT_NEAR(OwnIconAt(20)->delay.GetRemaining(), 120, 1) << "wherever it is put";
    me.DeleteInvenItem(11);
    EXPECT_FALSE(OwnIconAt(20)->delay.IsSweeping());
}

TEST_F(MyPlayerUse, TheCarriedObjectWeighsItDownUntilItIsGone)
{
    constexpr int32_t kObject = 880000;
    ItemTableRow& row = g_pTableMgr->items.Add(kObject);
    row.kind = item_kind::kCarried;
    row.equipPos = 11;

    // The object is brought into the bag and moved once before the question, so carrying must not
    // depend on the slot it arrived in. The two rounds then lose it by deletion and by a count of
    // 0.
    const auto bring = [this] {
        me.UpdateInvenItem(ItemAt(11, kObject));
        me.MoveInvenItem(11, 20);
        return me.IsCarrying();
    };
    EXPECT_TRUE(bring());
    me.DeleteInvenItem(20);
    EXPECT_FALSE(me.IsCarrying());
    EXPECT_TRUE(bring());
    me.SetInvenItemCount(ItemAt(20, kObject, 0));
    EXPECT_FALSE(me.IsCarrying());
}

TEST_F(MyPlayerUse, ThePetsEquipmentAddsToItsHealthAndMana)
{
    ItemTableRow& saddle = g_pTableMgr->items.Add(880000);
    saddle.equipPos = item_slot::kPetEquipment.first;
    saddle.stats.opt51 = 50;
    saddle.stats.opt53 = 30;
    // This third bonus must leave both figures alone: the first grows by exactly 50 and the second
    // by exactly 30.
    saddle.stats.opt62 = 7;
    me.AddInvenItem(ItemAt(item_slot::kPet, kFox));
    // Measured with the pet in place but without its equipment, so that the difference below comes
    // from the saddle alone.
    const std::array bare{GetOwnPetStat(0), GetOwnPetStat(1)};
    me.AddInvenItem(ItemAt(saddle.equipPos, saddle.id));
    EXPECT_THAT((std::array{GetOwnPetStat(0), GetOwnPetStat(1)}), ElementsAre(bare[0] + 50, bare[1] + 30));
}

TEST_F(MyPlayerUse, APetsFiguresGoWithItAndOutlastItsUpdates)
{
    constexpr int32_t kOther = 880000;
    constexpr PetFigures kFigures{.maxHealth = 300, .attackMin = 5};
    g_pTableMgr->items.Add(kOther).equipPos = item_slot::kPet;
    const ItemInstance fox = ItemAt(item_slot::kPet, kFox);
    // The other pet goes into slot 12 first, because the swap names the items at both ends.
    // Swapping for a pet of the same kind matters too: equal item ids do not mean the same animal.
    const auto swap = [&](int32_t other) {
        me.AddInvenItem(ItemAt(12, other));
        me.SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Equip, ItemAt(12, other), fox));
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"deleted", [&] { me.DeleteInvenItem(item_slot::kPet); }},
        {"used up", [&] { me.SetInvenItemCount(ItemAt(item_slot::kPet, kFox, 0)); }},
        {"put into the bag", [&] { me.MoveInvenItem(item_slot::kPet, 12); }},
        {"swapped", [&] { swap(kOther); }},
        {"swapped for one of its kind", [&] { swap(kFox); }},
        {"become another", [&] { me.UpdateInvenItem(ItemAt(item_slot::kPet, kOther)); }},
    };
    for (const auto& [name, leave] : ways)
    {
        // Some of the ways leave a pet in slot 5 of this kind or in slot 12 of the bag, so both
        // places are cleared before the next round.
        me.DeleteInvenItem(item_slot::kPet);
        me.DeleteInvenItem(12);
        g_PetFigures = kFigures;  // they may come before the pet itself
        me.AddInvenItem(fox);
        // An update to the same pet, even with a count of 0, must keep the figures. Leaving the
        // slot in any of the listed ways must set them back to their defaults.
        me.UpdateInvenItem(ItemAt(item_slot::kPet, kFox, 0));
        EXPECT_EQ(g_PetFigures, kFigures) << name;
        leave();
        EXPECT_EQ(g_PetFigures, PetFigures{}) << name;
    }
}

TEST_F(MyPlayerUse, WalksIntoRangeAndNamesEverybodyInTheArea)
{
    AddFoe(kFoe, 14, -2);
    AddFoe(kFoe + 1, 14, 0);
    AddFoe(kFoe + 2, 26, 0);
    // The target stands between a foe 2 units to its side and one 12 units behind it. The request
    // therefore ends with the target 224E, the count 02, the target again and 214E.
    g_pLifeEntityMgr->SelectTarget(kFoe + 1);

    me.SetMP(1);
    EXPECT_EQ(me.UseSkill(kWhirl), SkillResult::Refused);
    me.SetMP(100);
    // NotNow means that the skill is kept and the player walks up first. The request goes out
    // during the 4 seconds that follow.
    EXPECT_EQ(me.UseSkill(kWhirl), SkillResult::NotNow);
    world.RunFor(4);
    EXPECT_THAT(Sent("42"), ElementsAre(EndsWith("224E02224E214E")));
}

TEST_F(MyPlayerUse, AShapeShifterHasTheSkillsOfItsForm)
{
    constexpr uint8_t kSnake = 4;
    g_pTableMgr->skills.Find(kIronVigour)->weaponReq = kSnake;
    for (const uint8_t other : {0, 102, 114})
    {
        me.m_byForm = other;
        // The value is printed as an int because a uint8_t would be streamed as a character.
        EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Refused) << int{other};
        EXPECT_EQ(world.MessageBoxText(), "") << "an error";
    }
    me.m_byForm = 113;
    EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Sent);
}

TEST_F(MyPlayerUse, AFormThatBeginsOrEndsInAFightHoldsUpNeitherSkillNorBlow)
{
    AddFoe(kFoe, 2, 0);
    me.m_iClass = 50;
    me.m_wAttackSpeed = 2000;
    const std::string skill = "42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E 01";
    // The form's beginning and its end each interrupt a skill and a blow. Two frames pass first,
    // so the action is already playing when the body changes. Number 05 must be reported all the
    // same.
    for (const std::string& action : {skill, std::string("41 00 0700 05 214E 00 00 01 00")})
    {
        for (const char* form : {"4D 02 AD1F0000 01 0A000000 01", "4D 03 AD1F0000"})
        {
            SCOPED_TRACE(action + ", " + form);
            world.Receive(action);
            world.Frames(2);
            world.Receive(form);
            world.RunFor(2);
            EXPECT_FALSE(me.IsMotionLocked());
            EXPECT_THAT(Sent("FE"), ElementsAre("FE05"));
        }
    }
}

TEST_F(MyPlayerUse, ASpearStrikesWhoeverStandsBesideTheTargetOnceEach)
{
    AddFoe(kFoe, 2, 0);
    AddFoe(kFoe + 1, 2, 0.5f);
    AddFoe(kFoe + 2, -2, 0);
    me.m_attackKind = AttackKind::Spear;
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.AttackTarget();
    ASSERT_TRUE(world.RunUntil([&] { return me.m_skillLocks.request; }));
    // After the target 214E comes the count 02, then each foe struck with one more byte. The foe
    // at -2 stands behind the player and must be missing, and the target may not be listed twice.
    EXPECT_THAT(Sent("44"), ElementsAre(MatchesRegex("44......214E02214E..224E..")));
}

TEST_F(MyPlayerUse, ASkillRefusedAtTheEndOfItsApproachLeavesThePlayerFree)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    ASSERT_EQ(me.UseSkill(kWhirl), SkillResult::NotNow);
    // The cost is checked when the skill is chosen and again when the player arrives. The second
    // refusal must clear the pending action, or the player would accept no further command.
    me.SetMP(0);
    world.RunFor(6);
    EXPECT_THAT(Sent("42"), IsEmpty());
    EXPECT_TRUE(me.IsReadyForCommand());
    EXPECT_FALSE(me.HasPendingAction());
}

TEST_F(MyPlayerUse, AFoeIsReachedThoughTheCellBeforeItIsWalledIn)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    Vector3 before;
    // Besides its result, the call writes the place where the player would stop to attack. That
    // very cell is then made impassable, so the approach has to find another one.
    ASSERT_EQ(me.CheckRange(RangeKind::Attack, *g_pLifeEntityMgr->GetTarget(), &before),
              RangeResult::Approach);
    const GridCell cell = GridCell::Of(before);
    Tile& wall = *g_pPathGrid->GetTileMap().GetTile(cell.x, cell.z);
    const Tile open = wall;
    wall.flags &= ~tile_flag::kWalkable;
    world.Press(platform::Key::Space);
    world.RunFor(6);
    // The reference points into the map itself, so the tile's former value is put back after the
    // walk.
    wall = open;
    EXPECT_THAT(Sent("41"), Not(IsEmpty()));
}

TEST_F(MyPlayerUse, TheLastOrderCountsThoughItLeadsToTheSameCell)
{
    constexpr int kElder = kFoe + 1;
    AddFoe(kFoe, 20, 0);
    const Vector3 home = world.AddNpc(kElder, 1001, world.Near(20, 4), 0).GetPosition();
    // Each order is a function without arguments, so that a case can be a plain list of them. The
    // sid is captured by value because it is gone when select returns.
    const auto select = [](int sid) { return [sid] { g_pLifeEntityMgr->SelectTarget(sid); }; };
    const auto attack = [this] { world.Press(platform::Key::Space); };
    const auto beHit = [] { g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::Hit}); };
    const auto useSkill = [this] { me.UseSkill(kStrike); };
    const auto walkThere = [this] { me.MoveToPoint(me.Mover().GetRecord().end); };
    const auto talk = [&] {
        me.SetInteractTarget(InteractKind::Npc, kElder, home, 0);
        me.Interact();
    };
    // Each case ends in the request of its last effective order. For example, walking to the very
    // cell the attack was heading for must cancel the attack, so nothing is sent. Selecting a foe
    // during a walk to the elder changes nothing.
    const std::pair<std::vector<std::function<void()>>, std::string> cases[] = {
        {{select(kFoe), attack, useSkill}, "42"}, {{select(kFoe), attack, walkThere}, ""},
        {{talk, walkThere, talk}, "5701224E"},    {{talk, select(kFoe)}, "5701224E"},
        {{talk, select(kFoe), attack}, "41"},     {{select(kFoe), beHit, attack}, "41"},
    };
    for (const auto& [orders, outcome] : cases)
    {
        SCOPED_TRACE(outcome);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        world.Frames(3);
        for (const auto& order : orders)
        {
            order();
            world.RunFor(0.2);
        }
        world.RunFor(7);
        std::vector<std::string> requests = world.TakeRequests();
        // Walking itself sends requests, which are dropped here so that the first one left is the
        // outcome.
        std::erase_if(requests, [](const std::string& body) {
            return body.starts_with("22") || body.starts_with("27") || body.starts_with("CF");
        });
        // Every text starts with an empty one, so this line proves nothing for the case without an
        // outcome. The next line covers it.
        EXPECT_THAT(requests.empty() ? "" : requests.front(), StartsWith(outcome));
        EXPECT_EQ(requests.empty(), outcome.empty());
    }
}

TEST_F(MyPlayerUse, GoesAfterWhoMovesOnAndNoLongerAfterItsLeader)
{
    const std::pair<const char*, std::function<void()>> orders[] = {
        {"41", [this] { me.AttackTarget(); }},
        {"42",
         [this] {
             me.m_iFollowSid = kNoSid;  // or it would be refused
             me.UseSkill(kStrike);
         }},
        {"57",
         [this] {
             me.SetInteractTarget(InteractKind::Npc, kFoe, world.Near(16, 0), 0);
             me.Interact();
         }},
    };
    // The leader walks far to the north while the foe stands to the east. A player that still
    // followed would be led away from its target.
    const Vector3 far = world.Near(-4, 40);
    for (const auto& [request, order] : orders)
    {
        SCOPED_TRACE(request);
        AddFoe(kFoe, 16, 0);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        CPlayer& leader = world.AddPlayer(8, world.Near(-4, 4));
        leader.SetMove(
            {.start = leader.GetPosition(), .end = far, .speed = 4, .startTime = GetElapsedTime()});
        g_pLifeEntityMgr->SetActionOf(8, {.type = ActionType::Move, .point = far});
        me.m_iFollowSid = 8;
        world.RunFor(0.5);

        g_pLifeEntityMgr->SelectTarget(kFoe);
        order();
        world.RunFor(1);
        // The foe moves 10 units further while the player is on its way. The order is still
        // carried out, so the approach must aim at the new place and not at the old one.
        g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(26, 0));
        world.RunFor(8);
        EXPECT_THAT(Sent(request), Not(IsEmpty()));
        // Both are removed because the next round adds them again under the same ids.
        g_pLifeEntityMgr->Delete(kFoe);
        g_pLifeEntityMgr->Delete(8);
    }
}

TEST_F(MyPlayerUse, StaysInAFightWhereItStandsWhenItsLeaderGoesOn)
{
    // From the centre of its cell and with the foe 2 units away, the player can strike without a
    // step. Attacking must end the following at once.
    me.Teleport(GridCellCentre(world.Near(0, 0)));
    AddFoe(kFoe, 2, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.m_iFollowSid = 8;
    EXPECT_EQ(me.AttackTarget(), AttackResult::Sent);
    EXPECT_EQ(me.m_iFollowSid, kNoSid);
}

TEST_F(MyPlayerUse, WhatItCannotWalkToLeavesItFree)
{
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    const Vector3 place = world.Near(-3, 10);
    DropCoins(place);
    const Point pixel = PixelOf(place);

    me.ResetToStand();
    me.AddBuff({.row = &rooted});
    // The click comes while the buff holds the player. When the buff is gone, the refused walk
    // must not have left anything behind that keeps the player busy.
    world.Click(pixel);
    me.m_buffs.clear();
    world.RunFor(1);
    EXPECT_TRUE(me.IsReadyForCommand());

    AddFoe(kFoe, 12, 0);
    // The player dies here. A click on the coins and a skill on a foe 12 units away would both
    // need a walk, and neither may send anything.
    world.Receive("12 01");
    world.RunFor(5);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.TakeRequests();
    world.Click(pixel);
    me.UseSkill(kStrike);
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the dead stay where they are";
}

TEST_F(MyPlayerUse, RunsUpToTheShoreAndLeapsFromThere)
{
    PutShoreAhead();
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = 7302, .level = 7};
    me.SetMoveMode(MoveMode::Run);
    me.m_iMyMoveMode = RunLevel::Middle;
    me.m_bArrived = true;  // from the walk before

    const Vector3 goal = GridCellCentre(world.Near(28, 0));
    ASSERT_TRUE(g_pMyPlayer->MoveToPoint(goal));
    // One second is too short to reach the shore 10 cells away, so there must be no leap yet. It
    // has to come within the next 6, because the goal cannot be reached on foot.
    world.RunFor(1);
    EXPECT_THAT(Sent("26"), IsEmpty());
    world.RunFor(6);
    EXPECT_THAT(Sent("26"), Not(IsEmpty()));
    EXPECT_LT((me.GetPosition() - goal).Flat().Magnitude(), 1);
}

TEST_F(MyPlayerUse, WhatInterruptsARunUpCallsOffTheLeap)
{
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    // Each event takes away something that the leap needs or breaks off the run: the motion, the
    // stance, the freedom to move, the pace or the mana. None of them may leave a leap that starts
    // later.
    const std::pair<const char*, std::function<void()>> events[] = {
        {"a blow", [] { g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::Hit}); }},
        {"the weapon", [this] { me.ToggleStance(); }},
        {"a root", [&] { me.AddBuff({.row = &rooted}); }},
        {"walking", [this] { me.ToggleRun(false); }},
        {"no mana", [this] { me.SetMP(0); }},
    };
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = 7302, .level = 7};
    PutShoreAhead();
    for (const auto& [what, happen] : events)
    {
        SCOPED_TRACE(what);
        me.m_buffs.clear();
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        me.SetMP(100);
        me.SetMoveMode(MoveMode::Run);
        me.m_iMyMoveMode = RunLevel::Middle;
        world.Frames(3);
        // The goal lies beyond the shore, so this begins a run-up. One second later the event
        // meets the player while it is still running.
        ASSERT_TRUE(me.MoveToPoint(GridCellCentre(world.Near(28, 0))));
        world.RunFor(1);
        happen();
        world.RunFor(6);
        EXPECT_THAT(Sent("26"), IsEmpty());
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        EXPECT_FALSE(me.HasPendingAction());
    }
    // The buff points to a row that lives in this function, so it must not outlast it.
    me.m_buffs.clear();
}

TEST_F(MyPlayerUse, ALeapGoesOnWhateverIsPressedMeanwhile)
{
    // Goes through the main input's own click handling with the pixel where the foe is seen at
    // that moment, as the view moves with the leaping player.
    const auto clickFoe = [] {
        const Point foe = ProjectToScreen(FindEntity(kFoe)->GetMidPos()).value().point;
        CGameProc::s_pProcMain->Input().ClickGround(foe);
    };
    const std::pair<const char*, std::function<void()>> events[] = {
        {"the run key", [this] { me.ToggleRun(false); }},
        {"the call for a pet",
         [this] {
             ItemInstance fox = ItemAt(item_slot::kPet, kFox);
             fox.options[0] = 90;
             me.AddInvenItem(fox);
             g_pUIHandler->GetUIPetStateButton()->ToggleRide();
         }},
        {"a skill", [this] { me.UseSkill(kIronVigour); }},
        {"a scroll", [this] { UseItem(*me.GetInvenItem(20)); }},
        {"a foe",
         [&] {
             // The first click selects the foe and a second one would normally attack it. During
             // the leap the selection may change but no attack may start.
             clickFoe();
             clickFoe();
             EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kFoe);
         }},
    };
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = 7302, .level = 7};
    PutShoreAhead();
    world.AddNpc(kFoe, 2001, world.Near(26, 6), -1);  // in view
    me.AddInvenItem(ItemAt(20, kReturnScroll));
    const Vector3 goal = GridCellCentre(world.Near(28, 0));
    for (const auto& [what, happen] : events)
    {
        SCOPED_TRACE(what);
        me.EndTravel();
        me.SetCombatStance(false, true);
        // The start is near the shore, so that 0.3 seconds later the player is already in the air,
        // which the assertion on its state confirms.
        me.Teleport(world.Near(18, 0));
        me.ResetToStand();
        me.SetMoveMode(MoveMode::Run);
        me.m_iMyMoveMode = RunLevel::Middle;
        world.Frames(3);
        me.SetOff(goal);
        world.RunFor(0.3);
        ASSERT_EQ(me.GetActionState(), ActionState::LightStep);
        world.TakeRequests();
        happen();
        world.RunFor(4);
        // Requests that belong to moving or to using an item may appear. One for a skill, an
        // attack or a mount would mean that the leap had been disturbed. An empty list passes as
        // well.
        EXPECT_THAT(world.TakeRequests(),
                    Each(AnyOf(StartsWith("26"), StartsWith("27"), StartsWith("CF"), StartsWith("59"))));
        EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
    }
}

TEST_F(MyPlayerUse, ADashEndsWhereTheServerPutsThePlayer)
{
    g_pTableMgr->skills.Find(kStrike)->phases[1].moveSpeed = 10;
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Skill, kFoe, kStrike});
    world.RunFor(0.3);
    ASSERT_GT(me.GetPosition().FlatDistance(world.Near(0, 0)), 1);

    const Vector3 home = world.Near(-20, 8);
    // The message carries x and z alone. The foe that the dash was aimed at still exists, yet
    // after 2 seconds the player must stand where the server put it and not have dashed on.
    world.Receive("24" + ToHex(ByteWriter().F32(home.x).F32(home.z).Data()));
    world.RunFor(2);
    EXPECT_LT(me.GetPosition().FlatDistance(home), 0.1f);
}

TEST_F(MyPlayerUse, ALongRunTurnsWhereNobodyCouldLeap)
{
    const GridCell start = GridCell::Of(me.GetPosition());
    // Builds a wall in column 6 across rows -6 to 6. It could be leapt over in rows -4 to 4 only,
    // while the way round it leads through rows 7 and beyond, where there is walking but no
    // leaping.
    for (int x = 0; x <= 20; ++x)
        for (int z = -12; z <= 12; ++z)
            g_pTerrain->SetTileFlags(start.x + x, start.z + z,
                                     (x == 6 && std::abs(z) <= 6 ? 0 : tile_flag::kWalkable) |
                                         (std::abs(z) <= 4 ? tile_flag::kArcPassable : 0));
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = 7302, .level = 3};
    me.SetMoveMode(MoveMode::Run);
    me.m_iMyMoveMode = RunLevel::Low;
    const Vector3 goal = GridCellCentre(world.Near(30, 0));
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    world.RunFor(10);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
}

TEST_F(MyPlayerUse, AnyOtherOrderEndsALongWalk)
{
    constexpr int kElder = 20005;
    // Time goes on within a frame.
    g_PlayerHooks.isHeld = [this] {
        world.GetClock().Advance(0.0003);
        return false;
    };
    const Vector3 goal = world.Near(30, 4);
    world.AddNpc(kElder, 1001, goal, kNoCamp);
    const std::pair<const char*, std::function<void()>> orders[] = {
        {"a walk", [&] { me.SetOff(goal); }},
        {"a talk",
         [&] {
             me.SetInteractTarget(InteractKind::Npc, kElder, goal, 0);
             me.Interact();
         }},
    };
    for (const auto& [what, order] : orders)
    {
        SCOPED_TRACE(what);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        world.Frames(3);
        // The long walk leads to the north-west and the new order to the east, so reaching the
        // second goal shows that the first one was given up.
        ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 60)));
        world.RunFor(2);
        ASSERT_TRUE(me.m_autoMove.IsAutoMoving() && me.IsBusy());
        order();
        world.RunFor(12);
        EXPECT_FALSE(me.m_autoMove.IsAutoMoving());
        EXPECT_LT(me.GetPosition().FlatDistance(goal), kTalkingDistance);
    }
    // Both rounds together send one request to talk. The plain walk ends at the elder's place too
    // but must not start a conversation.
    EXPECT_THAT(Sent("57"), SizeIs(1));
}

TEST_F(MyPlayerUse, ALongWalkCanBeginInTheMiddleOfAnother)
{
    const Vector3 goal = world.Near(-18, 60);
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    world.RunFor(2);
    // Time moves on without a frame, so the movement record is ahead of the body that is drawn.
    // The new walk has to cope with a start between the two.
    world.GetClock().Advance(0.6);  // the body has yet to follow into the next tile
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    world.RunFor(25);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
}

TEST_F(MyPlayerUse, AnotherPaceDoesNotEndALongWalk)
{
    const Vector3 goal = world.Near(-18, 60);
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = 7302, .level = 3};
    me.SetMP(100);
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    // The player sets out walking. The first toggle makes it run and the second walk again, and
    // the long walk goes on through both changes.
    for (const MoveMode pace : {MoveMode::Run, MoveMode::Walk})
    {
        world.RunFor(2);
        me.ToggleRun(false);
        EXPECT_EQ(me.m_moveMode, pace);
    }
    world.RunFor(20);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
}

TEST_F(MyPlayerUse, ALongWalkEntersOnlyThePortalThatItIsTo)
{
    constexpr uint16_t kPortal = 1001;
    const GridCell start = GridCell::Of(me.GetPosition());
    // Marks three columns across the way as one portal, so that the straight path to the first
    // goal leads through them.
    for (int x = 4; x <= 6; ++x)
        for (int z = -2; z <= 2; ++z)
            g_pPathGrid->GetTileMap().GetTile(start.x + x, start.z + z)->area = kPortal;

    const Vector3 beyond = GridCellCentre(world.Near(20, 0));
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(beyond));
    world.RunFor(12);
    EXPECT_LT(me.GetPosition().FlatDistance(beyond), 1);
    EXPECT_THAT(Sent("28"), IsEmpty());

    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(GridCellCentre(world.Near(10, 0))));
    world.RunFor(6);
    // The portal's number 1001 is 0x03E9, hence E903 in the request. The first walk crossed the
    // same tiles and sent nothing, since its goal lay beyond them.
    EXPECT_THAT(Sent("28"), ElementsAre("28E9030000"));
}

TEST_F(MyPlayerUse, ASkillOnItselfOnlyDelaysALongWalk)
{
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 60)));
    world.RunFor(1);
    // The server starts a skill of the player on itself. The long walk has to wait for it and then
    // continue, which the 25 seconds leave time for.
    world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
    ASSERT_TRUE(me.IsUsingSkill());
    world.RunFor(25);
    EXPECT_LT(me.GetPosition().FlatDistance(world.Near(-18, 60)), 2);
}

TEST_F(MyPlayerUse, ASkillAimedAtTheGroundAsksOnceForItsCast)
{
    AddFoe(kFoe, 6, 0);
    EXPECT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting);
    const Vector3 point = world.Near(6, 1);
    me.ExecuteSkill(kFallingStar, &point, kNoSid, true);
    world.RunFor(1);
    EXPECT_EQ(me.ExecuteSkill(kFallingStar, &point, kNoSid, true), SkillResult::NotNow);
    // The request holds the skill's id, a point of 24 digits and the foe nearest to the spot as
    // target. The second call came before any answer, so it is put off and adds no second request.
    EXPECT_THAT(Sent("49"), ElementsAre(MatchesRegex("4910C11B0000.{24}214E")));
}

TEST_F(MyPlayerUse, ASkillAimedAtTheGroundFallsOnWhoeverMayBeFoughtThere)
{
    AddFoe(kFoe, 14, 0);
    CPlayer& rival = world.AddPlayer(8, world.Near(6, 0));
    rival.m_iCamp = 3500;
    me.m_iCamp = 3501;
    // Casts on the same spot under another kind of zone and returns the last 4 digits of the
    // request, which are the target's id. An empty text means that no cast was asked for.
    const auto targetIn = [&](ZoneType zone) {
        g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = zone;
        world.RunFor(4);  // nobody answers the cast before
        const Vector3 point = world.Near(6, 1);
        me.ExecuteSkill(kFallingStar, &point, kNoSid, true);
        world.RunFor(1);
        const std::vector<std::string> casts = Sent("49");
        return casts.empty() ? "" : casts[0].substr(casts[0].size() - 4);
    };
    EXPECT_EQ(targetIn(ZoneType::Ordinary), "0800");
    EXPECT_EQ(targetIn(ZoneType::Cooperative), "");
    // Protection spares the rival in an ordinary zone but not in a contested or a battle zone. The
    // expectations before and after this line differ in nothing but that buff and the zone.
    rival.AddBuff(TestWorld::Buff(BuffKind::Protection));
    EXPECT_EQ(targetIn(ZoneType::Ordinary), "");
    EXPECT_EQ(targetIn(ZoneType::Contested), "0800");
    EXPECT_EQ(targetIn(ZoneType::Battle), "0800");
    // With a monster and the protected rival equally near the spot, the monster is the one to be
    // named.
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(6, 0));
    EXPECT_EQ(targetIn(ZoneType::Contested), "214E") << "or the skill would hit nobody but the player";
}

TEST_F(MyPlayerUse, TheProtectedFightMonstersAndHelpTheirFriends)
{
    AddFoe(kFoe, 2, 1);
    AddFoe(kFoe + 1, 2, 2);
    me.m_iCamp = 2000;
    world.AddPlayer(8, world.Near(1, 1)).m_iCamp = me.m_iCamp;
    me.AddBuff(TestWorld::Buff(BuffKind::Protection));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.UseSkill(kWhirl);
    world.RunFor(4);
    // The friend stands as near as the foes but is not named: count 02, then 214E and 224E. After
    // the change to a friendly skill the same area yields 7 and 8 instead.
    EXPECT_THAT(Sent("42"), ElementsAre(EndsWith("02214E224E")));

    SkillTableRow& whirl = *g_pTableMgr->skills.Find(kWhirl);
    whirl.targetType = static_cast<uint8_t>(TargetType::Friend);
    whirl.areaKind = 1;
    me.UseSkill(kWhirl);
    world.RunFor(1);
    EXPECT_THAT(Sent("42"), ElementsAre(EndsWith("0207000800")));
}

TEST_F(MyPlayerUse, AnAppraisalIsSentAtTheEndOfItsBarUnlessCancelled)
{
    me.m_casting.offeredSlot = 12;
    me.m_casting.OnAppraiseConfirmed();
    // The first call cancels and reports it to the server. The second finds nothing to cancel,
    // returns false and must not send the message again.
    EXPECT_TRUE(me.m_casting.CancelCasting(false));
    EXPECT_FALSE(me.m_casting.CancelCasting(false));
    EXPECT_THAT(Sent("49"), ElementsAre("4911"));

    me.m_casting.OnAppraiseConfirmed();
    // The bar is still there after 3.4 seconds and finished after 3.7. The request at its end
    // carries the slot: 12 is 0C00.
    world.RunFor(3.4f);
    EXPECT_TRUE(me.m_casting.IsAppraising());
    world.RunFor(0.3f);
    EXPECT_FALSE(me.m_casting.IsCastingBarShown());
    EXPECT_THAT(Sent("59"), ElementsAre("59410C00"));
}

TEST_F(MyPlayerUse, WalksUpToAnNpcAndTalksOnce)
{
    const CHumanEntity& elder = world.AddNpc(kFoe, 1001, world.Near(16, 0), 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.SetInteractTarget(InteractKind::Npc, kFoe, elder.GetPosition(), 0);
    me.Interact();
    world.RunFor(4);
    // The 4 seconds last beyond the arrival, so a talk that was repeated on later frames would
    // show up as a second request.
    EXPECT_THAT(Sent("57"), ElementsAre(StartsWith("5701")));
    EXPECT_FALSE(me.IsBusy());
}

TEST_F(MyPlayerUse, OnlyTheOwnerHarvestsButAVisitorMayUseTheFunction)
{
    auto made = std::make_unique<CHouseEntity>();
    // Moving the unique_ptr hands over the object without moving it in memory, so the reference
    // stays valid while the manager keeps the house.
    CHouseEntity& shed = *made;
    ASSERT_TRUE(shed.Create({.sid = kFoe, .houseId = 44, .tid = 90, .position = world.Near(1, 0)}));
    g_pLifeEntityMgr->Add(std::move(made));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.SetInteractTarget(InteractKind::House, kFoe, shed.GetPosition(), 0);

    me.Interact();
    // A stranger at a closed house gets nothing. Opening it to visitors allows request AC0C, and
    // owning it, when both house ids are 44, adds AC07 before that.
    EXPECT_THAT(Sent("AC"), IsEmpty());
    shed.m_bOpenToVisitors = true;
    me.Interact();
    EXPECT_THAT(Sent("AC"), ElementsAre("AC0C214E00000500000002000000"));
    g_OwnHouse.id = 44;
    me.Interact();
    EXPECT_THAT(Sent("AC"),
                ElementsAre(MatchesRegex("AC07214E00000700000001000000.{8}"), StartsWith("AC0C")));

    // Having walked up to it, the player is free again.
    shed.SetPosition(world.Near(12, 0));
    me.SetInteractTarget(InteractKind::House, kFoe, shed.GetPosition(), 0);
    me.Interact();
    world.RunFor(5);
    EXPECT_THAT(Sent("AC"), SizeIs(2));
    EXPECT_FALSE(me.HasPendingAction());
}

TEST_F(MyPlayerUse, ASeatIsTakenWhereverItStandsOnItsTile)
{
    constexpr int kSeat = 90;
    constexpr int kSitting = 3;
    // The motion 3 given to the seat comes back in this answer as 03000000, which is what makes
    // the player sit down.
    constexpr const char* kSitsDown = "AC 07 0A00 214E0000 07000000 03000000 00000000";
    const_cast<HouseTableRow*>(g_pTableMgr->houses.Find(kSeat))->motion = kSitting;
    g_OwnHouse.id = 44;
    // The first seat stands off the centre of its tile by half a unit, the second exactly on it.
    // The player must reach either one and be free again before the answer comes.
    for (const Vector3& place :
         {GridCellCentre(world.Near(8, 0)) + Vector3{0.5f, 0, -0.4f}, GridCellCentre(world.Near(2, 0))})
    {
        auto seat = std::make_unique<CHouseEntity>();
        ASSERT_TRUE(seat->Create({.sid = kFoe, .houseId = 44, .tid = kSeat, .position = place}));
        g_pLifeEntityMgr->Add(std::move(seat));

        WalkUpTo(InteractKind::House, kFoe, place);
        world.RunFor(4);
        EXPECT_THAT(Sent("AC07"), SizeIs(1));
        EXPECT_FALSE(me.IsBusy());
        world.Receive(kSitsDown);
        world.Frames(2);
        EXPECT_EQ(me.GetActionState(), ActionState::Sitting);
    }

    // An answer that comes after the player has walked on is no trap for its way back.
    me.SetOff(world.Near(8, 0));
    world.RunFor(0.5);
    // The player has already left when this answer arrives. Its later walk back past the seat must
    // remain a walk and not end in sitting down.
    world.Receive(kSitsDown);
    world.RunFor(2);
    me.SetOff(world.Near(-6, 0));
    world.RunFor(2);
    EXPECT_EQ(me.GetActionState(), ActionState::Moving);
}

TEST_F(MyPlayerUse, APromotionGivesTheScreenBackHoweverItEnds)
{
    // The screen counts as given back when the show is over, the camera follows the player again
    // and the music of the scene has stopped.
    const auto isBack = [this] {
        return !me.m_classChange.presenting && CGameProc::s_pEng->IsFollowing() &&
               !g_ConversationMusic.playing;
    };
    CPlayer& other = world.AddPlayer(20, world.Near(2, 2));
    other.AddBuff(TestWorld::Buff(BuffKind::Halo));
    // The second number tells how many phases have to be ended by time. With 0 the scene must end
    // without help, although the player is hit in the middle of it.
    for (const auto& [classCode, timedPhases] : {std::pair{54, 0}, {63, 5}, {73, 1}})
    {
        me.SetActionState(ActionState::Skill);
        me.m_classChange.StartClassChange(classCode);
        world.Frames(2);
        me.SetAction({ActionType::Hit});
        for (int phase = 0; phase < timedPhases; ++phase)
        {
            // A phase that begins sets its start above zero. Writing -30 below makes its time run
            // out and also lets this wait recognise the next phase.
            ASSERT_TRUE(world.RunUntil([this] { return me.m_classChange.phaseStart > TimePoint{}; }));
            EXPECT_FALSE(isBack() || other.GetStateFX(StateSlot::Halo));
            me.m_classChange.phaseStart = TimePoint{-30};  // its time is up
        }
        EXPECT_TRUE(world.RunUntil(isBack));
        EXPECT_EQ(me.m_pClassRow->id, classCode);
        world.Frames();
        // During the show the other player's halo must be gone, and one frame after the end it has
        // to be back.
        EXPECT_TRUE(other.GetStateFX(StateSlot::Halo));
    }

    ASSERT_TRUE(me.MoveToPoint(world.Near(-3, 20)));
    world.Frames(3);
    world.TakeRequests();
    me.m_classChange.StartClassChange(65);
    // The promotion interrupts a walk, and the stop must be reported right away, once.
    EXPECT_THAT(Sent("22"), SizeIs(1)) << "or others would see it walk on";
    EXPECT_FALSE(me.m_classChange.EndClassChange());
    world.Frames(2);
    EXPECT_TRUE(isBack() && me.IsReadyForCommand());
}

TEST_F(MyPlayerUse, ConfusionAllowsNoTargetUntilItsLastBuffIsGone)
{
    AddFoe(kFoe, 4, 0);
    const auto keepsTarget = [this] {
        g_pLifeEntityMgr->SelectTarget(kFoe);
        world.Frames(2);
        return g_pLifeEntityMgr->GetTargetSID() == kFoe;
    };
    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    // A second copy of the same buff is added by hand. The first removal takes away one of the
    // two, so the confusion must still hold until the second.
    me.m_buffs.push_back(me.m_buffs.back());
    me.RemoveBuff(me.m_buffs.front().row->id);
    EXPECT_FALSE(keepsTarget());
    me.RemoveBuff(me.m_buffs.front().row->id);
    EXPECT_TRUE(keepsTarget());

    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    me.SetBuffs({});
    EXPECT_TRUE(keepsTarget()) << "a new record of the character no longer names it";
}

TEST_F(MyPlayerUse, AConfusedFighterStrikesWhoeverIsNearButStaysWhereItIs)
{
    AddFoe(kFoe, 8, 0);
    me.ResetToStand();
    me.AddBuff(TestWorld::Buff(BuffKind::Confused));
    me.m_attack.repeats = true;
    world.RunFor(1);
    // The foe is too far to be struck from here. A confused player must not walk up to it, so
    // there is no report of a movement until the foe comes within reach.
    EXPECT_THAT(Sent("22"), IsEmpty());
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(2, 0));
    world.RunFor(1);
    EXPECT_THAT(Sent("41"), Not(IsEmpty()));
}

TEST_F(MyPlayerUse, WhatKeepsItFromFightingOnIsToldOnce)
{
    CPlayer& rival = world.AddPlayer(8, world.Near(1, 2));
    rival.m_iCamp = -1;
    rival.SetHP(100);
    me.Teleport(GridCellCentre(me.GetPosition()));
    me.ResetToStand();
    Messages messages;
    // With repeated attacks on, the player tries again for a whole second. The reason why it
    // cannot fight must be told on the first attempt and not on each one after it.
    for (const BuffKind kind : {BuffKind::Rooted, BuffKind::Stunned, BuffKind::Protection})
    {
        SCOPED_TRACE(static_cast<int>(kind));
        g_pLifeEntityMgr->SelectTarget(8);
        me.AddBuff(TestWorld::Buff(kind));
        me.m_attack.repeats = true;
        world.RunFor(1);
        EXPECT_THAT(messages.Take(), SizeIs(1));
        me.RemoveBuff(me.m_buffs.front().row->id);
        // These frames let the player notice that the hindrance is gone, so that the next kind of
        // buff is announced anew.
        world.Frames(2);
    }
}

TEST_F(MyPlayerUse, DeathPutsThePetAway)
{
    g_OwnPet.isOut = true;
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Die});
    world.RunFor(4);
    EXPECT_THAT(Sent("51"), ElementsAre("5102"));
}

// Whatever the player was at, it can walk, fight, use skills and trade after each of these.
TEST_F(MyPlayerUse, ADeathAMoveAndANewZoneLeaveACleanStand)
{
    // Every entry leaves a different piece of state behind: a path, a pending skill, a ground
    // cursor, a loop, a leader, a marked skill, a fight or a running show. Each of the endings has
    // to clear all of them.
    const std::pair<const char*, std::function<void()>> beginnings[] = {
        {"a walk", [this] { ASSERT_TRUE(me.MoveToPoint(world.Near(-3, 20))); }},
        {"a run-up to a skill", [this] { ASSERT_EQ(me.UseSkill(kWhirl), SkillResult::NotNow); }},
        {"aiming at the ground", [this] { ASSERT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting); }},
        {"meditation",
         [this] {
             me.SetCombatStance(false, true);
             g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
             ASSERT_TRUE(me.m_bActionLoop);
         }},
        {"following", [this] { me.m_iFollowSid = 8; }},
        {"a skill that has hit", [this] { me.MarkId(kWhirl); }},
        {"fighting", [this] { me.m_attack.repeats = true; }},
        {"a promotion", [this] { me.m_classChange.StartClassChange(63); }},
    };
    const std::string home = HexOf(me.GetPosition());
    const auto arriveAt = [&](const std::string& place) { world.Receive("24" + place.substr(0, 16)); };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"revived while it still falls",
         [this] {
             world.Receive("12 01");
             world.Receive("1A 0A00");
         }},
        {"revived elsewhere",
         [&] {
             world.Receive("12 01");
             // Here the fall has time to finish, and being moved is what brings the dead player
             // back to life.
             world.RunFor(4);
             ASSERT_TRUE(me.IsDyingOrDead());
             arriveAt(home);
         }},
        {"moved", [&] { arriveAt(home); }},
        {"in another zone",
         [&] {
             const std::string place = HexOf({100, 0, 120});
             world.Receive("73 03" + place);
             arriveAt(place);
         }},
    };

    // Each round starts from home with full health, a drawn weapon and a selected foe, so a
    // failure in one pair does not depend on the pair before it.
    for (const auto& [beginning, begin] : beginnings)
    {
        for (const auto& [ending, end] : ends)
        {
            SCOPED_TRACE(fmt::format("{}, {}", beginning, ending));
            world.Receive("73 02" + home);
            arriveAt(home);
            AddFoe(kFoe, 20, 0);
            g_pLifeEntityMgr->SelectTarget(kFoe);
            me.SetHP(100);
            me.SetCombatStance(true, true);
            world.Frames(2);
            begin();
            world.Frames(3);
            end();
            world.RunFor(1);

            EXPECT_TRUE(me.IsLifeNormal() && me.IsReadyForCommand());
            EXPECT_FALSE(me.HasPendingAction() || me.IsAiming() || me.m_bActionLoop ||
                         me.m_classChange.presenting);
            EXPECT_EQ(std::tuple(me.GetMarkedCount(), me.m_iFollowSid), std::tuple(0, kNoSid));
            const Vector3 start = me.GetPosition();
            EXPECT_LT(start.FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
            me.SetOff(start + Vector3{0, 0, 6});
            world.RunFor(1);
            // A state that only looks idle would fail here: the player must cover more than 1 unit
            // within a second of a fresh order.
            EXPECT_GT(me.GetPosition().Distance(start), 1);
        }
    }
}

TEST_F(MyPlayerUse, NoWalkGoesOnWithoutTheBody)
{
    constexpr int kElder = 20005;
    me.AddInvenItem({.itemId = 6002, .slot = item_slot::kPet, .options = {100}});
    const std::pair<const char*, std::function<void()>> events[] = {
        {"another shape", [this] { world.Receive("37 D1070000"); }},
        {"its own again", [this] { world.Receive("38"); }},
        {"a place where nobody can be put", [this] { world.Receive("24 000048C2 00002041"); }},
        {"a skill on itself",
         [this] {
             world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
         }},
        {"a mount", [this] { world.Receive("51 01 0A00 00"); }},
    };
    for (const auto& [what, happen] : events)
    {
        SCOPED_TRACE(what);
        // The elder is put 20 units ahead of wherever the last round left the player, so every
        // round begins with a walk that is long enough to be interrupted.
        const Vector3 place = me.GetPosition() + Vector3{0, 0, 20};
        world.AddNpc(kElder, 1001, place, kNoCamp);
        me.SetInteractTarget(InteractKind::Npc, kElder, place, 0);
        me.Interact();
        world.RunFor(0.5);
        ASSERT_TRUE(me.IsBusy());
        happen();
        world.RunFor(3);
        // Body and movement record must be in the same place once the event is over. A record that
        // ran on alone would make the player jump.
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        world.RunFor(4);  // after a skill it goes on
        EXPECT_TRUE(me.IsReadyForCommand());
        EXPECT_FALSE(me.HasPendingAction());
    }
}

TEST_F(MyPlayerUse, WhoIsClickedDuringASkillIsVisitedAfterIt)
{
    AddFoe(kFoe, 2, 2);
    world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
    me.m_attack.repeats = false;
    ASSERT_TRUE(me.IsOwnAndEngaged());
    world.AddNpc(20005, 1001, world.Near(14, 0), kNoCamp);
    me.SetInteractTarget(InteractKind::Npc, 20005, world.Near(14, 0), 0);
    // Forgets the reports so far, so that the next check sees only what the visit itself causes.
    Sent("22");
    // The order comes during the skill and is kept until its end. Starting to walk at once would
    // be reported to the server while the body is still busy.
    me.Interact();
    world.Frames(2);
    EXPECT_THAT(Sent("22"), IsEmpty()) << "the server would see it walk";
    world.RunFor(5);
    EXPECT_THAT(Sent("57"), ElementsAre(StartsWith("5701")));
}

TEST_F(MyPlayerUse, ASkillOnItselfOnlyDelaysAVisit)
{
    const Vector3 home = world.Near(14, 0);
    world.AddNpc(20005, 1001, home, kNoCamp);
    WalkUpTo(InteractKind::Npc, 20005, home);
    world.RunFor(0.5);
    // The visit is under way and the skill needs no target to walk to, so it is sent immediately.
    // After its motion the player must resume the walk and still talk once.
    EXPECT_EQ(me.UseSkill(kIronVigour), SkillResult::Sent);
    world.Frames(2);
    world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
    world.RunFor(5);
    EXPECT_THAT(Sent("57"), ElementsAre(StartsWith("5701")));
}

TEST_F(MyPlayerUse, ABlowFallsOnItsOwnTargetThoughAnotherHasBeenChosen)
{
    AddFoe(kFoe, 2, 2);
    AddFoe(kFoe + 1, 16, 0);
    // The player has chosen another foe since the blow was asked for. The message names 214E, and
    // the blow that is played must be aimed at that one.
    me.m_attack.targetSid = kFoe + 1;
    world.Receive("41 00 0700 01 214E 00 00 01 00");
    ASSERT_EQ(me.GetMotion(), Motion::MeleeAttack);
    EXPECT_EQ(me.m_actionInProgress.targetSid, kFoe);
}

TEST_F(MyPlayerUse, ABlowLandsThoughTheServerGrantsMoreOfThemMeanwhile)
{
    AddFoe(kFoe, 2, 2);
    world.TakeRequests();
    // Four grants arrive within 0.8 seconds, each during the motion of the first. If a new grant
    // restarted the blow, it would never land. The first one, 01, must be the one that is
    // reported.
    for (const char* sequence : {"01", "02", "03", "04"})
    {
        world.Receive(fmt::format("41 00 0700 {} 214E 00 00 01 00", sequence));
        world.RunFor(0.2);
    }
    EXPECT_THAT(Sent("FE"), ElementsAre("FE01"));
}

TEST_F(MyPlayerUse, TheNextPotionWaitsForTheAnswerToTheLastButNotForLong)
{
    me.AddInvenItem(ItemAt(20, kPotion, 9));
    // A second potion is refused after 1.2 seconds and accepted after 1.7, though no answer ever
    // comes. The two rounds therefore send two requests.
    const auto drink = [this] { return SendItemUse(*me.GetInvenItem(20)); };
    for (int potion = 0; potion < 2; ++potion)
    {
        EXPECT_TRUE(drink());
        world.RunFor(1.2);
        EXPECT_FALSE(drink());
        world.RunFor(0.5);
    }
    EXPECT_THAT(Sent("59"), SizeIs(2));
}

TEST_F(MyPlayerUse, AWalkThatEndsEarlyIsReported)
{
    AddFoe(kFoe, 2, 2);
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"a scroll",
         [this] {
             UseItem(*me.GetInvenItem(20));
             me.EndTravel();
         }},
        {"a skill on itself",
         [this] {
             world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
         }},
        {"a blow that was asked for before",
         [this] {
             me.m_attack.targetSid = kFoe;
             world.Receive("41 00 0700 01 214E 00 00 01 00");
         }},
        {"the weapon", [this] { me.ToggleStance(); }},
    };
    me.AddInvenItem(ItemAt(20, kReturnScroll));
    for (const auto& [what, end] : ends)
    {
        SCOPED_TRACE(what);
        me.Teleport(world.Near(0, 0));
        ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
        world.RunFor(1);
        Sent("22");
        end();
        // The walk ends locally, and the server has to be told where. Otherwise others would see
        // the player walk on to the old goal.
        world.Frames(2);
        const std::vector<std::string> reports = Sent("22");
        ASSERT_THAT(reports, SizeIs(1));
        // In the report, 4 digits are followed by the start and the end of the movement, 24 digits
        // each. Equal points mean a stop.
        EXPECT_EQ(reports[0].substr(4, 24), reports[0].substr(28, 24))
            << "from where it stands to the same place";
        world.RunFor(1);
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        // The granted blow may have set off a fight. It is ended here so that it does not reach
        // into the next round.
        me.m_attack.repeats = false;
        world.RunFor(2);
    }
}

TEST_F(MyPlayerUse, ALateBlowOnlyDelaysWhatIsOrderedSinceItWasAskedFor)
{
    constexpr int kElder = 20005;
    const Vector3 goal = world.Near(12, 0);
    AddFoe(kFoe, 2, 2);
    world.AddNpc(kElder, 1001, goal, kNoCamp);
    DropCoins(goal);
    const std::tuple<const char*, std::function<void()>, std::string> orders[] = {
        {"a walk", [&] { me.SetOff(goal); }, ""},
        {"loot", [&] { WalkUpTo(InteractKind::GroundObject, 5, goal); }, "5901"},
        {"a talk", [&] { WalkUpTo(InteractKind::Npc, kElder, goal); }, "5701"},
        {"a skill", [this] { me.UseSkill(kStrike); }, "42"},
    };
    for (const auto& [what, order, request] : orders)
    {
        SCOPED_TRACE(what);
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        g_pLifeEntityMgr->SelectTarget(kFoe);
        ASSERT_EQ(me.AttackTarget(), AttackResult::Sent);
        order();
        world.Frames(2);
        // The player has asked for a blow and then been given another order before the answer.
        // Whatever was sent up to here is dropped, so the later check finds the request only if
        // the order is resumed after the blow.
        world.TakeRequests();
        world.Receive("41 00 0700 01 214E 00 00 01 00");
        world.Frames(2);
        ASSERT_EQ(me.GetMotion(), Motion::MeleeAttack);
        world.RunFor(5);
        if (request.empty())
            EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
        else
            EXPECT_THAT(world.TakeRequests(), Contains(StartsWith(request)));
    }
}

TEST_F(MyPlayerUse, AClickDuringABlowLeadsToWhereItWas)
{
    AddFoe(kFoe, 2, 2);
    const Vector3 goal = GridCellCentre(world.Near(3, 8));
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MeleeAttack, kFoe});
    world.Frames(2);
    world.Click(ProjectToScreen(goal).value().point);
    // The view turns after the click, so the same pixel now shows other ground. The walk must lead
    // to the point that was under the cursor at the click.
    g_pGameEng->Turn(0.6f);
    world.RunFor(4);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
}

TEST_F(MyPlayerUse, LootAndPetsCanBeClickedDuringABlow)
{
    constexpr int kFoxPet = 6001;
    AddFoe(kFoe, 2, 2);
    const CPet& pet = world.AddPet(TestWorld::kMyPetSid, kFoxPet, world.Near(4, 8));
    const Vector3 coins = world.Near(-4, 8);
    DropCoins(coins);
    const Vector3 place = me.GetPosition();
    const auto clickDuringBlow = [&](Point pixel) {
        g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {ActionType::MeleeAttack, kFoe});
        world.Frames(2);
        world.Click(pixel);
        // The click must not break off the blow. It is acted on after the motion has ended.
        EXPECT_EQ(me.GetActionState(), ActionState::MeleeAttack);
        world.RunFor(4);
    };

    clickDuringBlow(ProjectToScreen(pet.GetMidPos()).value().point);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), TestWorld::kMyPetSid);
    // Clicking the pet selects it and nothing more, so the player has not moved at all. The coins
    // clicked afterwards are fetched, and the request ends with their drop id 5 as 0500.
    EXPECT_EQ(me.GetPosition(), place);

    world.TakeRequests();
    clickDuringBlow(PixelOf(coins));
    EXPECT_THAT(Sent("59"), ElementsAre("5901020500"));
}

TEST_F(MyPlayerUse, AKeyThatIsLetGoDuringABlowEndsNoFight)
{
    AddFoe(kFoe, 0, 4);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.KeyDown(platform::Key::W);
    world.RunFor(0.3);
    world.Press(platform::Key::Space);
    // The condition empties the queue each time it is asked, which is fine because the test needs
    // to know only that the request was sent.
    ASSERT_TRUE(world.RunUntil([this] { return !Sent("41").empty(); }));
    world.Receive("41 00 0700 01 214E 00 00 01 00");
    // The key that began the walk is released after the attack has taken over. That release ends a
    // walk by key, and it must not switch off the repeated attack.
    world.KeyUp(platform::Key::W);
    world.RunFor(2);
    EXPECT_TRUE(me.m_attack.repeats);
}

TEST_F(MyPlayerUse, AKeyThatIsLetGoDuringASkillLeadsNoFurther)
{
    world.KeyDown(platform::Key::W);
    world.RunFor(0.4);
    world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
    world.Frames(2);
    world.KeyUp(platform::Key::W);
    const Vector3 place = me.GetPosition();
    world.RunFor(4);
    // The skill starts during a walk by key and the key is released while it lasts. Once the skill
    // is over the player must not move again, hence exact equality.
    EXPECT_EQ(me.GetPosition(), place);
}

TEST_F(MyPlayerUse, WhoIsFelledByOthersIsNotRunUpTo)
{
    AddFoe(kFoe, 20, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    ASSERT_EQ(me.UseSkill(kStrike), SkillResult::NotNow);
    world.RunFor(0.5);
    // The foe's death by player 8 arrives half a second into the approach. The first frames let
    // the player stop before its place is measured.
    world.Receive("16 214E 0800 00000000 00000000 FFFFFFFF 00 00000000 00 00");
    world.Frames(2);
    const Vector3 place = me.GetPosition();
    world.RunFor(1);
    EXPECT_LT(me.GetPosition().Distance(place), 0.5f);
}

TEST_F(MyPlayerUse, TheButtonForRepeatedAttacksShowsHowItAttacks)
{
    AddFoe(kFoe, 4, 0);
    me.ToggleAttackRepeat();
    me.SetCombatStance(false, true);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.Press(platform::Key::Space);
    ASSERT_TRUE(me.m_bCombatStance);
    // Drawing the weapon for the attack must not change the button on its own. The light is
    // compared with the mode itself, so the test holds whichever mode the toggle above led to.
    EXPECT_EQ(me.m_stateLights.IsOn(StateButton::AttackRepeat),
              me.m_iAttackRepeat == CMyPlayer::kRepeatingAttack);
}

TEST_F(MyPlayerUse, ALateBlowOnTheWayToASkillLeavesThePlayerFree)
{
    AddFoe(kFoe, 14, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    ASSERT_EQ(me.UseSkill(kWhirl), SkillResult::NotNow);
    world.RunFor(0.5);
    me.m_iAttackRepeat = CMyPlayer::kSingleAttack;
    me.m_attack.targetSid = kFoe;
    // The blow arrives while the player is walking up for the skill. It takes the place of the
    // approach, and with single attacks nothing follows, so no pending action may remain.
    world.Receive("41 00 0700 01 214E 00 00 01 00");
    world.RunFor(3);
    EXPECT_TRUE(me.IsReadyForCommand());
    EXPECT_FALSE(me.HasPendingAction());
}

TEST_F(MyPlayerUse, ANewSpeedHoldsForTheWalkThatIsUnderWay)
{
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    world.RunFor(1);
    me.SetSpeeds(1, 1);
    const Vector3 start = me.GetPosition();
    world.RunFor(2);
    // At 1 unit a second about 2 units are covered in 2 seconds. A walk that had kept its former
    // speed would exceed the limit of 3.
    EXPECT_LT(me.GetPosition().FlatDistance(start), 3);

    // A server may hold the player by that.
    me.SetSpeeds(0, 0);
    // The speed starts at digit 56 of the report, after the two points and 4 more digits. 0000803F
    // is 1.0 as a float, although the player's own speed is now 0.
    EXPECT_EQ(Sent("22").back().substr(56, 8), "0000803F") << "others ignore a stop without a speed";
    const Vector3 place = me.GetPosition();
    world.RunFor(0.5);
    me.MoveToPoint(world.Near(12, 0));
    world.RunFor(0.5);
    EXPECT_LT(me.GetPosition().FlatDistance(place), 0.2f);
}

TEST_F(MyPlayerUse, WhoeverIsHeldInPlaceFightsOnFromThere)
{
    AddFoe(kFoe, 2, 2);
    // The player stands away from the centre of its cell and would first step there, but it cannot
    // move at speed 0. Both the attack and the skill must go out without that step.
    me.Teleport(me.GetPosition() + Vector3{0.3f, 0, 0.2f});
    ASSERT_FALSE(me.IsOnCellCentre());
    me.SetSpeeds(0, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    EXPECT_EQ(me.AttackTarget(), AttackResult::Sent);
    world.RunFor(1);
    EXPECT_EQ(me.UseSkill(kStrike), SkillResult::Sent);
}

TEST_F(MyPlayerUse, AStepThatIsOverWithinAFrameIsReportedToo)
{
    // At this speed one frame covers 4 tiles. The step of a single tile below begins and ends
    // inside one frame, and its report must still carry the goal as its end.
    constexpr float kFourTilesAFrame = 4 * kTileSize / TestWorld::kFrameSeconds;
    me.Teleport(GridCellCentre(world.Near(-20, -8)));
    me.SetSpeeds(kFourTilesAFrame, kFourTilesAFrame);
    ASSERT_TRUE(me.MoveToPoint(GridCellCentre(world.Near(10, -8))));
    world.Frames(2);
    const Vector3 goal = GridCellCentre(me.GetPosition() + Vector3{kTileSize, 0, 0});
    ASSERT_TRUE(me.MoveToPoint(goal));
    world.Frames(3);
    ASSERT_LT(me.GetPosition().FlatDistance(goal), 0.1f);
    EXPECT_EQ(Sent("22").back().substr(28, 16), HexOf(goal).substr(0, 16));
}

TEST_F(MyPlayerUse, WhoeverStrikesItBecomesItsTargetButNotWhoHelps)
{
    AddFoe(kFoe, 2, 2);
    world.Receive("42 0A00 0700 01 C01B0000" + HexOf(me.GetPosition()) + "00 0700 01 0700 01");
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid);
    // A message about a foe's skill is laid out differently: there is no sequence number after the
    // caster 214E. A hostile skill makes the caster the target, unlike the player's own skill
    // above.
    world.Receive("42 0A00 214E BD1B0000" + HexOf(me.GetPosition()) + "0700 01 0700 01");
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kFoe);
}

TEST_F(MyPlayerUse, ABuffThatHoldsEndsTheWalkAndAllowsNoOther)
{
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    world.RunFor(1);
    me.AddBuff({.row = &rooted});
    const Vector3 place = me.GetPosition();

    // An order to walk, a walk for an attack and the key are three ways to start moving. The buff
    // must block all of them.
    me.MoveToPoint(world.Near(3, 30));
    me.StartWalk(world.Near(3, 30), MovePurpose::Attack);
    world.KeyDown(platform::Key::W);
    world.RunFor(1);
    world.KeyUp(platform::Key::W);
    EXPECT_LT(me.GetPosition().Distance(place), 0.2f);
    me.m_buffs.clear();
}

TEST_F(MyPlayerUse, WalkingAwayFromACastIsNotStoppedByItsEcho)
{
    AddFoe(kFoe, 6, 0);
    world.Receive("49 10 0700" + HexOf(world.Near(6, 1)) + "214E C11B0000");
    ASSERT_TRUE(me.m_casting.running);
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    EXPECT_THAT(Sent("49"), ElementsAre("4911"));
    // This answers the cancellation that the walk sent. The cast is already over on this side, so
    // the echo must not stop the walk that has begun since.
    world.Receive("49 11 0700");
    world.RunFor(0.5);
    EXPECT_TRUE(me.IsBusy());
}

TEST_F(MyPlayerUse, TheWeaponStaysDrawnDuringACast)
{
    AddFoe(kFoe, 6, 0);
    world.Receive("49 10 0700" + HexOf(world.Near(6, 1)) + "214E C11B0000");
    world.TakeRequests();
    // X would put the weapon away. During the cast the key has no effect, and no request 43 for a
    // change of stance is sent.
    world.Press(platform::Key::X);
    EXPECT_TRUE(me.m_bCombatStance && me.m_casting.running);
    EXPECT_THAT(Sent("43"), IsEmpty());
}

TEST_F(MyPlayerUse, NoBlowTakesThePlaceOfACastThatAFighterHasAskedFor)
{
    // With a cast time, the skill is asked for with 49 first. While the answer is awaited, the
    // repeated attack must stay quiet, even after player 8's cast has ended.
    g_pTableMgr->skills.Find(kStrike)->castTime.base = 2;
    AddFoe(kFoe, 2, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.m_attack.repeats = true;
    EXPECT_EQ(me.UseSkill(kStrike), SkillResult::Sent);
    world.Receive("49 11 0800");  // somebody else's ends
    world.RunFor(1);
    EXPECT_THAT(Sent("4"), ElementsAre(StartsWith("4910")));
}

TEST_F(MyPlayerUse, WhoeverWalksOffBeforeItsCastBeginsGoesOn)
{
    AddFoe(kFoe, 6, 0);
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    // The player has already walked off when the server allows the cast. The cast is called off
    // with 4911 and the walk goes on.
    world.Receive("49 10 0700" + HexOf(world.Near(6, 1)) + "214E C11B0000");
    world.RunFor(0.5);
    EXPECT_TRUE(me.IsBusy());
    EXPECT_FALSE(me.m_casting.running);
    EXPECT_THAT(Sent("49"), ElementsAre("4911"));
}

TEST_F(MyPlayerUse, ASkillFallsOnTheSpotThatWasChosen)
{
    AddFoe(kFoe, 6, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    world.Receive("49 10 0700" + HexOf(world.Near(6, 1)) + "214E C11B0000");
    // The target leaves the spot while the cast runs. The skill must still name the ground point
    // that was chosen, whose x and z are the first 16 digits.
    g_pLifeEntityMgr->Find(kFoe)->SetPosition(world.Near(7, 0));
    world.RunFor(3);
    EXPECT_THAT(Sent("42"), ElementsAre(HasSubstr(HexOf(world.Near(6, 1)).substr(0, 16))));
}

TEST_F(MyPlayerUse, ACastEndsInItsSkillOrTheServerIsTold)
{
    const std::string skill = "42";
    const std::string cancel = "4911";
    // The cast ends in request 42 as long as somebody is left at the spot and the mana suffices.
    // Otherwise it must be cancelled with 4911, so that the server does not wait for a skill.
    const std::tuple<const char*, std::function<void()>, std::string> events[] = {
        {"whoever stood there first is gone", [] { g_pLifeEntityMgr->Delete(kFoe); }, skill},
        {"another skill", [this] { me.UseSkill(kStrike); }, skill},
        {"meditation",
         [this] {
             me.SetCombatStance(false, true);
             CUIGameInfo::RequestModeToggle();
         },
         skill},
        {"the mana is gone", [this] { me.SetMP(0); }, cancel},
        {"nobody is left there",
         [] {
             g_pLifeEntityMgr->Delete(kFoe);
             g_pLifeEntityMgr->Delete(kFoe + 1);
         },
         cancel},
    };
    for (const auto& [what, happen, answer] : events)
    {
        SCOPED_TRACE(what);
        AddFoe(kFoe, 6, 0);
        AddFoe(kFoe + 1, 6, 1);
        g_pLifeEntityMgr->SelectTarget(kFoe + 1);
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        me.SetMP(100);
        world.RunFor(1);
        world.TakeRequests();
        world.Receive("49 10 0700" + HexOf(world.Near(6, 1)) + "214E C11B0000");
        world.RunFor(0.5);
        happen();
        world.RunFor(1.2);
        // The prefix 4 covers attacks, skills, stance and casts alike, so this also proves that
        // nothing else of the kind went out next to the answer.
        EXPECT_THAT(Sent("4"), ElementsAre(StartsWith(answer)));
        EXPECT_TRUE(me.IsReadyForCommand());
        me.m_attack.repeats = false;
    }
}

TEST_F(MyPlayerUse, ASkillThatIsChosenDuringACastFollowsIt)
{
    AddFoe(kFoe, 2, 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.Teleport(GridCellCentre(me.GetPosition()));
    const std::string spot = HexOf(world.Near(2, 1));
    world.Receive("49 10 0700" + spot + "214E C11B0000");
    world.RunFor(1);
    // This is chosen one second into the cast and has to wait. First the cast skill 7105 goes out,
    // and only after its answer and its motion does 7101 follow.
    me.UseSkill(kStrike);
    world.RunFor(0.6);
    EXPECT_THAT(Sent("42"), ElementsAre(HasSubstr("C11B0000")));
    world.Receive("42 0A00 0700 01 C11B0000" + spot + "00 214E 01 214E 01");
    world.RunFor(3);
    EXPECT_THAT(Sent("42"), ElementsAre(HasSubstr("BD1B0000")));
}

TEST_F(MyPlayerUse, ACastThatEndsEarlyIsSeenToEnd)
{
    AddFoe(kFoe, 6, 0);
    const CPlayer& caster = world.AddPlayer(8, world.Near(2, 2));
    const std::string spot = HexOf(world.Near(6, 1));
    // The cast of player 8 can end by a cancellation, by a skill that reaches somebody, or by one
    // with a count of 00 that reaches nobody. The body must leave the casting motion each time.
    for (const std::string& end :
         {std::string("49 11 0800"), "42 0A00 0800 01 C11B0000" + spot + "00 214E 01 214E 01",
          "42 0A00 0800 01 C11B0000" + spot + "00 214E 00"})
    {
        SCOPED_TRACE(end);
        world.Receive("49 10 0800" + spot + "214E C11B0000");
        world.RunFor(0.3);
        ASSERT_EQ(caster.GetActionState(), ActionState::Casting);
        world.Receive(end);
        EXPECT_NE(caster.GetActionState(), ActionState::Casting);
        world.RunFor(4);
        EXPECT_EQ(caster.GetMotion(), Motion::Stand);
    }
}

TEST_F(MyPlayerUse, WhatIsOrderedBeforeTheAnswerFollowsWhatWasAskedFor)
{
    AddFoe(kFoe, 2, 0);
    me.Teleport(GridCellCentre(me.GetPosition()));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    // The cast time makes this skill ask with 49 first, so the second case has an answer that
    // begins a cast and not the skill itself.
    g_pTableMgr->skills.Find(kWhirl)->castTime.base = 0.5f;

    const std::string point = HexOf(me.GetPosition());
    const auto skill = [&](const char* id) {
        return "42 0A00 0700 05 " + std::string(id) + point + "00 214E 01 214E 01";
    };
    const auto use = [this](int id) { return [this, id] { me.UseSkill(id); }; };
    const auto attack = [this] { me.AttackTarget(); };
    const auto star = [this] {
        me.UseSkill(kFallingStar);
        me.UseAimedSkill(world.Near(2, 1));
    };
    // Each case holds a first order, the server's answer to it, a second order given before that
    // answer, and the request that must result from the second one.
    const std::tuple<const char*, std::function<void()>, std::string, std::function<void()>, std::string>
        cases[] = {
            {"a skill after one on itself", use(kIronVigour), skill("C01B0000"), use(kStrike), "4201"},
            {"a skill after a cast", use(kWhirl), "49 10 0700" + point + "214E BE1B0000", use(kStrike),
             "4201"},
            {"a spot after a blow", attack, "41 00 0700 05 214E 00 00 01 00", star, "4910"},
        };
    for (const auto& [what, first, answer, second, request] : cases)
    {
        SCOPED_TRACE(what);
        me.ResetToStand();
        world.RunFor(4);
        first();
        ASSERT_THAT(Sent("4"), SizeIs(1));
        second();
        world.Frames(2);
        // Nothing may be sent before the answer, nor at the moment it arrives. The second request
        // is due after the first action has played.
        EXPECT_THAT(Sent("4"), IsEmpty());
        world.Receive(answer);
        EXPECT_THAT(Sent("4"), IsEmpty());
        world.RunFor(2.5);
        EXPECT_THAT(Sent("4"), Contains(StartsWith(request)));
    }
}

TEST_F(MyPlayerUse, TheServerHearsOfASkillThatMissesAndOfASlowOne)
{
    AddFoe(kFoe, 2, 0);
    g_pTableMgr->skills.Find(kStrike)->reactionFlag = 1;
    // A strike that missed and one slowed to speed 400 both take paths of their own. The server
    // waits for FE05 in either case.
    for (const auto& [speed, landed] : {std::pair(1000, "00"), {400, "01"}})
    {
        SCOPED_TRACE(speed);
        me.m_wAttackSpeed = static_cast<uint16_t>(speed);
        world.Receive("42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E" + landed);
        world.RunFor(3);
        EXPECT_THAT(Sent("FE"), ElementsAre("FE05"));
    }
}

TEST_F(MyPlayerUse, ASkillThatTheBodyCannotShowLeavesItFree)
{
    AddFoe(kFoe, 2, 0);
    g_pTableMgr->skills.Find(kStrike)->phases[1].clip = 99'999;
    world.Receive("42 0A00 0700 05 BD1B0000" + HexOf(world.Near(2, 0)) + "00 214E 01 214E 01");
    // The message locks the player although the clip does not exist. Since no motion can end that
    // lock, it has to be released in another way within a second.
    EXPECT_TRUE(me.IsMotionLocked());
    world.RunFor(1);
    EXPECT_FALSE(me.IsMotionLocked());
}

TEST_F(MyPlayerUse, AnItemsSkillDisturbsNoOther)
{
    AddFoe(kFoe, 2, 0);
    const std::string point = HexOf(world.Near(2, 0));
    world.Receive("42 0A00 0700 05 BD1B0000" + point + "00 214E 01 214E 01");
    me.m_skillInHand.itemTargetSid = TestWorld::kMySid;
    // The item's skill begins while number 05 is playing and gets number 06. It reports before the
    // other one, whose own report must survive.
    me.StartSkillFromItem(kIronVigour);
    world.Receive("42 0A00 0700 06 C01B0000" + point + "00 0700 01 0700 01");
    world.RunFor(2);
    EXPECT_THAT(Sent("FE"), ElementsAre("FE06", "FE05"));
}

TEST_F(MyPlayerUse, AnAreaSkillIsCastWhereverThePlayerClicks)
{
    AddFoe(kFoe, 2, 3);
    me.Teleport(GridCellCentre(me.GetPosition()));
    const Vector3 spot = world.Near(3, 3);
    const std::tuple<const char*, Vector3, std::function<void()>> cases[] = {
        {"without walking by mouse", spot, [] { g_pOptionMgr->mouseMove = false; }},
        {"at loot", spot, [&] { DropCoins(spot); }},
        {"at its own feet", me.GetPosition(), [] {}},
        {"during another skill", spot,
         [this] {
             world.Receive("42 0A00 0700 01 BD1B0000" + HexOf(me.GetPosition()) + "00 214E 01 214E 01");
         }},
    };
    for (const auto& [what, place, prepare] : cases)
    {
        SCOPED_TRACE(what);
        world.RunFor(4);  // nobody answers the cast before
        prepare();
        world.Frames(2);
        world.TakeRequests();
        ASSERT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting);
        const Point pixel = PixelOf(place);
        world.Click(pixel);
        // After the click come the press and the release of a double click at the same pixel. They
        // must neither begin a second cast nor send the player walking.
        for (const bool down : {true, false})  // who clicks twice does not walk there instead
            world.Post(platform::MouseButtonEvent{.down = down, .position = pixel, .doubleClick = true});
        world.RunFor(2);
        EXPECT_THAT(Sent("49"), SizeIs(1));
        EXPECT_FALSE(me.IsAiming());
        // One of the cases switches this off, and the next ones need it on again.
        g_pOptionMgr->mouseMove = true;
    }

    // A cast that cannot reach is not begun.
    AddFoe(kFoe + 1, 4, 24);
    me.UseSkill(kFallingStar);
    world.Click(PixelOf(world.Near(4, 24)));
    world.RunFor(1);
    EXPECT_THAT(Sent("49"), IsEmpty());

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    me.UseSkill(kFallingStar);
    // The right button is pressed on top of a foe. It must end the aiming and be used up by that,
    // without selecting the foe.
    world.Click(PixelOf(g_pLifeEntityMgr->Find(kFoe)->GetMidPos()), platform::MouseButton::Right);
    EXPECT_FALSE(me.IsAiming());
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), kNoSid) << "this press only ended the aiming";
}

TEST_F(MyPlayerUse, WithoutWalkingByMouseAClickDuringABlowLeadsNowhereEither)
{
    AddFoe(kFoe, 2, 2);
    g_pOptionMgr->mouseMove = false;
    const Vector3 place = me.GetPosition();
    g_pLifeEntityMgr->SetActionOf(TestWorld::kMySid, {.type = ActionType::MeleeAttack, .targetSid = kFoe});
    world.Frames();
    ASSERT_TRUE(me.IsMotionLocked());
    world.Click(PixelOf(world.Near(-4, 9)));
    world.RunFor(4);
    // Clicks during a blow are kept for later. With walking by mouse switched off this one must be
    // dropped, so after 4 seconds the player has not moved.
    EXPECT_EQ(me.GetPosition(), place);
}

TEST_F(MyPlayerUse, AClickOnTheGroundEndsTheTypingAndFoldsTheChannelList)
{
    CChatMgr& chat = *g_pUIHandler->GetChatMgr();
    CUIChatMode& channels = *chat.GetChatMode();
    chat.SetInputActive(true);
    const int foldedHeight = channels.GetHeight();
    const Point button = channels.GetPos() + Point{2, 2};
    // Opening the list makes the control taller, which is how the test can tell an open list from
    // a folded one.
    channels.MouseProc(mouse::kLeftPress, button, button);
    ASSERT_GT(channels.GetHeight(), foldedHeight);

    CGameProc::s_pProcMain->Input().ClickGround({5, 5});
    EXPECT_FALSE(chat.IsInputActive());
    EXPECT_EQ(channels.GetHeight(), foldedHeight);
    // The click folds the list without choosing from it, so the channel must be the same as
    // before.
    EXPECT_EQ(channels.GetMode(), ChatMode::Normal);
}
