// What Merchant Lan buys and sells, and the cash shop, at the prices that the client names.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

constexpr int32_t kMerchant = 1002;
constexpr uint8_t kBuy = 1;

enum CashSub : uint8_t
{
    kOpen = 1,
    kClose = 2,
    kBalance = 3,
    kOrder = 4,
    kOrderOnPage = 5,
    kStock = 20,
};

// Some regular customers pay less, and get more.
int64_t PercentOf(const Character& customer, std::string_view column, int64_t price)
{
    // The division drops the remainder: 3 percent of 250 is 750 / 100 = 7. A customer with premium
    // 0 gets 0 without a look at the table.
    static const SampleTable abilities("tb_premiumability");
    return customer.premium == 0 ? 0 : price * abilities.Number(customer.premium, column) / 100;
}

// The charm works on what the premium discount has left: 1000 with a buyPercent of 10 becomes 900,
// and with the charm 900 * 4 / 5 = 720.
int64_t PriceOfOne(const Character& customer, int64_t price)
{
    constexpr uint8_t kDiscountCharm = 1;
    price -= PercentOf(customer, "buyPercent", price);
    return customer.charm == kDiscountCharm ? price * 4 / 5 : price;
}

// Some goods are not for money, but for other items.
void PayFor(Visit& visit, int32_t id, uint16_t count)
{
    const int64_t price = Items().Number(id, "barterCount");
    const int32_t payment = Items().Number(id, "barterItemId");
    // barterCount has two meanings. Without a barterItemId it is the money for one piece, and
    // discounts apply. Otherwise it is how many of the other item one piece costs, undiscounted: 3
    // pieces at 5 take 15.
    if (payment == 0)
        Pay(visit, count * PriceOfOne(visit.character, price));
    else if (!TakeAnywhere(visit, payment, static_cast<uint16_t>(count * price)))
        throw Refusal(kTooDear);
}

void Buy(Visit& visit, int32_t id, uint16_t count, Fields& in)
{
    in.U32();  // the page of the shop's table
    const uint16_t slot = in.U16();
    // Whose shop it is: nobody's, when it has been opened without a word to her.
    if (const int32_t seller = in.I32(); seller != 0 && seller != kMerchant)
        throw Fault("that one sells nothing");
    Character& me = visit.character;
    if (count == 0)
        throw Fault("nothing is bought");
    // The slot is checked before the payment, so a refusal here costs the customer nothing.
    if (me.items.contains(slot))
        throw Refusal(kPlaceTaken);
    // This throws if the barter items are lacking, so it has to come before the goods are put into
    // the slot.
    PayFor(visit, id, count);
    me.items[slot] = NewItem(id, count);
    Body reply = ReplyTo(in);
    visit.Send(PutItem(reply, slot, me.items[slot]).I64(me.money).U32(me.huntingSeconds));
}

void Sell(Visit& visit, int32_t id, Fields& in)
{
    const uint16_t slot = in.U16();
    // A copy, not a reference: the slot is erased below, and KeepSold still needs the item
    // afterwards.
    const Item item = ItemAt(visit, slot, id);
    Character& me = visit.character;
    me.money += PriceFor(me, item);
    me.items.erase(slot);
    visit.Send(ReplyTo(in).I32(id).U16(slot).I64(me.money).U32(me.huntingSeconds));
    KeepSold(visit, item);
}

// Both directions share these three fields, so they are read here, and the rest is left to Buy or
// Sell. Any sub other than kBuy sells. A sale ignores the count, since Sell clears the whole slot.
void OnNpcShop(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const int32_t id = in.I32();
    const uint16_t count = in.U16();
    return sub == kBuy ? Buy(visit, id, count, in) : Sell(visit, id, in);
}

// ---- The cash shop

constexpr int32_t kFeastCap = 11101;  // the only thing that runs out

// Builds its own header instead of using ReplyTo, because Order also sends it in the middle of
// answering a different request.
void TellStock(Visit& visit, int32_t id)
{
    visit.Send(Body(kCashShop).U8(kStock).U16(kDone).I32(id).I32(visit.character.feastCaps));
}

// All refusals come before the first change, so a refused order leaves gems, stock and items as
// they were.
void Order(Visit& visit, Fields& in)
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
    // Ordering exactly what is left is allowed and brings the stock to 0.
    if (id == kFeastCap && count > me.feastCaps)
        throw Refusal(kEmpty);

    me.gems -= price;
    if (id == kFeastCap)
    {
        me.feastCaps -= count;
        TellStock(visit, id);
    }
    me.items[slot] = NewItem(id, count);
    Body reply = ReplyTo(in);
    visit.Send(PutItem(reply, slot, me.items[slot]).I32(me.gems).I32(0));
}

void OnCashShop(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kOpen:
    case kClose: return visit.Send(ReplyTo(in));
    case kBalance: return visit.Send(ReplyTo(in).I32(visit.character.gems).I32(0));
    case kOrder:
    case kOrderOnPage: return Order(visit, in);
    case kStock: return TellStock(visit, in.I32());
    default: return Unscripted(visit, in);
    }
}

}  // namespace

// Goods that are bought with other items fetch their bare sale value. The rest gain the premium
// share: a value of 200 with a sellPercent of 10 brings 220.
int64_t PriceFor(const Character& seller, const Item& item)
{
    const int64_t value = SaleValue(item);
    return Items().Number(item.id, "barterItemId") != 0 ? value
                                                        : value + PercentOf(seller, "sellPercent", value);
}

Script MerchantScript()
{
    return {.answers = {{kNpcShop, OnNpcShop}, {kCashShop, OnCashShop}}};
}

}  // namespace stand_in
