/*
 * Places, animates and draws one textured mesh of an effect shape. Loading fetches the mesh and
 * textures by name and copies the mesh's vertices, so that recolouring and scrolling touch this
 * part alone. Tick has to run before Render, as it sets the matrix, the culling result and the
 * texture time that Render reads; until the first Tick the part counts as culled. Render either
 * queues the part for blending or draws it at once.
 */
#include "engine/fx/J8FXShapePart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "base/CodePage.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/Desktop.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr size_t kMaxNameInRecord = 255;
// Shapes are scaled up as they play, which their meshes' radii do not show.
constexpr float kViewTestRadii = 3;

constexpr uint32_t kSwitchFlags = render_flag::kAlphaBlend | render_flag::kNoFog | render_flag::kTwoSided |
                                  render_flag::kNoLighting | render_flag::kDiffuseAlpha |
                                  render_flag::kNoDepthWrite | render_flag::kNoDepthTest;

constexpr std::string_view kNoMeshWarning =
    "Progressive mesh pointer is NULL! : object가 제대로 보이지 않을 수 있습니다."
    "(리소스 파일이 Load되지 않았을 가능성이 큼)";
}  // namespace

void CJ8FXShapePart::Release()
{
    // The assignment below resets the whole part, but a later Load still needs the resource set to
    // find its files.
    const ResourceSet set = GetResourceSet();
    *this = {};
    SetResourceSet(set);
}

bool CJ8FXShapePart::Load(LoadContext& file)
{
    m_position = file.Finite<Vector3>();
    if (!SetMesh(file.ReadName(kMaxNameInRecord)))
        return false;

    m_drawState.Read(file);
    // The count stands before the frame rate and the names after it, so the slots are made empty
    // here and filled below.
    m_textures.assign(file.ReadCount(sizeof(int32_t)), nullptr);
    m_textureFrameRate = file.FiniteF32();
    // An empty slot does not fail the load. The part is merely not drawn while that picture is the
    // current one.
    for (ResourceRef<J8Texture>& texture : m_textures)
        texture =
            CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(file.ReadName(kMaxNameInRecord), file.Option());
    return !file.Failed();
}

bool CJ8FXShapePart::Save(ByteWriter& file)
{
    // A missing mesh only brings a warning. The record is still written in full, in the order in
    // which Load reads it.
    if (!m_mesh)
        platform::ShowSystemMessage("warning", cp949::FromUtf8(kNoMeshWarning));

    file.Write(m_position).Text32(FileNameOf(m_mesh));
    m_drawState.Write(file);
    file.I32(static_cast<int32_t>(m_textures.size())).F32(m_textureFrameRate);
    for (const ResourceRef<J8Texture>& texture : m_textures)
        file.Text32(FileNameOf(texture));
    return true;
}

bool CJ8FXShapePart::SetMesh(std::string_view fileName)
{
    // The vertices are replaced together with the mesh, so a colour or scroll offset given earlier
    // is lost.
    m_mesh = CJ8Mng<FXPMesh>::Of(GetResourceSet()).GetOrLoad(fileName);
    m_vertices.clear();
    if (m_mesh)
        m_vertices.assign(m_mesh->Vertices().begin(), m_mesh->Vertices().end());
    return m_mesh != nullptr;
}

void CJ8FXShapePart::Tick(const Matrix44& shapeWorld)
{
    if (!m_mesh)
        return;

    // The part's offset is applied before the shape's matrix, so it turns and grows with the
    // shape.
    m_world = Matrix44::Translation(m_position) * shapeWorld;
    const float radius = m_mesh->GetBounds().Radius();
    // With a far distance of 100 and a radius of 5, the part is culled beyond 105, and the view
    // test gets a radius of 15.
    m_culled = g_CameraState.eye.Distance(m_world.GetPos()) > g_CameraState.farDistance + radius ||
               g_CameraState.IsOutOfView(m_world.GetPos(), kViewTestRadii * radius);
    // The texture time does not advance for a culled part, so its animation pauses until it is
    // seen again.
    if (m_culled)
        return;

    if (m_textures.size() > 1)
        m_textureTime += m_textureFrameRate * g_fFrameTime;
    // With 4 textures a time of 4.5 becomes 0.5. Without looping the time runs on past the last
    // slot, CurrentTexture then gives null, and the part is no longer drawn.
    if (m_loopsTextures && !m_textures.empty())
        m_textureTime = std::fmod(m_textureTime, static_cast<float>(m_textures.size()));
    if (m_drawState.flags & render_flag::kBillboardY)
        TurnToEye(shapeWorld);
}

// The mesh's front is its -z side.
void CJ8FXShapePart::TurnToEye(const Matrix44& shapeWorld)
{
    // Saved first, as the matrix built below leaves out the part's own offset. The angle uses x
    // and z only, so the part stays upright in the shape: with the eye at the origin and the part
    // at (5, 0, 0), atan2(5, 0) is a quarter turn. The shape's own rotation and scale still follow
    // it.
    const Vector3 place = m_world.GetPos();
    const Vector3 away = place - g_CameraState.eye;
    m_world = Matrix44::RotationY(std::atan2(away.x, away.z)) * shapeWorld;
    m_world.SetPos(place);
}

