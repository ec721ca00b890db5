/*
 * Writes the GLSL for a ShaderKey. The vertex shader is one fixed text steered by the #defines
 * that VertexShaderSource puts before it; it transforms the vertex, sums the lights and prepares
 * fog and texture coordinates. The fragment shader is assembled line by line: each stage rewrites
 * `current`, then come the alpha test, highlight and fog. Both texts must agree on the names and
 * types passed between them. The code relies on keys reduced by ShaderKey::For, since enum values
 * index tables here without a check.
 */
#include "platform/gfx/ShaderSource.h"

#include <fmt/format.h>

namespace gfx
{
namespace
{

// Our row-major matrices arrive transposed, so `matrix * vector` here is our `vector * matrix`.
constexpr std::string_view kVertexShader = R"(
layout(location = 0) in vec4 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv0;
layout(location = 4) in vec2 uv1;

uniform mat4 toClip;
uniform mat4 toCamera;
uniform mat4 normalToCamera;
uniform mat4 textureMatrix0;
uniform mat4 textureMatrix1;
uniform vec4 fogLine;
uniform vec4 material[4];
uniform vec4 lights[8 * 6];

#define MATERIAL_DIFFUSE material[0]
#define MATERIAL_AMBIENT material[1].rgb
#define MATERIAL_SPECULAR material[2].rgb
#define MATERIAL_POWER material[2].w
#define MATERIAL_GLOW material[3].rgb

#define LIGHT_DIFFUSE(i) lights[i * 6].rgb
#define LIGHT_FALLOFF(i) lights[i * 6].w
#define LIGHT_AMBIENT(i) lights[i * 6 + 1].rgb
#define LIGHT_CONE_EDGE(i) lights[i * 6 + 1].w
#define LIGHT_SPECULAR(i) lights[i * 6 + 2].rgb
#define LIGHT_CONE_SCALE(i) lights[i * 6 + 2].w
#define LIGHT_POSITION(i) lights[i * 6 + 3].xyz
#define LIGHT_RANGE(i) lights[i * 6 + 3].w
#define LIGHT_DIRECTION(i) lights[i * 6 + 4].xyz
#define LIGHT_ATTENUATION(i) lights[i * 6 + 5].xyz

// Passes over the same triangles must meet at the same depth, whichever shader draws them.
invariant gl_Position;
out vec4 diffuse;
out vec3 highlight;
out float visibility;
out vec2 coords0;
out vec2 coords1;

vec3 P, N;  // the vertex and its normal, as the camera sees them
vec3 ambientSum = vec3(0), diffuseSum = vec3(0), specularSum = vec3(0);

vec3 Unit(vec3 v)
{
    return v * inversesqrt(max(dot(v, v), 1e-30));
}

void AddLight(int i, vec3 toLight, float strength)
{
    float facing = dot(N, toLight);
    ambientSum += LIGHT_AMBIENT(i) * strength;
    diffuseSum += LIGHT_DIFFUSE(i) * (max(facing, 0.0) * strength);
#if SPECULAR
    float gloss = pow(max(dot(N, Unit(toLight - Unit(P))), 1e-6), MATERIAL_POWER);
    specularSum += LIGHT_SPECULAR(i) * (facing > 0.0 ? gloss * strength : 0.0);
#endif
}

void AddDirectionalLight(int i)
{
    AddLight(i, -LIGHT_DIRECTION(i), 1.0);
}

void AddLocalLight(int i)
{
    vec3 offset = LIGHT_POSITION(i) - P;
    vec3 toLight = Unit(offset);
    float d = dot(offset, toLight);
    float strength = d > LIGHT_RANGE(i) ? 0.0 : 1.0 / max(dot(LIGHT_ATTENUATION(i), vec3(1, d, d * d)), 1e-6);
#if SPOT_LIGHTS
    float inside = (dot(-toLight, LIGHT_DIRECTION(i)) - LIGHT_CONE_EDGE(i)) * LIGHT_CONE_SCALE(i);
    strength *= inside > 0.0 ? pow(min(inside, 1.0), LIGHT_FALLOFF(i)) : 0.0;
#endif
    AddLight(i, toLight, strength);
}

void main()
{
#if SCREEN_SPACE
    gl_Position = toClip * vec4(position.xy, clamp(position.z, 0.0, 1.0), 1) / (position.w > 0.0 ? position.w : 1.0);
#else
    gl_Position = toClip * vec4(position.xyz, 1);
    P = (toCamera * vec4(position.xyz, 1)).xyz;
    N = NORMALS == 1 ? Unit(mat3(normalToCamera) * normal) : vec3(0);
#endif

#if LIT
    ADD_LIGHTS
    vec4 surface = VERTEX_COLORS == 1 ? color : MATERIAL_DIFFUSE;
    diffuse = clamp(vec4(MATERIAL_GLOW + MATERIAL_AMBIENT * ambientSum + surface.rgb * diffuseSum, surface.a), 0.0, 1.0);
    highlight = clamp(MATERIAL_SPECULAR * specularSum, 0.0, 1.0);
#else
    diffuse = VERTEX_COLORS == 1 ? color : vec4(1);
#endif

    visibility = clamp((fogLine.x - abs(P.z)) * fogLine.y, 0.0, 1.0);
    coords0 = COORDS0;
    coords1 = COORDS1;
}
)";

// The compiler drops whatever a shader does not read, in the vertex shader too.
constexpr std::string_view kFragmentHead = R"(#version 330 core
uniform sampler2D texture0;
uniform sampler2D texture1;
uniform vec4 factor;
uniform vec4 fogColor;
uniform vec4 alphaReference;

in vec4 diffuse;
in vec3 highlight;
in float visibility;
in vec2 coords0;
in vec2 coords1;
out vec4 pixel;

void main()
{
    vec4 current = diffuse;
    vec4 texel;
)";

// Gives the expression behind a COORDS macro. It is expanded at the end of the vertex shader's
// main, after P and N have been set.
std::string Coordinates(const ShaderKey::StageKey& stage, size_t index)
{
    if (!stage.hasCoords)
        return "vec2(0)";

    // In the order of TexCoords. The 1 after a uv pair lets the third row of our texture matrix
    // shift the coordinates; for the three-component sources the fourth row does.
    constexpr std::string_view kSources[] = {"vec4(uv0, 1, 0)", "vec4(uv1, 1, 0)", "vec4(N, 1)",
                                             "vec4(reflect(Unit(P), N), 1)"};
    const std::string_view source = kSources[static_cast<size_t>(stage.coords)];
    return stage.transformed ? fmt::format("(textureMatrix{} * {}).xy", index, source)
                             : fmt::format("{}.xy", source);
}

std::string_view Argument(StageArg arg)
{
    // In the order of StageArg. Simplified has already turned numbers above Factor into Current,
    // so the index stays inside the table.
    constexpr std::string_view kNames[] = {"diffuse", "current", "texel", "factor"};
    return kNames[static_cast<size_t>(arg)];
}

// In terms of the arguments {0} and {1}. Only what can leave 0..1 is clamped.
std::string_view Formula(StageOp op)
{
    switch (op)
    {
    case StageOp::SelectArg1: return "{0}";
    case StageOp::Modulate2x: return "min({0} * {1} * 2.0, 1.0)";
    case StageOp::Modulate4x: return "min({0} * {1} * 4.0, 1.0)";
    case StageOp::Add: return "min({0} + {1}, 1.0)";
    case StageOp::AddSigned: return "clamp({0} + {1} - 0.5, 0.0, 1.0)";
    case StageOp::AddSigned2x: return "clamp(({0} + {1} - 0.5) * 2.0, 0.0, 1.0)";
    case StageOp::Subtract: return "max({0} - {1}, 0.0)";
    // Needs no clamp, because it equals 1 - (1 - a) * (1 - b): 0.5 and 0.5 give 0.75.
    case StageOp::AddSmooth: return "({0} + {1} - {0} * {1})";
    // GLSL's mix returns its first operand at weight 0, so the arguments are swapped: full alpha
    // shows argument 1.
    case StageOp::BlendDiffuseAlpha: return "mix({1}, {0}, diffuse.a)";
    case StageOp::BlendTextureAlpha: return "mix({1}, {0}, texel.a)";
    case StageOp::BlendFactorAlpha: return "mix({1}, {0}, factor.a)";
    case StageOp::BlendTextureAlphaPremultiplied: return "min({0} + {1} * (1.0 - texel.a), 1.0)";
    case StageOp::BlendCurrentAlpha: return "mix({1}, {0}, current.a)";
    case StageOp::ModulateAlphaAddColor: return "min({0} + {0}.a * {1}, 1.0)";
    case StageOp::ModulateColorAddAlpha: return "min({0} * {1} + {0}.a, 1.0)";
    // Modulate. SelectArg2 never arrives, as Simplified turns it into SelectArg1, and a product
    // within 0..1 needs no clamp.
    default: return "({0} * {1})";
    }
}

std::string Expression(const Combiner& combiner)
{
    // The pattern is chosen at run time, so fmt cannot check it while compiling. Modulate of
    // Texture and Current becomes "(texel * current)"; a pattern without {1} simply ignores that
    // argument.
    return fmt::format(fmt::runtime(Formula(combiner.op)), Argument(combiner.arg1), Argument(combiner.arg2));
}

std::string StageCode(const ShaderKey::StageKey& stage, size_t index)
{
    if (stage.color.op == StageOp::Disable)
        return {};

    const std::string sample =
        stage.textured ? fmt::format("    texel = texture(texture{0}, coords{0});\n", index) : "";
    // Colour and alpha are both computed from the old `current` before the assignment replaces it.
    // In two statements, the alpha formula could not change the colour but a colour formula
    // reading current.a would depend on their order.
    return fmt::format("{}    current = vec4({}.rgb, {}.a);\n", sample, Expression(stage.color),
                       Expression(stage.alpha));
}

// Alpha is compared in whole steps of 1/255, like its reference.
std::string AlphaTestCode(Compare compare)
{
    if (compare == Compare::Always)
        return {};
    if (compare == Compare::Never)
        return "    discard;\n";

    // Starts at Less, since Never and Always have returned above. Greater is 5 - 2 = 3, which
    // picks ">".
    constexpr std::string_view kOperators[] = {"<", "==", "<=", ">", "!=", ">="};
    // The comparison says which pixels stay, so it is negated for the discard. An alpha of 0.5
    // becomes floor(127.5 + 0.5) = 128 before it is compared.
    return fmt::format("    if (!(floor(current.a * 255.0 + 0.5) {} alphaReference.x))\n        discard;\n",
                       kOperators[static_cast<size_t>(compare) - static_cast<size_t>(Compare::Less)]);
}

}  // namespace

