// The bonuses of the set that an item belongs to.
#include "data/TableMgr.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextStageBonuses = 389;
constexpr int32_t kTextFullSetBonus = 390;

constexpr SlotRange kWornExtras{item_slot::kCostume.first, item_slot::kPetEquipment.last};
constexpr SlotRange kPutAway{item_slot::kFirstTab.first, item_slot::kSecondInventoryExtension.first - 1};

// Null for an empty slot, and for an item that is in no set.
const ItemInstance* SetPieceIn(int slot, bool otherCharacter)
{
    const ItemInstance* item = nullptr;
    if (otherCharacter && g_ViewedCharacter)
        item = g_ViewedCharacter->ItemIn(slot);
    else if (g_pMyPlayer)
        item = g_pMyPlayer->GetInvenItem(slot);
    const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
    return row && row->setId != 0 ? item : nullptr;
}

const ItemTableRow& RowOf(const ItemInstance& piece)
{
    return *ItemTable::Find(piece.itemId);
}

int SpareWeaponSlot()
{
    return g_pMyPlayer ? GetSpareWeaponSlot() : item_slot::kSecondWeapon;
}

int CountRunningCharms(int32_t setId)
{
    return static_cast<int>(std::count_if(item_slot::kBag.begin(), item_slot::kBag.end(), [setId](int slot) {
        const ItemInstance* piece = SetPieceIn(slot, false);
        return piece && RowOf(*piece).setId == setId && RowOf(*piece).kind == item_kind::kSetCharm &&
               piece->state == ItemState::Running;
    }));
}
}  // namespace

ItemTooltip::WornPieces ItemTooltip::CountWornPieces() const
{
    if (m_row.kind == item_kind::kSetCharm)
        return {.count = CountRunningCharms(m_row.setId)};

    const auto pieceOfThisSet = [this](int slot) {
        const ItemInstance* piece = SetPieceIn(slot, m_icon.otherCharacter);
        return piece && RowOf(*piece).setId == m_row.setId ? piece : nullptr;
    };

    WornPieces worn;
    for (const int slot : item_slot::kGear)
        worn.count += slot != SpareWeaponSlot() && pieceOfThisSet(slot);
    for (const int slot : kWornExtras)
        if (const ItemInstance* piece = pieceOfThisSet(slot))
            worn.count += piece->state != ItemState::Filled;
    if (m_row.kind != item_kind::kJewel)
        return worn;

    std::optional<int> lowest;
    for (const int slot : item_slot::kJewels)
    {
        const ItemInstance* jewel = SetPieceIn(slot, m_icon.otherCharacter);
        if (!jewel)
            continue;
        const int level = RowOf(*jewel).itemLevel;
        lowest = std::min(lowest.value_or(level), level);
        worn.count += jewel->state != ItemState::Filled;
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
    return !(worn == stageCount && kPutAway.Holds(m_item.slot)) && !item_slot::kSecondTab.Holds(m_item.slot);
}

bool ItemTooltip::IsFullSetLit(int stageCount, WornPieces worn) const
{
    const int slot = m_item.slot;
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
        if (id == 0)
            break;
        if (const ItemTableRow* bonus = ItemTable::Find(id))
            AddRowStatLines(*bonus, IsFullSetLit(set->stageCount, worn) ? kYellow : kGrey);
    }
    m_out.Line(" ");
}
