/*
 * Sets the device up to draw one surface and reads and copies what a surface is made of. Apply
 * goes from blending and material to the first texture, then to a second stage that is either a
 * shine looked up by the normal or an overlay ruled by the material. An overlay's scroll offset is
 * kept in the surface and moves on with each Apply, by the frame's time.
 */
#include "engine/character/Surface.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/CameraState.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

using gfx::StageArg;
using gfx::StageOp;

namespace
{
// A second texture of this name is drawn as a shine, any other as an overlay. Names are compared
// in their normalized form, so this one must be spelled that way.
constexpr std::string_view kSpecularTexture = "character\\txtr\\specular.dxt";
constexpr float kScrollPerSecond = 0.5f;

void ApplyBlending(gfx::Device& device, uint32_t flags, bool translucent)
{
    if (translucent)
        device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    else if (flags & render_flag::kAlphaBlend)
        device.SetBlending(false);  // the alpha test cuts out what is transparent
    if (flags & render_flag::kNoFog)
        device.SetFog(false);
}

void ApplyFirstStage(gfx::Device& device, const gfx::Texture* texture, bool translucent)
{
    if (!texture)
    {
        device.SetTexture(0, nullptr);
        device.SetColorOp(0, StageOp::SelectArg1, StageArg::Diffuse);
        return;
    }
    device.SetModulatedTexture(texture);
    // The factor's alpha replaces the texture's own, so the whole surface fades evenly.
    if (translucent)
        device.SetAlphaOp(0, StageOp::SelectArg1, StageArg::Factor);
}

// The shine is looked up by the normal.
void ApplySpecular(gfx::Device& device)
{
    constexpr Matrix44 kSkew{{{1, 0, 0, 0}, {0.25f, 1, 0, 0}, {0, 0, 1, 0}, {0.5f, 0, 0, 1}}};
    Matrix44 cameraRotation = g_CameraState.inverseView;
    cameraRotation.SetPos({});

    device.SetAddress(1, gfx::Address::Clamp);
    device.SetColorOp(1, StageOp::ModulateAlphaAddColor, StageArg::Current, StageArg::Texture);
    device.SetAlphaOp(1, StageOp::Modulate, StageArg::Current, StageArg::Texture);
    device.SetTexCoords(1, gfx::TexCoords::CameraNormal);
    // With the position cleared, the transpose is the inverse of the camera's rotation. The skew
    // then takes x and y to u = x + y / 4 + 0.5 and v = y, so 0.2 and 0.4 give 0.8 and 0.4.
    device.SetTextureTransform(1, cameraRotation.Transposed() * kSkew);
}

float Scrolled(float offset)
{
    // Under wrapped addressing whole turns make no difference, so only the fraction is kept: 0.9
    // and 0.4 seconds give 1.1, which becomes 0.1.
    return std::fmod(offset + kScrollPerSecond * g_fFrameTime, 1.0f);
}
}  // namespace

void SurfaceMaterial::Read(ByteReader& in, bool withSecondStage)
{
    *this = {};
    DrawState::Read(in);
    // The reset above has left the second stage disabled and without scroll.
    if (!withSecondStage)
        return;

    secondStage = ReadCombiner(in);
    secondCoords = in.Read<Coords>();
    scroll = in.Finite<Vector2>();
}

J8Texture* Surface::SetSecondTexture(std::string_view fileName, ResourceSet set, uint32_t option)
{
    if (!secondTexture || secondTexture->GetFileName() != NormalizeFileName(fileName))
        secondTexture = CJ8Mng<J8Texture>::Of(set).GetOrLoad(fileName, option);
    return secondTexture.get();
}

void Surface::CopyTexturesTo(Surface& target, ResourceSet ownSet, ResourceSet targetSet) const
{
    target.texture = ResourceForCopy(texture, ownSet, targetSet);
    target.secondTexture = ResourceForCopy(secondTexture, ownSet, targetSet);
}

void Surface::Apply(gfx::Device& device, float opacity, bool allowSpecular)
{
    const bool translucent = opacity != 1;
    ApplyBlending(device, material.flags, translucent);

    gfx::Material colors = material.material;
    colors.diffuse.a = colors.ambient.a = colors.specular.a = opacity;
    device.SetMaterial(colors);
    if (translucent)
        device.SetTextureFactor(WithAlpha(0, ToInt<uint8_t>(opacity * 256)));

    const gfx::Texture* first = DeviceTextureOf(texture);
    ApplyFirstStage(device, first, translucent);

    // A second stage is only laid over a first texture, never over plain color.
    const gfx::Texture* second = first && secondTexture ? secondTexture->Get() : nullptr;
    if (!second)
        return;
    if (secondTexture->GetFileName() != kSpecularTexture)
        ApplyOverlay(device);
    else if (allowSpecular)
        ApplySpecular(device);
    else
        return;
    device.SetTexture(1, second);
}

void Surface::ApplyOverlay(gfx::Device& device)
{
    using Coords = SurfaceMaterial::Coords;

    device.SetAddress(1, gfx::Address::Wrap);
    device.SetColorOp(1, material.secondStage.op, material.secondStage.arg1, material.secondStage.arg2);
    if (material.secondCoords == Coords::Texture)
        device.SetTexCoords(1, gfx::TexCoords::Set0);
    else if (material.secondCoords == Coords::SphereMap)
        device.SetTexCoords(1, gfx::TexCoords::CameraReflection);

    if (material.scroll == Vector2{})
        return;
    // Once either part of the material's scroll is nonzero, both axes move, and at the fixed speed
    // rather than by its values.
    scrollOffset = {Scrolled(scrollOffset.x), Scrolled(scrollOffset.y)};
    Matrix44 shift;
    // The offset belongs in the row that is multiplied by 1. Direct3D puts that 1 after the last
    // coordinate: third for a texture's two, fourth for a reflection's three.
    const int row = material.secondCoords == Coords::Texture ? 2 : 3;
    shift.m[row][0] = scrollOffset.x;
    shift.m[row][1] = scrollOffset.y;
    device.SetTextureTransform(1, shift);
}

std::string ReadGeometryName(LoadContext& file, std::string_view kind, std::string_view fileName)
{
    constexpr size_t kStrangeLength = 1000;

    // Read without a limit, so that an overlong name is taken in whole and its length can be
    // judged here.
    std::string name = file.ReadName(ByteReader::kNoLimit);
    if (name.size() > kStrangeLength)
        WriteLog("strange {} : {}", kind, fileName);
    if (name.size() <= LoadContext::kMaxFileNameLength)
        return name;
    // The empty name alone would not tell the caller of an error, so the context is marked as
    // failed too.
    file.Fail();
    return {};
}
