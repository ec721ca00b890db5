// Starting and cancelling a cast. Its end is in MyPlayerFrame.cpp.

#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "net/PacketFields.h"
#include "net/commands/CombatCommands.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"
#include "windows/shell/UICastingBar.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kMsgAppraisalCancelled = 879;
constexpr int kMsgCannotPayAppraisal = 2131;

constexpr int kCastingBarLayer = 7;
constexpr float kAppraisalSeconds = 3.5f;
constexpr float kHarvestSeconds = 3;
}  // namespace

CUICastingBar* CMyPlayer::GetCastingBar()
{
    if (!m_pCastingBar)
    {
        CUICastingBar& bar = *(m_pCastingBar = MakeUI<CUICastingBar>());
        bar.Init(g_pJ8UIManager);
        bar.LoadFromFile(CUICastingBar::kLayoutFile);
        bar.SetVisible(false);
        bar.SetLayer(kCastingBarLayer);
        bar.SetPos(g_UIScreen.size.width / 2 - bar.GetWidth() / 2,
                   g_pUIHandler->GetUIQuickSlot()->GetPos().y - bar.GetHeight());
    }
    return m_pCastingBar.get();
}

bool CMyPlayer::IsCastingBarShown() const
{
    return m_pCastingBar && m_pCastingBar->IsVisible();
}

bool CMyPlayer::IsAppraising() const
{
    return IsCastingBarShown() && m_pCastingBar->GetMode() == CUICastingBar::Mode::Appraisal;
}

void CMyPlayer::SetCastTime(float seconds)
{
    m_fCastTotal = seconds;
    m_fCastElapsed = 0;
    m_fCastLastTime = GetElapsedTime();
}

void CMyPlayer::BeginCast(CastKind kind, float seconds)
{
    using Mode = CUICastingBar::Mode;
    m_iCastKind = kind;
    GetCastingBar()->Start(seconds, kind == CastKind::Appraisal ? Mode::Appraisal : Mode::Cast);
    SetCastTime(seconds);
    m_bCasting = true;
}

void CMyPlayer::OnAppraiseConfirmed()
{
    if (m_llMoney < m_llAppraiseCost)
    {
        g_pMsgMgr->ShowWarning(kMsgCannotPayAppraisal);
        return;
    }

    m_wCastSlot = m_wAppraiseSlot;
    BeginCast(CastKind::Appraisal, kAppraisalSeconds);
    GiveAction({ActionType::Cheer});
}

void CMyPlayer::StartHarvest(int houseSid)
{
    m_iCastTarget = houseSid;
    BeginCast(CastKind::Harvest, kHarvestSeconds);
}

bool CMyPlayer::CancelCasting(bool silent)
{
    const bool tellsServer = m_bCasting && !silent;
    if (tellsServer || silent)
        m_actionState = ActionState::Standing;
    if (tellsServer)
    {
        Send(Request(Command::Casting, CastingSub::Cancel));
        GiveAction({ActionType::Stand});
    }

    ClearCast();
    m_cast.effectId = 0;
    if (IsAppraising())
    {
        SetAction({ActionType::Stand});
        g_pMsgMgr->ShowWarning(kMsgAppraisalCancelled);
    }
    if (m_pCastingBar)
        m_pCastingBar->SetVisible(false);
    return tellsServer;
}
