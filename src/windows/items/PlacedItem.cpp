/*
 * Keeps copies of the player's items in window cells and makes the bag's icons show what those
 * copies leave over. Each copy that holds something is entered in the shared list s_holding;
 * CountHeld sums that list for a slot, and Refresh derives the bag icon's count and dimming from
 * the sum and the player's record. Put and Follow enter a copy, GiveBack and Consume remove it,
 * and OnItemChanged and OnItemsMoved keep the copies in step with the bag. Since nothing is added
 * to or subtracted from the icon itself, each change of the list must be followed by a refresh of
 * its slot.
 */
#include "windows/items/PlacedItem.h"

#include "data/TableMgr.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

// The sum of all that the windows hold of one slot.
struct PlacedItem::Held
{
    bool whole = false;
    bool hidden = false;
    int units = 0;
};

PlacedItem::PlacedItem() = default;

PlacedItem::~PlacedItem()
{
    // Takes the pointer off s_holding, which would otherwise dangle, and frees the bag's icon.
    GiveBack();
}

int PlacedItem::Slot() const
{
    return m_icon->item.slot;
}

PlacedItem::Held PlacedItem::CountHeld(int slot)
{
    Held held;
    for (const PlacedItem* placed : s_holding)
    {
        // Listed copies only name the item, so they take nothing from it.
        if (placed->Slot() != slot || placed->m_hold == Hold::Listed)
            continue;
        if (placed->m_hold == Hold::Units)
            held.units += placed->m_icon->item.count;
        else
            held.whole = true;
        // A Hidden copy has set `whole` above as well, so its item counts as held entirely.
        held.hidden |= placed->m_hold == Hold::Hidden;
    }
    return held;
}

bool PlacedItem::IsLeft(const ItemInstance& item, Hold hold, int units)
{
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(item.slot);
    const Held held = CountHeld(item.slot);
    if (!own || own->itemId != item.itemId)
        return false;
    // Several results may have joined one stack.
    if (hold == Hold::Listed || (hold == Hold::Hidden && held.hidden))
        return true;
    // Whole and Units exclude each other. From a stack of 10 with 7 units held, 3 more can be had
    // but not 4, and the stack as a whole cannot be had at all.
    if (held.whole)
        return false;
    return hold == Hold::Units ? units > 0 && held.units + units <= own->count : held.units == 0;
}

bool PlacedItem::Put(const CJ8UIBase& cell, const ItemInstance& item, Hold hold, CellLook look, int units)
{
    // With Hold::Nothing the bag is not asked, as the item may belong to somebody else.
    if (m_icon || !ItemTable::Find(item.itemId) || (hold != Hold::Nothing && !IsLeft(item, hold, units)))
        return false;

    m_icon = ShowItemIn(cell, item, look);
    // The count is set before the holding starts, because StartHolding works out the bag's icon at
    // once and CountHeld reads the units from the copy.
    if (hold == Hold::Units)
        ShowCount(units);
    StartHolding(hold);
    return true;
}

bool PlacedItem::Follow(CJ8UIBase& window, const ItemInstance& item)
{
    // What was followed before is given up first, even if the new item is then refused.
    GiveBack();
    if (!ItemTable::Find(item.itemId) || !IsLeft(item, Hold::Listed, 1))
        return false;
    // Nobody sees it, so that it needs no picture.
    m_icon = MakeUI<CUIItemIcon>();
    m_icon->SetVisible(false);
    m_icon->SetParent(&window);
    m_icon->item = item;
    StartHolding(Hold::Listed);
    return true;
}

void PlacedItem::StartHolding(Hold hold)
{
    m_hold = hold;
    // Such a copy stays off the list, so changes in the bag never reach it.
    if (hold == Hold::Nothing)
        return;
    s_holding.push_back(this);
    ShowWhatIsLeft(Slot());
}

void PlacedItem::ShowCount(int count)
{
    m_ownCount = static_cast<uint16_t>(count);
    m_icon->SetCount(count);
}

const ItemInstance* PlacedItem::Item() const
{
    return m_icon ? &m_icon->item : nullptr;
}

void PlacedItem::GiveBack()
{
    if (!m_icon)
        return;

    // Slot() reads the icon, so the number has to be taken before the icon goes.
    const int slot = Slot();
    m_icon.reset();
    m_ownCount = 0;
    // Refresh is called directly: if this was the last copy for the slot, ShowWhatIsLeft would
    // find no holder and leave the bag's icon dimmed or with too low a count.
    if (std::erase(s_holding, this) > 0)
        Refresh(slot);
}

