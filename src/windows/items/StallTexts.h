#pragma once

#include "world/items/ItemInstance.h"

#include <optional>
#include <string>

struct ItemTableRow;

// What a stall says about its goods.
std::string FormatStallName(const ItemInstance& item, const ItemTableRow& row);
int CountStallPieces(const ItemInstance& item, const ItemTableRow& row);
// How much is left of an item that runs out; nothing for others.
std::optional<uint64_t> GetStallPercent(const ItemInstance& item, const ItemTableRow& row);
