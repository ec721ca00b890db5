#pragma once

#include "platform/Events.h"
#include "ui/J8UIString.h"

// A field to type in. While it has the focus it takes the platform's key and text events, and sends
// EditEnter, EditTab, EditEscape, EditUp and EditDown. Shift or the mouse selects; Ctrl with A, C, X and V
// works as everywhere, but a password is never copied. Its children are its background. With
// text_style::kWrap it has several lines; otherwise it scrolls sideways. Positions count bytes.
class CJ8UIEdit : public CJ8UIString
{
public:
    CJ8UIEdit();
    ~CJ8UIEdit() override;

    // Prepares typing at start-up: no edit has the focus, and an input method opens within `clientArea`.
    static void CreateEditWindow(const Rect& clientArea);
    static void ReleaseAllFocus();
    // Whether an input method is in the middle of a character.
    static bool IsComposing();

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;

    // Cuts the text to the greatest length, and puts the caret at its end.
    void SetString(std::string_view text) override;
    // In bytes; 0 means no limit.
    void SetMaxLength(int bytes);
    // For the name of a character, which has no blank: those that are typed or pasted are dropped.
    void TakeName() { m_takesName = true; }

    bool HasFocus() const;
    void SetFocus();
    void KillFocus();
    // Hiding drops the focus.
    void SetVisible(bool visible) override;

    size_t GetCaret() const { return m_caret; }
    // A position past the end means the end; one inside a character, its start. Nothing is selected then.
    void SetCaret(size_t position);
    void SetCaretToEnd() { SetCaret(GetString().size()); }
    // Empty without a selection.
    std::string_view GetSelection() const;

    void SetStyle(uint32_t style) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

private:
    std::string_view ShownText() const override { return m_shown; }
    Rect TextBox() const override;

    void OnEvent(const platform::Event& event);
    void OnKey(const platform::KeyEvent& event);
    void Edit(platform::Key key);
    // False for a key that does nothing together with Ctrl.
    bool UseClipboard(platform::Key key);
    void Report(UIMessage message);
    void Type(std::string_view text);
    void Compose(std::string_view text);
    void TakeComposition();
    void Replace(size_t begin, size_t end, std::string_view text);
    // What lies between the caret's old place and the new one is selected, or added to the selection.
    void MoveCaret(size_t position, bool select);
    void MoveCaretTo(Point point, bool select);
    void MoveCaretByLines(int lines);
    size_t SelectionBegin() const { return std::min(m_anchor, m_caret); }
    size_t SelectionEnd() const { return std::max(m_anchor, m_caret); }
    void ReplaceSelection(std::string_view text) { Replace(SelectionBegin(), SelectionEnd(), text); }
    void Refresh();
    bool IsPassword() const { return (GetStyle() & text_style::kPassword) != 0; }

    void ScrollToCaret();
    void RenderSelection(Point corner) const;
    void RenderCaret(Point corner);

    int m_maxLength = 0;
    bool m_takesName = false;
    size_t m_caret = 0;
    size_t m_anchor = 0;  // the other end of the selection
    bool m_draggingCaret = false;
    bool m_shift = false;
    bool m_ctrl = false;
    std::string m_composition;
    std::optional<int64_t> m_composedAt;  // when the last composition ended, in milliseconds

    // The text with the composition in it, or as many asterisks.
    std::string m_shown;
    size_t m_shownCompositionBegin = 0;
    size_t m_shownCaret = 0;
    size_t m_shownAnchor = 0;
    Point m_scroll;
    int64_t m_blinkStart = 0;

    platform::Subscription m_events;
};

inline CJ8UIEdit* g_pFocusedEdit = nullptr;