std::string VertexShaderSource(const ShaderKey& key)
{
    // The values are int because fmt prints a bool as true or false, while the shader tests for 1
    // and 0.
    const std::pair<std::string_view, int> switches[] = {
        {"SCREEN_SPACE", key.screenSpace},   {"NORMALS", key.normals},
        {"VERTEX_COLORS", key.vertexColors}, {"LIT", key.lit},
        {"SPECULAR", key.specular},          {"SPOT_LIGHTS", key.spotLights},
    };

    // GLSL wants #version ahead of everything but comments and blanks, so the #defines follow it.
    std::string source = "#version 330 core\n";
    for (const auto& [name, value] : switches)
        source += fmt::format("#define {} {}\n", name, value);
    for (size_t i = 0; i < kStageCount; ++i)
        source += fmt::format("#define COORDS{} {}\n", i, Coordinates(key.stages[i], i));

    // Unrolls the light loop into one line of calls. One directional and three local lights give
    // AddDirectionalLight(0) and AddLocalLight(1) to (3), so the lights uniform must hold the
    // directional ones first. Without lights the macro is empty.
    source += "#define ADD_LIGHTS";
    for (int i = 0; i < key.directionalLights + key.localLights; ++i)
        source += fmt::format(" Add{}Light({});", i < key.directionalLights ? "Directional" : "Local", i);
    // The fixed text begins with a line break, which ends the ADD_LIGHTS line. Without it the
    // first declaration would become part of the macro.
    return source.append(kVertexShader);
}

std::string FragmentShaderSource(const ShaderKey& key)
{
    std::string source(kFragmentHead);
    for (size_t i = 0; i < kStageCount; ++i)
        source += StageCode(key.stages[i], i);

    source += AlphaTestCode(key.alphaCompare);
    // A specular key is also lit, and only a lit vertex shader writes `highlight`. It is added
    // after the stages, so textures do not darken it.
    if (key.specular)
        source += "    current.rgb = min(current.rgb + highlight, 1.0);\n";
    // Comes after the highlight, so that fog covers it too. A visibility of 1 keeps the colour and
    // 0 gives pure fog; alpha is left alone.
    if (key.fog)
        source += "    current.rgb = mix(fogColor.rgb, current.rgb, visibility);\n";
    // The brace closes the main that kFragmentHead opened.
    return source + "    pixel = current;\n}\n";
}

}  // namespace gfx
