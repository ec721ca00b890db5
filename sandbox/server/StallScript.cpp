// Stalls. Daon has one, and Sora buys whatever the player puts out, one thing after the other.

#include "sandbox/server/Script.h"

#include <algorithm>
#include <span>

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kOpen = 1,
    kClose = 2,
    kVisit = 3,
    // A purchase is asked for with kBuy and answered with kBought; kSold tells of a sale from the
    // player's own stall.
    kBuy = 4,
    kLeave = 5,
    kBought = 6,
    kSold = 7,
    kPrepare = 9,
    kList = 16,
};

constexpr double kSecondsToSale = 3;
constexpr uint8_t kOpenToVisitors = 2;

struct Goods
{
    uint16_t cell;
    Item item;
    int64_t price;
};

// Sora's stall shows the first rows of this table, so their order matters.
const Goods kGoodsOfDaon[] = {
    {0, {4002, 20}, 140},
    {1, {4003, 30}, 270},
    {2, {sample_item::kPotion, 5}, 90},
    {7, {2002}, 4'700},  // too dear for a beginner
};

Body Reply(Sub sub, uint16_t result = kDone)
{
    return Body(kStall).U8(sub).U16(result);
}

// Sells the offer with the lowest cell, then schedules itself again. Goods in cells 0 and 4 go 3
// and 6 seconds after opening, and the call after that finds the map empty and ends the chain.
void SellNext(Visit& visit)
{
    std::map<uint16_t, Offer>& offers = visit.scene.stall;
    if (offers.empty())
        return;
    // A copy, because the entry is erased before its slot and price are used.
    const auto [cell, offer] = *offers.begin();
    offers.erase(cell);
    // The whole stack leaves the bag for one price. The client is sent the new total: 1000 and a
    // price of 140 make 1140.
    visit.character.items.erase(offer.slot);
    visit.character.money += offer.price;
    visit.Send(Reply(kSold).U16(cell).I64(visit.character.money).U16(Scene::kSora));
    visit.After(kSecondsToSale, SellNext);
}

void Open(Visit& visit, Fields& in)
{
    in.Text();
    // Each offer is a bag slot, a stall cell and a price. The item stays in the bag until SellNext
    // takes it, and a cell named twice keeps the later offer.
    for (uint8_t left = in.U8(); left > 0; --left)
    {
        const uint16_t slot = in.U16();
        const uint16_t cell = in.U16();
        const int64_t price = in.I64();
        if (!visit.character.items.contains(slot) || price <= 0)
            throw Fault("there is nothing to sell, or it costs nothing");
        visit.scene.stall[cell] = {slot, price};
    }
    visit.Send(Reply(kOpen));
    visit.After(kSecondsToSale, SellNext);
}

// What Sora sells when "/open stalls" has made her a keeper, too.
constexpr size_t kGoodsOfSora = 2;

void ShowGoods(Visit& visit, uint16_t keeper)
{
    if (keeper != Scene::kDaon && keeper != Scene::kSora)
        return visit.Send(Reply(kVisit, kBusy));
    // Each visit that succeeds restocks the stall, since Buy refuses only the cells noted here.
    visit.scene.boughtCells.clear();
    const std::span goodsOfKeeper =
        std::span(kGoodsOfDaon).first(keeper == Scene::kSora ? kGoodsOfSora : std::size(kGoodsOfDaon));
    Body reply = Reply(kVisit).U8(static_cast<uint8_t>(goodsOfKeeper.size()));
    for (const Goods& goods : goodsOfKeeper)
        PutItem(reply, Character::kFirstBagSlot, goods.item).U16(goods.cell).I64(goods.price);
    visit.Send(reply);
}

// Checks in turn that the cell is unsold, the bag slot free and the money enough. Each refusal is
// a reply that changes nothing, while an unknown cell is a Fault. With 1000 in hand, cell 0 at 140
// leaves 860.
void Buy(Visit& visit, Fields& in)
{
    in.U16();  // whose stall it is
    const uint16_t cell = in.U16();
    const uint16_t slot = in.U16();
    for (const Goods& goods : kGoodsOfDaon)
    {
        // Matched by cell, not by row: cell 7 is the fourth row. Sora's goods are rows of the same
        // table, so one search serves both keepers.
        if (goods.cell != cell)
            continue;
        if (std::ranges::count(visit.scene.boughtCells, cell) > 0)
            return visit.Send(Reply(kBought, kSoldAlready));
        if (visit.character.items.contains(slot))
            return visit.Send(Reply(kBought, kPlaceTaken));
        if (visit.character.money < goods.price)
            return visit.Send(Reply(kBought, kTooDear));
        visit.character.money -= goods.price;
        visit.character.items[slot] = goods.item;
        visit.scene.boughtCells.push_back(cell);
        return visit.Send(Reply(kBought).U16(cell).U16(slot).I64(visit.character.money));
    }
    throw Fault("the stall has nothing there");
}

void ListStalls(Visit& visit)
{
    visit.Send(Reply(kList).U16(1).U16(Scene::kDaon).U8(kOpenToVisitors).Text("Herbs and ores"));
}

void ListTwoStalls(Visit& visit)
{
    // The count must match the entries that follow it.
    visit.Send(Reply(kList)
                   .U16(2)
                   .U16(Scene::kDaon)
                   .U8(kOpenToVisitors)
                   .Text("Herbs and ores")
                   .U16(Scene::kSora)
                   .U8(kOpenToVisitors)
                   .Text("Herbs"));
}

void OnStall(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kPrepare: return visit.Send(Reply(kPrepare).U8(in.U8()));
    case kOpen: return Open(visit, in);
    // With the offers gone, a sale that is still scheduled finds nothing and stops.
    case kClose: visit.scene.stall.clear(); return visit.Send(Reply(kClose));
    case kVisit: return ShowGoods(visit, in.U16());
    case kBuy: return Buy(visit, in);
    case kLeave: return visit.Send(Reply(kLeave));
    case kList: return ListStalls(visit);
    default: return Unscripted(visit, in);
    }
}

}  // namespace

Script StallScript()
{
    return {.answers = {{kStall, OnStall}}, .pushes = {{"stalls", ListTwoStalls}}};
}

}  // namespace stand_in
