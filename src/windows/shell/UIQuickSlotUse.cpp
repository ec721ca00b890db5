/*
 * Turns mouse presses and hotkeys into actions on the slots. A left press goes to ClickBar, which
 * fills, swaps or picks up a slot; a right press and the hotkeys meet in UseCell, which uses a
 * skill or a stack in the bag. Both work with cells, the places on the screen, and SlotOfCell
 * turns a cell into an index of m_pSlot. The icon on the pointer is shared with the other item
 * windows through CUIItemWndBase.
 */
#include "windows/shell/UIQuickSlot.h"

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIMoveCash.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

MouseResult CUIQuickSlot::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // After a press the bar keeps the mouse only while the pointer stays on exactly that point.
    if (point != m_pressedAt)
        m_pressedAt.reset();
    if (!TakesMouse() || !IsIn(point))
        return CJ8UIBase::MouseProc(flags, point, previous);
    // What lies beside the lock or the extra rows belongs to the ground, and to the buttons of the player and
    // its pets, which reach into it.
    const auto isOnRow = [point](const Row& row) {
        return row.background->IsVisible() && row.background->IsIn(point);
    };
    if (point.y < m_rows[0].background->GetRegion().top && !IsOnLock(point) &&
        std::ranges::none_of(m_rows, isOnRow))
        return kMouseIgnored;

    CUIItemWndBase::DragPickedItem(point, true);
    const bool left = flags & mouse::kLeftPress;
    if (left || (flags & mouse::kRightPress))
    {
        if (IsOnLock(point))
        {
            if (left)
                SetLock(!m_bLocked);
            return kMouseTaken;
        }
        // Row 0 is the main bar, so with one extra bar the rows 0 and 1 are tried.
        for (int row = 0; row <= m_iExtraBars; ++row)
        {
            if (!m_rows[row].area->IsIn(point))
                continue;
            if (left)
                ClickBar(row, point);
            else
                UseInBar(row, point);
            m_pressedAt = point;
            g_pUITooltip->SetVisible(false);
            return kMouseTaken;
        }
    }
    if (m_pressedAt)
        return kMouseInside;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUIQuickSlot::IsOnLock(Point point) const
{
    return m_lockArea->IsIn(point);
}

// Cells count on from row to row: if a page had ten, column 3 of row 1 would be cell 13. A point
// between the cells gives nothing.
std::optional<int> CUIQuickSlot::CellAt(int row, Point point) const
{
    for (int column = 0; column < kSlotsPerPage; ++column)
        if (m_rows[row].cells[column]->IsIn(point))
            return row * kSlotsPerPage + column;
    return std::nullopt;
}

// ---- Filling and emptying slots

void CUIQuickSlot::ClickBar(int row, Point point)
{
    const std::optional<int> cell = CellAt(row, point);
    const CUIItemIcon* picked = CUIItemWndBase::s_pPickedIcon.get();
    if (!cell || (picked && !FitsOnBar(*picked)))
        return;

    const int index = SlotOfCell(*cell);
    // The lock protects only slots that hold an icon; an empty one can be filled even on a locked
    // bar.
    if (!m_pSlot[index])
    {
        if (picked)
            DropOn(index);
    }
    else if (m_bLocked)
        return;
    else if (picked)
        SwapWithPicked(index);
    else
        PickUpFrom(index);
}

bool CUIQuickSlot::DropOn(int index)
{
    const CUIItemIcon& picked = *CUIItemWndBase::s_pPickedIcon;
    if (picked.GetIconKind() == IconKind::Item && IsOnClosedTab(picked.item.slot))
        return RefuseDrop(kMessageSecondTabClosed);

    // The pointer gives up its icon even if the slot refused it. The reference must not be read
    // after the cancel, as it leads to the icon being given up.
    const bool placed = PlaceIcon(picked, index);
    CUIItemWndBase::CancelPickedItem();
    return placed;
}

void CUIQuickSlot::PickUpFrom(int index)
{
    CUIItemIcon& icon = *m_pSlot[index];
    // Whether the item is in use is asked of the stack in the bag, not of the bar's copy.
    const CUIItemIcon* stack = icon.GetIconKind() == IconKind::Item ? OwnIconAt(icon.item.slot) : nullptr;
    if (stack && stack->IsDisabled())
    {
        Refuse(item_message::kItemInUse);
        return;
    }

    CUIItemWndBase::PickUpItem(&icon, PickMode::QuickSlot);
    // The slot is emptied only once the pointer holds the icon, so a pick-up that fails loses
    // nothing.
    if (CUIItemWndBase::IsItemPicked())
        EmptySlot(index);
}

void CUIQuickSlot::SwapWithPicked(int index)
{
    // The copy has to come first, because a successful DropOn replaces the icon in the slot. If
    // PlaceIcon refuses the picked icon, the slot still has its own and the copy is simply let go.
    UIPtr<CUIItemIcon> former = CopyIcon(*m_pSlot[index], index);
    if (!DropOn(index))
        return;

    former->SetParent(g_pJ8UIManager);
    former->SetEnabled(false);
    former->SetVisible(true);
    // DropOn has cancelled the picked icon by now, which leaves the pointer free for the former
    // one.
    CUIItemWndBase::s_pPickedIcon = std::move(former);
    CUIItemWndBase::s_iPickMode = PickMode::QuickSlot;
}

// ---- Using

void CUIQuickSlot::UseByHotkey(int index)
{
    if (!g_pMyPlayer->IsMovementHeld() && !g_PendingItems.refill)
        UseCell(index);
}

void CUIQuickSlot::UseInBar(int row, Point point)
{
    if (const std::optional<int> cell = CellAt(row, point); cell && !CUIItemWndBase::IsItemPicked())
        UseCell(*cell);
}

void CUIQuickSlot::UseCell(int cell)
{
    const CUIItemIcon* icon = IsSlot(cell) ? m_pSlot[SlotOfCell(cell)].get() : nullptr;
    // An empty slot and one whose delay is still running both ignore the press.
    if (!icon || icon->delay.GetRemaining() > 0)
        return;
    if (icon->GetIconKind() == IconKind::Skill)
        g_pMyPlayer->UseSkill(icon->item.itemId);
    else if (const CUIItemIcon* stack = OwnIconAt(icon->item.slot))
    {
        // The bag's stack is what gets checked and used; the bar's icon only tells where it lies.
        // If that place is empty, the press does nothing.
        if (stack->IsDisabled())
            Refuse(item_message::kItemInUse);
        else if (stack->GetRow() && !IsPressedTwice(*stack) && RequireUsable(*stack))
            UseOwnItem(*stack);
    }
}
