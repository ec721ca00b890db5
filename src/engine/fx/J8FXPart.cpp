/*
 * Holds what the kinds of effect part share: the common record, the textures, the clock, the fades
 * and the drawing of loose vertices. Age drives nearly everything: it runs through the fade-in,
 * the lifetime and the fade-out, and the state changes when it passes the end of the lifetime. A
 * derived Tick calls the base first, which advances the age, then finishes the part or notes the
 * owner's position, and goes on only if that returned true. Motion and scale growth are separate
 * steps that a kind calls for itself.
 */
#include "engine/fx/J8FXPart.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/fx/FXColorTable.h"
#include "engine/fx/J8FXBundle.h"
#include "platform/gfx/Device.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
// The versions of the common record, by what each brought.
constexpr uint8_t kFlagWordVersion = 2;
constexpr uint8_t kExtrasVersion = 3;
constexpr uint8_t kLoopVersion = 4;

// Their file names have four digits.
constexpr int kMaxTextureFrames = 10000;

// OwnerRotation and GeometryRotation return this by reference when no turn applies, so it has to
// outlive the call.
constexpr Matrix44 kUnturned;
}  // namespace

// A part that was never loaded counts as having the newest versions, so it saves the common loop
// switch too.
CJ8FXPart::CJ8FXPart(FXPartKind kind, uint8_t newestVersion)
    : m_kind(kind), m_newestVersion(newestVersion), m_kindVersion(newestVersion),
      m_commonVersion(kLoopVersion)
{}

CJ8FXPart::~CJ8FXPart() = default;

bool CJ8FXPart::Load(LoadContext& file)
{
    m_kindVersion = file.U8();
    m_commonVersion = file.U8();
    m_common.lifetime = file.FiniteF32();
    file.Skip(1);  // the kind again; the bundle's slot has already decided it
    m_common.velocity = file.Finite<Vector3>();
    m_common.acceleration = file.Finite<Vector3>();
    m_common.spin = file.Finite<Vector3>();
    m_common.kindSwitch = file.Bool8();
    m_common.position = file.Finite<Vector3>();
    const int textureCount = file.I32();
    m_common.textureFrameRate = file.FiniteF32();
    m_common.textureBaseName = file.FixedText(kFileNameField);

    // The blending switch stood here by itself before it moved into the flag word, which comes
    // after the fade times. A file has one or the other.
    if (m_commonVersion < kFlagWordVersion)
        m_common.render.blending = file.Bool32();
    m_common.render.sourceBlend = ReadStateEnum<gfx::Blend>(file);
    m_common.render.destBlend = ReadStateEnum<gfx::Blend>(file);
    m_common.fadeOut = file.FiniteF32();
    m_common.fadeIn = file.FiniteF32();
    if (m_commonVersion >= kFlagWordVersion)
        m_common.render.Unpack(file.U32());
    if (m_commonVersion >= kExtrasVersion)
        m_common.extras = file.Read<decltype(m_common.extras)>();
    if (HasCommonLoopSwitch())
        m_common.loops = file.Bool8();

    // Four digits reach from 0000 to 9999, so 10000 frames still fit. The check comes before any
    // texture is loaded, and a negative count is treated as 0 further down.
    if (textureCount > kMaxTextureFrames)
        file.Fail();
    if (file.Failed())
        return false;
    LoadTextures(std::max(textureCount, 0), file.Option());
    return true;
}

void CJ8FXPart::LoadTextures(int count, uint32_t option)
{
    // The slots exist even without a base name, so Save can write the count back. A frame that
    // fails to load leaves its own slot null and does not shift the ones after it.
    m_textures.assign(static_cast<size_t>(count), nullptr);
    if (m_common.textureBaseName.empty())
        return;

    for (size_t frame = 0; frame < m_textures.size(); ++frame)
    {
        // Frame 7 of the base name "smoke" is smoke0007.dxt.
        const std::string name = fmt::format("{}{:04}.dxt", m_common.textureBaseName, frame);
        m_textures[frame] = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(name, option);
    }
}

