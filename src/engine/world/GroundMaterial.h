#pragma once

#include "platform/gfx/RenderState.h"

// How the terrain, and the water and grass on it, take the light.
constexpr gfx::Material kGroundMaterial{
    .diffuse = {1, 1, 1, 1},
    .ambient = {0.5f, 0.5f, 0.5f, 0.5f},
    .specular = {1, 1, 1, 1},
    .emissive = {0, 0, 0, 1},
    .power = 0.5f,
};
