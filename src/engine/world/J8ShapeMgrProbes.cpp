/*
 * Answers spatial questions about a zone's collision triangles: how high the ground is, whether a
 * path meets a wall, and what lies under the cursor. Height and sweep queries turn world x and z
 * into sub-cell indices and test just the triangles listed there, while Pick walks whole cells
 * around the camera. A triangle is three indices into the shared vertex array, and the first of
 * them also leads back to the part that owns it. PickVisiblePart passes the triangles by and asks
 * the parts themselves. Pick also stores the part it found as the current event.
 */
#include "engine/character/J8ShapePart.h"
#include "engine/core/CameraState.h"
#include "engine/core/Intersect.h"
#include "engine/world/J8ShapeMgr.h"

#include <algorithm>

namespace
{
constexpr float kProbeHeight = 5000;
constexpr Vector3 kDown{0, -1, 0};

constexpr size_t kMaxSweptSubCells = 128;
constexpr float kShortestSearch = 4;
constexpr float kCollisionClearance = 0.5f;
constexpr float kDistanceOffWall = 1;

int SubCellIndexAt(float position)
{
    return ToInt(position / ZoneSubCell::kSize);
}

// Seen from above, and counting the square's edges.
bool SegmentTouchesSubCell(const Vector3& from, const Vector3& to, int column, int row)
{
    constexpr float kHalf = ZoneSubCell::kSize / 2.0f;
    const Vector3 center{static_cast<float>(2 * column + 1) * kHalf, 0,
                         static_cast<float>(2 * row + 1) * kHalf};
    // In units of kHalf, square 0, 0 covers 0 to 2 both ways. A segment from (5, 0) to (0, 5) has
    // half (-2.5, 2.5) and offset (1.5, 1.5): x and z pass with 1.5 against 3.5, but the last test
    // compares 7.5 with 5 and finds them apart.
    const Vector3 half = (to - from) * 0.5f;
    const Vector3 offset = from + half - center;

    // They are apart only when x, z or the segment's own normal separates them.
    return std::abs(offset.x) <= kHalf + std::abs(half.x) && std::abs(offset.z) <= kHalf + std::abs(half.z) &&
           std::abs(offset.x * half.z - offset.z * half.x) <= kHalf * (std::abs(half.x) + std::abs(half.z));
}
}  // namespace

// Column and row count across the whole zone and must not be negative: the division would round -1
// to cell 0, and the remainder would then index before the array.
const ZoneSubCell* CJ8ShapeMgr::SubCellAt(int column, int row) const
{
    constexpr int kPerCell = ZoneCell::kSubCellsPerSide;
    const ZoneCell* cell = GetCell(column / kPerCell, row / kPerCell);
    return cell ? &cell->subCells[column % kPerCell][row % kPerCell] : nullptr;
}

const ZoneSubCell* CJ8ShapeMgr::GetSubCell(float x, float z) const
{
    // A negative or NaN coordinate fails the comparison, which keeps bad indices away from
    // SubCellAt.
    return x >= 0 && z >= 0 ? SubCellAt(SubCellIndexAt(x), SubCellIndexAt(z)) : nullptr;
}

// Stops as soon as the output is full, so a count equal to out.size() may stand for a list that
// was cut short.
size_t CJ8ShapeMgr::CollectSubCells(const Vector3& from, const Vector3& to,
                                    std::span<const ZoneSubCell*> out) const
{
    // Both ends are clamped to the zone, so a segment that leaves it still gives valid indices.
    // The loops visit the whole bounding box, hence the touch test for each square.
    const Vector3 low = from.Min(to).Max({});
    const Vector3 high = from.Max(to);
    const int lastColumn = std::min(SubCellIndexAt(high.x), m_cellsX * ZoneCell::kSubCellsPerSide - 1);
    const int lastRow = std::min(SubCellIndexAt(high.z), m_cellsZ * ZoneCell::kSubCellsPerSide - 1);

    size_t count = 0;
    for (int row = SubCellIndexAt(low.z); row <= lastRow; ++row)
    {
        for (int column = SubCellIndexAt(low.x); column <= lastColumn; ++column)
        {
            if (count == out.size())
                return count;
            const ZoneSubCell* subCell = SubCellAt(column, row);
            if (subCell && SegmentTouchesSubCell(from, to, column, row))
                out[count++] = subCell;
        }
    }
    return count;
}

