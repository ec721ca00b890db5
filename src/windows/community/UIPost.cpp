/*
 * Shows g_Mailbox eight rows at a time, as letters or as event mail, and turns clicks into marks,
 * reading and deletion. Open and Refresh ask the server for the list, ShowLetters stores the
 * answer, and ShowPage draws the rows from it. A row does not know its entry: its index plus
 * m_pages.First() gives it, so whoever changes a list has to call ShowPage before the next click
 * is handled. Reading and writing happen in CUIPostSub, with which this window also trades places.
 */
#include "windows/community/UIPost.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "net/commands/MailCommands.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/community/Letters.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/AutoHunt.h"
#include "world/WorldChannel.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextSystem = 26;
constexpr int32_t kTextMail = 93;
constexpr int32_t kTextDelete = 108;
constexpr int32_t kTextHours = 403;
constexpr int32_t kTextDays = 427;
constexpr int32_t kTextWrite = 492;
constexpr int32_t kTextLetters = 501;
constexpr int32_t kTextSender = 502;
constexpr int32_t kTextTimeLeft = 503;
constexpr int32_t kTextReport = 739;
constexpr int32_t kTextFirstReportRecipient = 740;
constexpr int32_t kTextOtherReportRecipient = 779;
constexpr int32_t kTextEventDate = 1139;

constexpr size_t kOpenedLook = 2;
constexpr size_t kFilledLook = 1;  // is added
constexpr size_t kEventLook = 4;

constexpr int kMinutesPerHour = 60;
constexpr int kHoursPerDay = 24;

// An index into m_looks: 0 for an unopened letter without attachments, 1 with them, 2 for an
// opened one without, 3 with. Event mail has 4 to itself, so the two values added here must stay 1
// and 2.
size_t LookOf(const MailEntry& letter)
{
    return (letter.opened ? kOpenedLook : 0) + (letter.hasAttachments ? kFilledLook : 0);
}

// Days stand alone and drop the rest: 1500 minutes are 25 hours and show as 1 day. Below a day,
// 135 minutes show as 2 hours and 15 minutes, and 45 as minutes only.
std::string FormatTimeLeft(int minutes)
{
    const int hours = minutes / kMinutesPerHour;
    if (hours >= kHoursPerDay)
        return fmt::format("{} {}", hours / kHoursPerDay, GetUIString(kTextDays));
    std::string text = fmt::format("{} {}", minutes % kMinutesPerHour, GetTableString(time_unit::kMinutes));
    return hours >= 1 ? fmt::format("{} {} ", hours, GetUIString(kTextHours)) + text : text;
}

// Worlds 0 and 1 have texts of their own with neighbouring numbers, 740 and 741; from world 2 on,
// all share 779.
const std::string& ReportRecipient()
{
    const uint8_t world = g_WorldChannel.worldIndex;
    return GetUIString(world <= 1 ? kTextFirstReportRecipient + world : kTextOtherReportRecipient);
}

// Null when no letter has this id. The pointer leads into the vector and is good only until
// letters are added, erased or replaced.
MailEntry* FindLetter(int32_t id)
{
    const auto letter = std::ranges::find(g_Mailbox.letters, id, &MailEntry::id);
    return letter == g_Mailbox.letters.end() ? nullptr : &*letter;
}
}  // namespace

CUIPost::CUIPost() : CJ8UIBase(Escape::Closes) {}

