/*
 * Turns raw texture bytes into rows of Color. DecodePixels first works out, through UnitBytes and
 * UnitCount, how many bytes the image takes, and this one check covers the unchecked reads that
 * follow. Plain formats then go texel by texel through DecodeTexel, compressed ones block by block
 * through DecodeBlocks, which builds a small palette per block and, for DXT3 and DXT5, adds
 * separate alphas.
 */
#include "platform/gfx/PixelFormat.h"

#include <algorithm>
#include <array>

namespace gfx
{
namespace
{

constexpr int kBlockSide = 4;

using Block = std::array<Color, kBlockSide * kBlockSide>;

// Of one texel, or of one block of a compressed format.
size_t UnitBytes(PixelFormat format)
{
    switch (format)
    {
    case PixelFormat::A8R8G8B8:
    case PixelFormat::X8R8G8B8: return 4;
    case PixelFormat::R5G6B5:
    case PixelFormat::A1R5G5B5:
    case PixelFormat::A4R4G4B4: return 2;
    case PixelFormat::Dxt1: return 8;
    case PixelFormat::Dxt3:
    case PixelFormat::Dxt5: return 16;
    }
    // Reached by a number that has no name in the enum. IsKnown and DecodePixels take 0 as the
    // sign of an unknown format.
    return 0;
}

// A negative size counts as none. Blocks are rounded up: 5 texels take (5 + 3) / 4 = 2 blocks.
size_t UnitCount(PixelFormat format, int texels)
{
    const auto count = static_cast<size_t>(std::max(texels, 0));
    return IsCompressed(format) ? (count + kBlockSide - 1) / kBlockSide : count;
}

// Takes at most 8 bytes. Each is widened before the shift, which would otherwise run past an int
// from the fifth byte on.
uint64_t LittleEndian(const uint8_t* bytes, size_t count)
{
    uint64_t value = 0;
    for (size_t i = 0; i < count; ++i)
        value |= uint64_t{bytes[i]} << (8 * i);
    return value;
}

// A bit field stretched to 0..255.
uint32_t Channel(uint64_t word, size_t shift, int bits)
{
    const uint32_t highest = (1u << bits) - 1;
    // Adding half the divisor rounds to nearest: 16 of 31 gives (4080 + 15) / 31 = 132, and the
    // highest value gives exactly 255.
    return ((static_cast<uint32_t>(word >> shift) & highest) * 255 + highest / 2) / highest;
}

Color DecodeTexel(PixelFormat format, uint64_t word)
{
    switch (format)
    {
    case PixelFormat::X8R8G8B8: return WithAlpha(static_cast<Color>(word), 255);
    case PixelFormat::R5G6B5:
        return Argb(255, Channel(word, 11, 5), Channel(word, 5, 6), Channel(word, 0, 5));
    case PixelFormat::A1R5G5B5:
        return Argb(Channel(word, 15, 1), Channel(word, 10, 5), Channel(word, 5, 5), Channel(word, 0, 5));
    case PixelFormat::A4R4G4B4:
        return Argb(Channel(word, 12, 4), Channel(word, 8, 4), Channel(word, 4, 4), Channel(word, 0, 4));
    default: return static_cast<Color>(word);
    }
}

// The value `step` of `steps` along the way from one to the other.
uint32_t Between(uint32_t from, uint32_t to, uint32_t step, uint32_t steps)
{
    // Unsigned, so step must not exceed steps. Rounds down: a third of the way from 255 to 0 is
    // 510 / 3 = 170.
    return (from * (steps - step) + to * step) / steps;
}

Color ColorBetween(Color from, Color to, uint32_t step, uint32_t steps)
{
    const auto channel = [&](int shift) {
        return Between(from >> shift & 0xFF, to >> shift & 0xFF, step, steps);
    };
    return Argb(255, channel(16), channel(8), channel(0));
}

// Two end colours and two bits a texel. DXT1 marks a block with transparent texels by the order of the ends.
Block DecodeColors(const uint8_t* bytes, bool mayBeTransparent)
{
    const uint64_t first = LittleEndian(bytes, 2);
    const uint64_t second = LittleEndian(bytes + 2, 2);
    std::array<Color, 4> palette{DecodeTexel(PixelFormat::R5G6B5, first),
                                 DecodeTexel(PixelFormat::R5G6B5, second)};
    // The raw 16-bit words are compared, not the decoded colours. Equal ends also come here, where
    // entry 3 keeps its initial zero, transparent black.
    if (mayBeTransparent && first <= second)
    {
        palette[2] = ColorBetween(palette[0], palette[1], 1, 2);
    }
    else
    {
        palette[2] = ColorBetween(palette[0], palette[1], 1, 3);
        palette[3] = ColorBetween(palette[0], palette[1], 2, 3);
    }

    const uint64_t choices = LittleEndian(bytes + 4, 4);
    Block block;
    for (size_t i = 0; i < block.size(); ++i)
        block[i] = palette[choices >> (2 * i) & 3];
    return block;
}

// Two end values and three bits a texel; ends in rising order trade two steps for exact 0 and 255.
uint32_t InterpolatedAlpha(uint64_t alphaBlock, size_t texel)
{
    const uint32_t first = alphaBlock & 0xFF;
    const uint32_t second = alphaBlock >> 8 & 0xFF;
    const uint32_t choice = alphaBlock >> (16 + 3 * texel) & 7;
    if (choice < 2)
        return choice == 0 ? first : second;
    // Choices 2 to 7 lie between the ends: for 200 and 60, choice 2 gives (200 * 6 + 60) / 7 =
    // 180.
    if (first > second)
        return Between(first, second, choice - 1, 7);
    if (choice >= 6)
        return choice == 6 ? 0 : 255;
    return Between(first, second, choice - 1, 5);
}

Block DecodeBlock(PixelFormat format, const uint8_t* bytes)
{
    if (format == PixelFormat::Dxt1)
        return DecodeColors(bytes, true);

    // The alphas fill the first 8 bytes, the colours the last 8. With alpha stored apart, the
    // order of the end colours means nothing here.
    const uint64_t alphas = LittleEndian(bytes, 8);
    Block block = DecodeColors(bytes + 8, false);
    for (size_t i = 0; i < block.size(); ++i)
    {
        const uint32_t alpha =
            format == PixelFormat::Dxt3 ? Channel(alphas, 4 * i, 4) : InterpolatedAlpha(alphas, i);
        block[i] = WithAlpha(block[i], alpha);
    }
    return block;
}

void DecodeBlocks(PixelFormat format, Size size, const uint8_t* bytes, Color* pixels)
{
    for (int top = 0; top < size.height; top += kBlockSide)
    {
        for (int left = 0; left < size.width; left += kBlockSide, bytes += UnitBytes(format))
        {
            const Block block = DecodeBlock(format, bytes);
            // Blocks are stored whole even where they stick out of the image. At a width of 6, the
            // second block gives only 2 columns.
            const int columns = std::min(kBlockSide, size.width - left);
            const int rows = std::min(kBlockSide, size.height - top);
            for (int row = 0; row < rows; ++row)
                std::copy_n(&block[row * kBlockSide], columns,
                            pixels + size_t(top + row) * size.width + left);
        }
    }
}

}  // namespace

bool IsKnown(PixelFormat format)
{
    return UnitBytes(format) != 0;
}

bool IsCompressed(PixelFormat format)
{
    return format == PixelFormat::Dxt1 || format == PixelFormat::Dxt3 || format == PixelFormat::Dxt5;
}

size_t RowPitch(PixelFormat format, int width)
{
    return UnitCount(format, width) * UnitBytes(format);
}

// A 6x6 DXT1 image has 2 rows of 2 blocks with 8 bytes each: 16 * 2 = 32 bytes.
size_t ImageBytes(PixelFormat format, Size size)
{
    return RowPitch(format, size.width) * UnitCount(format, size.height);
}

std::vector<Color> DecodePixels(PixelFormat format, Size size, std::span<const uint8_t> bytes)
{
    const size_t needed = ImageBytes(format, size);
    // Zero covers unknown formats and empty or negative sizes, so the sizes used below are
    // positive. Surplus bytes are ignored.
    if (needed == 0 || bytes.size() < needed)
        return {};

    std::vector<Color> pixels(static_cast<size_t>(size.width) * size.height);
    if (IsCompressed(format))
    {
        DecodeBlocks(format, size, bytes.data(), pixels.data());
        return pixels;
    }

    const size_t texelBytes = UnitBytes(format);
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = DecodeTexel(format, LittleEndian(&bytes[i * texelBytes], texelBytes));
    return pixels;
}

}  // namespace gfx
