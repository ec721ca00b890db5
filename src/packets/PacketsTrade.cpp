// Trades, stalls and shops that sell for more than money, and the locks and extensions of the bag.

#include "base/Unbuilt.h"
#include "net/commands/TradeCommands.h"
#include "packets/ItemKeeping.h"
#include "packets/PacketFamilies.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/shell/UIHandler.h"

namespace
{
void RecvPremiumDraw(ByteReader& in)
{
    g_pUIHandler->GetUIPremiumItemDraw()->OnDrawListPacket(in);
}

void RecvTrade(ByteReader&)
{
    UNBUILT();
}

void RecvPersonShop(ByteReader&)
{
    UNBUILT();
}

void RecvCoupon(ByteReader&)
{
    UNBUILT();
}

void RecvPremiumState(ByteReader& in)
{
    const bool teleport = in.Bool8();
    in.Skip(sizeof(uint8_t) + 2 * sizeof(int32_t));
    if (!in.Failed())
        g_pUIHandler->GetUIPremiumItemState()->SetTeleportState(teleport);
}

void RecvSecondInventoryState(ByteReader& in)
{
    constexpr size_t kTextSize = 20;
    const bool extended = in.Bool8();
    const std::string until = in.FixedText(kTextSize);
    if (in.Failed())
        return;
    g_pUIHandler->GetUIChrInventory2()->extended = extended;
    g_pUIHandler->GetUIChrInventory2()->tabTooltip = until;
}

void RecvInvenExpansion(ByteReader& in)
{
    enum class Expansion : uint8_t
    {
        SecondInventory = 1,
        SecondTab = 2,
        LootingSlots = 3,
    };

    switch (in.Read<Expansion>())
    {
    case Expansion::SecondInventory: return RecvSecondInventoryState(in);
    case Expansion::SecondTab: return g_pUIHandler->GetInventory()->OnSecondTabState(in);
    case Expansion::LootingSlots: return g_pUIHandler->GetUIAuto2()->SetLootingSlots(in);
    }
}

void RecvItemShopAndBin(ByteReader& in)
{
    if (!RecvBasket(in.Read<BasketSub>(), in))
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
