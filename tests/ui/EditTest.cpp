/*
 * Drives one text field with platform events, as a player and an input method would, and checks
 * its text, caret, selection, focus and reported messages. Events are posted and pumped at once,
 * while Tick stands for a frame in which the rest of the game reads the keys. Many cases turn on
 * that gap: a key that the edit has used must not be latched for anyone else afterwards. Text is
 * kept in CP949, where a Hangul syllable takes two bytes, so lengths and caret positions count
 * bytes and not characters.
 */
#include "base/Clock.h"
#include "base/CodePage.h"
#include "platform/TextInput.h"
#include "tests/ui/ControlFixture.h"
#include "ui/J8UIEdit.h"

using cp949::FromUtf8;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

class UIEdit : public testing::Test
{
protected:
    UIEdit()
    {
        m_input.Init();
        m_edit.SetStyle(text_style::kLineLeft);
        m_edit.SetRegion({10, 10, 210, 30});
        m_edit.SetFocus();
    }

    void Send(platform::Event event)
    {
        platform::PostEvent(std::move(event));
        platform::PumpEvents();
    }
    void Type(std::string_view utf8) { Send(platform::TextEvent{FromUtf8(utf8)}); }
    void Compose(std::string_view utf8) { Send(platform::CompositionEvent{FromUtf8(utf8)}); }
    // Both edges of the key arrive before the one Tick, so the edit handles the key first and the
    // frame sees what is left of it.
    void Press(Key key)
    {
        Send(platform::KeyEvent{key, true});
        Send(platform::KeyEvent{key, false});
        m_input.Tick();
    }
    // Taking the messages empties the form's list, so each call gives only what has come since the
    // last one.
    std::vector<UIMessage> Reported()
    {
        std::vector<UIMessage> messages;
        for (const auto& [sender, message] : m_form.TakeMessages())
            messages.push_back(message);
        return messages;
    }
    std::string Text() const { return cp949::ToUtf8(m_edit.GetString()); }

    DrivenClock m_clock;
    CLocalInput m_input;
    RecordingWindow m_form;
    // The form owns the edit. It has to be declared first, since members are built in the order of
    // their declaration.
    CJ8UIEdit& m_edit = m_form.CreateChild<CJ8UIEdit>();
};

}  // namespace

TEST_F(UIEdit, EditsWholeCharacters)
{
    const struct
    {
        std::vector<Key> keys;
        const char* typed;
        const char* result;
    } cases[] = {
        {{Key::Backspace}, "", "a가"},
        {{Key::Left, Key::Backspace}, "b", "ab똠"},
        {{Key::Home, Key::Right, Key::Delete}, "", "a똠"},
        {{Key::Home, Key::Left, Key::Backspace}, "b", "ba가똠"},
        {{Key::Home, Key::End, Key::Right, Key::Delete}, "\tb\n", "a가똠b"},
        {{}, "나다", "a가똠나"},
        {{Key::Home}, "bc나", "bca가똠"},
    };
    // The sample takes 1 + 2 + 2 = 5 bytes, which leaves three. Typing "나다" therefore keeps the
    // first syllable, at 7 bytes, and drops the second, which would need 9.
    m_edit.SetMaxLength(8);
    for (const auto& [keys, typed, result] : cases)
    {
        m_edit.SetString(FromUtf8("a가똠"));  // the last one ends in the byte of a letter
        for (const Key key : keys)
            Press(key);
        Type(typed);
        EXPECT_EQ(Text(), result);
    }

    m_edit.SetString(FromUtf8("a가나"));
    // Byte 2 is the second half of "가", so the caret steps back to byte 1, where the syllable
    // starts.
    m_edit.SetCaret(2);
    EXPECT_EQ(m_edit.GetCaret(), 1u);
    // Four bytes would cut "나" in half, so the whole syllable goes and three bytes remain.
    m_edit.SetMaxLength(4);
    EXPECT_EQ(Text(), "a가");
}

