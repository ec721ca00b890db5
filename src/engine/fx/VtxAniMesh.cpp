/*
 * Keeps a mesh as a list of whole frames with their colours and textures, and draws one frame at a
 * time. The template loads the frames; Prepare copies the chosen one into an instance together
 * with its placement and texture, and Draw shows that instance. A colour must be set on the
 * template's frame before Prepare, as the copy takes it along. Draw may rewrite the instance's
 * vertices, so it needs a new Prepare each time.
 */
#include "engine/fx/VtxAniMesh.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/NoHeight.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr size_t kSmallestFrameRecord = 16;
constexpr size_t kMaxTextureNameLength = 259;
constexpr float kTextureFrameRate = 30;
constexpr float kHeightAboveGround = 0.2f;
// What is higher above the ground is a roof, and nothing to lie on.
constexpr float kHeadroom = 2.5f;

bool IsOutOfView(const BoundingBox& bounds, const Vector3& position)
{
    // The longest side stands for the size. A box of 2 by 6 by 3 counts as 6, so it is dropped
    // beyond the far distance plus 6, and the view test gets a radius of 18. A scale in the world
    // matrix is not counted.
    const Vector3 size = bounds.max - bounds.min;
    const float extent = std::max({size.x, size.y, size.z});
    return position.Distance(g_CameraState.eye) > g_CameraState.farDistance + extent ||
           g_CameraState.IsOutOfView(position, 3 * extent);
}
}  // namespace

void vtxanimesh::Release()
{
    m_frames.clear();
    m_colors.clear();
    m_textures.clear();
    m_followsGround = false;
}

bool vtxanimesh::Load(LoadContext& file)
{
    Release();

    // A negative number marks a record with a version, and the frame count follows it; otherwise
    // the number is the count itself. Both -1 followed by 40 and a plain 40 mean 40 frames.
    const int32_t first = file.I32();
    const bool hasVersion = first < 0;
    if (!LoadFrames(file, hasVersion ? file.I32() : first))
        return false;
    LoadTextures(file);
    m_colors = file.Array<Color>(file.I32());

    // The sizes of an instance. Older records lack them, so CreateInstance measures the frames.
    if (hasVersion)
        file.Skip(3 * sizeof(int32_t));
    return !file.Failed();
}

bool vtxanimesh::LoadFrames(LoadContext& file, int count)
{
    m_frames.resize(file.CheckCount(count, kSmallestFrameRecord));
    for (size_t frame = 0; frame < m_frames.size(); ++frame)
    {
        if (!m_frames[frame].Load(file))
        {
            WriteLog("load failed in vtxanimesh({}, {})", GetFileName(), frame);
            return false;
        }
    }
    return true;
}

void vtxanimesh::LoadTextures(LoadContext& file)
{
    m_textures.resize(file.Count32(sizeof(int32_t)));
    for (ResourceRef<J8Texture>& texture : m_textures)
    {
        const std::string name = file.ReadName(kMaxTextureNameLength);
        texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(name, file.Option());
    }
}

vtxanimesh vtxanimesh::CreateInstance() const
{
    // The instance's single frame has to hold whichever one is copied in: frames of 10, 40 and 25
    // faces need room for 40.
    int faceCount = 0;
    for (const CJ8IMesh& frame : m_frames)
        faceCount = std::max(faceCount, frame.GetFaceCount());

    vtxanimesh instance;
    instance.m_frames.emplace_back().Create(faceCount, 0, 0);
    return instance;
}

const BoundingBox* vtxanimesh::GetBounds(int frame) const
{
    return HasFrame(frame) ? &m_frames[frame].GetBounds() : nullptr;
}

void vtxanimesh::SetTexture(ResourceRef<J8Texture> texture)
{
    // With one picture left, NextTexture gives that one whatever the instance's texture time is.
    if (texture)
        m_textures = {std::move(texture)};
}

void vtxanimesh::SetFrameRGB(int frame, Color color)
{
    // The alpha comes from the stored colour and not from the frame's present one, so repeated
    // tints cannot change it.
    if (HasFrame(frame))
        m_frames[frame].SetColor(WithAlpha(color, AlphaOf(StoredColor(frame))));
}

void vtxanimesh::ApplyFrameColour(int frame)
{
    if (HasFrame(frame))
        m_frames[frame].SetColor(frame == GetFrameCount() - 1 ? kWhite : StoredColor(frame));
}

