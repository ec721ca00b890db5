/*
 * Moves a character on by one frame and draws it. Tick runs the handler of the current action,
 * then brings effects, motion, shake and damage texts up to date, while Render draws the body and
 * what floats above it. The two meet in m_bHitFlash, which Tick keeps up and RenderBody turns into
 * brighter light. Outside the main game both do little more than the base class.
 */
#include "world/characters/HumanEntity.h"

#include "base/Clock.h"
#include "engine/character/J8Billboard.h"
#include "engine/core/CameraState.h"
#include "engine/core/J8Light.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"

namespace
{
constexpr int64_t kBlinkMilliseconds = 300;
constexpr float kBlinkAlpha = 0.3f;

constexpr float kHitFlashSeconds = 0.3f;
constexpr size_t kLampLight = 2;
constexpr ColorF kHitFlashLight{0.25f, 0.25f, 0.25f, 1};

constexpr int64_t kShakeMilliseconds = 300;
constexpr float kShakeWidth = 0.12f;
constexpr int64_t kSwingMilliseconds = 30;  // to one side

constexpr float kQuestMarkHeight = 1.1f;  // of the body's
}  // namespace

void CHumanEntity::Tick()
{
    if (!g_bInMainGame)
    {
        UpdateMotion();
        return CLifeEntity::Tick();
    }

    // This must come before MoveStateFX, which would otherwise drag the passing effects along.
    ForgetPassingStateFX();
    if (!HasBuff(BuffKind::Stealth))
        TickBlink();
    UpdateHitFlash(kHitFlashSeconds);
    if (!m_bHitFlash)
        m_chr.RestoreMaterials();

    TickActionState();
    TickTimers();
    if (m_pMount)
        m_pMount->Tick();
    // The action and the mount have had their turn by now, so the effects go to where this frame
    // has put the body.
    MoveStateFX();
    // A dying character still plays its motion. Once dead, it is no longer advanced.
    if (m_lifeState != LifeState::Dead)
        UpdateMotion();
    if (!IsOnTheMove())
        StopStateFX(StateSlot::MoveTrail);

    TickHitShake();
    m_Strike.Check();
    CLifeEntity::Tick();
    m_Strike.Tick();
    m_DamageTexts.Tick(*this);

    // Done once, at the end of a tick: m_bSetUp keeps the box from being rebuilt every frame.
    if (!m_bSetUp && IsNpc() && m_iTID == kLateSetUpTid)
    {
        m_chr.RebuildCollisionBox();
        m_bSetUp = true;
    }
}

void CHumanEntity::SetBlink(bool on)
{
    m_bBlink = on;
    m_blinkToggledAt = on ? Clock::Milliseconds() : 0;
}

void CHumanEntity::TickBlink()
{
    if (!m_bBlink)
    {
        // A fade passes through the same opacity. The local player never fades.
        if (GetAlpha() == kBlinkAlpha && (IsMyPlayer() || GetFadeState() == FadeState::Shown))
            SetAlpha(1);
        if (IsMyPlayer() && m_byGMMode == GMMode::Invisible)
            SetAlpha(kStealthAlpha);
    }
    else if (const int64_t now = Clock::Milliseconds(); now - m_blinkToggledAt >= kBlinkMilliseconds)
    {
        // The time is set to now and not moved on by 300, so a long frame causes one change and
        // not a burst of them.
        m_blinkToggledAt = now;
        SetAlpha(GetAlpha() == 1 ? kBlinkAlpha : 1);
    }
}

void CHumanEntity::TickActionState()
{
    switch (m_actionState)
    {
    case ActionState::Moving: return MoveUpdate();
    case ActionState::SkillCast:
    case ActionState::Chasing: return TickChase();
    case ActionState::Dying: return TickDeath();
    case ActionState::MeleeAttack: return TickMeleeHit();
    case ActionState::MultiAttack: return TickMultiHit();
    case ActionState::RangedAttack: return TickShot();
    case ActionState::Skill: return TickSkill();
    case ActionState::LightStep: return TickKnockMove();
    case ActionState::Mounting: return TickWaitMotion();
    case ActionState::Leaping:
        // The state alone does not tell the way out from the way back; the motion does. During any
        // other motion nothing is done.
        if (GetMotion() == Motion::LeapOut)
            TickLeapOut();
        else if (GetMotion() == Motion::LeapBack)
            TickLeapBack();
        return;
    default: return;
    }
}

void CHumanEntity::TickTimers()
{
    m_fCastHitTime = std::max(m_fCastHitTime - g_fFrameTime, 0.0f);
    for (OverheadLabel* label : {&m_noteLabel, &m_skillLabel, &m_resultLabel})
        label->Tick();
    TickBalloon();
}

void CHumanEntity::TickHitShake()
{
    if (!m_hitShake)
        return;

    const Vector3 resting = m_hitShake->restingPosition;
    // One that has walked off or been put elsewhere must not be pulled back.
    const bool hasLeft = GetPosition().Distance(resting) > 2 * kShakeWidth;
    const int64_t elapsed = Clock::Milliseconds() - m_hitShake->startMilliseconds;
    if (hasLeft || elapsed >= kShakeMilliseconds)
    {
        m_hitShake.reset();
        if (!hasLeft)
            SetPosition(resting);
        return;
    }
    // The side changes every 30 ms. At 45 ms the division gives 1, which is odd, so the body is on
    // the negative side; ten such swings fill the 300 ms.
    const float side = elapsed / kSwingMilliseconds % 2 == 0 ? kShakeWidth : -kShakeWidth;
    // The offset is always taken from the resting place, not from the present one, so the swings
    // do not add up to a drift.
    SetPosition(resting + GetDirection().Cross({0, 1, 0}).Normalized() * side);
}

void CHumanEntity::Render()
{
    if (!g_bInMainGame)
        return CModelEntity::Render();
    // The labels are placed only at the end of a full draw, so they have to be hidden when it is
    // skipped.
    if (m_bHidden || (IsMyPlayer() && g_pGameEng->IsFreeCamera()))
        return HideOverheads();

    RenderBody();
    RenderQuestMark();
    if (g_pGameEng->IsInterfaceShown())
        m_DamageTexts.Draw(*this);
    PlaceLabels();
}

void CHumanEntity::RenderBody()
{
    CJ8Light* lamp = m_bHitFlash ? g_pGameEng->GetLight(kLampLight) : nullptr;
    if (!lamp)
        return CModelEntity::Render();

    // The lamp also lights whatever is drawn later, so its colour is put back and applied again
    // once the body is done. Without the second Apply the flash would spill onto others.
    const ColorF usual = std::exchange(lamp->Info().diffuse, kHitFlashLight);
    lamp->Apply();
    CModelEntity::Render();
    lamp->Info().diffuse = usual;
    lamp->Apply();
}

void CHumanEntity::RenderQuestMark()
{
    if (!m_pQuestMark || m_chr.GetLevel() == CJ8Chr::kCulled)
        return;
    // A body 2 high carries its mark 2.2 above its position.
    m_pQuestMark->SetPosition(GetPosition() + Vector3{0, kQuestMarkHeight * GetHeight(), 0});
    m_pQuestMark->Render(g_CameraState.view);
}
