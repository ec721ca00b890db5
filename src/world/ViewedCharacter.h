#pragma once

#include "world/PlayerData.h"
#include "world/items/CharacterSheet.h"
#include "world/items/ItemInstance.h"
#include "world/player/SkillBook.h"

#include <map>
#include <optional>

// The other character whom the local player is looking at, as the server has described it.
struct ViewedCharacter
{
    const ItemInstance* ItemIn(int slot) const;  // null when it is empty

    CharacterSheet sheet;
    SkillBook skills;
    std::map<int, ItemInstance> items;
};
inline std::optional<ViewedCharacter> g_ViewedCharacter = PlayerFact(&g_ViewedCharacter);

// Icons and tooltips judge items for the local player, or for the viewed character.

// The local player's as well while nobody is viewed.
CharacterSheet SheetOf(bool otherCharacter);
// Null while nobody is viewed.
const SkillBook* GetSkillBookOf(bool otherCharacter);
