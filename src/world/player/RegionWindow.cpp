/*
 * Works out the block of three by three region cells around a cell, cut off at the terrain's
 * borders.
 */
#include "world/player/RegionWindow.h"

#include "engine/world/J8Terrain.h"
#include "world/creatures/RegionMgr.h"

std::optional<RegionWindow> RegionWindow::Around(int cellX, int cellZ)
{
    // Without a terrain the side is 0, so every cell is refused.
    const float side = g_pTerrain ? g_pTerrain->GetExtent() : 0;
    const auto start = [](int cell) { return static_cast<float>(cell) * CRegionMgr::kCellSize; };
    if (cellX < 0 || cellZ < 0 || start(cellX) >= side || start(cellZ) >= side)
        return {};

    RegionWindow window;
    window.m_min = {std::max(start(cellX - 1), 0.0f), 0, std::max(start(cellZ - 1), 0.0f)};
    window.m_max = {std::min(start(cellX + 2), side), 0, std::min(start(cellZ + 2), side)};
    return window;
}
