// Stalls and shops that sell for more than money, and the locks and extensions of the bag.

#include "base/Unbuilt.h"
#include "net/commands/BuyBackCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/shell/UIHandler.h"

namespace
{
void RecvPremiumDraw(ByteReader&)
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

void RecvBuyBackList(ByteReader& in)
{
    std::vector<ItemInstance> items(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : items)
        item = ReadItem(in);
    if (!in.Failed())
        g_pUIHandler->GetUIItemShop()->OnBuyBackList(items);
}

void RecvItemShopAndBin(ByteReader& in)
{
    switch (in.Read<BuyBackSub>())
    {
    case BuyBackSub::Take:
        if (ReadResult(in))
            if (const uint8_t cell = in.U8(); !in.Failed())
                g_pUIHandler->GetUIItemShop()->OnBuyBackRemoved(cell);
        return;
    case BuyBackSub::List: return RecvBuyBackList(in);
    default: UNBUILT();
    }
}
}  // namespace

PacketRows TradePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::PremiumDraw, RecvPremiumDraw},       {Command::PersonShop, RecvPersonShop},
        {Command::InvenLock, RecvInvenLock},           {Command::Coupon, RecvCoupon},
        {Command::PremiumState, RecvPremiumState},     {Command::InvenExpansion, RecvInvenExpansion},
        {Command::ItemShopAndBin, RecvItemShopAndBin},
    };
    return kRows;
}
