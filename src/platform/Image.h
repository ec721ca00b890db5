#pragma once

#include "base/Bytes.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace platform
{

constexpr int kMaxImageSide = 4096;

// ARGB words (0xAARRGGBB), top row first, no padding.
struct Image
{
    Image() = default;
    Image(int columns, int rows, uint32_t fill = 0)
        : width(columns), height(rows), pixels(static_cast<size_t>(columns) * rows, fill)
    {}

    uint32_t& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
    uint32_t At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }

    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;
};

// Reads BMP, TGA, JPEG or PNG, told apart by content; a picture without alpha comes out opaque.
// Nothing for a file that is damaged, cut short or larger than kMaxImageSide either way.
std::optional<Image> DecodeImage(ByteSpan file);

// Both give no bytes for an empty picture. JPEG drops the alpha.
Bytes EncodePng(const Image& image);
Bytes EncodeJpeg(const Image& image, int quality = 90);

}  // namespace platform
