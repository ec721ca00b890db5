/*
 * Turns a player's motions into clips, action states and effects. ProcessMotion starts the current
 * motion: it sends most of them to a method of their own, and the rest to ProcessPastime. Clips
 * are put in a queue, and PlayClip makes the last adjustments when one begins. OnMotionChanged is
 * the other half: it undoes what a motion has set up, such as the trail, the missing shadow or the
 * place of a leaping body. Leaps share m_vMoveStart and m_actionInProgress from their first motion
 * to their last.
 */
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/world/Tile.h"
#include "settings/OptionMgr.h"
#include "world/GameBoards.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <algorithm>

namespace
{
constexpr int kComboLength = 4;

// From Motion::FirstEmote on.
constexpr std::array kEmoteClips{27, 9,  10, 11, 12, 13,  14,  15,  16, 17,
                                 18, 28, 29, 67, 68, 134, 135, 145, 146};
constexpr int kCheerClip = 750;

constexpr int kSitDownClip = 351;
constexpr int kMeditateClip = 352;
constexpr int kGetUpClip = 353;

// Pairs an unpromoted class with the effect shown around it while it meditates.
struct ClassEffect
{
    int classCode;
    int effect;
};
// Codes 55 and 58 have no entry, so StartMeditationAura fails for them and no clip for sitting
// down is queued.
constexpr ClassEffect kMeditationEffects[] = {{50, 40006}, {51, 40007}, {52, 40005}, {53, 40001},
                                              {54, 40000}, {56, 40003}, {57, 40002}, {59, 40004}};

constexpr int kRunTrailEffect = 20202;
constexpr int kLightStepTrailEffect = 20203;
constexpr int kAfterimageArtLevel = 12;

// What a leap leaves on a game board.
constexpr int kFirstStoneEffect = 310016;
constexpr int kSecondStoneEffect = 310017;

// Work and rest at house furniture: three clips in a row.
struct FurnitureMotion
{
    Motion motion;
    ActionState state;
    int firstClip;
};
// Only the first clip is listed, and the next two numbers must belong to the same motion: Harvest
// plays 726, 727 and 728.
constexpr FurnitureMotion kFurnitureMotions[] = {
    {Motion::Harvest, ActionState::Harvesting, 726},
    {Motion::SecondHarvest, ActionState::SecondHarvesting, 729},
    {Motion::Sit, ActionState::Sitting, 735},
    {Motion::LieDown, ActionState::LyingDown, 738},
};

// Relies on the order of the enum: the leap motions must stay next to each other, from LeapStart
// to LeapBack.
bool IsBoardLeap(Motion motion)
{
    return motion >= Motion::LeapStart && motion <= Motion::LeapBack;
}

bool IsTravel(Motion motion)
{
    return motion == Motion::Walk || motion == Motion::Move || motion == Motion::LightStep;
}
}  // namespace

void CPlayer::PlayClip(const ClipEntry& entry)
{
    // The entry is const, so the changes go into a copy. The lying clip is replaced by the fall
    // clip that suits the character, and the hold time must come from that clip's length.
    ClipEntry played = entry;
    if (entry.clip == kLyingClip)
    {
        played.clip = GetFallClip();
        played.holdTime = GetClipLength(played.clip);
    }
    CHumanEntity::PlayClip(played);

    if (IsRiding() && m_pMount)
        PlayMountClip();
}

