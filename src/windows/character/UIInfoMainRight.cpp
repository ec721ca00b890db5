/*
 * Sets up the info panel whose buttons start at Singong, and leads the player to the cash shop in
 * two steps. AskOpenCashShop only puts the question, and a yes sets m_cashShopConfirmed. The next
 * Tick that finds the panel visible turns that flag into the request.
 */
#include "windows/character/UIInfoMainRight.h"

#include "data/MsgMgr.h"
#include "settings/Account.h"
#include "ui/Question.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kTextFirstLabel = 773;
constexpr int32_t kMessageAskCashShop = 30012;
constexpr int32_t kMessageNoCashShop = 53078;
constexpr int kServerWithoutCashShop = 1011;
}  // namespace

CUIInfoMainRight::CUIInfoMainRight() : CUIInfoPanel("CUIInfoMainRight", InfoButton::Singong, kTextFirstLabel)
{}

bool CUIInfoMainRight::AskOpenCashShop(const Asker& asker)
{
    if (g_LauncherServer.id == kServerWithoutCashShop)
    {
        g_pMsgMgr->ShowWarning(kMessageNoCashShop);
        return false;
    }
    if (g_pUIHandler->IsAnyVisible<CUIBoardGame, CUIZazaCashNew>() || g_pUIHandler->IsCashShopRequested())
        return false;

    if (!m_cashShopConfirmed)
        AskYesNo(asker, kMessageAskCashShop, {}, [this] { m_cashShopConfirmed = true; });
    // True even while the question is still unanswered.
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
        // Cleared first, so that one yes makes one request.
        m_cashShopConfirmed = false;
        g_pUIHandler->RequestCashShop();
    }
    CUIInfoPanel::Tick();
}
