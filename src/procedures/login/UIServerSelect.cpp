/*
 * Shows the server groups as tabs and the servers of the open group as rows, and passes the chosen
 * server to the server selection procedure. FillServerWindow is the entry point once
 * g_ServerGroups is filled: it labels the tabs and restores the selection saved in the user's
 * file. The state is just m_group and m_row, and servers are looked up from these two each time.
 * Opening a group clears the row, so a row has to be selected after its group.
 */
#include "procedures/login/UIServerSelect.h"

#include "base/Log.h"
#include "data/Texts.h"
#include "procedures/GameProcServerSelect.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "world/ServerList.h"

namespace
{

constexpr std::string_view kClassName = "CUIServerSelect";
constexpr std::string_view kGroupKey = "GROUPID";
constexpr std::string_view kRowKey = "SERVERID";

constexpr int32_t kUIStringTitle = 11;
constexpr int32_t kUIStringExit = 15;
constexpr int32_t kUIStringConnect = 16;
constexpr int32_t kTextMaintenance = 10;

constexpr size_t kBackgroundCount = 14;
constexpr uint8_t kBackgroundAlpha = 153;
constexpr Color kNoteColor = 0xFF30D200;

constexpr int kHighLoadPercent = 75;
constexpr int kMiddleLoadPercent = 20;

constexpr UVRect kMarker{0, 0.925781f, 0.476563f, 0.974609f};
constexpr UVRect kPlayerKillingMarker{0, 0.869141f, 0.476563f, 0.917969f};
// For a layout that has no player-killing marks.
constexpr UVRect kPlainMarker{0.458984f, 0.724609f, 0.931641f, 0.779279f};

// Without the text a blank is shown and the lack is logged, so the row still works.
std::string MaintenanceText()
{
    if (g_StringTable.Find(kTextMaintenance))
        return GetTableString(kTextMaintenance);
    WriteLog("EASY_MSG_SERVERUPDATE: 이지코드 테이블이 없습니다.");
    return " ";
}

}  // namespace

bool CUIServerSelect::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, kClassName);
    // Opening a group drops the selected row, so a click on the group that is already open is
    // ignored. MouseProc opens groups on the press, and a click that follows on the release must
    // not undo a selection.
    m_groupButtons = bind.Buttons<kGroupCount>("Button_Group%d").Hide().OnClick([this](int key) {
        if (key != m_group)
            SelectGroup(key);
    });
    BindRows();
    BindBackground();
    bind.Button("Button_Exit").Caption(GetUIString(kUIStringExit)).OnClick([] { platform::RequestQuit(); });
    bind.Button("Button_Connect").Caption(GetUIString(kUIStringConnect)).OnClick([this] {
        RequestSelectedServer();
    });
    m_marker = bind.Image("Image_SelectServer");
    bind.Text("uitext_0").Caption(GetUIString(kUIStringTitle));

    // Writes to the controls of all rows and to the marker, so it has to come after they are
    // bound.
    ClearServerRows();
    return true;
}

void CUIServerSelect::BindRows()
{
    const ChildBinder bind(*this, kClassName);
    for (int i = 0; i < kRowCount; ++i)
    {
        const auto id = [i](std::string_view pattern) { return ChildBinder::NumberedID(pattern, i); };
        Row& row = m_rows[i];
        row.area = bind.Control(id("Area_Server%d"));
        row.name = bind.Text(id("Text_Server%d"));
        row.name->AddStyle(text_style::kLeft);
        row.highLoad = bind.Progress(id("Progress_HighServer%d"));
        row.middleLoad = bind.Progress(id("Progress_MidServer%d"));
        row.lowLoad = bind.Progress(id("Progress_LowServer%d"));
        row.state = bind.Text(id("Text_ServerState%d"));
        row.full = bind.Image(id("Image_ServerState%d"));
        row.playerKilling = bind.Image(id("Image_PK%d"));
        // The mark lies over the whole row, at the same place as the selection marker.
        row.playerKilling->SetPos(row.area->GetPos());
        bind.Text(id("Text_Adult%d")).Hide()->SetColor(kNoteColor);
    }
}

