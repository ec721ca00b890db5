/*
 * Reduces a render state, its lights and a vertex format to the key that picks a shader.
 * ShaderKey::For settles the global switches first, because the light count depends on them, then
 * reduces each stage through KeyOf and Simplified, and last decides whether normals are needed.
 * Different settings with the same result are rewritten to one form, so the key's plain comparison
 * and hash treat them as equal.
 */
#include "platform/gfx/ShaderKey.h"

#include <algorithm>
#include <string_view>

namespace gfx
{
namespace
{

// What a combiner without effect is rewritten to; KeyOf recognises an idle stage by it.
constexpr Combiner kPassCurrent{StageOp::SelectArg1, StageArg::Current, StageArg::Current};

bool IsKnown(StageOp op)
{
    return (op >= StageOp::Disable && op <= StageOp::BlendCurrentAlpha) ||
           op == StageOp::ModulateAlphaAddColor || op == StageOp::ModulateColorAddAlpha;
}

// The two texture blends read the texture's alpha even when neither argument names it.
bool ReadsTexture(const Combiner& combiner)
{
    return combiner.arg1 == StageArg::Texture || combiner.arg2 == StageArg::Texture ||
           combiner.op == StageOp::BlendTextureAlpha ||
           combiner.op == StageOp::BlendTextureAlphaPremultiplied;
}

Combiner Simplified(Combiner combiner, size_t stage, bool hasTexture)
{
    if (!IsKnown(combiner.op))
        combiner.op = StageOp::Modulate;

    // In stage 0 the diffuse colour is the current one.
    for (StageArg* arg : {&combiner.arg1, &combiner.arg2})
    {
        if (*arg > StageArg::Factor || (stage == 0 && *arg == StageArg::Diffuse))
            *arg = StageArg::Current;
    }

    // Arguments that are not read get a fixed value, and the factors of a product a fixed order,
    // so Diffuse * Texture and Texture * Diffuse in stage 1 give one key.
    if (combiner.op == StageOp::SelectArg1)
        combiner.arg2 = StageArg::Current;
    else if (combiner.op == StageOp::SelectArg2)
        combiner = {StageOp::SelectArg1, combiner.arg2, StageArg::Current};
    else if (combiner.op == StageOp::Modulate && combiner.arg1 < combiner.arg2)
        std::swap(combiner.arg1, combiner.arg2);

    // Must follow the clean-up above: selecting Factor survives a missing texture even if the
    // unread argument was Texture.
    if (combiner.op == StageOp::Disable || (!hasTexture && ReadsTexture(combiner)))
        return kPassCurrent;
    return combiner;
}

bool HasCoords(TexCoords coords, VertexFormat format)
{
    switch (coords)
    {
    case TexCoords::Set0: return format.uvSets >= 1;
    case TexCoords::Set1: return format.uvSets >= 2;
    case TexCoords::CameraNormal:
    case TexCoords::CameraReflection: return !format.screenSpace;
    }
    return false;
}

ShaderKey::StageKey KeyOf(const Stage& stage, size_t index, VertexFormat format)
{
    ShaderKey::StageKey key{Simplified(stage.color, index, stage.texture != nullptr),
                            Simplified(stage.alpha, index, stage.texture != nullptr)};
    // The default key has a disabled colour operation, for which no code is written. Later stages
    // still run.
    if (key.color == kPassCurrent && key.alpha == kPassCurrent)
        return {};

    key.textured = ReadsTexture(key.color) || ReadsTexture(key.alpha);
    key.hasCoords = key.textured && HasCoords(stage.coords, format);
    if (key.hasCoords)
    {
        key.coords = stage.coords;
        key.transformed = stage.transformed && !format.screenSpace;
    }
    return key;
}

Compare AlphaCompare(const RenderState& state)
{
    const bool known = state.alphaCompare >= Compare::Never && state.alphaCompare <= Compare::Always;
    // An alpha is never below 0, so this test would reject nothing.
    const bool passesAll = state.alphaCompare == Compare::GreaterEqual && state.alphaReference == 0;
    return state.alphaTest && known && !passesAll ? state.alphaCompare : Compare::Always;
}

void CountLights(ShaderKey& key, const RenderState& state, const LightSet& lights)
{
    for (size_t i = 0; i < lights.size(); ++i)
    {
        if (!(state.enabledLights >> i & 1))
            continue;

        const LightType type = lights[i].type;
        key.directionalLights += type == LightType::Directional;
        key.localLights += type == LightType::Point || type == LightType::Spot;
        key.spotLights |= type == LightType::Spot;
    }

    if (key.localLights > 0)
    {
        // Makes the count odd, so 2 becomes 3 and 4 becomes 5, but never takes more than the slots
        // left: 4 local beside 4 directional lights stay 4.
        const size_t rounded = key.localLights | 1;
        key.localLights = static_cast<uint8_t>(std::min(rounded, kLightCount - key.directionalLights));
    }
}

}  // namespace

ShaderKey ShaderKey::For(const RenderState& state, const LightSet& lights, VertexFormat format)
{
    ShaderKey key;
    key.screenSpace = format.screenSpace;
    key.vertexColors = format.color;
    key.lit = state.lighting && !format.screenSpace;
    key.specular = key.lit && state.specular && format.normal;
    key.fog = state.fog && !format.screenSpace;
    key.alphaCompare = AlphaCompare(state);
    if (key.lit)
        CountLights(key, state, lights);

    bool generatesCoords = false;
    // The first stage with a disabled colour ends the chain, whatever the later ones hold.
    for (size_t i = 0; i < kStageCount && state.stages[i].color.op != StageOp::Disable; ++i)
    {
        key.stages[i] = KeyOf(state.stages[i], i, format);
        generatesCoords |= key.stages[i].coords >= TexCoords::CameraNormal;
    }
    // Set only where something reads them, so unlit draws with and without normals can share a
    // shader.
    key.normals = format.normal && (key.lit || generatesCoords);
    return key;
}

size_t ShaderKeyHash::operator()(const ShaderKey& key) const
{
    // The hash reads raw bytes. Padding could make equal keys hash differently, so a layout with
    // padding must not compile.
    static_assert(std::has_unique_object_representations_v<ShaderKey>);
    return std::hash<std::string_view>{}({reinterpret_cast<const char*>(&key), sizeof key});
}

}  // namespace gfx
