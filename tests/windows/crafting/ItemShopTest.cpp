#include "windows/crafting/UIItemShop.h"

#include "data/TableMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UITooltip.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <gmock/gmock.h>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int32_t kMerchant = 1002;
constexpr int kFirst = 11;
const std::string kRestOfRecord(68, '0');

class ItemShop : public testing::Test
{
protected:
    ItemShop()
    {
        world.AddNpc(20001, kMerchant, world.Near(2, 0), kNoCamp);
        SendTalk(20001);
        g_pLifeEntityMgr->SelectTarget(g_pMyPlayer->GetSID());  // while she speaks
        g_pMyPlayer->m_llMoney = 100'000;
        world.Receive("57 03 01 01000000");
        world.TakeRequests();
    }

    const CUIItemIcon* Find(int32_t itemId) const
    {
        for (const CJ8UIBase* child : shop.GetChildren())
            if (const auto* icon = dynamic_cast<const CUIItemIcon*>(child);
                icon && icon->IsVisible() && icon->item.itemId == itemId)
                return icon;
        return nullptr;
    }

    TestWorld world;
    CUIItemShop& shop = *g_pUIHandler->GetUIItemShop();
};
}  // namespace

TEST_F(ItemShop, SellsForMoneyIntoAnEmptySlot)
{
    shop.BuyItem(*Find(kSpear));
    world.DoubleClick(*world.Find("Button_OK"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5801EB0300000100020000000B00EA030000"));
    EXPECT_TRUE(shop.IsVisible()) << "the second press does not lead the player away";
    g_PendingItems = {};

    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 3));
    shop.BuyItem(*Find(kSpear), kFirst);
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "onto another item";
    g_pMyPlayer->m_llMoney = 1;
    shop.BuyItem(*Find(kSpear));
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "too little money";

    // A bag item that is dropped here is for sale.
    g_pUIHandler->PickUpItem(OwnIconAt(kFirst));
    world.Click(*Find(kSpear));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    EXPECT_FALSE(OwnIconAt(kFirst)->IsDisabled());
    g_pMyPlayer->UpdateInvenItem(ItemAt(kFirst, kPotion, 4));
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5802B90B000004000B00"))
        << "the reply will empty the slot, with what has been picked up meanwhile";
}

TEST_F(ItemShop, WhatIsBoughtInHasteDoesNotMeetInOneSlot)
{
    for (int i = 0; i < 2; ++i)
    {
        shop.BuyItem(*Find(kPotion));
        world.Click("Button_Ok");
    }
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5801B90B00000100010000000B00EA030000"));

    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion));
    g_PendingItems.buy.End();
    world.Click("Button_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5801B90B00000100010000000C00EA030000"));
}

TEST_F(ItemShop, ANumberIsForWhatItWasAskedFor)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 3));
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    bag.SetVisible(true);
    bag.ConfirmSell(*OwnIconAt(kFirst));
    shop.BuyItem(*Find(kPotion));
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "Enter would sell them";
    world.Press(platform::Key::Digit5);
    bag.ReceiveMessage(OwnIconAt(kFirst), UIMessage::IconRightPress);
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    world.Press(platform::Key::Digit2);
    world.Press(platform::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5801B90B00000200010000000C00EA030000")) << "not 52";
}

TEST_F(ItemShop, AQuestionNamesTheGoodsAndClosesWithTheShop)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 3));
    const std::pair<std::function<void()>, const char*> questions[] = {
        {[this] { shop.BuyItem(*Find(kSpear)); }, "Pay 900 coins for Tasselled Spear?"},
        {[] { g_pUIHandler->GetInventory()->ConfirmSell(*OwnIconAt(kFirst)); },
         "Take 30 coins for Red Potion?"},
    };
    for (const auto& [ask, text] : questions)
    {
        shop.SetVisible(true);
        ask();
        EXPECT_EQ(TestClient::MessageBoxText(), text);
        shop.SetVisible(false);
        EXPECT_EQ(TestClient::MessageBoxText(), "");
    }
}

TEST_F(ItemShop, GoodsOnThePointerAreNotTheItemInTheSameSlotOfTheBag)
{
    const int slot = Find(kSpear)->item.slot;
    g_pMyPlayer->AddInvenItem(ItemAt(slot, kPotion));
    world.Click(*Find(kSpear));
    g_pMyPlayer->DeleteInvenItem(slot);
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
}

TEST_F(ItemShop, GoodsInAnyCellAreComparedWithWhatIsWorn)
{
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, kSword));
    g_pTableMgr->shopPages.Find(1)->goods[item_slot::kWeapon].itemId = kSpear;
    shop.OpenShop(1);
    world.MoveMouse(shop.GetChildByID("Area_Shop")->GetPos() + Point{3 * 38 + 16, 16});
    EXPECT_TRUE(g_pUIHandler->GetJ8UITooltip()->IsVisible());
}

