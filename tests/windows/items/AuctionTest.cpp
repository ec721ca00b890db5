/*
 * Drives the auction window of a test world with raw reply bodies and clicks, then compares the
 * bytes it sends and the words its rows show. The fixture opens the window and drops the request
 * this causes, so a test's first reply answers that opening search. Only one search is under way
 * at a time, which is why clicks and replies alternate. The last test replaces the scripted
 * replies with Auctioneer, a small server that keeps its own record of bag, offers and prices.
 * Random steps are played against it, and both sides are compared whenever no reply is waiting.
 */
#include "data/Texts.h"
#include "tests/support/AuctionBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerClock.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <deque>
#include <map>
#include <random>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace
{
class Auction : public testing::Test
{
protected:
    Auction()
    {
        g_pMyPlayer->m_llMoney = 1'000'000;
        g_ServerClock.Set({.year = 2026, .month = 12, .day = 26});
        // Showing the window sends a search at once. The request is dropped below, but the window
        // still waits for its reply.
        house.SetVisible(true);
        world.TakeRequests();
    }

    // The body starts at the sub-code, without the 3D that requests begin with.
    void Receive(const Bytes& body)
    {
        ByteReader in(body);
        house.OnAuctionPacket(in);
        world.Frames();
    }

    // What a row says, from its first cell to its last; hidden cells are left out.
    std::string Row(int number)
    {
        const CJ8UIBase& row = *house.GetChildByID("base_item_" + std::to_string(number));
        std::string text;
        // A hidden row ends the loop at once and gives an empty string, which is how the tests see
        // that a row is unused.
        for (int cell = 0; row.IsVisible() && cell < 8; ++cell)
            if (const auto* words = row.GetChildByID<CJ8UIString>("sz_" + std::to_string(cell));
                words->IsVisible())
                text += (text.empty() ? "" : "|") + words->GetString();
        return text;
    }

    void Press(int row)
    {
        world.Click(*house.GetChildByID("base_item_" + std::to_string(row))->GetChildByID("btn_decision"));
    }

    // The empty page settles the search that opening began, and only then is the tab changed. The
    // request for the own offers is dropped too, so a test starts with none.
    void OpenSales(const std::vector<AuctionOffer>& offers)
    {
        Receive(FoundPage({}));
        world.Click("btn_tab_1");
        Receive(OwnOffers(offers));
        world.TakeRequests();
    }

    std::string ShownText(std::string_view id) { return house.GetChildByID<CJ8UIString>(id)->GetString(); }

    // Must stay above the house: members are set up in this order, and the house is fetched
    // through the handler.
    TestWorld world;
    CUIAuctionHouse& house = *g_pUIHandler->GetUIAuctionHouse();
};

TEST_F(Auction, LimitsWhatIsTyped)
{
    // Both ends stay within 0 and 30, and text that is no usable number counts as an empty field.
    // So "40" becomes 30, while twenty nines leave the lowest at 0 instead of pushing it to 30.
    const struct
    {
        std::string_view lowest;
        std::string_view highest;
        int64_t from;
        int64_t to;
    } cases[] = {
        {"", "", 0, 30},      {"5", "40", 5, 30},
        {"12", "10", 12, 12}, {"99999999999999999999", "99999999999999999999", 0, 30},
        {"x", "-1", 0, 30},
    };
    for (const auto& typed : cases)
    {
        AuctionRange range(30);
        range.TypeLowest(typed.lowest);
        range.TypeHighest(typed.highest);
        EXPECT_EQ(range.GetLowest(), typed.from) << typed.lowest;
        EXPECT_EQ(range.GetHighest(), typed.to) << typed.highest;
    }

    // Whichever end is typed last gives way. In the table 12 comes first and a highest of 10 is
    // raised to it; here 10 comes first and the lowest is cut down to it.
    AuctionRange range(30);
    range.TypeHighest("10");
    range.TypeLowest("12");
    EXPECT_EQ(range.GetLowest(), 10);
}

TEST_F(Auction, CountsFeesAndDays)
{
    // The fee is a hundredth, rounded down but at least 1: 150 gives 1, and so does 5. A price of
    // 0 gives -1 instead of a fee. At 10,000,000,000 a hundredth would be 100,000,000, yet only
    // 50,000,000 is due.
    for (const auto& [price, fee] : std::initializer_list<std::pair<int64_t, int64_t>>{
             {0, -1}, {5, 1}, {150, 1}, {1000, 10}, {10'000'000'000, 50'000'000}})
        EXPECT_EQ(AuctionFee(price), fee);

    // The last day itself still counts as 1, so 0 is left for a date that cannot be read. From 28
    // February 2028 to 1 March is 2 days because of the leap day.
    const struct
    {
        ServerTime today;
        std::string_view end;
        int days;
    } cases[] = {
        {{2026, 4, 30}, "2026-05-03", 3}, {{2026, 12, 26}, "2026-12-26", 1}, {{2026, 5, 4}, "2026-05-10", 6},
        {{2028, 2, 28}, "2028-03-01", 2}, {{2026, 5, 4}, "soon", 0},
    };
    for (const auto& sale : cases)
    {
        g_ServerClock.Set(sale.today);
        EXPECT_EQ(CountDaysLeft(sale.end), sale.days);
    }
}

TEST_F(Auction, SearchesSortsAndTurnsPages)
{
    // Builds the whole search request: group and kind, the name behind its length, upgrades from 0
    // to 30 (1E), prices from 0 to 50,000,000,000 (low byte first), then order and page. Going
    // through Hex and back to text drops the spaces and turns quoted letters into bytes, the form
    // in which TakeRequests gives them.
    const auto request = [](std::string_view group, std::string_view name, std::string_view order,
                            std::string_view page) {
        return ToHex(Hex("3D 00" + std::string(group) + std::string(name) +
                         "00 1E 0000000000000000 00743BA40B000000" + std::string(order) + std::string(page) +
                         "00 00"));
    };
    // Found offers fill the rows from 1, so row 0 stays hidden here, unlike in the list of own
    // sales. The 7 pelts for 700 come to 100 each.
    Receive(FoundPage({{1, kSword, 100}, {2, kPelt, 700, 7}}, 5));
    EXPECT_EQ(Row(0), "");
    EXPECT_EQ(Row(2), "Wolf Pelt|Seller: Daon|7 pc.|4 d|700 coins|Each 100 coins");
    EXPECT_EQ(ShownText("sz_page_2"), "3");

    // Page buttons and requests count from 0, the labels from 1.
    world.Click("btn_page_1");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "00", "0100", "01000000")));
    world.Click("btn_search");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "one at a time";
    Receive(FoundPage({{3, kRuby, 5}}, 5));
    EXPECT_EQ(ShownText("sz_page_0"), "1");

    world.Click(*house.GetChildByID("base_itemtitle")->GetChildByID("sz_0"));
    // The order is a signed column number: 0100 is 1 and FFFF is -1, the same column the other way
    // round. Sorting keeps the page.
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "00", "FFFF", "01000000")));
    // The request above gets no reply. After this time the window no longer waits for one, and a
    // new search can go out.
    world.RunFor(5.1);
    world.Click(*house.GetChildByID("base_search")->GetChildByID("sz_edit_0"));
    world.Type("ruby");
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "04'ruby'", "0100", "00000000")));

    // Such a page is refused as a whole, not cut to fit.
    Receive(FoundPage(std::vector<AuctionOffer>(21, {1, kSword, 1})));
    EXPECT_EQ(Row(1), "") << "no page has so many";
    EXPECT_EQ(ShownText("sz_msg"), GetUIString(870));

    Receive(FoundPage({{3, kRuby, 5}}, 2));
    world.Click("btn_page_1");
    Receive(FoundPage({{4, kFox, 5}}, 2));
    Receive(Hex("02 0A00 04000000"));
    world.TakeRequests();
    world.Click("btn_page_0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "04'ruby'", "0100", "00000000")))
        << "the last of a page has been bought";

    Receive(FoundPage({{3, kRuby, 5}}, 2));
    world.Click("btn_page_1");
    Receive(FoundPage({{4, kFox, 5}}, 2));
    world.TakeRequests();
    const CJ8UIBase& upgrades = *house.GetChildByID("base_itemtitle")->GetChildByID("sz_1");
    world.Click(upgrades);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "04'ruby'", "0200", "01000000")));
    Receive(FoundPage({{4, kFox, 5}}, 2));
    // The letter is added to "ruby" without Enter, so the click on the title sends a name that the
    // shown pages do not belong to. It turns the order to -2 as usual, but goes back to page 0.
    world.Click(*house.GetChildByID("base_search")->GetChildByID("sz_edit_0"));
    world.Type("s");
    world.Click(upgrades);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(request("0000 0000", "05'rubys'", "FEFF", "00000000")))
        << "another search has other pages";
}

