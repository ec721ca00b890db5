/*
 * Chooses whose sheet and skills items are judged by. Without a viewed character SheetOf falls
 * back to the local player, but GetSkillBookOf returns null, which its callers have to expect.
 */
#include "windows/items/ViewedCharacter.h"

#include "windows/character/UIInitiate.h"
#include "windows/shell/UIHandler.h"
#include "world/player/SkillBook.h"

namespace
{
const CUIInitiate* Hub()
{
    return g_pUIHandler ? g_pUIHandler->Existing<CUIInitiate>() : nullptr;
}
}  // namespace

CharacterSheet SheetOf(bool otherCharacter)
{
    const CharacterSheet* viewed = otherCharacter && Hub() ? Hub()->GetViewedSheet() : nullptr;
    return viewed ? *viewed : CharacterSheet::OfMyPlayer();
}

const SkillBook* GetSkillBookOf(bool otherCharacter)
{
    if (!otherCharacter)
        return &g_SkillBook;
    return Hub() ? Hub()->GetViewedSkills() : nullptr;
}
