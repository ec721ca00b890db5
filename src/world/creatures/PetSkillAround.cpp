/*
 * Collects the target and, where the skill has an area, the entities and pets around the centre.
 */
#include "world/creatures/PetSkillAround.h"

#include "data/rows/SkillRows.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"

std::set<int> CPetSkillAround::Collect(const CLifeEntity& pet, const CLifeEntity& target) const
{
    // The target goes in first, so it is reached even without an area; the set keeps each id once.
    std::set<int> sids{target.GetSID()};
    if (HasArea())
    {
        const Vector3& centre = (IsCentredOnPet() ? pet : target).GetPosition();
        g_pLifeEntityMgr->CollectInRange(centre, GetRow().areaRadius, sids);
        g_pPetMgr->CollectInRange(centre, GetRow().areaRadius, sids);
    }
    return sids;
}
