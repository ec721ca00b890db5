// Shops, stalls and auctions, and what is paid for with money of the real world.

#include "sandbox/server/Script.h"

namespace stand_in
{

Script ShopScript()
{
    return {.answers = {{kNpcShop, Unscripted},
                        {kBasket, Unscripted},
                        {kCashShop, Unscripted},
                        {kStoredMoney, Unscripted},
                        {kItemLock, Unscripted},
                        {kBagSlot, Unscripted},
                        {kSecondBagSlot, Unscripted},
                        {kExpansion, Unscripted},
                        {kPremiumDraw, Unscripted},
                        {kPremiumState, Unscripted}}};
}

}  // namespace stand_in
