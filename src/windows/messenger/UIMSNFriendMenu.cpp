/*
 * Shows what can be done with the selected friend and passes the choice to the messenger. Moving
 * keeps the menu open beside the list of groups, while the other entries close it first. Which
 * entries can be used is worked out each time the menu is shown.
 */
#include "windows/messenger/UIMSNFriendMenu.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMessanger.h"

namespace
{
constexpr int32_t kTextButtons[] = {166, 165, 167, 168};

// The values index both m_buttons and kTextButtons, so the three must keep the same order.
enum Entry
{
    kDelete,
    kUnused,
    kMove,
    kTalk,
};
}  // namespace

bool CUIMSNFriendMenu::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_buttons = ChildBinder(*this, "CUIMSNFriendMenu").Buttons<4>("Button_%d").OnClick([this](int i) {
        OnButton(i);
    });
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i]->SetText(GetUIString(kTextButtons[i]));
    m_buttons[kUnused]->SetUsable(false);
    return true;
}

void CUIMSNFriendMenu::SetVisible(bool visible)
{
    // Cleared on showing as well as on hiding; left set, it would keep the move entry drawn as
    // pressed and stop OnButton from opening the list again.
    m_moving = false;
    if (visible)
        UpdateButtons();
    CJ8UIBase::SetVisible(visible);
}

void CUIMSNFriendMenu::UpdateButtons()
{
    m_buttons[kMove]->SetUsable(!g_pIrc->friends.groups.empty());
    m_buttons[kTalk]->SetUsable(m_messenger.IsSelectedOnline());
}

void CUIMSNFriendMenu::OnButton(int index)
{
    if (index == kMove)
    {
        // Stays false when the list does not open, so that another click can try again.
        if (!m_moving)
            m_moving = m_messenger.OpenMoveGroupList();
        return;
    }

    SetVisible(false);
    if (index == kDelete)
        m_messenger.AskDeleteSelectedFriend();
    else if (index == kTalk)
        m_messenger.TalkToSelected();
    m_messenger.HideMenus(CUIMessanger::Menu::Group);
}

void CUIMSNFriendMenu::Tick()
{
    if (IsVisible())
        CJ8UIBase::Tick();
}

void CUIMSNFriendMenu::Render()
{
    if (IsVisible() && m_moving)
        m_buttons[kMove]->SetState(UIState::Down);
    CJ8UIBase::Render();
}
