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

// Built on first use and kept. It is centred just above the quick slots: on a screen 1000 wide, a
// bar of 200 starts at 400.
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
    // The first test also guards the pointer, which is null until a bar has been needed.
    return IsCastingBarShown() && m_pCastingBar->GetMode() == CUICastingBar::Mode::Appraisal;
}

void CMyPlayer::BeginCast(CastKind kind, float seconds)
{
    using Mode = CUICastingBar::Mode;
    m_casting.kind = kind;
    GetCastingBar()->Start(seconds, kind == CastKind::Appraisal ? Mode::Appraisal : Mode::Cast);
    m_casting.SetCastTime(seconds);
    m_casting.running = true;
}

void CMyPlayer::OnAppraiseConfirmed()
{
    // The price is checked again at the moment of confirming. Money equal to the cost is enough.
    if (m_llMoney < m_casting.offeredCost)
    {
        g_pMsgMgr->ShowWarning(kMsgCannotPayAppraisal);
        return;
    }

    m_casting.slot = m_casting.offeredSlot;
    BeginCast(CastKind::Appraisal, kAppraisalSeconds);
    GiveAction({ActionType::Cheer});
}

void CMyPlayer::StartHarvest(int houseSid)
{
    m_casting.targetSid = houseSid;
    BeginCast(CastKind::Harvest, kHarvestSeconds);
}

// Returns true only if the server was told, which takes a running cast and a call that is not
// silent. A silent call still resets the action state.
bool CMyPlayer::CancelCasting(bool silent)
{
    // Worked out before Clear wipes the cast it depends on.
    const bool tellsServer = m_casting.running && !silent;
    if (tellsServer || silent)
        m_actionState = ActionState::Standing;
    if (tellsServer)
    {
        Send(Request(Command::Casting, CastingSub::Cancel));
        GiveAction({ActionType::Stand});
    }

    m_casting.Clear();
    m_cast.effectId = 0;
    // Must come before the bar is hidden, because IsAppraising goes by its visibility.
    if (IsAppraising())
    {
        SetAction({ActionType::Stand});
        g_pMsgMgr->ShowWarning(kMsgAppraisalCancelled);
    }
    if (m_pCastingBar)
        m_pCastingBar->SetVisible(false);
    return tellsServer;
}
