#include "world/GameEng.h"

#include "base/Clock.h"
#include "engine/sound/J8SoundMgr.h"
#include "net/GameSocket.h"
#include "settings/OptionMgr.h"
#include "ui/UIScreen.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{

constexpr Vector3 kUp{0, 1, 0};

constexpr float kMinDistance = 2.0f;
constexpr float kMaxDistance = 18.5f;  // times the horizontal UI scale
constexpr float kMaxPitch = 1.2217305f;
constexpr float kGroundClearance = 1.0f;  // keeps the near plane out of the ground
constexpr int kGroundProbes = 16;         // on the way from the target to the eye
constexpr int kPitchHalvings = 16;

constexpr float kZoomDecay = 30;  // a second
// What the zoom keys give. A notch of the wheel gives 120, which would cross the whole range at once.
constexpr float kMaxSmoothZoom = 6.0f;

// The share of the angle to the player's back that a second of following closes, at its start.
constexpr float kFollowRate = 2.5f;

constexpr float kHeadRate = 5;   // the same for the height of the player's head
constexpr float kGlideRate = 5;  // and for the way back that a wall has left free

// However near a wall is. The near plane cuts that away, and would cut into the player if the eye came
// nearer.
constexpr float kLeastRoom = 1.3f;

constexpr float kDialogueDistance = 3.5f;
constexpr float kCloseUpDistance = 6.0f;
constexpr float kFocusPitch = ToRadians(8);
constexpr float kCircleRate = kTwoPi / 10;  // once round in the ten seconds of a transformation

constexpr int64_t kShakeMilliseconds = 200;
constexpr float kShakeSwings = 3.0f;
constexpr float kShakeHeight = 0.12f;

float YawOf(const Vector3& direction)
{
    return AngleOfVector2(direction.x, direction.z);
}

Vector3 EyeAround(const Vector3& target, float yaw, float pitch, float distance)
{
    const float level = std::cos(pitch);
    return target + Vector3{std::sin(yaw) * level, std::sin(pitch), std::cos(yaw) * level} * distance;
}

}  // namespace

void CGameEng::ResetCameras()
{
    m_shakeStart.reset();
    m_zoomRate = m_heldBack = 0;
    m_circleAngle = 0;
    m_playerYaw.reset();
    m_headHeight.reset();
}

void CGameEng::UpdateCamera(const SkyLighting* sky, const Vector3& position, const Quaternion& rotation,
                            float height)
{
    m_playerYaw = YawOf(-Matrix44::Rotation(rotation).Row(2));
    if (m_cameraMode == CameraMode::Returning && std::exchange(m_returnShown, true))
        m_cameraMode = CameraMode::Follow;

    // Who sits down is followed without a jerk.
    const float glide = 1 - std::exp(-kHeadRate * g_fFrameTime);
    m_headHeight = m_headHeight ? std::lerp(*m_headHeight, height, glide) : height;

    const Vector3 head = position + kUp * *m_headHeight;
    PlaceCamera(head);
    m_camera.Apply();
    UpdateLights(sky, head);

    if (g_pSoundMgr && !g_bHoldListener)
    {
        // On a large screen the eye goes further away than the player's sounds carry.
        const Vector3 away = m_camera.GetEye() - head;
        const float share = std::min(1.0f, kMaxDistance / std::max(away.Magnitude(), kMinDistance));
        g_pSoundMgr->SetListenerPosition(head + away * share);
        g_pSoundMgr->SetListenerOrientation(m_camera.GetDirection(), m_camera.GetUp());
    }
}

void CGameEng::PlaceCamera(const Vector3& playerHead)
{
    if (PlaceOnPath() || IsFreeCamera())
        return;

    switch (m_cameraMode)
    {
    case CameraMode::Follow:
    case CameraMode::Returning: PlaceAround(playerHead, m_yaw, m_pitch, m_distance); break;
    case CameraMode::Dialogue: PlaceAround(m_focus, m_focusYaw, kFocusPitch, kDialogueDistance); break;
    case CameraMode::CloseUp:
        PlaceAround(m_focus, m_focusYaw + m_circleAngle, kFocusPitch, kCloseUpDistance);
        break;
    case CameraMode::Held: break;
    }
}

