/*
 * Shows the second inventory one page at a time and turns drags, right presses and buttons into
 * requests to the server. A drop runs from DropPickedItem through DropOnSlot and MayStore to
 * RequestDrop, which chooses between move, merge and swap; an item sent over from the bag enters
 * at ReceiveFromBag and either merges at once or joins that path at DropOnSlot. The window only
 * places icons that it looks up by slot, so RefreshSlots has to run again when it opens, changes
 * its page or has been sorted. While m_sorting is pending, only clicks get through ReceiveMessage.
 */
#include "windows/items/UIChrInventory2.h"

#include "base/Changed.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/Tabs.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/SecondInventory.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 197;
constexpr int32_t kTextWithdraw = 202;
constexpr int32_t kTextDeposit = 203;
constexpr int32_t kTextSort = 687;

constexpr int32_t kMessageNotWornThere = 10125;

// 6 columns by 10 rows make 60 slots, so page 2, counted from 0, starts 120 slots after the first.
constexpr int kPageSize = CUIChrInventory2::kPageShape.columns * CUIChrInventory2::kPageShape.rows;
constexpr int kLargestStack = 999;
constexpr size_t kTabsWithTooltip = 2;

// The other item would go where this one comes from.
bool MayChangePlaces(const ItemInstance& item, const ItemTableRow& row, const CUIItemIcon& other)
{
    using namespace item_slot;
    // All checks are made on the other item, because it is the one that has to fit into item.slot.
    const int position = other.GetEquipPos();
    if (IsWornByPlayer(item.slot) && !g_pMyPlayer->CanUseItem(other.GetRow(), item.slot))
        return Refuse(item_message::kCannotWear);
    // A worn item can only be exchanged for one with the same equip position.
    if (IsWorn(item.slot) && row.equipPos != position)
        return Refuse(kMessageNotWornThere);
    if (IsWorn(item.slot) && !RequireFittingPet(other.item, *other.GetRow()))
        return false;
    if (!MayWearAtOnce(other.item, item.slot))
        return false;

    // This check does not depend on where the dragged item comes from. Positions outside the three
    // ranges pass whatever the class.
    const bool hasClass = kGear.Holds(position) || kCostume.Holds(position) || kCharms.Holds(position);
    return !hasClass || CanClassUseItem(g_pMyPlayer->m_iClass, other.GetRow()->classReq) ||
           Refuse(item_message::kCannotWear);
}

// These requests do not wait for each other, as the bag's do. True when one went out.
bool RequestDrop(const CUIChrInventory2& window, const ItemInstance& item, const ItemTableRow& row)
{
    // The order of the cases matters: an empty cell means split or move, and only an occupied one
    // leads to the checks for merge and swap.
    const CUIItemIcon* other = OwnIconAt(item.toSlot);
    const bool stacks = equip_pos::IsStackable(row.equipPos);
    if (!other && stacks && item.count > 1 && g_pLocalInput->IsShiftDown())
    {
        // Nothing has been sent yet when the keypad opens, hence the false: the caller must not
        // count the item as stored.
        g_pUIHandler->GetUICalculation()->Ask(window, KeypadMode::Split, item);
        return false;
    }
    if (!other)
        return SendItemRequest(ItemSub::Move, item);
    if (!MayChangePlaces(item, row, *other))
        return false;
    // Two items with the same id that do not stack go on to the swap.
    if (stacks && other->item.itemId == item.itemId)
        return SendItemRequest(ItemSub::Merge, item);
    const auto swap = ItemSwap::Of(ItemSwap::Kind::Drag, item, other->item);
    return RequireOpenPlaces(swap) && SendItemRequest(ItemSub::Swap, swap);
}

bool HasRoomFor(const CUIItemIcon& stack, const ItemInstance& item)
{
    // With 600 in the cell, 399 more still fit (999), but 400 would make 1000 and the stack is
    // passed over.
    return stack.item.itemId == item.itemId && stack.IsSpecialEquipPos() && stack.SameOptions(item) &&
           stack.item.count + item.count <= kLargestStack;
}
}  // namespace

