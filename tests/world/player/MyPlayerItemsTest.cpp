// What the local player's items do to it and to its pet.

#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnPet.h"
#include "world/PetFigures.h"
#include "world/characters/PlayerBody.h"
#include "world/creatures/Pet.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;

using MyPlayerItems = MyPlayerFixture;

// Follows a potion through moves, a swap and an update, and checks that the icon and the picked
// item keep up with the slot.
TEST_F(MyPlayerItems, AnIconKnowsItsSlotAndNoPickOutlivesIt)
{
    me.AddInvenItem(ItemAt(11, kPotion, 5));
    me.AddInvenItem(ItemAt(12, kSword));
    // Slot 12 is taken and slot 402 does not accept the potion either. Both moves must leave it in
    // 11, or the move to 70 would find nothing.
    me.MoveInvenItem(11, 12);
    me.MoveInvenItem(11, 402);
    me.MoveInvenItem(11, 70);
    // The swap names the potion without its count, yet 5 pieces arrive in slot 12: the count comes
    // from the bag and not from the swap.
    me.SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, ItemAt(70, kPotion), ItemAt(12, kSword)));
    EXPECT_EQ(OwnIconAt(12)->item, ItemAt(12, kPotion, 5));
    EXPECT_EQ(OwnIconAt(70)->item, ItemAt(70, kSword));

    g_pUIHandler->PickUpItem(OwnIconAt(12));
    // The result is 2 for a slot that already held something and 1 for an empty one, as the pet
    // test below shows. The pick stays with the slot and now holds the pelt.
    EXPECT_EQ(me.UpdateInvenItem(ItemAt(12, kPelt, 7)), 2);
    ASSERT_TRUE(CUIItemWndBase::IsItemPicked());
    EXPECT_EQ(CUIItemWndBase::s_pPickedIcon->item.itemId, kPelt);
    me.SetInvenItemCount(ItemAt(12, kPelt, 0));
    EXPECT_FALSE(OwnIconAt(12) || CUIItemWndBase::IsItemPicked());
}

// The second tonic is added without a state of its own and takes over the cool-down that runs for
// the first. Deleting the running one ends the sweep on the other too.
TEST_F(MyPlayerItems, ANewItemJoinsTheCoolDownOfItsGroup)
{
    me.AddInvenItem(ItemAt(11, kTonic, 2, ItemState::Running));
    me.AddInvenItem(ItemAt(12, kTonic));
    me.MoveInvenItem(12, 20);
    EXPECT_NEAR(OwnIconAt(20)->delay.GetRemaining(), 120, 1) << "wherever it is put";
    me.DeleteInvenItem(11);
    EXPECT_FALSE(OwnIconAt(20)->delay.IsSweeping());
}

TEST_F(MyPlayerItems, TheNextPotionWaitsForTheAnswerToTheLastButNotForLong)
{
    me.AddInvenItem(ItemAt(20, kPotion, 9));
    const auto drink = [this] { return SendItemUse(*me.GetInvenItem(20)); };
    // No answer ever arrives here. A second use is refused 1.2 seconds after the first and
    // accepted after 1.7, so the wait ends somewhere between. The refused tries send nothing,
    // which leaves two requests.
    for (int potion = 0; potion < 2; ++potion)
    {
        EXPECT_TRUE(drink());
        world.RunFor(1.2);
        EXPECT_FALSE(drink());
        world.RunFor(0.5);
    }
    EXPECT_THAT(world.TakeRequests("59"), SizeIs(2));
}

// The item stays a jerkin; only its appearanceId changes, and the update alone must be enough to
// exchange the part on the body.
TEST_F(MyPlayerItems, TheBodyShowsTheLookThatAWornItemTakes)
{
    constexpr int32_t kPlate = 2002;
    ItemInstance jerkin = ItemAt(item_slot::kClothes, kJerkin);
    me.AddInvenItem(jerkin);
    jerkin.appearanceId = kPlate;
    me.UpdateInvenItem(jerkin);
    EXPECT_THAT(me.Model().GetPart(body_part::kClothes)->GetFileName(), HasSubstr("plate"));
}

TEST_F(MyPlayerItems, TheCarriedObjectWeighsItDownUntilItIsGone)
{
    constexpr int32_t kObject = 880000;
    ItemTableRow& row = g_pTableMgr->items.Add(kObject);
    row.kind = item_kind::kCarried;
    row.equipPos = 11;

    // Fills slot 11 and moves the object on to 20, so the result also shows that the player still
    // carries it after the move.
    const auto bring = [this] {
        me.UpdateInvenItem(ItemAt(11, kObject));
        me.MoveInvenItem(11, 20);
        return me.IsCarrying();
    };
    EXPECT_TRUE(bring());
    me.DeleteInvenItem(20);
    EXPECT_FALSE(me.IsCarrying());
    EXPECT_TRUE(bring());
    // A count of zero removes the object just as deletion does, and has to end the carrying as
    // well.
    me.SetInvenItemCount(ItemAt(20, kObject, 0));
    EXPECT_FALSE(me.IsCarrying());
}

