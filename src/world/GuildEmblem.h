#pragma once

#include "base/Geometry.h"
#include "platform/gfx/Texture.h"

#include <array>
#include <cstdint>
#include <memory>

// A guild's mark as a texture, which is made when it is first needed.
class GuildEmblem
{
public:
    static constexpr int kSize = 16;
    // Blue, green and red of each pixel, the bottom row first.
    using Pixels = std::array<uint8_t, 3 * kSize * kSize>;

    // False for a mark on which nothing is drawn.
    bool Set(const Pixels& pixels);
    // Clear until a mark is set; null without a device. It holds the pixels last first, as costume decals
    // expect them.
    gfx::Texture* Texture();
    void Draw(const Rect& area) const;

private:
    std::unique_ptr<gfx::Texture> m_texture;
};
