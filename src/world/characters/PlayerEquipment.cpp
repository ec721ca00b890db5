/*
 * Keeps the list of what a character wears and carries changes over to the model. SetEquipPart and
 * SetEquipPartAny check the slot and hand over to Equip, which checks the class, stores the
 * record, then settles the weapon kind, the stance and the shown part, in that order. A weapon in
 * a slot that is not active is recorded but not shown. Refresh picks the source for a full redraw:
 * the stored records, or the local player's inventory.
 */
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "world/characters/Looks.h"
#include "world/characters/Standing.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
using namespace item_slot;

constexpr std::array kBodySlots{kFace, kHead, kClothes, kBoots};
constexpr SlotRange kWornUnseen{kCharms.first, kUnused};

// By class line.
constexpr std::array<int32_t, 5> kBareHandItems{10000000, 10000001, 10000002, 10000003, 10000002};
// It fights unarmed, whatever its row says.
constexpr int32_t kPlainBareHands = 10000002;

// A weapon may go into any of the weapon slots; everything else fits just the slot its position
// maps to.
bool FitsSlot(int equipPos, int slot)
{
    if (equipPos == kWeapon)
        return kWeapons.Holds(slot);
    return slot == GetCoveredSlot(equipPos);
}

// Which of the model's five sets of mounts carries the weapon. Gauntlets need none.
std::optional<int> GetMountStance(AttackKind kind, int classCode)
{
    switch (kind)
    {
    // Lines above 1 share set 4 with the twin blades when their hands are empty.
    case AttackKind::Unarmed: return GetClassLine(classCode) > 1 ? 4 : 0;
    case AttackKind::Sabre: return 1;
    case AttackKind::Bow: return 2;
    // No value makes Equip leave the stance as it is, which differs from setting stance 0.
    case AttackKind::Gauntlet: return std::nullopt;
    case AttackKind::Thrown:
    case AttackKind::Fan: return 3;
    case AttackKind::TwinBlades: return 4;
    default: return 0;
    }
}

// An item without a table row counts as level 0.
int GetUpgradeLevel(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    return row ? GetOptionCount(item, *row) : 0;
}
}  // namespace

ItemInstance CPlayerOutfit::BareHands(int classCode, int slot)
{
    return {.itemId = kBareHandItems[GetClassLine(classCode)], .slot = static_cast<uint16_t>(slot)};
}

void CPlayerOutfit::SetEquipRecord(int slot, const ItemInstance& record)
{
    // Item id 0 stands for an empty slot. Clearing goes by the slot argument, while storing goes
    // by the slot field of the record.
    if (record.itemId == 0)
        return RemoveEquipRecord(slot);

    // Overwriting the entry for the same slot keeps this function from adding a second one, which
    // the lookup below would not find.
    const auto worn = std::ranges::find(m_records, record.slot, &ItemInstance::slot);
    if (worn != m_records.end())
        *worn = record;
    else
        m_records.push_back(record);
}

void CPlayerOutfit::RemoveEquipRecord(int slot)
{
    std::erase_if(m_records, [slot](const ItemInstance& record) { return record.slot == slot; });
}

// The result points into m_records, so don't hold it while records are added or removed. It is
// null when nothing is worn there.
const ItemInstance* CPlayerOutfit::FindEquipRecord(int slot) const
{
    const auto worn = std::ranges::find(m_records, slot, &ItemInstance::slot);
    return worn != m_records.end() ? &*worn : nullptr;
}

void CPlayerOutfit::SetEquipPart(const ItemInstance& item, int slot, int level, bool deferred)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (row && kEquipment.Holds(slot) && FitsSlot(row->equipPos, slot))
        Equip(item, *row, slot, level, deferred ? Loading::Deferred : Loading::AtOnce);
}