void CGameEng::PlaceAround(const Vector3& target, float yaw, float pitch, float distance)
{
    const float clearPitch = FindClearPitch(target, yaw, pitch, distance);
    m_heldUp = clearPitch - pitch;
    Vector3 eye = EyeAround(target, yaw, clearPitch, distance);
    KeepBeforeWalls(eye, target);
    if (m_obstacles.keepAboveGround)
        m_obstacles.keepAboveGround(eye, kGroundClearance);

    // Without a direction on the ground there is no view, so the last good one stays.
    if (!eye.IsFinite() || eye.Flat().IsNear(target.Flat()))
        return;

    const Vector3 shake = ShakeOffset();
    m_camera.SetVectors(eye + shake, target + shake, kUp);
}

// Brings the eye in at once, and lets it glide out again. Only the player turns it.
void CGameEng::KeepBeforeWalls(Vector3& eye, const Vector3& target)
{
    const float distance = eye.Distance(target);
    const Vector3 direction = (eye - target).Normalized();
    Vector3 beforeWall = eye;
    if (m_obstacles.keepBeforeWalls)
        m_obstacles.keepBeforeWalls(beforeWall, target);

    const float room = std::max((beforeWall - target).Dot(direction), kLeastRoom);
    m_heldBack =
        std::max(distance - room, std::min(m_heldBack, distance) * std::exp(-kGlideRate * g_fFrameTime));
    eye = target + direction * (distance - m_heldBack);
}

// Tilts the view down until the target can be seen. The eye comes no nearer by that: pushed up by the ground,
// it would end in the player.
float CGameEng::FindClearPitch(const Vector3& target, float yaw, float pitch, float distance) const
{
    const auto isClear = [&](float angle) {
        return SeesPlayer(EyeAround(target, yaw, angle, distance), target);
    };
    if (isClear(pitch))
        return pitch;

    float hidden = pitch;
    float clear = kMaxPitch;
    for (int halving = 0; halving < kPitchHalvings; ++halving)
    {
        const float middle = (hidden + clear) / 2;
        (isClear(middle) ? clear : hidden) = middle;
    }
    return clear;
}

bool CGameEng::SeesPlayer(const Vector3& eye, const Vector3& head) const
{
    // From below, the near plane cuts into a body that is close.
    const float halfBody = m_headHeight.value_or(0) / 4;
    if (eye.y < head.y && eye.Flat().Distance(head.Flat()) < CameraState{}.nearDistance + halfBody)
        return false;
    if (m_obstacles.waterHeight && eye.y < m_obstacles.waterHeight(eye) + kGroundClearance)
        return false;

    // A bank or a hill on the way.
    for (int probe = 1; m_obstacles.keepAboveGround && probe <= kGroundProbes; ++probe)
    {
        const float share = static_cast<float>(probe) / kGroundProbes;
        const Vector3 point = head + (eye - head) * share;
        Vector3 kept = point;
        m_obstacles.keepAboveGround(kept, kGroundClearance * share);
        if (kept.y > point.y)
            return false;
    }
    return true;
}

Vector3 CGameEng::ShakeOffset()
{
    if (!m_shakeStart)
        return {};

    const float done = static_cast<float>(Clock::Milliseconds() - *m_shakeStart) / kShakeMilliseconds;
    if (done >= 1)
        return {};
    return kUp * (std::sin(done * kShakeSwings * kTwoPi) * (1 - done) * kShakeHeight);
}

void CGameEng::StartShake()
{
    const int64_t now = Clock::Milliseconds();
    if (!m_shakeStart || now - *m_shakeStart >= kShakeMilliseconds)
        m_shakeStart = now;
}

