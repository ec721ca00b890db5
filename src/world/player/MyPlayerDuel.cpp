/*
 * Stands a flag on the terrain for a duel and sees that its question does not stay open for good.
 * m_fMsgBoxCloseTime carries the waiting from frame to frame: TickDuel compares it with the clock,
 * and an answer or a refusal sets it back to zero. A forced stop refuses the question too.
 */
#include "base/Clock.h"
#include "engine/character/J8ShapePart.h"
#include "engine/world/J8Terrain.h"
#include "net/commands/CombatCommands.h"
#include "ui/UIMsgBox.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateButton.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

namespace
{
constexpr const char* kFlagFile = "world\\Obj\\vsflag.j8shape";
constexpr float kSecondsToAnswer = 10;
}  // namespace

void CMyPlayer::CreateVsFlag(float x, float z)
{
    // The old flag goes even when the new place turns out to lie outside the terrain, and then
    // none is left standing.
    DeleteVsFlag();
    if (!g_pTerrain || !g_pTerrain->IsInside(x, z))
        return;

    // The player, and so its flag, outlasts the zone's resources.
    m_pVsFlag = std::make_unique<CJ8ShapePart>();
    m_pVsFlag->SetResourceSet(ResourceSet::Kept);
    m_pVsFlag->LoadFromFile(kFlagFile);
    m_pVsFlag->PosSet({x, g_pTerrain->GetHeightAlternating(x, z), z});
    m_pVsFlag->ReCalcMatrix();
}

void CMyPlayer::DeleteVsFlag()
{
    m_pVsFlag.reset();
}

void CMyPlayer::OnDuelAnswer(BoxAnswer answer)
{
    m_bDuelAccepted = answer == BoxAnswer::Ok;
    SendDuel(DuelSub::Answer);
    g_pMsgBox->SetLayer(kFrontLayer);
    m_fMsgBoxCloseTime = 0;
}

void CMyPlayer::ForcedStop()
{
    GiveAction({ActionType::Die});
    CUIMyStateButton& buttons = *g_pUIHandler->GetUIMyStateButton();
    buttons.SetButtonState(StateButton::Run, false);
    buttons.SetButtonState(StateButton::LightStep, false);

    DeclineQuestion();
    if (IsCastingBarShown())
        CancelCasting(false);
}

void CMyPlayer::DeclineQuestion()
{
    // Another message may have taken the question's place, and then no answer comes to clear the time.
    m_fMsgBoxCloseTime = 0;
    g_pMsgBox->Close(BoxAnswer::Cancel);
}

void CMyPlayer::TickDuel()
{
    // The time is the moment counted from: set at 100, the question is refused in the first frame
    // after 110. Zero means nothing is waiting.
    if (m_fMsgBoxCloseTime > 0 && GetElapsedTime() > m_fMsgBoxCloseTime + kSecondsToAnswer)
        DeclineQuestion();
    if (m_pVsFlag)
        m_pVsFlag->Tick();
}
