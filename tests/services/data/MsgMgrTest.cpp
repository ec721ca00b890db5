/*
 * Checks how messages are chosen, filled in and shown. Tests put rows into an emptied message
 * table, call CMsgMgr, and read back what reached a recording sink as short strings in call order.
 * Filling in the marks is tested separately on plain text. The string table is global and outlives
 * a test, so the fixture loads it again each time.
 */
#include "data/MsgMgr.h"

#include "base/Clock.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "tests/support/TempInstallation.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{

using testing::ElementsAre;

// Takes the place of the real display and writes each call down as one string, so a single list
// shows both content and order. Boxes and notices are tagged with the number of their style or
// kind, and chat lines with their colour in hex. The voices and classCode fields are inputs that a
// test may set before a call.
struct RecordingSink : MessageSink
{
    void ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer) override
    {
        shown.push_back(fmt::format("box {} {}", static_cast<int>(style), text));
        // Overwritten by each box, so an empty callback here means that the last box came without
        // one.
        answer = std::move(onAnswer);
    }
    void EndWaitingBox() override { shown.push_back("hide"); }
    void AddChatLine(const std::string& text, Color colour) override
    {
        shown.push_back(fmt::format("chat {:X} {}", colour, text));
    }
    // The colour is left out of the record, so no test here can notice a wrong colour on a notice.
    void ShowNotice(DisplayKind kind, const std::string& text, Color) override
    {
        shown.push_back(fmt::format("notice {} {}", static_cast<int>(kind), text));
    }
    void Trace(const std::string&) override {}
    void PlaySound(int32_t soundId, const Vector3*) override { sounds.push_back(soundId); }
    bool VoicesOn() const override { return voices; }
    int PlayerClassCode() const override { return classCode; }

    std::vector<std::string> shown;
    std::vector<int32_t> sounds;
    AnswerCallback answer;
    bool voices = true;
    int classCode = 53;
};

struct MsgMgr : testing::Test
{
    MsgMgr()
    {
        // Members are built before this body runs, so the sample installation is already in place
        // when the string table is read.
        g_StringTable.OpenFromFolder();
        tables.messages.Clear();
        messages.SetSink(&sink);
    }

    // Hands back the row so that a test can set further fields, such as colour or voiceSound, in
    // the same statement.
    MessageTableRow& AddMessage(int32_t id, DisplayKind kind, const std::string& text)
    {
        MessageTableRow& row = tables.messages.Add(id);
        row.kind = kind;
        row.text = text;
        return row;
    }

    TempInstallation installation{TempInstallation::Contents::Sample};
    CTableMgr tables;
    RecordingSink sink;
    CMsgMgr messages;
};