bool CUIPost::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPost");
    bind.Text("String_0").Caption(GetUIString(kTextMail));
    m_lettersTab = bind.Text("String_1").Caption(GetUIString(kTextLetters));
    m_write = bind.Text("String_2").Caption(GetUIString(kTextWrite));
    bind.Text("String_3").Caption(GetUIString(kTextSender));
    m_timeTitle = bind.Text("String_4");
    m_pageText = bind.Text("String_29");
    m_eventsTab = bind.Text("String_30").Caption(GetUIString(kTextSystem));
    m_eventsFrame = bind.Control("Event");
    // The numbers in the layout follow the row. Row 2 gets String_7 for the time, String_17 and
    // String_18 for sender and title, Image_3 as its mark and Area_2. The senders and titles
    // alternate, hence the factor 2.
    for (size_t i = 0; i < kRowCount; ++i)
        m_rows[i] = {.time = bind.Text(fmt::format("String_{}", 5 + i)),
                     .sender = bind.Text(fmt::format("String_{}", 13 + 2 * i)),
                     .title = bind.Text(fmt::format("String_{}", 14 + 2 * i)),
                     .eventDate = bind.Text(fmt::format("EventTimeM_{}", i)),
                     .eventTime = bind.Text(fmt::format("EventTimeT_{}", i)),
                     .mark = bind.Image(fmt::format("Image_{}", 1 + i)),
                     .area = bind.Area(fmt::format("Area_{}", i))};
    // These stay hidden and serve as patterns: SetIcon puts a copy of one into a row.
    m_looks = bind.Images<5>("icon_%d").Hide();
    m_markAll = bind.Image("Image_0");
    m_next = bind.Image("Image_9");
    m_previous = bind.Image("Image_10");
    m_deleteButton =
        bind.Button("Btn_0").Caption(GetUIString(kTextDelete)).OnClick([this] { DeleteMarked(); });
    // Closing the box here also closes the letter window beside it, which SetVisible(false) alone
    // does not do.
    bind.Button("Btn_1").OnClick([this] {
        SetVisible(false);
        g_pUIHandler->HideVisible<CUIPostSub>();
    });
    bind.Button("Btn_Bug").Caption(GetUIString(kTextReport)).OnClick([this] { Write(ReportRecipient()); });
    // Puts arrows, tabs and rows into a state that fits the mailbox before the window is first
    // seen.
    ShowPage();
    return true;
}

void CUIPost::SetVisible(bool visible)
{
    if (visible)
    {
        // The letters may come late.
        if (g_pUIHandler->IsAnyVisible<CUIPersonShop, CUIItemProduction, CUIAuctionHouse>() ||
            IsAnyOpen(while_open::kWithAnother) || g_AutoHunt.running)
            return;
        // Taken before anything changes. It tells a real opening from a tab being shown in a box
        // that is already open, which must not ask for the list again.
        const bool wasShown = IsVisible();
        // The box appears where the letter window stands. In the other direction,
        // CUIPostSub::SetVisible takes the box's place when writing begins.
        const Point place = g_pUIHandler->GetUIPostSub()->GetPos();
        g_pUIHandler->CloseOpenWindows(this);
        SetPos(place);
        m_pages.page = 0;
        ShowPage();
        if (!wasShown)
        {
            // Asked even if ShowLetters has opened the box with a list that just came. Because
            // this request is noted in m_refresh, its answer does not open the box a second time.
            Refresh();
            for (const AlarmKind kind : {AlarmKind::Mail, AlarmKind::MailList})
                g_pUIHandler->GetUIAlramButton()->SetAlarm(kind, false);
        }
    }
    CJ8UIBase::SetVisible(visible);
}

// While the bag is open, its Dock arranges the two. Otherwise only the horizontal place changes:
// on a screen 1024 wide, a box of 300 goes to 724 and keeps its height on the screen.
void CUIPost::UpdatePos()
{
    const CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    if (bag.IsVisible())
        g_pUIHandler->GetInventory()->Dock(*this);
    else
        SetPos(g_UIScreen.size.width - GetWidth(), GetPos().y);
}

// ---- The list

void CUIPost::ShowTab(Tab tab)
{
    m_tab = tab;
    SetVisible(true);
}

void CUIPost::ShowPage()
{
    if (g_Mailbox.events.empty())
        m_tab = Tab::Letters;  // the other tab is gone
    const bool events = m_tab == Tab::Events;
    // The count has to be set first, because the arrows, the page text and the rows below are all
    // worked out from m_pages.
    m_pages.SetCount(static_cast<int>(events ? g_Mailbox.events.size() : g_Mailbox.letters.size()));
    m_previous->SetVisible(m_pages.page > 0);
    m_next->SetVisible(m_pages.page + 1 < m_pages.PageCount());
    m_pageText->SetString(fmt::format("{} / {}", m_pages.page + 1, m_pages.PageCount()));
    m_timeTitle->SetString(GetUIString(events ? kTextEventDate : kTextTimeLeft));
    m_deleteButton->SetVisible(!events);
    for (CJ8UIBase* control : {m_eventsTab, m_eventsFrame})
        control->SetVisible(!g_Mailbox.events.empty());

    // Marks belong to rows and not to letters. Left standing over a turned page or a removed
    // letter, they would choose other letters for deletion.
    MarkAll(false);
    for (size_t i = 0; i < kRowCount; ++i)
    {
        Row& row = m_rows[i];
        // The pointer becomes null along with the icon, as ToggleMark, OpenRow and MarkAll take a
        // row without an icon for an empty one.
        DeleteChild(std::exchange(row.icon, nullptr));
        for (CJ8UIString* text : {row.time, row.sender, row.title, row.eventDate, row.eventTime})
            text->SetString("");
        // With First() at 8, row 3 shows entry 11.
        const size_t entry = i + static_cast<size_t>(m_pages.First());
        // Checked only after the row was cleared, so that rows past the last entry on a short page
        // lose what the page before had put there.
        if (static_cast<int>(i) >= m_pages.Shown())
            continue;
        if (events)
            FillRow(row, g_Mailbox.events[entry]);
        else
            FillRow(row, g_Mailbox.letters[entry]);
    }
}

