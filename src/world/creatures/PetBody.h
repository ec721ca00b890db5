#pragma once

class CJ8Chr;
struct ItemInstance;
struct ItemTableRow;
struct PetTableRow;

// The six parts of a pet's model, whether it runs free, is ridden or is previewed. Each of the three
// pet equipment slots covers two of them.

void PutOnPetParts(CJ8Chr& model, const PetTableRow& pet);
// The second of the slot's two parts, which takes the shine or the dye.
int GetCostumeOverlayPart(int slot);
// The row whose models the item shows, or null.
const ItemTableRow* FindCostumeRow(const ItemInstance& item);
// Does nothing for another slot, or for an item that the table lacks.
void PutOnPetCostume(CJ8Chr& model, const PetTableRow& pet, const ItemInstance& item, int slot, int dye);
void TakeOffPetCostume(CJ8Chr& model, const PetTableRow& pet);
