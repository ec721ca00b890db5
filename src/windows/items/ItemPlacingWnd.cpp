/*
 * Carries bag items into a window's cells and back, while the derived class chooses the cell in
 * FindCell and fills it in Put. An item comes in through TakeItem, which names no area, or through
 * Drop, which gets the area as the sender of a press. IsBusy blocks putting in and taking out by
 * the player, but hiding the window gives everything back regardless.
 */
#include "windows/items/ItemPlacingWnd.h"

void ItemPlacingWnd::SetVisible(bool visible)
{
    if (!visible)
        GiveAllBack();
    CUIItemWndBase::SetVisible(visible);
}

const ItemInstance* ItemPlacingWnd::ItemIn(int cell) const
{
    // The checked access throws for a bad index, and kNoCell would become a huge one.
    return m_cells.at(static_cast<size_t>(cell)).Item();
}

const ItemTableRow* ItemPlacingWnd::RowIn(int cell) const
{
    const CUIItemIcon* icon = m_cells.at(static_cast<size_t>(cell)).Icon();
    return icon ? icon->GetRow() : nullptr;
}

uint16_t ItemPlacingWnd::SlotIn(int cell) const
{
    return ItemIn(cell) ? ItemIn(cell)->slot : uint16_t{0};
}

void ItemPlacingWnd::GiveAllBack()
{
    bool any = false;
    for (PlacedItem& cell : m_cells)
    {
        any |= cell.Icon() != nullptr;
        cell.GiveBack();
    }
    // One call covers all cells that were emptied, and there is none if they were empty already.
    if (any)
        OnTakenOut();
}

void ItemPlacingWnd::SetCellsEnabled(bool enabled)
{
    for (const PlacedItem& cell : m_cells)
        if (cell.Icon() && cell.Icon()->IsVisible())
            cell.Icon()->SetEnabled(enabled);
}

// ---- Putting in

void ItemPlacingWnd::TakeItem(const CUIItemIcon& icon)
{
    if (IsBusy())
        return;
    if (const int cell = FindCell(icon, nullptr); cell >= 0)
        Put(icon, cell);
}

bool ItemPlacingWnd::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (IsItemPicked() && message == UIMessage::Click)
        return true;
    if (IsItemPicked() && message == UIMessage::IconLeftPress)
        return sender && Drop(*sender);
    return CUIItemWndBase::ReceiveMessage(sender, message);
}

bool ItemPlacingWnd::Drop(const CJ8UIBase& area)
{
    const CUIItemIcon* source = s_pPickSource;
    if (!source || !TakesPick(s_iPickMode) || IsBusy())
        return false;

    // Cell 0 with a successful Put ends the pick and returns true. A failed Put or kKeepPicked
    // leaves the item on the pointer, and kNoCell ends the pick but returns false.
    const int cell = FindCell(*source, &area);
    const bool stays = cell == kKeepPicked || (cell >= 0 && !Put(*source, cell));
    if (!stays)
        CancelPickedItem();
    return cell >= 0 && !stays;
}

// ---- Taking out

MouseResult ItemPlacingWnd::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, HasSmallCellAt(point));
    if ((flags & mouse::kRightPress) && !IsItemPicked() && TakeOutAt(point))
        return kMouseTaken;
    // The children get the press first. The window sends the message itself only if none of them
    // handled it, so that one press does not drop twice.
    CJ8UIBase* const area = (flags & mouse::kLeftPress) && IsItemPicked() ? AreaAt(point) : nullptr;
    if (!area)
        return CUIItemWndBase::MouseProc(flags, point, previous);
    // The window may also be dragged by it.
    if (!(MouseProcChildren(flags, point, previous) & kMouseHandled))
        ReceiveMessage(area, UIMessage::IconLeftPress);
    return kMouseTaken;
}

bool ItemPlacingWnd::TakeOutAt(Point point)
{
    for (PlacedItem& cell : m_cells)
    {
        if (!cell.Icon() || !cell.Icon()->IsIn(point))
            continue;
        // While busy the press is still taken, but the item stays in its cell.
        if (!IsBusy())
        {
            cell.GiveBack();
            OnTakenOut();
        }
        return true;
    }
    return false;
}