TEST_F(ItemShop, GivesBackWhatIsStillThereForTwiceItsPrice)
{
    world.Click("Button_Item_3");
    world.Click("Button_Item_1");
    world.Click("Button_Item_3");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("AF02")) << "the list is asked for once";

    const std::string sword = "E9030000 00 00 0100 0200" + kRestOfRecord;
    world.Receive("AF 02 01" + sword);
    world.Receive("AF 02 00");
    ASSERT_TRUE(Find(kSword));
    const auto price = GetBuyBackPrice(Find(kSword)->item);
    g_pMyPlayer->m_llMoney = price - 1;
    shop.AskBuyBack(*Find(kSword));
    EXPECT_EQ(TestClient::MessageBoxText(), "");

    g_pMyPlayer->m_llMoney = price;
    shop.AskBuyBack(*Find(kSword));
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("AF01E9030000020B00"));
    shop.AskBuyBack(*Find(kSword));
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "it would be given the same slot";
    world.Receive("AF 01 D107");

    // Since the question it has gone, or something else has come in its place.
    for (const auto& news :
         {std::string("AF 01 0A00 02"), "AF 02 01 EB030000 00 00 0100 0200" + kRestOfRecord,
          "AF 02 01 E9030000 00 A2 0100 0200" + kRestOfRecord})
    {
        world.Receive("AF 02 01" + sword);
        shop.AskBuyBack(*Find(kSword));
        world.Receive(news);
        world.Click("Button_OK");
        EXPECT_THAT(world.TakeRequests(), IsEmpty()) << news;
    }
}

// Something is picked up into the first free slot while the player is still being asked.
TEST_F(ItemShop, WhatThePlayerAgreesToGoesIntoASlotThatIsStillFree)
{
    constexpr int kStack = 20;
    const std::string sword = "E9030000 00 00 0100 0000" + kRestOfRecord;
    g_pMyPlayer->m_llMoney = 2'000'000;
    g_pMyPlayer->AddInvenItem(ItemAt(kStack, kPotion, 5));
    CUIWasteBasket& basket = *g_pUIHandler->GetUIWasteBasket();
    const struct
    {
        const char* what;
        std::function<void()> ask;
        const char* yes;
        const char* request;
    } cases[] = {
        {"one of the goods", [this] { shop.BuyItem(*Find(kSpear)); }, "Button_OK",
         "5801EB0300000100020000000C00EA030000"},
        {"goods by the piece", [this] { shop.BuyItem(*Find(kPotion)); }, "Button_Ok",
         "5801B90B00000100010000000C00EA030000"},
        {"a part of a stack",
         [] {
             g_pUIHandler->GetUICalculation()->Ask(Asker::Player, KeypadMode::Split,
                                                   g_pMyPlayer->GetInvenItem(kStack)->Towards(kFirst));
         },
         "Button_Ok", "590914000C000100"},
        {"what has been sold",
         [&] {
             world.Receive("AF 02 01" + sword);
             world.Click("Button_Item_3");
             world.TakeRequests();
             shop.AskBuyBack(*Find(kSword));
         },
         "Button_OK", "AF01E9030000000C00"},
        {"what has been thrown away",
         [&] {
             world.Receive("AF 04 01" + sword);
             basket.SetVisible(true);
             basket.ConfirmRestore(dynamic_cast<CUIItemIcon*>(basket.GetChildren().back()), 0);
         },
         "Button_OK", "AF03E9030000000C00"},
    };
    for (const auto& [what, ask, yes, request] : cases)
    {
        SCOPED_TRACE(what);
        ask();
        g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPelt));
        world.Click(yes);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(request));
        g_pMyPlayer->DeleteInvenItem(kFirst);
        g_PendingItems = {};
    }
}

TEST_F(ItemShop, AnotherPlayersGearIsShownAnewWithEachReply)
{
    const auto shown = [](int32_t itemId) {
        const auto& children = g_pUIHandler->GetUIOtherItemView()->GetChildren();
        return std::ranges::any_of(children, [itemId](const CJ8UIBase* child) {
            const auto* icon = dynamic_cast<const CUIItemIcon*>(child);
            return icon && icon->IsVisible() && icon->item.itemId == itemId;
        });
    };
    // A sword in the hand, a cap of the costume, and something in the bag, which has no place here.
    world.Receive("62 01 0A00 03 E9030000 00 00 0100 0300" + kRestOfRecord + "5D2B0000 00 00 0100 3301" +
                  kRestOfRecord + "B90B0000 00 00 0100 0B00" + kRestOfRecord);
    EXPECT_TRUE(shown(kSword) && !shown(11101) && !shown(kPotion));
    world.Click("image_onoff_0");
    EXPECT_TRUE(!shown(kSword) && shown(11101));

    world.Receive("62 01 0A00 01 EB030000 00 00 0100 0300" + kRestOfRecord);
    world.Click("image_onoff_1");
    EXPECT_TRUE(shown(kSpear) && !shown(kSword) && !shown(11101));
}
