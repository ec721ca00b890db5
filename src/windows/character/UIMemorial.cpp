/*
 * Keeps the player's birthday and a few named days, and lets one of the named days be chosen. Each
 * row shows either fixed texts or edit boxes, and Press decides by the place of a click whether to
 * choose, save or edit. Requests go to the server, and the rows change when it replies. The
 * results don't say which day they are about, so OnSent queues the days sent and TakeAnswered
 * matches them in order.
 */
#include "windows/character/UIMemorial.h"

#include "base/Text.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/GameCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kMessageAskSave = 2126;
constexpr int32_t kTextTitle = 417;
constexpr int32_t kTextBirthday = 436;
constexpr int32_t kTextMonth = 426;
constexpr int32_t kTextDay = 427;

// Indexes into a row's texts and edits.
enum Field : size_t
{
    kName,
    kMonth,
    kDay,
};

bool IsDayOfYear(int month, int day)
{
    // February has 29 days because no year is entered. 29 February passes, 31 April does not.
    constexpr int kLengths[] = {31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return month >= 1 && month <= 12 && day >= 1 && day <= kLengths[month - 1];
}

int NumberIn(const CJ8UIEdit& edit)
{
    // Empty or unreadable input becomes 0, which IsDayOfYear rejects for both month and day.
    return ParseNumber<int>(Trim(edit.GetString())).value_or(0);
}
}  // namespace

void CUIMemorial::Row::ShowAsTexts(bool asTexts) const
{
    for (size_t field = 0; field < texts.size(); ++field)
    {
        // The birthday's row has no name, so its first text and edit are null.
        if (!texts[field])
            continue;
        texts[field]->SetVisible(asTexts);
        edits[field]->SetVisible(!asTexts);
    }
}

void CUIMemorial::Row::Fill(const Day& day) const
{
    if (texts[kName])
        texts[kName]->SetString(day.name);
    texts[kMonth]->SetNumber(day.month);
    texts[kDay]->SetNumber(day.day);
}

void CUIMemorial::Row::Edit() const
{
    ShowAsTexts(false);
    save->SetVisible(true);
    // The boxes start with the saved values, so the player can change one and keep the rest.
    for (size_t field = 0; field < texts.size(); ++field)
        if (texts[field])
            edits[field]->SetString(texts[field]->GetString());
}

void CUIMemorial::Row::ClearEdits() const
{
    for (CJ8UIEdit* edit : edits)
        if (edit)
            edit->SetString("");
}

