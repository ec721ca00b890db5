/*
 * Starts a jump with both ends fitted to the floor; where no tile is found, a point keeps its own
 * height.
 */
#include "world/movement/MoveArc.h"

#include "world/movement/PathGrid.h"

#include <algorithm>

void CMoveArc::StartFrom(const Vector3& position, TimePoint time)
{
    m_end.y = FloorHeightAt(m_end);
    // A start below the floor is raised to it, one above is kept.
    CMoveStraight::StartFrom({position.x, std::max(position.y, FloorHeightAt(position)), position.z}, time);
}

float CMoveArc::FloorHeightAt(const Vector3& position) const
{
    const Tile* tile = m_grid ? m_grid->GetTileAt(position) : nullptr;
    return tile ? HeightOf(*tile, LevelAtHeight(*tile, position.y, PathLevel::Upper)) : position.y;
}
