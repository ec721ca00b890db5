/*
 * Draws rectangles, triangles and points in screen space on the global device. A call that reaches
 * the device first tests that there is one, then opens a state scope, sets the screen states and
 * issues a single draw. Plain rectangles go through the textured path with a null texture, and
 * outlines are put together from plain rectangles.
 */
#include "engine/core/ScreenDraw.h"

#include "engine/core/Device.h"
#include "platform/gfx/Device.h"

namespace
{
void DrawQuad(gfx::Device& device, const Rect& area, Color color)
{
    if (area.IsEmpty())
        return;

    // Both edges move back by half a pixel, so a rectangle from 10 to 12 spans 9.5 to 11.5 and
    // covers exactly the pixels 10 and 11.
    const auto corner = [color](int x, int y, Vector2 uv) {
        return gfx::ScreenUvVertex{.x = ToScreenEdge(x), .y = ToScreenEdge(y), .color = color, .uv = uv};
    };
    const gfx::ScreenUvVertex corners[] = {
        corner(area.left, area.top, {0, 0}),
        corner(area.right, area.top, {1, 0}),
        corner(area.right, area.bottom, {1, 1}),
        corner(area.left, area.bottom, {0, 1}),
    };
    device.Draw(gfx::Primitive::TriangleFan, corners);
}
}  // namespace

void SetScreenStates(gfx::Device& device, const gfx::Texture* texture)
{
    device.SetDepthTest(false);
    device.SetFog(false);
    device.SetLighting(false);
    device.SetCull(gfx::Cull::None);
    device.SetAlphaTest(false);
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetModulatedTexture(texture);
    device.SetTexCoords(0, gfx::TexCoords::Set0);
    device.DisableTextureTransform(0);
    device.SetAddress(0, gfx::Address::Clamp);
    // Stage 1 is switched off so that a second texture left by earlier drawing does not mix in.
    device.DisableStage(1);
}

void DrawFilledRect(const Rect& area, Color color)
{
    DrawTexturedRect(area, nullptr, color);
}

void DrawTexturedRect(const Rect& area, const gfx::Texture* texture, Color color)
{
    if (!g_pD3DDevice)
        return;
    // The scope has to be open before the states change, or they would outlast the call.
    gfx::StateScope scope(*g_pD3DDevice);
    SetScreenStates(*g_pD3DDevice, texture);
    DrawQuad(*g_pD3DDevice, area, color);
}

void DrawRectOutline(const Rect& area, Color color)
{
    // No pixel is drawn twice, so a translucent outline is even.
    const Rect inside = area.Shrunk(1);
    // A rectangle one or two pixels wide or high has no inside, so the whole of it is outline.
    if (inside.IsEmpty())
    {
        DrawFilledRect(area, color);
        return;
    }
    // The top and bottom strips take the corners, and the sides run only between them. For 0,0 to
    // 10,10 the inside is 1,1 to 9,9, so each side covers rows 1 to 8.
    DrawFilledRect({area.left, area.top, area.right, inside.top}, color);
    DrawFilledRect({area.left, inside.bottom, area.right, area.bottom}, color);
    DrawFilledRect({area.left, inside.top, inside.left, inside.bottom}, color);
    DrawFilledRect({inside.right, inside.top, area.right, inside.bottom}, color);
}

void DrawTriangles(std::span<const gfx::ScreenVertex> corners)
{
    if (!g_pD3DDevice)
        return;
    gfx::StateScope scope(*g_pD3DDevice);
    SetScreenStates(*g_pD3DDevice);
    g_pD3DDevice->Draw(gfx::Primitive::TriangleList, corners);
}

void DrawScreenPoints(std::span<const gfx::ScreenVertex> points, float size)
{
    if (!g_pD3DDevice)
        return;
    gfx::StateScope scope(*g_pD3DDevice);
    SetScreenStates(*g_pD3DDevice);
    g_pD3DDevice->SetPointSize(size);
    g_pD3DDevice->Draw(gfx::Primitive::PointList, points);
}
