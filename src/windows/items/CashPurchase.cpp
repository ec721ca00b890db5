#include "windows/items/CashPurchase.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "windows/shell/WebCtrl.h"
#include "world/player/Bag.h"

void SendCashRequest()
{
    SendCommand(Request(Command::CashShop, CashShopSub::Balance));
}

bool BuyWithCash(CashShopSub sub, int32_t itemId, int count)
{
    const int slot = FindEmptyQuickSlot();
    if (slot == item_slot::kNone)
    {
        g_pMsgMgr->ShowMessage(kMessageNoFreePlace);
        return false;
    }
    return SendCommand(Request(Command::CashShop, sub)
                           .I32(itemId)
                           .U16(static_cast<uint16_t>(count))
                           .U16(static_cast<uint16_t>(slot)));
}

void TakePurchases(CWebCtrl& page)
{
    page.onCashComplete = SendCashRequest;
    page.onItemBought = [](int itemId, int count) {
        if (count > 0 && count <= UINT16_MAX && ItemTable::Find(itemId))
            BuyWithCash(CashShopSub::BuyOnPage, itemId, count);
    };
}