TEST_F(MsgMgr, PutsTheArgumentAtTheMarkOrInFront)
{
    // One argument fills one mark, and without a mark it goes in front: " left" with "Bo" gives
    // "Bo left". A default argument leaves the mark standing, while an empty string removes it.
    // The uint8_t 65 must print as a number and not as the letter A, and Minutes{125} is 2 x 60 +
    // 5. Percent signs and braces, in the text or the value, come through unchanged.
    const struct
    {
        const char* text;
        MessageArg arg;
        const char* expected;
    } cases[] = {
        {"keep []", {}, "keep []"},
        {"[] coins", -5, "-5 coins"},
        {"[ ] coins", int64_t{5000000000}, "5000000000 coins"},
        {"level []", uint8_t{65}, "level 65"},
        {"[] then [ ]", "x", "[] then x"},
        {"[Guild] [] and []", "Ann", "[Guild] Ann and []"},
        {" left", std::string("Bo"), "Bo left"},
        {"100%s []", "%n{}", "100%s %n{}"},
        {"([])", "", "()"},
        {"[] times", 1.5f, "1.5 times"},
        {"[]left", Minutes{125}, "2 h 5 min left"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.arg.PutInto(c.text), c.expected);
}

TEST(Placeholder, AValueCannotCaptureTheNextOne)
{
    // The first value is itself "[]"; a search that began again at the start would put "Bo" into
    // it.
    EXPECT_EQ(FillPlaceholders("[] beat []", {"[]", "Bo"}), "[] beat Bo");
    EXPECT_EQ(FillPlaceholders("[] of []", {"1"}), "1 of []");
    EXPECT_EQ(FillPlaceholders("[] only", {"1", "2", "3"}), "1 only");
    // This variant keeps the brackets and writes the value between them.
    EXPECT_EQ(FillAfterBrackets("[] for []?", {"[x", "5"}), "[[x] for [5]?");
    EXPECT_EQ(FillAfterBrackets("[] only", {"1", "2"}), "[1] only");
    // The mark with the space takes the first value although it stands second in the text.
    EXPECT_EQ(FillPlaceholders("[] for [ ]", {"cost", "name"}), "name for cost");
}

TEST_F(MsgMgr, ShowsAMessageWhereItsRowSays)
{
    AddMessage(1, DisplayKind::ChatLine, "plain");
    AddMessage(2, DisplayKind::ChatLine, "green").colour = 0xFF00FF00;
    AddMessage(3, DisplayKind::Box, "boxed");
    AddMessage(4, DisplayKind::Notice, "wide");
    AddMessage(5, DisplayKind::NoticeLine, "line");

    // Id 6 has no row, and its message is a box that names the number.
    for (int32_t id = 1; id <= 6; ++id)
        EXPECT_TRUE(messages.ShowMessage(id));
    // Row 1 has no colour of its own and turns red; row 2 keeps its green.
    messages.ShowWarning(1);
    messages.ShowWarning(2);
    // A colour passed by the caller wins over the row's green.
    messages.ShowMessage(2, {}, 0xFF0000FF);
    // Row 1 is a chat line, but the waiting style makes it a box, which HideWaitingWindow then
    // ends.
    messages.ShowMessage(1, {}, kMessageRed, BoxStyle::Waiting);
    messages.HideWaitingWindow();
    // Row 4 supplies only the place of display here; the text comes from the caller.
    messages.ShowMessageText(4, "own []", 7);
    messages.ShowString(DisplayKind::ChatLine, "ready []");

    EXPECT_THAT(sink.shown,
                ElementsAre("chat FFFFFFFF plain", "chat FF00FF00 green", "box 0 boxed", "notice 2 wide",
                            "notice 3 line", "box 0 error code : 6", "chat FFFF0000 plain",
                            "chat FF00FF00 green", "chat FF0000FF green", "box 1031 plain", "hide",
                            "notice 2 own 7", "chat FFFFFFFF ready []"));
}

TEST_F(MsgMgr, OnlyAQuestionThatWasAskedCanBeAnswered)
{
    AddMessage(1, DisplayKind::Box, "Throw it away?");
    const auto onAnswer = [](BoxAnswer) {};

    messages.ShowMessage(1, {}, kMessageRed, BoxStyle::OkCancel, onAnswer);
    EXPECT_TRUE(sink.answer);
    // Message 2 has no row, so the box shows an error code instead of a question. An OK there must
    // not count as consent, and the callback is dropped.
    messages.ShowMessage(2, {}, kMessageRed, BoxStyle::OkCancel, onAnswer);
    EXPECT_FALSE(sink.answer);
    messages.ShowMessage(2, {}, kMessageRed, BoxStyle::Ok, onAnswer);
    EXPECT_TRUE(sink.answer) << "what follows a plain OK, such as quitting, still happens";
}

TEST_F(MsgMgr, WithholdsSuccessAndWhatDoesNotConcernTheClass)
{
    // For class 50, message 702 is withheld and 701 is not; 710 still reaches class 52 and class
    // 0. The ids have no rows, so those that are shown arrive as error code boxes, which is enough
    // to tell them from silence.
    const struct
    {
        int32_t id;
        int classCode;
        bool shown;
    } cases[] = {{10, 53, false}, {702, 50, false}, {718, 71, false}, {701, 50, true},
                 {719, 61, true}, {710, 52, true},  {710, 0, true}};
    for (const auto& c : cases)
    {
        SCOPED_TRACE(fmt::format("message {}, class {}", c.id, c.classCode));
        sink.shown.clear();
        sink.classCode = c.classCode;
        EXPECT_EQ(messages.ShowMessage(c.id), c.shown);
        EXPECT_EQ(!sink.shown.empty(), c.shown);
    }
}

TEST_F(MsgMgr, ADelayedMessageShowsOnceUntilItsTime)
{
    DrivenClock clock;
    messages.SetDelay(1, TimePoint{5});
    EXPECT_TRUE(messages.ShowMessage(1));
    EXPECT_FALSE(messages.ShowMessage(1));
    EXPECT_TRUE(messages.ShowMessage(2));

    // Setting the delay again allows one more showing, even before the first delay has run out.
    messages.SetDelay(1, TimePoint{5});
    EXPECT_TRUE(messages.ShowMessage(1));
    clock.Advance(4.5);
    EXPECT_FALSE(messages.ShowMessage(1));
    // 4.5 + 0.5 lands exactly on 5, which already counts as past the delay; from then on repeats
    // are shown freely.
    clock.Advance(0.5);
    EXPECT_TRUE(messages.ShowMessage(1));
    EXPECT_TRUE(messages.ShowMessage(1));
}

TEST_F(MsgMgr, PlaysVoices)
{
    AddMessage(1, DisplayKind::ChatLine, "spoken").voiceSound = 77;
    AddMessage(2, DisplayKind::ChatLine, "silent");

    messages.ShowMessage(1);
    messages.ShowMessage(2);
    sink.voices = false;
    messages.ShowMessage(1);
    // Voices are still off here, yet the click is heard: the switch silences 77 but not 9000.
    messages.PlayClickSound();
    EXPECT_THAT(sink.sounds, ElementsAre(77, 9000));
}

TEST_F(MsgMgr, TheSampleNamesExactlyTheKnownClassGroups)
{
    // Code 29 must stay nameless even with this text in the table, so having a text is not enough
    // to make a group.
    g_StringTable.Add(20029).text = "not a group";
    std::vector<int> named;
    for (int code = -1; code < 256; ++code)
        if (!CMsgMgr::GetClassName(code).empty())
            named.push_back(code);
    EXPECT_THAT(named, ElementsAre(1, 2, 10, 11, 12, 13, 14, 20, 21, 22, 23, 24, 25, 26, 27, 28, 30, 31, 32,
                                   33, 34, 40, 41, 42, 43));
}

}  // namespace
