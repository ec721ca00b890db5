/*
 * Shows the player's connection state and a scrolling list of groups and friends, and turns
 * presses on its rows into selection, folding, menus and talks. The data belongs to g_pIrc; this
 * window keeps a flat copy of the rows, which Tick() rebuilds after m_rowsChanged has been set.
 * The row list then has FillRow() draw each visible item into a fixed set of controls. Presses go
 * the other way, from a point to a row, an item and PressRow(). Rows react only when the messenger
 * is online and its lists are loaded.
 */
#include "windows/messenger/UIMessanger.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/UIMsgBox.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMSNAddFriend.h"
#include "windows/messenger/UIMSNFriendMenu.h"
#include "windows/messenger/UIMSNGroupMenu.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/messenger/UIMSNMoveGroup.h"
#include "windows/messenger/UIMSNRegroupName.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kRowStep = 20;
constexpr int kRowHeight = 18;
constexpr float kDoublePressSeconds = 0.3f;

constexpr Color kGroupColour = 0xFFB9B900;
constexpr Color kFriendColour = 0xFFFFFFFF;

constexpr int32_t kTextGuildTab = 67;
constexpr int32_t kTextFriendsTab = 92;
constexpr int32_t kTextTitle = 94;
constexpr int32_t kTextButtons[] = {96, 97, 98, 99};
constexpr int32_t kTableTextOnline = 207;
constexpr int32_t kTableTextOffline = 208;
constexpr int32_t kTableTextAddFriendTip = 2011;
constexpr int32_t kTableTextNewGroupTip = 2012;
constexpr int32_t kTableTextCloseTip = 2013;

constexpr int32_t kMessageWillRetry = 50006;
constexpr int32_t kMessageEmptyGroup = 50024;
constexpr int32_t kMessageLoadingLists = 50027;

// The group is recognised by its address, not its name. This also says nothing of whether the row
// is the group's heading or a friend in it; IsGroup() tells that.
bool IsUngrouped(const MessengerRow& row)
{
    return row.group == &g_pIrc->friends.ungrouped;
}

std::string LabelOf(const MessengerRow& row)
{
    if (row.IsGroup())
        return ShortenName(IsUngrouped(row) ? GetMessageText(kMessageUngrouped) : row.group->name, 18, 15) +
               row.group->CountText(GetMessageText(kMessageEmptyGroup));

    const MessengerFriend& member = *row.member;
    // Only the name of an online friend is shortened.
    const std::string name = member.online ? ShortenName(member.name, 13, 10) : member.name;
    // An area such as "(Town@3)" loses everything from the '@' on and gets its bracket back, which
    // gives "(Town)". Without an '@' it is shown unchanged.
    const size_t zone = member.area.find('@');
    return name + (zone == std::string::npos ? member.area : member.area.substr(0, zone) + ")");
}
}  // namespace

CUIMessanger::CUIMessanger() : CJ8UIBase(Escape::Closes)
{
    g_pMessanger = this;
}

CUIMessanger::~CUIMessanger()
{
    // Cleared before the disconnection, so that whatever this sets off finds no window through the
    // pointer.
    g_pMessanger = nullptr;
    if (g_pIrc)
        g_pIrc->Disconnect();
}

