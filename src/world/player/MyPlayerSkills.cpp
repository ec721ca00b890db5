// Using a skill: whether it may be used, on whom, from where, and the request. The server performs it.

#include "data/BuffEntry.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8Terrain.h"
#include "net/PacketFields.h"
#include "net/commands/CombatCommands.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Looks.h"
#include "world/characters/SkillArea.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"
#include "world/player/SkillTargets.h"

namespace
{
constexpr int kMsgNotWhileRiding = 10019;
constexpr int kMsgTargetGotAway = 10020;
constexpr int kMsgConfused = 10045;
constexpr int kMsgLevelTooLow = 10084;
constexpr int kMsgAttributeTooLow = 10091;
constexpr int kMsgFuryNeedsWeapon = 10123;
constexpr int kMsgNeedsSummonedPet = 32085;
constexpr int kMsgNotInSafeZone = 32087;
constexpr int kMsgOnlyWhileHidden = 50099;
constexpr int kMsgTargetTooHealthy = 50100;
constexpr int kMsgWrongForm = 53220;
constexpr int kMsgNotWhileTransformed = 53230;
constexpr int kMsgNoRoomBehindTarget = 53241;
constexpr int kMsgAlreadyInEffect = 53243;

// The target's health is compared with this in whole percent, rounded down.
constexpr int kFinishingPercent = 30;
constexpr uint8_t kCasterLine = 3;  // whose bare hands count as a weapon of their own

// Pairs a weapon code with the message to show. A code that is not listed gives message 0.
constexpr std::pair<uint8_t, int> kMissingWeaponMessages[] = {
    {70, 50102},
    {71, 50102},
    {99, 10118},
    {100, 10117},
    {101, 10034},
    {item_kind::kSword, 10031},
    {item_kind::kSabre, 10031},
    {104, 10033},
    {105, 10032},
    {107, 10130},
    {108, 10131},
};

// Always false, for the caller to return.
bool Refuse(int message)
{
    g_pMsgMgr->ShowWarning(message);
    return false;
}

TargetType TargetTypeOf(const SkillTableRow& skill)
{
    return static_cast<TargetType>(skill.targetType);
}

// A running duel lifts the peace of a safe zone for the player.
bool IsInPeace(const CMyPlayer& me)
{
    return !me.m_duel.running && IsInSafeZone(me.GetPosition());
}

// Bare hands give kAnyWeapon, except for the caster line, which gets the code of its attack kind.
// MeetsSkillRequirements takes kAnyWeapon to mean that a fury skill has no weapon to work with.
uint8_t WeaponCodeOf(const CMyPlayer& me)
{
    const bool isArmed = me.m_attackKind != AttackKind::Unarmed || GetClassLine(me.m_iClass) == kCasterLine;
    return isArmed ? WeaponOf(me.m_attackKind) : item_kind::kAnyWeapon;
}

// Codes up to kFormCount stand for forms rather than weapons, so they are answered before the
// table is searched.
int MissingWeaponMessage(uint8_t weapon)
{
    if (weapon <= kFormCount)
        return kMsgWrongForm;
    const auto found = std::ranges::find(kMissingWeaponMessages, weapon, &std::pair<uint8_t, int>::first);
    return found == std::end(kMissingWeaponMessages) ? 0 : found->second;
}

// The pet must be out, present in slot 0 and marked as summoned in its table row; a missing
// manager, pet or row counts as no.
bool HasSummonedPet()
{
    const CPet* pet = g_OwnPet.isOut && g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
    const PetTableRow* row = pet ? PetTable::Find(pet->GetTID()) : nullptr;
    return row && row->summoned != 0;
}

Vector3 HalfwayUp(const Vector3& foot, const CLifeEntity& target)
{
    return foot + Vector3{0, target.GetHeight() / 2, 0};
}
}  // namespace

