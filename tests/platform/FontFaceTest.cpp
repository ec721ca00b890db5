/*
 * Rasterizes single characters and compares their coverage, one value per pixel, and their
 * metrics. Whatever name is asked for, the result is the standard face unless a font file was
 * registered under that name, so text can be drawn in any case. Glyph positions count downwards
 * from the top of the line, with the baseline at Ascent.
 */
#include "platform/FontFace.h"

#include "platform/Files.h"
#include "platform/FontLibrary.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

#include <numeric>

using namespace platform;

namespace
{

// The summed coverage tells a blank glyph from a drawn one and a bold one from a plain one.
int Ink(const Glyph& glyph)
{
    return std::accumulate(glyph.coverage.begin(), glyph.coverage.end(), 0);
}

TEST(FontFace, AnyNameGivesTheSameFaceWithHangulAndHanja)
{
    const FontFace standard;
    ASSERT_TRUE(standard.IsValid());
    // No font assigns a shape to the last code point, so this is the picture for a missing
    // character, which the real ones must differ from.
    const Glyph missing = standard.Rasterize(0x10FFFF);
    for (const char* name : {"SimSun", "Arial Black", "DejaVu Sans"})
    {
        const FontFace face({.face = name});
        for (const char32_t character : {U'g', U'가', U'뷁', U'漢'})
        {
            const Glyph glyph = face.Rasterize(character);
            EXPECT_GT(Ink(glyph), 0);
            EXPECT_NE(glyph.coverage, missing.coverage);
            EXPECT_EQ(glyph.coverage, standard.Rasterize(character).coverage);
            EXPECT_EQ(glyph.advance, face.Advance(character));
            EXPECT_GE(glyph.top, 0);
            EXPECT_LE(glyph.top + glyph.height, face.LineHeight());
        }
    }
    EXPECT_GT(standard.Rasterize(U' ').advance, 0);
    EXPECT_EQ(Ink(standard.Rasterize(U' ')), 0);
}

TEST(FontFace, SmallUprightStrokesLandOnWholePixels)
{
    const FontFace face;
    for (const char32_t character : {U'H', U'l'})
    {
        const Glyph glyph = face.Rasterize(character);
        EXPECT_EQ(glyph.top + glyph.height, face.Ascent());
        // Nearly empty or nearly full pixels mean that no stroke edge falls in the middle of a
        // pixel.
        EXPECT_THAT(glyph.coverage, testing::Each(testing::AnyOf(testing::Lt(32), testing::Gt(224))));
    }
}

TEST(FontFace, StylesAndOddSizes)
{
    const Glyph plain = FontFace({.face = "", .pixelHeight = 20}).Rasterize(U'H');
    EXPECT_GT(Ink(FontFace({.face = "", .pixelHeight = 20, .bold = true}).Rasterize(U'H')), Ink(plain));
    EXPECT_GT(FontFace({.face = "", .pixelHeight = 20, .italic = true}).Rasterize(U'H').width, plain.width);
    // Negative, zero and huge heights are accepted, with the glyph held to 256 pixels.
    for (const int height : {-5, 0, 1 << 30})
        EXPECT_LE(FontFace({.face = "", .pixelHeight = height}).Rasterize(U'가').height, 256);
}

TEST(FontFace, ARegisteredFileAnswersToItsName)
{
    const TempInstallation installation;
    // The bold standard font serves as the file, since a plain one could not be told from the
    // fallback.
    std::filesystem::copy_file(FontLibrary::Instance().Find("", true)->path,
                               installation.Folder() / "Notice.ttf");
    SaveFile("Broken.ttf", "no font");

    EXPECT_FALSE(RegisterFontFile("Missing.ttf"));
    EXPECT_FALSE(RegisterFontFile("Broken.ttf"));
    ASSERT_TRUE(RegisterFontFile(".\\notice.ttf"));
    EXPECT_EQ(FontFace({.face = "Notice"}).Rasterize(U'가').coverage,
              FontFace({.face = "", .bold = true}).Rasterize(U'가').coverage);
    EXPECT_TRUE(FontFace({.face = "Broken"}).IsValid());
}

}  // namespace
