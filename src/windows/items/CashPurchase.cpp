/*
 * Sends the cash shop's balance and purchase requests, for callers in the program as well as for a
 * web page's reports. BuyWithCash reserves a slot of the quick strip by sending the order through
 * that slot's own Pending, and FindFreePlace skips slots whose Pending is still set.
 */
#include "windows/items/CashPurchase.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/Pending.h"
#include "windows/shell/WebCtrl.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
// The places of what has been ordered. A refusal names none, so that one that stays empty is free again soon.
std::array<Pending, item_slot::kQuickStrip.Count()> s_ordered;

Pending& OrderFor(int slot)
{
    // `slot` has to lie in kQuickStrip, as the index is its distance from the strip's first slot.
    return s_ordered[static_cast<size_t>(slot - item_slot::kQuickStrip.first)];
}

std::optional<int> FindFreePlace()
{
    for (const int slot : item_slot::kQuickStrip)
        if (!g_pMyPlayer->GetInvenItem(slot) && !OrderFor(slot))
            return slot;
    return std::nullopt;
}
}  // namespace

void SendCashRequest()
{
    SendCommand(Request(Command::CashShop, CashShopSub::Balance));
}

bool BuyWithCash(CashShopSub sub, int32_t itemId, int count)
{
    const std::optional<int> slot = FindFreePlace();
    if (!slot)
    {
        g_pMsgMgr->ShowMessage(kMessageNoFreePlace);
        return false;
    }
    return OrderFor(*slot).SendCommand(Request(Command::CashShop, sub)
                                           .I32(itemId)
                                           .U16(static_cast<uint16_t>(count))
                                           .U16(static_cast<uint16_t>(*slot)));
}

void TakePurchases(CWebCtrl& page)
{
    page.onCashComplete = SendCashRequest;
    page.onItemBought = [](int itemId, int count) {
        // The count is sent as 16 bits, so 65536 would go out as 0. Such counts, and ids without a
        // table row, are dropped without a message.
        if (count > 0 && count <= UINT16_MAX && ItemTable::Find(itemId))
            BuyWithCash(CashShopSub::BuyOnPage, itemId, count);
    };
}