float CMyPlayer::SkillRange(const SkillTableRow* row, const std::vector<BuffEntry>& buffs, int level)
{
    if (!row)
        return 0;

    // With 2 per level and a base of 10, a level 5 skill starts from 2 * 5 + 10 = 20.
    float range = row->range.perLevel * static_cast<float>(level) + row->range.base;
    float perMille = 0;
    for (const BuffEntry& buff : buffs)
    {
        const Growth<float>& bonus = buff.row->skillRange;
        range += bonus.base;
        perMille += bonus.perLevel * buff.level + bonus.base;
    }
    // The per mille share is taken from the range with the flat bonuses already in it: 20 with 100
    // per mille gives 22.
    return range + range * perMille / 1000;
}

// Nothing is used yet. The id is kept until UseAimedSkill receives the chosen spot or StopAiming
// drops it.
void CMyPlayer::AimAtGround(const SkillTableRow& skill)
{
    m_skillInHand.aimedId = skill.id;
    m_attack.repeats = false;
    if (!g_pPickDecal)
        return;
    g_pPickDecal->SetSkillScale(std::max(GetAreaRadius(skill), 0.0f));
    g_pPickDecal->ShowSkillDecal(true);
}

void CMyPlayer::StopAiming()
{
    m_skillInHand.aimedId = 0;
    if (g_pPickDecal)
        g_pPickDecal->ShowSkillDecal(false);
}

void CMyPlayer::UseAimedSkill(const Vector3& spot)
{
    // The id must be read before StopAiming, which sets it to 0.
    const int skillId = m_skillInHand.aimedId;
    StopAiming();
    // A player who is busy keeps the skill and its spot as a click command instead of losing the
    // order.
    if (IsTooBusyForSkill() || m_actionState == ActionState::Casting || AwaitsAnswer())
        m_click = {.command = ClickCommand::Skill, .skillId = skillId, .goal = spot};
    else
        ExecuteSkill(skillId, &spot, kNoSid, true);
}

// Entry point for a skill the player asks for. A skill aimed at the ground only starts the aiming,
// and one that comes at a bad moment is kept in m_click; both give Waiting. Otherwise a target is
// settled and ExecuteSkill does the rest.
SkillResult CMyPlayer::UseSkill(int skillId)
{
    const SkillTableRow* skill = SkillTable::Find(skillId);
    if (!skill || IsDyingOrDead())
        return SkillResult::NotNow;
    if (IsTiedToPlace())
    {
        Refuse(kMessageFinishFirst);
        return SkillResult::Refused;
    }

    if (IsAimedAtGround(*skill))
    {
        AimAtGround(*skill);
        return SkillResult::Waiting;
    }
    StopAiming();

    if (IsMotionLocked() || m_actionState == ActionState::Casting || AwaitsAnswer())
    {
        m_click = {.command = ClickCommand::Skill, .skillId = skillId};
        return SkillResult::Waiting;
    }

    if (!m_bCombatStance)
        ToggleStance();

    // A villager is nobody to fight, and where one may not fight there is nobody to pick. The player does not
    // walk up to a target that it has not chosen itself.
    CLifeEntityMgr& characters = *g_pLifeEntityMgr;
    const bool isAttack = TargetTypeOf(*skill) == TargetType::Enemy;
    const CLifeEntity* chosen = characters.Find(characters.GetTargetSID());
    const bool isVillager = chosen && chosen->IsNpc() && !chosen->HasCamp();
    const bool picksTarget = skill->autoTarget != 0 &&
                             (characters.GetTargetSID() < 0 || (isAttack && isVillager)) &&
                             !(isAttack && IsInPeace(*this));
    // Enemies are tried first; anyone at all is taken only when no enemy can be selected.
    if (picksTarget && !characters.SelectNearestTarget(TargetSearch::Enemy))
        characters.SelectNearestTarget(TargetSearch::Any);
    if (CLifeEntity* target = FindCombatant(characters.GetTargetSID()))
        target->SetSelectMark(true, MarkMode::EnemyAgain);
    // A target picked just now is passed on as not automatic, so ApproachOrSendSkill refuses it
    // when it is out of range.
    return ExecuteSkill(skillId, nullptr, characters.GetTargetSID(), !picksTarget);
}