TEST_F(UIEdit, SelectsCopiesAndPastes)
{
    // The modifier is held by events alone, and its release comes after the last key's Tick.
    const auto with = [this](Key modifier, std::initializer_list<Key> keys) {
        Send(platform::KeyEvent{modifier, true});
        for (const Key key : keys)
            Press(key);
        Send(platform::KeyEvent{modifier, false});
    };
    m_edit.SetMaxLength(8);
    m_edit.SetString(FromUtf8("a가bc"));
    with(Key::LeftShift, {Key::Left, Key::Left});
    with(Key::LeftCtrl, {Key::C});
    // Right drops the selection and leaves the caret at the end. The text then has 5 bytes: the
    // first paste of "bc" makes 7, and the second has room for "b" only.
    Press(Key::Right);
    with(Key::LeftCtrl, {Key::V, Key::V});
    EXPECT_EQ(Text(), "a가bcbcb") << "as far as there is room";

    with(Key::RightShift, {Key::Home});
    with(Key::LeftCtrl, {Key::X});
    EXPECT_EQ(Text(), "");
    Type("x");
    const Point end{200, 20}, beforeStart{2, 20};
    m_edit.MouseProc(mouse::kLeftPress | mouse::kLeftHeld, end, end);
    // The pointer is dragged past the left edge of the field, which must select back to the first
    // character.
    m_edit.MouseProc(mouse::kLeftHeld, beforeStart, end);
    EXPECT_EQ(m_edit.GetSelection(), "x");
    Type("y");
    EXPECT_EQ(Text(), "y");

    m_edit.AddStyle(text_style::kPassword);
    // The clipboard still holds the text cut above. Had C or X worked on the password, V would put
    // "y" back instead.
    with(Key::LeftCtrl, {Key::A, Key::C, Key::X, Key::V});
    EXPECT_EQ(Text(), "a가bcbcb") << "a password is never copied";

    m_edit.SetString("");
    // A line break or a tab inside the text becomes one space, and the break at the end is
    // dropped, because the field has a single line.
    platform::SetClipboardText("a\r\nb\tc\r\n");
    with(Key::LeftCtrl, {Key::V});
    EXPECT_EQ(Text(), "a b c");

    // The key has come up, which no frame has seen yet.
    Send(platform::KeyEvent{Key::LeftCtrl, true});
    // This frame records Ctrl as held, and no other Tick comes before V. An edit that asked the
    // frame for Ctrl would paste again, and the text would grow.
    m_input.Tick();
    m_edit.KillFocus();
    Send(platform::KeyEvent{Key::LeftCtrl, false});
    m_edit.SetFocus();
    Press(Key::V);
    EXPECT_EQ(Text(), "a b c");
}

// An input method that passes Enter on means it; one that only ends a composition with it keeps it.
TEST_F(UIEdit, AnEnterOrTabWaitsForTheSyllableThatItEnds)
{
    Compose("하");
    EXPECT_TRUE(CJ8UIEdit::IsComposing());
    EXPECT_EQ(Text(), "");
    EXPECT_GT(m_edit.GetTextSize().width, 0) << "but it is shown";
    // The Enter is held back while a syllable is open. An empty composition doesn't release it
    // yet; only the text that follows does, so a listener finds the finished syllable in the
    // field.
    Press(Key::Enter);
    Compose("");
    EXPECT_THAT(Reported(), IsEmpty());
    Type("한");
    EXPECT_FALSE(CJ8UIEdit::IsComposing());
    EXPECT_THAT(Reported(), ElementsAre(UIMessage::EditEnter));
    EXPECT_EQ(Text(), "한");
    EXPECT_FALSE(m_input.IsKeyLatched(Key::Enter));
    Compose("글");
    Press(Key::Tab);
    Type("글");
    EXPECT_THAT(Reported(), ElementsAre(UIMessage::EditTab));
    // Takes "글" out again, so the text is back to "한" for the last check.
    Press(Key::Backspace);

    // Escape only gives the composition up.
    Compose("하");
    Press(Key::Escape);
    Compose("");
    // The edit keeps the focus and stays silent whether Escape comes before the composition is
    // emptied or right after it.
    Press(Key::Escape);
    EXPECT_THAT(Reported(), IsEmpty());
    EXPECT_TRUE(m_edit.HasFocus());

    Compose("글");
    // Losing the focus commits the open syllable instead of dropping it.
    m_edit.KillFocus();
    EXPECT_EQ(Text(), "한글");
}

TEST_F(UIEdit, AClickFindsTheSyllableThatIsBeingComposed)
{
    Type("나");
    Compose("비");
    // The click commits "비" by itself, and the input method then sends the same text. That one
    // repeat is swallowed, while the next "비" is composed anew and counts.
    Send(platform::MouseButtonEvent{.down = true});
    EXPECT_EQ(Text(), "나비");
    Type("비");
    EXPECT_EQ(Text(), "나비") << "as the input method ends it too";
    Compose("비");
    Type("비");
    EXPECT_EQ(Text(), "나비비");
}

