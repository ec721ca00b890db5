#pragma once

#include "base/Color.h"
#include "base/Geometry.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace gfx
{

// Texels are little-endian words with the channels in the order of the name, highest bits first.
enum class PixelFormat : uint8_t
{
    A8R8G8B8,
    X8R8G8B8,
    R5G6B5,
    A1R5G5B5,
    A4R4G4B4,
    Dxt1,
    Dxt3,
    Dxt5,
};

bool IsKnown(PixelFormat format);
bool IsCompressed(PixelFormat format);

// Bytes from one row of texels to the next, or from one row of 4x4 blocks to the next.
size_t RowPitch(PixelFormat format, int width);
size_t ImageBytes(PixelFormat format, Size size);

// Rows from the top. Empty when `bytes` is shorter than such an image.
std::vector<Color> DecodePixels(PixelFormat format, Size size, std::span<const uint8_t> bytes);

}  // namespace gfx
