/*
 * Photographs the windows for storing, locking and finding items, and then those for travelling,
 * stalls and charms. Each test loads the tables and builds its own player and windows. Items go
 * into the bag or storage at fixed slots, while guild and premium state is written to globals
 * before the windows are opened. Some windows are worked by clicks and typing, and the stalls are
 * filled from a packet body.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "base/ByteReader.h"
#include "data/TableMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "ui/J8UITooltip.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIHurtEffect.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIItemSearch.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIHandler.h"
#include "world/GuildStorehouse.h"
#include "world/OwnGuild.h"
#include "world/Premium.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
TEST(Journey, GalleryOfStoring)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    CUIHandler windows;
    const auto show = [&](std::string_view name, CJ8UIBase* window) {
        window->SetVisible(true);
        gallery.Show(name, *window);
    };

    CUIItemLock& lock = *windows.GetUIItemLock();
    // The click opens the popup as a child of the lock window, and the newest child is the last in
    // its list. It is therefore looked up only after the click and the typing.
    const auto showPopup = [&](std::string_view name, std::string_view button) {
        gallery.Click(button);
        gallery.Type("secret12");
        gallery.Show(name, *lock.GetChildren().back());
    };
    me.AddInvenItem(ItemAt(16, kSpear));
    lock.SetVisible(true);
    lock.TakeItem(*OwnIconAt(16));
    showPopup("item_lock_choose", "Button_0");
    // The five locked items take slots 11 to 15, next to the spear in 16. The first popup was
    // photographed before any of them was in the bag.
    for (int slot = 11; const int32_t locked : {kSword, kSabre, kJerkin, kFox, kPotion})
        me.AddInvenItem(ItemAt(slot++, locked, 1, ItemState::Locked));
    // The spear is handed over again, now that the bag holds locked items.
    lock.SetVisible(true);
    lock.TakeItem(*OwnIconAt(16));
    gallery.Click("Button_4");
    showPopup("item_lock_apply", "Button_0");
    showPopup("item_lock_change", "Button_3");
    gallery.Show("item_lock", lock);

    // The slot follows the jewel's number: 10001 goes to 397 and 10003 to 399. With 10004 left
    // out, slot 400 stays empty and 10005 goes to 401.
    for (const int32_t jewel : {10001, 10002, 10003, 10005})
        me.AddInvenItem(ItemAt(397 + jewel - 10001, jewel));
    show("item_search", windows.GetUIItemSearch());
    show("jewels", windows.GetUIJewel());

    CUIWasteBasket& basket = *windows.GetUIWasteBasket();
    // Slots 2 to 5 are left out, so the basket has a gap.
    basket.SetContents({ItemAt(0, kPelt, 12), ItemAt(1, kSword), ItemAt(6, kRuby, 3)});
    show("waste_basket", &basket);

    // The count is the slot plus one, so slot 0 gets one potion and slot 59 gets 60. Slot 7 alone
    // gets the spear.
    for (const int stored : {0, 1, 7, 59})
        me.AddStorageItem(ItemAt(stored, stored == 7 ? kSpear : kPotion, stored + 1));
    // More than 32 bits can hold, so the amount needs a 64-bit field and a wide label.
    g_GuildStorehouse.money = 48'000'000'000;
    show("storehouse", windows.GetUIMunpaInventory());
    // Position and guild are set before Open, which is given neither.
    me.m_iGuildPosition = 5;
    g_OwnGuild = {"White Peak", 2'500'000};
    windows.GetUIMunpaInvenRental()->Open();
    gallery.Show("storehouse_rental", *windows.GetUIMunpaInvenRental());
}

TEST(Journey, GalleryOfTravelling)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    CUIHandler windows;

    windows.GetUIMoveCash()->SetVisible(true);
    gallery.Click("String_Text1");
    gallery.Show("save_points", *windows.GetUIMoveCash());

    // The number of stalls, 12, low byte first. It must match the loop below.
    std::string stalls = "0C00";
    // Stalls 2, 5, 8 and 11 get the shorter record. The byte before each text is its length, 9 or
    // 0x1C = 28, and must change with the text.
    for (int i = 0; i < 12; ++i)
        stalls += i % 3 == 2 ? "6600 03 09 'Closed by'" : "6600 02 1C 'Everything for the long road'";
    const Bytes body = Hex(stalls);
    ByteReader in(body);
    windows.GetUIShopLIstCash()->OnShopListPacket(in);
    // Catches a body that does not match what the window reads, before a half filled list is
    // photographed.
    ASSERT_FALSE(in.Failed());
    gallery.Show("stalls", *windows.GetUIShopLIstCash());

    CUIPremiumItemDraw& draw = *windows.GetUIPremiumItemDraw();
    // The calls on the window pass no charms, so the global state has to be ready before them.
    g_Premium.charms = {{1}, {4}, {7}};
    g_Premium.activeCharm = 1;
    draw.SetActiveKind();
    draw.SetGoldPcState(30, "1500");
    // The points below are measured from the lower right corner of the window, so they move along
    // with it.
    const Point corner{draw.GetRegion().right, draw.GetRegion().bottom};
    gallery.Click(corner - Point{48, 16});
    g_Premium.teleports = true;
    windows.GetUIPremiumItemState()->SetVisible(true);
    // The frames after this let the windows notice where the mouse now rests.
    gallery.MoveMouse(corner - Point{16, 16});
    gallery.Frames();
    // An area of 240 by 148 reaching 8 below the corner, since more than the one window belongs in
    // the picture.
    gallery.Photograph("charms", {corner.x - 240, corner.y - 140, corner.x, corner.y + 8});

    windows.GetUIHurtEffect()->Start();
    gallery.Frames(2);
    gallery.Photograph("overheated", {0, 0, 400, 300});
}
}  // namespace
