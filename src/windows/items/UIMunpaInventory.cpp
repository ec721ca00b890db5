/*
 * Shows the guild's storehouse page by page and turns drags and buttons into requests to the
 * server. RequestContents asks for the items, and TakesContents tells whether an answer is still
 * wanted. A press picks an item up into the statics of CUIItemWndBase, and the next one drops it
 * through DropPickedItem. Hiding the window tells the server, ends the pick and deletes the stored
 * items, apart from those in m_takenOut that are on their way to the bag.
 */
#include "windows/items/UIMunpaInventory.h"

#include "base/Changed.h"
#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/Tabs.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/GuildStorehouse.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextFirstTab = 198;
constexpr int32_t kTextWithdraw = 202;
constexpr int32_t kTextDeposit = 203;
constexpr int32_t kTableTextTitle = 358;

// 6 columns by 10 rows make 60 slots, so page 2, the third, starts 120 slots after the first.
constexpr int kPageSize = CUIMunpaInventory::kPageShape.columns * CUIMunpaInventory::kPageShape.rows;
}  // namespace

bool CUIMunpaInventory::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaInventory");
    m_grid.Bind(*bind.Area("Area_Inven"));
    // The names of the buttons count from 1, the pages from 0.
    m_tabs = bind.Buttons<kPageCount>("Button_Tab%d", 1).OnClick([this](int page) { ShowPage(page); });
    for (int page = 0; page < kPageCount; ++page)
        m_tabs[static_cast<size_t>(page)]->SetText(GetUIString(kTextFirstTab + page));
    bind.Text("Text_Title").Caption(GetTableString(kTableTextTitle));
    m_moneyText = bind.Text("Text_Money");
    bind.Button("Button_Money1").Caption(GetUIString(kTextDeposit)).OnClick([this] {
        OpenMoneyWindow(KeypadMode::GuildDeposit);
    });
    bind.Button("Button_Money2").Caption(GetUIString(kTextWithdraw)).OnClick([this] {
        OpenMoneyWindow(KeypadMode::GuildWithdraw);
    });
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIMunpaInventory::SetVisible(bool visible)
{
    // The exchange clears the flag as it reads it, so hiding the window repeatedly sends the
    // command once for each time that the storehouse was open.
    if (!visible && std::exchange(g_GuildStorehouse.isOpen, false))
        SendCommand(Request(Command::Guild, GuildSub::CloseStorage));
    CUIItemWndBase::SetVisible(visible);
    const bool wasShown = std::exchange(m_shown, visible);
    if (visible)
        return RefreshSlots();

    // A window is also hidden as it is made, which the first item brings about.
    if (!wasShown)
        return;
    // Comes before the deletion, as the source of the pick may be one of the icons that are about
    // to go.
    CancelPickedItem();
    // A late reply still finds what it puts into the bag. All go when the storehouse is opened again.
    for (const int slot : item_slot::kStorage)
        if (!m_takenOut.contains(slot))
            g_pMyPlayer->DeleteStorageItem(slot);
    m_takenOut.clear();
}

void CUIMunpaInventory::Tick()
{
    // The amount shown starts out empty, so the first Tick writes the text even for an amount of
    // 0.
    if (IsVisible() && Changed(m_moneyShown, g_GuildStorehouse.money))
        m_moneyText->SetString(FormatMoney(*m_moneyShown));
    CUIItemWndBase::Tick();
}

void CUIMunpaInventory::Render()
{
    if (!IsVisible())
        return;

    SelectTab(m_tabs, m_page, UIState::Highlighted);
    CUIItemWndBase::Render();
    m_grid.RenderHighlight();
}

void CUIMunpaInventory::RefreshSlots()
{
    if (!IsVisible())
        return;
    // Goes through the slots of all pages; the grid knows which of them are on the current one.
    for (const int slot : item_slot::kStorage)
    {
        CUIItemIcon* icon = StorageIconAt(slot);
        m_grid.Place(icon, slot);
        // The picked icon is represented by its dragged copy, so it is hidden again after the grid
        // has placed it.
        if (icon && (icon->IsDisabled() || icon == s_pPickSource.Get()))
            icon->SetVisible(false);
    }
}

void CUIMunpaInventory::RequestContents()
{
    if (IsVisible() && SendCommand(Request(Command::Guild, GuildSub::OpenStorage)))
        m_contentsRequest.Begin();
}

bool CUIMunpaInventory::TakesContents()
{
    // Has to be read before End clears it. An answer to this window's own request is dropped if
    // the window has been hidden since, while contents that it did not ask for are taken even
    // then.
    const bool asked = m_contentsRequest.IsOut();
    m_contentsRequest.End();
    return IsVisible() || !asked;
}