void CUIServerSelect::BindBackground()
{
    const ChildBinder bind(*this, kClassName);
    for (CJ8UIImage* image : bind.Images<kBackgroundCount>("Image_bg_%d"))
        image->SetAlpha(kBackgroundAlpha);

    // The layout has a banner for each region in which the game is run.
    for (const char* id : {"Image_bg_Usa", "Image_bg_Kor", "Image_bg_Tai", "Image_bg_Jpn"})
        bind.Image(id).Hide();
    // One banner is shown, and the others are hidden above.
    bind.Image("Image_bg_Chn")->SetVisible(true);
}

void CUIServerSelect::FillServerWindow()
{
    // The number of a button is the key of its group. A group whose key is not below kGroupCount
    // gets no button.
    for (int key = 0; key < kGroupCount; ++key)
    {
        const ServerGroup* group = GroupOfButton(key);
        m_groupButtons[key]->SetText(group ? group->name : "");
        m_groupButtons[key]->SetVisible(group != nullptr);
    }
    SetVisible(true);
    RestoreSelection();
}

void CUIServerSelect::RestoreSelection()
{
    CIniFile file(UserFilePath(kUserDataFile));
    const int key = file.GetInt(kGameSection, kGroupKey, 0);
    // The list may have changed since the selection was saved. A group that is gone gives way to
    // the first one, and a row that is gone to row 0.
    if (!GroupOfButton(key))
    {
        SelectFirstGroup();
        return;
    }

    SelectGroup(key);
    const int row = file.GetInt(kGameSection, kRowKey, 0);
    SelectRow(ServerInRow(row) ? row : 0);
}

void CUIServerSelect::SaveSelection() const
{
    CIniFile file(UserFilePath(kUserDataFile));
    file.SetInt(kGameSection, kGroupKey, m_group);
    file.SetInt(kGameSection, kRowKey, m_row);
}

void CUIServerSelect::SelectFirstGroup()
{
    // Only button 0 is tried. Without a group there, none is open, and SelectRow finds no server
    // and changes nothing.
    SelectGroup(GroupOfButton(0) ? 0 : kNone);
    SelectRow(0);
}

void CUIServerSelect::SelectGroup(int key)
{
    m_group = key;
    // The rows are emptied first, because ShowGroupServers writes only the rows that have a server
    // and would leave old names in the rest.
    ClearServerRows();
    ShowGroupServers();
}

void CUIServerSelect::SelectRow(int row)
{
    // A row without a server leaves the present selection as it is.
    if (!ServerInRow(row))
        return;
    // Set before the marker is placed, as PlaceSelectionMarker takes the marker's look from m_row.
    m_row = row;
    PlaceSelectionMarker(row);
}

void CUIServerSelect::ClearServerRows()
{
    for (const Row& row : m_rows)
    {
        row.name->SetString("");
        row.state->SetString("");
        for (CJ8UIBase* control : std::initializer_list<CJ8UIBase*>{row.highLoad, row.middleLoad, row.lowLoad,
                                                                    row.state, row.full, row.playerKilling})
            control->SetVisible(false);
    }
    // Both are reset, so that a double-click in the new group is not judged by a row of the old
    // one.
    m_row = m_previousRow = kNone;
    PlaceSelectionMarker(kNone);
}

void CUIServerSelect::ShowGroupServers()
{
    // ServerInRow returns null after the last server and also at kRowCount, so the loop stays
    // within m_rows.
    for (int i = 0; const GameServer* server = ServerInRow(i); ++i)
    {
        const Row& row = m_rows[i];
        // A server under maintenance shows a note in place of its load.
        const bool closed = server->open == GameServer::kUnderMaintenance;
        row.name->SetString(server->name);
        row.playerKilling->SetVisible(server->IsPlayerKilling());
        row.state->SetColor(closed ? kNoteColor : kWhite);
        row.state->SetVisible(closed);
        if (closed)
            row.state->SetString(MaintenanceText());
        else
            SetServerGauge(row, server->capacity, server->users);
    }
}

