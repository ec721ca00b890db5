/*
 * Lists names that the talk window hands over and gives the chosen one back to it as an
 * invitation. ShowList fills the list, and m_list then decides which name stands in which row as
 * the player scrolls. The selection is kept as an item rather than a row, so its mark is placed
 * anew for every drawing.
 */
#include "windows/messenger/UIMSNInviteFriend.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMSNTalk.h"
#include "windows/shell/CommonTexts.h"

namespace
{
constexpr int kRowGap = 8;
constexpr int kRowFilled = 4;
constexpr int kSelectionLift = 3;

constexpr int32_t kTextInvite = 22;
constexpr int32_t kTextTitle = 157;
constexpr int32_t kMessageNobody = 50017;
}  // namespace

bool CUIMSNInviteFriend::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMSNInviteFriend");
    m_area = bind.Text("Text_List");
    m_selection = bind.Image("Image_Select").Hide();
    m_scrollBar = bind.ScrollBar("Scrollbar_list").Hide();
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    // The window closes even when InviteSelected finds nobody to invite.
    bind.Button("Button_0").Caption(GetUIString(kTextInvite)).OnClick([this] {
        InviteSelected();
        SetVisible(false);
    });
    bind.Button("Button_1").Caption(GetUIString(kTextClose)).OnClick([this] { SetVisible(false); });

    m_rows = CreateTextRows(*this, *m_area, kRowGap, kRowFilled);
    // The number of rows is fixed here, once the area's font and height are known. A row beyond
    // the last name gets no item and is blanked, which wipes what an earlier, longer list left
    // there.
    m_list.Attach(*this, *m_scrollBar, static_cast<int>(m_rows.size()), [this](int row, auto item) {
        m_rows[static_cast<size_t>(row)]->SetString(item ? m_names[static_cast<size_t>(*item)] : "");
    });
    return true;
}

void CUIMSNInviteFriend::ShowList(std::vector<std::string> names)
{
    // The names must be in place before the list is reset, because the row callback looks its
    // items up in them.
    m_names = std::move(names);
    // The area lies behind the rows and carries the message for an empty list, so it has to be
    // cleared when there are names.
    m_area->SetString(m_names.empty() ? GetMessageText(kMessageNobody) : "");
    m_list.Reset(static_cast<int>(m_names.size()));
    m_list.Select(0);
    // With five rows the bar appears from the sixth name on. Tick also goes by it, so a list that
    // fits does not scroll.
    m_scrollBar->SetVisible(m_names.size() > m_rows.size());
    SetVisible(true);
}

void CUIMSNInviteFriend::SetVisible(bool visible)
{
    // Runs for every way of closing, after an invitation too, so the talk window learns of each.
    if (!visible)
        m_talk.OnInviteListClosed();
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIMSNInviteFriend::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // A press that selects no row goes on to the base class.
    if (flags & mouse::kLeftPress)
        for (size_t row = 0; row < m_rows.size(); ++row)
            if (m_rows[row]->IsIn(point) && m_list.SelectRow(static_cast<int>(row)))
                return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNInviteFriend::Tick()
{
    // TakeWheelLines comes last because it takes the turn from the input; a turn made elsewhere
    // must be left for other windows.
    if (IsVisible() && !IsMessageInTheWay() && m_scrollBar->IsVisible() &&
        m_area->IsIn(g_pJ8UIManager->GetPointer()))
        if (const int lines = TakeWheelLines())
            m_list.ScrollTo(m_list.GetFirstItem() + lines);
    CJ8UIBase::Tick();
}

void CUIMSNInviteFriend::Render()
{
    if (!IsVisible())
        return;
    PlaceSelection();
    CJ8UIBase::Render();
}

void CUIMSNInviteFriend::PlaceSelection()
{
    const std::optional<int> item = m_list.GetSelection();
    // A selected item that is scrolled out of sight has no row, and its mark is hidden.
    const std::optional<int> row = item ? m_list.RowOfItem(*item) : std::nullopt;
    m_selection->SetVisible(row.has_value());
    if (row)
        m_selection->SetPos(m_rows[static_cast<size_t>(*row)]->GetPos() - Point{0, kSelectionLift});
}

// Nobody, when the chosen friend is scrolled out of sight.
void CUIMSNInviteFriend::InviteSelected()
{
    const std::optional<int> item = m_list.GetSelection();
    if (!item || !m_list.RowOfItem(*item))
        return;
    m_talk.Invite(m_names[static_cast<size_t>(*item)]);
}
