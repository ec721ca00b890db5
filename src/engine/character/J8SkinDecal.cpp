/*
 * Cuts the part of a skin that lies inside a placed box into a small mesh of its own and draws it
 * with one square picture. Build works in the bind pose, so the placement must be set before it,
 * and it keeps a copy of the finished positions. Deform poses the vertices from that copy each
 * time, so errors do not pile up from frame to frame. Render draws the pose that Build or Deform
 * left last.
 */
#include "engine/character/J8SkinDecal.h"

#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8Skin.h"
#include "platform/gfx/Device.h"

namespace
{
using Corner = gfx::NormalUvVertex;
using Polygon = std::vector<Corner>;

constexpr size_t kMaxVertices = 255;
constexpr size_t kMaxDrawnTriangles = 199;
// With an axis of unit length, faces tilted up to about 75 degrees away from it still take the
// picture.
constexpr float kMinFacingCosine = 0.25f;
constexpr float kLift = 0.005f;  // towards -z, off the skin

// What lies on the side of the plane that its normal points to.
Polygon Clip(const Polygon& polygon, const Plane& plane)
{
    Polygon kept;
    for (size_t i = 0; i < polygon.size(); ++i)
    {
        const Corner& from = polygon[i];
        const Corner& to = polygon[(i + 1) % polygon.size()];
        const float fromDistance = plane.DistanceTo(from.position);
        const float toDistance = plane.DistanceTo(to.position);
        if (fromDistance >= 0)
            kept.push_back(from);
        if ((fromDistance >= 0) != (toDistance >= 0))
        {
            // The point where the distance reaches 0: from 3 to -1 gives 3 / 4. The ends lie on
            // different sides here, so the divisor is never 0.
            const float t = fromDistance / (fromDistance - toDistance);
            kept.push_back({Lerp(from.position, to.position, t), Lerp(from.normal, to.normal, t)});
        }
    }
    return kept;
}

// The box through which a decal is projected.
class Projector
{
public:
    explicit Projector(const CJ8SkinDecal::Placement& placement)
        : m_placement(placement), m_axis(placement.projectionAxis), m_up(placement.upAxis)
    {
        if (!placement.keepX)
            m_axis.x = m_up.x = 0;
        m_side = m_axis.Cross(m_up);
    }

    bool Faces(const Polygon& triangle) const
    {
        const Vector3& origin = triangle[0].position;
        const Vector3 normal = (triangle[1].position - origin).Cross(triangle[2].position - origin);
        // Scaling the limit by the normal's length saves normalizing it. A triangle without area
        // fails, as 0 > 0 is false.
        return normal.Dot(m_axis) > kMinFacingCosine * normal.Magnitude();
    }

    // Each of the six planes can add a corner, so a triangle may come back with up to 9, or empty
    // when it lies outside. With all sizes at 0.2 the box reaches from -0.15 to 0.1 along up and
    // side, and from -0.13 to 0.27 along the axis.
    Polygon Cut(Polygon polygon) const
    {
        constexpr float kMargin = 0.05f;
        constexpr float kDepthShift = 0.07f;

        KeepBetween(polygon, m_up, -m_placement.height / 2 - kMargin, m_placement.height / 2);
        KeepBetween(polygon, m_side, -m_placement.width / 2 - kMargin, m_placement.width / 2);
        KeepBetween(polygon, m_axis, kDepthShift - m_placement.depth, kDepthShift + m_placement.depth);
        return polygon;
    }

    // The center maps to 0.5, and half the size along an axis to 0. In the margin the value passes
    // 1, as -0.15 / 0.2 gives 1.25, and there Render's border addressing applies.
    Vector2 CoordinatesOf(const Vector3& point) const
    {
        const Vector3 offset = point - m_placement.center;
        const auto along = [&](const Vector3& axis, float size) {
            return size != 0 ? axis.Dot(offset) / size : 0;
        };
        return {0.5f - along(m_side, m_placement.width), 0.5f - along(m_up, m_placement.height)};
    }

private:
    void KeepBetween(Polygon& polygon, const Vector3& axis, float low, float high) const
    {
        const float center = axis.Dot(m_placement.center);
        polygon = Clip(Clip(polygon, {axis, -(center + low)}), {-axis, center + high});
    }

    // A reference, so the placement must outlive the projector.
    const CJ8SkinDecal::Placement& m_placement;
    Vector3 m_axis;
    Vector3 m_up;
    Vector3 m_side;
};

// The skin's own vertices are in the pose of whoever was drawn last.
Polygon BindPoseTriangle(const CJ8Skin& skin, size_t firstIndex)
{
    Polygon triangle;
    for (const uint16_t index : skin.Indices().subspan(firstIndex, 3))
        triangle.push_back({skin.Influences()[index].position, skin.Vertices()[index].normal});
    return triangle;
}
}  // namespace

