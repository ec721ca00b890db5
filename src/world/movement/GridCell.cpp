/*
 * Tests a tile for flags; without a terrain none are found.
 */
#include "world/movement/GridCell.h"

#include "engine/world/J8Terrain.h"

bool HasTileFlags(GridCell cell, uint8_t flags)
{
    return g_pTerrain && (g_pTerrain->GetTileFlags(cell.x, cell.z) & flags) == flags;
}
