#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Random.h"
#include "engine/world/ProjectShadow.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/GridCell.h"
#include "world/player/MyPlayer.h"

namespace
{
// The pause before a gesture is drawn from below the longest; one that is too short becomes the longest.
constexpr int kLongestIdleDelay = 20;
constexpr int kShortestIdleDelay = 10;

// The local player's approach ends a little beside the middle of the tile.
constexpr float kOwnSeatReach = 0.1f;

constexpr ColorF kEnlargedTint{-0.3f, -0.3f, -0.3f, 1};

bool IsIdle(Motion motion)
{
    return motion == Motion::Stand || motion == Motion::DrawWeapon || motion == Motion::SheatheWeapon;
}
}  // namespace

void CPlayer::Tick()
{
    if (!g_bInMainGame)
        return CHumanEntity::Tick();

    TickPendingSeat();
    if (m_pStallChr)
    {
        TickProp(*m_pStallChr);
        // Behind its counter the body only ends what it has begun.
        if (GivesWayTo(ActionType::Stand))
            return TickBalloon();
    }

    m_outfit.TickPendingParts();
    CHumanEntity::Tick();
    TickWaterEffect();
    PlaceStateEffects();
    if (m_bCarryShown)
        TickCarriedObject();
    TickIdleGesture();
}

bool CPlayer::IsAt(const CLifeEntity& furniture) const
{
    return GridCellCentre(furniture.GetPosition()).FlatDistance(GetPosition()) <=
           (IsMyPlayer() ? kOwnSeatReach : 0);
}

bool CPlayer::RestsOn(const CLifeEntity& furniture) const
{
    return IsOneOf(GetActionState(), ActionState::Sitting, ActionState::LyingDown) && IsAt(furniture);
}

void CPlayer::TickPendingSeat()
{
    if (!m_pendingSeat)
        return;

    const PendingSeat seat = *m_pendingSeat;
    const CLifeEntity* furniture = g_pLifeEntityMgr->Find(seat.furnitureSid);
    const bool isThere = furniture && IsAt(*furniture);
    // The others are still on their way there. The local player may have walked on since it asked.
    if (furniture && !isThere && !IsMyPlayer())
        return;

    m_pendingSeat.reset();
    if (isThere)
    {
        SetYaw(seat.yaw, true);
        g_pLifeEntityMgr->SetActionOf(m_iSID, {seat.action});
    }
}

void CPlayer::TickIdleGesture()
{
    // A weapon that is just being drawn or put away comes first.
    if (!g_pMyPlayer || !m_fIdleSince || IsOneOf(GetMotion(), Motion::DrawWeapon, Motion::SheatheWeapon))
        return;

    if (m_iIdleDelay < kShortestIdleDelay)
        m_iIdleDelay = kLongestIdleDelay;
    if (GetElapsedTime() > *m_fIdleSince + static_cast<float>(m_iIdleDelay))
    {
        QueueClip({.clip = GetGestureClip(), .interrupt = true});
        RestartIdleTime();
    }
}

void CPlayer::UpdateIdleTime(Motion next)
{
    if (!g_pMyPlayer || IsIdle(next) == IsIdle(GetMotion()))
        return;

    if (IsIdle(next))
        RestartIdleTime();
    else
        m_fIdleSince.reset();
}

void CPlayer::RestartIdleTime()
{
    m_fIdleSince = GetElapsedTime();
    m_iIdleDelay = Random::Below(kLongestIdleDelay);
}

void CPlayer::Render()
{
    if (!g_bInMainGame)
        return CHumanEntity::Render();
    if (m_bHidden)
        return HideLabels();

    const bool hidesShadow =
        m_actionState == ActionState::LightStep && g_pProjectShadow && g_pProjectShadow->IsEnabled();
    if (hidesShadow)
        g_pProjectShadow->Disable();

    RenderFigure();

    if (hidesShadow)
        g_pProjectShadow->SetEnabled(true);
    if (IsMyPlayer() && !g_pMyPlayer->m_classChange.presenting)
        m_bSelectMark = true;
}

void CPlayer::RenderFigure()
{
    if (IsEnlarged())
        m_chr.SetDiffuse(kEnlargedTint);

    if (m_pStallChr)
    {
        if (IsInView(*m_pStallChr))
            m_pStallChr->Render();
        PlaceLabels();
    }
    else if (m_iShopState == ShopState::Preparing)
        return PlaceLabels();  // only the name is there
    else
        CHumanEntity::Render();

    if (m_bCarryShown && IsInView(m_chr))
        m_pCarryChr->Render();
    if (m_pMount)
        RenderMount();
}

bool CPlayer::IsInView(const CJ8Chr& model)
{
    return model.GetLevel() != CJ8Chr::kCulled && model.Primary().clip;
}
