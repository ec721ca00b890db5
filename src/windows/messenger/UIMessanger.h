/*
 * Declares the messenger window, which shows the connection's friends and groups as rows and
 * passes the player's wishes on as requests to the server. Changes in the lists only raise a flag
 * or empty the rows here. Dialogs and menus call back into this class, and most of their actions
 * start from the selected row, which may be missing. The sub-windows are owned here and exist only
 * from their first opening until CloseDialogs destroys them.
 */
#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"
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
enum class MessengerState;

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

    // Tells HideMenus what to hide: Friend and Group each spare the other menu, Both spares
    // neither. The list of groups to move to is hidden in all three cases.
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
    void SetClassMark(int classCode);
    // Of a state without a text, nothing changes.
    void ShowConnection(MessengerState state);

    // ---- Dialogs and menus (UIMessangerDialogs.cpp)

    void OpenDialog(Dialog dialog);
    // Must be called when a dialog closes by itself; as long as m_openDialog names one, OpenDialog
    // answers with a warning instead of opening another.
    void OnDialogClosed() { m_openDialog = Dialog::None; }
    void CloseDialogs(Dialog keep = Dialog::None);
    void HideMenus(Menu which);
    void OpenGroupName(bool newGroup);
    bool OpenMoveGroupList();
    void OnNameCheckResult(bool found);

    // ---- The friends, as the connection knows them (UIMessangerLists.cpp)

    void OnListsChanged() { m_rowsChanged = true; }
    void OnListsCleared();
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
    // The number of control sets in m_rowControls, not a limit on the friends: m_rows can hold
    // more entries than this.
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

    // Each row's group pointer refers to the connection's own group objects, which
    // DeleteSelectedGroup relies on when it compares addresses. The rows must therefore go when
    // those lists are cleared, as OnListsCleared sees to.
    std::vector<MessengerRow> m_rows;
    // Raised by OnListsChanged and OnListsCleared, neither of which builds new rows itself.
    bool m_rowsChanged = true;
    RowList m_list;
    std::array<RowControls, kRowCount> m_rowControls;
    std::optional<TimePoint> m_lastRowPress;

    // Holds only the first name reported since the last answer; later ones are merely counted in
    // m_requestCount.
    std::string m_requester;
    int m_requestCount = 0;
    std::optional<size_t> m_classMark;

    // Set by OpenDialog alone. OpenGroupName called directly, as for renaming, leaves it as it is.
    Dialog m_openDialog = Dialog::None;
    // This and the four other sub-window pointers are empty before the first opening and again
    // after CloseDialogs, so check them before use.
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
