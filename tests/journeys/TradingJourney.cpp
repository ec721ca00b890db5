/*
 * Buys, sells and trades through the game's windows, and checks after each deal that client and
 * server agree on money and bag. Packets given to the client as hex text open a shop or a trade,
 * clicks and keys carry it out, and ExpectAgreement compares both sides. Where a test sets the
 * server's money by hand, it must tell the client the same sum, or that comparison would fail from
 * the start.
 */
#include "engine/character/J8CPart.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/PlayerBody.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace
{
using testing::HasSubstr;
using Button = TestClient::MouseButton;
using namespace sample_item;

// The sample character has his potions here, and the tests sell or offer them by clicking on this
// slot.
constexpr int kPotionSlot = stand_in::Character::kFirstBagSlot;

// Everything that the player owns is the same on both sides.
void ExpectAgreement(PlayingClient& client)
{
    // A few frames let the answer to the last deal arrive before anything is compared.
    client.Frames(3);
    const stand_in::Character& server = client.OnServer();
    EXPECT_EQ(g_pMyPlayer->m_llMoney, server.money);
    for (const int slot : item_slot::kBag)
    {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        const auto entry = server.items.find(static_cast<uint16_t>(slot));
        // A slot must be filled on both sides or empty on both. This has to be an ASSERT, because
        // the lines below dereference the item and the entry.
        ASSERT_EQ(item != nullptr, entry != server.items.end()) << slot;
        if (!item)
            continue;
        EXPECT_EQ(item->itemId, entry->second.id);
        EXPECT_EQ(item->count, entry->second.count);
        // An icon that is enabled again shows that the deal is over for this slot.
        EXPECT_FALSE(OwnIconAt(slot)->IsDisabled()) << slot;
    }
}

int CountOf(int32_t itemId)
{
    return CountItemById(itemId, false);
}

// Looks through the window's direct children for a visible icon of the item. It throws where it
// finds none, so callers can use the reference unchecked, and gtest reports the exception as a
// failure of the test.
const CJ8UIBase& IconOf(const CJ8UIBase& window, int32_t itemId)
{
    for (const CJ8UIBase* child : window.GetChildren())
        if (const auto* icon = dynamic_cast<const CUIItemIcon*>(child);
            icon && icon->IsVisible() && icon->item.itemId == itemId)
            return *icon;
    throw std::runtime_error("the window does not show the item");
}

void AcceptTradeWithSora(PlayingClient& client)
{
    client.Receive("53 01 0A00 6500");
    ASSERT_EQ(client.MessageBoxText(), "Sora wants to trade, or to share secrets. Do you accept?");
    // The box is answered by its number, which is that of the latest one, so no other box may open
    // between the question and this line.
    g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
    client.Frames(2);
}

TEST(Journey, CraftingShop)
{
    PlayingClient client(TestClient::Screen::Real);
    client.OnServer().money = 20'000;
    // Tells the client what was just set on the server: 20 4E with the low byte first is 0x4E20,
    // or 20,000.
    client.Receive("57 0B 204E000000000000");
    client.Receive("57 03 01 01000000");
    const CUIItemShop& shop = *g_pUIHandler->GetUIItemShop();
    ASSERT_TRUE(shop.IsVisible() && g_pUIHandler->GetInventory()->IsVisible());

    client.Click(IconOf(shop, kSpear), Button::Right);
    client.Click("Button_OK");
    ExpectAgreement(client);
    EXPECT_EQ(CountOf(kSpear), 1);

    // The player may own pelts already, so the purchase is measured against the count before it.
    const int pelts = CountOf(kPelt);
    client.Click(IconOf(shop, kPelt), Button::Right);  // asks for the count
    client.Press(TestClient::Key::Digit3);
    client.Press(TestClient::Key::Enter);
    ExpectAgreement(client);
    EXPECT_EQ(CountOf(kPelt), pelts + 3);

    // With the shop open, a right click on one's own item sells it, and here the whole stack goes.
    client.Click(*OwnIconAt(kPotionSlot), Button::Right);
    client.Click("Button_OK");
    ExpectAgreement(client);
    EXPECT_EQ(CountOf(kPotion), 0);

    // IconOf passes over hidden icons, so this page of the shop has to be opened before the
    // potions can be found.
    client.Click("Button_Item_3");
    client.Frames(2);
    client.Shot("npc-shop");
    client.Click(IconOf(shop, kPotion), Button::Right);
    client.Click("Button_OK");
    ExpectAgreement(client);
    // One purchase without a question for the count brings ten, and the sale above had left none.
    EXPECT_EQ(CountOf(kPotion), 10);
}

TEST(Journey, CraftingTrade)
{
    PlayingClient client(TestClient::Screen::Real);
    client.OnServer().money = 500;
    // F4 01 is 0x01F4, the same 500 that the server has.
    client.Receive("57 0B F401000000000000");
    const CUIItemExchange& trade = *g_pUIHandler->GetUIItemExchange();

    AcceptTradeWithSora(client);
    ASSERT_TRUE(trade.IsVisible());
    client.Click("Button_MyOK");  // nothing for nothing
    ExpectAgreement(client);
    EXPECT_FALSE(trade.IsVisible());

    AcceptTradeWithSora(client);
    client.Click(*OwnIconAt(kPotionSlot), Button::Right);
    client.Click("Button_MyMoney");
    client.Press(TestClient::Key::Digit7);
    client.Press(TestClient::Key::Enter);
    client.Frames(2);
    client.Shot("trade");
    client.Click("Button_MyOK");
    client.Frames(2);
    // This offer brings up one more box, and the trade is complete only after its answer.
    g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
    ExpectAgreement(client);
    // The 500 from the start less the 7 that were typed in as the offer.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 493);
    EXPECT_EQ(CountOf(kPotion), 3);  // hers, for ten
}

TEST(Journey, ShopsCash)
{
    PlayingClient client(TestClient::Screen::Real);
    g_pUIHandler->RequestCashShop();
    client.Frames(5);
    const CUIZazaCashNew* shop = g_pUIHandler->GetUIZazaCashNew();
    ASSERT_TRUE(shop && shop->IsVisible());

    client.Click("btn_menu_3");
    client.Click(shop->GetChildByID("area_view_0")->GetPos() + Point{80, 40});
    client.Click("btn_preview");
    client.Frames(2);
    client.Shot("cash-shop");
    client.Click("btn_purchase_1");
    client.Click("Button_OK");
    ExpectAgreement(client);
    // What was bought arrives in the first slot of the quick strip.
    const ItemInstance* bought = g_pMyPlayer->GetInvenItem(item_slot::kQuickStrip.first);
    ASSERT_TRUE(bought);
    EXPECT_EQ(bought->itemId, 11101);

    client.Click("Button_Center");  // the shop's thanks
    client.Click("btn_close");
    client.Frames(2);
    EXPECT_FALSE(shop->IsVisible());

    // It can be seen on the body as soon as it is worn, and no longer than that.
    const auto head = [] {
        // The name is copied into a string, so ownHead keeps its value when the part on the model
        // is replaced.
        return std::string(g_pMyPlayer->Model().GetPart(body_part::kHead)->GetFileName());
    };
    const std::string ownHead = head();
    // The second after each click gives the server's answer and the change of the model time to
    // happen before head() is read.
    const auto clickOn = [&](int slot) {
        client.Click(*OwnIconAt(slot), Button::Right);
        client.RunFor(1);
    };
    client.Press(TestClient::Key::I);
    // The item takes three steps: a right click in the strip, confirmed with Enter, brings it into
    // the bag, one in the bag puts it on, and one on the costume slot takes it off.
    clickOn(item_slot::kQuickStrip.first);
    client.Press(TestClient::Key::Enter);
    client.Frames(2);
    clickOn(FindSlotOfItem(11101, item_slot::kFirstTab));
    EXPECT_THAT(head(), HasSubstr("cap_feast"));
    clickOn(item_slot::kCostume.first);
    EXPECT_EQ(head(), ownHead);
}
}  // namespace
