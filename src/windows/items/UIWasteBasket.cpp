/*
 * Shows the discarded items in twelve cells, and lets the player take one back for a fee or clear
 * them all. An item's slot is its index in m_cells, and the cells change through SetContents,
 * DeleteCell and DeleteAll, not when a request is sent. ReceiveMessage turns presses into picking
 * up, dropping or restoring. A restore is checked before the question and again in SendRestore,
 * because the basket, the bag and the money can change while the question is open.
 */
#include "windows/items/UIWasteBasket.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int64_t kRestoreFee = 1'000'000;
// Of an item whose time runs on in the basket.
constexpr ItemState kStateRunsOn{9};

constexpr int32_t kTextAskClear = 931;
constexpr int32_t kTextTitle = 933;
constexpr int32_t kTextClear = 935;
constexpr int32_t kTextWarning = 1000;

constexpr int32_t kMessageTwinRuns = 10134;
}  // namespace

bool CUIWasteBasket::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIWasteBasket");
    bind.Button("btn_close").OnClick([this] {
        CancelPickedItem();
        SetVisible(false);
    });
    bind.Button("btn_clear").Caption(GetUIString(kTextClear)).OnClick([this] { AskClear(); });
    m_grid.Bind(*bind.Area("area_trash"));
    bind.Text("sz_title").Caption(GetUIString(kTextTitle));
    bind.Optional().Text("sz_warning").Caption(GetUIString(kTextWarning));
    return true;
}

void CUIWasteBasket::Render()
{
    if (IsVisible())
        CUIItemWndBase::Render();
}

// ---- The contents

void CUIWasteBasket::RequestContents()
{
    if (!m_contentsKnown)
        m_contentsRequest.Send(Request(Command::ItemShopAndBin, BasketSub::Contents));
}

bool CUIWasteBasket::SetContents(const std::vector<ItemInstance>& items)
{
    // Set for an empty list too, so that RequestContents does not ask again for a basket that
    // holds nothing.
    m_contentsKnown = true;
    if (items.empty() || items.size() > kCellCount)
        return false;

    for (const ItemInstance& item : items)
    {
        // A slot beyond the grid would index outside m_cells, and an item without a table row gets
        // no icon.
        if (item.slot >= kCellCount || !ItemTable::Find(item.itemId))
            continue;
        UIPtr<CUIItemIcon>& icon = m_cells[item.slot];
        icon = CUIItemIcon::Create(item, this);
        UpdateAppraisalMark(*icon);
    }
    // Takes the last item's slot for the highest, so the items must come in rising order of slot.
    // A last slot of 4 empties cells 5 to 11.
    for (size_t cell = items.back().slot + size_t{1}; cell < kCellCount; ++cell)
        DeleteCell(cell);
    ShowAll();
    return true;
}

void CUIWasteBasket::DeleteCell(size_t cell)
{
    if (cell < kCellCount)
        m_cells[cell].reset();
}

void CUIWasteBasket::DeleteAll()
{
    for (UIPtr<CUIItemIcon>& icon : m_cells)
        icon.reset();
}

// What is taken back leaves a gap.
bool CUIWasteBasket::IsFilled() const
{
    return std::ranges::any_of(m_cells, [](const UIPtr<CUIItemIcon>& icon) { return icon != nullptr; });
}

void CUIWasteBasket::ShowAll()
{
    for (int cell = 0; cell < kCellCount; ++cell)
    {
        if (CUIItemIcon* icon = m_cells[static_cast<size_t>(cell)].get())
        {
            icon->MakeAvailable();
            m_grid.Place(icon, cell);
        }
    }
}

void CUIWasteBasket::AskClear()
{
    if (!IsFilled())
        return;
    AskYesNo(*this, GetUIString(kTextAskClear), [this] {
        // Checked again, since the basket may have become empty while the question was open.
        if (IsFilled())
            Send(Request(Command::ItemShopAndBin, BasketSub::Clear));
    });
}

// ---- The mouse

MouseResult CUIWasteBasket::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    DragPickedItem(point, m_grid.IsIn(point));
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

bool CUIWasteBasket::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const auto cell = std::ranges::find(m_cells, sender, &UIPtr<CUIItemIcon>::get);
    // An empty cell holds null, so a null sender would match it without this test.
    const bool isItem = sender && cell != m_cells.end();
    // A picked item comes first: a left press then drops it, even when the press lands on the icon
    // of another cell.
    if (message == UIMessage::IconLeftPress && IsItemPicked())
        DropPickedItem();
    else if (message == UIMessage::IconLeftPress && isItem)
        PickUpItem(cell->get(), PickMode::WasteBasket);
    else if (message == UIMessage::IconRightPress && isItem && !IsItemPicked())
        ConfirmRestore(cell->get(), 0);
    else
        return CUIItemWndBase::ReceiveMessage(sender, message);
    return true;
}

void CUIWasteBasket::DropPickedItem()
{
    if (!IsOneOf(s_iPickMode, PickMode::Bag, PickMode::WasteBasket))
        return;
    // The question is about the item itself, and the dragged copy goes with the pick.
    const CUIItemIcon* item = s_iPickMode == PickMode::Bag ? s_pPickSource.Get() : nullptr;
    // For a pick from the basket itself, item is null and the pick simply ends here.
    CancelPickedItem();
    if (item)
        g_pUIHandler->GetInventory()->ConfirmDiscard(*item);
}

// ---- Taking back

void CUIWasteBasket::ConfirmRestore(const CUIItemIcon* icon, int bagSlot)
{
    const ItemTableRow* row = icon ? icon->GetRow() : nullptr;
    // Slot 0 stands for any free slot, so only another number is tested for an item that lies
    // there. While one take-back is pending, a second is not started.
    if (!row || g_pMyPlayer->IsDyingOrDead() || (bagSlot != 0 && OwnIconAt(bagSlot)) ||
        g_PendingItems.takeBack)
        return;

    // A copy, because the icon may be gone or replaced when the answer comes.
    const ItemInstance item = icon->item;
    const int target = bagSlot != 0 ? bagSlot : FindEmptyBagSlot();
    if (target == item_slot::kNone)
    {
        Refuse(kMessageBagFull);
        return;
    }
    if (item.state == kStateRunsOn && row->periodType == item_period::kMinutes &&
        !HasNoActiveTwin(*row, item_slot::kNone))
    {
        Refuse(kMessageTwinRuns);
        return;
    }

    AskYesNo(*this, FormatTakeBack(*row, kRestoreFee), [this, item, target] { SendRestore(item, target); });
}

// The cell may hold another item by the time that the player has answered.
void CUIWasteBasket::SendRestore(const ItemInstance& item, int bagSlot) const
{
    // Looks the cell up afresh by slot. An empty cell gives null, which RequireSameGoods gets to
    // compare with the copy.
    const CUIItemIcon* icon = item.slot < kCellCount ? m_cells[item.slot].get() : nullptr;
    if (!RequireSameGoods(item, icon))
        return;
    // The money is checked only after the answer. Exactly 1,000,000 is enough.
    if (g_pMyPlayer->m_llMoney < kRestoreFee)
    {
        Refuse(kMessageNotEnoughMoney);
        return;
    }
    // Nothing is sent if the slot has been filled meanwhile. The result of Send goes into
    // takeBack, which ConfirmRestore tests before it asks again.
    if (const std::optional<int> target = RequireStillEmpty(bagSlot))
        g_PendingItems.takeBack = Send(Request(Command::ItemShopAndBin, BasketSub::TakeBack)
                                           .I32(item.itemId)
                                           .U8(item.slot)
                                           .U16(*target));
}