bool CJ8FXPart::Save(ByteWriter& file)
{
    const FXRenderSwitches& render = m_common.render;
    // The flag word and the extras are written in any case, so a version below 3 is raised to 3.
    // It is not raised to 4, because that would promise a loop switch which HasCommonLoopSwitch
    // leaves out for such a part.
    file.U8(m_newestVersion).U8(std::clamp(m_commonVersion, kExtrasVersion, kLoopVersion));
    file.F32(m_common.lifetime).U8(m_kind);
    file.Write(m_common.velocity).Write(m_common.acceleration).Write(m_common.spin);
    file.U8(m_common.kindSwitch).Write(m_common.position);
    file.I32(GetTextureCount()).F32(m_common.textureFrameRate);
    file.FixedText(m_common.textureBaseName, kFileNameField);
    file.U32(static_cast<uint32_t>(render.sourceBlend)).U32(static_cast<uint32_t>(render.destBlend));
    file.F32(m_common.fadeOut).F32(m_common.fadeIn).U32(render.Pack());
    file.Array(m_common.extras);
    if (HasCommonLoopSwitch())
        file.U8(m_common.loops);
    return true;
}

bool CJ8FXPart::HasCommonLoopSwitch() const
{
    return m_commonVersion >= kLoopVersion;
}

void CJ8FXPart::CopyFrom(const CJ8FXPart& source)
{
    m_kindVersion = source.m_kindVersion;
    m_common = source.m_common;
    m_textures = source.m_textures;
}

void CJ8FXPart::Reset()
{
    // State and speed are left alone. FinishOrFollowOwner relies on that when it resets a part it
    // has just marked as finished.
    m_age = 0;
    m_velocity = m_common.velocity;
    m_position = m_common.position;
}

void CJ8FXPart::Play()
{
    m_state = FXPartState::Playing;
}

void CJ8FXPart::FadeOut()
{
    if (m_state == FXPartState::Playing)
        End();
    else if (m_state == FXPartState::Waiting)
        m_state = FXPartState::Finished;
}

void CJ8FXPart::End()
{
    m_state = FXPartState::Ending;
    // The age jumps to where the fade-out begins. With a fade-in of 1, a lifetime of 3 and a
    // fade-out of 2, a part cut short at 0.5 goes to 4 and finishes at 6.
    m_age = m_common.fadeIn + m_common.lifetime;
}

bool CJ8FXPart::Tick()
{
    if (!IsRunning())
        return false;
    AdvanceAge(m_common.fadeIn + m_common.lifetime);
    return FinishOrFollowOwner();
}

void CJ8FXPart::AdvanceAge(float endAge)
{
    // The speed scales the age alone; Move works with the plain frame time.
    m_age += m_speed * g_fFrameTime;
    // A part without a lifetime does not end by itself and plays until FadeOut is called.
    if (m_common.lifetime <= 0 || m_state != FXPartState::Playing || m_age < endAge)
        return;

    if (m_common.loops)
    {
        // The overshoot is kept, so loops do not drift: with an end age of 4, 4.1 becomes 0.1. The
        // fade-in is then gone through again. An end age of 0 is caught because fmod would give
        // NaN.
        m_age = endAge > 0 ? std::fmod(m_age, double{endAge}) : 0;
        OnLoop();
    }
    else
        End();
}

bool CJ8FXPart::FinishOrFollowOwner()
{
    // AdvanceAge may have begun the ending in this same tick. With no fade-out the part then
    // finishes at once.
    if (m_state == FXPartState::Ending && IsFinished())
    {
        m_state = FXPartState::Finished;
        Reset();
        return false;
    }
    m_worldPosition = OwnerPosition();
    return true;
}

bool CJ8FXPart::IsFinished() const
{
    return m_age >= m_common.fadeIn + m_common.lifetime + m_common.fadeOut;
}

Vector3 CJ8FXPart::OwnerPosition() const
{
    return m_owner ? m_owner->GetPosition() : Vector3{};
}

const Matrix44& CJ8FXPart::OwnerRotation() const
{
    return m_owner ? m_owner->GetRotation() : kUnturned;
}

const Matrix44& CJ8FXPart::GeometryRotation() const
{
    return m_owner && m_owner->TurnsGeometry() ? m_owner->GetRotation() : kUnturned;
}

float CJ8FXPart::OwnerScale() const
{
    return m_owner && m_owner->IsScaled() ? m_owner->GetScale() : 1;
}

