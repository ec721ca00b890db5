/*
 * Lets the player write in a field, with selection, clipboard and input-method compositions, and
 * draws the result. One edit at a time has the focus, in g_pFocusedEdit, and its subscription
 * feeds OnEvent, which passes keys to OnKey and text to Compose and Type. The player's changes go
 * through Replace, then SetCaret, then Refresh. The caret and the anchor are byte offsets into the
 * stored text; Refresh puts the composition in at the caret and derives the matching offsets into
 * the shown text, which drawing uses.
 */
#include "ui/J8UIEdit.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "engine/core/Device.h"
#include "engine/core/ScreenDraw.h"
#include "input/LocalInput.h"
#include "platform/TextInput.h"
#include "ui/Attention.h"
#include "ui/J8UIManager.h"
#include "ui/TextWrap.h"
#include "ui/UIDraw.h"
#include "ui/UIEventScope.h"

namespace
{

constexpr int kPadding = 4;
constexpr int64_t kBlinkMilliseconds = 500;
constexpr Color kSelectionColour = 0xFF3A6EA5;
// An Escape that comes this soon after the end of a composition is the one that ended it.
constexpr int64_t kSameStrokeMilliseconds = 10;

// The focused edit's: an Enter or Tab that ends a composition can come before the text that is still to be
// sent.
std::optional<UIMessage> g_messageAwaitsText;

// What a field has taken in before it was finished. The input method may still send it, even to the next
// field.
std::string g_takenComposition;

// The other keys stay with the game: it zooms, takes screenshots and tells a shifted click.
bool IsForText(Key key)
{
    // The default case also leaves F1 to F10 to the game.
    switch (key)
    {
    case Key::LeftShift:
    case Key::RightShift:
    case Key::LeftCtrl:
    case Key::RightCtrl:
    case Key::LeftAlt:
    case Key::RightAlt:
    case Key::LeftSuper:
    case Key::RightSuper:
    case Key::F11:
    case Key::F12:
    case Key::PrintScreen:
    case Key::PageUp:
    case Key::PageDown: return false;
    default: return key < Key::F1 || key > Key::F10;
    }
}

std::optional<UIMessage> MessageOf(Key key)
{
    switch (key)
    {
    case Key::Enter:
    case Key::KeypadEnter: return UIMessage::EditEnter;
    case Key::Tab: return UIMessage::EditTab;
    case Key::Escape: return UIMessage::EditEscape;
    case Key::Up: return UIMessage::EditUp;
    case Key::Down: return UIMessage::EditDown;
    default: return {};
    }
}

// Without control characters, and without half a character that would swallow the next one.
std::string Printable(std::string_view text)
{
    std::string printable;
    // Goes by characters, not bytes, because the second byte of a two-byte character can look like
    // an ASCII letter. A single byte beyond '~' is half a character and is dropped.
    for (const std::string_view character : cp949::Characters(text))
    {
        if (character.size() == 2 || (character[0] >= ' ' && character[0] <= '~'))
            printable += character;
    }
    return printable;
}

// The scroll offset nearest to `scroll` at which begin..end lies in a view onto `content` pixels.
int ScrolledInto(int scroll, int begin, int end, int view, int content)
{
    // With a view of 100 on 250 pixels, a caret at 180 moves scroll 0 to 80, and a caret at 50
    // then moves it back to 50. If the content is smaller than the view, content - view is
    // negative and the last line lifts the result to 0.
    scroll = std::min({scroll, content - view, begin});
    return std::max({scroll, end - view, 0});
}

}  // namespace

CJ8UIEdit::CJ8UIEdit() : CJ8UIString(UIType::Edit) {}

CJ8UIEdit::~CJ8UIEdit()
{
    // Otherwise g_pFocusedEdit and the subscription, which holds this pointer, would outlive the
    // edit.
    KillFocus();
}

