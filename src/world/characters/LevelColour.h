#pragma once

#include "base/Color.h"

#include <array>

class CLifeEntity;
struct NpcTableRow;

// How strong somebody is beside the local player, from far above its level to far below.
inline constexpr std::array<Color, 7> kLevelColours = {0xFFAE0000, 0xFFFF8A00, 0xFFFFC600, 0xFFFFFFFF,
                                                       0xFF00B4FF, 0xFF002AFF, 0xFF7C7C7C};
int LevelColourIndex(int level);

// The row of an NPC whose name shows how strong it is; otherwise null.
const NpcTableRow* LevelColouredRow(const CLifeEntity& character);
