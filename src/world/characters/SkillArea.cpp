/*
 * Decides whether a point lies in the ground a skill covers, and whether the way between two
 * points is free.
 */
#include "world/characters/SkillArea.h"

#include "engine/world/J8Terrain.h"
#include "world/movement/GridCell.h"

namespace
{
// Whatever the table says, no line is walked further than this.
constexpr float kLongestLine = 1000;

bool IsOnLine(const SkillArea& area, const Vector3& point)
{
    const Vector3 direction = (area.centre - area.caster).Flat().Normalized();
    const int steps = ToInt<int>(std::min(area.lineLength, kLongestLine));
    // Walks in steps of one unit and compares grid cells, so the line is as wide as the cells it
    // crosses. A length of 0 covers nothing.
    for (int step = 1; step <= steps; ++step)
    {
        if (GridCell::Of(area.caster + direction * static_cast<float>(step)) == GridCell::Of(point))
            return true;
    }
    return false;
}
}  // namespace

bool TestAreaShape(const SkillArea& area, const Vector3& point)
{
    // A negative radius rules out the line as well, so it is tested first.
    if (area.radius < 0)
        return false;
    if (IsOnLine(area, point))
        return true;

    // At exactly the radius, cones and chains still reach the point while circles and ground areas
    // do not. A single target has only the line above.
    switch (area.type)
    {
    case AreaType::ConeAtTarget:
    case AreaType::ConeAtCaster:
    case AreaType::Chain: return area.DistanceTo(point) <= area.radius;
    case AreaType::CircleAtTarget:
    case AreaType::CircleAtCaster:
    case AreaType::Ground:
    case AreaType::SecondGround: return area.DistanceTo(point) < area.radius;
    default: return false;
    }
}

// Without a terrain no way is free. The point reached is not needed here.
bool IsWayFree(const Vector3& from, const Vector3& to)
{
    Vector3 reached;
    return g_pTerrain && g_pTerrain->TraceWalkable(from, to, reached);
}
