/*
 * Plays the scene of a class promotion, with its motions, camera, effects, sounds and cover.
 * StartClassChange prepares the player and gives the action, and StepClassChange then answers each
 * motion of the scene: tier 1 goes through seven phases of three motions, while tier 2 stays in
 * one. Tick ends the timed phases by queueing the end motion, whose step leads to the next phase
 * or out of the scene. LeavePresentation closes the scene and marks it finished, so that later
 * motions are ignored.
 */
#include "world/player/ClassChange.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/sound/J8SoundMgr.h"
#include "world/ConversationMusic.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"

#include <algorithm>

namespace
{
constexpr int kPresentationSound = 20000;
constexpr int kDescentSound = 20007;

// The three motions of a phase have consecutive clips.
constexpr int kClipsPerPhase = 3;
constexpr int kFirstTier1Clip = 479;
constexpr int kFirstTier2Clip = 722;

// The values are places in kPhaseSounds and kPhaseSeconds and also count the clips, so a new phase
// in the middle shifts all three.
enum Phase
{
    kOpening = 0,
    kGathering = 1,
    kDescent = 2,
    kRing = 3,
    kWeapon = 4,
    kCrown = 5,
    kClosing = 6,
};

// By phase; 0 for one that is not timed.
constexpr int kPhaseSounds[] = {0, 907, 909, 910, 911, 912, 0};

// By phase. The closing phase has no entry and so no time limit, and the first entry serves only
// the circling tier.
constexpr float kPhaseSeconds[] = {10, 18, 21, 19, 12, 18};
constexpr int kCirclingTier = 2;  // whose single phase circles the player
constexpr float kCoverFadeStart = 8;
// The cover takes about 1.2 seconds from 0 to 255.
constexpr float kCoverFadeRate = 210;  // of 255, a second

constexpr int kAuraEffect = 5;
constexpr int kOrbEffect = 6;
constexpr int kDescentEffect = 7;
constexpr int kWeaponEffect = 8;
constexpr int kCrownEffect = 10;
constexpr int kRingEffect = 12;
constexpr float kOrbDistance = 4;
constexpr Vector3 kDescentDrop{0, 7, 0};
constexpr Vector3 kCrownDrop{0, 4, 0};

// The places in m_effects.
constexpr size_t kLasting = 0;
// This place is emptied at the end of each tier 1 phase and used again by the next.
constexpr size_t kOfPhase = 1;

void StopSound(int& handle)
{
    if (g_pSoundMgr)
        g_pSoundMgr->StopSound(handle);
}

void ReplaceSound(int& handle, int soundId)
{
    // The old sound has to be stopped first, because its handle is about to be overwritten.
    StopSound(handle);
    if (g_pSoundMgr)
        handle = g_pSoundMgr->PlaySoundByID(soundId);
}

// Not once a blow or another order has come between the phase's motions.
bool IsInScene(const CMyPlayer& me)
{
    // This relies on the scene's motions standing together in the enum, with Start first and End
    // last.
    const auto isOfScene = [](Motion motion) {
        return motion >= Motion::ClassChangeStart && motion <= Motion::ClassChangeEnd;
    };
    return isOfScene(me.GetMotion()) ||
           std::ranges::any_of(me.m_motionQueue, isOfScene, &MotionEntry::motion);
}

void EndPhaseOf(CMyPlayer& me)
{
    // With the queue emptied, the end motion comes next, and the flag cuts the present one short.
    me.ClearMotionQueue();
    me.m_bAdvanceNow = true;
    me.QueueMotion(Motion::ClassChangeEnd, true);
}
}  // namespace