// A click on a closed group opens it, and another one searches it; its kinds follow it in the request.
TEST_F(Auction, SearchesACategory)
{
    Receive(FoundPage({}));
    const Point tree = house.GetChildByID("treeview")->GetPos();
    // Clicks the middle of a row, rows being 18 high, and returns the group and kind from the
    // request, or nothing if none was sent. The reply follows at once, as an open search would
    // hold back the next click.
    const auto clickRow = [&](int row) {
        world.Click(tree + Point{40, 18 * row + 9});
        const std::vector<std::string> sent = world.TakeRequests();
        Receive(FoundPage({}));
        return sent.empty() ? "" : sent.front().substr(4, 8);
    };
    // Row 2 only opens here, which puts its kinds below it. Row 4 is then its second kind, hence
    // group 2 and kind 2.
    EXPECT_EQ(clickRow(2), "");
    EXPECT_EQ(clickRow(4), "02000200");
    EXPECT_EQ(clickRow(4), "") << "that is shown already";
    EXPECT_EQ(clickRow(2), "02000000");

    // One that is clicked during a search has its turn.
    for (const int row : {0, 2, 4})
        world.Click(tree + Point{40, 18 * row + 9});
    // Only the first click is sent. Of the two made while it waits, the later one replaces the
    // earlier, so a single request follows the reply.
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("3D0000000000")));
    Receive(FoundPage({}));
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("3D0002000200")));
    Receive(FoundPage({}));

    world.Click(*house.GetChildByID("base_search")->GetChildByID("sz_edit_0"));
    world.Type("ruby");
    world.Click(tree + Point{40, 9});
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("3D00000000000472756279"))) << "without Enter";

    // The search for "ruby" is still unanswered, so this click waits for the reply that clickRow
    // gives and is sent after it. The window thus closes in the middle of a search, and must
    // search afresh when shown again.
    clickRow(4);
    house.SetVisible(false);
    world.TakeRequests();
    house.SetVisible(true);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("3D0000000000"))) << "each visit begins anew";
}