int CJ8ShapeMgr::PartIndexOfVertex(int64_t vertex) const
{
    // Finds the first range that starts after the vertex; the one before it is the owner. With
    // starts 0, 10 and 25, vertex 12 gives part 1. The last entry only closes the list, so vertex
    // 30 belongs to no part.
    const auto rangeEnd = std::upper_bound(m_partRanges.begin(), m_partRanges.end(), vertex);
    if (rangeEnd == m_partRanges.begin() || rangeEnd == m_partRanges.end())
        return ZonePickResult::kNoPart;
    return static_cast<int>(rangeEnd - m_partRanges.begin()) - 1;
}

const CJ8ShapePart* CJ8ShapeMgr::PartOf(const ZoneSubCell::Triangle& triangle) const
{
    return GetPart(PartIndexOfVertex(triangle[0]));
}

std::array<Vector3, 3> CJ8ShapeMgr::CornersOf(const ZoneSubCell::Triangle& triangle) const
{
    return {m_collisionVertices[triangle[0]], m_collisionVertices[triangle[1]],
            m_collisionVertices[triangle[2]]};
}

float CJ8ShapeMgr::GetHeight(const Vector3& position, float reference, Vector3* normal) const
{
    if (!std::isfinite(position.x))
        return kNoHeight;
    // An x below 0 is read at the zone's edge, while a negative z finds no sub-cell and gives
    // kNoHeight.
    const float x = std::max(position.x, 0.0f);
    const ZoneSubCell* subCell = GetSubCell(x, position.z);
    if (!subCell)
        return kNoHeight;

    float height = kNoHeight;
    float smallestGap = FLT_MAX;
    for (const ZoneSubCell::Triangle& triangle : subCell->triangles)
    {
        const auto [a, b, c] = CornersOf(triangle);
        float t, u, v;
        if (!IntersectTriangleEx({x, kProbeHeight, position.z}, kDown, a, b, c, t, u, v))
            continue;

        // From the corners, which is far more exact than the length of the ray.
        const float y = a.y + (b.y - a.y) * u + (c.y - a.y) * v;
        // Of several surfaces the one closest to the reference wins: with a floor at 2 and a
        // bridge at 10, a reference of 7 gives the bridge. The negated test also skips a NaN gap.
        if (!(std::abs(y - reference) < smallestGap))
            continue;
        smallestGap = std::abs(y - reference);
        height = y;
        if (normal)
            *normal = FaceNormal(a, b, c);
    }
    return height;
}

// Finds the nearest wall along the ray first and judges its distance last, so the outputs are also
// filled for a wall that is out of reach. The direction must have unit length.
bool CJ8ShapeMgr::SweepTest(const Vector3& start, float clearance, const Vector3& direction, float distance,
                            Vector3* point, Vector3* normal, std::array<Vector3, 3>* triangle) const
{
    if ((start.x == 0 && start.z == 0) || !(distance > 0))
        return false;

    std::array<const ZoneSubCell*, kMaxSweptSubCells> subCells;
    const Vector3 searchEnd = start + direction * std::max(distance, kShortestSearch);
    const size_t count = CollectSubCells(start, searchEnd, subCells);
    // A full list may lack the nearest wall, so the sweep reports no hit instead of a doubtful
    // one.
    if (count == subCells.size())
        return false;

    const ZoneSubCell::Triangle* wall = nullptr;
    Vector3 contact;
    float nearest = FLT_MAX;
    for (const ZoneSubCell* subCell : std::span(subCells).first(count))
    {
        for (const ZoneSubCell::Triangle& candidate : subCell->triangles)
        {
            const auto [a, b, c] = CornersOf(candidate);
            float t, u, v;
            Vector3 hit;
            if (!IntersectTriangleEx(start, direction, a, b, c, t, u, v, &hit) ||
                hit.Distance(start) >= nearest)
                continue;
            // Triangles without a part, or whose part is not always drawn, do not stop the sweep.
            if (const CJ8ShapePart* part = PartOf(candidate); part && part->IsAlwaysDrawn())
            {
                wall = &candidate;
                contact = hit;
                nearest = hit.Distance(start);
            }
        }
    }
    if (!wall)
        return false;

    const std::array<Vector3, 3> corners = CornersOf(*wall);
    // The contact point is moved off the wall only for callers that ask for the normal; the
    // distance in nearest stays that of the wall.
    if (normal)
    {
        *normal = FaceNormal(corners[0], corners[1], corners[2]);
        contact += *normal * kDistanceOffWall;
    }
    if (point)
        *point = contact;
    if (triangle)
        *triangle = corners;
    // For a distance of 2 and a clearance of 0.5, a wall at 2.4 counts as hit and one at 3 does
    // not.
    return distance + clearance >= nearest;
}

