#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"
#include "ui/WindowId.h"
#include "windows/messenger/FriendGroups.h"

#include <array>

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIScrollBar;
class CJ8UIString;
class CUIMSNAddFriend;
class CUIMSNFriendMenu;
class CUIMSNGroupMenu;
class CUIMSNMoveGroup;
class CUIMSNRegroupName;

enum class MessengerState
{
    Closed = 0,       // given up
    Unscheduled = 1,  // nobody has asked for it yet
    Starting = 2,     // the connection has failed or ended
    LoginFailed = 3,
    Waiting = 4,  // for the time of the next attempt
    Connecting = 5,
    LoggingIn = 6,
    LoggedIn = 7,
    Online = 8,  // with the friend list
};

// The lists that come as one text.
enum class MessengerList
{
    Groups,
    Friends,
    Areas,
};

// The messenger's friend list, with its dialogs and menus. It shows the connection's state too.
class CUIMessanger : public CJ8UIBase
{
public:
    // The dialogs that one of the window's buttons opens, by that button.
    enum class Dialog
    {
        None = -1,
        AddFriend = 0,
        GroupName = 2,
    };

    enum class Menu
    {
        Friend = 0,
        Group = 1,
        Both = 2,
    };

    CUIMessanger();
    ~CUIMessanger() override;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    void PlaceStateIcons();
    // Also takes over the player's name, under which the messenger knows it.
    void SetClassMark(int classCode);
    // Deletes the friends on the server and connects anew under the present name.
    void OnOwnRename(int classCode);

    // ---- The connection

    MessengerState GetConnectionState() const { return m_state; }
    void SetConnectionState(MessengerState state);
    void SetRetryTime(TimePoint time);
    bool IsRetryDue() const;
    void Disconnect();

    // ---- Dialogs and menus (UIMessangerDialogs.cpp)

    void OpenDialog(Dialog dialog);
    void OnDialogClosed() { m_openDialog = Dialog::None; }
    void CloseDialogs(Dialog keep = Dialog::None);
    void HideMenus(Menu which);
    void OpenGroupName(bool newGroup);
    bool OpenMoveGroupList();
    void OnNameCheckResult(bool found);

    // ---- The lists, as the server tells them (UIMessangerLists.cpp)

    void ParseList(std::string_view text, MessengerList kind);
    void SetFriendOnline(std::string_view name, bool online);
    void ClearLists();
    void ClearGroups();
    // While the lists are on their way, the window takes no clicks on its rows and buttons.
    void SetListLoading(bool loading) { m_listLoading = loading; }
    void OnFriendsArrived();
    const FriendGroups& GetFriends() const { return m_friends; }

    void OnFriendRequest(std::string_view name);
    void ShowFriendRequest();

    // ---- What the player does with them

    void RequestAddFriend(std::string_view name);
    void CreateGroup(std::string_view name);
    void RenameGroup(std::string_view name, std::string_view newName);
    void DeleteSelectedGroup();
    void MoveSelectedFriend(std::string_view group);
    void AskDeleteSelectedFriend();
    void TalkToSelected();
    bool IsSelectedOnline() const;

private:
    static constexpr int kRowCount = 17;

    struct RowControls
    {
        CJ8UIString* label = nullptr;
        CJ8UIBase* open = nullptr;
        CJ8UIBase* closed = nullptr;
        CJ8UIBase* online = nullptr;
        CJ8UIBase* offline = nullptr;
    };

    void ShowOwnId(int32_t stateText);
    void ShowStateIcon(bool online);
    void ShowStateMessage(int32_t messageId);

    void SetFriendArea(std::string_view name, std::string_view area);
    // Null without a selection.
    const MessengerRow* GetSelected() const;
    void Deselect();
    void AnswerFriendRequest(bool accept);

    void CreateRows();
    void FillRow(int row, std::optional<int> item);
    void PlaceSelection();
    Point RowCorner(int row) const;
    std::optional<int> ItemAt(Point point) const;
    bool TakeRowPress(MouseFlags flags, Point point);
    void PressRow(int item, bool left, Point point);
    void OpenRowMenu(bool ofGroup, Point point);

    FriendGroups m_friends;
    std::vector<MessengerRow> m_rows;
    bool m_rowsChanged = true;
    bool m_listLoading = false;
    RowList m_list;
    std::array<RowControls, kRowCount> m_rowControls;
    std::optional<TimePoint> m_lastRowPress;

    MessengerState m_state = MessengerState::Unscheduled;
    TimePoint m_retryTime;
    std::string m_requester;
    int m_requestCount = 0;
    std::optional<size_t> m_classMark;

    Dialog m_openDialog = Dialog::None;
    UIPtr<CUIMSNGroupMenu> m_groupMenu;
    UIPtr<CUIMSNAddFriend> m_addFriend;
    UIPtr<CUIMSNFriendMenu> m_friendMenu;
    UIPtr<CUIMSNRegroupName> m_groupName;
    UIPtr<CUIMSNMoveGroup> m_moveGroup;

    std::array<CJ8UIButton*, 4> m_classMarks{};
    std::array<CJ8UIButton*, 2> m_tabs{};
    CJ8UIButton* m_closeButton = nullptr;
    CJ8UIImage* m_selection = nullptr;
    CJ8UIString* m_area = nullptr;
    CJ8UIString* m_ownId = nullptr;
    CJ8UIString* m_message = nullptr;
    CJ8UIScrollBar* m_scrollBar = nullptr;
    CJ8UIBase* m_moveArea = nullptr;
    CJ8UIBase* m_stateArea = nullptr;
    CJ8UIBase* m_onlineIcon = nullptr;
    CJ8UIBase* m_offlineIcon = nullptr;
};

inline CUIMessanger* g_pMessanger = nullptr;

// The name under which the messenger's server knows the player: that of the character.
inline std::string g_strMSNID;
inline std::string GetMSNID()
{
    return g_strMSNID;
}

// Whether a group's name would upset the lists, which are separated by these signs.
bool IsBadMessengerName(std::string_view name);
