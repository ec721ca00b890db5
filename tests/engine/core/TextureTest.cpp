/*
 * Tests textures from their records and from picture files. Loading keeps the pixels in memory,
 * and the device texture is made when it is first asked for while an engine exists. Decoded pixels
 * are compared as 0xAARRGGBB values. The picture test calls ImageMagick's convert through the
 * shell, so that program must be installed.
 */
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/Files.h"
#include "tests/engine/core/Records.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <cstdlib>

using testing::ElementsAre;

namespace
{
TEST(Texture, RecordsLoadBackToBackAndReachTheDeviceOnFirstUse)
{
    // The second record is 4 by 4 pixels in a single compressed block. Its first colour is F800,
    // pure red in 5-6-5 bits, and its indices are all zero and pick that colour for each pixel.
    const Bytes bytes = Hex(std::string(records::kTexture) +
                            "00000000 04000000 04000000 05000000 01000000  00F8 0000 00000000");
    LoadContext file(bytes);
    J8Texture first, second;
    ASSERT_TRUE(first.LoadTexture(file));
    ASSERT_TRUE(second.LoadTexture(file));
    // Each load must take exactly its own record, or the next one would start at the wrong byte.
    EXPECT_TRUE(file.AtEnd());
    EXPECT_FALSE(first.Get());

    // The engine is made after loading on purpose: Get returned nothing before, and now creates
    // the texture from the stored pixels.
    TestEngine engine;
    ASSERT_TRUE(first.Get());
    EXPECT_THAT(first.Get()->Decode(0), ElementsAre(0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0x80000000));
    EXPECT_THAT(second.Get()->Decode(0), testing::Each(0xFFFF0000));

    size_t pitch = 0;
    std::span<uint8_t> bits;
    // The record holds levels 0 and 1, so level 2 is refused.
    EXPECT_FALSE(first.LockLevel(pitch, bits, 2));
    ASSERT_TRUE(first.LockLevel(pitch, bits, 1));
    EXPECT_EQ(pitch, 4u);
    // The lowest byte of a pixel is blue, so the decoded value ends in 41.
    bits[0] = 0x41;
    // One lock is still open, and a second is refused even for another level. It succeeds after
    // the unlock.
    EXPECT_FALSE(first.LockLevel(pitch, bits, 0, true));
    first.UnlockLevel();
    EXPECT_TRUE(first.LockLevel(pitch, bits, 0, true));
    EXPECT_THAT(first.Get()->Decode(1), ElementsAre(0xFF404041));
}

TEST(Texture, AMissingOrDamagedFileIsOnlyLogged)
{
    TempInstallation installation;
    LogCapture log;
    platform::SaveFile("short.dxt", Hex("00000000 02000000"));
    platform::SaveFile("short.bmp", Hex("'BM' 00"));

    for (const std::string name : {"missing.dxt", "short.dxt", "short.bmp"})
    {
        // Clearing the log for each name lets the check below demand exactly one line per failure.
        log.Clear();
        EXPECT_FALSE(CJ8Mng<J8Texture>::Of(ResourceSet::Zone).GetOrLoad(name));
        EXPECT_THAT(log.Lines(), ElementsAre("J8Texture - Failed to load texture(" + name + ")"));
    }
}

TEST(Texture, PicturesWrittenByImageMagickHaveTheRightPixels)
{
    TempInstallation installation;
    TestEngine engine;
    // Three wide, so that the rows of a BMP need padding.
    platform::SaveFile("source.rgba", Hex("FF0000FF 00FF00FF 0000FFFF  10203080 FFFFFFFF 000000FF"));

    struct Case
    {
        std::string options;
        std::string coder;
        Color faintPixel;
    };
    // The fourth source pixel has alpha 80. Cases with alpha off must yield FF there and the
    // others must keep 80. The last case stores its rows from the bottom up, and its picture must
    // still come out the same way up.
    const Case cases[] = {
        {"-alpha off -type TrueColor", "BMP3", 0xFF102030},
        {"-alpha off -type Palette -compress None", "BMP3", 0xFF102030},
        {"-type TrueColorAlpha", "BMP", 0x80102030},
        {"-alpha off -type TrueColor -orient top-left", "TGA", 0xFF102030},
        {"-type TrueColorAlpha -orient top-left", "TGA", 0x80102030},
        {"-type TrueColorAlpha -compress RLE -orient top-left", "TGA", 0x80102030},
        {"-type TrueColorAlpha -flip -orient bottom-left", "TGA", 0x80102030},
    };
    int number = 0;
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.coder + " " + c.options);
        // The extension is the coder cut to three letters, so BMP3 also gives a .BMP file. The
        // number keeps the cases from overwriting each other's pictures.
        const std::string name = fmt::format("Picture{}.{}", ++number, c.coder.substr(0, 3));
        const std::string command = fmt::format("cd '{}' && convert -size 3x2 -depth 8 source.rgba {} {}:{}",
                                                installation.Folder().string(), c.options, c.coder, name);
        ASSERT_EQ(std::system(command.c_str()), 0);

        J8Texture texture;
        ASSERT_TRUE(texture.LoadFromFile(name));
        EXPECT_EQ(texture.GetSize(), (Size{3, 2}));
        EXPECT_THAT(texture.Get()->Decode(),
                    ElementsAre(0xFFFF0000, 0xFF00FF00, 0xFF0000FF, c.faintPixel, 0xFFFFFFFF, 0xFF000000));
    }
}
}  // namespace
