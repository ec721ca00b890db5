/*
 * Keeps references to talk windows and shows them as a button that unfolds into a list. New texts
 * mark an entry and start a blink; Tick() turns both into the state of one mark on the button. The
 * window's own region grows and shrinks with the list, because mouse input is tested against it.
 * Row n stands for entry n, so whatever changes the entries redraws the rows while the list is
 * open.
 */
#include "windows/messenger/UIMSNTalkCenter.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMSNTalk.h"

namespace
{
constexpr int kRowStep = 20;
constexpr int kRowHeight = 18;
constexpr float kBlinkSeconds = 10;
constexpr float kBlinkPhase = 0.5f;

constexpr Color kPlainColour = 0xFFAAAAAA;
constexpr Color kHighlightColour = 0xFFFFFFFF;

constexpr int32_t kTextTip = 2017;

std::string LabelOf(const CUIMSNTalk& talk)
{
    const std::string& partner = talk.GetPartner();
    return (talk.HasMemberCount(1) ? ShortenName(partner, 10, 7) : BracketName(partner, 8, 5)) +
           GetMessageText(kMessageTalk);
}
}  // namespace

bool CUIMSNTalkCenter::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMSNTalkCenter");
    const auto images = bind.Images<4>("Image_%d").Hide();
    m_button = images[0];
    m_mark = images[1];
    m_background = images[2];
    m_selection = images[3];
    m_button->SetVisible(true);
    m_rowMarks = bind.Images<kRowCount>("Image_Blink%d").Hide();

    for (CJ8UIImage* image : {m_button, m_mark})
        image->SetTooltipText(TipText(GetUIString(kTextTip)));

    const CJ8UIString& pattern = *bind.Text("Text_Roomlist").Hide();
    // The copies are made once and stay hidden until ShowRows() needs them. Each lies 20 below the
    // one before.
    Rect place = pattern.GetRegion();
    for (CJ8UIString*& row : m_rows)
    {
        row = &CreateCopyAs<CJ8UIString>(pattern);
        place.bottom = place.top + kRowHeight;
        row->SetRegion(place);
        row->SetVisible(false);
        place.top += kRowStep;
    }
    return true;
}

// ---- The talk windows in it

CUIMSNTalkCenter::Entry* CUIMSNTalkCenter::FindEntry(const CUIMSNTalk& talk)
{
    // The result points into m_entries and is void as soon as an entry is added or removed.
    const auto entry =
        std::ranges::find_if(m_entries, [&](const Entry& listed) { return listed.talk == &talk; });
    return entry == m_entries.end() ? nullptr : &*entry;
}

void CUIMSNTalkCenter::AddTalk(CUIMSNTalk& talk, bool blink)
{
    // A talk has one entry at most. If it is already listed, its mark stays as it was, whatever
    // blink says.
    if (!FindEntry(talk))
        m_entries.push_back({&talk, blink});
    if (!IsVisible())
        SetVisible(true);
    // Stopping the blink does not clear the marks. If another entry is marked, Tick() shows the
    // mark steadily.
    if (blink)
        m_blink.Start();
    else
        m_blink.Stop();
    if (m_listOpen)
        ShowRows();
}

void CUIMSNTalkCenter::AddLine(CUIMSNTalk& talk, std::string_view sender, std::string_view text, bool isNew)
{
    // A talk that is neither new nor listed gets its line below without a mark or blink here.
    if (isNew)
        AddTalk(talk, true);
    else if (Entry* entry = FindEntry(talk))
    {
        entry->marked = true;
        m_blink.Start();
        if (m_listOpen)
            ShowRows();
    }
    talk.AddChatLines(sender, text);
}

void CUIMSNTalkCenter::RemoveTalk(const CUIMSNTalk& talk)
{
    // Entries whose window no longer exists go out with the one asked for. Nothing is redrawn if
    // no entry was removed.
    if (std::erase_if(m_entries, [&](const Entry& entry) { return !entry.talk || entry.talk == &talk; }) == 0)
        return;
    if (m_entries.empty())
    {
        // The list is closed before the dock hides, because SetVisible() resets the state but does
        // not shrink the region or hide the rows.
        CloseList();
        SetVisible(false);
    }
    else if (m_listOpen)
        ShowRows();
}