CJ8SkinDecal::CJ8SkinDecal()
{
    AddType(ObjectType::SkinDecal);
    if (!g_pD3DDevice)
        return;

    m_texture = g_pD3DDevice->CreateTexture({kTextureSide, kTextureSide});
    if (!m_texture)
        WriteLog("CreateTexture 실패");
}

CJ8SkinDecal::~CJ8SkinDecal() = default;

void CJ8SkinDecal::Release()
{
    Clear();
    m_texture.reset();
    CJ8Transform::Release();
}

void CJ8SkinDecal::LoadPlacement(LoadContext& file)
{
    // These reads follow the record's layout and must keep their order. The name among them goes
    // to the transform, not into the placement.
    m_placement.partIndex = file.I32();
    SetName(file.ReadName());
    m_placement.center = file.Finite<Vector3>();
    m_placement.projectionAxis = file.Finite<Vector3>();
    m_placement.upAxis = file.Finite<Vector3>();
    m_placement.secondIndex = file.I32();
    m_placement.jointIndex = file.I32();
    m_placement.height = file.FiniteF32();
    m_placement.width = file.FiniteF32();
    m_placement.depth = file.FiniteF32();
    m_placement.keepX = file.Bool8();
}

void CJ8SkinDecal::Clear()
{
    m_vertices.clear();
    m_bindPositions.clear();
    m_indices.clear();
}

void CJ8SkinDecal::Build(const CJ8Skin& skin)
{
    Clear();
    const Projector projector(m_placement);
    for (size_t first = 0; first < skin.Indices().size(); first += 3)
    {
        const Polygon triangle = BindPoseTriangle(skin, first);
        // The first polygon that does not fit ends the cutting, and those before it stay.
        if (projector.Faces(triangle) && !AddPolygon(projector.Cut(triangle)))
            break;
    }

    for (Corner& vertex : m_vertices)
    {
        // The lift goes in before the position is copied, so that Deform carries it along.
        vertex.position.z -= kLift;
        vertex.uv = projector.CoordinatesOf(vertex.position);
        m_bindPositions.push_back(vertex.position);
    }
}

bool CJ8SkinDecal::AddPolygon(std::span<const gfx::NormalUvVertex> corners)
{
    const size_t first = m_vertices.size();
    if (first + corners.size() > kMaxVertices)
        return false;

    m_vertices.insert(m_vertices.end(), corners.begin(), corners.end());
    // A fan around the first corner, which suits a convex polygon: 5 corners from 10 on give 10 11
    // 12, 10 12 13 and 10 13 14. Fewer than 3 corners add no triangle.
    for (size_t last = first + 2; last < m_vertices.size(); ++last)
    {
        for (const size_t index : {first, last - 1, last})
            m_indices.push_back(static_cast<uint16_t>(index));
    }
    return true;
}

void CJ8SkinDecal::Deform(const Matrix44& skinMatrix)
{
    for (size_t i = 0; i < m_vertices.size(); ++i)
        m_vertices[i].position = m_bindPositions[i] * skinMatrix;
}

void CJ8SkinDecal::CopyTexture(const gfx::Texture& source)
{
    if (!m_texture)
        WriteLog("GetSurfaceLevel FAILED!");
    else if (source.LevelSize(0) != m_texture->LevelSize(0) || !m_texture->Write(source.Decode()))
        WriteLog("LockRect FAILED!");
}

void CJ8SkinDecal::SetTextureAlpha(uint8_t alpha)
{
    // The color channels stay as they are; only the fourth byte of each texel is compared and
    // written.
    constexpr size_t kAlphaByte = 3;
    const auto differs = [alpha](std::span<const uint8_t> texels) {
        for (size_t i = kAlphaByte; i < texels.size(); i += sizeof(Color))
        {
            if (texels[i] != alpha)
                return true;
        }
        return false;
    };
    // Locking costs an upload, and the strength seldom changes.
    if (!m_texture || !differs(m_texture->Read()))
        return;

    const std::span<uint8_t> texels = m_texture->Lock();
    for (size_t i = kAlphaByte; i < texels.size(); i += sizeof(Color))
        texels[i] = alpha;
}

void CJ8SkinDecal::Render(float strength)
{
    if (!g_pD3DDevice || m_vertices.empty())
        return;
    if (GetTriangleCount() > kMaxDrawnTriangles)
        return WriteLog("Vertex Buffer Overflow");
    if (!m_enabled)
        return;
    // At 0 or below the picture keeps its last alpha and is still drawn.
    if (strength > 0)
        SetTextureAlpha(ToInt<uint8_t>(strength * 255));

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetTexture(0, m_texture.get());
    device.SetAddress(0, gfx::Address::Border);
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    // Color and alpha come straight from the texture, so lighting has no say and the alpha written
    // by SetTextureAlpha is the blend weight.
    device.SetColorOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture, gfx::StageArg::Diffuse);
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    device.DrawIndexed(gfx::Primitive::TriangleList, m_vertices, m_indices);
}
