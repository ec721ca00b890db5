/*
 * Reaches the target alone, wherever the pet stands.
 */
#include "world/PetSkillSingle.h"

#include "world/LifeEntity.h"

std::set<int> CPetSkillSingle::Collect(const CLifeEntity& /*pet*/, const CLifeEntity& target) const
{
    return {target.GetSID()};
}
