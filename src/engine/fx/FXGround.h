#pragma once

#include <functional>

// The heights on which effect meshes are laid. The zone sets them while it is loaded.
struct FXGround
{
    std::function<float(float x, float z)> terrainHeight;
    std::function<float(float x, float z)> objectHeight;  // below the terrain's where no object stands
};

inline FXGround g_FXGround;
