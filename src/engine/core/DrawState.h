#pragma once

#include "base/ByteReader.h"
#include "platform/gfx/RenderState.h"

#include <algorithm>
#include <cstdint>

class ByteWriter;

namespace gfx
{
class Device;
}

// The bits of a draw state's flag word, as files store them.
namespace render_flag
{
constexpr uint32_t kAlphaBlend = 0x1;
constexpr uint32_t kNoFog = 0x2;
constexpr uint32_t kTwoSided = 0x4;
constexpr uint32_t kBillboardY = 0x8;  // turns about the vertical axis to face the camera
constexpr uint32_t kSway = 0x20;
constexpr uint32_t kNoLighting = 0x40;
constexpr uint32_t kDiffuseAlpha = 0x80;  // the texture's alpha is multiplied by the diffuse alpha
constexpr uint32_t kNoDepthWrite = 0x100;
constexpr uint32_t kNoDepthTest = 0x400;
constexpr uint32_t kBillboardZ = 0x800;
constexpr uint32_t kBlocking = 0x2000;  // hides the player from the camera
}  // namespace render_flag

// Switches off fog, culling, lighting, depth writes and the depth test as the flags say, and leaves
// the others as they are. The caller holds a state scope.
void ApplyRenderFlags(gfx::Device& device, uint32_t flags);

// Files store four bytes for the device's one; a large number must not wrap round to a known one.
template <class Enum>
Enum ReadStateEnum(ByteReader& in)
{
    return static_cast<Enum>(std::min<uint32_t>(in.U32(), UINT8_MAX));
}

// A stage's operation and its two arguments.
gfx::Combiner ReadCombiner(ByteReader& in);

// How a surface is drawn; 92 bytes in a file.
struct DrawState
{
    DrawState() { Init({1, 1, 1, 1}); }

    // Gives every field its default, with this diffuse, ambient and specular colour.
    void Init(const ColorF& color);

    void Read(ByteReader& in);
    void Write(ByteWriter& out) const;

    gfx::Material material;
    gfx::Combiner colorStage;
    uint32_t flags;
    gfx::Blend sourceBlend;
    gfx::Blend destBlend;
};
