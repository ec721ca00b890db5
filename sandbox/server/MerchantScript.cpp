// What Merchant Lan buys and sells, and the cash shop, at the prices that the client names.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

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

// Some regular customers pay less, and get more.
int64_t PercentOf(const Character& customer, std::string_view column, int64_t price)
{
    static const SampleTable abilities("tb_premiumability");
    return customer.premium == 0 ? 0 : price * abilities.Number(customer.premium, column) / 100;
}

// Some goods are not for money, but for other items.
void PayFor(Visit& visit, int32_t id, uint16_t count)
{
    const int64_t price = Items().Number(id, "barterCount");
    const int32_t payment = Items().Number(id, "barterItemId");
    if (payment == 0)
        Pay(visit, count * (price - PercentOf(visit.character, "buyPercent", price)));
    else if (!TakeAnywhere(visit, payment, static_cast<uint16_t>(count * price)))
        throw Refusal(kTooDear);
}

void Buy(Visit& visit, int32_t id, uint16_t count, Fields& in)
{
    in.U32();  // the page of the shop's table
    const uint16_t slot = in.U16();
    in.U32();  // whose shop it is
    Character& me = visit.character;
    if (count == 0)
        throw Fault("nothing is bought");
    if (me.items.contains(slot))
        throw Refusal(kPlaceTaken);
    PayFor(visit, id, count);
    me.items[slot] = NewItem(id, count);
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

int64_t PriceFor(const Character& seller, const Item& item)
{
    const int64_t value = SaleValue(item);
    return Items().Number(item.id, "barterItemId") != 0 ? value
                                                        : value + PercentOf(seller, "sellPercent", value);
}

void Sell(Visit& visit, int32_t id, Fields& in)
{
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    const auto item = me.items.find(slot);
    if (item == me.items.end() || item->second.id != id)
        throw Fault("the bag does not hold what is to be sold");

    if (me.sold.size() == kSoldCells)
        me.sold.erase(me.sold.begin());
    me.money += PriceFor(me, item->second);
    me.sold.push_back(item->second);
    me.items.erase(item);
    visit.Send(Deal(kSell).I32(id).U16(slot).I64(me.money).U32(me.huntingSeconds));
    ShowSold(visit);
}

void OnNpcShop(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const int32_t id = in.I32();
    const uint16_t count = in.U16();
    return sub == kBuy ? Buy(visit, id, count, in) : Sell(visit, id, in);
}

void BuyBack(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint8_t cell = in.U8();
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    if (cell >= me.sold.size() || me.sold[cell].id != id)
        throw Fault("the merchant has no such item there");
    if (me.items.contains(slot))
        throw Refusal(kPlaceTaken);
    Pay(visit, 2 * PriceFor(me, me.sold[cell]));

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
    if (me.items.contains(slot))
        throw Refusal(kPlaceTaken);
    const int32_t price = count * Items().Number(id, "barterCount");
    if (me.gems < price)
        throw Refusal(kTooDear);

    me.gems -= price;
    me.items[slot] = NewItem(id, count);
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
