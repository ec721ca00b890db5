#pragma once

#include "engine/core/CameraState.h"
#include "platform/gfx/Vertex.h"

#include <array>

// A triangle fan of four corners.
using FXQuad = std::array<gfx::ColorUvVertex, 4>;

// Clockwise from the top left, with the whole texture. `right` and `up` span the full width and height.
inline FXQuad MakeFXQuad(const Vector3& center, const Vector3& right, const Vector3& up, Color color)
{
    const Vector3 toTopRight = (up + right) * 0.5f;
    const Vector3 toTopLeft = (up - right) * 0.5f;
    return {{{center + toTopLeft, color, {0, 0}},
             {center + toTopRight, color, {1, 0}},
             {center - toTopLeft, color, {1, 1}},
             {center - toTopRight, color, {0, 1}}}};
}

// The eye's distance from the quad's plane; negative behind it.
inline float GetQuadDepthKey(const FXQuad& quad)
{
    const Vector3& corner = quad[2].position;
    const Vector3 normal = (quad[0].position - corner).Cross(quad[1].position - corner).Normalized();
    return normal.Dot(g_CameraState.eye - corner);
}
