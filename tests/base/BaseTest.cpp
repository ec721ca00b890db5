/*
 * Tests the basic helpers for bytes, code page 949, the log, time and random numbers. The texts in
 * that code page are written as escaped bytes, and those in UTF-8 as plain literals. The clock and
 * the random numbers are driven by the tests, so the results don't depend on when they run.
 */
#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "base/CodePage.h"
#include "base/Random.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Bytes, FieldsAreLittleEndian)
{
    // -2 is FEFFFFFF, and 1.5, which is 3FC00000, is stored as 0000C03F. Text32 puts a length of
    // four bytes before the text; FixedText fills up with zeros to its 3 bytes.
    const Bytes bytes = Hex("01 0302 FEFFFFFF 0000C03F 02000000 'hi' 'a' 0000");

    ByteWriter out;
    out.U8(1).U16(0x0203).I32(-2).F32(1.5f).Text32("hi").FixedText("a", 3);
    EXPECT_EQ(out.Data(), bytes);

    ByteReader in(bytes);
    EXPECT_EQ(in.U8(), 1);
    EXPECT_EQ(in.U16(), 0x0203);
    EXPECT_EQ(in.I32(), -2);
    EXPECT_EQ(in.FiniteF32(), 1.5f);
    EXPECT_EQ(in.Text32(), "hi");
    EXPECT_EQ(in.FixedText(3), "a");
    EXPECT_TRUE(in.AtEnd() && !in.Failed());
}

TEST(Bytes, ABadReadGivesNothingAndTheReaderStaysFailed)
{
    struct Case
    {
        const char* name;
        const char* bytes;
        bool (*gaveNothing)(ByteReader&);
    };
    // The count of 2^61 is chosen because times 8 bytes it is 2^64, which wraps to 0 and would
    // pass a plain check of the size. In the case with a limit both letters are there, but 2 is
    // more than 1.
    const Case cases[] = {
        {"past the end", "010203", [](ByteReader& in) { return in.U32() == 0; }},
        {"negative length", "FFFFFFFF 41", [](ByteReader& in) { return in.Text32().empty(); }},
        {"length over the limit", "02000000 'ab' 01", [](ByteReader& in) { return in.Text32(1).empty(); }},
        {"count that overflows", "01", [](ByteReader& in) { return in.Array<int64_t>(1LL << 61).empty(); }},
        {"not a number", "0000C07F 01", [](ByteReader& in) { return in.FiniteF32() == 0; }},
    };
    for (const Case& c : cases)
    {
        const Bytes bytes = Hex(c.bytes);
        ByteReader in(bytes);
        EXPECT_TRUE(c.gaveNothing(in)) << c.name;
        // There is a byte to read at the start, and in the first four cases it isn't 0, so the 0
        // comes from the failed state.
        in.Seek(0);
        EXPECT_EQ(in.U8(), 0) << c.name;
        EXPECT_TRUE(in.Failed()) << c.name;
    }
}

TEST(CodePage, ConvertsBothWaysAndSurvivesBadText)
{
    EXPECT_EQ(cp949::FromUtf8("a가갂"), "a\xB0\xA1\x81\x41");
    // What the code page lacks and what is not UTF-8 are left out.
    EXPECT_EQ(cp949::FromUtf8("a😀\xFF가"), "a\xB0\xA1");
    // The two bad bytes together give one replacement character, and so does a first byte without
    // its second.
    EXPECT_EQ(cp949::ToUtf8("a\xB0\xA1\xFF\xFFz\xB0"), "a가\uFFFDz\uFFFD");
    EXPECT_EQ(cp949::CodePoint("a\xB0\xA1", 1), U'가');
    EXPECT_EQ(cp949::CodePoint("\xB0"), cp949::kReplacement);
}

TEST(CodePage, StillConvertsWhileTheProgramEnds)
{
    const auto end = [] {
        // Static objects are destroyed in reverse order. This one is made before the conversion
        // below, so whatever that call creates on first use would be gone when the destructor
        // converts again. The exit code 1 reports a wrong result.
        static const struct LastWords
        {
            ~LastWords()
            {
                if (cp949::ToUtf8("\xB0\xA1") != "가")
                    std::_Exit(1);
            }
        } lastWords;
        cp949::ToUtf8("\xB0\xA1");
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST(CodePage, NeverSplitsOrFoldsAPair)
{
    // The second byte of the pair is the letter A.
    const std::string text = "X\x81\x41Y";
    EXPECT_EQ(cp949::ToLower(text), "x\x81\x41y");
    EXPECT_TRUE(cp949::EqualsNoCase(text, "x\x81\x41y"));
    EXPECT_FALSE(cp949::EqualsNoCase(text, "x\x81\x61y"));
    EXPECT_EQ(cp949::CharCount(text), 3u);
    EXPECT_EQ(cp949::PreviousChar(text, 3), 1u);

    // The pair takes up bytes 1 and 2, so a limit of 2 keeps just the X. A limit of 5 exceeds the
    // text and keeps all 4 bytes.
    const size_t kept[] = {0, 1, 1, 3, 4, 4};
    for (size_t limit = 0; limit < std::size(kept); ++limit)
        EXPECT_EQ(cp949::Cut(text, limit).size(), kept[limit]) << limit;
}

TEST(Log, MixesLiteralsWithCodePageText)
{
    LogCapture log;
    // The literal is UTF-8 and the argument code page text. Braces and percent signs in an
    // argument are not taken for a format.
    WriteLog("실패 {}", "\xB0\xA1{%n}");
    EXPECT_THAT(log.Lines(), ElementsAre("실패 가{%n}"));
}

TEST(Clock, ADrivenClockMovesOnlyWhenTold)
{
    DrivenClock clock;
    EXPECT_EQ(GetElapsedTime().Seconds(), 0);
    clock.Advance(0.25);
    // An hour in milliseconds, which moves the driven clock by 3600 seconds.
    Clock::Sleep(3'600'000);
    EXPECT_EQ(GetElapsedTime().Seconds(), 3600.25);
}

TEST(Random, FollowsItsScriptThenItsSeed)
{
    Random::Seed(7);
    const int first = Random::Next();
    Random::Seed(7);
    Random::Script({13, Random::kMax});
    // The scripted 13 gives 3, its remainder by 10, and kMax gives the top of the unit range.
    // Below(0) uses up no number, or the last line would not see the seed's first.
    EXPECT_EQ(Random::Below(10), 3);
    EXPECT_EQ(Random::Unit(), 1);
    EXPECT_EQ(Random::Below(0), 0);
    EXPECT_EQ(Random::Next(), first);
}
