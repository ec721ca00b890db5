// Stalls and shops that sell for more than money, and the locks and extensions of the bag.

#include "base/Unbuilt.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/commands/BuyBackCommands.h"
#include "net/commands/TradeCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/quest/UINPCConver.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIUnlockInven2.h"
#include "world/GameEng.h"
#include "world/Premium.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

namespace
{
void RecvPremiumDraw(ByteReader& in)
{
    g_pUIHandler->GetUIPremiumItemDraw()->OnDrawListPacket(in);
}

// ---- The locks of items and of the bag

void RecvLockCode(ByteReader& in)
{
    CUILockInven2& window = *g_pUIHandler->GetUILockInven2();
    if (ReadResultOrZero(in))
    {
        const std::string code = in.Text8();
        if (in.Failed())
            return;
        window.lockCode = code;
    }
    if (!in.Failed())
        window.Cancel();
}

// The bag is locked, and opens when the player has typed the password.
void AskToUnlock()
{
    g_pUIHandler->HideExisting<CUINPCConver>();
    g_pUIHandler->ShowHUD(true);
    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_pGameEng->ToggleViewFlag();
    g_pUIHandler->CloseAllExcept(WindowId::Map);
    g_pUIHandler->GetUIUnlockInven2()->SetVisible(true);
}

void RecvInvenLock(ByteReader& in)
{
    constexpr int32_t kMessageReleased = 30047;
    constexpr InvenLockSub kAskToUnlock{5};

    const auto sub = in.Read<InvenLockSub>();
    if (sub == kAskToUnlock)
        return AskToUnlock();
    if (sub == InvenLockSub::Lock)
        return RecvLockCode(in);

    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    CUIItemLock& lock = *g_pUIHandler->GetUIItemLock();
    switch (sub)
    {
    case InvenLockSub::LockItems:
        if (AcceptResultOrZero(result))
            lock.OnLockReply();
        break;
    case InvenLockSub::ReleaseItems:
        if (!AcceptResultOrZero(result))
            break;
        g_pMsgMgr->ShowMessage(kMessageReleased);
        lock.SetVisible(false);
        break;
    case InvenLockSub::Unlock:
        AcceptResultOrZero(result);
        g_pUIHandler->GetUIUnlockInven2()->Cancel();
        break;
    case InvenLockSub::ChangePassword: AcceptResultOrZero(result); break;
    case InvenLockSub::ClearPassword:
        lock.SetVisible(false);
        AcceptResultOrZero(result);
        break;
    default: break;
    }
}

void RecvExpired(ByteReader& in)
{
    const ItemTableRow* row = ItemTable::Find(in.I32());
    if (in.Failed() || !row)
        return;

    if (IsOneOf(row->kind, item_kind::kBonusCoupon, item_kind::kGreatBonusCoupon))
        g_Premium.hasBonusCoupon = false;
    else if (row->kind == item_kind::kCoupon)
        g_Premium.hasCoupon = false;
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
    if (in.Failed() || !own || sub == 0 || sub > kExpired)
        return;

    // What is used up stays until the server takes it away.
    ItemInstance counted = *own;
    counted.count = count;
    if (count == 0)
        OwnIconAt(slot)->SetCount(0);
    else
        g_pMyPlayer->UpdateInvenItem(counted);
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

// ---- What has been sold or thrown away

std::vector<ItemInstance> ReadItems(ByteReader& in)
{
    std::vector<ItemInstance> items(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : items)
        item = ReadItem(in);
    return items;
}

void RecvBuyBack(BuyBackSub sub, ByteReader& in)
{
    if (sub == BuyBackSub::List)
    {
        const std::vector<ItemInstance> items = ReadItems(in);
        if (!in.Failed())
            g_pUIHandler->GetUIItemShop()->OnBuyBackList(items);
    }
    else if (ReadResult(in))
    {
        if (const uint8_t cell = in.U8(); !in.Failed())
            g_pUIHandler->GetUIItemShop()->OnBuyBackRemoved(cell);
    }
}

void RecvBasketContents(ByteReader& in)
{
    const std::vector<ItemInstance> items = ReadItems(in);
    if (in.Failed())
        return;

    const bool filled = !items.empty() && items.size() <= CUIWasteBasket::kCellCount;
    if (filled)
        g_pUIHandler->GetUIWasteBasket()->SetContents(items);
    g_pUIHandler->GetInventory()->SetWasteBasketButtons(filled);
}

void RecvItemShopAndBin(ByteReader& in)
{
    const uint8_t sub = in.U8();
    if (IsOneOf(BuyBackSub{sub}, BuyBackSub::Take, BuyBackSub::List))
        return RecvBuyBack(BuyBackSub{sub}, in);

    switch (BasketSub{sub})
    {
    case BasketSub::TakeBack:
        if (!ReadResultOrZero(in))
            return;
        if (const uint8_t cell = in.U8(); !in.Failed())
            g_pUIHandler->GetUIWasteBasket()->DeleteCell(cell);
        break;
    case BasketSub::Contents: return RecvBasketContents(in);
    case BasketSub::Clear:
        // Some servers leave the result out.
        if (!in.AtEnd() && !ReadResultOrZero(in))
            return;
        g_pUIHandler->GetUIWasteBasket()->DeleteAll();
        g_pUIHandler->GetInventory()->SetWasteBasketButtons(false);
        break;
    }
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
