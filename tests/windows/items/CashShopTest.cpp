/*
 * Checks the cash shop, and then the web pages and the form sent with them, by feeding packets as
 * hex text and comparing requests, message boxes and the bag. The fixture opens the shop with a
 * packet, as a server would, and drops the requests this causes. Tests then pick a tab and goods,
 * answer the question and hand in the delivery themselves. A random run checks that deliveries in
 * any order leave the bag as a simple map predicts.
 */
#include "base/ByteWriter.h"
#include "platform/Desktop.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "windows/items/PortalForm.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIWebPage.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <random>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int kPicks = 1;
constexpr int kClothes = 3;
constexpr int32_t kFeastCap = 11101;  // of which there are ten
constexpr int32_t kSilkCap = 11102;
constexpr int32_t kTicket = 10032;
// Two digits make a byte, so these are the 34 zero bytes that end an item record.
const std::string kRestOfRecord(68, '0');

class CashShop : public testing::Test
{
protected:
    static CUIZazaCashNew& Open(TestWorld& world)
    {
        world.Receive("64 01 0A00");
        world.TakeRequests();
        return *g_pUIHandler->GetUIZazaCashNew();
    }

    static bool IsPartShown(const CJ8UIBase& cell, std::string_view id)
    {
        return cell.GetChildByID(id)->IsVisible();
    }
    // The cell in the list that shows this name.
    const CJ8UIBase* FindCell(std::string_view name) const
    {
        // Goes two levels down, since the cells lie in panes. Children without a name text are
        // passed over, and null means that no cell has the name.
        for (const CJ8UIBase* pane : shop.GetChildren())
            for (const CJ8UIBase* cell : pane->GetChildren())
                if (const auto* text = cell->GetChildByID<CJ8UIString>("szname");
                    text && text->GetString() == name)
                    return cell;
        return nullptr;
    }

    // Must come before the shop, because Open uses it while the members are being set up.
    TestWorld world;
    CUIZazaCashNew& shop = Open(world);
};
}  // namespace

TEST_F(CashShop, BothBalancesTogetherPayForWhatWasAskedAbout)
{
    shop.SelectTabAndGoods(kClothes, kSilkCap);
    // The cap costs 3000, so 2999 is one gem short. Further down, 1000 and 2000 are just enough
    // together, though neither is alone.
    shop.SetBalances(2999, 0);
    world.Click("btn_purchase_1");
    EXPECT_THAT(TestClient::MessageBoxText(), testing::HasSubstr("not have enough gems"));
    world.Click("Button_Cancel");

    shop.SetBalances(1000, 2000);
    world.TakeRequests();
    world.Click("btn_purchase_1");
    EXPECT_EQ(TestClient::MessageBoxText(), "Pay 3000 gems for 1 x Silk Cap?");
    // Another tab and other goods are chosen while the question is open. The request must still be
    // for the Silk Cap, 11102 or 5E2B0000, as asked.
    shop.SelectTabAndGoods(kPicks, kTicket);
    world.TakeRequests();
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("64045E2B000001004701"));
    shop.SelectTabAndGoods(kClothes, kSilkCap);
    world.TakeRequests();
    world.Click("btn_purchase_1");
    world.Click("Button_OK");
    // The first cap is to go to slot 327 (4701) and has not arrived. That slot counts as taken, so
    // this one is sent for 328.
    EXPECT_THAT(world.TakeRequests(), ElementsAre(testing::EndsWith("4801"))) << "beside what is on its way";
    // Answers the second purchase while the first is still open. The last two numbers are the new
    // balances, 10,000 and 0, so a lack of gems cannot be what stops the purchase further down.
    world.Receive("64 04 0A00 5E2B0000 00 A1 0100 4801" + kRestOfRecord + "10270000 00000000");
    world.RunFor(1);
    EXPECT_EQ(TestClient::MessageBoxText(), "Thank you for your purchase.");
    world.Press(platform::Key::Enter);
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive()) << "that Enter was for the answer";

    // Fills the slots that deliveries go to.
    for (const int slot : item_slot::kQuickStrip)
        g_pMyPlayer->AddInvenItem(ItemAt(slot, sample_item::kPotion));
    world.Click("btn_purchase_1");
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "no room for a delivery";
}

