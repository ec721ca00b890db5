/*
 * Fills the player's bag with gear, stacks and items in special states, then photographs the bag
 * and the second inventory. One slot counter runs through both loops, so adding gear to the first
 * moves the stacks of the second.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "tests/support/TestItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/SecondInventory.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
TEST(Journey, GalleryOfItems)
{
    Gallery gallery;
    CMyPlayer me;
    CUIHandler windows;
    me.m_iLevel = 10;
    me.m_llMoney = 1'284'500;

    int slot = 11;
    for (const int32_t gear :
         {kSword, kSabre, kSpear, kBorrowedSabre, kJerkin, 2002, 2101, 2201, kFox, 6002, 6101, kKey})
        me.AddInvenItem(ItemAt(slot++, gear));
    // The counter is 23 here, after twelve pieces of gear. The first stack goes to slot 25 with 1
    // * 1 * 3 = 3 items and to slot 67 with 250; the ninth goes to 33 with 243 and to 75.
    for (const int32_t stack : {kPotion, 3002, 3004, 3005, kPelt, 4002, 4003, kRuby, kJade})
    {
        me.AddInvenItem(ItemAt(slot + 2, stack, (slot - 22) * (slot - 22) * 3));
        me.AddInvenItem(ItemAt(slot++ + 44, stack, 250));
    }
    ItemInstance ring = ItemAt(39, kRing);
    ring.options[25] = 1;
    for (const ItemInstance& item :
         {ring, ItemAt(40, kTonic, 20, ItemState::Running), ItemAt(41, kCharm, 90, ItemState::Running),
          ItemAt(42, kSword, 1, ItemState::Locked), ItemAt(327, 3005, 2), ItemAt(80, kSpear)})
        me.AddInvenItem(item);
    gallery.RunFor(1);

    windows.GetInventory()->SetVisible(true);
    gallery.Show("bag", *windows.GetInventory());

    CUIChrInventory2& second = *windows.GetUIChrInventory2();
    g_SecondInventory.money = 250'000'000;
    second.SetVisible(true);
    gallery.Show("second_inventory", second);
}
}  // namespace