void PlacedItem::Consume()
{
    if (!m_icon)
        return;

    // All three values are saved first, because GiveBack destroys the icon. It also has to run
    // before the bag's record changes, so that the units are not counted as held and used up at
    // once.
    const int slot = Slot();
    const int units = m_icon->item.count;
    const Hold hold = m_hold;
    GiveBack();
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
    if (!own || (hold != Hold::Whole && hold != Hold::Units))
        return;
    // Holding 3 of 8 leaves a stack of 5; holding 3 when the bag has 3 or fewer removes the item.
    if (hold == Hold::Whole || own->count <= units)
        return g_pMyPlayer->DeleteInvenItem(slot);

    ItemInstance rest = *own;
    rest.count = static_cast<uint16_t>(own->count - units);
    g_pMyPlayer->UpdateInvenItem(rest);
}

bool PlacedItem::IsHidden(const CUIItemIcon& icon)
{
    // Only the bag's own icon is hidden, not the copy in the window. The empty list is tested
    // first, as it spares the other two steps.
    return !s_holding.empty() && IsOwnIcon(icon) && CountHeld(icon.item.slot).hidden;
}

bool PlacedItem::IsHeld(int slot)
{
    const Held held = CountHeld(slot);
    return held.whole || held.units > 0;
}

bool PlacedItem::IsAnyInUse()
{
    // A copy that is merely Listed counts only while its window is shown; the other holds count
    // regardless.
    return std::ranges::any_of(s_holding, [](const PlacedItem* placed) {
        return placed->m_hold != Hold::Listed || placed->m_icon->GetParent()->IsShown();
    });
}

std::vector<ItemInstance> ItemsIn(std::span<const PlacedItem> cells)
{
    // One record for each cell, so that the index in the result is the index of the cell.
    std::vector<ItemInstance> items;
    for (const PlacedItem& cell : cells)
        items.push_back(cell.Item() ? *cell.Item() : ItemInstance{});
    return items;
}

// ---- Following the player's items

void PlacedItem::OnItemChanged(int slot)
{
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
    // While the server lists the whole bag, another of the same name may come to lie there.
    const auto isStill = [own, isSorted = g_PendingItems.refill.IsOut()](const ItemInstance& item) {
        // Normally the same item id is enough, so a stack may change its count and keep its
        // copies. During a refill IsSameItem decides instead.
        return own && (isSorted ? IsSameItem(item, *own) : item.itemId == own->itemId);
    };
    // A copy, because giving back takes them off the list. What was put last goes first.
    const std::vector<PlacedItem*> holding(s_holding.rbegin(), s_holding.rend());
    for (PlacedItem* placed : holding)
    {
        if (placed->Slot() != slot)
            continue;
        // The units are summed again for each copy. With 3 and then 2 units placed and the stack
        // down to 4, the later copy is given back, and the 3 that remain fit. An empty slot fails
        // isStill first, so `own` is not read when null.
        if (!isStill(placed->m_icon->item) || CountHeld(slot).units > own->count)
        {
            placed->GiveBack();
            continue;
        }
        // The copy takes over the new record, except for a count set through ShowCount, which
        // would otherwise be replaced by the bag's.
        ItemInstance shown = *own;
        if (placed->m_ownCount != 0)
            shown.count = placed->m_ownCount;
        placed->m_icon->SetItemInstance(shown);
    }
    ShowWhatIsLeft(slot);
}

void PlacedItem::OnItemsMoved(int from, int to)
{
    for (const PlacedItem* placed : s_holding)
    {
        uint16_t& slot = placed->m_icon->item.slot;
        // Both directions are handled in one pass. Renaming `from` to `to` first and then `to` to
        // `from` would bring all copies back to one slot.
        if (slot == from || slot == to)
            slot = static_cast<uint16_t>(slot == from ? to : from);
    }
    ShowWhatIsLeft(from);
    ShowWhatIsLeft(to);
}

void PlacedItem::ShowWhatIsLeft(int slot)
{
    if (std::ranges::count(s_holding, slot, &PlacedItem::Slot) > 0)
        Refresh(slot);
}

void PlacedItem::Refresh(int slot)
{
    CUIItemIcon* icon = OwnIconAt(slot);
    const ItemInstance* item = icon ? g_pMyPlayer->GetInvenItem(slot) : nullptr;
    if (!item)
        return;

    const Held held = CountHeld(slot);
    // A stack of 10 with 3 units held shows 7.
    const int left = item->count - held.units;
    const bool isPicked = CUIItemWndBase::s_pPickSource.Get() == icon;
    icon->SetCount(left);
    // The icon is dimmed when the item is held whole, when held units use up the stack, or while
    // it is picked up. The last must be repeated here, or a refresh would light up an item that is
    // still on the cursor.
    icon->SetDisabled(held.whole || (held.units > 0 && left == 0) || isPicked);
    g_pUIHandler->GetInventory()->RefreshSlots();
}