bool CUIMessanger::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMessanger");
    m_classMarks = bind.Buttons<4>("Button_OnChr%d").Hide();
    m_tabs = bind.Buttons<2>("Button_Tab%d").Hide();
    m_tabs[0]->SetVisible(true);
    m_tabs[0]->SetText(GetUIString(kTextFriendsTab));
    m_tabs[1]->SetText(GetUIString(kTextGuildTab));

    // The second and fourth have never had a use.
    const auto buttons =
        bind.Buttons<4>("Button_%d").OnClick([this](int i) { OpenDialog(static_cast<Dialog>(i)); });
    // The index of a button doubles as its Dialog value above, so the order of the buttons and
    // that of the enumeration belong together.
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->SetText(GetUIString(kTextButtons[i]));
    buttons[1]->SetState(UIState::Disabled);
    buttons[3]->SetState(UIState::Disabled);
    buttons[0]->SetTooltipText(TipText(GetTableString(kTableTextAddFriendTip)));
    buttons[2]->SetTooltipText(TipText(GetTableString(kTableTextNewGroupTip)));
    m_closeButton = bind.Button("Button_4").OnClick([this] { SetVisible(false); });
    m_closeButton->SetTooltipText(TipText(GetTableString(kTableTextCloseTip)));
    bind.Button("Button_Refresh")->SetState(UIState::Disabled);

    m_selection = bind.Image("Image_Select").Hide();
    m_area = bind.Text("Text_ID");
    m_ownId = bind.Text("Text_MyID");
    m_message = bind.Text("Text_Message").Hide();
    m_moveArea = bind.Control("Area_Move");
    m_stateArea = bind.Control("Area_MyState");
    m_scrollBar = bind.ScrollBar("Scrollbar_Page").Hide();
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    SetDragRect(m_moveArea->GetRegion());

    // These two icons are also the patterns for the icons in the rows, so they must exist before
    // CreateRows().
    m_onlineIcon = &CreateChild<CJ8UIBase>();
    m_onlineIcon->LoadFromFile("UI\\msn_online.uif");
    m_offlineIcon = &CreateChild<CJ8UIBase>();
    m_offlineIcon->LoadFromFile("UI\\msn_offline.uif");
    ShowStateIcon(false);
    CreateRows();
    // FillRow() writes into the controls that CreateRows() makes, so the list is attached after
    // it.
    m_list.Attach(*this, *m_scrollBar, kRowCount, [this](int row, auto item) { FillRow(row, item); });
    return true;
}

void CUIMessanger::PlaceStateIcons()
{
    m_offlineIcon->SetPos(m_stateArea->GetPos());
    m_onlineIcon->SetPos(m_stateArea->GetPos());
}

void CUIMessanger::SetClassMark(int classCode)
{
    const bool promoted = GetClassTier(classCode) > 0;
    // Each range skips one code before its last mark. Without promotion, 53, 54 and 55 give 0, 1
    // and 2, and 57 gives 57 - 54 = 3; with promotion, 63, 64, 65 and 67 do the same.
    const int mark =
        promoted ? classCode - (classCode <= 65 ? 63 : 64) : classCode - (classCode <= 55 ? 53 : 54);
    m_classMark.reset();
    for (CJ8UIButton* button : m_classMarks)
        button->SetVisible(false);
    // A class outside these ranges gets no mark, and m_classMark stays empty, so Render() leaves
    // the buttons alone.
    if (mark < 0 || mark >= static_cast<int>(m_classMarks.size()))
        return;
    m_classMark = static_cast<size_t>(mark);
    m_classMarks[*m_classMark]->SetVisible(true);
}

// ---- The connection

void CUIMessanger::ShowConnection(MessengerState state)
{
    // Being logged in is not yet being online: the icon and name already show the player as
    // online, while the message about loading stays until the Online state hides it.
    switch (state)
    {
    case MessengerState::Closed:
        g_pUIHandler->GetUIMSNLogMessage()->Show(CUIMSNLogMessage::Kind::NotConnected);
        ShowOwnId(kTableTextOffline);
        ShowStateMessage(kMessageNotConnected);
        return ShowStateIcon(false);
    case MessengerState::Starting:
        ShowOwnId(kTableTextOffline);
        ShowStateMessage(kMessageWillRetry);
        return ShowStateIcon(false);
    case MessengerState::LoggedIn:
        ShowStateMessage(kMessageLoadingLists);
        m_message->SetVisible(true);
        g_pUIHandler->GetUIMSNLogMessage()->Show(CUIMSNLogMessage::Kind::LoggedIn);
        ShowOwnId(kTableTextOnline);
        return ShowStateIcon(true);
    case MessengerState::Online: return m_message->SetVisible(false);
    default: return;
    }
}

void CUIMessanger::ShowOwnId(int32_t stateText)
{
    std::string text = ShortenName(GetMSNID(), 11, 7);
    // Without a state text the empty brackets are left out too.
    if (const std::string& state = GetTableString(stateText); !state.empty())
        text += "(" + state + ")";
    m_ownId->SetString(text);
    // The tooltip gives the full name, as the label may show a shortened one.
    m_ownId->SetTooltipText(GetMSNID());
}

void CUIMessanger::ShowStateIcon(bool online)
{
    m_onlineIcon->SetVisible(online);
    m_offlineIcon->SetVisible(!online);
}