TEST_F(Auction, AnEmptyFieldTakesJustWhatIsTyped)
{
    Receive(FoundPage({}));
    const auto type = [this](int field, const char* text) {
        world.Click(*house.GetChildByID("base_search")->GetChildByID(fmt::format("sz_edit_{}", field)));
        world.Type(text);
    };
    // Field 4 is typed into twice, and the "0" joins the "300" to make 3000, sent as B80B.
    for (const auto& [field, text] : {std::pair{1, "2"}, {2, "5"}, {3, "100"}, {4, "300"}, {4, "0"}})
        type(field, text);
    world.Click("btn_search");
    EXPECT_THAT(world.TakeRequests(),
                ElementsAre(ToHex(Hex("3D 00 0000 0000 00 02 05 6400000000000000 B80B000000000000 0100"
                                      "00000000 00 00"))));
}

TEST_F(Auction, BuysWhatWasAskedAboutWhateverTheListShowsByThen)
{
    // The fixture's player has 1,000,000 coins, so the fox at 2,000,000 brings up no question.
    Receive(FoundPage({{1, kSword, 100}, {2, kPelt, 700, 7}, {3, kFox, 2'000'000}}));
    Press(3);
    EXPECT_EQ(world.MessageBoxText(), "") << "too dear";
    Press(2);
    EXPECT_EQ(world.MessageBoxText(), "Do you want to buy [Wolf Pelt] for [700 coins]?");

    // Row 2 now holds the ruby, and the pelt has moved to row 3. The request must still name offer
    // 2, so the answer goes by id and not by row.
    Receive(FoundPage({{9, kFox, 1}, {8, kRuby, 1}, {2, kPelt, 700, 7}}));
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("3D 02 02000000 1400000000000000 F4010000"))));
    Receive(Hex("02 0A00 02000000"));
    EXPECT_EQ(Row(3), "");
    EXPECT_THAT(Row(1), testing::StartsWith("Red Fox"));

    // The question is about offer 9, which the next page no longer has.
    Press(1);
    Receive(FoundPage({{8, kRuby, 1}}));
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "somebody else has bought it";

    for (const std::string_view leave : {"btn_tab_1", "btn_close"})
    {
        world.Click("btn_tab_0");
        Receive(FoundPage({{8, kRuby, 1}}));
        Press(1);
        EXPECT_NE(world.MessageBoxText(), "");
        world.Click(leave);
        EXPECT_EQ(world.MessageBoxText(), "") << "it has nothing left to be about";
        // This page arrives after the player has left: first on the other tab, then with the
        // window closed.
        Receive(FoundPage({}));
    }
}

