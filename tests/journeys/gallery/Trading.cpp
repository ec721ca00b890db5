/*
 * Photographs the shop, a trade, another player's gear, the cash shop and the web pages.
 * TradingGallery supplies the tables, a scene camera, a player and a bag with items at fixed
 * slots. The tests then call the windows' own methods with the lists, sums and stock counts, and
 * take a picture after each state. Several windows are photographed twice, and are made visible
 * again in between.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "procedures/select/SelectStage.h"
#include "tests/support/TestItems.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/items/UIWebPage.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/items/UIZazaSaveCash.h"
#include "windows/shell/UIHandler.h"
#include "world/Trade.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
struct TradingGallery : Gallery
{
    TradingGallery()
    {
        g_pTableMgr->LoadGameTables(0);
        stage.SetMode(SelectMode::Select);  // a figure is drawn with some scene's camera
        stage.TickCamera();
        me.m_iClass = 53;
        me.m_iLevel = 45;
        me.m_llMoney = 50'000;
        me.SetName("Haneul");
        for (const ItemInstance& item :
             {ItemAt(2, kJerkin), ItemAt(3, kSword), ItemAt(11, kPotion, 20), ItemAt(12, kSabre)})
            me.AddInvenItem(item);
    }

    // Members are built in this order and destroyed in reverse, so the windows go before the
    // player, the characters and the stage.
    SelectStage stage;
    CLifeEntityMgr characters;
    CMyPlayer me;
    CUIHandler windows;
};

TEST(Journey, GalleryOfTrading)
{
    TradingGallery gallery;
    CUIItemShop& shop = *g_pUIHandler->GetUIItemShop();
    shop.OpenShop(1);
    shop.SetVisible(true);
    gallery.Show("shop", shop);
    // The list of sold items comes after the first picture, which therefore shows the shop without
    // it.
    const ItemInstance sold[] = {ItemAt(0, kSword), ItemAt(1, kPelt, 12)};
    shop.OnBuyBackList(sold);
    shop.SetVisible(true);
    gallery.Click("Button_Item_3");
    gallery.Show("shop_sold", shop);

    CUIItemExchange& trade = *g_pUIHandler->GetUIItemExchange();
    trade.SetVisible(true);
    // Each call on the trade window names a side by its SID. The next number serves as the
    // partner, for whom no character is created here.
    const int mySid = gallery.me.GetSID();
    // The potions and the sabre match what the fixture put into bag slots 11 and 12. The last
    // argument is the place in the trade, so the sabre leaves a gap after place 0.
    trade.AddItem(mySid, ItemAt(11, kPotion, 20), 0);
    trade.AddItem(mySid, ItemAt(12, kSabre), 7);
    trade.SetMoney(mySid, 1'250'000);
    trade.AddItem(mySid + 1, ItemAt(0, kRuby, 3), 0);
    trade.SetMoney(mySid + 1, 0);
    // Only the partner has locked, so the picture shows the two sides in different states.
    trade.SetLock(mySid + 1, true);
    gallery.Show("trade", trade);

    CUIOtherItemView& view = *g_pUIHandler->GetUIOtherItemView();
    view.SetOwnerName("Baram of Willow Gate");
    // The slot numbers are sparse and reach past 300, so the view must place each piece by its
    // slot and not by its order in the list.
    const ItemInstance worn[] = {ItemAt(0, 2101),  ItemAt(2, kJerkin), ItemAt(3, kSword),
                                 ItemAt(5, kRing), ItemAt(307, 11101), ItemAt(312, kCharm)};
    view.ShowItems(worn);
    gallery.Show("other_gear", view);
}

TEST(Journey, GalleryOfCashShop)
{
    TradingGallery gallery;
    // This window has to be created by its own call before the getter's result can be
    // dereferenced.
    g_pUIHandler->CreateUIZazaCashNew();
    CUIZazaCashNew& shop = *g_pUIHandler->GetUIZazaCashNew();
    shop.SetVisible(true);
    shop.SetBalances(20'000, 250);
    gallery.Frames(2);
    gallery.Show("cash_shop", shop);
    shop.SetVisible(true);
    shop.SelectTabAndGoods(3, 11101);
    // The stock count names the goods selected just before, so that it belongs to what is on view.
    shop.OnStockCount(11101, 7);
    gallery.Show("cash_shop_goods", shop);

    // Opened straight from its layout, not fetched from the handler like the other windows.
    gallery.Show("charge_page", gallery.Open<CUIZazaSaveCash>("UI\\ui_zeltsavecash.uif"));
    CUIWebPage& page = *g_pUIHandler->GetUIWebPage();
    page.OpenEventPage(0);  // none that it knows, so it goes on loading
    gallery.Show("web_page", page);
}
}  // namespace
