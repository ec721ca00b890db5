/*
 * Picks how coarsely one square of ground is drawn and keeps the mesh for that choice. The
 * constructor measures once how far each coarser level strays from the height map, and ChooseLevel
 * projects those errors to the screen to take a level. FollowNeighbours then refines it until
 * adjoining patches fit, and UpdateLevel builds the mesh. UpdateLevel reads the neighbours'
 * levels, so these must be settled for all active patches before it runs. Of the two levels kept,
 * m_level sets the triangles and m_errorLevel the heights they show.
 */
#include "engine/world/J8TerrainPatch.h"

#include "engine/core/CameraState.h"
#include "engine/world/J8HeightMap.h"

namespace
{
constexpr float kCullMargin = 2;
// A level never counts as better than the finer one before it.
constexpr float kMinErrorGrowth = 1.1f;

Vector3 Project(const Vector3& point, const Matrix44& toScreen)
{
    const Vector4 clip = Vector4{point.x, point.y, point.z, 1} * toScreen;
    return {clip.x / clip.w, clip.y / clip.w, std::max(clip.z / clip.w, 0.0f)};
}
}  // namespace

CJ8TerrainPatch::CJ8TerrainPatch(const TerrainSurface& surface, Point place)
    : m_surface(&surface), m_place(place),
      m_center(surface.PositionAt(FirstVertex() + Point{kPatchCells / 2, kPatchCells / 2}))
{
    // Level 0 keeps its zero entry: with a step of one cell no vertex lies inside a square, and
    // the mean would be 0 / 0.
    for (int level = 1; level <= kCoarsestLevel; ++level)
        m_meanErrors[level] = ComputeLevelError(level);
    UpdateBounds();
}

float CJ8TerrainPatch::HeightAt(int x, int z) const
{
    return m_surface->heights.At(FirstVertex().x + x, FirstVertex().y + z);
}

// The mean distance of the vertices inside the level's squares from the surface between their corners.
float CJ8TerrainPatch::ComputeLevelError(int level) const
{
    const auto cornerAt = [this](int x, int z) { return HeightAt(x, z) == 0 ? 1 : HeightAt(x, z); };
    const int step = LevelStep(level);
    float sum = 0;
    float count = 0;
    for (int z = 0; z < kPatchCells; ++z)
    {
        for (int x = 0; x < kPatchCells; ++x)
        {
            if (x % step == 0 || z % step == 0)
                continue;
            // With a step of 4, vertex (5, 6) belongs to the square from (4, 4), so u is 0.25 and
            // v is 0.5.
            const Point low{x - x % step, z - z % step};
            const float u = static_cast<float>(x - low.x) / static_cast<float>(step);
            const float v = static_cast<float>(z - low.y) / static_cast<float>(step);
            const auto rowAt = [&](int row) {
                return Lerp(cornerAt(low.x, row), cornerAt(low.x + step, row), u);
            };
            sum += std::abs(HeightAt(x, z) - Lerp(rowAt(low.y), rowAt(low.y + step), v));
            ++count;
        }
    }
    return sum / count;
}

void CJ8TerrainPatch::UpdateBounds()
{
    m_bounds = {m_center, m_center};
    for (int z = 0; z <= kPatchCells; ++z)
    {
        for (int x = 0; x <= kPatchCells; ++x)
            m_bounds.Include(m_surface->PositionAt(FirstVertex() + Point{x, z}));
    }
}

