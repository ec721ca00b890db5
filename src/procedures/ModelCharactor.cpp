#include "procedures/ModelCharactor.h"

#include "base/Unbuilt.h"
#include "data/TableMgr.h"
#include "data/rows/CreatureRows.h"
#include "data/rows/PlayerRows.h"

namespace
{

constexpr int kPreloadedClasses[] = {53, 54, 56, 57, 59, 52, 0};
constexpr int kLastNpcPosition = 499;

// Gets the file into g_ChrResManager.
void PreloadCharacter(const std::string&)
{
    UNBUILT();
}

}  // namespace

void CModelCharactor::PreloadPlayerModels()
{
    for (const int classCode : kPreloadedClasses)
    {
        const PlayerTableRow* player = g_pTableMgr->players.Find(classCode);
        if (!player)
            return;
        PreloadCharacter(player->modelFile);
    }
}

void CModelCharactor::PreloadZoneNpcModels(int zone)
{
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
        PreloadCharacter(npc->modelFile);
    }
}

// Empties g_PartResManager, g_PlugsResManager, g_ChrResManager and g_FXResManager.
void FlushCharacterModelCaches()
{
    UNBUILT();
}

void FlushNpcModelCaches()
{
    FlushCharacterModelCaches();
}
