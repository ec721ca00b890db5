/*
 * Checks text from its measures through line breaking to the pixels drawn. Measuring and wrapping
 * need no window, while the drawing tests render into a small offscreen target and look at the
 * pixels that are not black. Korean literals are converted from UTF-8 to CP949 first, and expected
 * widths are measured with the font itself, so the tables do not depend on exact glyph sizes.
 */
#include "base/CodePage.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestEngine.h"
#include "ui/GlyphAtlas.h"
#include "ui/J8UIString.h"
#include "ui/TextWrap.h"
#include "ui/UITextLabel.h"

#include <gmock/gmock.h>

using cp949::FromUtf8;
using testing::ElementsAre;

namespace
{

std::string Joined(const std::vector<std::string_view>& lines)
{
    // The brackets make empty lines and trailing spaces visible: one empty line gives "<>", no
    // line at all gives "".
    std::string joined;
    for (const std::string_view line : lines)
        joined += "<" + cp949::ToUtf8(line) + ">";
    return joined;
}

int WidthOf(std::string_view utf8)
{
    return DFont::Shared().GetTextWidth(FromUtf8(utf8));
}

class TextDrawing : public testing::Test
{
protected:
    static constexpr Size kScreen{200, 100};

    platform::Image Picture(CJ8UIBase& control, float depth = 1)
    {
        m_device.Clear({.color = kBlack, .depth = depth});
        control.Render();
        return m_device.ReadBackBuffer();
    }

    // The smallest rectangle round all that is not black.
    Rect Ink(CJ8UIBase& control, float depth = 1)
    {
        const platform::Image image = Picture(control, depth);
        // Starts inside out, so the first lit pixel sets all four sides: one at (3, 4) gives {3,
        // 4, 4, 5}. With none lit, right stays left of left, which counts as empty.
        Rect ink{kScreen.width, kScreen.height, 0, 0};
        for (int y = 0; y < kScreen.height; ++y)
            for (int x = 0; x < kScreen.width; ++x)
                if (image.At(x, y) != kBlack)
                    ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), y + 1};
        return ink;
    }

    TestEngine m_engine{platform::WindowKind::Offscreen, kScreen};
    gfx::Device& m_device = m_engine.Device();
};

}  // namespace

TEST(Font, MeasuresWithoutAWindow)
{
    const DFont& font = DFont::Shared();
    Size size;
    // A Hangul character takes two bytes in CP949, so 3 bytes are one and a half, and just the
    // first is measured.
    ASSERT_TRUE(font.GetTextExtent(FromUtf8("가나"), 3, size));
    EXPECT_EQ(size, (Size{WidthOf("가"), font.GetLineHeight()})) << "half a character is not measured";
    EXPECT_NEAR(size.width, 12, 1);
    EXPECT_GT(DFont::Get({}, 13).GetLineHeight(), size.height);
    EXPECT_EQ(&DFont::Get(g_strUIFontFace, 9), &font);

    EXPECT_GT(font.GetTextWidth("\xFF\xFF\xB0"), 0) << "invalid bytes show a replacement";
    EXPECT_EQ(font.GetTextWidth("a\tb"), font.GetTextWidth("a b"));
    EXPECT_EQ(DFont::Get("No such face", INT_MAX).GetHeight(), DFont::kMaxHeight);
}

TEST(TextWrap, BreaksOnWholeCharacters)
{
    // A final line break adds no empty line, and a character wider than the width still gets a
    // line of its own. With keepWords the break moves back to the last space, which stays on the
    // upper line even where it no longer fits; a word longer than the line is broken all the same.
    const struct
    {
        const char* text;
        int width;
        WrapRules rules;
        const char* lines;
    } cases[] = {
        {"", 50, {}, ""},
        {"가나다라마", WidthOf("가나"), {}, "<가나><다라><마>"},
        {"가나다", WidthOf("가나") - 1, {}, "<가><나><다>"},
        {"a\n\nb\n", 50, {}, "<a><><b>"},
        {"a|b\nc", 50, {.breaks = "|\n"}, "<a><b><c>"},
        {"가나", 1, {}, "<가><나>"},
        {"one two three", WidthOf("one two th"), {}, "<one two th><ree>"},
        {"one two three", WidthOf("one two th"), {.keepWords = true}, "<one two ><three>"},
        {"one two three", WidthOf("one two"), {.keepWords = true}, "<one two ><three>"},
        {"aaaaaa b", WidthOf("aaaa"), {.keepWords = true}, "<aaaa><aa b>"},
    };
    for (const auto& [text, width, rules, lines] : cases)
        EXPECT_EQ(Joined(BreakLines(DFont::Shared(), FromUtf8(text), width, rules)), lines) << text;

    // The byte 81 leads a double-byte character and takes the first A with it, so just the second
    // A separates. The literals are in pieces because A would otherwise be read as part of the hex
    // escape.
    EXPECT_THAT(SplitText("\x81"
                          "AAb",
                          "A"),
                ElementsAre("\x81"
                            "A",
                            "b"))
        << "a second byte separates nothing";
}

