/*
 * Updates, draws and picks a single mesh at an offset within its part. The part sets the matrix
 * and the blocking state, then calls Tick, which culls the mesh and, if it is in sight, chooses
 * its detail, moves its texture on and turns it towards the camera or in the wind. Draw goes by
 * the result: translucent meshes are queued with a copy of their state, the others are drawn at
 * once. The flags in use are kept apart from those loaded, so that blocking can be undone.
 */
#include "engine/character/J8ShapePartMesh.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/Intersect.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr uint32_t kBlockingFlags = render_flag::kBlocking | render_flag::kAlphaBlend;
constexpr ColorF kDefaultAmbient{0.5f, 0.5f, 0.5f, 1};

// A mesh of more triangles has its box tested first.
constexpr size_t kFewTriangles = 64;

constexpr Vector3 kFullSway{0.05f, 0.02f, 0.05f};
constexpr float kLongestGust = 3;

float RandomHundredths()
{
    return static_cast<float>(Random::Below(100)) / 100;
}
}  // namespace

CJ8ShapePartMesh::CJ8ShapePartMesh()
{
    AddType(ObjectType::ShapePartMesh);
    m_state.material.ambient = kDefaultAmbient;
}

void CJ8ShapePartMesh::Release()
{
    // Assigning a fresh object resets all members, so the set has to be carried across. The mesh
    // is then culled again and is not drawn until it has been ticked.
    const ResourceSet set = GetResourceSet();
    *this = {};
    SetResourceSet(set);
}

bool CJ8ShapePartMesh::Load(LoadContext& file)
{
    m_offset = file.Finite<Vector3>();
    const std::string meshName = file.ReadName(kMaxShapeFileName);
    m_state.Read(file);
    m_state.material.specular = {};
    m_state.material.power = 0;
    // Also gives m_flags its first value from the state just read, so it has to follow that read.
    SetBlocking(false);

    std::vector<std::string> textureNames(file.ReadCount(sizeof(int32_t)));
    m_textureRate = file.FiniteF32();
    for (std::string& name : textureNames)
        name = file.ReadName(kMaxShapeFileName);
    if (file.Failed())
        return false;

    // The record is read to its end before any mesh or texture is asked for, so a broken one loads
    // no further files.
    m_mesh.SetResourceSet(GetResourceSet());
    m_mesh.Create(meshName, file.Option());
    m_textures.clear();
    for (const std::string& name : textureNames)
        m_textures.push_back(CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(name, file.Option()));
    return true;
}

BoundingBox CJ8ShapePartMesh::GetBounds() const
{
    return GetMesh() ? GetMesh()->GetBounds() : BoundingBox{};
}

void CJ8ShapePartMesh::ReCalcMatrix(const Matrix44& partMatrix)
{
    // Replaces any turn towards the camera or in the wind, which lasts only until the part's
    // matrix is calculated again.
    m_matrix = partMatrix;
    m_matrix.SetPos(m_offset * partMatrix);
}

void CJ8ShapePartMesh::SetBlocking(bool blocking)
{
    // A file may have been saved while its part was blocking.
    const uint32_t ownFlags = m_state.flags == kBlockingFlags ? 0 : m_state.flags;
    m_flags = blocking && !(ownFlags & render_flag::kAlphaBlend) ? kBlockingFlags : ownFlags;
}

J8Texture* CJ8ShapePartMesh::GetTexture() const
{
    const size_t frame = ToInt<size_t>(m_textureFrame);
    return m_textureFrame >= 0 && frame < m_textures.size() ? m_textures[frame].get() : nullptr;
}

void CJ8ShapePartMesh::Tick(const Matrix44& partMatrix, const Quaternion& partRotation, float scale)
{
    const CJ8PMesh* mesh = GetMesh();
    if (!mesh)
        return;

    const CameraState& camera = g_CameraState;
    const float distance = camera.eye.Distance(m_matrix.GetPos());
    const float radius = mesh->GetRadius() * scale;
    m_culled = camera.farDistance + radius < distance ||
               camera.IsOutOfView(mesh->GetBounds().Center() * m_matrix, radius);
    if (m_culled)
        return;

    // Guards the division. A mesh at twice the size gets the detail of one at half the distance:
    // 100 away under a scale of 2 counts as 50, before the camera's factor.
    if (scale > 0)
        m_mesh.SetDetailByDistance(camera.lodFactor * distance / scale);
    AdvanceTexture();
    if (m_flags & (render_flag::kBillboardY | render_flag::kBillboardZ))
        FaceCamera(partMatrix, partRotation);
    if (m_flags & render_flag::kSway)
        TickSway(partMatrix);
}

void CJ8ShapePartMesh::AdvanceTexture()
{
    if (m_textures.size() < 2)
        return;
    const auto count = static_cast<float>(m_textures.size());
    m_textureFrame += m_textureRate * g_fFrameTime;
    // Keeps the fraction, so the speed stays even over the seam: with 4 textures, 3.8 plus a step
    // of 0.5 goes to 0.3. It also copes with a step longer than the whole cycle.
    if (m_textureFrame >= count)
        m_textureFrame = std::fmod(m_textureFrame, count);
}

void CJ8ShapePartMesh::FaceCamera(const Matrix44& partMatrix, const Quaternion& partRotation)
{
    const Vector3 toEye = g_CameraState.eye - m_offset * partMatrix;
    // When both flags are set, Z wins. For Y, an eye straight along negative z gives an angle of
    // 0, so that is the side a mesh has to face when unturned; an eye along positive x gives minus
    // a quarter turn.
    const Matrix44 facing = m_flags & render_flag::kBillboardZ
                                ? Matrix44::RotationZ(std::atan2(toEye.y, toEye.x))
                                : Matrix44::RotationY(-std::atan2(toEye.z, toEye.x) - kPi / 2);
    // The conjugate cancels the part's own rotation, which the part's matrix would otherwise add
    // to the facing.
    TurnWithin(partMatrix, facing * Matrix44::Rotation(partRotation.Conjugate()));
}

