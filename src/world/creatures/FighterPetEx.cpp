/*
 * Narrows the choice to a side-marked NPC that the owner has selected, then pursues as usual.
 */
#include "world/creatures/FighterPetEx.h"

#include "world/characters/LifeEntityMgr.h"

void CFighterPetEx::UpdateTrace()
{
    const CLifeEntity* selected = g_pLifeEntityMgr->GetTarget();
    if (selected && selected->m_iNPCType == NpcType::SideMarked)
        AdoptTarget(*selected);
    Pursue();
}