void CJ8UIEdit::CreateEditWindow(const Rect& clientArea)
{
    // No window is made here. Text input stays off until SetFocus starts it.
    ReleaseAllFocus();
    platform::SetTextInputArea(clientArea);
    platform::StopTextInput();
}

void CJ8UIEdit::ReleaseAllFocus()
{
    if (g_pFocusedEdit)
        g_pFocusedEdit->KillFocus();
}

bool CJ8UIEdit::IsComposing()
{
    return g_pFocusedEdit && !g_pFocusedEdit->m_composition.empty();
}

void CJ8UIEdit::Release()
{
    // Comes first because KillFocus still types an open composition into the text.
    KillFocus();
    m_maxLength = 0;
    CJ8UIString::Release();
}

bool CJ8UIEdit::Load(LoadContext& file)
{
    if (!CJ8UIString::Load(file))
        return false;

    // The limit follows the text in the file, so setting it cuts what has just been loaded.
    SetMaxLength(file.I32());
    return !file.Failed();
}

void CJ8UIEdit::CopyTo(CJ8UIBase& target) const
{
    // Goes before the string part, so that a SetString on the target meets the new limit and not
    // an older, smaller one.
    if (auto* copy = dynamic_cast<CJ8UIEdit*>(&target))
        copy->m_maxLength = m_maxLength;
    CJ8UIString::CopyTo(target);
}

void CJ8UIEdit::SetString(std::string_view text)
{
    // The limit counts bytes, not characters, and 0 means there is none.
    CJ8UIString::SetString(m_maxLength > 0 ? cp949::Cut(text, m_maxLength) : text);
    SetCaretToEnd();
}

void CJ8UIEdit::SetMaxLength(int bytes)
{
    m_maxLength = std::max(bytes, 0);
    // Setting the text again applies the new limit to it, and also moves the caret to the end.
    SetString(GetString());
}

void CJ8UIEdit::SetCaret(size_t position)
{
    // The length of the cut text becomes the position, so one past the end lands on the end.
    // Anchor and caret become equal, which ends any selection.
    m_caret = m_anchor = cp949::Cut(GetString(), position).size();
    Refresh();
}

std::string_view CJ8UIEdit::GetSelection() const
{
    return std::string_view(GetString()).substr(SelectionBegin(), SelectionEnd() - SelectionBegin());
}

void CJ8UIEdit::SetStyle(uint32_t style)
{
    CJ8UIString::SetStyle(style);
    Refresh();
}

// ---- Focus

bool CJ8UIEdit::HasFocus() const
{
    return g_pFocusedEdit == this;
}

void CJ8UIEdit::SetFocus()
{
    // While OthersAct::Now() holds, a field in which the player is writing keeps the focus.
    if (HasFocus() || (OthersAct::Now() && g_Attention.IsWriting()))
        return;

    // The old field takes in its composition first. Its waiting Enter or Tab is then dropped, or
    // it would be reported for this field.
    ReleaseAllFocus();
    g_messageAwaitsText.reset();
    g_pFocusedEdit = this;
    m_events = platform::Subscription([this](const platform::Event& event) { OnEvent(event); });
    platform::SetTextInputArea(GetRegion());
    platform::StartTextInput();
    // Key events reach this edit only from now on, so a Shift or Ctrl that is already down has to
    // be asked for.
    const auto isHeld = [](Key key) { return g_pLocalInput && g_pLocalInput->IsHeldNow(key); };
    m_shift = isHeld(Key::LeftShift) || isHeld(Key::RightShift);
    m_ctrl = isHeld(Key::LeftCtrl) || isHeld(Key::RightCtrl);
    Refresh();
}

void CJ8UIEdit::KillFocus()
{
    if (!HasFocus())
        return;

    // The subscription ends before text input stops, so nothing sent on stopping arrives here. The
    // open composition is taken from m_composition instead.
    g_pFocusedEdit = nullptr;
    m_events = {};
    platform::StopTextInput();
    TakeComposition();
}

