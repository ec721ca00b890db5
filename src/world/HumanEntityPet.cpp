/*
 * Builds a pet's model from its table row and changes the costume parts on it. CreatePetModel
 * fills the entity from an appearance record and leaves the parts to BuildPetBody. SetCostumePart
 * and ResetCostumeParts both end in LoadCostumePart, which finds the pet by m_iTID, so
 * CreatePetModel has to set that first.
 */
#include "world/HumanEntity.h"

#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/Slots.h"
#include "windows/items/ItemInstance.h"
#include "windows/items/ItemSlots.h"
#include "world/Looks.h"
#include "world/ModelFiles.h"

namespace
{
bool IsNone(const std::string& partName)
{
    return partName.find("null") != std::string::npos;
}

// Two sorts of item have their own shades of three of the dyes.
int DyeFor(const ItemTableRow& item, int dye)
{
    const int colour = dye & 0xFF;
    // Swaps the low byte alone and keeps the higher ones: 0x0203 becomes 0x0200 plus the shown
    // level for 3.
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

    // A refresh keeps the model and parts that are there, and renews only the state below.
    if (!refresh)
        BuildPetBody(*row, info.sid);
    TakeZoneLight();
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
    // Places are allotted for the row's "null" parts too, so that a slot number stays an index
    // into row.parts.
    m_chr.PartAlloc(static_cast<int>(row.parts.size()));
    for (int slot = 0; HasIndex(row.parts, slot); ++slot)
    {
        if (!IsNone(row.parts[slot]))
            m_chr.PartSet(slot, row.parts[slot]);
    }
}

void CHumanEntity::SetCostumePart(const ItemInstance& item, int slot, int dye)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || !item_slot::kPetEquipment.Holds(slot))
        return;
    // The look comes from the appearance item, the dye from the worn one. An appearance id without
    // a row gives null, which puts the pet's own parts back.
    LoadCostumePart(item.appearanceId != 0 ? ItemTable::Find(item.appearanceId) : row, slot,
                    DyeFor(*row, dye));
}

void CHumanEntity::ResetCostumeParts()
{
    for (const int slot : item_slot::kPetEquipment)
        LoadCostumePart(nullptr, slot, 0);
}

void CHumanEntity::LoadCostumePart(const ItemTableRow* item, int slot, int dye)
{
    const PetTableRow* pet = PetTable::Find(m_iTID);
    if (!pet)
        return;

    // Each equipment slot owns two neighbouring parts: the first has 0 and 1, the third 4 and 5.
    const int body = 2 * (slot - item_slot::kPetEquipment.first);
    const int overlay = body + 1;
    const auto putOnOverlay = [&](const std::string& fileName) {
        if (CJ8CPart* part = m_chr.PartSet(overlay, fileName))
            part->SetTexture(GetUpgradeTexture(dye));
    };

    if (!item)
    {
        // Also where the pet has no part of its own, so that the costume comes off.
        m_chr.PartSet(body, pet->parts[body]);
        putOnOverlay(pet->parts[overlay]);
    }
    else if (item->petKind != pet->kind)
    {
        // Made for another kind of pet: the pet's own parts go on, and the overlay gets no dye
        // texture.
        m_chr.PartSet(body, pet->parts[body]);
        m_chr.PartSet(overlay, pet->parts[overlay]);
    }
    else if (const int model = pet->modelKind - 1;
             HasIndex(item->petModels, model) && IsPartFile(item->petModels[model].body))
    {
        // modelKind counts from 1, so kind 2 reads petModels[1]. Without a usable body file
        // neither part is touched.
        m_chr.PartSet(body, item->petModels[model].body);
        putOnOverlay(item->petModels[model].overlay);
    }
}
