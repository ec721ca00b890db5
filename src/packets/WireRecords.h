#pragma once

#include "base/ByteReader.h"
#include "base/Math.h"
#include "data/BuffEntry.h"
#include "world/items/ItemInstance.h"

// Groups of fields that several replies share. A senseless value fails the reader.

// Hit points, mana or a level: never negative.
int32_t ReadAmount(ByteReader& in);

bool IsSensibleCoordinate(float value);
float ReadCoordinate(ByteReader& in);
// It travels as x, z, y.
Vector3 ReadPoint(ByteReader& in);
// The same, at the height of the ground there.
Vector3 ReadGroundPoint(ByteReader& in);
float ReadSpeed(ByteReader& in);

// Leaves out those that the buff table lacks.
std::vector<BuffEntry> ReadBuffs(ByteReader& in);

ItemInstance ReadItem(ByteReader& in);

// The little that is told of an item that somebody else wears.
struct WornItem
{
    ItemInstance item;
    uint8_t upgrades = 0;

    int Slot() const { return item.slot; }
    // Makes the item's option bytes show that many upgrades, as far as they go.
    void FillOptions();
};
std::vector<WornItem> ReadWornItems(ByteReader& in);
// Whether one of them is in that weapon slot.
bool HasWeapon(const std::vector<WornItem>& items, int weaponSlot);

// True for success. Any other result is shown, and is a refusal even while its message is withheld.
bool AcceptResult(uint16_t result);
// The same for the next field; false, with nothing shown, when it is missing.
bool ReadResult(ByteReader& in);
