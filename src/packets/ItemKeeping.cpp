/*
 * Handles the server's replies about item locks, the bag's password, its second tab and the waste
 * basket, and passes them on to the windows concerned. RecvInvenLock first branches off two
 * sub-commands to handlers of their own, then reads one result for the rest. The basket handlers
 * keep the inventory's waste basket buttons in step with the basket. The lock code and the state
 * of the second tab are also stored outside the windows.
 */
#include "packets/ItemKeeping.h"

#include "data/MsgMgr.h"
#include "net/commands/TradeCommands.h"
#include "packets/WireRecords.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UIUnlockInven2.h"
#include "windows/shell/WhileOpen.h"
#include "world/GameEng.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

namespace
{
void RecvLockCode(ByteReader& in)
{
    // A refusal leaves the stored code as it was. The window is cancelled either way, unless the
    // reader has failed.
    if (ReadResult(in))
    {
        const std::string code = in.Text8();
        if (in.Failed())
            return;
        g_SecondInventory.lockCode = code;
    }
    if (!in.Failed())
        g_pUIHandler->GetUILockInven2()->Cancel();
}

// The bag is locked, and opens when the player has typed the password.
void AskToUnlock()
{
    // The key to it has been used.
    g_PendingItems.use.End();
    // The pending use has been ended before this check, so it does not stay open when the window
    // is not shown.
    if (OpensTooLate())
        return;
    g_pUIHandler->ShowHUD(true);
    g_pGameEng->SetCameraMode(CameraMode::Returning);
    // Closing comes first, so that the password window shown after it stays open.
    g_pUIHandler->CloseAll();
    g_pUIHandler->GetUIUnlockInven2()->SetVisible(true);
}

// Whoever has mistyped it goes on with the password, and not with hotkeys.
void RecvUnlocked(uint16_t result)
{
    const bool opens = AcceptResult(result);
    CUIUnlockInven2& window = *g_pUIHandler->GetUIUnlockInven2();
    // Visibility is noted before Cancel, which both outcomes go through. Only a refusal in an open
    // window shows it again.
    const bool asksAgain = !opens && window.IsVisible();
    window.Cancel();
    if (asksAgain)
        window.SetVisible(true);
}

void RecvBasketContents(ByteReader& in)
{
    std::vector<ItemInstance> items(in.CheckCount(in.U8(), ItemInstance::kLongFormSize));
    for (ItemInstance& item : items)
        item = ReadItem(in);
    // A list that breaks off changes neither the basket nor the buttons.
    if (in.Failed())
        return;

    const bool filled = g_pUIHandler->GetUIWasteBasket()->SetContents(items);
    g_pUIHandler->GetInventory()->SetWasteBasketButtons(filled);
}

void RecvTakenBack(ByteReader& in)
{
    // The request ends before the result is read, so that a refusal ends it too.
    g_PendingItems.takeBack.End();
    if (!ReadResult(in))
        return;
    const uint8_t cell = in.U8();
    if (in.Failed())
        return;
    CUIWasteBasket& basket = *g_pUIHandler->GetUIWasteBasket();
    basket.DeleteCell(cell);
    g_pUIHandler->GetInventory()->SetWasteBasketButtons(basket.IsFilled());
}

// An empty body counts as success. Only a result that is there and refuses leaves the basket as it
// is.
void RecvCleared(ByteReader& in)
{
    // Some servers leave the result out.
    if (!in.AtEnd() && !ReadResult(in))
        return;
    g_pUIHandler->GetUIWasteBasket()->DeleteAll();
    g_pUIHandler->GetInventory()->SetWasteBasketButtons(false);
}
}  // namespace

void RecvInvenLock(ByteReader& in)
{
    constexpr int32_t kMessageReleased = 30047;
    // InvenLockSub has no name for 5. The braces make an enum value of the number, which its fixed
    // underlying type allows.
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
        if (!AcceptResult(result))
            return lock.AskAgain();
        lock.OnLockReply();
        break;
    case InvenLockSub::ReleaseItems:
        if (!AcceptResult(result))
            return lock.AskAgain();
        g_pMsgMgr->ShowMessage(kMessageReleased);
        lock.SetVisible(false);
        break;
    case InvenLockSub::Unlock: return RecvUnlocked(result);
    case InvenLockSub::ChangePassword:
        if (!AcceptResult(result))
            lock.AskAgain();
        break;
    case InvenLockSub::ClearPassword:
        // The window closes whatever the result is, and the answer of AcceptResult is not used.
        lock.SetVisible(false);
        AcceptResult(result);
        break;
    default: break;
    }
}

void RecvSecondTabState(ByteReader& in)
{
    constexpr size_t kTextSize = 20;
    const bool open = in.U8() == 1;
    const std::string until = in.FixedText(kTextSize);
    if (in.Failed())
        return;

    // The flag and the text are stored before the windows are told, so a window that looks at them
    // finds the new state.
    g_pMyPlayer->m_bSecondTabOpen = open;
    g_Premium.secondTabUntil = until;
    g_pUIHandler->GetUIQuickSlot()->FollowBag();
    g_pUIHandler->GetInventory()->ShowSecondTabState(until);
}

void RecvBasket(BasketSub sub, ByteReader& in)
{
    switch (sub)
    {
    case BasketSub::TakeBack: return RecvTakenBack(in);
    case BasketSub::Contents: return RecvBasketContents(in);
    case BasketSub::Clear: return RecvCleared(in);
    }
}
