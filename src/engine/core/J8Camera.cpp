/*
 * Keeps an eye, a look-at point and an up vector, which the movement methods change without
 * touching the device. Apply derives the matrices and the view volume from them, publishes the
 * result in g_CameraState and then sets the device. CalcMatrices has to run before CalcViewVolume,
 * which takes the camera's axes from the billboard matrix.
 */
#include "engine/core/J8Camera.h"

#include "engine/core/Device.h"
#include "engine/core/J8AnimKeySet.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
constexpr Vector3 kWorldUp{0, 1, 0};
// Short of the poles, where the view would flip over.
constexpr float kMaxPitch = ToRadians(89);
constexpr float kAspectWithoutViewport = 4.0f / 3;

Plane PlaneThrough(const Vector3& point, const Vector3& normal)
{
    const Vector3 unit = normal.Normalized();
    // With this offset the plane's equation gives zero at the point and, the normal being of unit
    // length, a signed distance elsewhere.
    return {unit, -unit.Dot(point)};
}

float AspectOf(const gfx::Viewport& viewport)
{
    if (viewport.width <= 0 || viewport.height <= 0)
        return kAspectWithoutViewport;
    return static_cast<float>(viewport.width) / static_cast<float>(viewport.height);
}

void CalcMatrices(CameraState& state)
{
    state.view = Matrix44::LookAt(state.eye, state.lookAt, state.up);
    state.inverseView = state.view.Inverse();
    state.billboard = state.inverseView;
    // Without the position only the camera's rotation is left; its rows serve below as the right,
    // up and forward axes.
    state.billboard.SetPos({});
    state.projection = Matrix44::Perspective(state.fieldOfView, AspectOf(state.viewport), state.nearDistance,
                                             state.farDistance);
}

void CalcViewVolume(CameraState& state)
{
    // The field of view is the vertical angle: 90 degrees and a far distance of 100 give a half
    // height of 100, and an aspect of 4/3 a half width of about 133.
    const float halfHeight = std::tan(state.fieldOfView / 2) * state.farDistance;
    const Vector3 right = state.billboard.Row(0) * (halfHeight * AspectOf(state.viewport));
    const Vector3 up = state.billboard.Row(1) * halfHeight;
    const Vector3 forward = state.billboard.Row(2);
    const Vector3 farCenter = state.eye + forward * state.farDistance;
    state.farCorners = {farCenter - right + up, farCenter + right + up, farCenter + right - up,
                        farCenter - right - up};

    // The corners run round the far rectangle, and the last side wraps to corner 0. This order
    // makes the normals point outwards, as those of the near and far planes do: with axes x, y, z,
    // edges (-1, 1, 1) and (1, 1, 1) give (0, 2, -2) for the top.
    for (size_t side = 0; side < state.farCorners.size(); ++side)
    {
        const Vector3 edge = state.farCorners[side] - state.eye;
        const Vector3 nextEdge = state.farCorners[(side + 1) % state.farCorners.size()] - state.eye;
        state.planes[side] = PlaneThrough(state.eye, edge.Cross(nextEdge));
    }
    state.planes[4] = PlaneThrough(state.eye + forward * state.nearDistance, -forward);
    state.planes[5] = PlaneThrough(farCenter, forward);
}
}  // namespace

void CJ8Camera::Release()
{
    m_view = {};
    m_fog = {};
    CJ8Transform::Release();
}

void CJ8Camera::Tick(float frame)
{
    CJ8Transform::Tick(frame);
    // Outside the keys GetVector leaves the eye where it was.
    if (m_keySet)
        m_keySet->PositionKeys().GetVector(m_frame, m_view.eye);
}

void CJ8Camera::Apply()
{
    // Fetched on each call, so that the aspect follows a change of the back buffer or viewport.
    if (g_pD3DDevice)
        m_view.viewport = g_pD3DDevice->State().viewport;
    CalcMatrices(m_view);
    CalcViewVolume(m_view);
    // A narrower view magnifies, and so needs more detail at the same distance.
    m_view.lodFactor = m_view.fieldOfView / CameraState{}.fieldOfView;
    // Published before the check for a device, so culling works without one.
    g_CameraState = m_view;

    if (!g_pD3DDevice)
        return;
    g_pD3DDevice->SetView(m_view.view);
    g_pD3DDevice->SetProjection(m_view.projection);
    g_pD3DDevice->SetFog(m_fog.enabled);
    g_pD3DDevice->SetFogColor(m_fog.color);
    g_pD3DDevice->SetFogRange(m_fog.start, m_fog.end);
}

void CJ8Camera::SetVectors(const Vector3& eye, const Vector3& lookAt, const Vector3& up)
{
    m_view.eye = eye;
    m_view.lookAt = lookAt;
    m_view.up = up;
}

Vector3 CJ8Camera::GetDirection() const
{
    return (m_view.lookAt - m_view.eye).Normalized();
}

void CJ8Camera::SetFogRange(float start, float end)
{
    m_fog.start = start;
    m_fog.end = end;
}

bool CJ8Camera::Zoom(float amount, float limit)
{
    const float distance = m_view.eye.Distance(m_view.lookAt);
    // From distance 10 with limit 12, an amount of 5 moves the eye by 2 and returns true. An eye
    // already beyond the limit is brought back to it, and an amount of zero does nothing.
    const bool atLimit =
        (amount > 0 && distance + amount >= limit) || (amount < 0 && distance + amount <= limit);
    m_view.eye -= GetDirection() * (atLimit ? limit - distance : amount);
    return atLimit;
}

void CJ8Camera::FreeLook(float pitchStep, float yawStep)
{
    const Vector3 offset = m_view.lookAt - m_view.eye;
    // Yaw is measured from +z towards +x, matching the sine and cosine used for the direction
    // below.
    const float yaw = std::atan2(offset.x, offset.z) + yawStep;
    const float pitch =
        std::clamp(std::atan2(offset.y, offset.Flat().Magnitude()) + pitchStep, -kMaxPitch, kMaxPitch);
    const Vector3 direction{std::sin(yaw) * std::cos(pitch), std::sin(pitch),
                            std::cos(yaw) * std::cos(pitch)};
    // The distance to the look-at point is kept, since Zoom depends on it.
    m_view.lookAt = m_view.eye + direction * offset.Magnitude();
    m_view.up = kWorldUp;
}

void CJ8Camera::MoveForward(float distance)
{
    Move(GetDirection() * distance);
}

void CJ8Camera::MoveSide(float distance)
{
    // The up vector need not be at right angles to the view, so the product has to be normalized
    // or the step would come out short.
    Move(m_view.up.Cross(GetDirection()).Normalized() * distance);
}

void CJ8Camera::MoveUp(float distance)
{
    Move(kWorldUp * distance);
}

void CJ8Camera::Move(const Vector3& step)
{
    m_view.eye += step;
    m_view.lookAt += step;
}
