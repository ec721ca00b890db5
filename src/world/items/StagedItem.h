#pragma once

#include "world/items/ItemInstance.h"

// What the last item request was about. The replies that do not name their item mean this one; a reply that
// does name it has no need to look here. The next request overwrites it, whoever sends it.
inline ItemInstance g_StagedItem;
inline ItemSwap g_StagedSwap;
