/*
 * Fills the character resource manager ahead of use with the model files named in the player and
 * NPC tables, and empties the character and effect caches again. Each loader stops at the first
 * row it cannot find, so the tables have to be filled before either of them runs.
 */
#include "procedures/ModelCharactor.h"

#include "data/TableMgr.h"
#include "data/rows/CreatureRows.h"
#include "data/rows/PlayerRows.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8Chr.h"
#include "engine/fx/J8FXBundle.h"

namespace
{

constexpr int kPreloadedClasses[] = {53, 54, 56, 57, 59, 52, 0};
constexpr int kLastNpcPosition = 499;

}  // namespace

void CModelCharactor::PreloadPlayerModels()
{
    for (const int classCode : kPreloadedClasses)
    {
        const PlayerTableRow* player = g_pTableMgr->players.Find(classCode);
        if (!player)
            return;
        g_ChrResManager.GetOrLoad(player->modelFile);
    }
}

void CModelCharactor::PreloadZoneNpcModels(int zone)
{
    // Ids are taken to run from 1 without gaps: the first missing one ends the search, whatever
    // zone is asked for.
    for (int id = 1; id <= kLastNpcPosition; ++id)
    {
        const NpcPositionRow* position = g_pTableMgr->npcPositions.Find(id);
        if (!position)
            return;
        if (position->zoneId != zone)
            continue;

        const NpcTableRow* npc = g_pTableMgr->npcs.Find(position->npcId);
        if (!npc)
            return;
        g_ChrResManager.GetOrLoad(npc->modelFile);
    }
}

void FlushCharacterModelCaches()
{
    ReleaseCharacterCaches();
    g_FXResManager.ReleaseAll();
}

void FlushNpcModelCaches()
{
    FlushCharacterModelCaches();
}
