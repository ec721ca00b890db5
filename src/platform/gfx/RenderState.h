#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "base/Math.h"

#include <array>
#include <cstddef>
#include <cstdint>

// The enums have the numbers that data files store, so a stored number is simply cast. One that has
// no name here is harmless: it draws as the enum's comment says.
namespace gfx
{

class Texture;

constexpr size_t kStageCount = 2;
constexpr size_t kLightCount = 8;

// Unknown: nothing is drawn.
enum class Primitive : uint8_t
{
    PointList = 1,
    LineList,
    LineStrip,
    TriangleList,
    TriangleStrip,
    TriangleFan,
};

// Unknown: One as the source, Zero as the destination. The back buffer's own alpha is always 1.
enum class Blend : uint8_t
{
    Zero = 1,
    One,
    SrcColor,
    InvSrcColor,
    SrcAlpha,
    InvSrcAlpha,
    DestAlpha,
    InvDestAlpha,
    DestColor,
    InvDestColor,
    SrcAlphaSaturate,
    BothSrcAlpha,  // as the source, these two also decide the destination
    BothInvSrcAlpha,
};

// The winding on screen that is left out; front faces are clockwise. Unknown: None.
enum class Cull : uint8_t
{
    None = 1,
    Clockwise,
    CounterClockwise,
};

// Unknown: Always.
enum class Compare : uint8_t
{
    Never = 1,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always,
};

// What happens to the stencil value of a pixel that is drawn. Unknown: Keep.
enum class StencilOp : uint8_t
{
    Keep = 1,
    Replace = 3,
    Increment = 7,
};

// Unknown: Modulate.
enum class StageOp : uint8_t
{
    Disable = 1,  // colour: this stage and the next are off; alpha: the current alpha passes
    SelectArg1,
    SelectArg2,
    Modulate,
    Modulate2x,
    Modulate4x,
    Add,
    AddSigned,
    AddSigned2x,
    Subtract,
    AddSmooth,
    BlendDiffuseAlpha,
    BlendTextureAlpha,
    BlendFactorAlpha,
    BlendTextureAlphaPremultiplied,
    BlendCurrentAlpha,
    ModulateAlphaAddColor = 18,
    ModulateColorAddAlpha,
};

// Unknown: Current.
enum class StageArg : uint8_t
{
    Diffuse = 0,
    Current,  // the result of the stage before; the diffuse colour in stage 0
    Texture,  // without a bound texture, an operation that reads it passes Current on
    Factor,
};

// Unknown, or a set that the vertices lack: (0, 0).
enum class TexCoords : uint8_t
{
    Set0 = 0,
    Set1,
    CameraNormal,
    CameraReflection,
};

// Unknown: Wrap. The border is transparent black.
enum class Address : uint8_t
{
    Wrap = 1,
    Mirror,
    Clamp,
    Border,
};

// Unknown: Linear.
enum class Filter : uint8_t
{
    None = 0,  // as the mip filter: only level 0 is used
    Point,
    Linear,
    Anisotropic,
};

// Unknown: the light stays dark.
enum class LightType : uint32_t
{
    Point = 1,
    Spot,
    Directional,
};

struct Combiner
{
    StageOp op = StageOp::Disable;
    StageArg arg1 = StageArg::Texture;
    StageArg arg2 = StageArg::Current;

    bool operator==(const Combiner&) const = default;
};

struct Sampler
{
    Address addressU = Address::Wrap;
    Address addressV = Address::Wrap;
    Filter filter = Filter::Linear;
    Filter mipFilter = Filter::Point;

    bool operator==(const Sampler&) const = default;
};

struct Stage
{
    const Texture* texture = nullptr;
    Combiner color{};
    Combiner alpha{};
    Sampler sampler{};
    TexCoords coords = TexCoords::Set0;
    bool transformed = false;

    bool operator==(const Stage&) const = default;
};

struct Material
{
    ColorF diffuse{1, 1, 1, 1};  // a vertex colour takes its place
    ColorF ambient{0, 0, 0, 0};
    ColorF specular{0, 0, 0, 0};
    ColorF emissive{0, 0, 0, 0};
    float power = 0;
};

// In world space. The direction need not be of unit length.
struct Light
{
    LightType type = LightType::Directional;
    ColorF diffuse{0, 0, 0, 0};
    ColorF specular{0, 0, 0, 0};
    ColorF ambient{0, 0, 0, 0};
    Vector3 position{0, 0, 0};
    Vector3 direction{0, 0, 1};
    float range = 0;
    float falloff = 0;
    float attenuation0 = 0;  // strength = 1 / (a0 + a1 * distance + a2 * distance^2)
    float attenuation1 = 0;
    float attenuation2 = 0;
    float theta = 0;  // full angles of a spot's inner and outer cone, in radians
    float phi = 0;
};

using LightSet = std::array<Light, kLightCount>;

struct Viewport
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    float minZ = 0;
    float maxZ = 1;

    bool operator==(const Viewport&) const = default;
};

// Everything that decides how a draw looks, apart from the lights' own values.
struct RenderState
{
    std::array<Stage, kStageCount> stages{
        Stage{.color = {StageOp::Modulate}, .alpha = {StageOp::SelectArg1}},
        Stage{.coords = TexCoords::Set1},
    };

    bool depthTest = true;  // off also stops depth writes
    bool depthWrite = true;
    Compare depthCompare = Compare::LessEqual;
    bool blending = false;
    Blend sourceBlend = Blend::One;
    Blend destBlend = Blend::Zero;
    Cull cull = Cull::CounterClockwise;
    bool wireframe = false;
    bool alphaTest = false;
    Compare alphaCompare = Compare::Always;
    uint8_t alphaReference = 0;
    bool stencilTest = false;
    Compare stencilCompare = Compare::Always;
    uint8_t stencilReference = 0;
    StencilOp stencilPass = StencilOp::Keep;
    bool scissorTest = false;
    bool fog = false;
    bool lighting = true;
    bool specular = false;
    uint8_t enabledLights = 0;  // one bit each

    Color textureFactor = kWhite;
    Color ambient = 0;
    Color fogColor = 0;
    float fogStart = 0;
    float fogEnd = 1;
    float pointSize = 1;
    Viewport viewport{};
    Rect scissor{};
    Material material{};
    uint64_t lightsStamp = 0;  // equal stamps mean equal lights, which saves comparing them

    Matrix44 world{};
    Matrix44 view{};
    Matrix44 projection{};
    std::array<Matrix44, kStageCount> textureMatrices{};
};

// The part of a back buffer that the viewport and the scissor rectangle leave; all zero when none.
Rect DrawableArea(const RenderState& state, Size backBuffer);

// The vertices or indices that so many primitives take.
size_t ElementCount(Primitive primitive, size_t primitives);

// The whole primitives that so many vertices or indices make.
size_t PrimitiveCount(Primitive primitive, size_t elements);

}  // namespace gfx