// Runs the checks in order: the player's state, the skill's requirements, the target, the aim and
// the distance. The steps share m_pSkill and m_skillInHand, so these are set before the first step
// that reads them. A null aim leaves the point to AimSkillAt.
SkillResult CMyPlayer::ExecuteSkill(int skillId, const Vector3* aim, int targetSid, bool automatic)
{
    if (IsTooBusyForSkill())
        return SkillResult::NotNow;
    m_pSkill = SkillTable::Find(skillId);
    if (!m_pSkill)
        return SkillResult::Refused;

    const bool isAttack = TargetTypeOf(*m_pSkill) == TargetType::Enemy;
    if (const CLifeEntity* named = FindCombatant(targetSid); isAttack && named && RefuseIfProtected(*named))
        return SkillResult::Refused;
    // Cleared on every attempt, since MeetsTechniqueRequirements sets it only when the spare
    // weapon is the one needed.
    m_skillInHand.needsOtherWeapon = false;
    if (!IsFreeToUseSkills())
        return SkillResult::Refused;
    if (isAttack && HasBuff(BuffKind::Stunned))
    {
        Refuse(kMessageStunned);
        return SkillResult::NotNow;
    }

    m_skillInHand.id = skillId;
    m_skillInHand.targetSid = targetSid;
    if (aim)
        m_skillInHand.point = *aim;
    if (!MeetsSkillRequirements() || !ChooseSkillTarget(automatic))
        return SkillResult::Refused;

    // The lookup cannot fail here, because ChooseSkillTarget gives true only after finding this
    // same SID.
    const CLifeEntity& target = *FindCombatant(m_skillInHand.targetSid);
    if (target.GetLifeState() >= LifeState::Dying)
        return SkillResult::Unreachable;
    if (!MayUseSkillOn(target))
        return SkillResult::Refused;
    // A skill aimed at the ground keeps the spot it was given; any other takes its point from the
    // target.
    if (const std::optional<SkillResult> failure =
            IsAimedAtGround(*m_pSkill) ? std::nullopt : AimSkillAt(target))
        return *failure;
    return ApproachOrSendSkill(target, automatic);
}

// ---- Whether it may be used

bool CMyPlayer::IsTooBusyForSkill() const
{
    // A light step still under way also counts as busy, while an ordinary walk does not.
    return IsMotionLocked() || m_skillLocks.skill || m_bMeditating || IsUsingSkill() ||
           (IsBusy() && !m_bArrived && m_moveMode == MoveMode::LightStep);
}

bool CMyPlayer::IsFreeToUseSkills() const
{
    if (HasBuff(BuffKind::Confused))
        return Refuse(kMsgConfused);
    if (HasBuff(BuffKind::Rooted))
        return Refuse(kMessageRooted);
    if (IsRiding())
        return Refuse(kMsgNotWhileRiding);
    if (m_iFollowSid != kNoSid)
        return Refuse(kMessageNotWhileFollowing);
    // Anything in m_setMarked blocks the skill without a message, unlike the cases above.
    return m_setMarked.empty();
}

