/*
 * Places, turns, fades and animates one engine character. SetYaw only sets a goal unless told to
 * act at once, and TickBody then turns the body towards it frame by frame. StepFade is a separate
 * step for each frame that moves the opacity through the fade states, which are stored in the
 * character's own options. PlayClip records when a clip began and how long it should last, so that
 * its user can tell when it is over.
 */
#include "world/characters/ModelEntity.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "engine/character/CharacterCaches.h"

#include <algorithm>

namespace
{
// Radians a second: half a turn takes a third of a second.
constexpr float kTurnRate = 3 * kPi;
constexpr float kYawTolerance = 0.00001f;
constexpr float kHeadHeightDivisor = 1.6f;
constexpr float kUprightShare = 0.8f;
// PlayClip ignores speeds at or beyond these two bounds and leaves the character's speed alone.
constexpr float kSlowestClip = 0.1f;
constexpr float kFastestClip = 10;

constexpr float kFadeInterval = 0.1f;
// Opacity gained in each interval: a full fade-in takes 20 of them, or 2 seconds. Fading out takes
// 10, or 1 second.
constexpr float kFadeInStep = 0.05f;
constexpr float kFadeOutStep = 0.1f;
constexpr float kQuickFadeRate = 3;  // a second
constexpr float kQuickFadeSeconds = 1;

// The same direction within 0..2 pi.
float WrapYaw(float yaw)
{
    // The remainder keeps the sign of the yaw, so a negative one needs a full turn added: minus a
    // quarter turn becomes three quarters.
    const float remainder = std::fmod(yaw, kTwoPi);
    return remainder < 0 ? remainder + kTwoPi : remainder;
}

// Promoted classes share the joint of their unpromoted class. -1 stands for a class without one.
int WeaponJointOf(int classCode)
{
    switch (GetUnpromotedClass(classCode))
    {
    case 50: return 61;
    case 51: return 60;
    case 52:
    case 56: return 29;
    case 53: return 22;
    case 54: return 33;
    case 57: return 25;
    case 59: return 59;
    default: return -1;
    }
}
}  // namespace

bool CModelEntity::LoadModel(const std::string& fileName)
{
    // Some have no body. That is no missing file, with which the program would end.
    if (fileName.empty())
        return false;
    if (const ResourceRef<CJ8Chr> cached = g_ChrResManager.GetOrLoad(fileName, m_chr.GetResourceSet()))
        return cached->CopyTo(m_chr);
    return m_chr.LoadFromFile(fileName);
}

void CModelEntity::SetLightLevel(uint8_t level)
{
    m_chr.GetOptions().shadowColor = Argb(255, level, level, level);
}

void CModelEntity::TickBody()
{
    // Unseen, its clips still run out: who died far away must not fall once somebody comes near.
    if (!m_bVisible)
        return m_chr.Tick();

    const float turnLeft = m_targetYaw - m_currentYaw;
    if (std::abs(turnLeft) > kYawTolerance)
    {
        const float step = g_fFrameTime * kTurnRate;
        // The last step lands exactly on the goal; a full step could overshoot and make the body
        // swing around it.
        ShowYaw(std::abs(turnLeft) <= step ? m_targetYaw : m_currentYaw + std::copysign(step, turnLeft));
    }

    m_chr.ReCalcMatrix();
    m_chr.Tick();
    m_chr.PlayMotionSounds();
    m_chr.ApplyPassedClipEvent();
}

void CModelEntity::Render()
{
    if (!m_bVisible)
        return;
    if (!m_chr.IsMarked())
        return m_chr.Render();

    m_chr.StartAfterimage();
    m_chr.RenderAfterimage();
}

void CModelEntity::SetPosition(const Vector3& position)
{
    // A place that is not finite is ignored, and the body stays where it was.
    if (!position.IsFinite())
        return;

    m_chr.PosSet(position);
    m_chr.ReCalcMatrix();
}

