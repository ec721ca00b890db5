// How a chat line becomes rows, and where they lie.
#include "windows/chat/UIChatListWnd.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/J8UIScrollBar.h"
#include "ui/TextWrap.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIChatList.h"
#include "windows/chat/UIChatListRow.h"
#include "windows/items/tooltip/TooltipTexts.h"

namespace
{
// This counts display lines, so a chat line that wraps into three uses up three.
constexpr int kMaxLines = 100;  // of each kind
constexpr int kLineGap = 5;
constexpr int kIndent = 12;

// Only a system line can have nothing to show.
ChatLineKind KindOf(const CUIChatListWnd::DisplayLine& line)
{
    return line.empty() ? ChatLineKind::System : line.front()->kind;
}
}  // namespace

void CUIChatListWnd::AddChatLine(ChatLineKind kind, std::string text, Color colour)
{
    if (!m_filter->Shows(kind))
        return;

    // NewDisplayLine counts lines of this kind and AddRow stamps it on each row, so it must be set
    // first.
    m_addedKind = kind;
    // Asked before anything is added, because the new lines move the end. A player who has
    // scrolled up to read is not pulled down.
    const bool following = m_pane.IsAtEnd();
    NewDisplayLine();
    AddPrefix(kind, text, colour);
    for (std::string_view rest = text; !rest.empty();)
    {
        // Each pass handles the text before a link and then the link. Where no link follows, the
        // item's id is 0 and AddLink adds nothing.
        const chat_tags::TextAndLink part = chat_tags::SplitItemLink(rest);
        AddWrappedText(part.text, colour);
        AddLink(part.item);
    }
    m_pane.SetContentHeight(static_cast<int>(m_lines.size()) * LineStep());
    if (following)
        m_pane.ScrollToEnd();
}

void CUIChatListWnd::ShowEnd(ChatLineKind kind)
{
    if (m_filter->Shows(kind))
        m_pane.ScrollToEnd();
}

void CUIChatListWnd::ClearRows()
{
    // The lines only point to rows that are children of the pane's content, so both must be
    // emptied together.
    m_lines.clear();
    m_pane.Clear();
    // The step depends on the font, which ChangeFontHeight may have changed since.
    m_scrollBar->SetStep(LineStep());
    m_scrollBar->SetPageStep(LineStep());
}

int CUIChatListWnd::LineStep() const
{
    return m_textArea->GetLineHeight() + kLineGap;
}

void CUIChatListWnd::NewDisplayLine(int indent)
{
    m_indent = indent;
    // At the limit the oldest line of the same kind goes, so a flood of one kind cannot push out
    // the others.
    if (std::ranges::count(m_lines, m_addedKind, KindOf) == kMaxLines)
        DropLine(std::ranges::find(m_lines, m_addedKind, KindOf));
    m_lines.emplace_back();
}

// Those below it stay where they are.
void CUIChatListWnd::DropLine(std::deque<DisplayLine>::iterator line)
{
    for (CUIChatListRow* row : *line)
        m_pane.Content().DeleteChild(row);
    // If the third of five lines goes, the first two move down by one step to close the gap and
    // the last two stay. The loop needs the iterator, so the erase comes after it.
    for (auto above = m_lines.begin(); above != line; ++above)
        for (CUIChatListRow* row : *above)
            row->MoveOffset(0, LineStep(), true);
    m_lines.erase(line);
    m_pane.CutOffTop(LineStep());
}

int CUIChatListWnd::RoomOnLine() const
{
    const Rect& area = m_textArea->GetRegion();
    const DisplayLine& line = m_lines.back();
    // With an area from 10 to 360, an empty line with indent 12 has 338 left; one whose last row
    // ends at 200 has 160. There must be at least one line.
    return area.right - (line.empty() ? area.left + m_indent : line.back()->GetRegion().right);
}

CUIChatListRow& CUIChatListWnd::AddRow(std::string_view text, Color colour, bool clickable)
{
    const DFont& font = m_textArea->GetFont();
    // The right side less the room left is where the last row ends, or the indent on an empty
    // line. The new line is already in m_lines, hence the minus one.
    const Point corner{m_textArea->GetRegion().right - RoomOnLine(),
                       m_pane.Content().GetPos().y + static_cast<int>(m_lines.size() - 1) * LineStep()};

    CUIChatListRow& row = m_pane.Content().CreateChild<CUIChatListRow>();
    row.SetFont(font);
    row.SetStyle(text_style::kOutline | text_style::kSingleLine);
    row.SetString(text);
    row.SetColor(colour);
    row.kind = m_addedKind;
    row.SetClickable(clickable);
    row.SetEnabled(clickable);
    row.SetRegion(Rect::At(corner, {font.GetTextWidth(text), LineStep()}));
    m_lines.back().push_back(&row);
    return row;
}

void CUIChatListWnd::AddPrefix(ChatLineKind kind, std::string& text, Color colour)
{
    // The kinds after the channels get no bracketed name. With neither channel nor sender there is
    // no prefix row at all.
    const auto channel = static_cast<size_t>(kind);
    std::string prefix =
        channel < kChatChannelCount ? "[" + GetUIString(kChatChannelNames[channel]) + "] " : "";
    const std::string sender = chat_tags::TakeSender(text).value_or("");
    if (!sender.empty())
        prefix += sender + " : ";
    // The row keeps the bare name, which a click uses for whispering or blocking; without a sender
    // it stays empty.
    if (!prefix.empty())
        AddRow(prefix, colour, true).sender = sender;
}

// Takes what fits on the last display line off the front of the text, and the line break that ends it.
std::string_view CUIChatListWnd::TakeLinePiece(std::string_view& text) const
{
    const std::string_view paragraph = text.substr(0, text.find('\n'));
    std::string_view piece = CutToWidth(m_textArea->GetFont(), paragraph, RoomOnLine());
    // An empty piece on a line already begun sends the caller to a new line. On an empty line that
    // would repeat for ever, so one whole character, which may be two bytes, is taken regardless
    // of width.
    if (piece.empty() && m_lines.back().empty())
        piece = paragraph.substr(0, cp949::CharSize(paragraph));  // too wide for any line

    text.remove_prefix(piece.size());
    if (text.starts_with('\n'))
        text.remove_prefix(1);
    return piece;
}

void CUIChatListWnd::AddWrappedText(std::string_view text, Color colour)
{
    while (!text.empty())
    {
        if (const std::string_view piece = TakeLinePiece(text); !piece.empty())
            AddRow(piece, colour, false);
        // For "ab\ncd" this starts an indented line for "cd". A break at the very end leaves no
        // text and so adds no empty line.
        if (!text.empty())
            NewDisplayLine(kIndent);
    }
}

// The name and colour come from this client's tables, not from what the sender claims.
void CUIChatListWnd::AddLink(const ItemInstance& item)
{
    const ItemTableRow* row = item.itemId != 0 ? ItemTable::Find(item.itemId) : nullptr;
    if (!row)
        return;

    const std::string text = chat_tags::GetLinkText(item, *row);
    // A link is never split: if it does not fit in the rest of the line, it moves whole to the
    // next.
    if (m_textArea->GetFont().GetTextWidth(text) > RoomOnLine())
        NewDisplayLine(kIndent);
    AddRow(text, chat_tags::GetLinkColor(item, *row, GetGradeColour(row->nameGrade)), true).item = item;
}