// Checks the skill against the player before any target is looked at. A running cooldown or a
// skill not learned refuses silently, while the other cases handled here show a message. Fury
// skills skip both the cooldown and the technique's requirements.
bool CMyPlayer::MeetsSkillRequirements()
{
    const SkillTableRow& skill = *m_pSkill;
    const bool isFury = IsFurySkill(skill);
    const LearnedSkill* learned = g_SkillBook.Find(skill);
    if (!isFury && learned && learned->coolDown.IsRunning())
        return false;
    if (isFury && WeaponCodeOf(*this) == item_kind::kAnyWeapon)
        return Refuse(kMsgFuryNeedsWeapon);

    if (!learned)
        return false;
    if (learned->level < skill.minUseLevel)
        return Refuse(kMessageSkillLevelTooLow);
    if (skill.statCode == skill_code::kAmbush && !HasBuff(BuffKind::Stealth))
        return Refuse(kMsgOnlyWhileHidden);
    if (!isFury && !MeetsTechniqueRequirements())
        return false;

    if (GetMP() < learned->GetManaCost(skill))
        return Refuse(kMessageNotEnoughMana);
    if ((skill.statCode == skill_code::kWeaponGlow && HasBuff(BuffKind::WeaponGlow)) ||
        (skill.statCode == skill_code::kShield && HasBuff(BuffKind::Shield)))
        return Refuse(kMsgAlreadyInEffect);
    return true;
}

bool CMyPlayer::MeetsTechniqueRequirements()
{
    const UkungTableRow* technique = UkungTable::Find(m_pSkill->ukungId);
    if (!technique)
        return false;
    if (technique->attributeReq > m_info.attributes[0])
        return Refuse(kMsgAttributeTooLow);
    if (GetLevel() < int64_t{technique->levelReq})
        return Refuse(kMsgLevelTooLow);

    const uint8_t needed = m_pSkill->weaponReq;
    // In a changed form weaponReq is compared with the form's class, not with a weapon, and the
    // spare weapon plays no part.
    if (m_byForm != 0)
    {
        if (m_pSkill->statCode == skill_code::kChangeForm && IsTransformed())
            return Refuse(kMsgNotWhileTransformed);
        return needed == 0 || IsClassOfForm(m_byForm, needed) || Refuse(kMsgWrongForm);
    }

    const bool needsWeapon = technique->weaponReq[0] != 0 || technique->weaponReq[1] != 0;
    if (!needsWeapon || needed == 0 || needed == item_kind::kAnyWeapon || needed == WeaponCodeOf(*this))
        return true;

    // The weapon in hand does not fit, so the spare one is tried. A spare sabre will do where a
    // sword is needed, but not the reverse.
    const ItemInstance* spare = GetInvenItem(GetSpareWeaponSlot());
    const ItemTableRow* row = spare ? ItemTable::Find(spare->itemId) : nullptr;
    m_skillInHand.needsOtherWeapon =
        row && (row->kind == needed || (needed == item_kind::kSword && row->kind == item_kind::kSabre));
    // A fitting spare lets the skill go ahead. The flag stays set until SendSkill turns it into
    // the skill kind that asks for the change.
    return m_skillInHand.needsOtherWeapon || Refuse(MissingWeaponMessage(needed));
}

// ---- On whom

bool CMyPlayer::ChooseSkillTarget(bool automatic)
{
    const TargetType type = TargetTypeOf(*m_pSkill);
    // For a skill on oneself, this drops the selection that UseSkill has just made on its own.
    if (type == TargetType::Self && !automatic)
        g_pLifeEntityMgr->SelectTarget(kNoSid);
    if (IsOneOf(type, TargetType::Self, TargetType::Anybody))
        m_skillInHand.targetSid = GetSID();

    // A ground skill takes its main target from those found around the spot. A friendly skill
    // falls back on the player when it works around the caster or the chosen target is not
    // allowed.
    if (IsAimedAtGround(*m_pSkill))
        CollectPartySkillTargets();
    // Its own pet is no target either.
    else if (type == TargetType::Friend &&
             (IsAroundCaster(AreaTypeOf(*m_pSkill)) ||
              ClassifyTarget(m_skillInHand.targetSid, type) != TargetVerdict::Allowed))
        m_skillInHand.targetSid = GetSID();

    if (m_pSkill->statCode == skill_code::kCommandPet && !HasSummonedPet())
        return Refuse(kMsgNeedsSummonedPet);
    // False in every case, as Refuse gives false too; the condition only decides whether the safe
    // zone message is shown.
    if (m_skillInHand.targetSid == kNoSid)
        return type == TargetType::Enemy && IsInPeace(*this) && Refuse(kMsgNotInSafeZone);

    const TargetVerdict verdict = ClassifyTarget(m_skillInHand.targetSid, type);
    const bool wouldFight = verdict == TargetVerdict::Allowed && type == TargetType::Enemy;
    // In a safe zone the message is shown both for a target that is refused and for one that could
    // otherwise be attacked.
    if ((verdict == TargetVerdict::Refused || wouldFight) && IsInPeace(*this))
        return Refuse(kMsgNotInSafeZone);
    return verdict != TargetVerdict::Refused && FindCombatant(m_skillInHand.targetSid);
}