bool CUIMemorial::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMemorial");
    const auto texts = bind.Texts<13>("String_%d");
    const auto edits = bind.GetAll<CJ8UIEdit, 11>("Edit_%d");
    const auto images = bind.Controls<2 * kRowCount>("Image_%d").Hide();
    for (size_t i = 0; i < m_rows.size(); ++i)
    {
        Row& row = m_rows[i];
        // The birthday's row begins with the month.
        for (size_t field = i == 0 ? kMonth : kName; field <= kDay; ++field)
        {
            // The missing name in row 0 shifts the numbering by one. Row 0 uses 0 and 1, row 1
            // uses 2 to 4, and row 3 ends at 10, which leaves texts 11 and 12 for the captions
            // below.
            row.texts[field] = texts[3 * i + field - 1];
            row.edits[field] = edits[3 * i + field - 1];
        }
        // The first half of the images are the marks, the second half the save buttons.
        row.mark = images[i];
        row.save = images[kRowCount + i];
        row.ShowAsTexts(false);
    }

    texts[11]->SetString(GetUIString(kTextTitle));
    texts[12]->SetString(GetUIString(kTextBirthday));
    for (CJ8UIString* unit : bind.Texts<kRowCount>("String_Moon_%d"))
        unit->SetString(GetUIString(kTextMonth));
    for (CJ8UIString* unit : bind.Texts<kRowCount>("String_Day_%d"))
        unit->SetString(GetUIString(kTextDay));
    bind.Button("btn_close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIMemorial::SetVisible(bool visible)
{
    // Showing and hiding both return the rows to empty edit boxes, so a half-finished entry is not
    // kept.
    for (const Row& row : m_rows)
    {
        row.ShowAsTexts(false);
        row.ClearEdits();
    }
    // Only when the window was really open, so that hiding it again leaves the sheet's calendar
    // text alone.
    if (!visible && IsVisible())
        StopCounting();
    CJ8UIBase::SetVisible(visible);
}

void CUIMemorial::StopCounting()
{
    HideMarks();
    if (CUICharacterInfo* sheet = g_pUIHandler->Existing<CUICharacterInfo>())
        sheet->SetCalendarText(0, false);
}

void CUIMemorial::HideMarks()
{
    // Starts after the birthday, whose mark does not depend on the choice.
    for (int number = kBirthday + 1; number <= kRowCount; ++number)
        RowOf(number).mark->SetVisible(false);
}

// ---- What the server says

void CUIMemorial::OnList(std::span<const Day> days)
{
    // Has to come before the rows are filled, because SetVisible puts them back to edit boxes.
    // Rows missing from the list then stay open for entry, with their save button showing.
    SetVisible(true);
    for (const Row& row : m_rows)
        row.save->SetVisible(true);
    for (const Day& day : days)
    {
        const Row& row = RowOf(day.row);
        row.Fill(day);
        row.ShowAsTexts(true);
        row.save->SetVisible(false);
        if (day.row == kBirthday)
            row.mark->SetVisible(true);
    }
}

void CUIMemorial::OnSent(const Day& day)
{
    if (!m_waits)
        m_sent.clear();  // what has not been answered for long never will be
    // Saves and deletions share this queue, so it must hold exactly the requests that were sent,
    // in their order.
    m_sent.push_back(day);
    m_waits.Restart();
}

std::optional<CUIMemorial::Day> CUIMemorial::TakeAnswered()
{
    if (m_sent.empty())
        return std::nullopt;
    const Day day = std::move(m_sent.front());
    m_sent.pop_front();
    return day;
}

void CUIMemorial::OnSaveResult(bool done)
{
    const std::optional<Day> day = TakeAnswered();
    if (!day)
        return;
    const Row& row = RowOf(day->row);
    // After a failed save the boxes are emptied but stay open for another try.
    row.ClearEdits();
    if (!done)
        return;

    row.Fill(*day);
    row.ShowAsTexts(true);
    row.save->SetVisible(false);
    if (day->row == kBirthday)
        row.mark->SetVisible(true);
}

void CUIMemorial::OnDeleteResult(bool done)
{
    const std::optional<Day> day = TakeAnswered();
    if (!day || !done)
        return;

    const Row& row = RowOf(day->row);
    // The row is already showing its edit boxes, so emptying both kinds of field makes it ready
    // for a new day.
    row.ClearEdits();
    for (CJ8UIString* text : row.texts)
        if (text)
            text->SetString("");
    // The deleted day was the chosen one, so its count on the character sheet ends too.
    if (row.mark->IsVisible())
        StopCounting();
}

// ---- What the player does

MouseResult CUIMemorial::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || g_pUIHandler->IsAnyVisible<CUIItemExchange>())
        return kMouseIgnored;
    // The release that ends a drag of the window is not taken as a click on a row.
    if ((flags & mouse::kLeftRelease) && GetState() != UIState::Dragged && Press(point))
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUIMemorial::Press(Point point)
{
    for (int number = kBirthday; number <= kRowCount; ++number)
    {
        const Row& row = RowOf(number);
        const CJ8UIString* name = row.texts[kName];
        // Tested without asking whether the mark is visible: clicking the place of a hidden mark
        // is how a day gets chosen.
        if (row.mark->IsIn(point))
            Choose(number);
        else if (row.save->IsVisible() && row.save->IsIn(point))
            RequestSave(number);
        else if (name && name->IsVisible() && name->IsIn(point))
            row.Edit();
        else
            continue;
        return true;
    }
    return false;
}

void CUIMemorial::Choose(int number)
{
    const Row& row = RowOf(number);
    // The birthday must be tested first, since its name text is null.
    if (number == kBirthday || row.texts[kName]->GetString().empty())
        return;
    HideMarks();
    row.mark->SetVisible(true);
    SendCommand(Request(Command::Memorial, MemorialSub::Select).U8(number));
}

void CUIMemorial::RequestSave(int number)
{
    const Row& row = RowOf(number);
    const Day day{.row = number,
                  .month = NumberIn(*row.edits[kMonth]),
                  .day = NumberIn(*row.edits[kDay]),
                  .name = row.edits[kName] ? row.edits[kName]->GetString() : ""};
    // Saving a row with an empty name means deleting it. This comes before the date is checked, so
    // month and day may hold anything.
    if (number != kBirthday && day.name.empty())
    {
        if (SendCommand(Request(Command::Memorial, MemorialSub::Delete).U8(number)))
            OnSent(day);
        return;
    }
    // A wrong date clears both numbers and sends nothing; the name stays for another try.
    if (!IsDayOfYear(day.month, day.day))
    {
        row.edits[kMonth]->SetString("");
        row.edits[kDay]->SetString("");
        return;
    }

    // The day is captured by value, so what is saved is what stood in the boxes when the question
    // was put.
    AskYesNo(*this, kMessageAskSave, {}, [this, day] {
        ByteWriter request = Request(Command::Memorial, MemorialSub::Save);
        request.U8(day.row).U8(day.month).U8(day.day);
        if (day.row != kBirthday)
            request.Text8(day.name);
        // A request that did not go out gets no result. Queuing it would match later results to
        // the wrong days.
        if (SendCommand(request))
            OnSent(day);
    });
}
