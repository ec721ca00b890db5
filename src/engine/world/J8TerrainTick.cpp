/*
 * Decides, for each tick, which patches of the ground are active and how finely each is drawn.
 * Tick runs its steps in a fixed order: the active list comes first, then a level for each patch
 * in it, then the rule between neighbours, and last the meshes. Each step works on what the one
 * before left in m_active and in the patches. The view comes from g_CameraState, which must be up
 * to date before the call.
 */
#include "engine/core/CameraState.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TerrainPVS.h"
#include "engine/world/J8TerrainPatch.h"
#include "engine/world/MapDynLightMgr.h"

namespace
{
constexpr int kExaminedMargin = 2;  // patches

// The ground around the focus is held to a finer error. The box lies at an offset from a patch's origin.
constexpr float kFineErrorThreshold = 0.0015f;
constexpr Vector2 kFineBoxCenter{16, 28};
constexpr Vector2 kFineBoxReach{28, 20};

// Truncates a place on the grid. However wild it is, the result leaves room for sums.
int ToIndex(float value)
{
    constexpr int kLimit = 1 << 24;
    return std::clamp(ToInt(value), -kLimit, kLimit);
}

int ToDivisor(float size)
{
    // At least 1, so that a size below one unit cannot cause an integer division by zero.
    return std::max(ToInt(size), 1);
}
}  // namespace

bool CJ8Terrain::Tick(const Vector3& focus)
{
    if (m_patches.empty())
        return false;

    Matrix44 world = Matrix44::RotationXYZ(m_rotation);
    world.SetPos(m_position);

    UpdateViewWindow(focus);
    UpdateActivePatches(world);
    ChooseLevels(focus, world);
    ApplyNeighbourRule();
    for (CJ8TerrainPatch* patch : m_active)
        patch->UpdateLevel();
    return true;
}

void CJ8Terrain::UpdateViewWindow(const Vector3& focus)
{
    const float cellSize = m_heights.GetCellSizeX();
    const float blockSize = m_surface->patchSizeX;
    // With cells of 2 and patches of 32 units, a focus at 200 is vertex 100 and block 3. Such a
    // block is 32 cells wide, or two patches, which is why the last block comes from half the
    // patch count.
    m_focusVertex = {ToIndex(focus.x) / ToDivisor(cellSize), ToIndex(focus.z) / ToDivisor(cellSize)};
    m_windowOrigin = {m_focusVertex.x / ToDivisor(blockSize) - m_viewRadius,
                      m_focusVertex.y / ToDivisor(blockSize) - m_viewRadius};

    BoundingBox view{g_CameraState.eye, g_CameraState.eye};
    for (const Vector3& corner : g_CameraState.farCorners)
        view.Include(corner);

    const int lastBlock = std::max(m_patchCount / 2 - 1, 0);
    const auto toBlock = [&](float coordinate, int offset) {
        return std::clamp(ToIndex(std::trunc(coordinate) / cellSize / blockSize) + offset, 0, lastBlock);
    };
    // Blocks here count from the window's origin, with one more on either side. If the origin is
    // 1, the view from block 3 to block 5 gives 1 to 5.
    m_viewRect = {toBlock(view.min.x, -1 - m_windowOrigin.x), toBlock(view.min.z, -1 - m_windowOrigin.y),
                  toBlock(view.max.x, 1 - m_windowOrigin.x), toBlock(view.max.z, 1 - m_windowOrigin.y)};
}

// The patches under the view's level triangle, and a margin around them.
Rect CJ8Terrain::FindExaminedPatches(const Matrix44& world) const
{
    const float depth = g_CameraState.farDistance;
    const gfx::Viewport& viewport = g_CameraState.viewport;
    const float aspect = viewport.height > 0 ? static_cast<float>(viewport.width) / viewport.height : 1;
    // A viewport of 800 by 400 doubles the half width. One that is taller than wide counts as
    // square, so the triangle does not shrink with it.
    const float halfWidth = depth * std::tan(g_CameraState.fieldOfView / 2) * std::max(aspect, 1.0f);
    const Matrix44 toWorld = world * g_CameraState.inverseView;

    BoundingBox view{toWorld.GetPos(), toWorld.GetPos()};
    view.Include(Vector3{-halfWidth, 0, depth} * toWorld);
    view.Include(Vector3{halfWidth, 0, depth} * toWorld);

    // Right and bottom are exclusive, hence the + 1. With patches of 32 units, a view from 100 to
    // 200 gives 3 to 7, and 1 to 9 with the margin: columns 1 to 8 are examined.
    const Rect under{ToIndex(view.min.x / m_surface->patchSizeX), ToIndex(view.min.z / m_surface->patchSizeZ),
                     ToIndex(view.max.x / m_surface->patchSizeX) + 1,
                     ToIndex(view.max.z / m_surface->patchSizeZ) + 1};
    return under.Shrunk(-kExaminedMargin).Intersection({0, 0, m_patchCount, m_patchCount});
}