void CUIMSNTalkCenter::Clear()
{
    m_entries.clear();
    CloseList();
    SetVisible(false);
}

// ---- The list

void CUIMSNTalkCenter::OpenList()
{
    m_listOpen = true;
    ShowRows();
}

void CUIMSNTalkCenter::CloseList()
{
    m_listOpen = false;
    m_selected = 0;
    // Back to the size of the button, so that the place where the list was no longer counts as
    // part of the dock.
    SetRegion(m_button->GetRegion());
    m_background->SetVisible(false);
    m_selection->SetVisible(false);
    for (size_t row = 0; row < kRowCount; ++row)
    {
        m_rows[row]->SetVisible(false);
        m_rowMarks[row]->SetVisible(false);
    }
}

void CUIMSNTalkCenter::ShowRows()
{
    // Two talks add 2 * 20 = 40 to the height of the button. Only the first nine entries get a
    // row; a later one moves up when an earlier one is removed.
    const int height = kRowStep * static_cast<int>(ShownCount());
    Rect dock = m_button->GetRegion();
    dock.bottom += height;
    SetRegion(dock);
    Rect list = m_background->GetRegion();
    list.bottom = list.top + height;
    m_background->SetRegion(list);
    m_background->SetVisible(true);
    m_selection->SetVisible(true);

    for (size_t row = 0; row < kRowCount; ++row)
    {
        // An entry without a window keeps its row, blank and hidden, so that row and entry numbers
        // still agree.
        const CUIMSNTalk* talk = row < m_entries.size() ? m_entries[row].talk.Get() : nullptr;
        m_rows[row]->SetString(talk ? LabelOf(*talk) : "");
        m_rows[row]->SetColor(kPlainColour);
        m_rows[row]->SetVisible(talk != nullptr);
        m_rowMarks[row]->SetVisible(talk && m_entries[row].marked);
    }
    m_selected = 0;
    Highlight(0);
}

void CUIMSNTalkCenter::Highlight(size_t row)
{
    m_rows[m_selected]->SetColor(kPlainColour);
    m_selected = row;
    m_rows[row]->SetColor(kHighlightColour);
    m_selection->SetPos(m_selection->GetPos().x, m_background->GetPos().y + kRowStep * static_cast<int>(row));
}

void CUIMSNTalkCenter::Restore(size_t row)
{
    // The entry itself is not removed here; the manager is only asked to show the talk.
    CUIMSNTalk* talk = m_entries[row].talk;
    CloseList();
    if (talk)
        g_pMSNTalkMgr->ShowTalk(*talk, true);
}

// ---- The window

void CUIMSNTalkCenter::SetVisible(bool visible)
{
    if (!visible)
    {
        m_listOpen = false;
        m_selected = 0;
        m_blink.Stop();
    }
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIMSNTalkCenter::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const bool pressed = (flags & mouse::kLeftPress) != 0;
    if (pressed && m_button->IsIn(point))
    {
        if (m_listOpen)
            CloseList();
        else
            OpenList();
        return kMouseTaken;
    }
    if (m_listOpen && IsIn(point))
    {
        const int y = point.y - m_background->GetPos().y;
        const auto row = static_cast<size_t>(y / kRowStep);
        // The division rounds toward zero, so a point 5 above the list would give row 0. The sign
        // of y is therefore tested as well.
        if (y >= 0 && row < ShownCount())
        {
            if (row != m_selected)
                Highlight(row);
            if (pressed)
            {
                Restore(row);
                return kMouseTaken;
            }
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNTalkCenter::Tick()
{
    // After 10 seconds the blinking ends, and the mark stays lit as long as an entry is marked. An
    // entry loses its mark only by leaving the list.
    if (m_blink.IsRunning() && m_blink.Seconds() > kBlinkSeconds)
        m_blink.Stop();
    const bool marked = std::ranges::any_of(m_entries, &Entry::marked);
    m_mark->SetVisible(m_blink.IsRunning() ? m_blink.IsLit(kBlinkPhase, 2 * kBlinkPhase) : marked);
    if (IsVisible())
        CJ8UIBase::Tick();
}
