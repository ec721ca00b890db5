// Shops, stalls and auctions, and what is paid for with money of the real world.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

void OnBasket(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    OnSoldItems(visit, sub, in);
}

}  // namespace

Script ShopScript()
{
    return {.answers = {{kBasket, OnBasket},
                        {kStall, Unscripted},
                        {kAuction, Unscripted},
                        {kStoredMoney, Unscripted},
                        {kItemLock, Unscripted},
                        {kBagSlot, Unscripted},
                        {kSecondBagSlot, Unscripted},
                        {kExpansion, Unscripted},
                        {kPremiumDraw, Unscripted},
                        {kPremiumState, Unscripted}}};
}

}  // namespace stand_in
