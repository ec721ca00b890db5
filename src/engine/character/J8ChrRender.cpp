/*
 * Draws a character in the world, together with its decal, shadow, plugs, trails and effects, and
 * draws the ghosts of an afterimage. Render and RenderGhost first deform the skins and then draw
 * them in the same call, because skins and skin matrices are shared and the next character
 * overwrites them. StartAfterimage queues frames and positions in m_ghosts; RenderAfterimage later
 * poses the character itself for each of these, draws it and puts its position, matrix and
 * animation state back. Decals are numbered from 1 by the callers, with m_selectedDecal holding
 * the index from 0.
 */
#include "base/Clock.h"
#include "base/Log.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPartSkins.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8SkinDecal.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/character/Slots.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/world/ProjectShadow.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
constexpr int kGhostCount = 5;
constexpr float kGhostSpacing = 0.1f;
}  // namespace

void CJ8Chr::Render()
{
    // A negative level hides the character just for this one kind of owner.
    const bool hidden = m_level < 0 && m_options.ownerKind == kKindHiddenWhenCulled;
    if (!m_rootJoint || m_level > kMaxLevel || hidden || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetWorld(m_matrix);
    DeformSkins(m_level);
    RenderSkinDecal(device);
    const bool shadowed = m_options.castShadow && CastShadow();

    const bool worldLighting = device.State().lighting;
    device.SetLighting(m_options.lighting);
    // Written back to the member, not just used for this draw: an opacity of 1.5 is 1 from here
    // on.
    if (m_options.fullLevels)
        m_opacity = std::min(m_opacity, 1.0f);
    RenderParts(m_opacity);
    RenderPlugs(m_opacity);
    QueueTrails(device.State().fog);
    RenderEffects();
    for (const auto& weapon : m_throwWeapons)
        weapon->RenderTrail();

    // The scope would restore this too, but only on return, and the shadow is drawn before that
    // with the world's lighting.
    device.SetLighting(worldLighting);
    if (shadowed)
        g_pProjectShadow->Render();
}

// Vectors stand on the left, so a vertex goes from the bind pose into the joint's space first and
// then to where the joint is now. The index is not checked; DeformSkinDecal does that before it
// calls.
Matrix44 CJ8Chr::GetSkinMatrix(int joint) const
{
    return m_inverseBindMatrices[joint] * m_jointMatrices[joint];
}

// Once for each joint, so that a vertex needs only one matrix for each of its weights. Like the skins, the
// result is shared by all characters and lasts until the next one's turn.
std::span<const Matrix44> CJ8Chr::ComputeSkinMatrices() const
{
    static std::vector<Matrix44> s_matrices;

    // A missing root is logged and nothing more: the loop still runs over whatever joints there
    // are.
    if (!m_rootJoint)
        WriteLog("Joint pointer is NULL!");
    s_matrices.resize(m_joints.size());
    for (int joint = 0; HasIndex(m_joints, joint); ++joint)
        s_matrices[joint] = GetSkinMatrix(joint);
    return s_matrices;
}

void CJ8Chr::DeformSkins(int level)
{
    // Out of range means that the skins keep the shape they last had.
    if (level < 0 || level >= CJ8CPartSkins::kLevelCount)
        return;

    const std::span<const Matrix44> matrices = ComputeSkinMatrices();
    ForEachFilled(m_parts, [&](const CJ8CPart& part) {
        if (CJ8CPartSkins* skins = part.GetSkins())
            skins->GetSkin(level).Deform(matrices);
    });
}

// Differs from DeformSkins in asking the part itself for its skin, which may be null. An m_level
// out of range is not clamped here but ends the method.
void CJ8Chr::DeformSkinsClamped()
{
    if (m_level < 0 || m_level >= CJ8CPartSkins::kLevelCount)
        return;

    const std::span<const Matrix44> matrices = ComputeSkinMatrices();
    ForEachFilled(m_parts, [&](const CJ8CPart& part) {
        if (CJ8Skin* skin = part.GetSkin(m_level))
            skin->Deform(matrices);
    });
}

bool CJ8Chr::CastShadow()
{
    // The opacity must be exactly 1, so a character that is fading, even at 0.99, casts no shadow.
    if (!g_pProjectShadow || m_opacity != 1)
        return false;

    // Clears what was collected before, so the list holds this character alone. A caller that gets
    // true has to render the shadow before another character calls this.
    g_pProjectShadow->ClearShadows();
    g_pProjectShadow->AddShadow(*this, m_options.shadowColor);
    return true;
}

void CJ8Chr::RenderParts(float opacity, bool skipEffects)
{
    // Without fullLevels just two values are passed on: kFarLevel as it is, and kNearLevel in
    // place of any other.
    const int level = m_options.fullLevels || m_level == kFarLevel ? m_level : kNearLevel;
    ForEachFilled(m_parts, [&](CJ8CPart& part) { part.Render(level, opacity, false, skipEffects); });
}

void CJ8Chr::RenderPlugs(float opacity, bool skipEffects)
{
    ForEachFilled(m_plugs, [&](CJ8CPlug& plug) {
        if (const CJ8ThrowWeapon* mount = GetThrowWeapon(plug.GetMountIndex()))
            plug.Render(mount->GetFlightMatrix(), opacity, skipEffects);
        else
            plug.SetMountIndex(-1);
    });
}

void CJ8Chr::QueueTrails(bool fog)
{
    ForEachFilled(m_plugs, [&](CJ8CPlug& plug) {
        if (plug.IsVisible())
            plug.Trail().Queue(m_matrix, m_position.Distance(g_CameraState.eye), fog);
    });
}

void CJ8Chr::RenderEffects()
{
    for (CJ8FXPlugList* effects : {m_fxPlugs.get(), m_actionEffects.get()})
    {
        if (effects)
            effects->Render();
    }
}

CJ8SkinDecal& CJ8Chr::AddSkinDecal()
{
    // The decal has an allocation of its own, so the reference stays good when m_decals grows.
    return *m_decals.emplace_back(std::make_unique<CJ8SkinDecal>());
}

CJ8SkinDecal* CJ8Chr::GetSkinDecal(int index) const
{
    return SlotAt(m_decals, index);
}

void CJ8Chr::BuildSkinDecal(const CJ8CPart& part, int number)
{
    // Number 3 selects index 2. Zero and negative numbers give -1, which matches no decal, so that
    // RenderSkinDecal then draws none.
    m_selectedDecal = std::max(number, 0) - 1;
    CJ8SkinDecal* decal = GetSkinDecal(m_selectedDecal);
    if (!decal)
        return;

    CJ8SkinDecal::Placement placement = decal->GetPlacement();
    // If the part is not one of this character's, the placement keeps the part index it had.
    for (int slot = 0; slot < GetPartCount(); ++slot)
    {
        if (GetPart(slot) == &part)
            placement.partIndex = slot;
    }
    decal->SetPlacement(placement);
    // Cleared before the skin is looked up, so a part without a near skin leaves an empty decal
    // and not the old one.
    decal->Clear();
    if (const CJ8Skin* skin = part.GetSkin(kNearLevel))
        decal->Build(*skin);
}

void CJ8Chr::SetSkinDecalImage(int number, const gfx::Texture* image, bool visible)
{
    CJ8SkinDecal* decal = GetSkinDecal(std::max(number, 0) - 1);
    if (!decal)
        return;

    // Without an image the earlier texture stays and just the visibility changes.
    if (image)
        decal->CopyTexture(*image);
    decal->SetEnabled(visible);
}

void CJ8Chr::DeformSkinDecal(int index)
{
    CJ8SkinDecal* decal = GetSkinDecal(index);
    if (!decal || !decal->IsEnabled())
        return;

    const CJ8SkinDecal::Placement& placement = decal->GetPlacement();
    const CJ8CPart* part = GetPart(placement.partIndex);
    // The decal moves rigidly with a single joint, whereas a skin blends the matrices of several.
    // The joint index is checked here because GetSkinMatrix does not do it.
    if (part && part->GetSkins() && placement.secondIndex != -1 && HasIndex(m_joints, placement.jointIndex))
        decal->Deform(GetSkinMatrix(placement.jointIndex));
}

void CJ8Chr::RenderSkinDecal(gfx::Device& device)
{
    CJ8SkinDecal* decal = GetSkinDecal(m_selectedDecal);
    if (!m_options.showDecal || !decal)
        return;

    DeformSkinDecal(m_selectedDecal);
    // A scope of its own, so that culling is back on its former setting for the parts that Render
    // draws next.
    gfx::StateScope scope(device);
    device.SetCull(gfx::Cull::None);
    decal->Render(m_opacity);
}

void CJ8Chr::StartAfterimage()
{
    if (m_level < 0 || m_level > kMaxLevel)
        return;
    if (!Primary().clip)
        return WriteLog("왜 널이지!?");

    const float spacing = m_options.afterimageInPlace ? 0 : kGhostSpacing;
    const Vector3 step = Vector3{0, 0, -spacing} * Matrix44::Rotation(m_rotation);
    // Looking ahead must neither end the clip nor use up its hold.
    AnimState ahead = Primary();
    for (int i = 0; i < kGhostCount; ++i)
    {
        const float frame = ahead.KeepInClip(ahead.frame + static_cast<float>(i), m_speed * g_fFrameTime);
        // With no rotation, the five ghosts stand at z + 0.4, 0.3, 0.2, 0.1 and 0 from the body,
        // and ask for frames 0 to 4 past the current one. The last one is therefore where the body
        // is. With afterimageInPlace all stand there.
        m_ghosts.push_back({frame, m_position - step * static_cast<float>(kGhostCount - 1 - i)});
    }
}

void CJ8Chr::RenderAfterimage()
{
    if (!m_rootJoint || m_level < 0 || m_level > kMaxLevel || !g_pD3DDevice)
        return;

    // The ghosts are drawn with the character's own members, so these three are saved here and put
    // back at the end.
    const Vector3 position = m_position;
    const Matrix44 matrix = m_matrix;
    const AnimState state = Primary();

    // All ghosts take no more time than one body, or the effects and textures on it would race. The body's
    // own tick has been; what moves on only as it is drawn does so with the first.
    const float frameTime = g_fFrameTime;
    int number = static_cast<int>(m_ghosts.size());
    for (const Ghost& ghost : m_ghosts)
    {
        m_position = ghost.position;
        ReCalcMatrix();
        // Tick is to show the ghost's frame without letting any time pass.
        g_fFrameTime = 0;
        Tick(ghost.frame);
        if (state.blendTime > 0)
        {
            // Showing a given frame has ended the blend, in which the ghosts are as far as the body.
            Primary() = state;
            Primary().frame = ghost.frame;
            ComputePose();
        }
        g_fFrameTime = &ghost == &m_ghosts.front() ? frameTime : 0;
        RenderGhost(*g_pD3DDevice, number--);
    }
    g_fFrameTime = frameTime;
    // Not before the loop has ended: RenderGhost counts by the size of m_ghosts.
    ClearAfterimage();

    m_position = position;
    m_matrix = matrix;
    Primary() = state;
}

// Ghosts are numbered downwards. The first is solid, and alone has effects.
void CJ8Chr::RenderGhost(gfx::Device& device, int number)
{
    const int ghostsBefore = static_cast<int>(m_ghosts.size()) - number;
    const bool solid = ghostsBefore == 0;
    // With five ghosts the numbers run from 5 to 1 and the shares are 1, 1/4, 1/6, 1/6 and 1/4.
    // The product is not 0, as the solid ghost is left out and the numbers end at 1.
    const float share = solid ? 1 : 1 / static_cast<float>(ghostsBefore * number);

    gfx::StateScope scope(device);
    device.SetWorld(m_matrix);
    // Needed for each ghost, since the one before has left its own pose in the skins.
    DeformSkins(m_level);
    if (CastShadow())
        g_pProjectShadow->Render();

    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    RenderParts(m_opacity * share, !solid);
    // Plugs fade differently from the body: of five ghosts they get 1, 1, 1/2, 1/3 and 1/4 of the
    // opacity. Without the limit the solid one would get 5.
    RenderPlugs(m_opacity * std::min(static_cast<float>(number) * share, 1.0f), !solid);
    if (solid)
        RenderEffects();
}
