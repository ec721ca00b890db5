/*
 * Converts picture files to ARGB words and back with the stb codecs. DecodeImage first has
 * IsSafeToDecode check the sizes stated in JPEG and TGA files, then lets the decoder pull bytes
 * through Feed, which notes a read past the end, and finally repacks the result. The encoders go
 * the other way: ToRgba reorders the pixels and AppendTo gathers the output.
 */
#include "platform/Image.h"

#include "base/ByteReader.h"

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <memory>
#include <numeric>

namespace platform
{
namespace
{

constexpr int kChannels = 4;
constexpr uint8_t kJpegMarker = 0xFF;

// The decoder takes zeros for whatever lies past the end of a file; feeding it by hand shows when it does.
struct Feed
{
    ByteSpan rest;
    bool ranOut = false;

    static int Read(void* self, char* out, int wanted)
    {
        Feed& feed = *static_cast<Feed*>(self);
        const size_t count = std::min(feed.rest.size(), static_cast<size_t>(wanted));
        // A short read is normal, as the decoder asks for whole blocks: with 10 bytes left and 128
        // wanted it gets 10. Only a read that finds nothing marks the file as cut short.
        feed.ranOut |= count == 0 && wanted > 0;
        std::copy_n(feed.rest.begin(), count, out);
        feed.rest = feed.rest.subspan(count);
        return static_cast<int>(count);
    }

    static void Skip(void* self, int count)
    {
        Feed& feed = *static_cast<Feed*>(self);
        feed.rest = feed.rest.subspan(std::min(feed.rest.size(), static_cast<size_t>(count)));
    }

    static int AtEnd(void* self) { return static_cast<Feed*>(self)->rest.empty(); }
};

bool HuffmanSegmentIsSound(ByteSpan segment)
{
    constexpr size_t kHeaderSize = 17;  // the table's id, then how many codes there are of each length
    constexpr size_t kMaxCodes = 256;
    while (segment.size() >= kHeaderSize)
    {
        // One segment may hold several tables in a row. Counts adding up to 12 make a table of 17
        // + 12 = 29 bytes, and the next must start right there.
        const size_t codes = std::accumulate(segment.begin() + 1, segment.begin() + kHeaderSize, size_t{0});
        if (codes > kMaxCodes || kHeaderSize + codes > segment.size())
            return false;
        segment = segment.subspan(kHeaderSize + codes);
    }
    return segment.empty();
}

// The decoder trusts the sizes of Huffman tables and would write past its own.
bool JpegIsSound(ByteSpan file)
{
    constexpr uint8_t kHuffmanTables = 0xC4;
    constexpr uint8_t kFirstRestart = 0xD0;
    constexpr uint8_t kEndOfImage = 0xD9;

    for (size_t at = 0; at + 1 < file.size();)
    {
        const uint8_t kind = file[at + 1];
        if (file[at] == kJpegMarker && kind == kEndOfImage)
            return true;
        // These bytes start no segment with a length: compressed data, stuffed zeros, fill bytes,
        // restarts and the start of the image. Moving by one byte finds the marker after a run of
        // 0xFF.
        if (file[at] != kJpegMarker || kind == 0 || kind == kJpegMarker ||
            (kind >= kFirstRestart && kind < kEndOfImage))
        {
            ++at;
            continue;
        }

        const ByteSpan segment = file.subspan(at + 2);
        // High byte first: 0x00 0x43 is 67, of which 65 are content, and the walk moves on by 2 +
        // 67.
        const size_t length = segment.size() < 2 ? 0 : segment[0] << 8 | segment[1];  // counts itself
        if (length < 2 || length > segment.size())
            return false;
        if (kind == kHuffmanTables && !HuffmanSegmentIsSound(segment.subspan(2, length - 2)))
            return false;
        at += 2 + length;
    }
    return false;
}

// Plain TGA rows are read in one go, and the decoder overlooks a short last one.
bool TgaIsSound(ByteSpan file)
{
    constexpr uint8_t kRunLengthBit = 8;

    ByteReader in(file);
    const size_t idLength = in.U8();
    in.Skip(1);
    const uint8_t type = in.U8();
    in.Skip(9);
    const size_t width = in.U16();
    const size_t height = in.U16();
    const size_t pixelBytes = (in.U8() + 7) / 8;
    in.Skip(1 + idLength);
    // A plain picture of 100 x 50 at 24 bits needs 15,000 bytes. Run-length data has no size known
    // beforehand, so a shortage there is left for Feed to notice.
    return !in.Failed() && ((type & kRunLengthBit) != 0 || width * height * pixelBytes <= in.Remaining());
}

bool IsSafeToDecode(ByteSpan file)
{
    if (file.size() < 2)
        return false;

    // TGA has no signature, but only there is the second byte 0 or 1.
    if (file[1] <= 1)
        return TgaIsSound(file);
    // BMP and PNG pass straight through; for them the check on Feed after decoding shows a short
    // file.
    return file[0] != kJpegMarker || JpegIsSound(file);
}

Bytes ToRgba(const Image& image)
{
    Bytes rgba;
    rgba.reserve(image.pixels.size() * kChannels);
    for (const uint32_t pixel : image.pixels)
    {
        // Red, green, blue, then alpha: 0x80112233 becomes 11 22 33 80.
        for (const int shift : {16, 8, 0, 24})
            rgba.push_back(static_cast<uint8_t>(pixel >> shift));
    }
    return rgba;
}

void AppendTo(void* file, void* data, int size)
{
    Bytes& bytes = *static_cast<Bytes*>(file);
    bytes.insert(bytes.end(), static_cast<uint8_t*>(data), static_cast<uint8_t*>(data) + size);
}

}  // namespace

std::optional<Image> DecodeImage(ByteSpan file)
{
    if (!IsSafeToDecode(file))
        return std::nullopt;

    const stbi_io_callbacks callbacks{Feed::Read, Feed::Skip, Feed::AtEnd};
    Feed feed{file};
    int width = 0;
    int height = 0;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> rgba(
        stbi_load_from_callbacks(&callbacks, &feed, &width, &height, nullptr, kChannels), stbi_image_free);
    // The decoder can return a picture even after running out of data, so its success alone is not
    // enough.
    if (!rgba || feed.ranOut || width <= 0 || height <= 0)
        return std::nullopt;

    Image image(width, height);
    const stbi_uc* in = rgba.get();
    for (uint32_t& pixel : image.pixels)
    {
        // Alpha is widened before the shift, since 128 or more moved up by 24 bits would not fit
        // an int.
        pixel = static_cast<uint32_t>(in[3]) << 24 | in[0] << 16 | in[1] << 8 | in[2];
        in += kChannels;
    }
    return image;
}

Bytes EncodePng(const Image& image)
{
    Bytes file;
    // The temporary from ToRgba lives until the call returns. The final 0 is the stride, meaning
    // rows without gaps.
    if (!image.pixels.empty())
        stbi_write_png_to_func(AppendTo, &file, image.width, image.height, kChannels, ToRgba(image).data(),
                               0);
    return file;
}

Bytes EncodeJpeg(const Image& image, int quality)
{
    Bytes file;
    if (!image.pixels.empty())
        stbi_write_jpg_to_func(AppendTo, &file, image.width, image.height, kChannels, ToRgba(image).data(),
                               quality);
    return file;
}

}  // namespace platform