void CClassChange::StartClassChange(int classCode)
{
    // The class is set before the early way out, because LeavePresentation looks up the new body
    // by it.
    m_me.m_iClass = classCode;
    // There is no scene in mid-air, nor for the dead.
    if (m_me.IsDyingOrDead() || m_me.IsLeaping())
    {
        LeavePresentation();
        return;
    }
    m_me.BreakOffMove();
    // Nobody sees the mount in the scene: who still sat on it would hang in the air.
    if (m_me.IsRiding())
    {
        m_me.PutMountAway();
        m_me.Dismount(false);
    }
    // In the middle of a skill it would refuse the scene, and stay behind the cover.
    m_me.ResetToStand();
    if (m_me.m_moveMode == MoveMode::Run)
        m_me.ToggleRun(true);
    presenting = true;
    m_phase = kOpening;
    // Without a start time no phase is timed, so a clock left from an earlier scene cannot end
    // this one.
    phaseStart.reset();

    CGameEng& engine = *g_pGameEng;
    // The turn towards the camera comes first, since SetFocus is given the direction that the
    // player faces.
    m_me.LookAtPos(engine.GetCamera().GetEye(), true);
    engine.SetFocus(m_me.GetMidPos(), m_me.GetDirection());
    engine.ResetCameras();
    engine.SetCameraMode(CameraMode::CloseUp);

    g_PlayerHooks.promotionBegins();
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    m_me.StopAllStateFX();

    m_me.SetSelectMark(false, MarkMode::Hover);
    m_me.SetAction({ActionType::ClassChange});
    g_ConversationMusic = {.playing = true, .stopRequested = true};
    ReplaceSound(m_music, kPresentationSound);
}

// ---- The phases

void CClassChange::Tick()
{
    TickPhase();
    // Once begun, the cover closes a little each frame: 0.02 seconds add 4.2, up to 255.
    if (coverFade)
        coverFade = std::min(*coverFade + kCoverFadeRate * g_fFrameTime, 255.0f);
}

void CClassChange::TickPhase()
{
    const auto phase = static_cast<size_t>(m_phase);
    // No clock would end it.
    if (presenting && !phaseStart && !m_me.IsDyingOrDead() && !IsInScene(m_me))
        return EndPhaseOf(m_me);
    if (!presenting || !phaseStart || phase >= std::size(kPhaseSeconds))
        return;
    // In the other tiers the opening is not timed. ShowPhaseEffect queues its end motion instead.
    if (phase == 0 && GetClassTier(m_me.m_iClass) != kCirclingTier)
        return;

    const float elapsed = GetElapsedTime() - *phaseStart;
    // The first two phases have to pass their limit, while the later ones end on reaching it: the
    // descent is over at exactly 21 seconds.
    const bool isOver = phase <= 1 ? elapsed > kPhaseSeconds[phase] : elapsed >= kPhaseSeconds[phase];
    if (isOver)
    {
        EndPhaseOf(m_me);
        // Without this the end motion would be queued again on every frame until the next phase
        // starts.
        phaseStart.reset();
    }
    else if (phase == 0)
    {
        g_pGameEng->StepTransformation();
        // The fade waits for 8 seconds and for the effect motion, which sets m_coverMayClose. The
        // last test keeps it from starting over at 0.
        if (elapsed > kCoverFadeStart && m_coverMayClose && !coverFade)
            coverFade = 0;
    }
}

void CClassChange::StepClassChange(Motion motion)
{
    // Escape may have ended it while its motions were still to come.
    if (m_phase == kFinished)
        return;

    // The tier is read from the class that StartClassChange has set, so it is the new one.
    const int tier = GetClassTier(m_me.m_iClass);
    if (tier == 1)
        ClassActionTier1(motion);
    else if (tier == 0)
        LeavePresentation();  // there is no scene for an unpromoted class
    else if (m_phase == kOpening)
        ClassActionTier2(motion);
}

void CClassChange::QueuePhaseClip(int firstClip, Motion motion)
{
    // The motion's distance from ClassChangeStart picks the clip within the three.
    m_me.QueueClip({firstClip + static_cast<int>(motion) - static_cast<int>(Motion::ClassChangeStart)});
}

void CClassChange::ClassActionTier1(Motion motion)
{
    const int phase = m_phase;
    // The ring is phase 3, so its start motion plays clip 479 + 9 = 488.
    QueuePhaseClip(kFirstTier1Clip + phase * kClipsPerPhase, motion);
    if (motion == Motion::ClassChangeStart)
        return StartPhase();
    if (motion == Motion::ClassChangeEffect)
        return ShowPhaseEffect();

    // Any motion but the start and the effect counts as the end of the phase.
    m_effects[kOfPhase].Stop();
    if (phase == kRing)
        m_effects[kLasting].Stop();
    if (phase == kClosing)
    {
        LeavePresentation();
        return;
    }
    ++m_phase;
    // Giving the action again brings the start motion of the phase just stepped to.
    m_me.SetAction({ActionType::ClassChange});
}

