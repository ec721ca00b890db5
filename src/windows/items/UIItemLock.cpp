#include "windows/items/UIItemLock.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemPopup.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextClearPassword = 78;
constexpr int32_t kTextChangePassword = 1080;
constexpr int32_t kTextReleaseAll = 1081;
constexpr int32_t kTextAddEquipped = 1082;
constexpr int32_t kTableTextTitle = 488;
constexpr int32_t kTableTextAddEquipped = 3118;
constexpr int32_t kTableTextReleaseAll = 3119;
constexpr int32_t kTableTextClearPassword = 3147;

constexpr int32_t kMessageItemLocked = 30042;
constexpr int32_t kMessageNothingToLock = 53147;
constexpr int32_t kMessageNothingChanged = 53148;

constexpr SlotRange kEquippedItems[] = {item_slot::kEquipment, {307, 319}, item_slot::kJewels};
}  // namespace

bool CUIItemLock::Cell::IsLocked() const
{
    return placed.Icon() && placed.Icon()->item.state == ItemState::Locked;
}

bool CUIItemLock::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemLock");
    m_area = bind.Area("Area_0");
    m_grid.Bind(*m_area);
    bind.Text("String_0").Caption(GetTableString(kTableTextTitle));

    const auto ask = [this](ItemLockTask task) { return [this, task] { m_popup->Open(task); }; };
    const auto hide = [this] { SetVisible(false); };
    bind.Button("Button_0").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick(hide);
    bind.Button("Button_2").OnClick(hide);
    bind.Button("Button_3").Caption(GetUIString(kTextChangePassword)).OnClick(ask(ItemLockTask::Change));
    bind.Button("Button_4")
        .Caption(GetUIString(kTextReleaseAll))
        .OnClick([this] { ReleaseAll(); })
        ->SetTooltipText(GetTableString(kTableTextReleaseAll));
    bind.Button("Button_5")
        .Caption(GetUIString(kTextAddEquipped))
        .OnClick([this] { AddEquippedItems(); })
        ->SetTooltipText(GetTableString(kTableTextAddEquipped));
    bind.Button("Button_6")
        .Caption(GetUIString(kTextClearPassword))
        .OnClick(ask(ItemLockTask::Clear))
        ->SetTooltipText(GetTableString(kTableTextClearPassword));

    m_popup = &CreateChild<CUIItemPopup>(*this);
    m_popup->LoadFromFile("ui\\ui_itemlock_pw.uif");
    m_popup->SetPos(GetPos() +
                    Point{(GetWidth() - m_popup->GetWidth()) / 2, (GetHeight() - m_popup->GetHeight()) / 2});
    m_popup->SetVisible(false);
    return true;
}

void CUIItemLock::SetVisible(bool visible)
{
    Clear();
    if (visible)
        ListLockedItems();
    else
        m_popup->SetVisible(false);
    CUIItemWndBase::SetVisible(visible);
}

void CUIItemLock::Render()
{
    if (!IsVisible())
        return;
    CUIItemWndBase::Render();
    m_grid.RenderHighlight();
}

// ---- The cells

void CUIItemLock::Clear()
{
    for (Cell& cell : m_cells)
    {
        cell.placed.GiveBack();
        cell.released = false;
    }
    m_added.clear();
}

void CUIItemLock::ListLockedItems()
{
    int cell = 0;
    for (int slot = 0; slot < item_slot::kCount && cell < kCellCount; ++slot)
    {
        const ItemInstance* item =
            item_slot::kSecondInventory.Holds(slot) ? nullptr : g_pMyPlayer->GetInvenItem(slot);
        if (item && item->state == ItemState::Locked && Put(cell, *item, PlacedItem::Hold::Listed))
            ++cell;
    }
}

bool CUIItemLock::Put(int cell, const ItemInstance& item, PlacedItem::Hold hold)
{
    Cell& place = m_cells[static_cast<size_t>(cell)];
    if (!place.placed.Put(*m_area, item, hold))
        return false;
    place.placed.Icon()->SetPos(m_grid.PosOf(cell));
    place.released = false;
    return true;
}

bool CUIItemLock::Add(int cell, const ItemInstance& item)
{
    if (!Put(cell, item, PlacedItem::Hold::Whole))
        return false;
    std::erase(m_added, cell);
    m_added.push_back(cell);
    return true;
}

std::optional<int> CUIItemLock::FindFreeCell(const CUIItemIcon& icon) const
{
    if (icon.GetRow() && !icon.GetRow()->canLock)
        Refuse(kMessageNotLockable);
    else if (icon.GetRow() && icon.item.state != ItemState::Locked)
        for (int cell = 0; cell < kCellCount; ++cell)
            if (!m_cells[static_cast<size_t>(cell)].placed.Icon())
                return cell;
    return std::nullopt;
}

