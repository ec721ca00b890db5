/*
 * Moves a character's belongings through the guild storehouse, the item lock and the waste basket,
 * using clicks and keys only, and checks both the client's and the server's view of them. The
 * three steps run on one client and depend on their order: the storehouse step frees the bag's
 * first slot, where the sword later comes back, and the sword must be unlocked again before it is
 * thrown away.
 */
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIHandler.h"
#include "world/GuildStorehouse.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;
using platform::MouseButton;

// Also the first slot of the bag's area, so InBag counts its cells from here.
constexpr int kPotionSlot = 11;
constexpr int kSwordSlot = 15;
// Must equal the money the character starts with, because the deposit is awaited as the first
// change from this amount.
constexpr int64_t kMoney = 1'000'000'000;

// Gives a point 16 pixels inside a cell, counting cells row by row from 0. Cell 8 with 6 columns
// of 32 pixels is column 2 of row 1, so the point lies at {80, 48} from the area's corner.
Point CellOf(const CJ8UIBase& window, std::string_view area, int cell, int columns, int size)
{
    return window.GetChildByID(area)->GetPos() +
           Point{cell % columns * size + 16, cell / columns * size + 16};
}

Point InBag(int slot)
{
    return CellOf(*g_pUIHandler->GetInventory(), "Area_Base_0", slot - kPotionSlot, 7, 38);
}

void ClickIn(PlayingClient& client, const CJ8UIBase& window, std::string_view id)
{
    client.Click(*window.GetChildByID(id));
    client.Frames(2);
}

// Puts the potions and some money into the guild's storehouse, and takes the potions out again.
void UseTheStorehouse(PlayingClient& client)
{
    const stand_in::Character& server = client.OnServer();
    CUIMunpaInventory& storehouse = *g_pUIHandler->GetUIMunpaInventory();
    client.Press(Key::Enter);
    client.Type("/open storehouse");
    client.Press(Key::Enter);
    ASSERT_TRUE(client.RunUntil([&] { return storehouse.IsVisible(); }));

    // Items are moved by two clicks, one to take up and one to put down. Cell 8 of the storehouse
    // is then also the key under which the server keeps the item.
    client.Click(InBag(kPotionSlot));
    client.Click(CellOf(storehouse, "Area_Inven", 8, 6, 32));
    client.Frames(2);
    ASSERT_EQ(server.guild->storehouse.count(8), 1);
    EXPECT_FALSE(server.items.contains(kPotionSlot) || g_pMyPlayer->GetInvenItem(kPotionSlot));
    ASSERT_TRUE(g_pMyPlayer->GetStorageItem(8));

    ClickIn(client, storehouse, "Button_Money1");
    for (const Key key : {Key::Digit5, Key::Digit0, Key::Digit0})
        client.Press(key);
    client.Click("Button_Ok");
    ASSERT_TRUE(client.RunUntil([] { return g_pMyPlayer->m_llMoney != kMoney; }));
    EXPECT_EQ(g_pMyPlayer->m_llMoney, kMoney - 500);
    // Money may only move between the purse and the guild's funds, so the client's two amounts
    // must add up to the server's two.
    EXPECT_EQ(g_pMyPlayer->m_llMoney + g_GuildStorehouse.money, server.money + server.guild->funds);
    client.Shot("storehouse");

    client.Click(CellOf(storehouse, "Area_Inven", 8, 6, 32));
    // Slot 17, the last cell of the first row, differs from where the potions came from. This
    // shows that the place of the click decides, and it leaves slot 11 empty for the sword.
    client.Click(InBag(kPotionSlot + 6));
    client.Frames(2);
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(kPotionSlot + 6));
    EXPECT_EQ(server.items.at(kPotionSlot + 6).count, 100);
    EXPECT_TRUE(server.guild->storehouse.empty());
    ClickIn(client, storehouse, "Button_Close");
}

// Opens the password window from the lock window, fills its fields and confirms. Locking takes the
// password twice and unlocking takes it once, with Tab leading from one field to the next.
void Confirm(PlayingClient& client, const std::vector<std::string_view>& passwords)
{
    const CUIItemLock& lock = *g_pUIHandler->GetUIItemLock();
    ClickIn(client, lock, "Button_0");
    for (size_t i = 0; i < passwords.size(); ++i)
    {
        if (i > 0)
            client.Press(TestClient::Key::Tab);
        client.Type(passwords[i]);
    }
    // The password window is the newest child of the lock window. Both have a Button_0, so the
    // button has to be looked up in the right one.
    ClickIn(client, *lock.GetChildren().back(), "Button_0");
}

void LockASword(PlayingClient& client)
{
    const CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    const auto isLocked = [] { return g_pMyPlayer->GetInvenItem(kSwordSlot)->state == ItemState::Locked; };
    ClickIn(client, bag, "Button_8");
    client.Click(InBag(kSwordSlot), MouseButton::Right);
    Confirm(client, {"wolf7", "wolf7"});
    EXPECT_TRUE(isLocked());

    ClickIn(client, bag, "Button_8");
    ClickIn(client, *g_pUIHandler->GetUIItemLock(), "Button_4");
    client.Shot("item-lock");
    // A wrong password must leave the sword locked and the lock window open, as the next Confirm
    // starts from that window. The right one unlocks the sword and closes the window.
    Confirm(client, {"wolf8"});
    EXPECT_TRUE(isLocked());
    Confirm(client, {"wolf7"});
    EXPECT_FALSE(isLocked() || g_pUIHandler->IsAnyVisible<CUIItemLock>());
}

void ThrowItAwayAndTakeItBack(PlayingClient& client)
{
    CUIWasteBasket& basket = *g_pUIHandler->GetUIWasteBasket();
    const int64_t money = g_pMyPlayer->m_llMoney;
    ClickIn(client, *g_pUIHandler->GetInventory(), "Button_6");
    client.Click(InBag(kSwordSlot), MouseButton::Right);
    client.Click("Button_OK");
    client.Frames(2);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kSwordSlot));

    client.Click(CellOf(basket, "area_trash", 0, 6, 38), MouseButton::Right);
    client.Click("Button_OK");
    client.Frames(2);
    // The sword returns to slot 11, not to its old slot 15. Taking it back costs the 1'000'000
    // checked below.
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(kPotionSlot));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kPotionSlot)->itemId, sample_item::kSword);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 1'000'000);
}

TEST(Journey, ShopsStoring)
{
    stand_in::Character character = stand_in::Veteran();
    character.items[kSwordSlot] = {sample_item::kSword};
    PlayingClient client(TestClient::Screen::Real, {}, std::move(character));
    UseTheStorehouse(client);
    LockASword(client);
    ThrowItAwayAndTakeItBack(client);
}
}  // namespace
