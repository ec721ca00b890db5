/*
 * Fills one scene with dressed players, characters of other kinds, a rider, a shopkeeper and a
 * house, takes a picture of it, and checks that the rider is mounted, a walker is under way and
 * nothing was logged as failing to load.
 */
#include "data/TableMgr.h"
#include "tests/support/Crowd.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
// Takes the first basic pet in the table; without one the record stays empty, and the check for
// riding fails.
ItemInstance RiddenPet()
{
    for (int index = 0; const PetTableRow* row = g_pTableMgr->pets.GetRowByIndex(index); ++index)
    {
        if (row->petType == PetType::Basic)
            return {.itemId = row->id, .slot = item_slot::kPet};
    }
    return {};
}
}  // namespace

TEST(Journey, Crowd)
{
    TestWorld world(TestClient::Screen::Real);
    g_pLifeEntityMgr->RefreshEquipment(TestWorld::kMySid);
    for (int i = 0; i < 8; ++i)
    {
        // Spreads the eight from -8 to 7.4 in steps of 2.2, in two staggered rows so that the
        // front one does not hide the other.
        const float east = 2.2f * static_cast<float>(i) - 8;
        AddDressedPlayer(world, 10 + i, world.Near(east, i % 2 ? 4 : 7)).LookAt(g_pMyPlayer, true);
    }
    world.AddNpc(20001, 1001, world.Near(-2, 1), kNoCamp).SetYaw(0, true);
    world.AddNpc(20002, 2001, world.Near(2, 11));
    world.AddNpc(20003, 2101, world.Near(2, 0.5f));

    CPlayer& rider = AddDressedPlayer(world, 20, world.Near(4.5f, 0));
    rider.SetYaw(1, true);
    rider.m_outfit.SetEquipRecord(item_slot::kPet, RiddenPet());
    // The equipment record has to be in place before this call, which brings the pet into line
    // with it.
    rider.RefreshPet();
    AddDressedPlayer(world, 21, world.Near(-4.5f, 0));
    g_pLifeEntityMgr->SetShopStateOf(21, ShopState::Selling, "Herbs and potions");

    auto house = std::make_unique<CHouseEntity>();
    ASSERT_TRUE(
        house->Create({.sid = 20010, .tid = 1, .position = world.Near(-4.5f, 20), .ownerName = "Hana"}));
    g_pLifeEntityMgr->Add(std::move(house));

    world.RunFor(3);
    g_pLifeEntityMgr->FindPlayer(13)->ShowChatBoard("Anyone for the wolves?", 0);
    g_pLifeEntityMgr->SelectTarget(20003);
    StartWalking(*g_pLifeEntityMgr->FindPlayer(16), world.Near(-4, 9), 2);
    // Short enough that player 16 is still on the way when the picture is taken.
    world.RunFor(0.5);
    world.Shot("crowd");

    EXPECT_TRUE(rider.IsRiding() && rider.GetMount());
    EXPECT_EQ(g_pLifeEntityMgr->Find(16)->GetActionState(), ActionState::Moving);
    EXPECT_EQ(world.Log().LinesWith("Load Fail"), std::vector<std::string>{});
}
