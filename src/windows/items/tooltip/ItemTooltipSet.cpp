// The bonuses of the set that an item belongs to.
#include "data/TableMgr.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextStageBonuses = 389;
constexpr int32_t kTextFullSetBonus = 390;

constexpr SlotRange kWornExtras{item_slot::kCostume.first, item_slot::kPetEquipment.last};
constexpr SlotRange kPutAway{item_slot::kFirstTab.first, item_slot::kSecondInventoryExtension.first - 1};

// Dereferences the lookup without a test, so it may only be given pieces that came through
// `SetPieceIn()`, which has already found their row.
const ItemTableRow& RowOf(const ItemInstance& piece)
{
    return *ItemTable::Find(piece.itemId);
}
}  // namespace

// Null for an empty slot, and for an item that is in no set.
const ItemInstance* ItemTooltip::SetPieceIn(int slot) const
{
    const ItemInstance* item = WearersItemIn(slot);
    const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
    return row && row->setId != 0 ? item : nullptr;
}

// Goods and the like have slots with numbers of their own, and count as if they lay in the bag.
int ItemTooltip::SlotOfItem() const
{
    // The item's slot number is accepted only if the wearer has an item with the same id there;
    // otherwise the number may belong to another list.
    const ItemInstance* there = WearersItemIn(m_item.slot);
    return there && there->itemId == m_item.itemId ? m_item.slot : item_slot::kFirstTab.first;
}

ItemTooltip::WornPieces ItemTooltip::CountWornPieces() const
{
    // Walks the slots and adds 1 for each piece of this set that passes the given test. Pieces are
    // counted, not different ids, so two copies count twice.
    const auto count = [this](const auto& slots, auto counts) {
        int pieces = 0;
        for (const int slot : slots)
            if (const ItemInstance* piece = SetPieceIn(slot); piece && RowOf(*piece).setId == m_row.setId)
                pieces += counts(*piece);
        return pieces;
    };
    const auto isRunningCharm = [](const ItemInstance& piece) {
        return RowOf(piece).kind == item_kind::kSetCharm && piece.state == ItemState::Running;
    };
    // Of the weapon slots only the one in use counts, so a spare weapon does not bring the set
    // further.
    const auto isInHand = [this](const ItemInstance& piece) {
        return !item_slot::kWeapons.Holds(piece.slot) || piece.slot == m_character.weaponSlot;
    };
    const auto isFresh = [](const ItemInstance& piece) { return piece.state != ItemState::Filled; };

    // A charm's set is counted from running charms in the bag alone, and worn gear plays no part.
    if (m_row.kind == item_kind::kSetCharm)
        return {.count = count(item_slot::kBag, isRunningCharm)};

    WornPieces worn{.count = count(item_slot::kGear, isInHand) + count(kWornExtras, isFresh)};
    if (m_row.kind != item_kind::kJewel)
        return worn;

    // Jewels count whatever set they belong to, as long as they are in one. Used-up jewels are not
    // counted but still lower the level: 300, 500 and 300 give 300. With no jewel the level is 0.
    std::optional<int> lowest;
    for (const int slot : item_slot::kJewels)
    {
        const ItemInstance* jewel = SetPieceIn(slot);
        if (!jewel)
            continue;
        const int level = RowOf(*jewel).itemLevel;
        lowest = std::min(lowest.value_or(level), level);
        worn.count += isFresh(*jewel);
    }
    worn.jewelLevel = lowest.value_or(0);
    return worn;
}

bool ItemTooltip::IsStageLit(int stage, int stageCount, int worn) const
{
    // The first stage takes two pieces.
    if (worn < stage + 2)
        return false;
    if (m_row.kind == item_kind::kSetCharm)
        return true;
    const int slot = SlotOfItem();
    // An item in the second tab never lights a stage. One that is put away elsewhere stays grey
    // only when the count has reached `stageCount`; with fewer pieces, the stages already reached
    // are lit.
    return !(worn == stageCount && kPutAway.Holds(slot)) && !item_slot::kSecondTab.Holds(slot);
}

bool ItemTooltip::IsFullSetLit(int stageCount, WornPieces worn) const
{
    const int slot = SlotOfItem();
    // A jewel counts as in use only if it is at the lowest level among the jewels, so one of a
    // higher level shows the full bonus in grey.
    const bool inUse = m_row.kind == item_kind::kSetCharm || item_slot::kGear.Holds(slot) ||
                       kWornExtras.Holds(slot) ||
                       (item_slot::kJewels.Holds(slot) && worn.jewelLevel == m_row.itemLevel);
    return inUse && worn.count == stageCount;
}

void ItemTooltip::AddSetItemLines()
{
    const ItemSetRow* set = m_row.setId != 0 ? g_pTableMgr->itemSets.Find(m_row.setId) : nullptr;
    if (!set || m_item.state == ItemState::Filled)
        return;

    const WornPieces worn = CountWornPieces();
    const int start = m_out.Count();
    // The smaller bound keeps the loop inside the id array when `stageCount` is larger. The header
    // waits for the first stage with a known bonus, which `Count()` reveals by still being equal
    // to `start`.
    for (int stage = 0; stage < std::min<int>(set->stageCount, std::ssize(set->stageOptionId)); ++stage)
    {
        const ItemTableRow* bonus = ItemTable::Find(set->stageOptionId[stage]);
        if (!bonus)
            continue;
        if (!HasTableString(kTextStageBonuses))
            return;
        if (m_out.Count() == start)
            m_out.Line(GetTableString(kTextStageBonuses), kSectionHeader);
        AddRowStatLines(*bonus, IsStageLit(stage, set->stageCount, worn.count) ? kYellow : kGrey);
    }
    m_out.Line(" ");

    if (!HasTableString(kTextFullSetBonus))
        return;
    m_out.Line(GetTableString(kTextFullSetBonus), kSectionHeader);
    for (const uint16_t id : set->fullSetOptionId)
    {
        // The first 0 ends the list, whereas an id without a row is only skipped.
        if (id == 0)
            break;
        if (const ItemTableRow* bonus = ItemTable::Find(id))
            AddRowStatLines(*bonus, IsFullSetLit(set->stageCount, worn) ? kYellow : kGrey);
    }
    m_out.Line(" ");
}
