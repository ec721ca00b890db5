#pragma once

#include "world/creatures/PetSkill.h"

// Reaches its target and those in a circle about its centre.
class CPetSkillAround : public CPetSkill
{
public:
    using CPetSkill::CPetSkill;

private:
    std::set<int> Collect(const CLifeEntity& pet, const CLifeEntity& target) const override;
};
