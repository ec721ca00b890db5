#pragma once

#include "world/creatures/PetSkill.h"

// Reaches those in a cone that opens from its centre, but not the target itself.
class CPetSkillCone : public CPetSkill
{
public:
    using CPetSkill::CPetSkill;

private:
    std::set<int> Collect(const CLifeEntity& pet, const CLifeEntity& target) const override;
};