TEST_F(CashShop, LimitedGoodsStayLimitedWhenTheyAreSoldOut)
{
    // With 0 no particular goods are picked. Showing the tab asks how many are left of the Feast
    // Cap (5D2B0000) and of nothing else on it.
    shop.SelectTabAndGoods(kClothes, 0);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("64145D2B0000"));
    world.Receive("64 14 0A00 5D2B0000 00000000");
    const CJ8UIBase* cell = FindCell("Feast Cap");
    ASSERT_TRUE(cell);
    EXPECT_TRUE(!IsPartShown(*cell, "sz_sell_1") && IsPartShown(*cell, "sz_sell_0"));

    // The stock must be asked for again even after a reply of 0. Otherwise the cap would stay
    // marked as sold out when, as here, four are back.
    shop.SelectTabAndGoods(kClothes, 0);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("64145D2B0000"));
    world.Receive("64 14 0A00 5D2B0000 04000000");
    EXPECT_TRUE(IsPartShown(*FindCell("Feast Cap"), "sz_sell_1"));
}

// The window is closed, another tab is open, or the reply comes twice.
TEST_F(CashShop, NoReplyAtAnyMomentDoublesOrLosesAnything)
{
    std::minstd_rand random(5);
    const auto oneOf = [&random](int count) {
        return static_cast<int>(random() % static_cast<unsigned>(count));
    };
    // The last one is an item the client does not know; its delivery must leave the slot empty.
    const std::array<int32_t, 4> kGoods{kFeastCap, kSilkCap, kTicket, 999'999};
    // What the bag should hold, by slot. It is compared after each event, not just at the end.
    std::map<int, int32_t> owned;
    for (int step = 0; step < 400; ++step)
    {
        const int event = oneOf(9);
        const int32_t itemId = kGoods.at(static_cast<size_t>(oneOf(4)));
        // Only four slots are used, so deliveries often meet a slot that is already full.
        const int slot = item_slot::kQuickStrip.first + oneOf(4);
        SCOPED_TRACE(testing::Message() << "step " << step << ", event " << event);
        const std::string item = ToHex(ByteWriter().I32(itemId).Data());
        if (event == 0)
            world.Receive(oneOf(2) ? "64 01 0A00" : "64 02 0A00");
        else if (event == 1)
            shop.SelectTabAndGoods(oneOf(10), itemId);
        else if (event == 2)
            world.Receive("64 14 0A00" + item + (oneOf(2) ? "00000000" : "03000000"));
        else if (event == 3)
            world.Receive(oneOf(2) ? "64 03 0A00 10270000 00000000" : "64 03 8017");
        else if (event < 6)
        {
            world.Receive("64 04 0A00" + item + "00 A1 0100" +
                          ToHex(ByteWriter().U16(static_cast<uint16_t>(slot)).Data()) + kRestOfRecord +
                          "10270000 00000000");
            // Keeps the first item if the slot is taken, so a repeated or later delivery must
            // neither replace nor add anything.
            if (itemId != kGoods.back())
                owned.try_emplace(slot, itemId);
        }
        else if (event == 6)
            world.Receive("64 04 8017");
        else if (event == 7 && shop.IsVisible() && TestClient::MessageBoxText().empty())
            world.Click("btn_purchase_0");
        else if (event == 8)
        {
            g_pMyPlayer->DeleteInvenItem(slot);
            owned.erase(slot);
        }

        for (const int strip : item_slot::kQuickStrip)
        {
            const ItemInstance* own = g_pMyPlayer->GetInvenItem(strip);
            const auto expected = owned.find(strip);
            ASSERT_EQ(own ? own->itemId : 0, expected == owned.end() ? 0 : expected->second);
        }
    }
}

// Without a window of the system's a page opens in the player's browser, and so without its form data.
TEST(WebPage, OpensOnlyWhereItsAddressIsSet)
{
    TestWorld world;
    std::vector<std::string> opened;
    // Collects the addresses instead of opening a browser.
    platform::SetWebAddressHook([&](std::string_view address) { opened.emplace_back(address); });
    CUIWebPage& window = *g_pUIHandler->GetUIWebPage();
    constexpr int kFirstLetter = 6;
    constexpr int kGuildBoard = 12;
    window.OpenEventPage(kFirstLetter);
    EXPECT_EQ(TestWorld::MessageBoxText(), "That page cannot be opened.");
    // The portal has no address yet, so neither this page nor the packet after it may open
    // anything.
    window.OpenEventPage(kGuildBoard);
    world.Receive("95 02 01 05 'feast'");
    EXPECT_FALSE(window.IsVisible());
    EXPECT_THAT(opened, IsEmpty());

    // The settings are written while the window already exists, so it has to read them when a page
    // is opened.
    CIniFile(kServerSettingsFile).SetString("WEB", "PORTAL", "https://portal.example/");
    CIniFile(kServerSettingsFile).SetString("WEB", "EVENT_1", "https://events.example/spring?letter=1");
    window.OpenEventPage(kFirstLetter);
    EXPECT_TRUE(window.IsVisible());
    world.Receive("95 02 01 05 'feast'");
    // The hook refers to a local vector and must be gone before that is.
    platform::SetWebAddressHook({});
    // The event's address comes out without its query, and the portal's with the path of the page
    // added.
    EXPECT_THAT(opened,
                ElementsAre("https://events.example/spring", "https://portal.example/ingame/if_ltxt.html"));

    constexpr int kGuildClosed = 4;
    window.SetVisible(false);
    // This page stays closed although both addresses are set by now.
    window.OpenEventPage(kGuildClosed);
    EXPECT_FALSE(window.IsVisible());
}

TEST(PortalForm, TellsWhoComesAndKeepsEachValueInOnePiece)
{
    PortalVisitor visitor{.account = "acc",
                          .webKey = "k7",
                          .character = "Tam9",
                          .serverGroup = 4,
                          .emptySlots = 12,
                          .serverAddress = "10.0.0.1",
                          .serverPort = 9000};
    // The group is sent counting from 1, so 4 becomes 5. The address becomes one number with its
    // first part in the lowest byte: 10 + 1 * 16,777,216 = 16,777,226.
    EXPECT_EQ(MakePortalForm(visitor, ""),
              "pomac=\vacc\vk7\v\v1\vPO,5,Tam9,0,12,NONE,,NONE,0,16777226,9000\v");

    // Signs that would split the form are escaped, and the percent sign too. A last part of 200
    // sets the top bit, so the address comes out as a negative 32-bit number.
    visitor.webKey = "a&b=+%";
    visitor.hasSecondEntitlement = true;
    visitor.serverAddress = "1.1.1.200";
    EXPECT_EQ(
        MakePortalForm(visitor, "KEY", "x&y"),
        "pomac=\vacc\va%26b=%2B%25\vKEY\v1\vPO,5,Tam9,0,12,NONE,KEY,NONE,2,-939458303,9000\v&poevent=x%26y");

    // Anything but four parts from 0 to 255 gives -1, even with just a space behind it.
    for (const char* address : {"", "game.example.org", "1.2.3", "1.2.3.4.5", "1.2.3.256", "1.2.3.4 "})
    {
        visitor.serverAddress = address;
        EXPECT_THAT(MakePortalForm(visitor, ""), testing::EndsWith(",-1,9000\v")) << address;
    }
}