void CPlayer::ProcessMotion()
{
    // A new form has waited for a blow to land.
    if (m_pClassRow && m_pClassRow->id != m_modelClass && !IsTransformed())
    {
        RebuildBody();
        m_chr.SetAnimation(GetStandClip());
        m_bAdvanceNow = true;  // the motion may have no clip, and how it stands never ends
    }
    // The base class goes first; the cases below add to what it has done.
    CHumanEntity::ProcessMotion();

    switch (GetMotion())
    {
    case Motion::Chase: return BeginAction(ActionState::Chasing);
    case Motion::Follow: return BeginAction(ActionState::Moving);
    // An NPC's shape only stands another way.
    case Motion::DrawWeapon: return QueueClip({.clip = GetDrawWeaponClip(), .once = true});
    case Motion::SheatheWeapon: return QueueClip({.clip = GetSheatheWeaponClip(), .once = true});
    case Motion::MountStart: return MountStart();
    case Motion::MountHold: return MountHold();
    case Motion::MountJump: return MountJump();
    case Motion::DismountJump: return DismountJump();
    case Motion::LightStep: return StartLightStep();
    case Motion::StartMeditation: return StartMeditation();
    // NPC shapes have no clip for this and simply stand.
    case Motion::Meditate: return QueueClip({OwnOrNpcClip(kMeditateClip, npc_clip::kStand)});
    case Motion::EndMeditation: return EndMeditation();
    case Motion::LeapStart:
    case Motion::LeapOut:
    case Motion::LeapStrike:
    case Motion::LeapBack: return ProcessLeap();
    case Motion::Cheer: return QueueClip({kCheerClip});
    default: return ProcessPastime();
    }
}

// Someone who meditates goes back to Meditate after an interruption instead of standing up.
Motion CPlayer::GetRestingMotion() const
{
    const Motion resting = CHumanEntity::GetRestingMotion();
    return resting == Motion::Stand && m_bMeditating ? Motion::Meditate : resting;
}

void CPlayer::StandStill()
{
    StopStateFX(StateSlot::Meditation);
    SetAction({ActionType::Stand});
    UpdateMotion();
}

void CPlayer::ProcessPastime()
{
    const Motion motion = GetMotion();
    // The cast to an unsigned type makes a motion before FirstEmote a huge number, so the one
    // comparison below checks both ends. FirstEmote + 2 gives index 2 and therefore clip 10.
    const auto emote = static_cast<size_t>(static_cast<int>(motion) - static_cast<int>(Motion::FirstEmote));
    // In another shape the clip may be one that lasts.
    if (emote < kEmoteClips.size() && !(motion == Motion::FirstEmote && IsTransformed()))
        QueueClip({.clip = kEmoteClips[emote], .once = IsTransformed()});

    // Motions that are in neither table end here without a clip.
    const auto furniture = std::ranges::find(kFurnitureMotions, motion, &FurnitureMotion::motion);
    if (furniture == std::end(kFurnitureMotions))
        return;

    SetActionState(furniture->state);
    for (const int step : {0, 1, 2})
        QueueClip({furniture->firstClip + step});
}

void CPlayer::DoHouseMotion(HouseMotion kind, int furnitureSid, float yaw)
{
    // Sitting and lying down are just noted here, since the player may still be on its way.
    // TickPendingSeat begins them on arrival. Harvesting starts at once.
    if (kind == HouseMotion::Sit || kind == HouseMotion::LieDown)
        m_pendingSeat = {kind == HouseMotion::Sit ? ActionType::Sit : ActionType::LieDown, furnitureSid, yaw};
    else if (kind == HouseMotion::Harvest || kind == HouseMotion::SecondHarvest)
    {
        const bool isFirst = kind == HouseMotion::Harvest;
        g_pLifeEntityMgr->SetActionOf(m_iSID, {isFirst ? ActionType::Harvest : ActionType::SecondHarvest});
        // The others show the motion, but the casting belongs to the local player.
        if (IsMyPlayer())
            g_pMyPlayer->m_casting.StartHarvest(furnitureSid,
                                                isFirst ? Motion::Harvest : Motion::SecondHarvest);
        SetYaw(yaw, true);
    }
}

// ---- Meditation

void CPlayer::StartMeditation()
{
    if (IsKeepingShop())
        return;

    SetActionState(ActionState::Meditating);
    if (!StartMeditationAura())
        return;
    QueueClip({kSitDownClip});
}

bool CPlayer::StartMeditationAura()
{
    // Promoted classes are looked up under their unpromoted code, so the table needs no rows for
    // them.
    const auto aura =
        std::ranges::find(kMeditationEffects, GetUnpromotedClass(m_iClass), &ClassEffect::classCode);
    if (aura == std::end(kMeditationEffects))
        return false;

    // With effects switched off the aura is left out, but the result is still true and the player
    // sits down.
    if (AreEffectsOn())
        RestartAtFeet(StateSlot::Meditation, aura->effect);
    return true;
}