TEST_F(Auction, ListsTheOwnSales)
{
    // An item the client does not know gets no row, but it still counts among the 6 of 10 sales.
    constexpr int32_t kUnknownItem = 999'999;
    OpenSales({{1, kPelt, 700, 7, 2},
               {2, kPotion, 100, 1, 1},
               {3, kUnknownItem, 999},
               {4, kPotion, 900, 1, 1},
               {5, kSabre, 500, 1, 0, {1, 1, 1}},
               {6, kCharm, 400, 110}});
    // Sales still running come first, then the sold ones, then those whose time is up; in each
    // pair here the dearer one leads. The three single upgrades add up to [+3]. The charm's 110 is
    // shown as minutes, not pieces. The pelt's 7 coins are its fee, a hundredth of 700.
    EXPECT_EQ(Row(0), "[+3]Golden Sabre|1 pc.|4 d|500 coins|Each 500 coins");
    EXPECT_EQ(Row(1), "Paper Charm|1 pc.|4 d|400 coins|Each 400 coins|Time : 110 min ");
    EXPECT_EQ(Row(2), "Red Potion|900 coins|Sold");
    EXPECT_EQ(Row(3), "Red Potion|100 coins|Sold");
    EXPECT_EQ(Row(4), "Wolf Pelt|Fee returned|7 coins|No time left");
    EXPECT_EQ(ShownText("sz_itemnum"), " 6 / 10 ");

    // Sends a count of 1, then status 2, id 1 and the price 700. The reply carries 00 in place of
    // the status, and the row goes all the same.
    Press(4);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("3D 04 01 02 01000000 BC02000000000000"))));
    Receive(Hex("04 0A00 01 00 01000000"));
    EXPECT_EQ(Row(4), "");

    // Collects both sold potions in one request, in the order of their rows.
    house.ReceiveMessage(house.GetChildByID("btn_collection"), UIMessage::Click);
    EXPECT_THAT(
        world.TakeRequests(),
        ElementsAre(ToHex(Hex("3D 04 02 01 04000000 8403000000000000 01 02000000 6400000000000000"))));
}