Matrix44 CJ8FXPart::SpinRotation() const
{
    const Vector3& spin = m_common.spin;
    // The angle comes from the age and is not summed up by frame, so it starts from zero again
    // when the age wraps.
    return Matrix44::RotationXYZ({SpinAngle(spin.x), SpinAngle(spin.y), SpinAngle(spin.z)});
}

void CJ8FXPart::Move()
{
    m_velocity += m_common.acceleration * g_fFrameTime;
    m_position += m_velocity * g_fFrameTime;
}

Vector3 CJ8FXPart::GrowScale(const Vector3& base, Vector3& velocity, const Vector3& acceleration) const
{
    // The velocity is to grow by the age in each frame of that rate.
    const float age = GetAge();
    // At 60 frames a second the factor is the age itself, as 60 times 1/60 is 1. At 30 it is twice
    // that, since one frame stands for two.
    velocity += acceleration * (age * kTunedFrameRate * g_fFrameTime);
    // Growth is counted from the base scale, not from the last result. A base of 1 with a velocity
    // of -0.5 would be -0.5 at age 3; the limit holds it at 0, so the mesh does not turn inside
    // out.
    return ((base + velocity * age) * OwnerScale()).Max({0, 0, 0});
}

uint8_t CJ8FXPart::FadeAlpha(float elapsed, float duration)
{
    return duration > 0 ? ToInt<uint8_t>(UINT8_MAX * elapsed / duration) : UINT8_MAX;
}

Color CJ8FXPart::FadeColor() const
{
    // This serves the full-strength time too: once the age is past the fade-in the quotient
    // exceeds 1 and the alpha stays at 255.
    if (m_state != FXPartState::Ending)
        return WithAlpha(kWhite, FadeAlpha(GetAge(), m_common.fadeIn));

    const float timeLeft = m_common.fadeIn + m_common.lifetime + m_common.fadeOut - GetAge();
    // FadeAlpha answers 255 for a fade of no length, so without this test a part with no time left
    // could show at full strength.
    return WithAlpha(kWhite, timeLeft > 0 ? FadeAlpha(timeLeft, m_common.fadeOut) : 0);
}

Color CJ8FXPart::CurrentColor(const FXColorTable& table) const
{
    // The table is spread over the lifetime, which an endless part does not have. While the table
    // is in use, the fades do not touch the colour.
    return table.IsEnabled() && m_common.lifetime > 0 ? table.At(GetAge(), m_common.lifetime) : FadeColor();
}

int CJ8FXPart::TextureFrameAt(double age, bool loops) const
{
    if (m_textures.empty())
        return 0;
    // At 30 frames a second an age of 1.5 gives 45. With 16 textures that loops to 13; unlooped it
    // stays 45, for which GetTexture returns null. The lower limit keeps a negative rate from
    // giving a negative index.
    const int frame = std::max(ToInt(m_common.textureFrameRate * age), 0);
    return loops ? frame % GetTextureCount() : frame;
}

const gfx::Texture* CJ8FXPart::GetTexture(int frame) const
{
    if (frame < 0 || frame >= GetTextureCount())
        return nullptr;
    J8Texture* texture = m_textures[static_cast<size_t>(frame)].get();
    return DeviceTextureOf(texture);
}

void CJ8FXPart::Submit(gfx::Primitive primitive, gfx::VertexSpan vertices, std::span<const uint16_t> indices,
                       const gfx::Texture* texture, float depth) const
{
    if (m_common.render.blending)
    {
        // Without an entry from the queue, the primitive is left out for this frame.
        if (AlphaPrimitive* entry = m_common.render.Queue(texture, depth))
        {
            entry->primitive = primitive;
            entry->vertices = vertices;
            entry->indices = indices;
        }
        return;
    }

    if (!g_pD3DDevice)
        return;
    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    m_common.render.Apply(device);
    // The vertices are already in world space, and a world matrix left from an earlier draw would
    // move them again.
    device.SetWorld(Matrix44::Identity());
    device.SetModulatedTexture(texture);
    device.DisableStage(1);
    if (indices.empty())
        device.Draw(primitive, vertices);
    else
        device.DrawIndexed(primitive, vertices, indices);
}
