/*
 * Writes an image as a texture record, on request followed by ever smaller copies, each averaged
 * from the one before, down to a single pixel.
 */
#include "sandbox/builder/TextureRecord.h"

#include "platform/gfx/PixelFormat.h"

namespace
{
platform::Image Halve(const platform::Image& image)
{
    platform::Image half(std::max(1, image.width / 2), std::max(1, image.height / 2));
    for (int y = 0; y < half.height; ++y)
    {
        for (int x = 0; x < half.width; ++x)
        {
            ColorF sum;
            for (const Point p : {Point{0, 0}, {1, 0}, {0, 1}, {1, 1}})
            {
                // The limits matter where a side is one pixel long: that pixel is then counted
                // twice.
                sum = sum + ColorF::From(image.At(std::min(2 * x + p.x, image.width - 1),
                                                  std::min(2 * y + p.y, image.height - 1)));
            }
            half.At(x, y) = (sum * 0.25f).ToColor();
        }
    }
    return half;
}
}  // namespace

void WriteTextureRecord(ByteWriter& out, platform::Image image, bool withMipLevels)
{
    const auto longestSide = static_cast<unsigned>(std::max(image.width, image.height));
    // A longest side of 256 gives 9 levels, 256 down to 1; 1 gives a single level.
    const int levels = withMipLevels ? static_cast<int>(std::bit_width(longestSide)) : 1;

    out.Text32("").I32(image.width).I32(image.height);
    out.I32(static_cast<int32_t>(gfx::PixelFormat::A8R8G8B8)).I32(levels).Array(image.pixels);
    for (int level = 1; level < levels; ++level)
    {
        image = Halve(image);
        out.Array(image.pixels);
    }
}