TEST_F(Auction, OffersAnItemOfTheBag)
{
    constexpr int kSlot = 12;
    for (const int slot : {kSlot, kSlot + 1})
        g_pMyPlayer->AddInvenItem(ItemAt(slot, kPotion, 5));
    g_pMyPlayer->AddInvenItem(ItemAt(kSlot + 2, kKey));
    OpenSales({});
    const auto text = [this](std::string_view id) {
        return house.GetChildByID("base_register")->GetChildByID<CJ8UIString>(id)->GetString();
    };
    const auto offer = [&] { world.Click(*house.GetChildByID("base_register")->GetChildByID("btn_3")); };

    house.PlaceItemForSale(*OwnIconAt(kSlot + 2));
    EXPECT_FALSE(OwnIconAt(kSlot + 2)->IsDisabled()) << "it must stay in the bag";
    g_pMsgBox->Close(BoxAnswer::Ok);
    house.PlaceItemForSale(*OwnIconAt(kSlot));
    EXPECT_TRUE(OwnIconAt(kSlot)->IsDisabled());
    offer();
    EXPECT_EQ(world.MessageBoxText(), "") << "it has no price yet";

    house.SetPrice(1000);
    EXPECT_EQ(text("sz_commision"), "10 coins");
    offer();
    // The pile changes while the question is open, so the answer must not sell six at the price
    // set for five.
    g_pMyPlayer->UpdateInvenItem(ItemAt(kSlot, kPotion, 6));
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the price was for five";
    g_pMyPlayer->UpdateInvenItem(ItemAt(kSlot, kPotion, 5));
    offer();
    // The slot is looked up when the answer comes, not when the question is asked: the request
    // names slot 16 (10), where the potions are now.
    g_pMyPlayer->MoveInvenItem(kSlot, kSlot + 4);
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex("3D 01 1000 E803000000000000 00"))));
    g_pMyPlayer->MoveInvenItem(kSlot + 4, kSlot);

    // Offer 7 at 1000 coins, item 3001, five pieces: the row shows 200 each. The reply frees the
    // icon but does not take the item out of the bag.
    Receive(ByteWriter()
                .Append(Hex("01 0A00 00 07000000 E803000000000000 0000000000000000 B90B0000 00 00 0500"))
                .Zeros(34)
                .Data());
    EXPECT_EQ(Row(0), "Red Potion|5 pc.|3 d|1,000 coins|Each 200 coins");
    EXPECT_FALSE(OwnIconAt(kSlot)->IsDisabled());
    offer();
    EXPECT_EQ(world.MessageBoxText(), "") << "the panel is empty";

    // The last price is kept for the same kind of item; the sword below clears both price and fee.
    house.PlaceItemForSale(*OwnIconAt(kSlot + 1));
    EXPECT_EQ(text("sz_sale"), "1,000 coins") << "for another of the same";
    g_pMyPlayer->AddInvenItem(ItemAt(kSlot + 3, kSword));
    house.PlaceItemForSale(*OwnIconAt(kSlot + 3));
    EXPECT_EQ(text("sz_sale") + text("sz_commision"), "");

    house.SetVisible(false);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("3D05"));
    EXPECT_FALSE(OwnIconAt(kSlot + 3)->IsDisabled());
}

// The other end of the wire. It answers late, refuses now and then, and says some things twice. Every offer
// has a price of its own, by which a question can be told from another.
class Auctioneer
{
public:
    explicit Auctioneer(std::minstd_rand& random) : m_random(random)
    {
        for (int i = 0; i < 40; ++i)
            Offer(others, i % 3 ? kPelt : kSword);
    }

