#pragma once

#include "base/Color.h"
#include "base/Math.h"

struct MapArrowLook
{
    float wings = 1;  // how far they reach out, for a length of 2
    Color tip = kWhite;
    Color back = kWhite;
    Color wingTips = kWhite;
};

// The local player on a map: an arrow that way it faces, over the cone that the camera sees. `turn` is the
// map's own.
void DrawMapArrow(Vector2 centre, float facing, float turn = 0, const MapArrowLook& look = {});