void CJ8Terrain::UpdateActivePatches(const Matrix44& world)
{
    const Rect examined = FindExaminedPatches(world);
    // Until the erase below, the active flag also tells whether a patch is already in the list.
    // Clearing it for those outside the rectangle drops them, and keeping it for the others
    // prevents a second entry.
    for (CJ8TerrainPatch* patch : m_active)
        patch->SetActive(examined.Contains(patch->GetPlace()));

    for (int row = examined.top; row < examined.bottom; ++row)
    {
        for (int column = examined.left; column < examined.right; ++column)
        {
            CJ8TerrainPatch& patch = m_patches[static_cast<size_t>(row) * m_patchCount + column];
            const bool visible = !patch.CullFrustum(g_CameraState) && !IsHiddenByGround({column, row});
            if (visible && !patch.IsActive())
                m_active.insert(m_active.begin(), &patch);
            patch.SetActive(visible);
        }
    }
    std::erase_if(m_active, [](const CJ8TerrainPatch* patch) { return !patch->IsActive(); });
}

bool CJ8Terrain::IsHiddenByGround(Point patch) const
{
    const Vector3 eye = g_CameraState.inverseView.GetPos();
    // Truncation would put an eye just below zero into patch 0, so an eye off the ground on that
    // side counts as seeing everything.
    if (!m_visibility || eye.x < 0 || eye.z < 0)
        return false;

    const int lastRow = m_patchCount - 1;
    // The visibility table counts rows from the opposite end: with 64 rows, row 0 becomes 63. The
    // camera and the patch must be flipped alike.
    const Point camera{ToIndex(eye.x / m_surface->patchSizeX),
                       lastRow - ToIndex(eye.z / m_surface->patchSizeZ)};
    return !m_visibility->IsVisible(camera, m_visibility->GetHeightLevel(eye.y),
                                    {patch.x, lastRow - patch.y});
}

void CJ8Terrain::ChooseLevels(const Vector3& focus, const Matrix44& world)
{
    const Matrix44 toScreen = world * g_CameraState.view * g_CameraState.projection;
    for (CJ8TerrainPatch* patch : m_active)
    {
        // Called for lit patches as well, since the threshold it leaves may serve the patches
        // after them.
        AdjustThreshold(focus, *patch);
        // Lamps light the ground by its vertices: with others, the light would jump.
        const bool lit = g_pMapDynLightMgr && g_pMapDynLightMgr->Lights(patch->GetBounds());
        patch->ChooseLevel(toScreen, lit ? 0 : m_errorThreshold);
    }
}

// A patch far from the focus goes by the threshold that the one before it left.
void CJ8Terrain::AdjustThreshold(const Vector3& focus, const CJ8TerrainPatch& patch)
{
    const Point place = patch.GetPlace();
    const float fromBoxX = focus.x - (static_cast<float>(place.x) * m_surface->patchSizeX + kFineBoxCenter.x);
    const float fromBoxZ = focus.z - (static_cast<float>(place.y) * m_surface->patchSizeZ + kFineBoxCenter.y);
    const Point fromFocus =
        place - Point{ToIndex(focus.x / m_surface->patchSizeX), ToIndex(focus.z / m_surface->patchSizeZ)};

    // For a patch with its origin at (64, 64), the finer threshold holds while the focus is
    // between 52 and 108 in x and between 72 and 112 in z.
    if (std::abs(fromBoxX) < kFineBoxReach.x && std::abs(fromBoxZ) < kFineBoxReach.y)
        m_errorThreshold = kFineErrorThreshold;
    else if (std::abs(fromFocus.x) <= 1 && std::abs(fromFocus.y) <= 1)
        m_errorThreshold = kErrorThreshold;
}

void CJ8Terrain::ApplyNeighbourRule()
{
    // One pass may not do, because a patch can be refined after its neighbour was visited. Levels
    // 0, 3, 3 visited from the right become 0, 1, 3, then 0, 1, 2, and a last pass finds nothing
    // to change. The meshes need this, as they can split an edge only once per square.
    for (bool changed = true; changed;)
    {
        changed = false;
        for (CJ8TerrainPatch* patch : m_active)
            changed |= patch->FollowNeighbours();
    }
}
