#pragma once

#include "platform/gfx/ShaderKey.h"

#include <string>

namespace gfx
{

// Where the vertex shaders expect their inputs.
enum Attribute : unsigned
{
    kPositionAttribute,
    kNormalAttribute,
    kColorAttribute,
    kUv0Attribute,
    kUv1Attribute,
};

// GLSL without a branch on the state: a software rasteriser would run both sides of it for every pixel.
std::string VertexShaderSource(const ShaderKey& key);
std::string FragmentShaderSource(const ShaderKey& key);

}  // namespace gfx
