// The dialogs and menus of the messenger's window. They are made when they are first opened.
#include "windows/messenger/UIMessanger.h"

#include "data/MsgMgr.h"
#include "ui/SubWindow.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMSNAddFriend.h"
#include "windows/messenger/UIMSNFriendMenu.h"
#include "windows/messenger/UIMSNGroupMenu.h"
#include "windows/messenger/UIMSNMoveGroup.h"
#include "windows/messenger/UIMSNRegroupName.h"

namespace
{
constexpr int kDialogLayer = 1;
constexpr int kGroupListDrop = 80;

constexpr int32_t kMessageDialogOpen = 50030;
constexpr int32_t kMessageNotReady = 50031;

// An existing window is left untouched, so the layer and the centring apply only on creation. A
// window that is shown again keeps the position it had.
template <class Window>
void MakeOnce(UIPtr<Window>& window, std::string_view layout, CUIMessanger& messenger)
{
    if (window)
        return;
    window = OpenSubWindow<Window>(layout, UIAnchor::None, messenger);
    window->SetLayer(kDialogLayer);
    CentreOnScreen(*window);
}

// Sets the position on every opening, which replaces the centring that MakeOnce gave a new menu.
void OpenMenu(CJ8UIBase& menu, Point point)
{
    menu.SetPos(point);
    menu.SetVisible(true);
}

// Accepts null because a menu that was never opened, or was destroyed by CloseDialogs, has no
// window.
void Hide(CJ8UIBase* window)
{
    if (window)
        window->SetVisible(false);
}
}  // namespace

// Opens one dialog at a time and only while the connection is online; otherwise the player gets a
// warning and nothing changes.
void CUIMessanger::OpenDialog(Dialog dialog)
{
    if (g_pIrc->GetState() != MessengerState::Online)
        return g_pMsgMgr->ShowWarning(kMessageNotReady);
    if (m_openDialog != Dialog::None)
        return g_pMsgMgr->ShowWarning(kMessageDialogOpen);

    // The requested dialog is spared so that MakeOnce can reuse its window; the menus and the
    // other dialog are destroyed.
    CloseDialogs(dialog);
    if (dialog == Dialog::AddFriend)
    {
        MakeOnce(m_addFriend, "UI\\ui_msn_addfriend.uif", *this);
        m_addFriend->SetVisible(true);
    }
    else if (dialog == Dialog::GroupName)
        OpenGroupName(true);
    m_openDialog = dialog;
}

// Destroys the windows, whereas HideMenus keeps them for reuse. With a dialog to keep,
// m_openDialog stays as it was and the caller has to set it.
void CUIMessanger::CloseDialogs(Dialog keep)
{
    m_groupMenu.reset();
    m_friendMenu.reset();
    m_moveGroup.reset();
    if (keep != Dialog::AddFriend)
        m_addFriend.reset();
    if (keep != Dialog::GroupName)
        m_groupName.reset();
    if (keep == Dialog::None)
        m_openDialog = Dialog::None;
}

void CUIMessanger::HideMenus(Menu which)
{
    Hide(m_moveGroup.get());
    if (which != Menu::Group)
        Hide(m_friendMenu.get());
    if (which != Menu::Friend)
        Hide(m_groupMenu.get());
}

// Renaming needs a selection, since the present name is filled in from it. A friend's row works
// too, because it also carries its group.
void CUIMessanger::OpenGroupName(bool newGroup)
{
    const MessengerRow* selected = GetSelected();
    if (!newGroup && !selected)
        return;
    MakeOnce(m_groupName, "UI\\ui_msn_regroupname.uif", *this);
    m_groupName->SetVisible(true);
    m_groupName->Setup(newGroup, newGroup ? "" : selected->group->name);
}

void CUIMessanger::OpenRowMenu(bool ofGroup, Point point)
{
    if (ofGroup)
    {
        MakeOnce(m_groupMenu, "UI\\ui_msn_groupmenu.uif", *this);
        return OpenMenu(*m_groupMenu, point);
    }
    MakeOnce(m_friendMenu, "UI\\ui_msn_idmenu.uif", *this);
    OpenMenu(*m_friendMenu, point);
}

// Beside the friend menu. False when there is no other group.
bool CUIMessanger::OpenMoveGroupList()
{
    // The friend menu has to exist, because the list takes its position from that menu's region.
    const MessengerRow* selected = GetSelected();
    if (g_pIrc->friends.groups.empty() || !selected || !m_friendMenu)
        return false;

    std::vector<std::string> names;
    // The friend's present group is left out, told apart by its index.
    for (const auto& [name, group] : g_pIrc->friends.groups)
        if (group.index != selected->group->index)
            names.push_back(name);
    MakeOnce(m_moveGroup, "UI\\ui_msn_grouplist.uif", *this);
    const bool built = m_moveGroup->BuildRows(std::move(names));

    const Rect& menu = m_friendMenu->GetRegion();
    const int width = m_moveGroup->GetWidth();
    // Goes to the right of the menu if there is room, otherwise to its left. On a screen 800 wide
    // with a list of 150, a menu from 400 to 500 puts it at 500, since 500 < 650; a menu from 600
    // to 700 puts it at 600 - 150 = 450.
    const bool fitsRight = menu.right < g_UIScreen.size.width - width;
    m_moveGroup->SetPos(fitsRight ? menu.right : menu.left - width, menu.top + kGroupListDrop);
    // BuildRows decides whether the list appears, and the caller learns the same result.
    m_moveGroup->SetVisible(built);
    return built;
}

// The result may arrive after the dialog has been destroyed; then it is dropped.
void CUIMessanger::OnNameCheckResult(bool found)
{
    if (m_addFriend)
        m_addFriend->OnCheckResult(found);
}
