#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/gfx/Device.h"

#include <array>
#include <optional>

struct UVRect
{
    float left = 0;
    float top = 0;
    float right = 1;
    float bottom = 1;

    bool operator==(const UVRect&) const = default;
};

// Top left, top right, bottom right, bottom left.
using CornerColors = std::array<Color, 4>;

// Sets the device up for flat, blended drawing, and puts it back. Inside another one it costs nothing.
class UIDrawState
{
public:
    UIDrawState();
    ~UIDrawState();
    UIDrawState(const UIDrawState&) = delete;
    UIDrawState& operator=(const UIDrawState&) = delete;

private:
    static inline int s_depth = 0;
    std::optional<gfx::StateScope> m_scope;
};

// Narrows drawing to a rectangle, within whatever it is limited to already.
class UIClipScope
{
public:
    explicit UIClipScope(const Rect& clip);
    ~UIClipScope();
    UIClipScope(const UIClipScope&) = delete;
    UIClipScope& operator=(const UIClipScope&) = delete;

    bool IsEmpty() const { return m_empty; }

private:
    std::optional<Rect> m_outer;
    bool m_empty = true;
};

// Without a texture the quad is filled with the colours. Without a device nothing happens.
void DrawUIQuad(const gfx::Texture* texture, const Rect& area, const UVRect& uv, const CornerColors& colors);
inline void DrawUIQuad(const gfx::Texture* texture, const Rect& area, const UVRect& uv, Color color)
{
    DrawUIQuad(texture, area, uv, CornerColors{color, color, color, color});
}

// Draws the picture's edges, whose widths `border` gives in texels, unscaled, and stretches the rest.
void DrawUIFrame(const gfx::Texture& texture, const Rect& area, const UVRect& uv, const Rect& border,
                 const CornerColors& colors);
