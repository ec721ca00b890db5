#include "windows/character/UIInfoMainRight.h"

#include "data/MsgMgr.h"
#include "settings/Account.h"
#include "ui/Question.h"
#include "windows/character/UISingong.h"
#include "windows/community/UIFriendList.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"

namespace
{
constexpr int32_t kTextFirstLabel = 773;
constexpr int32_t kMessageAskCashShop = 30012;
constexpr int32_t kMessageNoCashShop = 53078;
constexpr int kServerWithoutCashShop = 1011;
}  // namespace

CUIInfoMainRight::CUIInfoMainRight() : CUIInfoPanel("CUIInfoMainRight", InfoButton::Singong, kTextFirstLabel)
{}

bool CUIInfoMainRight::IsOn(InfoButton button) const
{
    const CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::Singong: return ui.IsAnyVisible<CUISingong>();
    case InfoButton::Quest: return ui.IsAnyVisible<CUIQuestWindow>();
    case InfoButton::Friends: return ui.IsAnyVisible<CUIFriendList>();
    case InfoButton::GameInfo: return ui.IsAnyVisible<CUIGameInfo>();
    case InfoButton::SystemMenu: return ui.IsAnyVisible<CUISystemMenu>();
    default: return false;
    }
}

void CUIInfoMainRight::ShowWindow(InfoButton button, bool on)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::Singong: return ui.GetUISingong()->SetVisible(on);
    case InfoButton::Quest: return ui.GetUIQuestWindow()->SetVisible(on);
    case InfoButton::Friends: return ui.GetUIFriendList()->SetVisible(on);
    case InfoButton::GameInfo: return ui.GetUIGameInfo()->SetVisible(on);
    default: return ui.GetUISystemMenu()->SetVisible(on);
    }
}

bool CUIInfoMainRight::AskOpenCashShop()
{
    if (g_LauncherServer.id == kServerWithoutCashShop)
    {
        g_pMsgMgr->ShowWarning(kMessageNoCashShop);
        return false;
    }
    if (g_pUIHandler->IsAnyVisible<CUIBoardGame, CUIZazaCashNew>() || g_pUIHandler->IsCashShopRequested())
        return false;

    if (!m_cashShopConfirmed)
        AskYesNo(kMessageAskCashShop, {}, WhileAlive(*this, [this] { m_cashShopConfirmed = true; }));
    return true;
}

void CUIInfoMainRight::ResetCashShopConfirm(bool reset)
{
    if (reset)
        m_cashShopConfirmed = false;
}

void CUIInfoMainRight::Tick()
{
    if (IsVisible() && m_cashShopConfirmed)
    {
        m_cashShopConfirmed = false;
        g_pUIHandler->RequestCashShop();
    }
    CUIInfoPanel::Tick();
}
