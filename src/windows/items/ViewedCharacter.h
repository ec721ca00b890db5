#pragma once

#include "world/items/CharacterSheet.h"

struct SkillBook;

// Against whom an icon or a tooltip judges: the local player, or the character whom the information hub shows.

// The local player's as well while the hub shows nobody.
CharacterSheet SheetOf(bool otherCharacter);
// Null while the hub shows nobody.
const SkillBook* GetSkillBookOf(bool otherCharacter);
