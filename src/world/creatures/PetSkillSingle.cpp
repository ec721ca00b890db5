/*
 * Answers with the target's id alone, whatever area the row gives.
 */
#include "world/creatures/PetSkillSingle.h"

#include "world/characters/LifeEntity.h"

std::set<int> CPetSkillSingle::Collect(const CLifeEntity& /*pet*/, const CLifeEntity& target) const
{
    return {target.GetSID()};
}
