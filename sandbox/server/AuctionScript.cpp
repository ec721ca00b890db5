// The auction house. Daon's goods never run out, and whatever the player offers is sold a little later.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cctype>
#include <span>

namespace stand_in
{
namespace
{

// The first byte of each auction request, repeated in the reply. The values follow from the order,
// so a new one in the middle would shift those after it.
enum Sub : uint8_t
{
    kSearch,
    kRegister,
    kBuy,
    kOwnEntries,
    kCollect,
    kClose,
};

constexpr uint8_t kAuctionNews = 63;
constexpr uint16_t kOfferEnded = 6040;
constexpr size_t kPageSize = 20;
constexpr size_t kTextSize = 20;
constexpr int32_t kSeller = 5002;
constexpr double kSecondsToSale = 5;
constexpr uint8_t kRubyChip = 1;

struct Goods
{
    std::string_view name;
    uint16_t group;  // of the client's categories, like the next
    uint16_t subgroup;
    int32_t itemId;
    int64_t price;  // of one
};

// A sale's id follows from the position in this list, and GoodsOf finds a row by its itemId, which
// must therefore occur only once.
constexpr Goods kGoods[] = {
    {"Iron Sword", 1, 1, sample_item::kSword, 150},
    {"Leather Jerkin", 2, 2, sample_item::kJerkin, 320},
    {"Red Potion", 9, 1, sample_item::kPotion, 18},
    {"Blue Potion", 9, 1, sample_item::kManaPotion, 22},
    {"Golden Sabre", 1, 2, 1002, 21'000},
    {"Plate Armour", 2, 4, 2002, 4'900},
    {"Wolf Pelt", 11, 1, 4001, 14},
    {"Copper Ore", 8, 2, 4003, 9},
    {"Red Fox", 4, 1, sample_item::kFox, 2'800},
    {"Snow Wolf", 4, 2, sample_item::kSnowWolf, 4'200},
};

// Each stone is one.
int64_t CountUpgrades(const Item& item)
{
    // Only the bytes before kOptionCountByte hold stones, and 0 is an empty place.
    return std::ranges::count_if(std::span(item.options).first(kOptionCountByte),
                                 [](uint8_t stone) { return stone != 0; });
}

// Each of the goods is offered five times: in growing stacks where it stacks, and gear with more and more
// stones.
std::vector<Sale> Market()
{
    // The market is built anew at each call and always comes out the same. That is how Buy finds
    // by its id what Search has shown, though nothing is stored.
    std::vector<Sale> market;
    for (int32_t id = 1; id <= 5 * std::ssize(kGoods); ++id)
    {
        const Goods& goods = kGoods[static_cast<size_t>(id - 1) % std::size(kGoods)];
        // Ids 1 to 10 are round 0, and 41 to 50 are round 4. Id 23 is Red Potion in round 2: 21
        // pieces for 18 * 21 + 2 = 380.
        const auto round = static_cast<uint16_t>((id - 1) / std::ssize(kGoods));
        const auto count = static_cast<uint16_t>(goods.price < 100 ? 10 * round + 1 : 1);
        Sale sale{id, NewItem(goods.itemId, count), goods.price * count + round};
        if (IsGear(goods.itemId))
        {
            std::fill_n(sale.item.options.begin(), round, kRubyChip);
            // The stone's byte is also its id in the item table, so each stone raises the price by
            // what that row says.
            sale.price += round * Items().Number(kRubyChip, "barterCount");
        }
        market.push_back(sale);
    }
    return market;
}

int64_t FeeOf(int64_t price)
{
    // A hundredth, rounded down: a price of 12,345 costs 123, and one of 50 still costs 1. Collect
    // works out the same fee again to give it back, so both must use this function.
    return std::clamp<int64_t>(price / 100, 1, 50'000'000);
}

Body Reply(Sub sub, uint16_t result = kDone)
{
    return Body(kAuction).U8(sub).U16(result);
}

void PutGoods(Body& body, const Item& item)
{
    body.I32(item.id).U8(item.state).U8(0).U16(item.count).Append(item.options).I32(0);
}

void PutSale(Body& body, const Sale& sale, std::string_view seller)
{
    body.I32(sale.id).I32(kSeller).FixedText(seller, kTextSize).I64(sale.price);
    // The number after the date is the sale's key, which Buy expects back from the client.
    body.FixedText("2023-05-15", kTextSize).I64(1000 + sale.id);
    PutGoods(body, sale.item);
}

// Whatever the case of the letters.
bool Mentions(std::string_view text, std::string_view words)
{
    // The letters are taken as unsigned because std::tolower is undefined for negative values,
    // which a plain char may have outside ASCII.
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    return words.empty() ||
           std::search(text.begin(), text.end(), words.begin(), words.end(), isSame) != text.end();
}

const Goods& GoodsOf(const Sale& sale)
{
    // The result of the search is not checked, so this is only for sales from Market, not for what
    // the player offers.
    return *std::ranges::find(kGoods, sale.item.id, &Goods::itemId);
}

// By a column of the client's list, counted from 1; below 0 from the last to the first.
void Sort(std::vector<Sale>& sales, int16_t order)
{
    enum Column
    {
        kName = 1,
        kCount = 2,
        kTimeLeft = 3,  // alike for all of them
        kPrice = 4,
    };

    // An order of -4 puts the dearest first. With 0 or 3 the list stays in the order of the ids,
    // and -3 turns that round.
    const int column = std::abs(order);
    if (column == kName)
        std::ranges::stable_sort(sales, {}, [](const Sale& sale) { return GoodsOf(sale).name; });
    else if (column == kCount)
        std::ranges::stable_sort(sales, {}, [](const Sale& sale) { return PiecesOf(sale.item); });
    else if (column == kPrice)
        std::ranges::stable_sort(sales, {}, &Sale::price);
    if (order < 0)
        std::ranges::reverse(sales);
}

void Search(Visit& visit, Fields& in)
{
    // The fields must be read in the order in which the client writes them, even those that
    // nothing uses.
    const uint16_t group = in.U16();
    const uint16_t subgroup = in.U16();
    const std::string name = in.Text();
    const uint8_t fewestUpgrades = in.U8();
    const uint8_t mostUpgrades = in.U8();
    const int64_t lowest = in.I64();
    const int64_t highest = in.I64();
    const int16_t order = in.I16();
    const auto page = static_cast<size_t>(in.I32());
    const bool wholeName = in.U8() != 0;
    in.U8();  // only what has been appraised: nothing here needs it

    std::vector<Sale> found = Market();
    std::erase_if(found, [&](const Sale& sale) {
        const Goods& goods = GoodsOf(sale);
        // What is not gear counts as having no stones, so it drops out as soon as the player asks
        // for at least one.
        const int64_t upgrades = IsGear(sale.item.id) ? CountUpgrades(sale.item) : 0;
        // A group, subgroup or name left at 0 or empty lets everything through. For a whole name,
        // equal length is enough, because Mentions has already found the one within the other.
        return sale.price < lowest || sale.price > highest || upgrades < fewestUpgrades ||
               upgrades > mostUpgrades || (group != 0 && goods.group != group) ||
               (subgroup != 0 && goods.subgroup != subgroup) || !Mentions(goods.name, name) ||
               (wholeName && !name.empty() && name.size() != goods.name.size());
    });
    Sort(found, order);

    // Pages count from 0. Of 50 sales, page 2 starts at 40 and shows ten; page 3 starts at the end
    // and shows none.
    const size_t first = std::min(found.size(), page * kPageSize);
    const size_t count = std::min(found.size() - first, kPageSize);
    Body reply = Reply(kSearch).U16(static_cast<uint16_t>(count));
    // The number of pages goes before each sale, rounded up: 41 sales make 3.
    for (size_t i = first; i < first + count; ++i)
        PutSale(reply.I32(static_cast<int32_t>((found.size() + kPageSize - 1) / kPageSize)), found[i],
                "Daon");
    visit.Send(reply);
}

void Buy(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const int64_t key = in.I64();
    const int32_t seller = in.I32();
    const std::vector<Sale> market = Market();
    const auto sale = std::ranges::find(market, id, &Sale::id);
    // Id, key and seller must all fit together: sale 7 has the key 1007.
    if (sale == market.end() || key != 1000 + id || seller != kSeller)
        throw Fault("nothing like that is for sale");
    // Called only for its refusal: a full bag must stop the purchase before any money is taken.
    // Pay in turn refuses before anything is given.
    FreeSlotOf(visit.character);
    Pay(visit, sale->price);
    Give(visit, sale->item);
    visit.Send(Reply(kBuy).I32(id));
}

void Register(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    const int64_t price = in.I64();
    const uint8_t period = in.U8();
    // A copy, because Take empties the slot, while the item is still needed for the sale and the
    // reply.
    const Item item = ItemIn(visit, slot);
    if (price <= 0)
        throw Fault("it costs nothing");
    // Paying comes before taking: whoever cannot afford the fee is refused and keeps the item.
    Pay(visit, FeeOf(price));

    Take(visit, slot, item.count);
    std::vector<Sale>& sales = visit.character.sales;
    // The first offer gets 101, above the ids of Market. Later ones get one more than the last in
    // the list, so no two in it are alike.
    const int32_t id = 1 + (sales.empty() ? 100 : sales.back().id);
    sales.push_back({id, item, price});
    Body reply = Reply(kRegister).U8(period).I32(id).I64(price).I64(0);
    PutGoods(reply, item);
    visit.Send(reply);
    // Only the id is kept for later: by then the list may have moved in memory, or the player may
    // have taken the offer back, and then nothing happens.
    visit.AfterWherever(kSecondsToSale, [id](Visit& later) {
        const auto sale = std::ranges::find(later.character.sales, id, &Sale::id);
        if (sale == later.character.sales.end())
            return;
        sale->sold = true;
        later.Send(Body(kAuctionNews).U8(0));
    });
}

void ListOwnEntries(Visit& visit)
{
    const std::vector<Sale>& sales = visit.character.sales;
    Body reply = Reply(kOwnEntries).U16(static_cast<uint16_t>(sales.size()));
    for (const Sale& sale : sales)
        PutSale(reply.U8(sale.sold), sale, visit.character.name);
    visit.Send(reply);
}

void Collect(Visit& visit, Fields& in)
{
    Body reply = Reply(kCollect);
    const uint8_t count = in.U8();
    reply.U8(count);
    for (int i = 0; i < count; ++i)
    {
        const bool takenForSold = in.U8() == 1;
        const int32_t id = in.I32();
        // Not used, but it must be read to reach the next entry.
        in.I64();
        std::vector<Sale>& sales = visit.character.sales;
        const auto sale = std::ranges::find(sales, id, &Sale::id);
        if (sale == sales.end())
            throw Fault("nothing like that was offered");
        // The client says whether it believes the offer sold. If that has changed in the meantime,
        // it is refused instead of getting the other outcome.
        if (sale->sold != takenForSold)
            throw Refusal(kOfferEnded);
        if (!sale->sold)
            Give(visit, sale->item);
        // A negative amount pays the player. For an offer at 5,000 that is the whole price once it
        // is sold, or else the fee of 50, together with the item.
        Pay(visit, sale->sold ? -sale->price : -FeeOf(sale->price));
        // This comes last, since the lines above still read the sale.
        sales.erase(sale);
        reply.U8(0).I32(id);
    }
    visit.Send(reply);
}

void OnAuction(Visit& visit, Fields& in)
{
    // The byte read here picks the handler, which reads the rest of the same message. Closing
    // needs no answer.
    switch (in.U8())
    {
    case kSearch: return Search(visit, in);
    case kRegister: return Register(visit, in);
    case kBuy: return Buy(visit, in);
    case kOwnEntries: return ListOwnEntries(visit);
    case kCollect: return Collect(visit, in);
    case kClose: return;
    default: return Unscripted(visit, in);
    }
}

}  // namespace

Script AuctionScript()
{
    return {.answers = {{kAuction, OnAuction}}};
}

}  // namespace stand_in
