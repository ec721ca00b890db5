// Shops, stalls and auctions, and what is paid for with money of the real world.

#include "sandbox/server/Script.h"

namespace stand_in
{

Script ShopScript()
{
    return {.answers = {{kStoredMoney, Unscripted},
                        {kBagSlot, Unscripted},
                        {kSecondBagSlot, Unscripted},
                        {kExpansion, Unscripted}}};
}

}  // namespace stand_in
