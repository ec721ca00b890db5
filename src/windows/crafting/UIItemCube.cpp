/*
 * Collects bag items in a grid of 28 cells and sends their slots in one request once the player
 * has agreed. The buttons for closing only ask the server, whose answer arrives in OnClosed and
 * hides the window. If the window is hidden in another way, SetVisible tells the server itself.
 * While the window is shown, bag items with a cubeValue of 0 are disabled, and MayGoIn refuses
 * them too.
 */
#include "windows/crafting/UIItemCube.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextAccept = 243;
constexpr int32_t kTextTitle = 562;
constexpr int32_t kTextWarning = 579;

constexpr int32_t kMessageNotForCube = 4411;
constexpr int32_t kMessageAsk = 50098;

bool MayGoIn(const CUIItemIcon& icon)
{
    const std::span<const int> slots = UsableBagSlots();
    return std::ranges::count(slots, icon.item.slot) > 0 &&
           !IsOneOf(icon.item.state, ItemState::Running, ItemState::Started) &&
           icon.GetIconKind() == IconKind::Item && icon.GetRow() && icon.GetRow()->cubeValue != 0;
}
}  // namespace

CUIItemCube::CUIItemCube() : ItemPlacingWnd(kCellCount) {}

bool CUIItemCube::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemCube");
    m_area = bind.Control("area_item");
    m_grid.Bind(*m_area);
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Text("text_warn").Caption(GetUIString(kTextWarning));
    bind.Button("button_accept").Caption(GetUIString(kTextAccept)).OnClick([this] { OnAccept(); });
    bind.Button("button_cancel").Caption(GetUIString(kTextCancel)).OnClick(AskToClose);
    bind.Button("button_close").OnClick(AskToClose);
    return true;
}

void CUIItemCube::SetVisible(bool visible)
{
    // Must be read before the base class changes the visibility. Showing an open cube again then
    // leaves the icons as they are.
    const bool changes = visible != IsVisible();
    if (visible)
        g_pUIHandler->GetInventory()->Dock(*this);
    ItemPlacingWnd::SetVisible(visible);
    if (changes)
        DimUnusable(visible);
    // The exchange stores the new state and yields the old one, so the server is asked only on the
    // way from open to hidden.
    if (std::exchange(m_isOpenAtServer, visible) && !visible)
        AskToClose();
}

void CUIItemCube::OnClosed()
{
    // Cleared first, or SetVisible would ask the server to close what it has just closed.
    m_isOpenAtServer = false;
    SetVisible(false);
}

void CUIItemCube::DimUnusable(bool dim)
{
    // The second tab may close while the cube is open.
    for (const int slot : item_slot::kBag)
    {
        CUIItemIcon* icon = OwnIconAt(slot);
        if (!icon || !icon->GetRow() || icon->GetRow()->cubeValue != 0)
            continue;
        icon->SetDisabled(dim);
        icon->SetEnabled(!dim);
        if (!dim)
            PlacedItem::ShowWhatIsLeft(slot);
    }
}

// The answer hides the window.
void CUIItemCube::AskToClose()
{
    SendCommand(Request(Command::ItemCraft, ItemCraftSub::CloseCube));
}

// ---- The cells

int CUIItemCube::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    const auto empty = std::ranges::find(m_cells, nullptr, &PlacedItem::Icon);
    // A full cube matters only if no area was given, since the first empty cell is taken then.
    // Otherwise the mouse position picks the cell.
    if (!area && empty == m_cells.end())
        return kNoCell;
    if ((area && s_iPickMode != PickMode::Bag) || !MayGoIn(icon))
    {
        Refuse(kMessageNotForCube);
        return kNoCell;
    }
    if (!RequireUnlocked(icon.item))
        return kNoCell;
    if (!area)
        return static_cast<int>(empty - m_cells.begin());
    const std::optional<int> cell = m_grid.SlotAt(g_pLocalInput->MousePos());
    // Over a filled cell, or over none, the item stays picked; nothing is exchanged.
    return cell && !ItemIn(*cell) ? *cell : kKeepPicked;
}

bool CUIItemCube::Put(const CUIItemIcon& icon, int cell)
{
    if (!Cell(cell).Put(*m_area, icon.item, PlacedItem::Hold::Whole))
        return false;
    // The cells share a single area, so the grid has to give each icon its position.
    Cell(cell).Icon()->SetPos(m_grid.PosOf(cell));
    return true;
}

void CUIItemCube::OnAccept()
{
    if (CountEmptyBagSlots() <= 0)
        Refuse(kMessageNeedsFreePlaces);
    else
        AskYesNo(*this, kMessageAsk, {}, IfStillThere(m_cells, [this] { SendRequest(); }));
}

void CUIItemCube::SendRequest()
{
    const auto isEmpty = [](const PlacedItem& cell) { return !cell.Icon(); };
    // The count goes out ahead of the slots and must agree with the number written below. Items
    // from slots 14, 20 and 31 are sent as 3, 14, 20, 31.
    const auto filled = std::ssize(m_cells) - std::ranges::count_if(m_cells, isEmpty);
    ByteWriter request = Request(Command::ItemCraft, ItemCraftSub::FillCube).U8(static_cast<uint8_t>(filled));
    for (const PlacedItem& cell : m_cells)
        if (cell.Icon())
            request.U16(cell.Icon()->item.slot);
    Send(request);
    // Comes last, because the slots are read from the placed icons.
    GiveAllBack();
}