    void Take(const Bytes& request, const std::string& lastQuestion)
    {
        ByteReader in(request);
        in.Skip(1);
        const uint8_t sub = in.U8();
        // Four in five are granted. The list of own sales ignores this and is always given; other
        // sub-codes, such as the 05 sent on closing, get no reply.
        const bool accepted = OneOf(5) > 0;
        switch (sub)
        {
        case 0: return Say(accepted ? FoundPage(List(others, 12)) : Refusal(sub));
        case 1:
        {
            const int slot = in.U16();
            const int64_t price = in.I64();
            EXPECT_THAT(lastQuestion, testing::HasSubstr("[" + FormatMoney(price) + "]"));
            if (!accepted || !bag.contains(slot))
                return Say(Refusal(sub));
            // The item leaves the server's bag at once, so a second request for the same slot is
            // refused. The player's bag loses it later, by way of leaving.
            const AuctionOffer offer = Offer(own, bag.extract(slot).mapped(), price);
            leaving.push_back(slot);
            return Say(ByteWriter()
                           .U8(sub)
                           .U16(10)
                           .U8(0)
                           .I32(offer.id)
                           .I64(price)
                           .I64(0)
                           .I32(offer.itemId)
                           .U16(0)
                           .U16(1)
                           .Zeros(34)
                           .Data());
        }
        case 2:
        {
            // Prices are kept after a sale, so this lookup also works for an offer that is already
            // gone.
            const int32_t id = in.I32();
            EXPECT_THAT(lastQuestion, testing::HasSubstr("[" + FormatMoney(prices.at(id)) + "]"));
            EXPECT_EQ(in.I64(), id * 10);
            // Erasing gives 0 for an offer bought before, which keeps it from being counted twice.
            bought += accepted ? others.erase(id) : 0;
            return Say(accepted ? ByteWriter().U8(sub).U16(10).I32(id).Data() : Refusal(sub));
        }
        case 3: return Say(OwnOffers(List(own, own.size())));
        case 4: return Collect(in, accepted);
        }
    }

    // Some of the player's things are bought, or their time is up.
    void EndSales()
    {
        // The client is not told; it finds out with its next list of own sales.
        for (auto& [id, offer] : own)
            if (offer.status == 0 && OneOf(2) == 0)
                offer.status = static_cast<uint8_t>(1 + OneOf(2));
    }

    int OneOf(size_t count) { return static_cast<int>(m_random() % count); }

    std::map<int32_t, AuctionOffer> others;
    std::map<int32_t, AuctionOffer> own;
    std::map<int32_t, int64_t> prices;  // of all that were ever offered
    std::map<int, int32_t> bag;
    std::vector<int> leaving;  // slots of the bag whose items have gone on sale
    std::deque<Bytes> replies;
    size_t bought = 0;
    size_t collected = 0;

private:
    static Bytes Refusal(uint8_t sub) { return ByteWriter().U8(sub).U16(50030).Data(); }

    // Goes by rising id, so once an offer is bought, the next one moves into the list.
    static std::vector<AuctionOffer> List(const std::map<int32_t, AuctionOffer>& offers, size_t most)
    {
        std::vector<AuctionOffer> list;
        for (const auto& [id, offer] : offers)
            if (list.size() < most)
                list.push_back(offer);
        return list;
    }

    // A price of 0 asks for 1000 plus the id, so offer 7 costs 1007. Ids run on through both lists
    // and are not used again.
    AuctionOffer Offer(std::map<int32_t, AuctionOffer>& list, int32_t itemId, int64_t price = 0)
    {
        const int32_t id = ++m_lastId;
        prices[id] = price ? price : 1000 + id;
        return list[id] = {id, itemId, prices[id]};
    }

    void Collect(ByteReader& in, bool accepted)
    {
        ByteWriter reply = ByteWriter().U8(4).U16(10);
        const uint8_t count = in.U8();
        reply.U8(count);
        for (int i = 0; i < count; ++i)
        {
            const uint8_t status = in.U8();
            const int32_t id = in.I32();
            EXPECT_EQ(in.I64(), prices.at(id));
            // The check with contains must come first, as own[id] would add an empty offer for an
            // unknown id. One bad entry turns the whole request into a refusal.
            accepted = accepted && own.contains(id) && own[id].status == status;
            reply.U8(status).I32(id);
            collected += accepted ? own.erase(id) : 0;
        }
        Say(accepted ? reply.Data() : Refusal(4));
    }