bool CUIChrInventory2::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIChrInventory2");
    m_grid.Bind(*bind.Area("Area_Inven"));
    m_tabs = bind.Buttons<4>("Button_Tab%d", 1).OnClick([this](int page) { ShowPage(page); });
    m_moneyText = bind.Text("Text_Money");
    bind.Text("String_Title").Caption(GetUIString(kTextTitle));
    bind.Button("Button_Money1").Caption(GetUIString(kTextDeposit)).OnClick([this] {
        OpenMoneyWindow(KeypadMode::Deposit);
    });
    bind.Button("Button_Money2").Caption(GetUIString(kTextWithdraw)).OnClick([this] {
        OpenMoneyWindow(KeypadMode::Withdraw);
    });
    bind.Button("Button_Sort").Caption(GetUIString(kTextSort)).OnClick([this] { Sort(); });
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIChrInventory2::SetVisible(bool visible)
{
    // The base goes first, since RefreshSlots looks at IsVisible and would do nothing before it.
    CUIItemWndBase::SetVisible(visible);
    const bool wasOpen = std::exchange(m_open, visible);
    if (visible)
        return RefreshSlots();

    // A window is also hidden as it is made, which may be in the middle of a drag in the bag.
    if (!wasOpen)
        return;
    CancelPickedItem();
}

void CUIChrInventory2::Tick()
{
    // Visibility is tested first, so a change while hidden is not marked as shown and gets written
    // on the first tick after opening.
    if (IsVisible() && Changed(m_moneyShown, g_SecondInventory.money))
        m_moneyText->SetString(FormatMoney(g_SecondInventory.money));
    CUIItemWndBase::Tick();
}

void CUIChrInventory2::Render()
{
    if (!IsVisible())
        return;

    SelectTab(m_tabs, m_page, UIState::Highlighted);
    CUIItemWndBase::Render();
    m_grid.RenderHighlight();
}

// ---- Pages

void CUIChrInventory2::RefreshSlots()
{
    // Goes over the whole range, not just the shown page. An empty slot hands the grid a null
    // icon.
    if (IsVisible())
        for (const int slot : item_slot::kSecondInventory)
            m_grid.Place(OwnIconAt(slot), slot);
}

void CUIChrInventory2::ShowPage(int page)
{
    if (page < 0 || page >= std::ssize(m_tabs))
        return;

    m_page = page;
    // m_lastStored belongs to the page being left. If it still counted, a slot from the last page
    // would rule out every empty cell of the first.
    m_storing.End();
    m_grid.ShowFrom(item_slot::kSecondInventory.first + page * kPageSize);
    RefreshSlots();
}

bool CUIChrInventory2::IsUsable(int slot) const
{
    // Refuse comes last, so the message appears only for a slot of the extension while that is
    // closed.
    return g_SecondInventory.extended || !item_slot::kSecondInventoryExtension.Holds(slot) ||
           Refuse(item_message::kExtensionClosed);
}

// ---- Buttons

void CUIChrInventory2::OpenMoneyWindow(KeypadMode mode)
{
    if (IsItemPicked())
        return;

    g_pUIHandler->GetUICalculation()->Ask(*this, mode);
}

void CUIChrInventory2::Sort()
{
    if (m_sorting || !RequireItemWindowsClosed())
        return;

    CancelPickedItem();
    // Has to happen before the icons are replaced; OnSorted puts the periods back.
    m_savedPeriods.Save(item_slot::kSecondInventory);
    m_sorting = SendCommand(Request(Command::Inven2Slot, SortSub::Sort));
}

void CUIChrInventory2::OnSorted()
{
    m_sorting.End();
    m_savedPeriods.Restore(item_slot::kSecondInventory);
    RefreshSlots();
}

// ---- The mouse

bool CUIChrInventory2::Refuses(Point point) const
{
    return m_grid.IsIn(point);
}

MouseResult CUIChrInventory2::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, m_grid.IsIn(point));
    // Cleared on each mouse event, so the highlight lasts only if an IconHover message sets it
    // again.
    m_grid.SetHighlight({});
    for (size_t i = 0; i < m_tabs.size(); ++i)
    {
        if (!m_tabs[i]->IsIn(point))
            continue;
        // Only the first two tabs show the end of the extension, and only when there is a text for
        // it and no other tooltip is up.
        if (i < kTabsWithTooltip && !g_SecondInventory.extendedUntil.empty() && !g_pUITooltip->IsVisible())
            g_pUITooltip->ShowFor(*m_tabs[i], g_SecondInventory.extendedUntil);
        if (flags & mouse::kLeftPress)
            ReceiveMessage(m_tabs[i], UIMessage::Click);
    }
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

