/*
 * Decodes small BMP, TGA, PNG and JPEG files held in memory and compares the pixels, which are
 * 0xAARRGGBB with the top row first. Hand-written files pin down the byte layouts, while encoded
 * ones are read back, cut short or damaged. A file that can't be decoded in full gives no image at
 * all.
 */
#include "platform/Image.h"

#include "tests/support/Hex.h"

#include <gmock/gmock.h>

#include <algorithm>

using namespace platform;
using testing::ElementsAre;

namespace
{

constexpr uint32_t kRed = 0xFFFF0000;
constexpr uint32_t kGreen = 0xFF00FF00;
constexpr uint32_t kBlue = 0xFF0000FF;
constexpr uint32_t kFaint = 0x80102030;

// Two by two pixels each; the BMP and the first TGA store the bottom row first.
const char* const kBmp =
    "'BM' 46000000 00000000 36000000  28000000 02000000 02000000 0100 1800 00000000 10000000"
    "00000000 00000000 00000000 00000000  FF0000 0000FF 0000  0000FF 00FF00 0000";
const char* const kTga =
    "00 00 02 0000 0000 00 0000 0000 0200 0200 20 08  FF0000FF 30201080  0000FFFF 00FF00FF";
// This one starts with the top row: 81 repeats the next pixel twice, and 01 announces two separate
// pixels.
const char* const kPackedTga = "00 00 0A 0000 0000 00 0000 0000 0200 0200 18 20  81 0000FF  01 00FF00 FF0000";

std::vector<uint32_t> PixelsOf(const Bytes& file)
{
    // A failed decode yields the pixels of a default Image, so a comparison fails instead of
    // reading an empty optional.
    return DecodeImage(file).value_or(Image()).pixels;
}

TEST(Image, DecodesToArgbWithTheTopRowFirst)
{
    EXPECT_THAT(PixelsOf(Hex(kBmp)), ElementsAre(kRed, kGreen, kBlue, kRed));
    EXPECT_THAT(PixelsOf(Hex(kTga)), ElementsAre(kRed, kGreen, kBlue, kFaint));
    EXPECT_THAT(PixelsOf(Hex(kPackedTga)), ElementsAre(kRed, kRed, kGreen, kBlue));
}

TEST(Image, ReadsBackWhatItEncodes)
{
    Image image(32, 16, kRed);
    image.At(31, 0) = kFaint;
    EXPECT_EQ(PixelsOf(EncodePng(image)), image.pixels);

    const auto photo = DecodeImage(EncodeJpeg(image));
    ASSERT_TRUE(photo);
    EXPECT_EQ(photo->width, 32);
    // JPEG is lossy, so the mask ignores the low four bits of each colour. The point lies far from
    // the faint pixel, which would tint its surroundings.
    EXPECT_EQ(photo->At(2, 12) & 0xFFF0F0F0, 0xFFF00000);
}

TEST(Image, RefusesAFileThatIsCutShortAnywhere)
{
    const Image image(9, 9, kFaint);
    Bytes bmp = Hex(kBmp);
    bmp.resize(bmp.size() - 2);  // the last row's padding is not missed
    for (const Bytes& file : {bmp, Hex(kTga), Hex(kPackedTga), EncodePng(image), EncodeJpeg(image)})
    {
        ASSERT_TRUE(DecodeImage(file));
        for (size_t size = 0; size < file.size(); ++size)
            EXPECT_FALSE(DecodeImage(ByteSpan(file).first(size))) << size << " bytes of " << ToHex(file);
    }
}

TEST(Image, RefusesSenselessSizes)
{
    EXPECT_FALSE(DecodeImage(EncodePng(Image(kMaxImageSide + 1, 1))));
    // The header claims 65535 by 65535 pixels, with a single run as data; the next one has width
    // 0.
    EXPECT_FALSE(DecodeImage(Hex("00 00 0A 0000 0000 00 0000 0000 FFFF FFFF 18 20  FF 0000FF")));
    EXPECT_FALSE(DecodeImage(Hex("00 00 02 0000 0000 00 0000 0000 0000 0200 18 20  0000FF")));

    // A Huffman table that claims 4,080 codes.
    Bytes jpeg = EncodeJpeg(Image(8, 8));
    const Bytes marker = Hex("FFC4");
    // Skips the marker's two bytes, two of length and one table number, to reach the sixteen code
    // counts: 16 times 255 is 4,080.
    std::fill_n(std::search(jpeg.begin(), jpeg.end(), marker.begin(), marker.end()) + 5, 16, 0xFF);
    EXPECT_FALSE(DecodeImage(jpeg));
}

}  // namespace