bool CMyPlayer::MayUseSkillOn(const CLifeEntity& target) const
{
    // The division drops the remainder, so 309 of 1000 counts as 30 percent and passes, while 310
    // gives 31 and does not. The wider type keeps the product from overflowing, and a maximum of 0
    // never counts as weak.
    const bool isWeak =
        target.GetMaxHP() > 0 && int64_t{target.GetHP()} * 100 / target.GetMaxHP() <= kFinishingPercent;
    if (m_pSkill->statCode == skill_code::kFinish && !isWeak)
        return Refuse(kMsgTargetTooHealthy);

    // The player's own pet cannot be attacked while the pet stands in a safe zone, wherever the
    // player is.
    const bool isShelteredPet = IsOwnPet(target.GetSID()) && IsInSafeZone(target.GetPosition());
    return CanAimAt(target) && !(isShelteredPet && TargetTypeOf(*m_pSkill) == TargetType::Enemy);
}

// Sets the point the skill goes to. Empty means that aiming worked; otherwise the value is the
// result ExecuteSkill has to return.
std::optional<SkillResult> CMyPlayer::AimSkillAt(const CLifeEntity& target)
{
    if (!IsOneOf(m_pSkill->statCode, skill_code::kCharge, skill_code::kStepBehind))
    {
        m_skillInHand.point = HalfwayUp(target.GetPosition(), target);
        return std::nullopt;
    }

    // These skills take their caster to the back of the target's box.
    const float depth = target.Model().GetBox().max.z * target.Model().GetScale().z;
    // Goes against the target's facing: a target at z 10 that looks along +z, with a depth of 2,
    // gives a spot at z 8.
    const Vector3 behind = target.GetPosition() - target.GetDirection() * depth;
    if (IsWayFree(GetPosition(), behind))
    {
        m_skillInHand.point = HalfwayUp(behind, target);
        // The caster is to end up facing the same way as the target, and so looking at its back.
        m_pendingYaw = target.GetYaw();
        return std::nullopt;
    }
    // The target itself can be reached, so only the room behind it is missing, and the player is
    // told so.
    if (IsWayFree(GetPosition(), target.GetPosition()))
    {
        Refuse(kMsgNoRoomBehindTarget);
        return SkillResult::Refused;
    }
    // Not even the target can be reached. Auto hunt may put its next skill into the click command;
    // without one the id becomes 0.
    m_click.skillId = g_AutoHunt.running && g_AutoHuntHooks.nextSkill ? g_AutoHuntHooks.nextSkill() : 0;
    return SkillResult::Waiting;
}

// ---- From where

