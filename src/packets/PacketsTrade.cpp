// Charms and coupons, the extensions of the bag, and what has been sold or thrown away.

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/commands/BuyBackCommands.h"
#include "net/commands/TradeCommands.h"
#include "packets/ItemKeeping.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

namespace
{
// Applies the packets about charms, coupons, bag extensions and sold items to the player's items,
// to the shared premium and second inventory state, and to the windows that show them. A leading
// byte usually picks the branch, and its meaning differs from packet to packet. Lists are read
// whole into a local vector and handed over only if the reader has not failed, so a broken packet
// leaves the old list in place. The packet for the shop and the bin serves two features, and its
// first byte decides which of them reads the rest.
void RecvPremiumDraw(ByteReader& in)
{
    enum class Reply : uint8_t
    {
        Owned = 0,
        Refused = 1,
    };
    constexpr size_t kTextSize = 20;

    const auto reply = in.Read<Reply>();
    if (reply == Reply::Refused)
    {
        ReadResult(in);
        return;
    }
    if (reply != Reply::Owned)
        return;

    std::vector<PremiumCharm> charms(in.CheckCount(in.U8(), 2 + 2 * kTextSize));
    for (PremiumCharm& charm : charms)
    {
        in.Skip(1);
        charm.kind = in.U8();
        in.Skip(kTextSize);
        charm.until = in.FixedText(kTextSize);
    }
    if (in.Failed())
        return;
    g_pUIHandler->GetUIPremiumItemDraw()->FoldIn();
    g_Premium.charms = std::move(charms);
}

void RecvExpired(ByteReader& in)
{
    // The lookup runs before the reader is tested, so both tests are needed: one for a short
    // packet, one for an id that the table does not have.
    const ItemTableRow* row = ItemTable::Find(in.I32());
    if (in.Failed() || !row)
        return;

    g_pUIHandler->GetUIPremiumItemDraw()->ShowIfLoaded();
    g_pUIHandler->GetUICouponInfo()->Clear();
    g_pMsgMgr->ShowMessage(item_message::kExpired, row->name);
}

void RecvCoupon(ByteReader& in)
{
    constexpr uint8_t kExpired = 3;  // 1 and 2 bring new counts
    const uint8_t sub = in.U8();
    if (sub == kExpired)
        return RecvExpired(in);

    const int slot = in.U16();
    const uint16_t count = in.U16();
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
    // Codes 1 and 2 are treated alike. 0 and anything above 3 are dropped, as is a count for a
    // slot that holds no item.
    if (in.Failed() || !own || sub == 0 || sub > kExpired)
        return;

    // What is used up stays until the server takes it away.
    ItemInstance counted = *own;
    // The count is set on a copy, which keeps all other fields of the item as they are.
    counted.count = count;
    // With a count of 5 the copy replaces the player's item. With 0 only the figure on the icon
    // changes and the item keeps its old count, so code that asks the item sees it as not yet used
    // up.
    if (count == 0)
        OwnIconAt(slot)->SetCount(0);
    else
        g_pMyPlayer->UpdateInvenItem(counted);
}

void RecvPremiumState(ByteReader& in)
{
    const bool teleports = in.Bool8();
    // Passes over 1 + 2 * 4 = 9 bytes that are not used here.
    in.Skip(sizeof(uint8_t) + 2 * sizeof(int32_t));
    if (in.Failed())
        return;
    g_Premium.teleports = teleports;
    g_pUIHandler->GetUIPremiumItemState()->SetVisible(teleports);
}

void RecvSecondInventoryState(ByteReader& in)
{
    constexpr size_t kTextSize = 20;
    const bool extended = in.Bool8();
    const std::string until = in.FixedText(kTextSize);
    if (in.Failed())
        return;
    g_SecondInventory.extended = extended;
    g_SecondInventory.extendedUntil = until;
}

void RecvInvenExpansion(ByteReader& in)
{
    enum class Expansion : uint8_t
    {
        SecondInventory = 1,
        SecondTab = 2,
        LootingSlots = 3,
    };

    // There is no default, so an unknown kind falls out of the switch and changes nothing. The
    // last two kinds hand over the reader itself, and the callee does its own reading.
    switch (in.Read<Expansion>())
    {
    case Expansion::SecondInventory: return RecvSecondInventoryState(in);
    case Expansion::SecondTab: return RecvSecondTabState(in);
    case Expansion::LootingSlots: return g_pUIHandler->GetUIAuto2()->SetLootingSlots(in);
    }
}

void RecvBuyBack(BuyBackSub sub, ByteReader& in)
{
    if (sub == BuyBackSub::List)
    {
        // The count goes through CheckCount together with the size of one item before it is used
        // to size the vector.
        std::vector<ItemInstance> items(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
        for (ItemInstance& item : items)
            item = ReadItem(in);
        if (!in.Failed())
            g_pUIHandler->GetUIItemShop()->OnBuyBackList(items);
    }
    else
    {
        // The wait ends before the result is read, so a refusal ends it as well. Placed after the
        // return below, it would leave a refused request pending.
        g_PendingItems.takeBack.End();
        if (!ReadResult(in))
            return;
        if (const uint8_t cell = in.U8(); !in.Failed())
            g_pUIHandler->GetUIItemShop()->OnBuyBackRemoved(cell);
    }
}

// What has been sold, and what has been thrown away.
void RecvItemShopAndBin(ByteReader& in)
{
    // Both enums share this one byte. Take and List belong to the buy-back and every other value
    // goes to the basket. The byte is consumed here, which is why both handlers get the sub-code
    // as an argument.
    const uint8_t sub = in.U8();
    if (IsOneOf(BuyBackSub{sub}, BuyBackSub::Take, BuyBackSub::List))
        RecvBuyBack(BuyBackSub{sub}, in);
    else
        RecvBasket(BasketSub{sub}, in);
}
}  // namespace

PacketRows TradePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::PremiumDraw, RecvPremiumDraw},
        {Command::InvenLock, RecvInvenLock},
        {Command::Coupon, RecvCoupon},
        {Command::PremiumState, RecvPremiumState},
        {Command::InvenExpansion, RecvInvenExpansion},
        {Command::ItemShopAndBin, RecvItemShopAndBin},
    };
    return kRows;
}