void CGameEng::SetCameraMode(CameraMode mode)
{
    m_cameraMode = mode;
    m_returnShown = false;
    m_heldBack = 0;
}

bool CGameEng::IsFollowing() const
{
    return m_cameraMode == CameraMode::Follow || m_cameraMode == CameraMode::Returning;
}

float CGameEng::ReachFromEye(float onSmallScreen)
{
    return onSmallScreen * std::max(g_pOptionMgr->uiScaleX, 1.0f);
}

void CGameEng::ZoomBy(float distance)
{
    if (IsCameraLocked() || !IsFollowing())
        return;
    // What the player sees moves at once, wherever a wall holds it.
    if (distance < 0)
        m_distance -= std::exchange(m_heldBack, 0.0f);
    m_distance = std::clamp(m_distance + distance, kMinDistance, kMaxDistance * g_pOptionMgr->uiScaleX);
}

void CGameEng::SmoothZoom(float rate)
{
    if (rate != 0)
        m_zoomRate = std::clamp(rate, -kMaxSmoothZoom, kMaxSmoothZoom);

    Zoom(m_zoomRate);
    const float decay = kZoomDecay * g_fFrameTime;
    m_zoomRate -= std::clamp(m_zoomRate, -decay, decay);
}

void CGameEng::TiltBy(float radians)
{
    if (IsFreeCamera())
        return m_camera.FreeLook(std::clamp(radians, -kMaxPitch, kMaxPitch), 0);
    // What the player sees moves at once, wherever the ground holds it.
    if (radians > 0)
        m_pitch += std::exchange(m_heldUp, 0.0f);
    m_pitch = std::clamp(m_pitch + radians, -kMaxPitch, kMaxPitch);
}

void CGameEng::FollowPlayer()
{
    if (m_playerYaw)
        Turn(WrapAngle(*m_playerYaw + kPi - m_yaw) * (1 - std::exp(-kFollowRate * g_fFrameTime)));
}

void CGameEng::SetFocus(const Vector3& point, const Vector3& facing)
{
    m_focus = point;
    m_focusYaw = YawOf(facing);
}

void CGameEng::StepTransformation()
{
    m_circleAngle = WrapAngle(m_circleAngle + kCircleRate * g_fFrameTime);
}

void CGameEng::RecordPathFrame(const Vector3& position, const Vector3& direction, TimePoint time)
{
    m_path.Record(position, direction, time);
}

bool CGameEng::IsInterfaceShown() const
{
    return (g_bShowUI && !m_interfaceOff) || g_bDisconnected;
}

void CGameEng::SetPathPlayback(bool playing)
{
    // A flight is shown without the windows.
    SetInterfaceOff(playing);
    m_playback.reset();
    if (playing)
        m_playback = Playback{.start = GetElapsedTime(), .end = std::numeric_limits<float>::max()};
}

void CGameEng::StartZonePath(int zone, float from, float to)
{
    SetPathPlayback(std::isfinite(from) && LoadPath(fmt::format("Record\\Zone_{}.dat", zone)));
    if (!m_playback)
        return;

    m_playback->start = m_playback->start - std::max(from, 0.0f);
    if (to > from)
        m_playback->end = to;
}

bool CGameEng::PlaceOnPath()
{
    if (!m_playback)
        return false;

    const float time = GetElapsedTime() - m_playback->start;
    const std::optional<CameraPath::Frame> frame = m_path.At(time);
    if (!frame || time > m_playback->end)
    {
        SetPathPlayback(false);
        return false;
    }

    const Vector3 lookAt = frame->position + frame->direction.Normalized();
    if (lookAt.IsFinite() && !lookAt.Flat().IsNear(frame->position.Flat()))
        m_camera.SetVectors(frame->position, lookAt, kUp);
    return true;
}
