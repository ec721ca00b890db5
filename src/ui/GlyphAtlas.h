#pragma once

#include "base/Color.h"
#include "base/Geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace gfx
{
class Device;
class Texture;
}  // namespace gfx

// The one texture that holds the glyphs of all fonts, so that texts drawn in a row make a single draw.
// When it is full, or the device is a new one, it starts a new generation with nothing in it.
class GlyphAtlas
{
public:
    static constexpr Size kSize{1024, 1024};

    static GlyphAtlas& For(gfx::Device& device);
    ~GlyphAtlas();

    // Where the picture went; empty when it has no pixels or can never fit.
    Rect Add(Size size, std::span<const Color> pixels);

    // Never 0.
    uint32_t Generation() const { return m_generation; }
    const gfx::Texture* GetTexture() const { return m_texture.get(); }

private:
    // A strip across the texture, filled from the left with pictures of about its height.
    struct Shelf
    {
        int top = 0;
        int height = 0;
        int used = 0;
    };

    GlyphAtlas();

    void StartGeneration();
    Shelf& ShelfFor(Size size);

    std::unique_ptr<gfx::Texture> m_texture;
    std::vector<Shelf> m_shelves;
    uint32_t m_generation = 0;
};
