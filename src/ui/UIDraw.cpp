/*
 * Draws quads and stretchable frames in screen coordinates on the global device. Both draw
 * functions turn a rectangle into vertices and meet in DrawTriangles, which opens a UIDrawState
 * around its single draw call. Only the outermost UIDrawState touches the device, so a caller that
 * draws many quads can hold one open around them all. UIClipScope works apart from that, narrowing
 * the scissor rectangle and putting the former one back.
 */
#include "ui/UIDraw.h"

#include "engine/core/Device.h"
#include "engine/core/ScreenDraw.h"

#include <cmath>

namespace
{
constexpr std::array<uint16_t, 6> kQuadIndices = {0, 1, 2, 0, 2, 3};

constexpr size_t kFrameLines = 4;
// Nine cells of two triangles over a grid of 4 by 4 vertices, numbered row by row. Cell 4, the
// middle one, starts at vertex 1 * 4 + 1 = 5 and has the corners 5, 6, 10 and 9, in the same order
// round as a quad's.
constexpr auto kFrameIndices = [] {
    std::array<uint16_t, 9 * kQuadIndices.size()> indices{};
    size_t next = 0;
    for (size_t cell = 0; cell < 9; ++cell)
    {
        const size_t first = cell / 3 * kFrameLines + cell % 3;
        const size_t corners[] = {first, first + 1, first + kFrameLines + 1, first + kFrameLines};
        for (const uint16_t corner : kQuadIndices)
            indices[next++] = static_cast<uint16_t>(corners[corner]);
    }
    return indices;
}();

gfx::ScreenUvVertex Corner(int x, int y, float u, float v, Color color)
{
    return {ToScreenEdge(x), ToScreenEdge(y), 0, 1, color, {u, v}};
}

void DrawTriangles(const gfx::Texture* texture, gfx::VertexSpan vertices, std::span<const uint16_t> indices)
{
    const UIDrawState state;
    g_pD3DDevice->SetModulatedTexture(texture);
    g_pD3DDevice->DrawIndexed(gfx::Primitive::TriangleList, vertices, indices);
}

// The four lines that cut a frame along one axis.
struct FrameCuts
{
    std::array<int, kFrameLines> pixels;
    std::array<float, kFrameLines> coords;
};

// Cuts one axis at both ends and at the inner side of each border. When the borders do not fit,
// the two inner cuts meet: borders of 30 and 10 in a room of 20 meet at 20 * 30 / 40 = 15. The
// texture cuts stay where they are, so the borders are then squeezed, not cropped.
FrameCuts CutFrame(int start, int end, float uvStart, float uvEnd, int before, int after, int textureSize)
{
    // Takes the sign of the direction in which the texture runs, so that mirrored coordinates are
    // also cut inwards. A border of 8 in a texture of 64 gives 0.125 and 0.875 for 0 to 1, and
    // 0.875 and 0.125 for 1 to 0.
    const float texel = std::copysign(1.0f / static_cast<float>(textureSize), uvEnd - uvStart);
    FrameCuts cuts{{start, start + before, end - after, end},
                   {uvStart, uvStart + texel * static_cast<float>(before),
                    uvEnd - texel * static_cast<float>(after), uvEnd}};
    // Edges that do not fit share the room.
    if (before + after > end - start)
        cuts.pixels[1] = cuts.pixels[2] = start + (end - start) * before / (before + after);
    return cuts;
}
}  // namespace

UIDrawState::UIDrawState()
{
    // The depth is counted even without a device, because the destructor lowers it in any case.
    if (s_depth++ > 0 || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    // Must come before the states are set, since it is what puts the earlier ones back when this
    // object goes.
    m_scope.emplace(device);
    SetScreenStates(device);
    device.SetFilter(0, gfx::Filter::Linear);
    device.SetMipFilter(0, gfx::Filter::None);
}

UIDrawState::~UIDrawState()
{
    --s_depth;
}

UIClipScope::UIClipScope(const Rect& clip)
{
    if (!g_pD3DDevice)
        return;

    // A rectangle left over from a scissor test that is now off is no limit and is not remembered.
    if (const gfx::RenderState& state = g_pD3DDevice->State(); state.scissorTest)
        m_outer = state.scissor;
    const Rect area = m_outer ? clip.Intersection(*m_outer) : clip;
    m_empty = area.IsEmpty();
    // When nothing is left, the scissor is set to an empty rectangle, not switched off, which
    // would lift the limit altogether.
    g_pD3DDevice->SetScissor(m_empty ? Rect{} : area);
}

UIClipScope::~UIClipScope()
{
    if (!g_pD3DDevice)
        return;

    // Puts back what this scope found, so nested scopes have to end in the reverse order of their
    // start.
    if (m_outer)
        g_pD3DDevice->SetScissor(*m_outer);
    else
        g_pD3DDevice->DisableScissor();
}

void DrawUIQuad(const gfx::Texture* texture, const Rect& area, const UVRect& uv, const CornerColors& colors)
{
    if (!g_pD3DDevice || area.IsEmpty())
        return;

    const std::array corners = {
        Corner(area.left, area.top, uv.left, uv.top, colors[0]),
        Corner(area.right, area.top, uv.right, uv.top, colors[1]),
        Corner(area.right, area.bottom, uv.right, uv.bottom, colors[2]),
        Corner(area.left, area.bottom, uv.left, uv.bottom, colors[3]),
    };
    DrawTriangles(texture, corners, kQuadIndices);
}

void DrawUIFrame(const gfx::Texture& texture, const Rect& area, const UVRect& uv, const Rect& border,
                 const CornerColors& colors)
{
    if (!g_pD3DDevice || area.IsEmpty())
        return;

    // Borders are given in texels of the full-size picture, hence level 0.
    const Size size = texture.LevelSize(0);
    const FrameCuts x =
        CutFrame(area.left, area.right, uv.left, uv.right, border.left, border.right, size.width);
    const FrameCuts y =
        CutFrame(area.top, area.bottom, uv.top, uv.bottom, border.top, border.bottom, size.height);

    // Each corner of the frame takes the colour of that corner of the quad.
    constexpr size_t kCornerOf[2][2] = {{0, 1}, {3, 2}};
    std::array<gfx::ScreenUvVertex, kFrameLines * kFrameLines> grid;
    for (size_t row = 0; row < kFrameLines; ++row)
        for (size_t column = 0; column < kFrameLines; ++column)
            grid[row * kFrameLines + column] = Corner(x.pixels[column], y.pixels[row], x.coords[column],
                                                      y.coords[row], colors[kCornerOf[row / 2][column / 2]]);
    DrawTriangles(&texture, grid, kFrameIndices);
}
