/*
 * Composes a position, rotation and scale into a matrix, which animation keys and a damped swing
 * can change from frame to frame. Tick picks the frame, lets the keys overwrite the placement,
 * advances the swing and has the matrix rebuilt if either was at work. The swing offset enters the
 * matrix but not the stored position, so it leaves no drift behind.
 */
#include "engine/core/J8Transform.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/J8AnimKeySet.h"
#include "engine/core/J8Mng.h"

namespace
{
constexpr std::string_view kVersionMarker = "kestrel0";
constexpr float kSmallestSway = 0.001f;
}  // namespace

void CJ8Transform::Release()
{
    m_position = {};
    m_rotation = {};
    m_scale = {1, 1, 1};
    m_matrix = Matrix44::Identity();
    m_frame = 0;
    m_sway = {};
    SetKeySet(nullptr);
    CJ8FileObject::Release();
}

bool CJ8Transform::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    // A record without the marker has no version number either and counts as version 0.
    m_version = file.SkipIf(kVersionMarker) ? file.I32() : 0;
    LoadPlacement(file);
    std::string keySetName = file.ReadName();
    if (file.Failed())
        return false;

    if (!keySetName.empty())
        keySetName = KeySetFileName(std::move(keySetName));
    SetKeySet(CJ8Mng<CJ8AnimKeySet>::Of(GetResourceSet()).GetOrLoad(keySetName, file.Option()));
    m_frame = 0;
    ReCalcMatrix();
    return true;
}

bool CJ8Transform::LoadWithInlineKeys(LoadContext& file)
{
    if (!CJ8FileObject::Load(file) || !LoadPlacement(file))
        return false;

    ResourceRef<CJ8AnimKeySet> keySet;
    if (file.Bool32())
    {
        keySet = std::make_shared<CJ8AnimKeySet>();
        // The lists are filled before SetKeySet, which copies the frame count once and would not
        // see keys added later.
        keySet->LoadLists(file);
    }
    SetKeySet(std::move(keySet));
    ReCalcMatrix();
    return !file.Failed();
}

bool CJ8Transform::LoadPlacement(LoadContext& file)
{
    // Nothing is stored until all three have been read, so a damaged record leaves the old
    // placement whole.
    const auto position = file.Finite<Vector3>();
    const auto rotation = file.Finite<Quaternion>();
    const auto scale = file.Finite<Vector3>();
    if (file.Failed())
        return false;

    m_position = position;
    m_rotation = rotation;
    m_scale = scale;
    return true;
}

void CJ8Transform::SaveTransform(ByteWriter& file) const
{
    SaveName(file);
    file.Text(kVersionMarker).I32(m_version);
    file.Write(m_position).Write(m_rotation).Write(m_scale);
    file.Text32(m_keySet ? m_keySet->GetFileName() : std::string());
}

bool CJ8Transform::CopyTo(CJ8Transform& target) const
{
    target.m_position = m_position;
    target.m_rotation = m_rotation;
    target.m_scale = m_scale;
    target.m_keySet = m_keySet;
    target.m_frameCount = m_frameCount;
    target.m_matrix = m_matrix;
    return true;
}

void CJ8Transform::SetKeySet(ResourceRef<CJ8AnimKeySet> keySet)
{
    m_keySet = std::move(keySet);
    m_frameCount = m_keySet ? m_keySet->GetFrameCount() : 0;
}

void CJ8Transform::Tick(float frame)
{
    // A given frame is taken as it is; only advancing wraps. With 100 frames, 98 plus a step of 3
    // gives 1. Without frames the result is 0, since fmod by 0 is not a number.
    if (frame != kAdvanceFrame)
        m_frame = frame;
    else
        m_frame = m_frameCount > 0 ? std::fmod(m_frame + g_fFrameTime * kFramesPerSecond, m_frameCount) : 0;

    const bool keyed = m_frame >= 0 && ApplyKeys(m_frame);
    // Asked before TickSway, which may end the swing: the matrix must still be rebuilt once to
    // lose the last offset.
    const bool swayed = IsSwaying();
    TickSway();
    // A joint rebuilds its matrix itself, after its parent's.
    if ((keyed || swayed) && !IsType(ObjectType::Joint))
        ReCalcMatrix();
}

bool CJ8Transform::ApplyKeys(float frame)
{
    if (!m_keySet)
        return false;
    // Three separate results, because joining the calls with || would skip the rest once one gave
    // something.
    const bool moved = m_keySet->PositionKeys().GetVector(frame, m_position);
    const bool turned = m_keySet->RotationKeys().GetValueAt(frame, m_rotation);
    const bool scaled = m_keySet->ScaleKeys().GetVector(frame, m_scale);
    return moved || turned || scaled;
}

void CJ8Transform::ReCalcMatrix()
{
    m_matrix = Matrix44::Compose(m_scale, m_rotation, m_position + GetSwayOffset());
}

void CJ8Transform::StartSway(float amplitude, float rate, float damping, const Vector3* direction)
{
    m_sway = {.direction = direction ? direction->Normalized() : m_sway.direction,
              .amplitude = amplitude,
              .rate = rate,
              .damping = damping,
              .active = true};
}

void CJ8Transform::TickSway()
{
    if (!m_sway.active)
        return;

    // The speed follows the amplitude. With amplitude 10, rate 2, damping 0.5 and frames of 0.1,
    // the offset grows by 2 a frame up to 10; the amplitude then becomes -5 and the offset falls
    // by 1 a frame.
    m_sway.offset += m_sway.amplitude * m_sway.rate * g_fFrameTime;
    if (m_sway.amplitude > 0 ? m_sway.offset >= m_sway.amplitude : m_sway.offset <= m_sway.amplitude)
    {
        // However long the frame was, the swing goes no farther than its amplitude.
        m_sway.offset = m_sway.amplitude;
        m_sway.amplitude *= -m_sway.damping;
    }
    // Ending clears the offset but keeps the direction for a later start without one. The finite
    // test catches a NaN offset, for which both comparisons above are false.
    if (std::abs(m_sway.amplitude) < kSmallestSway || !std::isfinite(m_sway.offset))
        m_sway = {.direction = m_sway.direction};
}
