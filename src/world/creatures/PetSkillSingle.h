/*
 * Declares the skill kind that adds no search to TryUse's checks.
 */
#pragma once

#include "world/creatures/PetSkill.h"

// Reaches its target alone.
class CPetSkillSingle : public CPetSkill
{
public:
    using CPetSkill::CPetSkill;

private:
    std::set<int> Collect(const CLifeEntity& pet, const CLifeEntity& target) const override;
};