void CPlayer::EndMeditation()
{
    StopStateFX(StateSlot::Meditation);
    QueueClip({kGetUpClip});
}

// ---- The leap on to a game board and back

void CPlayer::ProcessLeap()
{
    switch (GetMotion())
    {
    case Motion::LeapStart:
        // The stone is placed two motions later, so the target is copied in case m_action changes
        // during the leap.
        m_actionInProgress = m_action;
        // OnMotionChanged puts the body back here when the leap ends or is broken off.
        m_vMoveStart = GetPosition();
        return QueueClip({.clip = OwnOrNpcClip(leap_clip::kStart, npc_clip::kWalk), .once = true});
    case Motion::LeapOut:
        // The shadow is switched on again in OnMotionChanged, not in one of these cases, so that a
        // leap cut short gets it back as well.
        m_chr.GetOptions().castShadow = false;
        m_fMoveStart = GetElapsedTime();
        SetActionState(ActionState::Leaping);
        return QueueClip({OwnOrNpcClip(leap_clip::kOut, npc_clip::kStand)});
    case Motion::LeapStrike:
        PlaceStone(m_actionInProgress.point);
        return QueueClip({OwnOrNpcClip(leap_clip::kStrike, npc_clip::kFirstAttack + 1)});
    default:
        BeginAction(ActionState::Leaping);
        m_fMoveStart = GetElapsedTime();
        return QueueClip({.clip = OwnOrNpcClip(leap_clip::kBack, npc_clip::kWalk), .once = true});
    }
}

void CPlayer::PlaceStone(const Vector3& place) const
{
    if (!g_pMyPlayer)
        return;
    GameBoard* board = FindGameBoard(m_wGameId);
    if (!board)
        return;

    // Side 1 gets the second stone, any other value the first.
    if (CJ8FXBundle* stone = StartEffect(m_byBoardSide == 1 ? kSecondStoneEffect : kFirstStoneEffect, place))
    {
        stone->SetScaled(true);
        stone->SetScale(kStoneScale);
        board->effects.emplace_back(stone);
    }
}

// ---- Moving

void CPlayer::StartMove(bool interrupt)
{
    const AbilityTableRow* ability = AbilityTable::Find(m_iClass);
    if (!ability)
        return;

    BeginAction(ActionState::Moving);
    // Keeps the feet in step with the ground: a base speed of 4 and a present speed of 6 play the
    // clip 1.5 times as fast. A base speed of 0 would divide by zero, so the clip then runs at its
    // normal pace.
    const float pace = ability->baseSpeed > 0 ? m_fMoveSpeed / ability->baseSpeed : 1;
    switch (m_moveMode)
    {
    case MoveMode::Walk:
        QueueClip({.clip = GetRunClip(), .interrupt = interrupt, .speed = pace});
        // Returns rather than breaks, because walking must not reach the run trail below.
        return StopStateFX(StateSlot::MoveTrail);
    case MoveMode::Run: QueueClip({.clip = GetPlayerRunClip(), .interrupt = interrupt, .speed = pace}); break;
    case MoveMode::LightStep:
        SetActionState(ActionState::LightStep);
        // Here the clip speed is the moving speed itself, not its ratio to the base speed.
        QueueClip({.clip = OwnOrNpcClip(light_step_clip::kFly, npc_clip::kRun),
                   .interrupt = interrupt,
                   .speed = m_fMoveSpeed});
        break;
    default: return;
    }
    StartRunTrail();
}

void CPlayer::StartRunTrail()
{
    // A trail that is already there is left running. Hidden characters get none, since it would
    // give them away.
    if (!GetStateFX(StateSlot::MoveTrail) && AreEffectsOn() && !HasBuff(BuffKind::Stealth) &&
        m_byGMMode != GMMode::Invisible)
        RestartAtFeet(StateSlot::MoveTrail, kRunTrailEffect);
}