Color vtxanimesh::StoredColor(int frame) const
{
    // The list may be shorter than the frames, and those beyond its end count as white. Callers
    // have already ruled out a negative frame.
    return frame < std::ssize(m_colors) ? m_colors[frame] : kWhite;
}

bool vtxanimesh::Prepare(const Matrix44& world, int frame, vtxanimesh& instance)
{
    // An instance without a frame, such as one not made by CreateInstance, is refused too. The
    // texture time is not touched before these tests, so the pictures pause while the mesh is out
    // of view.
    if (!HasFrame(frame) || IsOutOfView(m_frames[frame].GetBounds(), world.GetPos()) || !instance.HasFrame(0))
        return false;

    // Copied anew even when the frame number is the same, since LayOnGround overwrites the
    // positions in the instance.
    m_frames[frame].CopyTo(instance.m_frames.front());
    instance.m_world = world;
    // The pictures are the template's but the time is the instance's, so effects that share a mesh
    // run through them independently.
    instance.m_currentTexture = NextTexture(instance.m_textureTime);
    return true;
}

ResourceRef<J8Texture> vtxanimesh::NextTexture(float& time) const
{
    if (m_textures.empty())
        return nullptr;

    const auto count = static_cast<float>(m_textures.size());
    // With 4 pictures, a time of 3.8 and a frame time of 0.02 give 3.8 + 0.6 = 4.4, which wraps to
    // 0.4.
    time = std::fmod(time + g_fFrameTime * kTextureFrameRate, count);
    return m_textures[ToInt<size_t>(time) % m_textures.size()];
}

void vtxanimesh::LayOnGround(CJ8IMesh& mesh) const
{
    for (gfx::NormalColorUvVertex& vertex : mesh.Vertices())
    {
        // The position is changed in place to world space, where the terrain is measured. A second
        // pass over the same vertices would apply the matrix twice.
        Vector3& point = vertex.position;
        point *= m_world;
        float ground = g_pTerrain->GetHeight(point.x, point.z);
        // Where there is no terrain the vertex keeps its height, but it is in world space by now
        // like the others.
        if (ground == kNoHeight)
            continue;

        if (m_followsShapes && g_pShapeMgr)
        {
            // Starts from the vertex or the ground, whichever is higher. At a level of 10 the
            // shapes are asked with 11.25, and a surface up to 12.5 counts: one at 12 puts the
            // vertex at 12.2, while one at 13 is passed over and the terrain's height stays.
            const float level = std::max(point.y, ground);
            const float surface = g_pShapeMgr->GetHeight(point, level + kHeadroom / 2);
            ground = surface <= level + kHeadroom ? std::max(ground, surface) : ground;
        }
        // The small lift keeps the mesh from lying in the same plane as the surface, where the two
        // would flicker.
        point.y = ground + kHeightAboveGround;
    }
}

void vtxanimesh::Draw()
{
    if (!g_pD3DDevice || !HasFrame(0) || !m_frames.front().HasBuffers())
        return;

    CJ8IMesh& mesh = m_frames.front();
    const bool onGround = m_followsGround && g_pTerrain;
    if (onGround)
        LayOnGround(mesh);
    // Vertices laid on the ground are already in world space, so m_world must not be applied to
    // them again.
    const Matrix44 world = onGround ? Matrix44::Identity() : m_world;
    const gfx::Texture* texture = DeviceTextureOf(m_currentTexture);

    if (m_switches.flags & render_flag::kAlphaBlend)
    {
        // The distance is taken from m_world even on the ground, where the matrix handed over is
        // the identity and holds no place.
        if (AlphaPrimitive* entry = m_switches.Queue(texture, m_world.GetPos().Distance(g_CameraState.eye)))
        {
            entry->vertices = mesh.Vertices();
            entry->world = world;
        }
        return;
    }

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    // The switches go first, so that the fixed depth and fog settings below win over whatever they
    // ask for.
    m_switches.Apply(device);
    device.SetDepthTest(true);
    device.SetDepthWrite(false);
    device.SetFog(false);
    device.SetModulatedTexture(texture);
    device.SetAddress(0, gfx::Address::Wrap);
    device.DisableStage(1);
    device.SetWorld(world);
    mesh.Draw();
}
