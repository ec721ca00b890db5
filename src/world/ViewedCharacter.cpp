/*
 * Looks up items, sheets and skills; while nobody is viewed, a request for the other character
 * yields the local player's sheet but no skill book.
 */
#include "world/ViewedCharacter.h"

const ItemInstance* ViewedCharacter::ItemIn(int slot) const
{
    const auto found = items.find(slot);
    return found == items.end() ? nullptr : &found->second;
}

CharacterSheet SheetOf(bool otherCharacter)
{
    return otherCharacter && g_ViewedCharacter ? g_ViewedCharacter->sheet : CharacterSheet::OfMyPlayer();
}

const SkillBook* GetSkillBookOf(bool otherCharacter)
{
    if (!otherCharacter)
        return &g_SkillBook;
    return g_ViewedCharacter ? &g_ViewedCharacter->skills : nullptr;
}
