/*
 * Holds a group of meshes that move as one piece, alone or carried by an owner, and decides when
 * they are worth updating. ReCalcMatrix needs the owner's matrix to be current and passes the
 * result on to the meshes, whose bounds CalcBoundingBox gathers in the part's own space. Tick, or
 * TickInShape for a carried part, tests distance and view, and ticks the meshes only when the part
 * passes. Drawing relies on what that tick left behind, while picking sends a ray through the same
 * box and meshes.
 */
#include "engine/character/J8ShapePart.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/Intersect.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8VMesh.h"
#include "engine/core/MeshReader.h"

#include <algorithm>
#include <fmt/format.h>

namespace
{
constexpr size_t kSmallestMeshRecord = 116;

// Inside out, so that the first point sets both ends.
constexpr BoundingBox kEmptyBox{{100000, 100000, 100000}, {-100000, -100000, -100000}};

float LargestAxis(const Vector3& scale)
{
    return std::max({scale.x, scale.y, scale.z});
}
}  // namespace

void CJ8ShapePart::Release()
{
    m_meshes.clear();
    m_zoneValues = {};
    m_viewBlockDistance = m_viewBlockHeight = 0;
    m_alpha = 0;
    m_enabled = true;
    m_culled = m_inView = m_blocking = m_alwaysDrawn = false;
    CJ8TransformCollision::Release();
}

bool CJ8ShapePart::Load(LoadContext& file)
{
    if (!CJ8TransformCollision::Load(file))
        return false;

    // Read into a local list and taken over only once the whole record is good, so a failure
    // leaves the former meshes and zone values in place.
    std::vector<CJ8ShapePartMesh> meshes(file.ReadCount(kSmallestMeshRecord));
    for (CJ8ShapePartMesh& mesh : meshes)
    {
        mesh.SetResourceSet(GetResourceSet());
        mesh.Load(file);
        mesh.ReCalcMatrix(m_matrix);
    }
    const auto zoneValues = file.Read<ZoneValues>();
    if (file.Failed())
        return false;

    m_meshes = std::move(meshes);
    m_zoneValues = zoneValues;
    CalcBoundingBox();
    return true;
}

void CJ8ShapePart::ReCalcMatrix()
{
    CJ8Transform::ReCalcMatrix();
    // The line above has to build the matrix anew each time, or the owner's would pile up in it
    // with every call.
    if (m_owner)
        m_matrix *= m_owner->GetMatrix();
    for (CJ8ShapePartMesh& mesh : m_meshes)
        mesh.ReCalcMatrix(m_matrix);
}

void CJ8ShapePart::CalcBoundingBox()
{
    const Matrix44 toPart = m_matrix.Inverse();
    m_box = kEmptyBox;
    for (const CJ8ShapePartMesh& mesh : m_meshes)
    {
        // Goes from the mesh's space to the world and back into the part's, so the box does not
        // depend on where the part or its owner stands. An entry without a mesh still counts, as
        // the point at its offset.
        const BoundingBox box = mesh.GetBounds().Transformed(mesh.GetMatrix() * toPart);
        m_box.Include(box.min);
        m_box.Include(box.max);
    }
    m_radius = m_box.Radius();
}

float CJ8ShapePart::GetWorldRadius() const
{
    // The largest axis keeps the sphere around an unevenly scaled part: radius 5 under a scale of
    // {1, 3, 2} gives 15.
    return m_radius * LargestAxis(m_scale);
}

bool CJ8ShapePart::BuildCollisionBoxes()
{
    const Matrix44 toPart = m_matrix.Inverse();
    std::vector<Vector3> vertices;
    std::vector<uint16_t> indices;
    J8VMesh cube;
    for (CJ8ShapePartMesh& mesh : m_meshes)
    {
        if (!mesh.GetMesh())
            continue;
        // May turn the mesh, so its matrix is read only afterwards, and the part's box is
        // calculated again at the end.
        mesh.Tick(m_matrix, m_rotation, 1);
        cube.CreateCube(mesh.GetBounds().min, mesh.GetBounds().max);
        if (vertices.size() + cube.Vertices().size() > kMaxMeshVertices)
            break;

        // Must come before the corners are appended, since the shift is the number of vertices
        // already there: with 24 of them, index 3 becomes 27.
        for (const uint16_t index : cube.Indices())
            indices.push_back(static_cast<uint16_t>(vertices.size() + index));
        for (const Vector3& corner : cube.Vertices())
            vertices.push_back(corner * mesh.GetMatrix() * toPart);
    }
    if (vertices.empty())
        return false;

    auto& manager = CJ8Mng<J8VMesh>::Of(ResourceSet::Zone);
    auto boxes = std::make_unique<J8VMesh>();
    std::ranges::copy(vertices, boxes->AllocVertices(vertices.size()).begin());
    std::ranges::copy(indices, boxes->AllocIndices(indices.size()).begin());
    boxes->SetName(fmt::format("{}_collision_{}.j8vmesh", GetFileName(), manager.GetCount()));
    boxes->SetFileName(boxes->GetName());
    m_collisionMesh = manager.AddObject(std::move(boxes));
    CalcBoundingBox();
    return true;
}

