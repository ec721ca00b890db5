/*
 * Collects entities and pets in a cone, and nobody at all where the skill has no area.
 */
#include "world/creatures/PetSkillCone.h"

#include "data/rows/SkillRows.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"

std::set<int> CPetSkillCone::Collect(const CLifeEntity& pet, const CLifeEntity& target) const
{
    if (!HasArea())
        return {};

    const Vector3& centre = (IsCentredOnPet() ? pet : target).GetPosition();
    // Centred on the pet, the cone follows its facing; otherwise it starts at the target and opens
    // away from the pet.
    const Vector3 direction =
        IsCentredOnPet() ? pet.GetDirection() : (centre - pet.GetPosition()).Normalized();
    std::set<int> sids;
    g_pLifeEntityMgr->CollectInCone(direction, centre, GetRow().areaRadius, sids);
    g_pPetMgr->CollectInCone(direction, centre, GetRow().areaRadius, sids);
    sids.erase(target.GetSID());
    return sids;
}