void CUIItemLock::TakeItem(const CUIItemIcon& icon)
{
    if (const std::optional<int> cell = IsPopupShown() ? std::nullopt : FindFreeCell(icon))
        Add(*cell, icon.item);
}

void CUIItemLock::AddEquippedItems()
{
    for (const SlotRange& range : kEquippedItems)
        for (const int slot : range)
            if (const CUIItemIcon* icon = OwnIconAt(slot);
                icon && icon->GetRow() && icon->GetRow()->canLock && !HoldsSlot(slot))
                TakeItem(*icon);
}

bool CUIItemLock::HoldsSlot(int slot) const
{
    return std::ranges::any_of(m_cells, [slot](const Cell& cell) {
        return cell.placed.Icon() && cell.placed.Icon()->item.slot == slot;
    });
}

std::vector<uint16_t> CUIItemLock::GetSlotsToLock() const
{
    std::vector<uint16_t> slots;
    for (const int cell : m_added)
        if (const CUIItemIcon* icon = m_cells[static_cast<size_t>(cell)].placed.Icon())
            slots.push_back(icon->item.slot);
    return slots;
}

std::vector<uint16_t> CUIItemLock::GetSlotsToRelease() const
{
    std::vector<uint16_t> slots;
    for (const Cell& cell : m_cells)
        if (cell.released && cell.IsLocked())
            slots.push_back(cell.placed.Icon()->item.slot);
    return slots;
}

// ---- The mouse

MouseResult CUIItemLock::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, true);
    m_grid.SetHighlight({});
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

bool CUIItemLock::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (IsPopupShown())
        return false;

    Cell* const cell = FindCell(sender);
    switch (message)
    {
    case UIMessage::IconHover:
        if (m_grid.IsArea(sender) && s_pPickedIcon && s_pPickedIcon->GetIconKind() != IconKind::Skill)
            m_grid.SetHighlight(m_grid.SlotAt(g_pLocalInput->MousePos()));
        return true;
    case UIMessage::IconLeftPress:
        if (cell && cell->IsLocked())
            SetReleased(*cell, !cell->released);
        else if (m_grid.IsArea(sender) && IsItemPicked())
            DropPickedItem();
        return true;
    case UIMessage::IconRightPress:
        if (!cell || IsItemPicked())
            return true;
        if (cell->IsLocked())
            SetReleased(*cell, !cell->released);
        else
            cell->placed.GiveBack();
        return true;
    default: return CUIItemWndBase::ReceiveMessage(sender, message);
    }
}

void CUIItemLock::DropPickedItem()
{
    const std::optional<int> target = m_grid.SlotAt(g_pLocalInput->MousePos());
    if (FindFreeCell(*s_pPickedIcon) && IsOneOf(s_iPickMode, PickMode::Bag, PickMode::Jewel) && target &&
        Add(*target, s_pPickedIcon->item))
        CancelPickedItem();
}

CUIItemLock::Cell* CUIItemLock::FindCell(const CJ8UIBase* icon)
{
    const auto found = std::ranges::find_if(
        m_cells, [icon](const Cell& cell) { return icon && cell.placed.Icon() == icon; });
    return found == m_cells.end() ? nullptr : &*found;
}

// ---- Locking and releasing

void CUIItemLock::SetReleased(Cell& cell, bool released)
{
    cell.released = released;
    cell.placed.Icon()->SetLockMark(!released);
}

void CUIItemLock::ReleaseAll()
{
    for (Cell& cell : m_cells)
        if (cell.IsLocked())
            SetReleased(cell, true);
}

void CUIItemLock::Confirm()
{
    const bool hasLocked = std::ranges::any_of(m_cells, &Cell::IsLocked);
    if (!GetSlotsToLock().empty() || !GetSlotsToRelease().empty())
        m_popup->Open(hasLocked ? ItemLockTask::Apply : ItemLockTask::Choose);
    else
        Refuse(hasLocked ? kMessageNothingChanged : kMessageNothingToLock);
}

bool CUIItemLock::IsPopupShown() const
{
    return m_popup->IsVisible();
}

void CUIItemLock::AskAgain()
{
    if (IsVisible() && !IsPopupShown())
        m_popup->SetVisible(true);
}

void CUIItemLock::OnLockReply()
{
    g_pMsgMgr->ShowMessage(kMessageItemLocked);
    g_pUIHandler->GetInventory()->RefreshSlots();
    SetVisible(false);
}
