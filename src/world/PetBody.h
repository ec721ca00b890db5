#pragma once

class CJ8Chr;
struct ItemInstance;
struct PetTableRow;

// The six parts of a pet's model, whether it runs free, is ridden or is previewed. Each of the three
// pet equipment slots covers two of them.

void PutOnPetParts(CJ8Chr& model, const PetTableRow& pet);
// Does nothing for another slot, or for an item that the table lacks.
void PutOnPetCostume(CJ8Chr& model, const PetTableRow& pet, const ItemInstance& item, int slot, int dye);
void TakeOffPetCostume(CJ8Chr& model, const PetTableRow& pet);