int CJ8ShapePart::Pick(bool skipBoxTest, int x, int y, Vector3* hit, Vector3* normal)
{
    Vector3 origin, direction;
    GetPickRay(x, y, origin, direction);
    return PickRay(skipBoxTest, origin, direction, hit, normal);
}

int CJ8ShapePart::PickRay(bool skipBoxTest, const Vector3& origin, const Vector3& direction, Vector3* hit,
                          Vector3* normal) const
{
    if (!skipBoxTest && !IntersectBox(origin, direction, m_box.Transformed(m_matrix)))
        return kMissed;
    // On a miss, hit and normal are left as they were, because a mesh writes them only when it is
    // hit.
    for (size_t index = 0; index < m_meshes.size(); ++index)
    {
        if (m_meshes[index].Pick(origin, direction, hit, normal))
            return static_cast<int>(index);
    }
    return kMissed;
}

void CJ8ShapePart::Tick(float frame)
{
    if (!m_enabled)
        return;
    m_alpha = std::min(m_alpha + g_fFrameTime, 1.0f);
    CJ8Transform::Tick(frame);

    const float scale = LargestAxis(m_scale);
    const float distance = g_CameraState.eye.Distance(m_position);
    m_culled = IsOutOfSight(distance, scale);
    if (m_culled)
        return;

    m_inView = true;
    // A crown may reach before what its trunk stands behind.
    m_blocking = distance - m_radius * scale < m_viewBlockDistance && HidesPlayer();
    for (CJ8ShapePartMesh& mesh : m_meshes)
    {
        // Comes before the mesh's tick, which goes by the flags this sets.
        mesh.SetBlocking(m_blocking);
        mesh.Tick(m_matrix, m_rotation, scale);
    }
}

void CJ8ShapePart::TickInShape(float frame)
{
    if (!m_enabled)
        return;
    if (!m_owner)
    {
        WriteLog(" ^^");
        return;
    }

    // Multiplied axis by axis before the largest is taken: {1, 2, 1} in a shape of {3, 1, 1} gives
    // 3, not 6.
    const float scale = LargestAxis(m_scale.Modulate(m_owner->GetScale()));
    m_culled = IsOutOfSight(g_CameraState.eye.Distance(m_position + m_owner->GetPos()), scale);
    if (m_culled)
        return;

    // Runs after the sight test, unlike in Tick, so a part out of sight does not work through its
    // keys and is tested with the matrix it last had.
    CJ8Transform::Tick(frame);
    for (CJ8ShapePartMesh& mesh : m_meshes)
        mesh.Tick(m_matrix, m_rotation, scale);
}

bool CJ8ShapePart::IsOutOfSight(float distance, float scale) const
{
    const float radius = m_radius * scale;
    // The part stays until it is a full diameter beyond the far distance: with a scaled radius of
    // 10 and a far distance of 100, it goes once past 120.
    return 2 * radius + g_CameraState.farDistance < distance ||
           g_CameraState.IsOutOfView(GetWorldCenter(), radius);
}

// Casts a ray from the eye to each point that should stay visible, and counts only hits nearer
// than the view block distance. At the default distance of 0 no hit is near enough, so the part
// never blocks. Tick asks this last, after a cheaper test on the part's sphere.
bool CJ8ShapePart::HidesPlayer() const
{
    const Vector3& eye = g_CameraState.eye;
    const auto hides = [&](const Vector3& point) {
        Vector3 hit;
        return PickRay(false, eye, (point - eye).Normalized(), &hit, nullptr) != kMissed &&
               eye.Distance(hit) < m_viewBlockDistance;
    };
    return std::ranges::any_of(g_CameraState.PointsToSee(m_viewBlockHeight), hides);
}

void CJ8ShapePart::Render() const
{
    if (!m_enabled || m_culled)
        return;
    for (const CJ8ShapePartMesh& mesh : m_meshes)
        mesh.Draw(false, 1);
}

void CJ8ShapePart::RenderAlpha() const
{
    // Does not ask whether the part is culled, so the caller does that first, as
    // CJ8Shape::RenderAlpha does.
    if (!m_enabled)
        return;
    const float alpha = std::min(m_alpha, 1.0f);
    // A blocking part changes only the drawing alpha; the material still gets the fade.
    for (const CJ8ShapePartMesh& mesh : m_meshes)
        mesh.Draw(m_inView, m_blocking ? CameraState::kHidingAlpha : alpha, alpha);
}
