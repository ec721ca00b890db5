#pragma once

#include "world/items/CharacterSheet.h"

struct SkillBook;

// Icons and tooltips judge items for the local player, or for the character whom the information hub shows.

// The local player's as well while the hub shows nobody.
CharacterSheet SheetOf(bool otherCharacter);
// Null while the hub shows nobody.
const SkillBook* GetSkillBookOf(bool otherCharacter);