bool CUIChrInventory2::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // What is being sorted stays where it is; the buttons still work.
    if (m_sorting && message != UIMessage::Click)
        return false;

    // Null when the sender is not an icon, such as an empty cell. Dropping works without one;
    // picking up and returning to the bag need it.
    auto* const icon = dynamic_cast<CUIItemIcon*>(sender);
    switch (message)
    {
    case UIMessage::IconHover:
        if (IsItemPicked() && m_grid.IsArea(sender))
            m_grid.HighlightFreeSlot();
        return true;
    case UIMessage::IconLeftPress:
        if (IsItemPicked())
            DropPickedItem();
        else
            PickUpFromSlot(icon);
        return true;
    case UIMessage::IconRightPress:
        return icon && !IsItemPicked() && RequireNoNumberAsked() && ReturnToBag(icon->item);
    default: return CUIItemWndBase::ReceiveMessage(sender, message);
    }
}

void CUIChrInventory2::PickUpFromSlot(CUIItemIcon* icon)
{
    if (icon && IsOwnIcon(*icon))
        g_pUIHandler->PickUpItem(icon);
}

// ---- Storing

void CUIChrInventory2::DropPickedItem()
{
    if (!IsOneOf(s_iPickMode, PickMode::Bag, PickMode::SecondInventory, PickMode::Equipment, PickMode::Jewel))
        return;

    // A copy, because DropOnSlot cancels the pick before the request is built from the item.
    const ItemInstance item = s_pPickedIcon->item;
    const std::optional<int> target = m_grid.SlotAt(g_pLocalInput->MousePos());
    // If no branch applies, because the pointer is over no cell or the item is running, nothing
    // happens and the item stays on the pointer.
    if (!s_pPickSource)
        CancelPickedItem();
    else if (item.state == ItemState::Locked)
        RefuseDrop(item_message::kNotStorable);
    else if (s_pPickedIcon->GetItemSubKind() == item_sub_kind::kPersonal)
        RefuseDrop(kMessagePersonal);
    else if (target && item.state != ItemState::Running)
        DropOnSlot(item.Towards(*target));
}

bool CUIChrInventory2::DropOnSlot(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // Refused before the pick is cancelled, unlike the refusals in MayStore, which come after it.
    if (row && IsBoundByPeriod(item, *row))
        return Refuse(item_message::kNotStorable);

    CancelPickedItem();
    return row && MayStore(item, *row) && RequestDrop(*this, item, *row);
}

bool CUIChrInventory2::MayStore(const ItemInstance& item, const ItemTableRow& row) const
{
    if (!IsUsable(item.toSlot))
        return false;
    if (row.tradeRule == trade_rule::kBoundToBag)
        return Refuse(item_message::kNotStorable);
    // Putting an item back where it came from ends quietly, without a message or a request.
    if (item.toSlot == item.slot)
        return false;
    if (StaysWithItsOwner(item))
        return Refuse(item_message::kNotStorable);
    if (IsOnClosedTab(item.slot))
        return Refuse(item_message::kSecondTabClosed);
    return RequireFree(item);
}

void CUIChrInventory2::ReceiveFromBag(const CUIItemIcon& icon)
{
    const ItemInstance item = icon.item;
    if (item.IsLocked())
        Refuse(kMessageLocked);
    else if (icon.GetItemSubKind() == item_sub_kind::kPersonal)
        Refuse(kMessagePersonal);
    else if (item.state == ItemState::Running)
        Refuse(item_message::kItemInUse);
    else if (item.itemId != 0)
        StoreOnShownPage(item);
}

void CUIChrInventory2::StoreOnShownPage(const ItemInstance& item)
{
    // One pass looks for both: a stack with room wins over an empty cell, even one found earlier.
    // While m_storing is pending, cells up to m_lastStored are skipped, since they may look empty
    // only because the answer is still on its way. If the last item went to the fifth cell, the
    // next goes to the sixth or later.
    std::optional<int> empty;
    for (const int slot : m_grid.ShownSlots())
    {
        const CUIItemIcon* stack = OwnIconAt(slot);
        if (!stack && !empty && !(m_storing && slot <= m_lastStored))
            empty = slot;
        if (!stack || !HasRoomFor(*stack, item))
            continue;

        // A merge does not pass through DropOnSlot, so the slot is checked here. The search ends
        // with this stack even when the request is refused.
        if (IsUsable(slot) && RequireFree(item))
            SendItemRequest(ItemSub::Merge, item.Towards(slot));
        return;
    }
    if (!empty || !DropOnSlot(item.Towards(*empty)))
        return;
    // Reached only when a request went out. A refusal or an opened keypad leaves the earlier mark
    // as it was.
    m_lastStored = *empty;
    m_storing.Restart();
}
