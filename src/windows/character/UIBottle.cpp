/*
 * Lets the player lay stacks of potions into cells and asks the server to pour them into a bottle.
 * SetBottle chooses the bottle, FindCell judges an item and names a cell for it, and Put lays it
 * there. The amounts are worked out from the held icons whenever they are needed, so there is no
 * running sum to keep in step. AskFill leads to RequestFill, and OnFillDone reports the amount and
 * empties the cells. Moving icons between cells relies on the pick state that the item windows
 * share.
 */
#include "windows/character/UIBottle.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTableTextTitle = 3057;
constexpr int32_t kTableTextStored = 3058;
constexpr int32_t kTableTextTotal = 3059;
constexpr int32_t kTableTextAdded = 3060;
constexpr int32_t kTableTextFill = 3061;

constexpr int32_t kMessageTooMuch = 53080;
constexpr int32_t kMessageAskWaste = 53083;

constexpr Color kFilledColor = 0xFFFFFFA0;
constexpr Color kOverfullColor = 0xFFFF0000;

// What a stack is worth in a bottle.
int64_t FillValue(const CUIItemIcon& icon)
{
    const ItemTableRow* row = icon.GetRow();
    if (!row)
        return 0;
    // The second option counts only where the first is not positive; they are not added up. A
    // stack of 20 at 50 each is worth 1000, and a negative value counts as nothing.
    const int64_t each = row->stats.opt66 > 0 ? row->stats.opt66 : row->stats.opt67;
    return std::max<int64_t>(each, 0) * icon.item.count;
}

bool Fits(const CUIItemIcon& bottle, const CUIItemIcon& filler)
{
    // A bottle of any kind but the health one is treated as a mana bottle.
    return filler.GetItemKind() == (bottle.GetItemKind() == item_kind::kHealthBottle
                                        ? item_kind::kHealthPotion
                                        : item_kind::kManaPotion);
}
}  // namespace

bool CUIBottle::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIBottle");
    m_areas = bind.Controls<kCellCount>("area_%d");
    // Texts 0 to 3 are the title and three labels. Texts 4 to 6 are the amounts for these labels,
    // in the same order: stored, added, total.
    const auto texts = bind.Texts<7>("str_%d");
    texts[0]->SetString(GetTableString(kTableTextTitle));
    texts[1]->SetString(GetTableString(kTableTextStored));
    texts[2]->SetString(GetTableString(kTableTextAdded));
    texts[3]->SetString(GetTableString(kTableTextTotal));
    m_storedText = texts[4];
    m_addedText = texts[5];
    m_totalText = texts[6];

    bind.Button("button_0").Caption(GetTableString(kTableTextFill)).OnClick([this] { AskFill(); });
    bind.Button("button_1").Caption(GetUIString(kTextClose)).OnClick([this] { SetVisible(false); });
    bind.Button("button_2").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIBottle::SetVisible(bool visible)
{
    if (!visible)
    {
        // A pick that began in this window must not outlive it. Picks of other windows are left
        // alone.
        if (s_iPickMode == PickMode::Bottle)
            CancelPickedItem();
        m_bottle.GiveBack();
    }
    ItemPlacingWnd::SetVisible(visible);
}

void CUIBottle::SetBottle(const ItemInstance& bottle)
{
    // The slot alone tells whether it is the same bottle.
    if (m_bottle.Icon() && m_bottle.Icon()->item.slot == bottle.slot)
        return;

    // What lies in the cells was chosen for the bottle before and may not fit this one, so it goes
    // back first.
    GiveAllBack();
    m_bottle.GiveBack();
    if (m_bottle.Put(*m_areas[0], bottle, PlacedItem::Hold::Whole))
        m_bottle.Icon()->SetVisible(false);
    ShowAmounts();
}

// ---- Amounts

int64_t CUIBottle::Stored() const
{
    return m_bottle.Icon() ? m_bottle.Icon()->item.OptionU32(0) : 0;
}

int64_t CUIBottle::Capacity() const
{
    const ItemTableRow* row = m_bottle.Icon() ? m_bottle.Icon()->GetRow() : nullptr;
    // Zero without a bottle or its row.
    return row ? row->baseValue : 0;
}

int64_t CUIBottle::Added() const
{
    int64_t sum = 0;
    for (const PlacedItem& cell : m_cells)
        sum += cell.Icon() ? FillValue(*cell.Icon()) : 0;
    return sum;
}

void CUIBottle::ShowAmounts()
{
    const int64_t total = Stored() + Added();
    m_storedText->SetString(fmt::format("{} / {}", Stored(), Capacity()));
    m_addedText->SetNumber(Added());
    m_totalText->SetString(fmt::format("{} / {}", total, Capacity()));
    // The colour of the added amount serves as the normal one, so the total finds its way back
    // from red. With 900 stored, 200 added and room for 1000, it is red.
    m_totalText->SetColor(total > Capacity() ? kOverfullColor : m_addedText->GetColor());
}

// The items follow the bag, where they may change at any time.
void CUIBottle::Tick()
{
    if (IsVisible())
        ShowAmounts();
    ItemPlacingWnd::Tick();
}

// ---- Putting items in

