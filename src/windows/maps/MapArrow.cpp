/*
 * Draws a coloured arrow over a translucent cone, both turned about one point. DrawMapArrow shapes
 * the arrow from its look, and DrawTurned scales, turns and draws each shape; the cone goes first
 * so that the arrow lies on top.
 */
#include "windows/maps/MapArrow.h"

#include "engine/core/CameraState.h"
#include "engine/core/ScreenDraw.h"
#include "world/characters/ModelEntity.h"

#include <cmath>

namespace
{
// In arrow sizes. Unturned, both shapes point down the screen.
struct Corner
{
    float x;
    float y;
    Color color;
};

constexpr float kArrowSize = 5.5f;
constexpr std::array<Corner, 3> kCone = {{{-4, 4, 0x03FF0000}, {0, -0.5f, 0x90FF0000}, {4, 4, 0x03FF0000}}};

template <size_t N>
void DrawTurned(const std::array<Corner, N>& shape, Vector2 centre, float angle)
{
    const float sine = std::sin(angle) * kArrowSize;
    const float cosine = std::cos(angle) * kArrowSize;
    std::array<gfx::ScreenVertex, N> vertices;
    // At angle 0 the tip {0, 1} lands 5.5 below the centre, at a quarter turn 5.5 to its left.
    for (size_t i = 0; i < N; ++i)
        vertices[i] = {.x = centre.x + shape[i].x * cosine - shape[i].y * sine,
                       .y = centre.y + shape[i].x * sine + shape[i].y * cosine,
                       .color = shape[i].color};
    DrawTriangles(vertices);
}
}  // namespace

void DrawMapArrow(Vector2 centre, float facing, float turn, const MapArrowLook& look)
{
    const Corner tip{0, 1, look.tip};
    const Corner back{0, -0.5f, look.back};
    const Corner right{look.wings, -look.wings, look.wingTips};
    const Corner left{-look.wings, -look.wings, look.wingTips};
    DrawTurned(kCone, centre, YawTowards(g_CameraState.lookAt - g_CameraState.eye) + turn);
    // Two triangles share the edge from tip to back. The second lists left before back, so both
    // wind the same way.
    DrawTurned(std::array{tip, back, right, tip, left, back}, centre, facing + turn);
}
