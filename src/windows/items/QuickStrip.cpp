/*
 * Takes items out of the quick strip and into the bag, and applies the server's locking and
 * unlocking of them. A plain item is moved by an ordinary move request, while one in any other
 * state leaves only after the player has said yes, through a request of its own. OnQuickItemLock
 * updates the item's state and, for a dead player, goes on to fetch a revival item.
 */
#include "windows/items/QuickStrip.h"

#include "data/MsgMgr.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "ui/Question.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageAskLeaveQuickStrip = 30095;

const CUIItemIcon* FindInQuickStrip(int kind)
{
    // The order of the slots decides which of several items of a kind is taken.
    for (const int slot : item_slot::kQuickStrip)
        if (const CUIItemIcon* icon = OwnIconAt(slot); icon && icon->GetItemKind() == kind)
            return icon;
    return nullptr;
}

}  // namespace

void AskToLeaveQuickStrip(const ItemInstance& item)
{
    // Runs after the answer, so the empty bag slot is looked for then and not when the question is
    // put.
    const auto leave = [](const ItemInstance& own) {
        if (const std::optional<int> slot = RequireEmptyBagSlot())
            SendItemRequest(ItemSub::QuickStripToBag, own.Towards(*slot));
    };
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    AskYesNo(ItemAsker(), kMessageAskLeaveQuickStrip, row ? row->name : "", IfStillThere(item, leave));
}

bool UseFirstItemOfKind(uint8_t kind)
{
    const CUIItemIcon* icon = FindInQuickStrip(kind);
    if (!icon || icon->CheckSpecialUse())
        return false;

    if (icon->item.state != ItemState::Plain)
    {
        AskToLeaveQuickStrip(icon->item);
        return true;
    }

    // A full bag or a refused move still ends in true: the item was found and dealt with, and the
    // caller need not look elsewhere.
    const std::optional<int> slot = RequireEmptyBagSlot();
    if (slot && RequestMove(icon->item.Towards(*slot)))
        g_pMsgMgr->ShowWarning(item_message::kMovedToBag);
    return true;
}

void OnQuickItemLock(int32_t itemId, uint16_t slot, bool unlocked)
{
    const CUIItemIcon* icon = OwnIconAt(slot);
    // The slot may hold something else by now, so the id has to match before the state is changed.
    if (!icon || icon->item.itemId != itemId || icon->CheckSpecialUse())
        return;

    // Must come before the search below, which would otherwise meet the old state and ask a
    // question instead of moving the item.
    g_pMyPlayer->SetInvenItemState(slot, unlocked ? ItemState::Plain : ItemState::QuickLocked);
    if (unlocked && g_pMyPlayer->GetLifeState() == LifeState::Dead)
        UseFirstItemOfKind(item_kind::kRevival);
}