void CJ8TerrainPatch::AddLayer(size_t layer, std::span<const CJ8TerrainLayer::Coverage> coverage)
{
    using Coverage = CJ8TerrainLayer::Coverage;

    const auto cellsPerRow = static_cast<size_t>(m_surface->heights.GetSize() - 1);
    for (int z = 0; z < kPatchCells; ++z)
    {
        const auto row = coverage.subspan((FirstVertex().y + z) * cellsPerRow + FirstVertex().x, kPatchCells);
        for (int x = 0; x < kPatchCells; ++x)
        {
            uint32_t& shown = m_layers[z * kPatchCells + x];
            // A solid layer hides what lies beneath, so it clears the lower bits before setting
            // its own: over the mask 0b011, layer 2 gives 0b100 when solid and 0b111 when not.
            // Layers must therefore come from the bottom up, and before the mesh is built, since
            // UpdateLevel compares only shapes when it decides on a rebuild.
            if (row[x] == Coverage::Solid)
                shown = 0;
            if (row[x] != Coverage::Clear)
                shown |= 1u << layer;
        }
    }
}

bool CJ8TerrainPatch::CullFrustum(const CameraState& camera) const
{
    BoundingBox box = m_bounds;
    box.min.y = std::min(box.min.y, 1.0f);
    box.max.y = std::max(box.max.y, 0.0f) + 1;

    const Vector3 center = box.Center();
    const float reach = box.Radius() + kCullMargin;
    // The planes face outwards, so one plane with the whole sphere on its positive side is enough
    // to cull.
    return std::any_of(camera.planes.begin(), camera.planes.end(),
                       [&](const Plane& plane) { return plane.DistanceTo(center) > reach; });
}

bool CJ8TerrainPatch::IsOnScreen(const CameraState& camera) const
{
    return std::none_of(camera.planes.begin(), camera.planes.end(), [this](const Plane& plane) {
        // The corner least far along the outward normal: if even that one is outside, so is the
        // whole box.
        const Vector3 innermost{plane.normal.x > 0 ? m_bounds.min.x : m_bounds.max.x,
                                plane.normal.y > 0 ? m_bounds.min.y : m_bounds.max.y,
                                plane.normal.z > 0 ? m_bounds.min.z : m_bounds.max.z};
        return plane.DistanceTo(innermost) > 0;
    });
}

void CJ8TerrainPatch::ChooseLevel(const Matrix44& toScreen, float threshold)
{
    const Vector3 center = Project(m_center, toScreen);
    float error = 0;
    m_errorLevel = 0;
    for (int level = 1; level <= kCoarsestLevel; ++level)
    {
        const Vector3 raised = Project(m_center + Vector3{0, m_meanErrors[level], 0}, toScreen);
        // With a threshold of 0.0015, distances of 0.0014 for level 1 and 0.0005 for level 2 stop
        // at level 1, because level 2 counts as 0.00154.
        error = std::max(raised.Distance(center), error * kMinErrorGrowth);
        // Negated so that an error that is not a number also ends the search. A threshold of 0
        // gives level 0 even on flat ground, as 0 < 0 fails.
        if (!(error < threshold))
            break;
        m_errorLevel = level;
    }
    m_level = m_errorLevel;
}

bool CJ8TerrainPatch::FollowNeighbours()
{
    const int before = m_level;
    for (const CJ8TerrainPatch* neighbour : m_neighbours)
    {
        // The level can only fall here, so repeated calls come to rest. Inactive neighbours count
        // too, with the level they had last.
        if (neighbour)
            m_level = std::min(m_level, neighbour->m_level + 1);
    }
    return m_level != before;
}

void CJ8TerrainPatch::UpdateLevel()
{
    PatchShape shape{m_level, m_errorLevel};
    for (size_t side = 0; side < kSideCount; ++side)
    {
        const CJ8TerrainPatch* neighbour = m_neighbours[side];
        const CJ8TerrainPatch& other = neighbour && neighbour->m_active ? *neighbour : *this;
        // Two active patches take the same, larger error level for their common edge and so
        // compute equal heights along it. Without an active neighbour the patch stands in for it,
        // and the edge is not split.
        shape.edges[side] = {other.m_level < m_level, std::max(m_errorLevel, other.m_errorLevel)};
    }
    if (!m_mesh || m_mesh->GetShape() != shape)
        m_mesh = std::make_unique<PatchMesh>(*m_surface, FirstVertex(), shape, m_layers);
}