void CJ8ShapePartMesh::TickSway(const Matrix44& partMatrix)
{
    m_swayTimer -= g_fFrameTime;
    // A new target between 0 and 0.99 is drawn along with a wait of up to 2.97 seconds. The mesh
    // does not move in the tick that draws them.
    if (m_swayTimer <= 0)
    {
        m_swayTarget = RandomHundredths();
        m_swayTimer = RandomHundredths() * kLongestGust;
        return;
    }
    if (m_sway == m_swayTarget)
        return;

    // Each step is this share of the way; the last one, which leaves less than a step, goes all of it.
    const float share = g_fFrameTime;
    // The sway slows as it nears the target: from 0 towards 0.8 with a frame time of 0.1, it
    // reaches 0.08 and then 0.152. A frame time above 0.5 jumps straight to the target.
    m_sway = 1 - share < share ? m_swayTarget : Lerp(m_sway, m_swayTarget, share);
    TurnWithin(partMatrix, Matrix44::RotationXYZ(kFullSway * m_sway));
}

void CJ8ShapePartMesh::TurnWithin(const Matrix44& partMatrix, const Matrix44& turn)
{
    // The turn is on the left, so it acts in the mesh's own space before the part's matrix. That
    // leaves the mesh at the part's origin, and SetPos moves it back to its offset.
    m_matrix = turn * partMatrix;
    m_matrix.SetPos(m_offset * partMatrix);
}

void CJ8ShapePartMesh::Draw(bool inView, float alpha, std::optional<float> materialAlpha) const
{
    if (m_culled || m_mesh.Vertices().empty() || !g_pD3DDevice)
        return;

    // A copy, so that the alpha of this draw does not overwrite the loaded material.
    gfx::Material material = m_state.material;
    if (materialAlpha)
        material.diffuse.a = material.ambient.a = material.specular.a = *materialAlpha;
    if (m_flags & render_flag::kAlphaBlend)
        Enqueue(material, inView, alpha);
    else
        DrawNow(material, alpha);
}

void CJ8ShapePartMesh::Enqueue(const gfx::Material& material, bool inView, float alpha) const
{
    // A level of detail without triangles must not be taken for a mesh without indices.
    AlphaPrimitive* entry = m_mesh.Indices().empty() ? nullptr : CJ8AlphaPrimitiveMgr::AddOrLog();
    if (!entry)
        return;

    J8Texture* texture = GetTexture();
    entry->SetDrawState(m_state);
    // The material and flags of this draw differ from the loaded state when the part fades or
    // blocks, so they are written after it.
    entry->material = material;
    entry->flags = m_flags | (g_pD3DDevice->State().fog ? 0 : render_flag::kNoFog);
    entry->depth = g_CameraState.eye.Distance(m_matrix.GetPos());
    entry->texture = DeviceTextureOf(texture);
    entry->vertices = m_mesh.Vertices();
    entry->indices = m_mesh.Indices();
    entry->world = m_matrix;
    if (inView)
        entry->factorAlpha = ToChannel(alpha);
}

void CJ8ShapePartMesh::DrawNow(const gfx::Material& material, float alpha) const
{
    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    // Only the translucent queue leaves out the depth test.
    ApplyRenderFlags(device, m_flags & ~render_flag::kNoDepthTest);
    device.SetMaterial(material);

    J8Texture* texture = GetTexture();
    device.SetModulatedTexture(DeviceTextureOf(texture));
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Diffuse);
    device.SetAddress(0, gfx::Address::Wrap);
    device.SetBlendFactors(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    // This alpha only switches blending on. How strongly the mesh shows comes from the material's
    // alpha, which the stage above takes in place of the texture's, so a caller who wants a fade
    // has to pass both.
    device.SetBlending(alpha < 1);
    device.SetWorld(m_matrix);
    m_mesh.Draw();
}

bool CJ8ShapePartMesh::Pick(const Vector3& origin, const Vector3& direction, Vector3* hit,
                            Vector3* normal) const
{
    const std::span<const gfx::NormalUvVertex> vertices = m_mesh.Vertices();
    const std::span<const uint16_t> indices = m_mesh.Indices();
    if (indices.size() / 3 > kFewTriangles &&
        !IntersectBox(origin, direction, GetBounds().Transformed(m_matrix)))
        return false;

    // Bringing the ray into the mesh's space saves transforming every triangle. The direction is
    // not normalized there, so t means the same in both spaces and can be used with the world ray
    // below.
    const Matrix44 toMesh = m_matrix.Inverse();
    const Vector3 localOrigin = origin * toMesh;
    const Vector3 localDirection = direction.TransformNormal(toMesh);
    // Takes triangles in index order and stops at the first hit, which need not be the nearest.
    // Indices left over after the last full triangle are ignored.
    for (size_t first = 0; first + 3 <= indices.size(); first += 3)
    {
        const Vector3& a = vertices[indices[first]].position;
        const Vector3& b = vertices[indices[first + 1]].position;
        const Vector3& c = vertices[indices[first + 2]].position;
        float t, u, v;
        if (!IntersectTriangleEx(localOrigin, localDirection, a, b, c, t, u, v))
            continue;

        if (hit)
            *hit = origin + direction * t;
        if (normal)
            *normal = FaceNormal(a * m_matrix, b * m_matrix, c * m_matrix);
        return true;
    }
    return false;
}