TEST_F(UIEdit, ReportsKeysAndHandsTheFocusOn)
{
    CJ8UIEdit& other = m_form.CreateChild<CJ8UIEdit>();
    // Each edit passes the focus to the other, so a Tab that reached both would end up back at the
    // first and "x" would land there.
    m_form.Listen(m_edit, UIMessage::EditTab, [&] { other.SetFocus(); });
    m_form.Listen(other, UIMessage::EditTab, [&] { m_edit.SetFocus(); });
    for (const Key key : {Key::Up, Key::Down, Key::KeypadEnter, Key::Tab})
        Press(key);
    Type("x");
    EXPECT_EQ(other.GetString(), "x");
    EXPECT_EQ(Text(), "");

    Press(Key::Escape);
    EXPECT_THAT(Reported(), ElementsAre(UIMessage::EditUp, UIMessage::EditDown, UIMessage::EditEnter,
                                        UIMessage::EditTab, UIMessage::EditEscape));
    EXPECT_EQ(g_pFocusedEdit, nullptr);
    EXPECT_FALSE(platform::IsTextInputActive());
    EXPECT_FALSE(m_input.IsKeyLatched(Key::Escape)) << "it would also close a window";
}

TEST_F(UIEdit, KeepsAnEnterThatComesUpAfterTheWindowHasClosed)
{
    // The edit has the focus when Enter goes down, so the release belongs to it too, although it
    // is hidden by then.
    Send(platform::KeyEvent{Key::Enter, true});
    m_input.Tick();
    m_edit.SetVisible(false);
    Send(platform::KeyEvent{Key::Enter, false});
    m_input.Tick();
    EXPECT_FALSE(m_input.IsKeyLatched(Key::Enter)) << "it would open the chat";

    Press(Key::Enter);
    EXPECT_TRUE(m_input.IsKeyLatched(Key::Enter));
}

TEST_F(UIEdit, KeepsWhatWasTypedInASlowFrame)
{
    for (const Key key : {Key::Backspace, Key::Backspace, Key::I})
        for (const bool down : {true, false})
            Send(platform::KeyEvent{key, down});
    m_edit.SetVisible(false);
    m_input.Tick();
    m_input.Tick();
    EXPECT_FALSE(m_input.IsKeyLatched(Key::I)) << "it would open the bag";

    Press(Key::I);
    EXPECT_TRUE(m_input.IsKeyLatched(Key::I));
}

TEST_F(UIEdit, LosesTheFocusWhenHiddenOrDeleted)
{
    m_edit.SetVisible(false);
    EXPECT_EQ(g_pFocusedEdit, nullptr);

    m_edit.SetVisible(true);
    m_edit.SetFocus();
    // Only the parent is hidden here, yet text sent now must not reach a field that can't be seen.
    m_form.SetVisible(false);
    Type("x");
    EXPECT_EQ(Text(), "");
    EXPECT_EQ(g_pFocusedEdit, nullptr);

    m_form.SetVisible(true);
    m_edit.SetFocus();
    // The edit is deleted inside its own event, so the global focus must be cleared with it.
    // m_edit refers to nothing usable after this.
    m_form.Listen(m_edit, UIMessage::EditEscape, [this] { m_form.DeleteChildren(); });
    Press(Key::Escape);
    EXPECT_EQ(g_pFocusedEdit, nullptr);
}

TEST_F(UIEdit, APasswordShowsOneAsteriskForEachCharacter)
{
    const DFont& font = m_edit.GetFont();
    m_edit.AddStyle(text_style::kPassword);
    Type("가W나");
    EXPECT_EQ(m_edit.GetTextSize().width, font.GetTextWidth("***"));

    m_edit.KillFocus();
    // The text starts 4 pixels inside the left edge at 10. The click takes the focus back and puts
    // the caret behind the second asterisk, which is byte 3 of the text and not byte 2.
    const Point afterTwo{14 + font.GetTextWidth("**"), 20};
    m_edit.MouseProc(mouse::kLeftPress, afterTwo, afterTwo);
    Type("x");
    EXPECT_EQ(Text(), "가Wx나");
}

TEST_F(UIEdit, TheCaretMovesBetweenWrappedLines)
{
    m_edit.SetStyle(text_style::kWrap);
    // The 8 pixels are the margins of both sides, so a line holds six characters and the text
    // wraps into "111 " and "222 33".
    m_edit.SetSize(m_edit.GetFont().GetTextWidth("111 11") + 8, 60);
    Type("111 222 33");
    ASSERT_EQ(m_edit.GetLineCount(), 2);
    Press(Key::Up);
    EXPECT_EQ(m_edit.GetCaret(), 3u);
    // Up went from the end to byte 3, the end of "111". Down keeps that column and not the earlier
    // one: the second line starts at byte 4, and 4 + 3 = 7.
    Press(Key::Down);
    EXPECT_EQ(m_edit.GetCaret(), 7u);
}
