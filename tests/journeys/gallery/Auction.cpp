/*
 * Pictures the auction house and the stall windows, filled with sample goods. The auction lists
 * arrive as packet bodies through OnAuctionPacket, so the reading of packets is tested along with
 * the drawing. The stall gets its goods directly from a vector. Show hides a window after its
 * picture, which is why the house is made visible again before its second tab is clicked.
 */
#include "tests/journeys/gallery/Gallery.h"
#include "tests/support/AuctionBodies.h"
#include "tests/support/TestItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerClock.h"
#include "world/VisitedStall.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
// Feeds a packet body to the house as if it had been received, and reports an error if the reader
// has failed by the end, for instance on a body that is too short.
void Receive(CUIAuctionHouse& house, const Bytes& body)
{
    ByteReader in(body);
    house.OnAuctionPacket(in);
    EXPECT_FALSE(in.Failed());
}

TEST(Journey, GalleryOfAuctionsAndStalls)
{
    Gallery gallery;
    CMyPlayer me;
    CUIHandler windows;
    me.m_iLevel = 10;
    me.m_llMoney = 1'284'500;
    me.AddInvenItem(ItemAt(12, kSabre));
    g_ServerClock.Set({.year = 2026, .month = 12, .day = 26, .hour = 14});
    windows.GetUIClock();

    CUIAuctionHouse& house = *windows.GetUIAuctionHouse();
    house.SetVisible(true);
    Receive(house, FoundPage({{1, kSabre, 48'000'000'000, 1, 0, {1, 1, 1, 2}},
                              {2, kPotion, 700, 7},
                              {3, kCharm, 12'000, 110},
                              {4, 2002, 5'200},
                              {5, kFox, 3'000'000},
                              {6, kPelt, 99'900, 999},
                              {7, kRing, 123'456'789},
                              {8, kSpear, 900}},
                             5));
    gallery.Show("auction_search", house);

    house.SetVisible(true);
    gallery.Click("btn_tab_1");
    Receive(house, OwnOffers({{1, kSabre, 30'000'000, 1, 0},
                              {2, kCharm, 12'000, 110, 0},
                              {3, kPotion, 900, 9, 1},
                              {4, kPelt, 700, 70, 2}}));
    // Slot 12 holds the sabre added at the top of the test; without it there would be no item to
    // dereference.
    house.PlaceItemForSale(*CUIItemIcon::Create(*me.GetInvenItem(12), nullptr));
    house.SetPrice(24'000'000);
    gallery.Show("auction_sales", house);

    CUIPersonShop& stall = *windows.GetUIPersonShop();
    std::vector<ItemInstance> goods;
    for (const int32_t item : {kSabre, kPotion, kCharm, 2002, kFox, kPelt, kRing})
    {
        ItemInstance& good = goods.emplace_back(ItemAt(20, item, 25));
        // The size already counts the new item, so the seven goods get the slots 0 to 6.
        good.toSlot = static_cast<uint16_t>(goods.size() - 1);
        // For item 2002 the first three factors give 28'056'028, and the 64-bit last one raises
        // that to 56'168'168'056, a price too long for 32 bits.
        good.price = 7 * item * item * int64_t{item};
        good.options = {1, 1, 2};
    }
    g_VisitedStall.title = "Herbs and ores";
    stall.ShowGoods(goods);
    gallery.Show("stall_premium", stall);
    goods.resize(4);
    stall.ShowGoods(goods);
    gallery.Show("stall", stall);
    stall.OpenOwn(false);
    gallery.Show("stall_own", stall);
}
}  // namespace
