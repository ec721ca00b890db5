/*
 * Checks and reads bitmaps for guild emblems. Both functions rest on IsEmblem, and ReadEmblemFile
 * applies it again because the file may have changed since it was offered.
 */
#include "windows/community/EmblemFile.h"

#include "base/ByteReader.h"
#include "platform/Browse.h"

namespace
{
// Where a bitmap's headers say what it holds.
constexpr size_t kHeadersSize = 54;
constexpr size_t kPixelsOffsetAt = 10;
constexpr size_t kWidthAt = 18;
constexpr uint16_t kBitsPerPixel = 24;

constexpr size_t kLargestFile = 1 << 20;

// Given the file, or its headers.
bool IsEmblem(const std::optional<Bytes>& file)
{
    if (!file)
        return false;
    ByteReader in(*file);
    in.Seek(kWidthAt);
    const int32_t width = in.I32();
    const int32_t height = in.I32();
    // The number of planes stands between the height and the bits per pixel.
    in.Skip(sizeof(uint16_t));
    const uint16_t bits = in.U16();
    return !in.Failed() && width == GuildEmblem::kSize && height == GuildEmblem::kSize &&
           bits == kBitsPerPixel;
}
}  // namespace

bool IsEmblemFile(std::string_view path)
{
    return IsEmblem(platform::ReadBrowsedFile(path, kHeadersSize));
}

std::optional<GuildEmblem::Pixels> ReadEmblemFile(std::string_view path)
{
    const std::optional<Bytes> file = platform::ReadBrowsedFile(path, kLargestFile);
    if (!IsEmblem(file))
        return std::nullopt;
    ByteReader in(*file);
    in.Seek(kPixelsOffsetAt);
    in.Seek(in.U32());
    // A row takes 16 * 3 = 48 bytes, a multiple of four, so the bitmap has no padding and one read
    // takes all rows.
    const auto pixels = in.Read<GuildEmblem::Pixels>();
    return in.Failed() ? std::nullopt : std::optional(pixels);
}