// Rotates -z, the way that an unturned body faces; YawTowards counts on the same convention.
Vector3 CModelEntity::GetDirection() const
{
    return Vector3{0, 0, -1} * Matrix44::Rotation(m_chr.GetRot());
}

void CModelEntity::SetYaw(float yaw, bool immediate)
{
    if (!std::isfinite(yaw))
        return;

    // Goal and shown yaw become equal, which leaves TickBody nothing to turn.
    if (immediate)
    {
        m_targetYaw = yaw;
        return ShowYaw(yaw);
    }

    // Both yaws are brought into one turn and the goal is then shifted to take the shorter way
    // round. From 350 degrees to 10, the goal becomes 370, a turn of 20 and not of 340 back. The
    // goal may thus lie outside 0 to 360 until the next call.
    m_currentYaw = WrapYaw(m_currentYaw);
    m_targetYaw = WrapYaw(yaw);
    if (m_targetYaw - m_currentYaw > kPi)
        m_targetYaw -= kTwoPi;
    else if (m_targetYaw - m_currentYaw < -kPi)
        m_targetYaw += kTwoPi;
}

void CModelEntity::ShowYaw(float yaw)
{
    m_currentYaw = yaw;
    m_chr.RotSet(Quaternion::RotationAxis({0, 1, 0}, yaw));
    m_chr.ReCalcMatrix();
}

void CModelEntity::LookAt(const CModelEntity* other, bool immediate)
{
    if (other && other != this)
        LookAtPos(other->GetPosition(), immediate);
}

void CModelEntity::LookAtPos(const Vector3& position, bool immediate)
{
    FaceAlong(position - GetPosition(), immediate);
}

void CModelEntity::TurnAwayFrom(const Vector3& position, bool immediate)
{
    FaceAlong(GetPosition() - position, immediate);
}

void CModelEntity::FaceAlong(const Vector3& offset, bool immediate)
{
    // A point straight above, below or at the body gives no direction, so the facing is kept.
    if (offset.Flat().MagnitudeSquared() > 0)
        SetYaw(YawTowards(offset), immediate);
}

float CModelEntity::GetHeight() const
{
    return m_chr.GetExtents().height;
}

float CModelEntity::GetPosedHeight()
{
    const float posed = m_chr.MeasureHeight();
    return posed < kUprightShare * GetHeight() ? posed : GetHeight();
}

Vector3 CModelEntity::GetTopPos() const
{
    return GetPosition() + Vector3{0, m_chr.GetExtents().height, 0};
}

Vector3 CModelEntity::GetMidPos() const
{
    return GetPosition() + Vector3{0, m_chr.GetExtents().height / 2, 0};
}

Vector3 CModelEntity::GetQuarterPos() const
{
    return GetPosition() + Vector3{0, m_chr.GetExtents().height / 4, 0};
}

Vector3 CModelEntity::GetBodyPos(BodyPoint point) const
{
    switch (point)
    {
    case BodyPoint::Top: return GetTopPos();
    case BodyPoint::Middle: return GetMidPos();
    case BodyPoint::Quarter: return GetQuarterPos();
    default: return GetPosition();
    }
}

Vector3 CModelEntity::GetHeadPos()
{
    // Brings the measured height up to date first, which is why this method is not const, unlike
    // the other body points.
    m_chr.UpdateHeight();
    return GetPosition() + Vector3{0, m_chr.GetExtents().height / kHeadHeightDivisor, 0};
}

// The joint lies in the body's own space and is moved into the world by the character's matrix.
Vector3 CModelEntity::GetClassJointPos(int classCode) const
{
    const Matrix44* joint = m_chr.GetJointMatrix(WeaponJointOf(classCode));
    return joint ? joint->GetPos() * m_chr.GetMatrix() : Vector3{};
}

bool CModelEntity::IsPickedAt(int x, int y)
{
    return !IsFadingOut() && m_chr.Pick(false, x, y) != CJ8Chr::kMissed;
}

