/*
 * Gathers the ids that an area skill reaches: the target is in from the start, and without an area
 * it stays the only one.
 */
#include "world/PetSkillAround.h"

#include "data/rows/SkillRows.h"
#include "world/LifeEntity.h"
#include "world/LifeEntityMgr.h"
#include "world/PetMgr.h"

std::set<int> CPetSkillAround::Collect(const CLifeEntity& pet, const CLifeEntity& target) const
{
    std::set<int> sids{target.GetSID()};
    if (HasArea())
    {
        const Vector3& centre = (IsCentredOnPet() ? pet : target).GetPosition();
        g_pLifeEntityMgr->CollectInRange(centre, GetRow().areaRadius, sids);
        g_pPetMgr->CollectInRange(centre, GetRow().areaRadius, sids);
    }
    return sids;
}
