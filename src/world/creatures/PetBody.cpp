/*
 * Dresses a pet's model from the tables: first the pet's own parts, then the costume pieces of its
 * equipment slots. Each slot stands for a body part and the overlay part right after it. Putting
 * on and taking off both go through LoadCostumePart, where a null item means the pet's own pair.
 */
#include "world/creatures/PetBody.h"

#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8Chr.h"
#include "engine/character/Slots.h"
#include "world/characters/Looks.h"
#include "world/characters/ModelFiles.h"
#include "world/items/ItemInstance.h"
#include "world/items/ItemSlots.h"

namespace
{
bool IsNone(const std::string& partName)
{
    return partName.find("null") != std::string::npos;
}

// A costume for another kind of pet brings back the pet's own pair without an upgrade texture. One
// of the right kind but without a usable body file changes nothing.
void LoadCostumePart(CJ8Chr& model, const PetTableRow& pet, const ItemTableRow* item, int slot, int dye)
{
    const int overlay = GetCostumeOverlayPart(slot);
    const int body = overlay - 1;
    const auto putOnOverlay = [&](const std::string& fileName) {
        if (CJ8CPart* part = model.PartSet(overlay, fileName))
            part->SetTexture(GetUpgradeTexture(dye));
    };

    if (!item)
    {
        // Also where the pet has no part of its own, so that the costume comes off.
        model.PartSet(body, pet.parts[body]);
        putOnOverlay(pet.parts[overlay]);
    }
    else if (item->petKind != pet.kind)
    {
        model.PartSet(body, pet.parts[body]);
        model.PartSet(overlay, pet.parts[overlay]);
    }
    else if (const int shape = pet.modelKind - 1;
             HasIndex(item->petModels, shape) && IsPartFile(item->petModels[shape].body))
    {
        model.PartSet(body, item->petModels[shape].body);
        putOnOverlay(item->petModels[shape].overlay);
    }
}
}  // namespace

void PutOnPetParts(CJ8Chr& model, const PetTableRow& pet)
{
    model.PartAlloc(static_cast<int>(pet.parts.size()));
    for (int slot = 0; HasIndex(pet.parts, slot); ++slot)
    {
        if (!IsNone(pet.parts[slot]))
            model.PartSet(slot, pet.parts[slot]);
    }
}

int GetCostumeOverlayPart(int slot)
{
    // The first pet slot gives part 1, the second 3 and the third 5; the body part is one lower.
    return 2 * (slot - item_slot::kPetEquipment.first) + 1;
}

const ItemTableRow* FindCostumeRow(const ItemInstance& item)
{
    return ItemTable::Find(item.appearanceId != 0 ? item.appearanceId : item.itemId);
}

void PutOnPetCostume(CJ8Chr& model, const PetTableRow& pet, const ItemInstance& item, int slot, int dye)
{
    // The item itself must be in the table even when it borrows another's look. If only the
    // borrowed row is missing, null goes on and the pet's own pair shows.
    if (ItemTable::Find(item.itemId) && item_slot::kPetEquipment.Holds(slot))
        LoadCostumePart(model, pet, FindCostumeRow(item), slot, dye);
}

void TakeOffPetCostume(CJ8Chr& model, const PetTableRow& pet)
{
    for (const int slot : item_slot::kPetEquipment)
        LoadCostumePart(model, pet, nullptr, slot, 0);
}
