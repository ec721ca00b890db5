/*
 * Tells whether a sphere can be skipped, which points of a character should stay visible, and what
 * ray runs through a pixel. The culling test reads the planes and far distance held in the state,
 * while a pick ray is found by undoing first the projection and then the view.
 */
#include "engine/core/CameraState.h"

#include <algorithm>

namespace
{
// The point of the camera's own space, at depth 1, that a pixel shows.
Vector3 ViewDirection(int x, int y, const Matrix44& projection, const gfx::Viewport& viewport)
{
    // An empty viewport would mean a division by zero, so the answer is straight ahead.
    if (viewport.width <= 0 || viewport.height <= 0)
        return {0, 0, 1};
    const float across = 2 * static_cast<float>(x) / static_cast<float>(viewport.width) - 1;
    const float down = 2 * static_cast<float>(y) / static_cast<float>(viewport.height) - 1;
    // Pixel rows count downwards while y points up, hence the minus.
    return {across / projection.m[0][0], -down / projection.m[1][1], 1};
}
}  // namespace

bool CameraState::IsOutOfView(const Vector3& center, float radius) const
{
    if (center.Distance(eye) - radius > farDistance)
        return true;
    // The normals point outwards, so a sphere is outside only if its centre lies more than a
    // radius in front of a plane. One that straddles a plane is kept.
    return std::any_of(planes.begin(), planes.end(),
                       [&](const Plane& plane) { return plane.DistanceTo(center) > radius; });
}

std::array<Vector3, 3> CameraState::PointsToSee(float height) const
{
    return {lookAt, lookAt - Vector3{0, 0.4f * height, 0}, lookAt - Vector3{0, 0.8f * height, 0}};
}

void GetPickRay(int x, int y, const Matrix44& view, const Matrix44& projection, const gfx::Viewport& viewport,
                Vector3& origin, Vector3& direction)
{
    const Matrix44 inverseView = view.Inverse();
    origin = inverseView.GetPos();
    direction = ViewDirection(x, y, projection, viewport).TransformNormal(inverseView);
}

void GetPickRay(int x, int y, Vector3& origin, Vector3& direction)
{
    GetPickRay(x, y, g_CameraState.view, g_CameraState.projection, g_CameraState.viewport, origin, direction);
}