bool CJ8ShapeMgr::CheckCollision(Vector3& position, const Vector3& target) const
{
    // The sweep runs from the target out to the position, so a wall between them pulls the
    // position to just in front of it, on the target's side of the way. If both are equal, the
    // zero length makes SweepTest return false.
    const Vector3 way = position - target;
    Vector3 point, normal;
    if (!SweepTest(target, kCollisionClearance, way.Normalized(), way.Magnitude(), &point, &normal))
        return false;
    position = point;
    return true;
}

ZonePickResult CJ8ShapeMgr::Pick(float range, int x, int y, const Vector3& playerPosition, Vector3* point)
{
    Vector3 origin, direction;
    GetPickRay(x, y, origin, direction);

    ZonePickResult result;
    Vector3 firstHit;
    float nearest = FLT_MAX;
    const auto test = [&](const ZoneSubCell::Triangle& triangle) {
        const auto [a, b, c] = CornersOf(triangle);
        float t, u, v;
        Vector3 hit;
        if (!IntersectRayTriangle(false, origin, direction, a, b, c, &hit, t, u, v) ||
            !(hit.Distance(origin) < nearest))
            return;

        // The player clicks through whatever has turned transparent in front of the character.
        const CJ8ShapePart* part = PartOf(triangle);
        // Returning before nearest is updated lets triangles behind this one still be picked.
        if (part && part->IsBlocking())
            return;
        // The first hit accepted in the order of the walk, which need not be the nearest.
        if (!result.bFound)
            firstHit = hit;
        nearest = hit.Distance(origin);
        result = {true, PartIndexOfVertex(triangle[0]), hit, part ? part->GetZoneValues().pickValue : 0};
    };
    ForEachCell(CellWindow::Around(g_CameraState.eye, range), [&test](const ZoneCell& cell) {
        for (const auto& column : cell.subCells)
        {
            for (const ZoneSubCell& subCell : column)
                std::ranges::for_each(subCell.triangles, test);
        }
    });

    // A pick closer to the ray's origin than the player hands out the first accepted hit;
    // otherwise the point is the nearest hit, as in the result.
    if (result.bFound && point)
        *point = nearest < playerPosition.Distance(origin) ? firstHit : result.vPoint;
    // Written after a miss as well, so an earlier pick does not linger.
    m_currentEvent = result.iPart;
    return result;
}

CJ8ShapePart* CJ8ShapeMgr::PickVisiblePart(int x, int y, bool interactiveOnly, Vector3* point) const
{
    Vector3 origin, direction;
    GetPickRay(x, y, origin, direction);

    CJ8ShapePart* picked = nullptr;
    float nearest = FLT_MAX;
    for (const auto* parts : {&m_VisibleParts, &m_AlwaysParts})
    {
        for (CJ8ShapePart* part : *parts)
        {
            const float distance = g_CameraState.eye.Distance(part->GetPos());
            // Parts compete by the distance of their positions from the camera, not of the points
            // hit. Checking this before the ray test also keeps a farther part from overwriting
            // the point.
            if (distance >= nearest || (interactiveOnly && part->GetZoneValues().pickValue <= 0))
                continue;
            if (part->PickRay(false, origin, direction, point, nullptr) != CJ8ShapePart::kMissed)
            {
                picked = part;
                nearest = distance;
            }
        }
    }
    return picked;
}
