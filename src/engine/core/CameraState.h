#pragma once

#include "base/Math.h"
#include "platform/gfx/RenderState.h"

#include <array>

struct Plane
{
    // Positive on the side that the normal points to.
    float DistanceTo(const Vector3& point) const { return normal.Dot(point) + d; }

    Vector3 normal{0, 0, 0};
    float d = 0;
};

// What a camera sees.
struct CameraState
{
    // True when the sphere lies wholly beyond the far distance or outside one of the planes.
    bool IsOutOfView(const Vector3& center, float radius) const;

    // Of the character at which it looks, what should stay in sight: from the head down to the knees. A fence
    // may stand before the feet.
    std::array<Vector3, 3> PointsToSee(float height) const;
    // The opacity of what hides one of them.
    static constexpr float kHidingAlpha = 0.5f;

    Vector3 eye{15, 5, -15};
    Vector3 lookAt{0, 0, 0};
    Vector3 up{0, 1, 0};
    float fieldOfView = 0.9599311f;  // vertical; 55 degrees
    float nearDistance = 0.7f;
    float farDistance = 512;
    float characterSight = 512;

    // The rest follows from the above and the viewport when the camera is applied.
    gfx::Viewport viewport{};
    Matrix44 view = Matrix44::Identity();
    Matrix44 inverseView = Matrix44::Identity();
    Matrix44 billboard = Matrix44::Identity();  // turns a quad in the x-y plane to the camera; no translation
    Matrix44 projection = Matrix44::Identity();
    std::array<Vector3, 4> farCorners{};  // of the view volume, clockwise from the top left
    std::array<Plane, 6> planes{};        // the normals point out of the view volume
    float lodFactor = 1;                  // times a distance, chooses a level of detail
};

// The view of the camera that was applied last.
inline CameraState g_CameraState;

// The ray from the eye through a pixel. The direction is not of unit length.
void GetPickRay(int x, int y, const Matrix44& view, const Matrix44& projection, const gfx::Viewport& viewport,
                Vector3& origin, Vector3& direction);
// The same through g_CameraState.
void GetPickRay(int x, int y, Vector3& origin, Vector3& direction);