void CUIMunpaInventory::ShowPage(int page)
{
    m_page = page;
    m_grid.ShowFrom(page * kPageSize);
    RefreshSlots();
}

void CUIMunpaInventory::OpenMoneyWindow(KeypadMode mode)
{
    if (IsItemPicked())
        return;
    g_pUIHandler->GetUICalculation()->Ask(*this, mode);
}

// ---- The mouse

bool CUIMunpaInventory::Refuses(Point point) const
{
    return m_grid.IsIn(point);
}

MouseResult CUIMunpaInventory::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, m_grid.IsIn(point));
    // Cleared at each mouse event; IconHover sets it again while an item is held over a cell that
    // can take it.
    m_grid.SetHighlight({});
    const auto tab =
        std::ranges::find_if(m_tabs, [point](const CJ8UIButton* button) { return button->IsIn(point); });
    if (tab != m_tabs.end())
    {
        if (!g_GuildStorehouse.tooltip.empty() && !g_pUITooltip->IsVisible())
            g_pUITooltip->ShowFor(**tab, g_GuildStorehouse.tooltip);
        // On the press, so that an item can be carried to another page.
        if (flags & mouse::kLeftPress)
            ReceiveMessage(*tab, UIMessage::Click);
    }
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

bool CUIMunpaInventory::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    switch (message)
    {
    case UIMessage::IconHover:
        if (m_grid.IsArea(sender) && IsItemPicked())
        {
            const std::optional<int> slot = PointedSlot();
            m_grid.SetHighlight(slot && CanDropToStorage(*slot) ? slot : std::nullopt);
        }
        return true;
    case UIMessage::IconLeftPress:
        if (IsItemPicked())
            DropPickedItem();
        else
            PickUpFromSlot(sender);
        return true;
    default: return CUIItemWndBase::ReceiveMessage(sender, message);
    }
}

void CUIMunpaInventory::PickUpFromSlot(const CJ8UIBase* icon)
{
    const auto* const item = dynamic_cast<const CUIItemIcon*>(icon);
    // The bag may use the same slot number, so the icon found by number must also be the very one
    // that was pressed.
    if (CUIItemIcon* stored = item ? StorageIconAt(item->item.slot) : nullptr; stored == icon)
        g_pUIHandler->PickUpStorageItem(stored);
}

void CUIMunpaInventory::TakeOut(const ItemInstance& item)
{
    // Between bag and storehouse the slot of the bag goes first in either direction: here it is
    // the target, in DropPickedItem the source. The slot is remembered only if the request went
    // out, or an item that stays would escape the deletion when the window is hidden.
    if (SendCommand(Request(Command::Guild, GuildSub::MoveStorageItem)
                        .U8(storage_move::kToBag)
                        .U16(item.toSlot)
                        .U16(item.slot)))
        m_takenOut.insert(item.slot);
}

std::optional<int> CUIMunpaInventory::PointedSlot() const
{
    // The cell under the middle of the dragged icon counts, not the one under its corner. With
    // cells of 32, an icon at (100, 40) is tested at (116, 56). An item must be picked, since the
    // copy is used unchecked.
    constexpr int kHalfCell = kPageShape.cellSize / 2;
    return m_grid.SlotAt(s_pPickedIcon->GetPos() + Point{kHalfCell, kHalfCell});
}

void CUIMunpaInventory::DropPickedItem()
{
    if (!IsOneOf(s_iPickMode, PickMode::Bag, PickMode::Storage))
        return;

    // A copy, because CancelPickedItem below deletes the icon that it comes from. The returns
    // before that call leave the item on the pointer.
    const ItemInstance item = s_pPickedIcon->item;
    const std::optional<int> target = PointedSlot();
    if (item.state == ItemState::Running)
    {
        Refuse(kMessageLocked);
        return;
    }
    // The slots of the bag and of the storehouse are counted apart.
    const bool isStored = s_iPickMode == PickMode::Storage;
    if (!target || !(isStored ? RequireUnlocked(item) : RequireRemovable(item)))
        return;

    // Read before the cancel, which clears the reference. If the source was deleted during the
    // pick, nothing is sent.
    const bool isStillThere = s_pPickSource != nullptr;
    CancelPickedItem();
    if (!isStillThere || (isStored && *target == item.slot))
        return;
    const bool isSent = SendCommand(Request(Command::Guild, GuildSub::MoveStorageItem)
                                        .U8(isStored ? storage_move::kWithin : storage_move::kFromBag)
                                        .U16(item.slot)
                                        .U16(*target));
    // Only moves within the storehouse are noted here, as pairs of slots. Items from the bag are
    // not.
    if (isSent && isStored)
        g_GuildStorehouse.askedSwaps.Add(item.slot, *target);
}
