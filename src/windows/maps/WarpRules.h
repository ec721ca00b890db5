#pragma once

#include <cstdint>

struct ZoneTableRow;

// Journeys by the world map.

int64_t GetWarpCost(const ZoneTableRow& zone);
// Otherwise says why not.
bool MayWarpTo(const ZoneTableRow& zone);