int CUIBottle::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    if (!RequireUnlocked(icon.item))
        return -1;
    if (!m_bottle.Icon() || !Fits(*m_bottle.Icon(), icon))
    {
        Refuse(kMessageDoesNotGoThere);
        return -1;
    }
    if (FillValue(icon) == 0)
        return -1;
    // Only a bottle that is full already turns a stack away. At 900 of 1000 a stack worth 300
    // still goes in, and the next one is refused.
    if (Stored() + Added() >= Capacity())
    {
        Refuse(kMessageTooMuch);
        return -1;
    }

    // Without an area the first free cell is taken, otherwise only the cell of that area, and only
    // if it is free.
    for (int cell = 0; cell < kCellCount; ++cell)
        if (!Cell(cell).Icon() && (!area || area == m_areas[static_cast<size_t>(cell)]))
            return cell;
    return -1;
}

bool CUIBottle::Put(const CUIItemIcon& icon, int cell)
{
    if (!Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], icon.item, PlacedItem::Hold::Whole))
        return false;
    // The stack stays in; the message just warns that part of it is too much.
    if (Stored() + Added() > Capacity())
        Refuse(kMessageTooMuch);
    ShowAmounts();
    return true;
}

// ---- Moving them about

std::optional<int> CUIBottle::CellAt(const CJ8UIBase& control)
{
    // A filled cell may report either its area or the icon lying on it, so both count as the cell.
    for (int cell = 0; cell < kCellCount; ++cell)
        if (&control == m_areas[static_cast<size_t>(cell)] || &control == Cell(cell).Icon())
            return cell;
    return std::nullopt;
}

bool CUIBottle::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (message == UIMessage::Click && s_iPickMode == PickMode::Bottle)
        CancelPickedItem();
    // Only a left press on a cell is handled here. Everything else goes to the base class, also
    // the click that has just ended a pick.
    const std::optional<int> cell =
        sender && message == UIMessage::IconLeftPress ? CellAt(*sender) : std::nullopt;
    if (!cell)
        return ItemPlacingWnd::ReceiveMessage(sender, message);

    if (!IsItemPicked())
        PickUpItem(Cell(*cell).Icon(), PickMode::Bottle);
    else if (s_iPickMode == PickMode::Bottle)
    {
        // The source has to be read before the pick is cancelled. Dropping an icon on its own cell
        // only cancels.
        const std::optional<int> from = s_pPickSource ? CellAt(*s_pPickSource) : std::nullopt;
        CancelPickedItem();
        if (from && from != cell)
            MoveIcon(*from, *cell);
    }
    else if (!Cell(*cell).Icon())
        return ItemPlacingWnd::ReceiveMessage(sender, message);
    return true;
}

void CUIBottle::MoveIcon(int first, int second)
{
    // Copies the item before giving it back, because the cell has no icon to read from afterwards.
    const auto takeOut = [this](int cell) {
        const CUIItemIcon* icon = Cell(cell).Icon();
        std::optional<ItemInstance> item = icon ? std::optional(icon->item) : std::nullopt;
        Cell(cell).GiveBack();
        return item;
    };
    const auto putIn = [this](int cell, const std::optional<ItemInstance>& item) {
        if (item)
            Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], *item, PlacedItem::Hold::Whole);
    };
    // Both cells are emptied before either is filled, so no item is held twice. If the second cell
    // was empty, the first one stays empty and the swap is a plain move.
    const std::optional<ItemInstance> one = takeOut(first);
    const std::optional<ItemInstance> other = takeOut(second);
    putIn(second, one);
    putIn(first, other);
}

MouseResult CUIBottle::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // A right press on the picked icon's own place puts it down again. The press still goes on to
    // the base class.
    const bool onPicked = s_iPickMode == PickMode::Bottle && s_pPickSource && s_pPickSource->IsIn(point);
    if ((flags & mouse::kRightPress) && onPicked)
        CancelPickedItem();
    return ItemPlacingWnd::MouseProc(flags, point, previous);
}

void CUIBottle::DropOnBag()
{
    // Found before the cancel, as in ReceiveMessage. An icon that came from no cell of this window
    // only loses its pick.
    const std::optional<int> cell = s_pPickSource ? CellAt(*s_pPickSource) : std::nullopt;
    CancelPickedItem();
    if (cell)
        Cell(*cell).GiveBack();
}

// ---- Filling

void CUIBottle::AskFill()
{
    // The player is asked once the total reaches the capacity. RequestFill gathers the slots only
    // when it runs, so a late yes sends what lies in the cells then.
    if (Stored() + Added() < Capacity())
        RequestFill();
    else
        AskYesNo(*this, kMessageAskWaste, {}, IfStillThere(m_cells, [this] { RequestFill(); }));
}

void CUIBottle::RequestFill()
{
    std::vector<uint16_t> slots;
    for (const PlacedItem& cell : m_cells)
        if (cell.Icon())
            slots.push_back(cell.Icon()->item.slot);
    if (!m_bottle.Icon() || slots.empty())
        return;

    // The number of stacks goes before their slots, and ten cells fit its byte easily. m_sent
    // changes only if the request went out, so a refused one does not spoil the amount of the one
    // before.
    if (g_PendingItems.use.Send(Request(Command::ItemAction, ItemSub::FillBottle)
                                    .U16(m_bottle.Icon()->item.slot)
                                    .U8(static_cast<uint8_t>(slots.size()))
                                    .Array(slots)))
        m_sent = Added();
}

// The server has changed the items already.
void CUIBottle::OnFillDone()
{
    // Hiding the window gives the bottle back, so an answer that comes after that shows no
    // message.
    if (!m_bottle.Icon())
        return;
    // The cells follow the bag, which has changed by now, so Added() would no longer give the
    // amount that was asked for.
    g_pMsgMgr->ShowMessage(kMessageReceived, m_sent, kFilledColor);
    GiveAllBack();
    ShowAmounts();
}