    void Say(const Bytes& reply)
    {
        replies.push_back(reply);
        if (OneOf(6) == 0)
            replies.push_back(reply);
    }

    std::minstd_rand& m_random;
    int32_t m_lastId = 0;
};

TEST_F(Auction, TradesOnlyWhatWasAskedAboutWhateverTheServerSaysAndWhen)
{
    // The fixed seed, shared with the server, makes each run play the same steps.
    std::minstd_rand random(20);
    Auctioneer server(random);
    for (int slot = 11; slot < 31; ++slot)
    {
        server.bag[slot] = slot % 2 ? kPelt : kSword;
        g_pMyPlayer->AddInvenItem(ItemAt(slot, server.bag[slot]));
    }

    std::string question;
    // An open question is dealt with before anything else, and a closed window is opened.
    // Otherwise 0 to 6 choose an action, and 7 to 9 press one of the first eight rows.
    const auto play = [&](int action) {
        if (g_pMsgBox->IsVisible())
        {
            // Has to be read before the box closes, because the server compares its price with the
            // request that follows.
            question = world.MessageBoxText();
            return g_pMsgBox->Close(server.OneOf(4) ? BoxAnswer::Ok : BoxAnswer::Cancel);
        }
        if (!house.IsVisible())
            return house.SetVisible(true);
        switch (action)
        {
        case 0: return server.OneOf(3) ? void() : house.SetVisible(false);
        case 1: return world.Click(server.OneOf(2) ? "btn_tab_0" : "btn_tab_1");
        case 2: return world.Click(*house.GetChildByID("base_search")->GetChildByID("btn_search"));
        case 3:
            if (const int slot = 11 + server.OneOf(20); OwnIconAt(slot))
                house.PlaceItemForSale(*OwnIconAt(slot));
            return;
        case 4: return house.SetPrice(5000 + server.OneOf(1000));
        case 5: return world.Click(*house.GetChildByID("base_register")->GetChildByID("btn_3"));
        case 6: return server.EndSales();
        default: return Press(server.OneOf(8));
        }
    };

    for (int step = 0; step < 1000; ++step)
    {
        play(server.OneOf(10));
        // One step in twenty takes 6 seconds, long enough for the wait for a reply to run out.
        world.GetClock().Advance(server.OneOf(20) ? 0.2 : 6);
        for (const std::string& request : world.TakeRequests())
            server.Take(Hex(request), question);
        for (int late = server.OneOf(4); late > 0 && !server.replies.empty(); --late)
        {
            Receive(server.replies.front());
            server.replies.pop_front();
        }
        // While replies are under way the two sides may rightly differ, so they are compared only
        // when none is left.
        if (!server.replies.empty())
            continue;
        // Exchange empties the list while handing it over, so no slot is cleared twice.
        for (const int slot : std::exchange(server.leaving, {}))
            g_pMyPlayer->DeleteInvenItem(slot);
        for (int slot = 11; slot < 31; ++slot)
        {
            ASSERT_EQ(g_pMyPlayer->GetInvenItem(slot) != nullptr, server.bag.contains(slot)) << step;
            ASSERT_FALSE(OwnIconAt(slot) && !house.IsVisible() && OwnIconAt(slot)->IsDisabled()) << step;
        }
        // The checks inside the server do not stop the test by themselves. This ends it at the
        // step where one has failed.
        ASSERT_FALSE(HasFailure()) << step;
    }
    // Guards against a run that passes only because hardly anything was traded.
    EXPECT_GT(server.bought, 5U);
    EXPECT_GT(server.collected, 3U);
}
}  // namespace