TEST_F(MyPlayerItems, APetInTheBagIsOnePieceHoweverItFares)
{
    // A pet's count packs two figures, here 80 * 256 + 100 = 20580. It is no number of pieces, so
    // a count of 0 must not remove the pet as it would a potion.
    ItemInstance fox = ItemAt(12, kFox, 80 << 8 | 100);
    EXPECT_EQ(me.UpdateInvenItem(fox), 1);

    fox.count = 0;                         // starved and without trust
    // The grade of a pet is its level, so a level equal to this flag must not tie the pet to its
    // owner.
    fox.grade = item_grade::kNotStorable;  // its level
    fox.options[10] = 1;
    me.UpdateInvenItem(fox);
    EXPECT_THAT(me.GetInvenItem(12), Pointee(fox));
    EXPECT_FALSE(StaysWithItsOwner(fox));
}

TEST_F(MyPlayerItems, ThePetsEquipmentAddsToItsHealthAndMana)
{
    ItemTableRow& saddle = g_pTableMgr->items.Add(880000);
    saddle.equipPos = item_slot::kPetEquipment.first;
    saddle.stats.opt51 = 50;
    saddle.stats.opt53 = 30;
    // This bonus belongs to neither gauge, so the sums below must come out as exactly 50 and 30
    // more.
    saddle.stats.opt62 = 7;
    me.AddInvenItem(ItemAt(item_slot::kPet, kFox));
    const auto most = [](int slot) {
        return std::array{PetGauge::Of(ItemAt(slot, kFox), PetGauge::kHealth).most,
                          PetGauge::Of(ItemAt(slot, kFox), PetGauge::kMana).most};
    };
    // Taken before the saddle is put on, as the base that both later checks compare with.
    const std::array bare = most(item_slot::kPet);
    me.AddInvenItem(ItemAt(12, kFox));
    me.AddInvenItem(ItemAt(saddle.equipPos, saddle.id));
    EXPECT_THAT(most(item_slot::kPet), ElementsAre(bare[0] + 50, bare[1] + 30));
    EXPECT_EQ(most(12), bare) << "it wears nothing in the bag";
}

TEST_F(MyPlayerItems, WhatAPetWearsAsksForThePetsLevel)
{
    ItemTableRow& saddle = g_pTableMgr->items.Add(880000);
    saddle.kind = 135;
    saddle.equipPos = item_slot::kPetEquipment.first;
    saddle.levelReq = 30;
    ItemInstance fox = ItemAt(item_slot::kPet, kFox);
    me.AddInvenItem(fox);
    // The owner is far above level 30 when the pet is just below it, and the reverse, so a check
    // of the wrong level fails in both passes.
    for (const auto& [ownersLevel, petsLevel] : {std::pair{90, 29}, {1, 30}})
    {
        me.m_iLevel = ownersLevel;
        fox.grade = static_cast<uint8_t>(petsLevel);
        me.UpdateInvenItem(fox);
        EXPECT_EQ(me.CanUseItem(&saddle, saddle.equipPos), petsLevel == 30);
    }
}

TEST_F(MyPlayerItems, AMealFeedsNoOtherPetThanTheOneThatIsWorn)
{
    CPet& fox = world.AddPet(TestWorld::kMyPetSid, kFox, world.Near(1, 0));
    fox.SetMaxHP(100);
    // The pet in the world is a fox. An update of a worn snow wolf leaves its health at 77, while
    // one of a worn fox sets it to 30, the value in options[0].
    for (const int32_t worn : {kSnowWolf, kFox})
    {
        fox.SetHP(77);
        ItemInstance pet = ItemAt(item_slot::kPet, worn);
        me.AddInvenItem(pet);
        pet.options[0] = 30;
        me.UpdateInvenItem(pet);
        EXPECT_EQ(fox.GetHP(), worn == kFox ? 30 : 77);
        me.DeleteInvenItem(item_slot::kPet);
    }
}

TEST_F(MyPlayerItems, APetsFiguresGoWithItAndOutlastItsUpdates)
{
    constexpr int32_t kOther = 880000;
    constexpr PetFigures kFigures{.maxHealth = 300, .attackMin = 5};
    g_pTableMgr->items.Add(kOther).equipPos = item_slot::kPet;
    const ItemInstance fox = ItemAt(item_slot::kPet, kFox);
    const auto swap = [&](int32_t other) {
        me.AddInvenItem(ItemAt(12, other));
        me.SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Equip, ItemAt(12, other), fox));
    };
    // The swap for another fox matters because the item id in the slot stays the same: comparing
    // ids would not notice that the pet has changed.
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
        me.DeleteInvenItem(item_slot::kPet);
        me.DeleteInvenItem(12);
        // Has to come after the deletions above, since removing a worn pet clears the figures.
        g_PetFigures = kFigures;  // they may come before the pet itself
        me.AddInvenItem(fox);
        // An update of the same pet, even with a count of 0, must keep the figures.
        me.UpdateInvenItem(ItemAt(item_slot::kPet, kFox, 0));
        EXPECT_EQ(g_PetFigures, kFigures) << name;
        leave();
        EXPECT_EQ(g_PetFigures, PetFigures{}) << name;
    }
}
