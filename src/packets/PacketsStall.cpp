// The player's own stall, and those of others.

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageStallOpen = 3001;
constexpr int32_t kMessageStallClosed = 3002;
constexpr int32_t kMessageSold = 3003;

enum class StallReply : uint8_t
{
    Opened = 1,
    Closed = 2,
    Goods = 3,
    Left = 5,
    Bought = 6,
    Sold = 7,
    NewGoods = 8,
    Prepared = 9,
    Stalls = 16,
};

// One window serves the player's own stall and the visit to another's; IsVisitorView tells which
// it is showing.
CUIPersonShop& Stall()
{
    return *g_pUIHandler->GetUIPersonShop();
}

// The common end for a stall that closes and for a refused Opened or Prepared, so a refusal also
// shows the message about closing.
void RemoveOwnStall()
{
    Stall().ClearAll();
    Stall().SetVisible(false);
    g_pMsgMgr->ShowMessage(kMessageStallClosed);
    g_pUIHandler->GetInventory()->RefreshSlots();
    g_pMyPlayer->ShowMarketStall(false);
}

void RecvOpened(bool accepted)
{
    if (!accepted)
        return RemoveOwnStall();
    g_pMsgMgr->ShowMessage(kMessageStallOpen);
    // The player may have closed it already.
    if (Stall().IsSelling())
        g_pMyPlayer->ShowMarketStall(true);
}

void RecvClosed()
{
    CUIItemWndBase::CancelPickedItem();
    // The player's own stall is taken down in full. A visited one is only hidden, without clearing
    // it and without a message.
    if (!Stall().IsVisitorView())
        return RemoveOwnStall();
    Stall().SetVisible(false);
    g_pUIHandler->GetInventory()->RefreshSlots();
}

void RecvGoods(ByteReader& in)
{
    // The size of one entry: the item in its long form, two bytes of slot and eight of price.
    // CheckCount gets it together with the announced count before the vector is given its length.
    constexpr size_t kEntrySize = ItemInstance::kLongFormSize + sizeof(uint16_t) + sizeof(int64_t);
    std::vector<ItemInstance> goods(in.CheckCount(in.U8(), kEntrySize));
    for (ItemInstance& item : goods)
    {
        item = ReadItem(in);
        item.toSlot = in.U16();
        item.price = in.I64();
    }
    if (!in.Failed())
        Stall().ShowGoods(goods);
}

void RecvBought(ByteReader& in)
{
    const int cell = in.U16();
    const int slot = in.U16();
    const int64_t money = in.I64();
    if (in.Failed())
        return;
    // The packet carries the new total, not the price, so it is assigned rather than subtracted.
    g_pMyPlayer->m_llMoney = money;
    Stall().OnBought(cell, slot);
}

void RecvSold(ByteReader& in)
{
    const int cell = in.U16();
    const int64_t money = in.I64();
    const int buyerSid = in.U16();
    if (in.Failed())
        return;

    // OnSold enters the sale in the stall and returns the item's id, so it has to run even if no
    // message can be shown.
    const ItemTableRow* row = ItemTable::Find(Stall().OnSold(cell));
    const CPlayer* buyer = g_pLifeEntityMgr->FindPlayer(buyerSid);
    // The buyer may no longer be found. Then only the message is left out; the money and the stall
    // are still brought up to date.
    if (row && buyer)
        g_pMsgMgr->ShowMessage(kMessageSold, fmt::format("[{}] {}", row->name, buyer->GetName()));
    g_pMyPlayer->m_llMoney = money;
    // Has to come after OnSold, which may have taken the last item.
    Stall().CloseIfEmpty();
}

void RecvPrepared(ByteReader& in, bool accepted)
{
    if (!accepted)
        return RemoveOwnStall();
    const bool premium = in.Bool8();
    if (!in.Failed())
        Stall().OpenOwn(premium);
}

// Two switches stand on either side of the result check. Opened and Prepared handle a refusal
// themselves, and Left and NewGoods run whatever the result; the replies in the second switch need
// an accepted one.
void RecvPersonShop(ByteReader& in)
{
    const auto sub = in.Read<StallReply>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;

    const bool accepted = AcceptResult(result);
    // Done before the result is looked at, so that a refused visit ends the wait too.
    if (sub == StallReply::Goods)
        Stall().EndVisitRequest();
    switch (sub)
    {
    case StallReply::Opened: return RecvOpened(accepted);
    case StallReply::Prepared: return RecvPrepared(in, accepted);
    case StallReply::Left: return Stall().OnLeft();
    case StallReply::NewGoods:
        // The player may have left meanwhile.
        if (Stall().IsVisible())
            RecvGoods(in);
        return;
    default: break;
    }
    if (!accepted)
        return;
    switch (sub)
    {
    case StallReply::Closed: return RecvClosed();
    case StallReply::Goods: return RecvGoods(in);
    case StallReply::Bought: return RecvBought(in);
    case StallReply::Sold: return RecvSold(in);
    case StallReply::Stalls: return g_pUIHandler->GetUIShopLIstCash()->OnShopListPacket(in);
    default: break;
    }
}
}  // namespace

PacketRows StallPackets()
{
    static constexpr PacketRow kRows[] = {{Command::PersonShop, RecvPersonShop}};
    return kRows;
}