void CPlayer::StartArtAfterimage()
{
    const int blur = g_pOptionMgr->motionBlurLevel;
    // Needs the art at exactly level 12 and a blur setting of 1 or 2.
    if (IsMyPlayer() && g_SkillBook.GetMovementLevel() == kAfterimageArtLevel && (blur == 1 || blur == 2))
        m_chr.SetMark();
}

void CPlayer::StartLightStep()
{
    BeginAction(ActionState::LightStep);
    LookAtPos(m_action.point, true);
    StartArtAfterimage();

    // The clip depends on the tile at the moment of the start: skimming over water, flying
    // elsewhere.
    const int tile = GetTileValue();
    const bool onWater = tile == tile_value::kWater || tile == tile_value::kStillWater;
    const int clip = onWater ? light_step_clip::kSkim : light_step_clip::kFly;
    QueueClip({.clip = OwnOrNpcClip(clip, npc_clip::kRun), .speed = m_fMoveSpeed});
    RestartAtFeet(StateSlot::MoveTrail, kLightStepTrailEffect);
}

// Has to run while GetMotion still gives the old motion, because everything here compares the old
// one with the next.
void CPlayer::OnMotionChanged(Motion next)
{
    const Motion current = GetMotion();
    if (IsOnTheMove() && IsTravel(current))
        StopStateFX(StateSlot::MoveTrail);

    // Who is kept from the leap's strike has made its move all the same, and comes down again.
    if (IsOneOf(current, Motion::LeapStart, Motion::LeapOut) &&
        !IsOneOf(next, Motion::LeapOut, Motion::LeapStrike))
        PlaceStone(m_actionInProgress.point);
    // A new LeapStart counts as the end of the old leap. Without that, the next leap would take
    // the spot in the air as its starting point.
    if (IsBoardLeap(current) && (!IsBoardLeap(next) || next == Motion::LeapStart))
    {
        m_chr.GetOptions().castShadow = true;
        SetPosition(m_vMoveStart);
    }

    // A held afterimage outlives the change from travelling to a skill motion: neither flag is set
    // then, and the mark goes when SkillCast itself ends. Any other next motion cuts it short.
    const bool travelEnds = IsTravel(current) && current != next && !m_bAfterimageHeld;
    const bool isCutShort = m_bAfterimageHeld && !IsSkillMotion(next);
    if (m_chr.IsMarked() &&
        (travelEnds || isCutShort || current == Motion::SkillCast || current == Motion::Stand))
    {
        m_bAfterimageHeld = false;
        m_chr.ClearMark();
    }

    // Also compares the old motion with the next, to see whether idling begins or ends.
    UpdateIdleTime(next);
}

// ---- Fighting and dying

void CPlayer::StartAttack(bool ready, int /*kind*/)
{
    // The target may be gone by now, and then no clip is queued.
    const CLifeEntity* target = FindCombatant(m_action.targetSid);
    if (!target)
        return;

    LookAt(target, true);
    m_bStrikeDone = false;
    if (!AbilityTable::Find(m_iClass))
        return;
    // Getting ready is not a blow, so the combo counter stays where it is.
    if (ready)
        return QueueClip({GetReadyClip()});

    // The clip is chosen before the critical flag is cleared and the combo moves on, so both still
    // describe this blow. The counter runs 0, 1, 2, 3 and then starts again at 0.
    QueueClip({GetAttackClip()});
    m_iCriticalAttack = 0;
    m_byAttackCombo = static_cast<uint8_t>((m_byAttackCombo + 1) % kComboLength);
}

void CPlayer::Die()
{
    StopAllStateFX();
    SetBlink(false);
    // Otherwise GetRestingMotion would still answer Meditate.
    m_bMeditating = false;
    m_HitResults.clear();
    m_lifeState = LifeState::Dead;
}

void CPlayer::SetAttackCombo(uint8_t blow)
{
    // Brings any number into the range of the counter: 5 becomes 1.
    m_byAttackCombo = static_cast<uint8_t>(blow % kComboLength);
}
