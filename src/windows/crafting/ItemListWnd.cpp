/*
 * Gathers bag items in a grid and writes them into a request by slot and count. A press on the
 * grid leads to DropAt while an item is on the pointer, and to PickFrom otherwise. m_cells says
 * what lies where, and m_order keeps the cell numbers in the order of placing, which is the order
 * PutList writes. Both are emptied whenever the window opens or closes.
 */
#include "windows/crafting/ItemListWnd.h"

#include "base/CodeSet.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

void ItemListWnd::BindControls(const ChildBinder& bind, int32_t title)
{
    m_area = bind.Control("Area_Slot");
    m_grid.Bind(*m_area);
    bind.Text("Text_Title").Caption(GetUIString(title));
    bind.Button("Button_OK").Caption(GetUIString(kTextOk)).OnClick([this] { OnOK(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
}

void ItemListWnd::SetVisible(bool visible)
{
    // Without this, showing a window that is already open would empty its list.
    if (visible == IsVisible())
        return;
    if (!visible)
        CancelPickedItem();
    for (PlacedItem& cell : m_cells)
        cell.GiveBack();
    m_order.clear();
    CUIItemWndBase::SetVisible(visible);
}

// What the player puts on after all is not to be taken.
void ItemListWnd::Tick()
{
    for (PlacedItem& cell : m_cells)
        if (cell.Icon() && !item_slot::IsInBag(cell.Icon()->item.slot))
            cell.GiveBack();
    CUIItemWndBase::Tick();
}

bool ItemListWnd::Lists(int slot) const
{
    return std::ranges::any_of(
        m_cells, [slot](const PlacedItem& cell) { return cell.Icon() && cell.Icon()->item.slot == slot; });
}

int ItemListWnd::CountListed() const
{
    return static_cast<int>(
        std::ranges::count_if(m_cells, [](const PlacedItem& cell) { return cell.Icon() != nullptr; }));
}

ByteWriter& ItemListWnd::PutList(ByteWriter& request) const
{
    request.U8(static_cast<uint8_t>(CountListed()));
    // An emptied cell keeps its number in m_order, so it is passed over here and the entries still
    // match the count written first.
    for (const int cell : m_order)
        if (const CUIItemIcon* icon = m_cells[static_cast<size_t>(cell)].Icon())
            request.U16(icon->item.slot).U16(icon->item.count);
    return request;
}

// ---- Putting in and taking out

bool ItemListWnd::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (message != UIMessage::IconLeftPress)
        return CUIItemWndBase::ReceiveMessage(sender, message);
    if (const std::optional<int> cell = m_grid.SlotAt(g_pLocalInput->MousePos()))
        IsItemPicked() ? DropAt(*cell) : PickFrom(*cell);
    return true;
}

void ItemListWnd::PickFrom(int cell)
{
    PlacedItem& listed = m_cells[static_cast<size_t>(cell)];
    PickUpItem(listed.Icon(), m_mode);
    // The cell is emptied only after the item has been picked up, so a failed attempt leaves the
    // list as it was.
    if (IsItemPicked())
        listed.GiveBack();
}

void ItemListWnd::DropAt(int cell)
{
    PlacedItem& place = m_cells[static_cast<size_t>(cell)];
    const ItemTableRow* row = s_pPickedIcon->GetRow();
    const int slot = s_pPickedIcon->item.slot;
    // These refusals return before CancelPickedItem, so the item stays on the pointer. Lists keeps
    // a slot from being entered twice.
    if (place.Icon() || !row || !IsOneOf(s_iPickMode, PickMode::Bag, m_mode) || !MayList(row->kind) ||
        !RequireUnlocked(s_pPickedIcon->item) || Lists(slot))
        return;

    // It may have changed on the pointer.
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
    if (own && own->itemId == row->id && place.Put(*m_area, *own, PlacedItem::Hold::Listed))
    {
        place.Icon()->SetPos(m_grid.PosOf(cell));
        // A refilled cell moves to the end and is never numbered twice: with order 2, 0, filling
        // cell 2 again gives 0, 2.
        std::erase(m_order, cell);
        m_order.push_back(cell);
    }
    CancelPickedItem();
}