void CModelEntity::BeginFadeIn()
{
    SetAlpha(0);
    SetFadeState(FadeState::StartFadeIn);
}

// Goes from StartFadeIn over FadingIn to Shown, or from StartFadeOut over FadingOut to Faded.
// Shown and Faded are at rest and return at once.
bool CModelEntity::StepFade(bool quick)
{
    const FadeState state = GetFadeState();
    if (state == FadeState::Shown || state == FadeState::Faded)
        return false;

    const TimePoint now = GetElapsedTime();
    // The first frame only starts the clock and leaves the opacity alone. A fade-in makes the body
    // visible here; a fade-out does not hide it, so whoever waits for its end must look for Faded.
    if (state == FadeState::StartFadeIn || state == FadeState::StartFadeOut)
    {
        m_bVisible |= state == FadeState::StartFadeIn;
        m_fadeClock = now;
        SetFadeState(state == FadeState::StartFadeIn ? FadeState::FadingIn : FadeState::FadingOut);
        return false;
    }

    if (quick && state == FadeState::FadingOut)
    {
        // From full opacity the body is clear after a third of a second, but Faded is reported
        // only when the whole second is over.
        const bool over = now - m_fadeClock >= kQuickFadeSeconds;
        SetAlpha(over ? 0 : std::max(GetAlpha() - kQuickFadeRate * g_fFrameTime, 0.0f));
        if (over)
            SetFadeState(FadeState::Faded);
        return true;
    }

    // Only whole intervals count, and the clock moves on by just those: after 0.25 seconds two
    // steps are taken and 0.05 seconds are left for the next call. Fading thus keeps its pace at
    // any frame rate.
    const float steps = std::floor((now - m_fadeClock) / kFadeInterval);
    if (steps < 1)
        return false;

    m_fadeClock = m_fadeClock + steps * kFadeInterval;
    const bool fadingIn = state == FadeState::FadingIn;
    SetAlpha(std::clamp(GetAlpha() + steps * (fadingIn ? kFadeInStep : -kFadeOutStep), 0.0f, 1.0f));
    if (fadingIn ? GetAlpha() >= 1 : GetAlpha() <= 0)
        SetFadeState(fadingIn ? FadeState::Shown : FadeState::Faded);
    return true;
}

void CModelEntity::PlayClip(const ClipEntry& entry)
{
    m_chr.SetAnimation(entry.clip, entry.interrupt, entry.once);
    if (entry.speed > kSlowestClip && entry.speed < kFastestClip)
        m_chr.SetSpeed(entry.speed);

    m_fClipStart = GetElapsedTime();
    // Open-ended until a clip is found. It stays so if the entry brings its own hold time, which
    // goes to the character instead of into the length.
    m_fClipLength = FLT_MAX;
    const J8AnimClip* clip = m_chr.GetAnimClip(entry.clip);
    // A missing clip returns before m_bAdvanceNow is cleared, so a pending advance remains.
    if (!clip)
        return;

    if (entry.holdTime == 0)
        m_fClipLength = clip->GetMotionPlayTime() + clip->holdTime;
    else
        m_chr.Primary().holdTime = entry.holdTime;
    m_bAdvanceNow = false;
}

float CModelEntity::GetClipLength(int clip) const
{
    const J8AnimClip* found = m_chr.GetAnimClip(clip);
    return found ? found->GetMotionPlayTime() : 0;
}

void CModelEntity::UpdateHitFlash(float length)
{
    if (!m_bHitFlash)
        return;

    // Raising the flag again during a flash does not restart the count, so further hits do not
    // prolong it.
    m_hitFlashElapsed += g_fFrameTime;
    if (m_hitFlashElapsed <= length)
        return;

    m_bHitFlash = false;
    // Cleared for the next flash, which would otherwise begin with the time of this one.
    m_hitFlashElapsed = 0;
    m_chr.RestoreMaterials();
}
