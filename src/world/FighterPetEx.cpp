/*
 * Adopts the selected target before pursuing, but only if it is `SideMarked`.
 */
#include "world/FighterPetEx.h"

#include "world/LifeEntityMgr.h"

void CFighterPetEx::UpdateTrace()
{
    const CLifeEntity* selected = g_pLifeEntityMgr->GetTarget();
    if (selected && selected->m_iNPCType == NpcType::SideMarked)
        AdoptTarget(*selected);
    Pursue();
}