// What the player sees in the field is what a click on a button should send.
void CJ8UIEdit::TakeComposition()
{
    if (m_composition.empty())
        return;
    // Remembered so that OnEvent can drop the same text if it is sent after all. The composition
    // is emptied before Type runs, or Refresh would show it a second time beside the typed text.
    g_takenComposition = m_composition;
    Type(std::exchange(m_composition, {}));
}

void CJ8UIEdit::SetVisible(bool visible)
{
    // Done while the field is still visible, so an open composition is kept as text.
    if (!visible)
        KillFocus();
    CJ8UIString::SetVisible(visible);
}

// ---- Input

MouseResult CJ8UIEdit::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const bool pressed = (flags & mouse::kLeftPress) != 0;
    // A drag lasts only while the button stays down and the field keeps the focus. A new press
    // ends it and must hit the field again.
    m_draggingCaret &= !pressed && (flags & mouse::kLeftHeld) && HasFocus();
    // A selection may be drawn past the ends of the field.
    if (!m_draggingCaret && !(pressed && TakesMouse() && IsHit(point)))
        return CJ8UIString::MouseProc(flags, point, previous);

    // Where a selection ends nothing else is clicked.
    if (pressed && g_pJ8UIManager)
        g_pJ8UIManager->SetCapture(this);
    // Measured before SetFocus, so that the click is matched with the text as it stood when the
    // player clicked.
    const Point corner = TextCorner() - m_scroll;
    SetFocus();
    if (pressed)
        g_Attention.GoOnWriting();
    // During a composition the caret stays, since the composed text stands there. Otherwise a
    // plain press starts afresh, while Shift or a drag keeps the anchor and extends the selection.
    if (m_composition.empty())
        MoveCaretTo(point - corner, m_shift || !pressed);
    m_draggingCaret = true;
    return kMouseTaken;
}

void CJ8UIEdit::OnEvent(const platform::Event& event)
{
    const auto* key = std::get_if<platform::KeyEvent>(&event);
    const auto* typed = std::get_if<platform::TextEvent>(&event);
    const auto* composed = std::get_if<platform::CompositionEvent>(&event);
    const auto* mouse = std::get_if<platform::MouseButtonEvent>(&event);
    // A press anywhere ends the composition, also outside the field, and its text is kept.
    if (mouse && mouse->down && IsComposing())
    {
        // The input method begins anew.
        platform::StopTextInput();
        platform::StartTextInput();
        return TakeComposition();
    }
    if (!key && !typed && !composed)
        return;

    // An edit whose window has been closed must not go on swallowing the keyboard.
    if (!IsShown() || !IsEnabled())
        KillFocus();
    else if (key)
        OnKey(*key);
    else if (composed)
        Compose(composed->text);
    else
    {
        // The composition is over once its text arrives, so it is cleared before that text is
        // typed in its place.
        Compose({});
        // Text that TakeComposition has already entered is skipped. The exchange forgets it, so
        // the same text sent again later is typed.
        if (typed->text != std::exchange(g_takenComposition, {}))
            Type(typed->text);
        // Reported only now, so that a handler of Enter or Tab reads the field with the finished
        // text in it.
        if (const std::optional<UIMessage> message = std::exchange(g_messageAwaitsText, {}))
            Report(*message);
    }
}

