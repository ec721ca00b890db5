/*
 * Gives a surface's draw state its defaults, moves it to and from a file, and turns its flag bits
 * into device settings. Read and Write must name the fields in the same order, since nothing in
 * the data marks where one begins.
 */
#include "engine/core/DrawState.h"

#include "base/ByteWriter.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr float kDefaultPower = 0.9f;

template <class Enum>
void WriteEnum(ByteWriter& out, Enum value)
{
    out.U32(static_cast<uint32_t>(value));
}
}  // namespace

void ApplyRenderFlags(gfx::Device& device, uint32_t flags)
{
    if (flags & render_flag::kNoFog)
        device.SetFog(false);
    if (flags & render_flag::kTwoSided)
        device.SetCull(gfx::Cull::None);
    if (flags & render_flag::kNoLighting)
        device.SetLighting(false);
    if (flags & render_flag::kNoDepthWrite)
        device.SetDepthWrite(false);
    if (flags & render_flag::kNoDepthTest)
        device.SetDepthTest(false);
}

gfx::Combiner ReadCombiner(ByteReader& in)
{
    // The braces matter: they evaluate their elements from left to right, so the operation is read
    // before its arguments. The arguments of a function call would have no such order.
    return {ReadStateEnum<gfx::StageOp>(in), ReadStateEnum<gfx::StageArg>(in),
            ReadStateEnum<gfx::StageArg>(in)};
}

void DrawState::Init(const ColorF& color)
{
    material = {.diffuse = color, .ambient = color, .specular = color, .power = kDefaultPower};
    colorStage = {gfx::StageOp::Modulate, gfx::StageArg::Diffuse, gfx::StageArg::Texture};
    flags = 0;
    // Ordinary transparency: a source alpha of 0.25 keeps 0.75 of what is behind.
    sourceBlend = gfx::Blend::SrcAlpha;
    destBlend = gfx::Blend::InvSrcAlpha;
}

void DrawState::Read(ByteReader& in)
{
    material = in.Finite<gfx::Material>();
    colorStage = ReadCombiner(in);
    flags = in.U32();
    sourceBlend = ReadStateEnum<gfx::Blend>(in);
    destBlend = ReadStateEnum<gfx::Blend>(in);
}

void DrawState::Write(ByteWriter& out) const
{
    // Six values of four bytes follow the material and take 24 of the 92 bytes in the file.
    out.Write(material);
    WriteEnum(out, colorStage.op);
    WriteEnum(out, colorStage.arg1);
    WriteEnum(out, colorStage.arg2);
    out.U32(flags);
    WriteEnum(out, sourceBlend);
    WriteEnum(out, destBlend);
}