void CPlayerOutfit::SetEquipPartAny(const ItemInstance& item, int slot, int level)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const bool isSlot =
        kEquipment.Holds(slot) || slot == kFirstTab.first || kCostume.Holds(slot) || kWornUnseen.Holds(slot);
    // Looser than SetEquipPart: the item's position is not compared with the slot, except that a
    // weapon still needs a weapon slot.
    if (row && isSlot && (row->equipPos != kWeapon || kWeapons.Holds(slot)))
        Equip(item, *row, slot, level, Loading::AtOnce);
}

void CPlayerOutfit::Equip(const ItemInstance& item, const ItemTableRow& row, int slot, int level,
                          Loading loading)
{
    // Refused before anything is stored, so the earlier record of the slot stays.
    if (!CanClassUseItem(m_player.m_iClass, row.classReq))
        return;

    // Stored even for a spare weapon or during a transformation, so that ShowEquipment can find it
    // later.
    SetEquipRecord(item.slot, item);
    if (IsSpareWeaponSlot(slot))
        return;

    // In another shape it still fights as its own weapon says.
    const bool isWeapon = slot == m_player.m_iActiveWeaponSlot;
    if (isWeapon)
        m_player.SetWeaponKind(row.id == kPlainBareHands ? 0 : row.kind);
    // An NPC's shape has its own parts. The record and the weapon kind are already up to date by
    // now.
    if (m_player.IsTransformed())
        return;

    if (isWeapon)
    {
        if (const std::optional<int> stance = GetMountStance(m_player.m_attackKind, m_player.m_iClass))
            m_player.Model().SetStance(*stance);
    }

    if (loading == Loading::Deferred)
        LoadEquipPartDeferred(slot, GetShownUpgradeLevel(row, level));
    else
        LoadEquipPart(slot, GetShownUpgradeLevel(row, level));
    m_player.RefreshWeaponPose();
    StandAnew(m_player);
}

void CPlayerOutfit::ResetEquipPart(int slot)
{
    if (!kEquipment.Holds(slot) && !kCostume.Holds(slot))
        return;

    RemoveEquipRecord(slot);
    // With the active weapon gone, the fighting kind has to fall back too, or the character would
    // go on as if armed.
    if (slot == m_player.m_iActiveWeaponSlot)
        m_player.m_attackKind = AttackKind::Unarmed;
    if (!IsSpareWeaponSlot(slot))
        LoadEquipPart(slot);
    m_player.RefreshWeaponPose();
    StandAnew(m_player);
}

bool CPlayerOutfit::IsSpareWeaponSlot(int slot) const
{
    return kWeapons.Holds(slot) && slot != m_player.m_iActiveWeaponSlot;
}

void CPlayerOutfit::ShowEquipment()
{
    for (const int slot : kBodySlots)
        LoadEquipPart(slot);

    // The weapon takes the long way through SetEquipPart because kind and stance depend on it. It
    // is copied first, since Equip writes to the very list the pointer points into.
    if (const ItemInstance* weapon = FindEquipRecord(m_player.m_iActiveWeaponSlot))
        SetEquipPart(ItemInstance(*weapon), m_player.m_iActiveWeaponSlot, GetUpgradeLevel(*weapon), false);
    else
        LoadEquipPart(m_player.m_iActiveWeaponSlot);
}

void CPlayerOutfit::Refresh()
{
    if (WearsMyItems())
        RefreshMyEquipment();
    else
        ShowEquipment();
}

void CPlayerOutfit::RefreshMyEquipment()
{
    if (!g_pMyPlayer)
        return;

    m_dressedAsMyPlayer = true;
    // An empty body slot is reset, an empty weapon slot gets the bare hands of the class, and
    // other empty slots are left alone.
    for (const int slot : kEquipment)
    {
        const bool isBodySlot = std::ranges::count(kBodySlots, slot) > 0;
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot))
        {
            const bool showsLevel = isBodySlot || kWeapons.Holds(slot);
            SetEquipPart(*item, slot, showsLevel ? GetUpgradeLevel(*item) : 0, false);
        }
        else if (isBodySlot)
            ResetEquipPart(slot);
        else if (kWeapons.Holds(slot))
            SetEquipPart(BareHands(m_player.m_iClass, slot), slot, 0, false);
    }
}