void CUIPost::FillRow(Row& row, const MailEntry& letter)
{
    row.time->SetString(FormatTimeLeft(letter.minutes));
    row.sender->SetString(letter.sender);
    row.title->SetString(letter.title);
    SetIcon(row, LookOf(letter));
}

void CUIPost::FillRow(Row& row, const EventMail& mail)
{
    row.eventDate->SetString(mail.date);
    row.eventTime->SetString(mail.time);
    row.sender->SetString(GetUIString(kTextSystem));
    row.title->SetString(mail.title);
    SetIcon(row, kEventLook);
}

// Replaces the icon a row may already have, which OpenRow needs when an unopened letter becomes an
// opened one.
void CUIPost::SetIcon(Row& row, size_t look)
{
    DeleteChild(row.icon);
    row.icon = &CreateCopy(*m_looks[look]);
    row.icon->SetPos(row.area->GetPos());
}

// ---- The mouse

MouseResult CUIPost::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // Letting go after dragging the window is no click and must not open a letter that happens to
    // lie under the pointer.
    const bool isClick = (flags & mouse::kLeftRelease) && GetState() != UIState::Dragged;
    if (TakesMouse() && isClick && ReleaseAt(point))
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// The first match wins, and false hands the click on to the base class. The arrows and tabs count
// only while visible, so a hidden arrow cannot turn past the ends and the event tab cannot be
// chosen without events.
bool CUIPost::ReleaseAt(Point point)
{
    const auto isHit = [point](const CJ8UIBase* control) {
        return control->IsVisible() && control->IsIn(point);
    };
    if (isHit(m_next) || isHit(m_previous))
    {
        m_pages.Turn(isHit(m_next) ? 1 : -1);
        ShowPage();
    }
    else if (isHit(m_write))
        Write();
    else if (isHit(m_lettersTab) || isHit(m_eventsTab))
    {
        m_tab = isHit(m_lettersTab) ? Tab::Letters : Tab::Events;
        ShowPage();
    }
    else if (m_markAll->IsIn(point))
        MarkAll(!m_markAll->IsVisible());
    else
    {
        // The mark is tested without regard to its visibility, since an unmarked row hides it and
        // the click is what shows it. It also comes before the row's area: a click that hits both
        // marks the letter and does not open it.
        const auto marked =
            std::ranges::find_if(m_rows, [&](const Row& row) { return row.mark->IsIn(point); });
        const auto opened = std::ranges::find_if(m_rows, [&](const Row& row) { return isHit(row.area); });
        if (marked != m_rows.end())
            ToggleMark(*marked);
        else if (opened != m_rows.end())
            OpenRow(static_cast<size_t>(opened - m_rows.begin()));
        else
            return false;
    }
    return true;
}

// Empty rows never get a mark from this, and ToggleMark refuses them too. DeleteMarked relies on
// it when it turns a marked row into an entry.
void CUIPost::MarkAll(bool marked)
{
    m_markOfOpened = nullptr;
    m_markAll->SetVisible(marked);
    for (const Row& row : m_rows)
        row.mark->SetVisible(marked && row.icon);
}