void CJ8FXShapePart::Render(const FXRenderSwitches& shapeSwitches) const
{
    if (m_culled || !m_mesh || m_mesh->Indices().empty() || !g_pD3DDevice)
        return;
    // A missing picture hides the part, while a part with no texture slots at all is drawn
    // untextured.
    J8Texture* frame = CurrentTexture();
    if (!frame && !m_textures.empty())
        return;

    const gfx::Texture* texture = DeviceTextureOf(frame);
    if (m_drawState.flags & render_flag::kAlphaBlend)
        Queue(texture);
    else
        Draw(texture, shapeSwitches);
}

void CJ8FXShapePart::Queue(const gfx::Texture* texture) const
{
    // Without an entry the part is left out of this frame.
    AlphaPrimitive* entry = CJ8AlphaPrimitiveMgr::AddOrLog();
    if (!entry)
        return;

    entry->SetDrawState(m_drawState);
    entry->flags = QueuedEffectFlags(m_drawState.flags);
    // Unlike the flat kinds of effect, a solid one stands in the fog.
    if (g_pD3DDevice->State().fog)
        entry->flags &= ~render_flag::kNoFog;
    // Measured to the middle of the mesh's box, not to the part's origin, as a mesh may be
    // modelled well away from it.
    entry->depth = g_CameraState.eye.Distance(m_mesh->GetBounds().Center() * m_world);
    entry->texture = texture;
    entry->vertices = m_vertices;
    entry->indices = m_mesh->Indices();
    entry->world = m_world;
}

void CJ8FXShapePart::Draw(const gfx::Texture* texture, const FXRenderSwitches& switches) const
{
    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetMaterial(m_drawState.material);
    device.SetModulatedTexture(texture);
    device.SetWorld(m_world);
    device.SetDepthTest(switches.depthTest);
    device.SetDepthWrite(switches.depthWrite);
    device.SetLighting(switches.lighting);
    device.SetCull(switches.cull);
    device.DrawIndexed(gfx::Primitive::TriangleList, m_vertices, m_mesh->Indices());
}

J8Texture* CJ8FXShapePart::GetTexture(int index) const
{
    return index >= 0 && index < std::ssize(m_textures) ? m_textures[index].get() : nullptr;
}

J8Texture* CJ8FXShapePart::CurrentTexture() const
{
    // Tick wraps the time too, but looping may be switched on after the time has run past the end,
    // and Render may come before the next Tick. The count is tested first, as a remainder by 0 is
    // undefined.
    const int frame = ToInt(m_textureTime);
    const int count = static_cast<int>(m_textures.size());
    return GetTexture(m_loopsTextures && count > 0 ? frame % count : frame);
}

// Tick sets the matrix before it tests for culling, so a part out of view still reports its new
// place.
Vector3 CJ8FXShapePart::GetWorldMin() const
{
    return m_mesh ? m_mesh->GetBounds().min * m_world : Vector3{};
}

Vector3 CJ8FXShapePart::GetWorldMax() const
{
    return m_mesh ? m_mesh->GetBounds().max * m_world : Vector3{};
}

void CJ8FXShapePart::SetSwitchFlags(const FXRenderSwitches& switches)
{
    // The billboard flag is not among those replaced, so a part that turns to the eye goes on
    // doing so.
    m_drawState.flags = (m_drawState.flags & ~kSwitchFlags) | switches.Pack();
}

void CJ8FXShapePart::SetBlend(const FXRenderSwitches& switches)
{
    // Besides the two factors this changes only the blend flag, which also makes Render choose
    // between queueing and drawing at once.
    m_drawState.sourceBlend = switches.sourceBlend;
    m_drawState.destBlend = switches.destBlend;
    m_drawState.flags &= ~render_flag::kAlphaBlend;
    if (switches.blending)
        m_drawState.flags |= render_flag::kAlphaBlend;
}

void CJ8FXShapePart::SetTextureAnimation(float framesPerSecond, bool loops)
{
    // The texture time is kept, so a running animation goes on from its present picture at the new
    // rate.
    m_textureFrameRate = framesPerSecond;
    m_loopsTextures = loops;
}

void CJ8FXShapePart::SetColor(Color color)
{
    for (gfx::ColorUvVertex& vertex : m_vertices)
        vertex.color = color;
}

void CJ8FXShapePart::ScrollUV(Vector2 offset)
{
    // Goes back by whole pictures, as the steps would be too small for a far coordinate.
    const Vector2 start = m_vertices.empty() ? Vector2{} : m_vertices.front().uv + offset;
    // Truncation works in both directions. A first vertex at 0.9 with an offset of 0.3 would reach
    // 1.2, so the shift is -0.7 and it lands on 0.2; from -0.9 by -0.3 it lands on -0.2. All
    // vertices get the same shift, which keeps the picture undistorted.
    const Vector2 shift = offset - Vector2{std::trunc(start.x), std::trunc(start.y)};
    for (gfx::ColorUvVertex& vertex : m_vertices)
        vertex.uv = vertex.uv + shift;
}