SkillResult CMyPlayer::ApproachOrSendSkill(const CLifeEntity& target, bool automatic)
{
    Vector3 goal;
    const RangeResult range = CheckRange(RangeKind::Skill, m_skillInHand.point, &target, &goal);
    // Only an automatic use may walk up to a target that is out of range.
    if (range == RangeResult::Unknown || (range == RangeResult::Approach && !automatic))
        return SkillResult::Refused;
    // The cast is already finished, so the skill fails here instead of sending the player after
    // the target.
    if (range == RangeResult::Approach && m_casting.done)
    {
        Refuse(kMsgTargetGotAway);
        return SkillResult::Refused;
    }
    if (range == RangeResult::Approach && !IsAimedAtGround(*m_pSkill))
    {
        if (CheckSkillNpcType() == NpcRuleVerdict::Refused)
            return SkillResult::Refused;
        AdjustApproachPoint(m_skillInHand.point, goal, *GetRange(RangeKind::Skill, &target));
        // NotNow means that the walk has begun. TickSkillApproach calls ExecuteSkill again at its
        // end.
        return WalkUpToCast(goal, target.GetPosition()) ? SkillResult::NotNow : SkillResult::Unreachable;
    }

    // A value here means the cast still has to be requested, is under way or has failed. The skill
    // itself goes out on a later call, once the cast is done.
    if (const std::optional<SkillResult> casting = CastFirst(target))
        return *casting;
    if (TargetTypeOf(*m_pSkill) == TargetType::Self)
        return SendSkillOnSelf();
    // Whoever helps itself does so in passing.
    if (range == RangeResult::InRange && &target != this && !IsInPlaceToAct())
        return CheckSkillNpcType() == NpcRuleVerdict::Refused ? SkillResult::Refused : StepToCellCentre();
    return SendSkillOn(target);
}

// Nothing for a skill that has been cast, or needs no cast.
std::optional<SkillResult> CMyPlayer::CastFirst(const CLifeEntity& target)
{
    if (m_casting.running && !m_casting.done)
        return SkillResult::NotNow;
    // The skill book entry is sure to exist, since MeetsSkillRequirements has turned away skills
    // that are not learned.
    if (g_SkillBook.Find(*m_pSkill)->GetCastTime(*m_pSkill) <= 0)
        return std::nullopt;
    // Waits while a cast request is open, or while a finished cast belongs to another skill than
    // the one in hand.
    if (m_casting.request || (m_casting.done && m_casting.skillId != m_skillInHand.id))
        return SkillResult::NotNow;
    if (m_casting.done)
        return std::nullopt;

    // Starting a cast allows kFinishedCastBonus on top of the range.
    if (m_skillInHand.point.FlatDistance(GetPosition()) >
        *GetRange(RangeKind::Skill, &target) + kFinishedCastBonus)
    {
        Refuse(kMsgTargetGotAway);  // a spot comes no nearer during the cast
        return SkillResult::Refused;
    }
    return IsInPlaceToAct() ? RequestCast() : StepToCellCentre();
}

// Gives NotNow whether or not the walk could be started.
SkillResult CMyPlayer::StepToCellCentre()
{
    const Vector3 centre = GridCellCentre(GetPosition());
    WalkUpToCast(centre, centre);
    return SkillResult::NotNow;
}

bool CMyPlayer::WalkUpToCast(const Vector3& point, const Vector3& target)
{
    if (!ApproachTarget(point, target, MovePurpose::Skill))
        return false;
    // Stored only after ApproachTarget has accepted the walk. TickSkillApproach works from this
    // record, not from m_skillInHand, which another skill may have changed by then.
    m_move.skill = {m_skillInHand.id, m_skillInHand.targetSid, m_skillInHand.point};
    return true;
}

// Carries on a walk begun by WalkUpToCast. It moves until the player has arrived, or is in range
// in its own cell and ready, and then tries the skill again. A target that is gone or dying ends
// the approach.
void CMyPlayer::TickSkillApproach()
{
    // A copy is needed, because ExecuteSkill may start a new walk and overwrite m_move.skill while
    // the errand's point is still in use.
    const SkillErrand errand = m_move.skill;
    m_pSkill = SkillTable::Find(errand.skillId);
    const CLifeEntity* target = FindCombatant(errand.targetSid);
    if (!m_pSkill || !target || target->GetLifeState() >= LifeState::Dying)
        return AbandonApproach();

    if (CheckRange(RangeKind::Skill, *target) != RangeResult::OwnCell || !IsReadyForCommand())
    {
        MoveUpdate();
        if (!m_bArrived)
            return;
    }
    // Set before ExecuteSkill, so that finding it false afterwards shows that a new walk has
    // begun.
    m_bArrived = true;
    if (AwaitsAnswer())
        return InterruptMove(true);
    const SkillResult result = ExecuteSkill(errand.skillId, &errand.point, errand.targetSid, true);
    if (result == SkillResult::NotNow && !m_bArrived)
        return;  // the target has moved on, and the player goes after it
    // Not now, but with no new walk either: the player stands idle. Any other result short of Sent
    // gives up the errand.
    if (result == SkillResult::NotNow)
        GoIdle();
    else if (result != SkillResult::Sent)
        AbandonApproach();
}