// The player's own first mark takes the place of the one that opening a letter has left.
void CUIPost::ToggleMark(const Row& row)
{
    if (!row.icon)
        return;
    // If opening had marked row 2, a click on the mark of row 5 clears row 2 and marks row 5. A
    // click on the mark of row 2 itself just removes it, which is why that case is left to the
    // toggle below.
    CJ8UIBase* const opened = std::exchange(m_markOfOpened, nullptr);
    if (opened && opened != row.mark)
        opened->SetVisible(false);
    row.mark->SetVisible(!row.mark->IsVisible());
}

void CUIPost::OpenRow(size_t row)
{
    if (!m_rows[row].icon)
        return;
    MarkAll(false);
    // The letter being read counts as marked, so the delete button of the box works on it without
    // a further click.
    m_markOfOpened = m_rows[row].mark;
    m_markOfOpened->SetVisible(true);

    CUIPostSub& window = *g_pUIHandler->GetUIPostSub();
    const size_t entry = row + static_cast<size_t>(m_pages.First());
    if (m_tab == Tab::Events)
    {
        // Everything there is to show of event mail is already in the list, so no request is made.
        // The title serves as the text too, and an itemId of 0 means that nothing is attached.
        const EventMail& mail = g_Mailbox.events.at(entry);
        Letter letter{.title = mail.title, .text = mail.title, .sender = GetUIString(kTextSystem)};
        if (mail.itemId != 0)
            letter.items = {{.item = {.itemId = mail.itemId, .count = 1}}};
        // OpenRead must come first: ShowLetter ignores a letter unless the window is in reading
        // mode.
        window.OpenRead(mail.id, true);
        return window.ShowLetter(std::move(letter));
    }

    MailEntry& letter = g_Mailbox.letters.at(entry);
    // OpenRead stores the id that RequestLetter then sends, so these two cannot change places.
    window.OpenRead(letter.id, false);
    window.RequestLetter();
    // Noted here without waiting for the server. Only this icon is replaced, because ShowPage
    // would take away the mark set above.
    letter.opened = true;
    SetIcon(m_rows[row], LookOf(letter));
}

// Reached on the letters tab only, as ShowPage hides the button on the other. One marked letter
// that still holds something stops the whole deletion, the empty ones included.
void CUIPost::DeleteMarked()
{
    std::vector<int32_t> letters;
    for (size_t i = 0; i < kRowCount; ++i)
    {
        if (!m_rows[i].mark->IsVisible())
            continue;
        const MailEntry& letter = g_Mailbox.letters.at(i + static_cast<size_t>(m_pages.First()));
        if (letter.hasAttachments)
            return g_pMsgMgr->ShowWarning(kMessageTakeOutFirst);
        letters.push_back(letter.id);
    }
    // Ids are handed over and not rows, since the page may be drawn anew while the question is
    // open.
    if (!letters.empty())
        AskDeletion(*this, std::move(letters));
}

void CUIPost::Write(const std::string& recipient)
{
    g_pUIHandler->GetUIPostSub()->OpenWrite(recipient);
}

// Forgets a refresh that is still out, so that ShowLetters takes the next list as a reason to open
// the box.
void CUIPost::Open()
{
    m_refresh.End();
    SendMail(Request(Command::Mail, MailSub::List));
}

void CUIPost::Refresh()
{
    m_refresh = SendMail(Request(Command::Mail, MailSub::List));
}

// ---- What the server says

void CUIPost::ShowLetters(std::vector<MailEntry> letters)
{
    g_Mailbox.letters = std::move(letters);
    // A list that comes late must neither open a box that has been closed since nor close the letter that is
    // being written.
    const bool isRefresh = m_refresh.IsOut();
    m_refresh.End();
    if (!IsVisible() && !isRefresh && !g_pUIHandler->IsAnyVisible<CUIPostSub>())
    {
        ShowTab(Tab::Letters);
        UpdatePos();
    }
    // A new list starts at its first page, also in a box that was open further on.
    m_pages.page = 0;
    ShowPage();
}

// An unknown id removes nothing, but the page is drawn again and loses its marks in either case.
void CUIPost::RemoveLetter(int32_t id)
{
    std::erase_if(g_Mailbox.letters, [id](const MailEntry& letter) { return letter.id == id; });
    ShowPage();
}

// Changes the icon and lets DeleteMarked accept the letter. It may have left the list by now,
// hence the check.
void CUIPost::MarkEmptied(int32_t id)
{
    if (MailEntry* letter = FindLetter(id))
        letter->hasAttachments = false;
    ShowPage();
}
