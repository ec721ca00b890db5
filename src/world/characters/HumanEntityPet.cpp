/*
 * Dresses a character as a pet or companion from its pet table row, and puts costume parts on it
 * or takes them off. CreatePetModel has to come first, since the costume methods find the row
 * again by the TID that it stores.
 */
#include "world/characters/HumanEntity.h"

#include "data/TableMgr.h"
#include "world/characters/Looks.h"
#include "world/creatures/PetBody.h"
#include "world/items/ItemInstance.h"

namespace
{
// Two sorts of item have their own shades of three of the dyes.
int DyeFor(const ItemTableRow& item, int dye)
{
    const int colour = dye & 0xFF;
    // Only the low byte is swapped: for dye 0x0203 the colour is 3, and a shown level of 7 gives
    // 0x0207.
    return dye - colour + GetShownUpgradeLevel(item, colour);
}
}  // namespace

bool CHumanEntity::CreatePetModel(const AppearInfo& info, bool refresh)
{
    SetLeaving(false);
    m_bVisible = true;
    const PetTableRow* row = PetTable::Find(info.tid);
    if (!row)
        return false;

    if (!refresh)
        BuildPetBody(*row, info.sid);
    TakeZoneLight();
    // The record's SID serves only to tell a companion from a pet; the model itself goes without
    // one.
    m_iSID = 0;
    m_iTID = info.tid;
    m_iHP = info.hp;
    m_iMP = info.mp;
    m_moveMode = info.moveMode;
    SetPosition(info.position);
    m_fMoveSpeed = info.speed;
    m_wAttackSpeed = info.attackSpeed;
    m_bSetUp = true;
    return true;
}

void CHumanEntity::BuildPetBody(const PetTableRow& row, int sid)
{
    m_kind = IsCompanionSid(sid) ? EntityKind::Companion : EntityKind::Pet;
    m_chr.SetResourceSet(ResourceSet::Kept);
    LoadModel(row.modelFile);
    PutOnPetParts(m_chr, row);
}

void CHumanEntity::SetCostumePart(const ItemInstance& item, int slot, int dye)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const PetTableRow* pet = PetTable::Find(m_iTID);
    if (row && pet)
        PutOnPetCostume(m_chr, *pet, item, slot, DyeFor(*row, dye));
}

void CHumanEntity::ResetCostumeParts()
{
    if (const PetTableRow* pet = PetTable::Find(m_iTID))
        TakeOffPetCostume(m_chr, *pet);
}
