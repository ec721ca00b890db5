#pragma once

#include <cstdint>

struct ItemInstance;

// The strip below the bag, into which only the server puts items.

void AskToLeaveQuickStrip(const ItemInstance& item);
// Takes the first such item out, if there is room for it. False when there is none.
bool UseFirstItemOfKind(uint8_t kind);
void OnQuickItemLock(int32_t itemId, uint16_t slot, bool unlocked);
