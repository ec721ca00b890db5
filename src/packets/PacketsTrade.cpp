// Trades, stalls and shops that sell for more than money, and the locks and extensions of the bag.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvPremiumDraw(ByteReader&)
{
    UNBUILT();
}

void RecvTrade(ByteReader&)
{
    UNBUILT();
}

void RecvPersonShop(ByteReader&)
{
    UNBUILT();
}

void RecvInvenLock(ByteReader&)
{
    UNBUILT();
}

void RecvCoupon(ByteReader&)
{
    UNBUILT();
}

void RecvPremiumState(ByteReader&)
{
    UNBUILT();
}

void RecvInvenExpansion(ByteReader&)
{
    UNBUILT();
}

void RecvItemShopAndBin(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows TradePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::PremiumDraw, RecvPremiumDraw},
        {Command::Trade, RecvTrade},
        {Command::PersonShop, RecvPersonShop},
        {Command::InvenLock, RecvInvenLock},
        {Command::Coupon, RecvCoupon},
        {Command::PremiumState, RecvPremiumState},
        {Command::InvenExpansion, RecvInvenExpansion},
        {Command::ItemShopAndBin, RecvItemShopAndBin},
    };
    return kRows;
}
