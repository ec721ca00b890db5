#include "tests/support/PlayingClient.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/VisitedStall.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using platform::MouseButton;
using stand_in::Scene;

// What the merchant's answer leads to.
const stand_in::Body kOpenAuctionHouse = stand_in::Body(87).U8(66);

// The client shows what the server has: the money, and every item of the bag.
void ExpectSameBag(PlayingClient& client)
{
    // The wait lets the server's answers arrive; compared at once, the client could still show the
    // state before the last click.
    client.RunFor(0.3);
    const stand_in::Character& character = client.OnServer();
    EXPECT_EQ(g_pMyPlayer->m_llMoney, character.money);
    for (const int slot : item_slot::kFirstTab)
    {
        const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
        const auto kept = character.items.find(static_cast<uint16_t>(slot));
        // Presence is compared for each slot, empty ones too, so an item that only one side has is
        // reported. The contents are compared only when both sides have one.
        EXPECT_EQ(own != nullptr, kept != character.items.end()) << slot;
        if (own && kept != character.items.end())
        {
            EXPECT_TRUE(own->itemId == kept->second.id && own->count == kept->second.count) << slot;
        }
    }
}

// Enters the price on the on-screen keypad, one button for each digit: "70" clicks Button_7,
// Button_0 and then Button_Ok. The keypad must already be open.
void TypePrice(PlayingClient& client, std::string_view price)
{
    const CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    for (const char digit : price)
        client.Click(*keypad.GetChildByID(std::string("Button_") + digit));
    client.Click(*keypad.GetChildByID("Button_Ok"));
}

void BuyAndSellAtTheAuction(PlayingClient& client)
{
    CUIAuctionHouse& house = *g_pUIHandler->GetUIAuctionHouse();
    client.server.Send(kOpenAuctionHouse);
    ASSERT_TRUE(client.RunUntil([&] { return house.IsVisible(); }));
    client.RunFor(0.5);
    // Presses the decision button of one row. Some presses ask for confirmation and some do not,
    // so the box is answered only if it is there.
    const auto press = [&](std::string_view row) {
        client.Click(*house.GetChildByID(row)->GetChildByID("btn_decision"));
        if (g_pMsgBox->IsVisible())
            client.Click("Button_OK");
        ExpectSameBag(client);
    };

    client.Click(*house.GetChildByID("base_search")->GetChildByID("sz_edit_0"));
    client.Type("Potion");
    client.Press(platform::Key::Enter);
    client.RunFor(0.3);
    const int64_t money = g_pMyPlayer->m_llMoney;
    press("base_item_1");
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 22);

    client.Click("btn_tab_1");
    client.RunFor(0.3);
    house.PlaceItemForSale(*OwnIconAt(11));
    client.Click("btn_sale");
    TypePrice(client, "500");
    client.Click("btn_3");
    client.Click("Button_OK");
    ExpectSameBag(client);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(11), nullptr);

    client.RunFor(6);
    press("base_item_0");  // sold, though the list does not say so yet: it cannot be taken back
    // The failed attempt changes nothing: the money is 5 below what the purchase left, and the 500
    // of the sale has not come.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 22 - 5);
    // Choosing the tab again brings the list up to date, so the same button on the same row now
    // pays out. Starting from 1000, the money goes to 978, 973 and at last 1473.
    client.Click("btn_tab_1");
    client.RunFor(0.3);
    press("base_item_0");
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 22 - 5 + 500);
    client.Click("btn_close");
    EXPECT_FALSE(house.IsVisible());
}

void SellFromAStall(PlayingClient& client)
{
    CUIPersonShop& stall = *g_pUIHandler->GetUIPersonShop();
    const int64_t money = g_pMyPlayer->m_llMoney;
    client.Press(platform::Key::I);
    client.Click("Button_2");
    ASSERT_TRUE(client.RunUntil([&] { return stall.IsVisible(); }));
    // The item in slot 12 is untouched by the auction, which used slot 11. The right click offers
    // it and opens the keypad for its price.
    client.Click(*OwnIconAt(12), MouseButton::Right);
    TypePrice(client, "70");
    client.Click("Button_Start");
    ASSERT_TRUE(client.RunUntil([&] { return !stall.IsVisible(); })) << "Sora has bought all there is";
    ExpectSameBag(client);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money + 70);
}

void BuyAtAStall(PlayingClient& client)
{
    CUIPersonShop& stall = *g_pUIHandler->GetUIPersonShop();
    const int64_t money = g_pMyPlayer->m_llMoney;
    stall.VisitPlayer(Scene::kDaon);
    ASSERT_TRUE(client.RunUntil([&] { return stall.IsVisible(); }));
    client.Click(*stall.GetChildByID("Area_Inven0"));
    // The first click takes up the ware and this one puts it into the bag. With cells of 38
    // pixels, 54 is 38 + 16, which is the first column of the second row.
    client.Click(g_pUIHandler->GetInventory()->GetChildByID("Area_Base_0")->GetPos() + Point{16, 54});
    ExpectSameBag(client);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 140);
    client.Click("Button_Stop");
    ExpectSameBag(client);
}

// Drawing is slow, so the pictures have a short visit of their own.
void TakePictures()
{
    PlayingClient client(TestClient::Screen::Real);
    client.server.Send(kOpenAuctionHouse);
    client.RunFor(0.5);
    client.Shot("auction");
    g_pUIHandler->GetUIAuctionHouse()->SetVisible(false);
    g_pUIHandler->GetUIPersonShop()->VisitPlayer(Scene::kDaon);
    client.RunFor(0.5);
    client.Shot("stall");
}
}  // namespace

TEST(Journey, ShopsAuction)
{
    {
        PlayingClient client;
        // A failed ASSERT leaves only the helper it stands in, so the later steps still run and
        // may fail as a consequence. Look at the first failure.
        BuyAndSellAtTheAuction(client);
        SellFromAStall(client);
        BuyAtAStall(client);
    }
    TakePictures();
}
