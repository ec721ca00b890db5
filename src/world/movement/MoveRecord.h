#pragma once

#include "base/Math.h"
#include "world/characters/EntityTypes.h"

#include <cstdint>

enum class MoveKind : int32_t
{
    Straight = 0,
    Path = 1,  // round what is in the way
    Arc = 2,   // a jump
    None = 3,  // no order yet; never accepted
};

constexpr MoveKind MoveKindOf(MoveMode mode)
{
    return mode == MoveMode::LightStep ? MoveKind::Arc : MoveKind::Path;
}

// An order to move.
struct MoveRecord
{
    // The order to stand at a place.
    static constexpr MoveRecord StandAt(const Vector3& place) { return {MoveKind::Path, place, place, 0}; }

    bool IsStanding() const { return start.IsNear(end); }

    MoveKind kind = MoveKind::Path;
    Vector3 start;
    Vector3 end;
    float speed = 0;  // world units a second, measured on the ground plane
};