TEST(TextWrap, DropsWhatCannotBePlaced)
{
    const LogCapture log;
    // The Hangul character is wider than two i's. Unlike BreakLines, which gives it a line anyway,
    // WrapText stops there and drops the i behind it too.
    EXPECT_THAT(WrapText(DFont::Shared(), FromUtf8("i\n가i"), WidthOf("ii")), ElementsAre("i"));
    EXPECT_TRUE(log.Contains("너무 좁아서"));
}

TEST(UIString, WrapsAnewWhenItsSettingsChange)
{
    CJ8UIString text;
    text.SetString("one two three\nfour");
    EXPECT_EQ(text.GetLineCount(), 2);
    text.SetStyle(text_style::kWrap);
    text.SetSize(WidthOf("one two"), 10);
    EXPECT_EQ(text.GetLineCount(), 3);
    text.SetFontHeight(12);
    text.SetLineGap(5);
    EXPECT_EQ(text.GetTextSize().height, 4 * text.GetLineHeight() + 3 * 5);

    CJ8UIString copy;
    text.CopyTo(copy);
    EXPECT_EQ(copy.GetTextSize(), text.GetTextSize());
    text.AddStyle(text_style::kSingleLine);
    EXPECT_EQ(text.GetLineCount(), 1);
}

TEST_F(TextDrawing, AlignsWithinItsRegion)
{
    using namespace text_style;
    CJ8UIString text;
    text.SetString(FromUtf8("한글 Hg"));
    text.SetRegion({20, 10, 180, 90});
    const Rect atTopLeft = Ink(text);
    const Size size = text.GetTextSize();
    EXPECT_EQ(atTopLeft.Intersection(Rect::At({20, 10}, size)), atTopLeft);
    EXPECT_NEAR(atTopLeft.Width(), size.width, 3);

    // What the region of 160 by 80 leaves over: centring shifts by half of it, right and bottom by
    // all. Right wins when left is set as well.
    const Point room{160 - size.width, 80 - size.height};
    const std::pair<uint32_t, Point> cases[] = {
        {kLineCentre, {room.x / 2, room.y / 2}},
        {kRight | kBottom, room},
        {kLeft | kRight, {room.x, 0}},
    };
    for (const auto& [style, shift] : cases)
    {
        text.SetStyle(style);
        EXPECT_EQ(Ink(text), atTopLeft.Moved(shift)) << std::hex << style;
    }

    text.SetAlpha(0);
    EXPECT_TRUE(Ink(text).IsEmpty());
}

TEST_F(TextDrawing, UploadsAGlyphOnceAndMergesTexts)
{
    CJ8UIBase window;
    for (int row = 0; row < 5; ++row)
    {
        CJ8UIString& text = window.CreateChild<CJ8UIString>();
        text.SetString("listen");
        text.SetPos(0, row * 15);
    }
    Picture(window);

    // The letters of "silent" are those of "listen", so nothing new is uploaded although the
    // window has moved and faded.
    m_device.ResetStats();
    window.SetPos(30, 5);
    window.SetAlpha(128);
    window.CreateChild<CJ8UIString>().SetString("silent");
    Picture(window);
    EXPECT_EQ(m_device.Stats().textureUploads, 0u);
    EXPECT_EQ(m_device.Stats().driverDraws, 1u);
}

TEST_F(TextDrawing, OutlastsAFullAtlas)
{
    CJ8UIString text;
    text.SetString("before");
    text.SetColor(0xFFFF8000);
    const auto expected = Picture(text).pixels;

    GlyphAtlas& atlas = GlyphAtlas::For(m_device);
    const uint32_t generation = atlas.Generation();
    const Size block{GlyphAtlas::kSize.width, GlyphAtlas::kSize.height / 2};
    const std::vector<Color> white(static_cast<size_t>(block.width * block.height), kWhite);
    // Two halves would just fill the atlas, but the glyphs of the text already take room, so the
    // second one forces a new generation. The text must then place its glyphs anew.
    atlas.Add(block, white);
    atlas.Add(block, white);
    ASSERT_NE(atlas.Generation(), generation);
    EXPECT_TRUE(Picture(text).pixels == expected);
}

TEST_F(TextDrawing, ALabelStandsOnItsPointInTheWorld)
{
    m_device.SetView(Matrix44::LookAt({0, 0, 0}, {0, 0, 1}, {0, 1, 0}));
    m_device.SetProjection(Matrix44::Perspective(kPi / 2, 2, 1, 100));
    CUITextLabel label;
    label.SetString("Hg");
    label.AddStyle(text_style::kOutline);

    // With a 90 degree view and an aspect of 2, x is 10 / 10 / 2 = 0.5 and y is 5 / 10 = 0.5,
    // which on 200 by 100 pixels is the point (150, 25).
    label.PlaceInWorld({10, 5, 10});
    const Rect ink = Ink(label);
    EXPECT_NEAR(ink.Center().x, 150, 2);
    EXPECT_NEAR(ink.bottom, 25, 3);
    EXPECT_TRUE(Ink(label, 0.5f).IsEmpty()) << "nearer things hide it";

    // Behind the viewer, beyond the far plane at 100, and no position at all.
    for (const Vector3& unseen : {Vector3{0, 0, -10}, Vector3{0, 0, 500}, Vector3{NAN, 0, 10}})
    {
        label.PlaceInWorld(unseen);
        EXPECT_TRUE(Ink(label).IsEmpty());
    }
}
