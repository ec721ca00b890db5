// What Merchant Lan buys and sells, and the cash shop. The stand-in has no prices: everything costs and
// brings one coin or one gem a piece, and twice that to buy back.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kBuy = 1;
constexpr uint8_t kSell = 2;

enum CashSub : uint8_t
{
    kOpen = 1,
    kClose = 2,
    kBalance = 3,
    kOrder = 4,
    kOrderOnPage = 5,
    kStock = 20,
};

enum SoldSub : uint8_t
{
    kTakeBack = 1,
    kList = 2,
};

constexpr size_t kSoldCells = 12;

Body Deal(uint8_t sub, uint16_t result = kDone)
{
    return Body(kNpcShop).U8(sub).U16(result);
}

void Buy(Visit& visit, int32_t id, uint16_t count, Fields& in)
{
    in.U32();  // the page of the shop's table
    const uint16_t slot = in.U16();
    in.U32();  // whose shop it is
    Character& me = visit.character;
    if (count == 0 || me.money < count || me.items.contains(slot))
        return visit.Send(Deal(kBuy, kRefused));

    me.money -= count;
    me.items[slot] = {id, count};
    Body reply = Deal(kBuy);
    visit.Send(PutItem(reply, slot, me.items[slot]).I64(me.money).U32(me.huntingSeconds));
}

void ShowSold(Visit& visit)
{
    const std::vector<Item>& sold = visit.character.sold;
    Body body = Body(kBasket).U8(kList).U8(static_cast<uint8_t>(sold.size()));
    uint16_t cell = 0;
    for (const Item& item : sold)
        PutItem(body, cell++, item);
    visit.Send(body);
}

void Sell(Visit& visit, int32_t id, uint16_t count, Fields& in)
{
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    const auto item = me.items.find(slot);
    if (item == me.items.end() || item->second.id != id)
        throw Fault("the bag does not hold what is to be sold");

    if (me.sold.size() == kSoldCells)
        me.sold.erase(me.sold.begin());
    me.sold.push_back(item->second);
    me.items.erase(item);
    me.money += count;
    visit.Send(Deal(kSell).I32(id).U16(slot).I64(me.money).U32(me.huntingSeconds));
    ShowSold(visit);
}

void OnNpcShop(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const int32_t id = in.I32();
    const uint16_t count = in.U16();
    return sub == kBuy ? Buy(visit, id, count, in) : Sell(visit, id, count, in);
}

void BuyBack(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint8_t cell = in.U8();
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    if (cell >= me.sold.size() || me.sold[cell].id != id)
        throw Fault("the merchant has no such item there");
    if (me.items.contains(slot) || !Pay(visit, 2 * me.sold[cell].count))
        return visit.Send(Body(kBasket).U8(kTakeBack).U16(kRefused));

    me.items[slot] = me.sold[cell];
    me.sold.erase(me.sold.begin() + cell);
    ShowSlot(visit, slot);
    visit.Send(Body(kBasket).U8(kTakeBack).U16(kDone).U8(cell));
    ShowSold(visit);
}

// ---- The cash shop

Body CashReply(uint8_t sub, uint16_t result = kDone)
{
    return Body(kCashShop).U8(sub).U16(result);
}

void Order(Visit& visit, uint8_t sub, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t count = in.U16();
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    if (me.gems < count || me.items.contains(slot))
        return visit.Send(CashReply(sub, kRefused));

    me.gems -= count;
    me.items[slot] = {id, count};
    Body reply = CashReply(sub);
    visit.Send(PutItem(reply, slot, me.items[slot]).I32(me.gems).I32(0));
}

void OnCashShop(Visit& visit, Fields& in)
{
    constexpr int32_t kLeft = 7;
    const uint8_t sub = in.U8();
    switch (sub)
    {
    case kOpen:
    case kClose: return visit.Send(CashReply(sub));
    case kBalance: return visit.Send(CashReply(sub).I32(visit.character.gems).I32(0));
    case kOrder:
    case kOrderOnPage: return Order(visit, sub, in);
    case kStock: return visit.Send(CashReply(sub).I32(in.I32()).I32(kLeft));
    default: return Unscripted(visit, in);
    }
}

}  // namespace

void OnSoldItems(Visit& visit, uint8_t sub, Fields& in)
{
    switch (sub)
    {
    case kTakeBack: return BuyBack(visit, in);
    case kList: return ShowSold(visit);
    default: return Unscripted(visit, in);
    }
}

Script MerchantScript()
{
    return {.answers = {{kNpcShop, OnNpcShop}, {kCashShop, OnCashShop}}};
}

}  // namespace stand_in
