#pragma once

#include "platform/gfx/RenderState.h"
#include "platform/gfx/Vertex.h"

namespace gfx
{

// What a shader must do for a state. Whatever cannot show in the picture is left at its default, so
// that states which draw alike share one shader.
struct ShaderKey
{
    struct StageKey
    {
        Combiner color{};
        Combiner alpha{};
        bool textured = false;
        bool hasCoords = false;
        TexCoords coords = TexCoords::Set0;
        bool transformed = false;

        bool operator==(const StageKey&) const = default;
    };

    static ShaderKey For(const RenderState& state, const LightSet& lights, VertexFormat format);

    bool screenSpace = false;
    bool normals = false;
    bool vertexColors = false;
    bool lit = false;
    bool specular = false;
    uint8_t directionalLights = 0;
    uint8_t localLights = 0;  // rounded up with dark ones, or walking past torches would keep making shaders
    bool spotLights = false;
    bool fog = false;
    Compare alphaCompare = Compare::Always;
    std::array<StageKey, kStageCount> stages{};

    bool operator==(const ShaderKey&) const = default;
};

struct ShaderKeyHash
{
    size_t operator()(const ShaderKey& key) const;
};

}  // namespace gfx