void CClassChange::StartPhase()
{
    // A phase with a sound is also a timed one. For the opening and the closing phaseStart stays
    // empty, and Tick does not end them by the clock.
    if (const int sound = kPhaseSounds[m_phase]; sound != 0)
    {
        ReplaceSound(m_phaseSound, sound);
        phaseStart = GetElapsedTime();
    }

    if (m_phase == kGathering)
        coverText = "";
    else if (m_phase == kDescent && g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(kDescentSound, &m_me.GetPosition());
    else if (m_phase == kClosing)
    {
        StopSound(m_phaseSound);
        // The last phase closes the cover by itself; Tick carries the fade on from 0.
        coverFade = 0;
    }
}

void CClassChange::ShowPhaseEffect()
{
    FXRef& effect = m_effects[kOfPhase];
    switch (m_phase)
    {
    case kGathering: StartAuraAndOrb(); break;
    case kDescent: effect = m_me.StartEffect(kDescentEffect, m_me.GetTopPos() - kDescentDrop); break;
    case kRing: effect = m_me.StartEffect(kRingEffect, m_me.GetPosition()); break;
    case kWeapon:
    {
        const Vector3 joint = m_me.GetClassJointPos(m_me.m_iClass);
        // A zero position is taken as no joint, and the effect then starts at the middle of the
        // body.
        effect = m_me.StartEffect(kWeaponEffect, joint == Vector3{} ? m_me.GetMidPos() : joint);
        break;
    }
    case kCrown: effect = m_me.StartEffect(kCrownEffect, m_me.GetTopPos() - kCrownDrop); break;
    default:
        // The first phase and the last have no effect, and end by themselves.
        m_me.ClearMotionQueue();
        m_me.QueueMotion(Motion::ClassChangeEnd, m_phase == kOpening);
    }
}

void CClassChange::StartAuraAndOrb()
{
    m_effects[kLasting] = m_me.StartEffect(kAuraEffect, m_me.GetPosition());
    m_effects[kOfPhase] = m_me.StartEffect(kOrbEffect, m_me.GetMidPos() + m_me.GetDirection() * kOrbDistance);
}

void CClassChange::ClassActionTier2(Motion motion)
{
    QueuePhaseClip(kFirstTier2Clip, motion);
    if (motion == Motion::ClassChangeStart)
    {
        presenting = true;
        // From here the single phase has 10 seconds, after which Tick queues the end motion that
        // leads to LeavePresentation.
        phaseStart = GetElapsedTime();
        StartAuraAndOrb();
        if (const PlayerTableRow* row = PlayerTable::Find(m_me.m_iClass))
            coverText = row->name;
    }
    else if (motion == Motion::ClassChangeEffect)
    {
        m_me.m_bAdvanceNow = true;
        // Tick may close the cover only from now on, however long the phase has run.
        m_coverMayClose = true;
    }
    else
        LeavePresentation();
}

// ---- The end

bool CClassChange::EndClassChange()
{
    // Motions of the scene that still wait are dropped, so that they do not play after it has
    // ended. The result tells whether the class has a table row.
    m_me.ClearMotionQueue();
    const bool hasClass = LeavePresentation();
    m_me.m_bAdvanceNow = true;  // or it would stay in the scene's motion
    return hasClass;
}

// Lets go of the sounds, effects and cover only. The phase, the camera and the player's body are
// left to LeavePresentation, and calling it with nothing started leaves the cover unset as before.
void CClassChange::Abandon()
{
    StopSound(m_music);
    StopSound(m_phaseSound);
    for (FXRef& effect : m_effects)
        effect.Stop();
    coverText.reset();
    coverFade.reset();
    m_coverMayClose = false;
}

bool CClassChange::LeavePresentation()
{
    Abandon();
    // StepClassChange returns at once on this value, so a motion that comes late cannot start the
    // scene again.
    m_phase = kFinished;
    presenting = false;

    const PlayerTableRow* row = PlayerTable::Find(m_me.m_iClass);
    // Without a row the player keeps its present body, but the camera, the music flag and the
    // select mark are still put back below.
    if (row)
    {
        m_me.m_pClassRow = row;
        m_me.SetFormClass(m_me.m_byForm);  // which a shape-shifter keeps
        m_me.TakeBody();
    }

    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_PlayerHooks.promotionEnds();
    g_ConversationMusic.playing = false;

    m_me.RefreshScale();
    m_me.SetSelectMark(true, MarkMode::Hover);
    m_me.RefreshStateFX();
    return row != nullptr;
}
