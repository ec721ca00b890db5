#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/gfx/Vertex.h"

#include <span>

namespace gfx
{
class Device;
class Texture;
}  // namespace gfx

// Where a pixel's left or top edge lies: its centre is on the whole number.
constexpr float ToScreenEdge(int pixel)
{
    return static_cast<float>(pixel) - 0.5f;
}

// Sets the device up for screen-space drawing: alpha blended, the texture (if any) times the vertex
// colour, and no depth, fog, lighting or culling. The caller holds a state scope.
void SetScreenStates(gfx::Device& device, const gfx::Texture* texture = nullptr);

// These leave the device's states as they were, and do nothing without a device. A rectangle's right
// and bottom edges lie just outside it.
void DrawFilledRect(const Rect& area, Color color);
void DrawTexturedRect(const Rect& area, const gfx::Texture* texture, Color color);
// One pixel wide, on the rectangle's outermost pixels.
void DrawRectOutline(const Rect& area, Color color);
// Three corners to a triangle.
void DrawTriangles(std::span<const gfx::ScreenVertex> corners);
void DrawScreenPoints(std::span<const gfx::ScreenVertex> points, float size);