// ---- The requests

// A skill that helps may be used in passing. What the player is walking up for still counts.
void CMyPlayer::EndErrandFor(const SkillTableRow& skill)
{
    // The errand ends if the skill attacks, if it is the one the player was walking up for, or if
    // the player is in no special action. Otherwise a helpful skill leaves it in place.
    const bool wasForThis = m_move.purpose == MovePurpose::Skill && m_move.skill.skillId == skill.id;
    if (TargetTypeOf(skill) == TargetType::Enemy || wasForThis || !IsInSpecialAction())
        m_move.purpose = MovePurpose::Plain;
}

// Asks the server to start the cast. The skill request follows only when a later ExecuteSkill
// finds the cast done.
SkillResult CMyPlayer::RequestCast()
{
    ReportTarget(m_skillInHand.targetSid);
    m_skillLocks.HoldSkills();
    m_move.purpose = MovePurpose::Plain;

    ByteWriter request = Request(Command::Casting, CastingSub::Start).I32(m_skillInHand.id);
    // Keeps whether the request went out; CastFirst reads it to avoid asking twice.
    m_casting.request = Send(PutPoint(request, m_skillInHand.point).U16(m_skillInHand.targetSid));
    return SkillResult::Sent;
}

SkillResult CMyPlayer::SendSkillOnSelf()
{
    // When the way to the blink's point is blocked, the point is pulled back to the last one the
    // trace reached.
    if (Vector3 reached; m_pSkill->statCode == skill_code::kBlink && g_pTerrain &&
                         !g_pTerrain->TraceWalkable(GetPosition(), m_skillInHand.point, reached))
        m_skillInHand.point = reached;

    // Replaces the whole list, since SendSkill names whatever m_hitTargets holds.
    m_hitTargets = {static_cast<uint16_t>(m_skillInHand.targetSid)};
    EndErrandFor(*m_pSkill);
    SendSkill();
    m_skillLocks.HoldSkills();
    m_attack.repeats = false;
    return SkillResult::Sent;
}

// Turns to the target, collects everyone the request will name, sends it and holds further skills.
// The list is cleared first because the collecting methods only add to it.
SkillResult CMyPlayer::SendSkillOn(const CLifeEntity& target)
{
    if (&target != this)
        LookAt(&target, true);

    const bool around = IsAroundCaster(AreaTypeOf(*m_pSkill));
    m_hitTargets.clear();
    if (m_pSkill->areaKind == kAreaOfFriends)
        CollectFriendlySkillTargets(around);
    else
        CollectSkillTargets(around);
    // Leaves before anything is sent or locked, so a skill that finds nobody does not hold up the
    // next one.
    if (m_hitTargets.empty())
        return SkillResult::Refused;

    ReportTarget(m_skillInHand.targetSid);
    EndErrandFor(*m_pSkill);
    SendSkill();
    m_skillLocks.HoldSkills();

    // Helping a friend ends the repeated attack. Other skills turn it on again if the player is
    // set to repeat, and otherwise leave it as it is.
    if (TargetTypeOf(*m_pSkill) == TargetType::Friend)
        m_attack.repeats = false;
    else if (m_iAttackRepeat == kRepeatingAttack)
        m_attack.repeats = true;
    m_byAttackCombo = 0;
    return SkillResult::Sent;
}
