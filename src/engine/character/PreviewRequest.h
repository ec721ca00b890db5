#pragma once

#include "base/Geometry.h"
#include "base/Math.h"

// A view of a character from a camera that circles a point of its own space.
struct PreviewRequest
{
    Rect area{};
    Vector3 scale{1, 1, 1};
    Vector3 target{};
    int targetJoint = -1;  // takes the place of `target` when it names a joint
    float distance = 0;
    Vector3 offset{};      // added to the target
    float fovDivisor = 0;  // the field of view is pi over this; 0 draws nothing
    float frame = 0;       // the pose shown
    float yaw = 0;
    float pitch = 0;
    bool light = false;        // one white light in place of the world's
    bool keepOpacity = false;  // otherwise the character is drawn opaque
};

// A view of a character from straight ahead, through a long lens.
struct FacingPreviewRequest
{
    Rect area{};
    float yaw = 0;
    float pitch = 0;
    float roll = 0;
    float scale = 1;        // the larger, the smaller the character looks
    float widthFactor = 0;  // how far the camera moves aside when the screen's edge cuts the area
    Vector3 offset{};       // of the camera; z brings it nearer
};