void CJ8UIEdit::OnKey(const platform::KeyEvent& event)
{
    // Shift and Ctrl are followed on release too, so this stands before the return for keys that
    // come up.
    if (event.key == Key::LeftShift || event.key == Key::RightShift)
        m_shift = event.down;
    else if (event.key == Key::LeftCtrl || event.key == Key::RightCtrl)
        m_ctrl = event.down;
    if (!event.down || IsAnswer(event.key))
        return;
    // After a new stroke, equal text is taken as typed anew and no longer as the late copy of a
    // composition.
    g_takenComposition.clear();
    // The stroke is the text's, also when the key comes up after the field has closed.
    if (g_pLocalInput && IsForText(event.key))
        g_pLocalInput->ClearKey(event.key);

    // If a composition ended at 1000 ms, an Escape at 1004 is ignored, while one at 1020 is
    // reported and closes the field. The time is then reset, so only the first stroke is compared
    // with it.
    const bool justComposed = m_composedAt && Clock::Milliseconds() - *m_composedAt < kSameStrokeMilliseconds;
    m_composedAt.reset();
    const std::optional<UIMessage> message = MessageOf(event.key);
    const bool leaves = message == UIMessage::EditEnter || message == UIMessage::EditTab;
    // Only Enter and Tab during a composition wait for its text. Any other stroke cancels the one
    // that waits.
    g_messageAwaitsText = leaves && !m_composition.empty() ? message : std::nullopt;
    // Strokes during a composition belong to the input method and must not edit the text around
    // it.
    if (!m_composition.empty() || (justComposed && event.key == Key::Escape))
        return;

    if (m_ctrl && UseClipboard(event.key))
        return;
    // The edit comes before the report, so a handler sees its result. A held key goes on editing,
    // but is reported once.
    Edit(event.key);
    if (message && !event.repeat)
        Report(*message);
}

void CJ8UIEdit::Edit(Key key)
{
    const std::string& text = GetString();
    // Steps go by whole characters. With the caret at 3, behind a one-byte and a two-byte
    // character, previous is 1 and Backspace removes bytes 1 and 2.
    const size_t previous = m_caret > 0 ? cp949::PreviousChar(text, m_caret) : 0;
    const size_t next = m_caret + cp949::CharSize(text, m_caret);
    const bool selected = !GetSelection().empty();
    const bool deletes = key == Key::Backspace || key == Key::Delete;
    if (selected && deletes)
        return ReplaceSelection({});

    switch (key)
    {
    case Key::Backspace: Replace(previous, m_caret, {}); break;
    case Key::Delete: Replace(m_caret, next, {}); break;
    // With a selection and no Shift, the arrow goes to the selection's edge instead of one
    // character on.
    case Key::Left: MoveCaret(selected && !m_shift ? SelectionBegin() : previous, m_shift); break;
    case Key::Right: MoveCaret(selected && !m_shift ? SelectionEnd() : next, m_shift); break;
    case Key::Home: MoveCaret(0, m_shift); break;
    case Key::End: MoveCaret(text.size(), m_shift); break;
    case Key::Up: MoveCaretByLines(-1); break;
    case Key::Down: MoveCaretByLines(1); break;
    default: break;
    }
}

// Returns true for a shortcut even if there was nothing to copy, so that OnKey neither edits nor
// reports the stroke.
bool CJ8UIEdit::UseClipboard(Key key)
{
    switch (key)
    {
    case Key::A:
        SetCaret(0);
        MoveCaret(GetString().size(), true);
        return true;
    case Key::C:
    case Key::X:
        // A password can be neither copied nor cut.
        if (IsPassword() || GetSelection().empty())
            return true;
        platform::SetClipboardText(GetSelection());
        if (key == Key::X)
            ReplaceSelection({});
        return true;
    // Pasted text goes through Type, so the filter and the limit apply as they do to typing.
    case Key::V: Type(OnOneLine(platform::GetClipboardText())); return true;
    default: return false;
    }
}

void CJ8UIEdit::Report(UIMessage message)
{
    // The handler may destroy this edit. The scope lives outside it and tells whether the members
    // may still be used after Notify.
    const UIEventScope scope(*this);
    if (message == UIMessage::EditEnter)
        g_Attention.EndWriting(*this);
    Notify(message);
    if (message == UIMessage::EditEscape && scope.IsAlive())
        KillFocus();
}

