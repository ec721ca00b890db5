/*
 * Runs a list of nine rows for derived windows, which supply the text of a row, the journey to an
 * item and the reaction to a choice. Bind has to come before the other methods, since it finds the
 * row controls and attaches the list to them.
 */
#include "windows/items/ChoiceListWnd.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"

void ChoiceListWnd::Bind(const ChildBinder& bind, int32_t titleTableText)
{
    bind.Text("Text_Title").Caption(GetTableString(titleTableText));
    bind.Button("Button_0").Caption(GetUIString(kTextOk)).OnClick([this] {
        if (const std::optional<int> item = m_list.GetSelection())
            GoTo(*item);
    });
    bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick([this] { Close(); });
    bind.Button("Button_2").OnClick([this] { Close(); });

    m_rows = bind.Texts<kRowCount>("String_Text%d");
    for (CJ8UIString* row : m_rows)
        row->SetString("");
    m_list.Attach(
        *this, *bind.ScrollBar("Scrollbar_Ref"), kRowCount,
        [this](int row, std::optional<int> item) { FillRow(*m_rows[static_cast<size_t>(row)], item); });
}

std::optional<int> ChoiceListWnd::RowAt(Point point) const
{
    // A row with no item behind it does not count, so a press below the end of a short list goes
    // to the base class.
    for (int row = 0; row < kRowCount; ++row)
        if (m_rows[static_cast<size_t>(row)]->IsIn(point) && m_list.ItemInRow(row))
            return row;
    return std::nullopt;
}

bool ChoiceListWnd::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const bool handled = CJ8UIBase::ReceiveMessage(sender, message);
    if (message == UIMessage::Scrolled)
        m_list.Select({});
    return handled;
}

MouseResult ChoiceListWnd::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    // The wheel drops the choice here as a Scrolled message does in ReceiveMessage.
    if (m_list.TakeWheel(*this, point))
        m_list.Select({});
    const std::optional<int> row = flags & mouse::kLeftPress ? RowAt(point) : std::nullopt;
    if (!row)
        return CJ8UIBase::MouseProc(flags, point, previous);
    // The row is selected first, so that OnChosen can read the choice from m_list.
    m_list.SelectRow(*row);
    OnChosen();
    return kMouseTaken;
}
