/*
 * Clips the viewport and scissor to the back buffer, and converts between primitives and the
 * elements they take; for a known primitive, PrimitiveCount undoes ElementCount.
 */
#include "platform/gfx/RenderState.h"

#include <algorithm>

namespace gfx
{

Rect DrawableArea(const RenderState& state, Size backBuffer)
{
    const Viewport& view = state.viewport;
    // Edges are summed in 64 bits, so x + width cannot overflow. With x = -10 and a width of 100,
    // the area runs from 0 to 90.
    const auto clamp = [](int64_t edge, int limit) {
        return static_cast<int>(std::clamp<int64_t>(edge, 0, limit));
    };
    Rect area{clamp(view.x, backBuffer.width), clamp(view.y, backBuffer.height),
              clamp(int64_t{view.x} + view.width, backBuffer.width),
              clamp(int64_t{view.y} + view.height, backBuffer.height)};
    if (state.scissorTest)
        area = area.Intersection(state.scissor);
    return area.IsEmpty() ? Rect{} : area;
}

size_t ElementCount(Primitive primitive, size_t primitives)
{
    // Strips and fans would otherwise ask for 1 or 2 elements to draw nothing.
    if (primitives == 0)
        return 0;

    switch (primitive)
    {
    case Primitive::PointList: return primitives;
    case Primitive::LineList: return primitives * 2;
    case Primitive::LineStrip: return primitives + 1;
    case Primitive::TriangleList: return primitives * 3;
    case Primitive::TriangleStrip:
    case Primitive::TriangleFan: return primitives + 2;
    }
    return 0;
}

size_t PrimitiveCount(Primitive primitive, size_t elements)
{
    switch (primitive)
    {
    case Primitive::PointList: return elements;
    case Primitive::LineList: return elements / 2;
    // Checked first, because 0 - 1 would wrap to a huge size_t.
    case Primitive::LineStrip: return elements > 1 ? elements - 1 : 0;
    case Primitive::TriangleList: return elements / 3;
    case Primitive::TriangleStrip:
    case Primitive::TriangleFan: return elements > 2 ? elements - 2 : 0;
    }
    return 0;
}

}  // namespace gfx