void CJ8UIEdit::Type(std::string_view text)
{
    std::string printable = Printable(text);
    if (m_takesName)
        std::erase(printable, ' ');
    // Text of which nothing is left does not delete the selection.
    if (printable.empty())
        return;
    // The selection is about to go, so its bytes count as free: with a limit of 10 and 8 bytes of
    // which 3 are selected, 5 are kept and 5 may come in.
    const size_t kept = GetString().size() - GetSelection().size();
    const size_t room = m_maxLength > 0 ? m_maxLength - kept : printable.size();
    ReplaceSelection(cp949::Cut(printable, room));
}

void CJ8UIEdit::Compose(std::string_view text)
{
    // Notes when a composition ends, for the Escape check in OnKey. One that begins replaces the
    // selection, as typing would.
    if (text.empty() && !m_composition.empty())
        m_composedAt = Clock::Milliseconds();
    else if (!text.empty() && !GetSelection().empty())
        ReplaceSelection({});
    m_composition = Printable(text);
    if (!m_composition.empty())
    {
        // The player is composing again, so neither the text taken earlier nor a waiting Enter or
        // Tab applies any more.
        g_Attention.NoteWriting(*this);
        g_takenComposition.clear();
        g_messageAwaitsText.reset();
    }
    Refresh();
}

void CJ8UIEdit::Replace(size_t begin, size_t end, std::string_view text)
{
    // A stroke that changes nothing, such as Backspace at the start, does not count as writing.
    if (begin != end || !text.empty())
        g_Attention.NoteWriting(*this);
    // Calls the base version because this class's own would put the caret at the end. The limit is
    // not applied here; Type has already cut the text to fit.
    CJ8UIString::SetString(std::string(GetString()).replace(begin, end - begin, text));
    SetCaret(begin + text.size());
}

void CJ8UIEdit::MoveCaret(size_t position, bool select)
{
    // SetCaret moves the anchor too, so the old one is saved and put back to extend the selection.
    // The second Refresh then updates the shown anchor.
    const size_t anchor = m_anchor;
    SetCaret(position);
    if (!select)
        return;
    m_anchor = anchor;
    Refresh();
}

void CJ8UIEdit::MoveCaretTo(Point point, bool select)
{
    // Shown and stored offsets agree only without a composition, so both callers come here only
    // when there is none.
    const size_t shownOffset = Layout().OffsetAt(point);
    size_t offset = IsPassword() ? 0 : shownOffset;
    // Each star stands for one character, however many bytes it has. Three stars over a two-byte
    // and two one-byte characters give offset 4.
    for (size_t stars = IsPassword() ? shownOffset : 0; stars > 0; --stars)
        offset += cp949::CharSize(GetString(), offset);
    MoveCaret(offset, select);
}

void CJ8UIEdit::MoveCaretByLines(int lines)
{
    // In a single line Up and Down do not move the caret, but OnKey still reports them.
    if (GetLineCount() > 1)
        MoveCaretTo(Layout().PositionOf(m_shownCaret) + Point{0, lines * GetLinePitch()}, m_shift);
}

// ---- Drawing

void CJ8UIEdit::Refresh()
{
    // Returns the length shown so far, which is the shown offset at which the part ends.
    const auto show = [this](std::string_view part) {
        if (IsPassword())
            m_shown.append(cp949::CharCount(part), '*');
        else
            m_shown += part;
        return m_shown.size();
    };

    const std::string_view text = GetString();
    // With four bytes of plain text, the caret at 2 and a composition of two bytes, the
    // composition begins at 2, the caret shows at 4 and the whole is 6 long.
    m_shown.clear();
    m_shownCompositionBegin = show(text.substr(0, m_caret));
    m_shownCaret = show(m_composition);
    show(text.substr(m_caret));
    const std::string_view beforeAnchor = text.substr(0, m_anchor);
    m_shownAnchor = IsPassword() ? cp949::CharCount(beforeAnchor) : beforeAnchor.size();
    OnShownTextChanged();
    // The blinking starts over, so the caret is visible right after each change.
    m_blinkStart = Clock::Milliseconds();
}

