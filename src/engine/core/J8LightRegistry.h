#pragma once

#include "base/Math.h"

class CJ8Light;

// Shares the device's few lights among the many of a zone.
class CJ8LightRegistry
{
public:
    // The device's lights below this one are the scene's own.
    static constexpr size_t kFirstSharedLight = 3;

    // Gives the shared lights of the device to the nearest lights within the radius that are on and have
    // no index of their own, and switches the rest of them off.
    static void ApplyNear(const Vector3& point, float radius);

private:
    friend class CJ8Light;

    static void Register(const CJ8Light& light);
    static void Unregister(const CJ8Light& light);
};
