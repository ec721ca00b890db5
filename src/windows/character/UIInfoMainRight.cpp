#include "windows/character/UIInfoMainRight.h"

#include "base/Clock.h"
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

CJ8UIBase& CUIInfoMainRight::WindowOf(InfoButton button) const
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case InfoButton::Singong: return *ui.GetUISingong();
    case InfoButton::Quest: return *ui.GetUIQuestWindow();
    case InfoButton::Friends: return *ui.GetUIFriendList();
    case InfoButton::GameInfo: return *ui.GetUIGameInfo();
    default: return *ui.GetUISystemMenu();
    }
}

bool CUIInfoMainRight::AskOpenCashShop()
{
    if (g_LauncherServer.id == kServerWithoutCashShop)
    {
        g_pMsgMgr->ShowWarning(kMessageNoCashShop);
        return false;
    }
    if (g_pUIHandler->IsAnyVisible<CUIBoardGame>() || g_pUIHandler->IsCashShopRequested())
        return false;

    if (m_cashShop == CashShopConfirm::None)
        AskYesNo(kMessageAskCashShop, {},
                 WhileAlive(*this, [this] { m_cashShop = CashShopConfirm::Confirmed; }));
    return true;
}

void CUIInfoMainRight::ResetCashShopConfirm(bool reset)
{
    if (reset)
        m_cashShop = CashShopConfirm::None;
}

void CUIInfoMainRight::SetStamp(bool now)
{
    stamp = now ? GetElapsedTime() : 0;
}

void CUIInfoMainRight::Tick()
{
    if (IsVisible() && m_cashShop == CashShopConfirm::Confirmed)
    {
        m_cashShop = CashShopConfirm::Requested;
        g_pUIHandler->RequestCashShop();
    }
    CUIInfoPanel::Tick();
}