void CUIMessanger::ShowStateMessage(int32_t messageId)
{
    const std::string& text = GetMessageText(messageId);
    // Without a text, the message on screen stays as it is.
    if (text.empty())
        return;
    m_message->SetString(text);
    m_message->SetVisible(true);
}

// ---- The window

void CUIMessanger::SetVisible(bool visible)
{
    if (visible)
        g_pUIHandler->GetUIGameInfo()->OnFriendWindowShown(true);
    else
    {
        // The dialogs and the selection do not outlast the window, so it opens again without them.
        CloseDialogs();
        Deselect();
    }
    CJ8UIBase::SetVisible(visible);
}

bool CUIMessanger::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // While the lists load, only the close button works; a message in the way blocks that one as
    // well. The message counts as handled in either case.
    if (IsMessageInTheWay() || (g_pIrc->IsLoadingLists() && sender != m_closeButton))
        return true;
    CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

MouseResult CUIMessanger::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (IsMessageInTheWay() && IsIn(point))
        return kMouseTaken;

    if ((flags & mouse::kLeftPress) && m_moveArea->IsIn(point))
    {
        // The move area is also the drag area. Taking the press here keeps the window from being
        // dragged away while a name is being typed in one of these dialogs.
        if ((m_addFriend && m_addFriend->IsVisible()) || (m_groupName && m_groupName->IsVisible()))
            return kMouseTaken;
        CloseDialogs();
    }
    // Other mouse input still reaches the base class while the rows are closed to it.
    const bool takesRows = !g_pIrc->IsLoadingLists() && g_pIrc->GetState() == MessengerState::Online;
    if (takesRows && (flags & (mouse::kLeftPress | mouse::kRightPress)) && TakeRowPress(flags, point))
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMessanger::Tick()
{
    // The exchange clears the flag, so several changes between two ticks cost one rebuild.
    if (!std::exchange(m_rowsChanged, false))
        return;
    // The rows must be in place before the count is set, since FillRow() looks items up in m_rows.
    // Item numbers and pointers into the old list are void from here on.
    m_rows = g_pIrc->friends.ListRows();
    m_list.SetItemCount(static_cast<int>(m_rows.size()));
    m_scrollBar->SetVisible(m_rows.size() > kRowCount);
}

void CUIMessanger::Render()
{
    if (!IsVisible())
        return;
    // Set again for each drawing, so that the mouse cannot leave the tabs or the class mark in
    // another state.
    m_tabs[0]->SetState(UIState::Down);
    m_tabs[1]->SetState(UIState::Normal);
    if (m_classMark)
        m_classMarks[*m_classMark]->SetState(UIState::Down);
    // Done at drawing time, so the bar follows the list after scrolling or a rebuild.
    PlaceSelection();
    CJ8UIBase::Render();
}

// ---- The rows

void CUIMessanger::CreateRows()
{
    // A layout need not have the first two.
    const ChildBinder bind = ChildBinder(*this, "CUIMessanger").Optional();
    // The patterns stay hidden; only their copies in the rows are shown.
    const CJ8UIBase& open = *bind.Control("Image_Open").Hide();
    const CJ8UIBase& closed = *bind.Control("Image_Closed").Hide();
    // Each row holds the controls for a group and for a friend alike, and FillRow() decides which
    // of them are visible.
    for (RowControls& row : m_rowControls)
    {
        row.label = &CreateChild<CJ8UIString>();
        row.label->SetFont(m_area->GetFont());
        row.label->SetStyle(m_area->GetStyle());
        row.open = &CreateCopy(open);
        row.closed = &CreateCopy(closed);
        row.online = &CreateCopy(*m_onlineIcon);
        row.offline = &CreateCopy(*m_offlineIcon);
    }
}

Point CUIMessanger::RowCorner(int row) const
{
    return m_area->GetPos() + Point{0, kRowStep * row};
}