Rect CJ8UIEdit::TextBox() const
{
    const Rect& region = GetRegion();
    const int vertical = GetStyle() & text_style::kMiddle ? 0 : kPadding / 2;
    return {region.left + kPadding, region.top + vertical, region.right - kPadding, region.bottom - vertical};
}

void CJ8UIEdit::ScrollToCaret()
{
    const Size view = TextBox().GetSize();
    const Size content = GetTextSize();
    // Without the focus, the start of the text shows.
    const Point caret = HasFocus() ? Layout().PositionOf(m_shownCaret) : Point{};
    // Text wider than the box may begin left of it, at a negative x, while ScrolledInto counts
    // from 0. The start is therefore taken off first and added back to the result.
    const int textLeft = std::min(Layout().PositionOf(0).x, 0);

    const bool wraps = GetLineCount() > 1;
    const int x = caret.x - (HasFocus() ? textLeft : 0);
    // With textLeft -50, a view of 100, content of 200 and the caret at 130, x is 180. Scroll 0
    // goes in as 50, comes out as 80 and becomes 30, which draws the caret at 100, the right edge.
    m_scroll.x = wraps ? 0 : textLeft + ScrolledInto(m_scroll.x - textLeft, x, x, view.width, content.width);
    m_scroll.y =
        wraps ? ScrolledInto(m_scroll.y, caret.y, caret.y + GetLineHeight(), view.height, content.height) : 0;
}

void CJ8UIEdit::Render()
{
    if (!IsVisible())
        return;

    CJ8UIBase::Render();  // NOLINT(bugprone-parent-virtual-call): the text is drawn below, scrolled
    if (!g_pD3DDevice)
        return;

    // Comes before the corner is worked out, since that depends on m_scroll.
    ScrollToCaret();
    const Point corner = TextCorner() - m_scroll;
    const Rect box = TextBox();
    const UIDrawState state;
    // One pixel wider on each side, so that a caret standing right on the box's edge is not cut
    // off.
    const UIClipScope clip({box.left - 1, box.top, box.right + 1, box.bottom});
    // The selection is drawn first, because its filled rectangles would cover the text.
    if (HasFocus())
        RenderSelection(corner);
    Layout().Draw(*g_pD3DDevice, corner, GetColor());
    if (HasFocus())
        RenderCaret(corner);
}

void CJ8UIEdit::RenderSelection(Point corner) const
{
    if (GetSelection().empty())
        return;
    // The anchor may lie on either side of the caret, so the two are put in order first.
    const Point begin = corner + Layout().PositionOf(std::min(m_shownAnchor, m_shownCaret));
    const Point end = corner + Layout().PositionOf(std::max(m_shownAnchor, m_shownCaret));
    const Rect box = TextBox();
    // One bar per line: the first runs from the selection's start to the box's edge, those between
    // fill the box and the last stops at the end. The line tops must lie whole pitches apart, or y
    // would never equal end.y.
    for (int y = begin.y; y <= end.y; y += GetLinePitch())
        DrawFilledRect(
            {y == begin.y ? begin.x : box.left, y, y == end.y ? end.x : box.right, y + GetLineHeight()},
            kSelectionColour);
}

void CJ8UIEdit::RenderCaret(Point corner)
{
    const Point caret = corner + Layout().PositionOf(m_shownCaret);
    const int bottom = caret.y + GetLineHeight();
    if (!m_composition.empty())
    {
        const Point begin = corner + Layout().PositionOf(m_shownCompositionBegin);
        // Underlines the composition on the caret's line only. If it began on an earlier line, the
        // underline starts at the left of the text.
        DrawFilledRect({begin.y == caret.y ? begin.x : corner.x, bottom - 1, caret.x, bottom}, GetColor());
    }
    // Drawn from 0 to 499 ms after the last change, hidden from 500 to 999, and so on.
    if ((Clock::Milliseconds() - m_blinkStart) / kBlinkMilliseconds % 2 == 0)
        DrawFilledRect({caret.x, caret.y, caret.x + 1, bottom}, GetColor());
}
