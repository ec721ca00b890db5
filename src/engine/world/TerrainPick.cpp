/*
 * Finds where a ray hits the triangles of a height map without testing them all. PickGround cuts
 * the ray's track over the ground to the map's area, and GroundSearch walks that track. At each
 * step it compares the ray's height with the highest vertex nearby, and only where the ground
 * reaches that high does it test the triangles of the surrounding cells. The first step with a hit
 * ends the walk. A ray whose track covers no whole unit is tested in one place only. In the 2D
 * points, y stands for world z.
 */
#include "engine/world/TerrainPick.h"

#include "engine/core/Intersect.h"
#include "engine/world/J8HeightMap.h"

namespace
{
constexpr float kRayLength = 100000;

// How many vertices around a point of the walk may reach up to the ray.
constexpr int kReachAlong = 2;
// TestCells uses vertices from 1 before the cell to 2 after it on both axes, so neither reach may
// drop below 2, or the height test could rule out a triangle that the ray hits.
constexpr int kReachAcross = 3;

// The halves of a cell share the edge from {0, 1} to {1, 0} and wind the same way.
constexpr Point kCellTriangles[2][3] = {{{0, 0}, {0, 1}, {1, 0}}, {{1, 0}, {0, 1}, {1, 1}}};

// One axis of a rectangle; both ends are inside.
struct Interval
{
    bool Holds(float value) const { return value >= min && value <= max; }
    bool HoldsAboveMin(float value) const { return value > min && value <= max; }
    // True only when both ends lie beyond the same border; a line that passes outside a corner is
    // not caught here.
    bool IsPassedByBoth(float a, float b) const { return (a < min && b < min) || (a > max && b > max); }

    float min, max;
};

Vector2 Swapped(Vector2 point)
{
    return {point.y, point.x};
}

// Where the line from `from` meets the border that `to` lies beyond in x, rounded to a whole y.
std::optional<Vector2> CrossBorder(Vector2 from, Vector2 to, Interval x, Interval y)
{
    if (x.Holds(to.x) || to.x == from.x)
        return std::nullopt;
    const float border = to.x > x.max ? x.max : x.min;
    // From (10, 10) to (30, 20) with x up to 20, this gives 10 + 10 * 10 / 20 = 15.
    const float crossing = std::trunc(from.y + (border - from.x) * (to.y - from.y) / (to.x - from.x) + 0.5f);
    return y.Holds(crossing) ? std::optional(Vector2{border, crossing}) : std::nullopt;
}

// Swapping the axes lets CrossBorder handle the borders in y as well. When both borders give a
// point, the one in y wins; when neither does, the point stays and the result is false.
bool MoveOntoBorder(Vector2& point, Vector2 reference, Interval x, Interval y)
{
    const std::optional<Vector2> onSide = CrossBorder(reference, point, x, y);
    const std::optional<Vector2> onEnd = CrossBorder(Swapped(reference), Swapped(point), y, x);
    if (onEnd)
        point = Swapped(*onEnd);
    else if (onSide)
        point = *onSide;
    return onSide || onEnd;
}

// A ray's search for the ground.
class GroundSearch
{
public:
    GroundSearch(const CJ8HeightMap& heights, const Vector3& origin, const Vector3& direction)
        : m_heights(heights), m_origin(origin), m_direction(direction)
    {}

    std::optional<Vector3> LookDown() const
    {
        const Point cell = CellAt({m_origin.x, m_origin.z});
        if (!m_heights.HasVertex(cell.x, cell.y))
            return std::nullopt;
        return TestCells(cell);
    }

    // Goes a world unit at a time, and tests triangles only where the ground may reach the ray.
    std::optional<Vector3> Walk(Vector2 start, Point distance) const
    {
        const bool alongX = std::abs(distance.x) > std::abs(distance.y);
        const int major = std::abs(alongX ? distance.x : distance.y);
        const int minor = std::abs(alongX ? distance.y : distance.x);
        const Vector2 stepX{distance.x < 0 ? -1.0f : 1.0f, 0};
        const Vector2 stepZ{0, distance.y < 0 ? -1.0f : 1.0f};
        const Point reach = alongX ? Point{kReachAlong, kReachAcross} : Point{kReachAcross, kReachAlong};
        const float startHeight = HeightOver(start);
        // A step is one unit on the longer axis, so the ray's parameter grows by 1 / majorSpeed: a
        // direction of (0.5, -0.25, 0) sinks by 0.5 a step.
        const float majorSpeed = std::abs(alongX ? m_direction.x : m_direction.z);

        Vector2 offset;
        int64_t error = 0;
        for (int step = 0; step <= major; ++step)
        {
            const float rayHeight = startHeight + static_cast<float>(step) / majorSpeed * m_direction.y;
            const Point cell = CellAt(start + offset);
            if (HighestAround(cell, reach) >= rayHeight)
            {
                if (const std::optional<Vector3> hit = TestCells(cell))
                    return hit;
            }

            // Side steps are spread by an error count. Over {10, 3} it runs 3, 6, 9, 12, passes 10
            // at the fourth step, moves one unit in z and goes on from 2. When x is not the longer
            // axis the limit is 0, so a track with any sideways part moves sideways at the first
            // step.
            error += minor;
            if (error > (alongX ? major : 0))
            {
                error -= major;
                offset = offset + (alongX ? stepZ : stepX);
            }
            offset = offset + (alongX ? stepX : stepZ);
        }
        return std::nullopt;
    }

private:
    Point CellAt(Vector2 point) const
    {
        return {ToInt<int16_t>(point.x / m_heights.GetCellSizeX()),
                ToInt<int16_t>(point.y / m_heights.GetCellSizeZ())};
    }