void CUIMessanger::FillRow(int row, std::optional<int> item)
{
    const RowControls& controls = m_rowControls[static_cast<size_t>(row)];
    // A row past the end of the list gets an empty entry. The tests for item come first in the
    // conditions below, so its group and member are not followed.
    const MessengerRow shown = item ? m_rows[static_cast<size_t>(*item)] : MessengerRow{};
    const Point corner = RowCorner(row);
    const bool isGroup = item && shown.IsGroup();
    const auto place = [](CJ8UIBase* icon, Point at, bool show) {
        icon->SetPos(at);
        icon->SetVisible(show);
    };
    place(controls.open, corner, isGroup && shown.group->expanded);
    place(controls.closed, corner, isGroup && !shown.group->expanded);
    place(controls.online, corner + Point{20, 0}, item && !isGroup && shown.member->online);
    place(controls.offline, corner + Point{20, 0}, item && !isGroup && !shown.member->online);

    // A group has its folding icon at the corner and its text at 20. A friend is indented by one
    // step, with the icon at 20 and the text at 40.
    const Point text = corner + (isGroup ? Point{20, 1} : Point{40, 3});
    controls.label->SetRegion({text.x, text.y, m_area->GetRegion().right, text.y + kRowHeight});
    controls.label->SetColor(isGroup ? kGroupColour : kFriendColour);
    controls.label->SetString(item ? LabelOf(shown) : "");
}

void CUIMessanger::PlaceSelection()
{
    const std::optional<int> item = m_list.GetSelection();
    // A selected item that is scrolled out of view has no row. The bar is hidden then, but the
    // selection remains.
    const std::optional<int> row = item ? m_list.RowOfItem(*item) : std::nullopt;
    m_selection->SetVisible(row.has_value());
    if (row)
        m_selection->SetPos(RowCorner(*row) +
                            Point{18, m_rows[static_cast<size_t>(*item)].IsGroup() ? -2 : 0});
}

void CUIMessanger::Deselect()
{
    m_list.Select({});
    m_selection->SetVisible(false);
}

const MessengerRow* CUIMessanger::GetSelected() const
{
    const std::optional<int> item = m_list.GetSelection();
    // The pointer leads into m_rows and holds only until Tick() replaces them.
    return item ? &m_rows[static_cast<size_t>(*item)] : nullptr;
}

std::optional<int> CUIMessanger::ItemAt(Point point) const
{
    const Rect& area = m_area->GetRegion();
    const int y = point.y - area.top;
    // Rows are 20 apart and a remainder of up to 18 counts as a hit, so only the last pixel line
    // of each step is a gap. A y of 45 has the remainder 5 and falls in row 2. Negative values are
    // refused first, as -5 / 20 would also give row 0.
    if (y < 0 || point.x < area.left || point.x > area.right - 5 || y % kRowStep > kRowHeight)
        return std::nullopt;
    return m_list.ItemInRow(y / kRowStep);
}

// False for a press that is not the rows' own.
bool CUIMessanger::TakeRowPress(MouseFlags flags, Point point)
{
    const bool left = (flags & mouse::kLeftPress) != 0;
    if (!IsIn(point))
        return false;
    // Any left press in the window closes the menus, even one that hits no row.
    if (left)
        HideMenus(Menu::Both);

    const std::optional<int> item = ItemAt(point);
    if (item)
        PressRow(*item, left, point);
    else if (left && m_area->IsIn(point))
        Deselect();
    // A press on the empty part of the list deselects but is not claimed, so the base class still
    // sees it.
    return item.has_value();
}

void CUIMessanger::PressRow(int item, bool left, Point point)
{
    const MessengerRow row = m_rows[static_cast<size_t>(item)];
    // The heading of the ungrouped friends cannot be selected or folded and has no menu. The
    // friends under it pass on.
    if (IsUngrouped(row) && row.IsGroup())
        return;

    // This must be worked out before the time and the selection are overwritten below. Left
    // presses on one friend at 10.0 and 10.25 seconds open a talk; at 10.0 and 10.4 they do not,
    // and the second counts as a new first press.
    const bool again = m_list.GetSelection() == item && m_lastRowPress &&
                       GetElapsedTime() - *m_lastRowPress <= kDoublePressSeconds;
    // A right press clears the time, so it cannot be half of a double press.
    m_lastRowPress = left ? std::optional(GetElapsedTime()) : std::nullopt;
    m_list.Select(item);

    if (!left)
    {
        // The menu of the other kind is hidden first, so that the two are not open together.
        HideMenus(row.IsGroup() ? Menu::Friend : Menu::Group);
        OpenRowMenu(row.IsGroup(), point);
    }
    else if (row.IsGroup())
    {
        row.group->expanded = !row.group->expanded;
        // The rows themselves change at the next Tick(), so m_rows stays intact while the press is
        // handled.
        m_rowsChanged = true;
    }
    else if (again)
        TalkToSelected();
}