void CUIServerSelect::SetServerGauge(const Row& row, int capacity, int users)
{
    // Also keeps the division below from a capacity of 0: with no users, such a server counts as
    // full.
    if (users >= capacity)
    {
        row.full->SetVisible(true);
        return;
    }

    // The limits belong to the higher level. Of a capacity of 1000, 750 users give 75 and the high
    // gauge, 749 give 74 and the middle one, and 199 give 19 and the low one.
    const int percent = users * 100 / capacity;
    J8UIProgress* gauge = percent >= kHighLoadPercent     ? row.highLoad
                          : percent >= kMiddleLoadPercent ? row.middleLoad
                                                          : row.lowLoad;
    gauge->SetRange(0, capacity);
    gauge->SetValues(users);
    gauge->SetVisible(true);
}

void CUIServerSelect::PlaceSelectionMarker(int row)
{
    m_marker->SetVisible(row != kNone);
    if (row == kNone)
        return;

    // The place comes from the argument, but the look comes from the selected row. While nothing
    // is selected the marker follows the mouse, and selected is null, so it has the ordinary look.
    const GameServer* selected = ServerInRow(m_row);
    m_marker->SetPos(m_rows[row].area->GetPos());
    // The first mark stands for all of them: a layout without it has another picture for the
    // marker.
    if (!GetChildByID("Image_PK0"))
        m_marker->SetUVRect(kPlainMarker);
    else
        m_marker->SetUVRect(selected && selected->IsPlayerKilling() ? kPlayerKillingMarker : kMarker);
}

void CUIServerSelect::Tick()
{
    // Repeated on every tick, so the tabs follow m_group whichever way it was changed.
    SelectTab(m_groupButtons, m_group);
    CJ8UIBase::Tick();
}

MouseResult CUIServerSelect::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const CGameProcServerSelect* procedure = CGameProc::s_pProcServerSelect;
    // While the procedure is busy with a choice, no other server or group can be picked.
    if (!IsVisible() || (procedure && procedure->IsBusy()))
        return kMouseIgnored;

    MouseProcRows(flags, point);

    // Like a tab, a group opens on the press.
    if (m_group != kNone && (flags & mouse::kLeftPress))
        for (CJ8UIButton* button : m_groupButtons)
            if (button->IsVisible() && button->IsIn(point))
                ReceiveMessage(button, UIMessage::Click);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIServerSelect::MouseProcRows(MouseFlags flags, Point point)
{
    int row = kNone;
    for (int i = 0; row == kNone && ServerInRow(i); ++i)
        if (m_rows[i].area->IsIn(point))
            row = i;

    // Until a row is selected, the marker shows the row under the mouse and disappears when there
    // is none.
    if (m_row == kNone)
        PlaceSelectionMarker(row);
    if (row == kNone)
        return;

    if (flags & mouse::kLeftPress)
    {
        // Remembers the selection from before this press, for the double-click. With row 1
        // selected, a press on row 3 leaves 1 and 3, so a double-click right after it does not
        // connect. A further press makes both 3, and then a double-click does.
        m_previousRow = m_row;
        SelectRow(row);
    }
    else if ((flags & mouse::kLeftDoubleClick) && m_row == m_previousRow)
        RequestSelectedServer();
}

void CUIServerSelect::RequestSelectedServer() const
{
    // Null while no row is selected, in which case the button does nothing.
    const GameServer* server = ServerInRow(m_row);
    if (server && CGameProc::s_pProcServerSelect)
        CGameProc::s_pProcServerSelect->SelectServer(static_cast<int16_t>(m_group), server->id);
}

const ServerGroup* CUIServerSelect::GroupOfButton(int key)
{
    // Checked before the cast below, so a large number from the saved file cannot wrap round to a
    // valid key.
    if (key < 0 || key >= kGroupCount)
        return nullptr;
    const auto group = g_ServerGroups.find(static_cast<int16_t>(key));
    return group == g_ServerGroups.end() ? nullptr : &group->second;
}

// Rows follow the order of the group's servers, so row 2 is the third entry, and servers from
// kRowCount on are not reachable. The pointer leads into g_ServerGroups and must not be kept when
// that list is replaced.
const GameServer* CUIServerSelect::ServerInRow(int row) const
{
    const ServerGroup* group = GroupOfButton(m_group);
    if (!group || row < 0 || row >= kRowCount || row >= std::ssize(group->servers))
        return nullptr;
    return &std::next(group->servers.begin(), row)->second;
}