    // The start may have been moved onto the map's border, so the ray's height there has to be
    // worked out. Dividing by the larger component avoids a zero unless the ray is vertical, and
    // PickGround sends such a ray to LookDown.
    float HeightOver(Vector2 point) const
    {
        const float t = std::abs(m_direction.x) >= std::abs(m_direction.z)
                            ? (point.x - m_origin.x) / m_direction.x
                            : (point.y - m_origin.z) / m_direction.z;
        return m_origin.y + std::abs(t) * m_direction.y;
    }

    // Vertices off the map are skipped; if there are no others, the result stays kNoHeight.
    float HighestAround(Point cell, Point reach) const
    {
        float highest = kNoHeight;
        for (int k = cell.y - reach.y; k <= cell.y + reach.y; ++k)
        {
            for (int i = cell.x - reach.x; i <= cell.x + reach.x; ++i)
            {
                if (m_heights.HasVertex(i, k))
                    highest = std::max(highest, m_heights.At(i, k));
            }
        }
        return highest;
    }

    // The nearest hit in the cell and the eight around it.
    std::optional<Vector3> TestCells(Point center) const
    {
        std::optional<Vector3> nearest;
        for (int k = center.y - 1; k <= center.y + 1; ++k)
        {
            for (int i = center.x - 1; i <= center.x + 1; ++i)
            {
                if (m_heights.HasVertex(i, k) && m_heights.HasVertex(i + 1, k + 1))
                    TestCell({i, k}, nearest);
            }
        }
        return nearest;
    }

    // `nearest` is carried from cell to cell, so a hit replaces it only when it lies closer to the
    // origin.
    void TestCell(Point cell, std::optional<Vector3>& nearest) const
    {
        for (const auto& corners : kCellTriangles)
        {
            const auto corner = [&](size_t n) {
                return m_heights.PositionAt(cell.x + corners[n].x, cell.y + corners[n].y);
            };
            Vector3 hit;
            float t = 0, u = 0, v = 0;
            if (IntersectTriangleEx(m_origin, m_direction, corner(0), corner(1), corner(2), t, u, v, &hit) &&
                (!nearest || hit.Distance(m_origin) < nearest->Distance(m_origin)))
                nearest = hit;
        }
    }

    // Held by reference, so the search must not outlive the height map.
    const CJ8HeightMap& m_heights;
    Vector3 m_origin;
    Vector3 m_direction;
};
}  // namespace

bool ClipSegmentToRect(Vector2& start, Vector2& end, const Rect& area)
{
    const Interval x{static_cast<float>(area.left), static_cast<float>(area.right)};
    const Interval y{static_cast<float>(area.top), static_cast<float>(area.bottom)};
    const auto isInside = [&](Vector2 point) { return x.Holds(point.x) && y.Holds(point.y); };

    const bool startInside = x.HoldsAboveMin(start.x) && y.HoldsAboveMin(start.y);
    if (startInside && isInside(end))
        return true;
    if (x.IsPassedByBoth(start.x, end.x) || y.IsPassedByBoth(start.y, end.y))
        return false;

    // The end is cut first, against the original start, and then the start against the moved end:
    // in an area of 0 to 100, (-50, 50) to (150, 50) becomes (0, 50) to (100, 50).
    bool moved = MoveOntoBorder(end, start, x, y);
    if (!startInside)
        moved |= MoveOntoBorder(start, end, x, y);
    return moved && isInside(start) && isInside(end);
}

std::optional<Vector3> PickGround(const CJ8HeightMap& heights, const Vector3& origin,
                                  const Vector3& direction)
{
    // Refuses an empty map and a ray with NaN or infinity before anything is converted to whole
    // numbers.
    if (heights.GetSize() == 0 || !origin.IsFinite() || !direction.IsFinite())
        return std::nullopt;

    const Rect area{0, 0, ToInt(heights.GetExtentX()), ToInt(heights.GetExtentZ())};
    Vector2 start{origin.x, origin.z};
    Vector2 end = start + Vector2{direction.x, direction.z} * kRayLength;
    if (!ClipSegmentToRect(start, end, area))
        return std::nullopt;

    // A camera that looks straight down never gives a ray that is exactly vertical.
    const GroundSearch search(heights, origin, direction);
    const Point distance{ToInt(end.x - start.x), ToInt(end.y - start.y)};
    return distance == Point{} ? search.LookDown() : search.Walk(start, distance);
}
