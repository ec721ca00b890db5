/*
 * Decides for the player's own pet what to do next and asks the server for it. OnTickBegin settles
 * what goes before any state, such as being rooted or standing in a safe zone; then the current
 * state follows the owner, traces a target or attacks it. The states hand over to one another:
 * Move goes to Trace near the owner, Trace to Attack within reach, and BackToMove leads back.
 * Targets are shared through m_targets, and m_Events spaces the attacks and skills.
 */
#include "base/Clock.h"
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/FighterPet.h"
#include "world/creatures/PetMgr.h"
#include "world/creatures/RegionMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"

namespace
{
constexpr float kHeelDistance = 6;
constexpr float kFollowOffset = 3;
// In radians, so some 252.6 degrees. The server sees the points that come of it.
constexpr double kFollowAngle = 5156.6201171875;

// How far the pet goes for a target, and from its owner. It goes farther for its owner's choice.
constexpr float kTargetLeash = 12;
constexpr float kOwnerLeash = 24;
constexpr float kAssistLeash = 48;

constexpr size_t kApproachDirections = 7;
constexpr float kAttackCoolDown = 0.7f;
constexpr float kDefaultSkillCoolDown = 1.4f;
// As many as fit into a request of 512 bytes.
constexpr size_t kMaxSkillTargets = 245;

bool IsHostile(const CLifeEntity& other)
{
    return GetRelationTo(other) == Relation::Hostile;
}

// A foe that has fallen lies there for a while.
bool CanBeFought(const CLifeEntity* other)
{
    return other && IsHostile(*other) && other->GetHP() > 0;
}

bool HasTileFlag(const Vector3& position, uint8_t flag)
{
    // Without a grid, or off its tiles, a flag counts as not set: such a place is neither walkable
    // nor a safe zone.
    const Tile* tile = g_pPathGrid ? g_pPathGrid->GetTileAt(position) : nullptr;
    return tile && tile->Has(flag);
}

// A pet goes straight on, whatever is in the way.
bool IsOpenWay(const Vector3& from, const Vector3& to)
{
    // The tile test comes first and also proves that there is a grid, which the line test goes on
    // to use.
    return HasTileFlag(to, tile_flag::kWalkable) && g_pPathGrid->IsLineClear(from, to, tile_flag::kWalkable);
}
}  // namespace

// Orders

void CFighterPet::SetMode(PetMode mode)
{
    // The same order given again changes nothing, or it would make the pet drop the foe it is
    // fighting.
    if (std::exchange(m_nMode, mode) == mode)
        return;

    m_targets.Clear();
    if (mode == PetMode::Hunt)
        RequestState(m_trace);
}

void CFighterPet::SetCombatFlag(bool on)
{
    if (!on)
        BackToMove();
}

// Before any state

void CFighterPet::OnTickBegin()
{
    // An order sets off from where the pet is by now, or it would fall back by a frame with each.
    if (m_actionState == ActionState::Moving)
        UpdateLocalMove();

    UpdateRegionCell();
    if (HasBuff(BuffKind::Rooted))
    {
        if (m_actionState == ActionState::Moving)
            g_pPetMgr->SetAction(m_iSID, {ActionType::Stand});
        // Renewed with each thought while the buff lasts. Once m_stand is entered, its update asks
        // for m_move, so the pet goes back to following by itself.
        RequestState(m_stand);
        SetHold(true);
    }

    const bool fighting = IsCurrent(m_trace) || IsCurrent(m_attack);
    if (fighting && !g_pMyPlayer->m_duel.running && HasTileFlag(GetPosition(), tile_flag::kSafeZone))
        BackToMove();
}

void CFighterPet::UpdateRegionCell()
{
    const GridCell cell = GridCell::Of(GetPosition(), CRegionMgr::kCellSize);
    if (std::exchange(m_regionCell, cell) != cell)
        Send(Request(Command::CreatureCell).U16(m_iSID).U16(cell.x).U16(cell.z));
}

void CFighterPet::BackToMove()
{
    // While the mover is still under way, neither the state nor the targets change, so a caller
    // cannot count on having left its state.
    if (m_pMover->IsMoving(GetMachineTime()))
        return;

    m_targets.Clear();
    RequestState(m_move);
}

// Following

bool CFighterPet::IsFarFromOwner(float distance) const
{
    const CPlayer* owner = FindOwner();
    // No owner in view counts as not far. UpdateMove relies on it: past its first test, it uses
    // what FindOwner returns without asking for null.
    return owner && GetPosition().Distance(owner->GetPosition()) > distance;
}

// Whoever it could fight there, its owner has gone on.
bool CFighterPet::HasStrayed() const
{
    return IsFarFromOwner(m_nMode == PetMode::Assist ? kAssistLeash : kOwnerLeash);
}

void CFighterPet::UpdateMove()
{
    if (!IsFarFromOwner(kHeelDistance))
    {
        // Near its owner the pet tries Trace, and with no target Trace sends it back here, so an
        // idle pet alternates between the two.
        RequestState(m_trace);
        return;
    }

    m_targets.Clear();
    const Vector3 point = GetFollowPoint(*FindOwner());
    // An owner who has stopped has no pace to keep.
    const float pace = g_pMyPlayer->m_fMoveSpeed;
    if (point.Flat() != m_vMoveTarget.Flat())
        SendMove(point, pace > 0 ? pace : m_pPetRow->runSpeed);
}

// The first two pets keep to either side of their owner; the others make for the owner itself.
Vector3 CFighterPet::GetFollowPoint(const CLifeEntity& owner) const
{
    const int slot = g_pPetMgr->SlotOf(m_iSID);
    if (slot > 2)
        return OnGround(owner.GetPosition());

    const double angle = slot == 1 ? -kFollowAngle : kFollowAngle;
    const auto cosine = static_cast<float>(std::cos(angle));
    const auto sine = static_cast<float>(std::sin(angle));
    const Vector3 facing = owner.GetDirection();
    // The owner's facing, turned about the vertical axis. For slot 2 and a facing of (0, 0, 1),
    // cosine is about -0.30 and sine -0.95, so side is (0.95, 0, -0.30) and an offset of 3 lies
    // 2.86 to one side and 0.90 behind. Slot 1 mirrors that to -2.86. The offset of -3 tries the
    // point opposite.
    const Vector3 side{cosine * facing.x - sine * facing.z, 0, sine * facing.x + cosine * facing.z};
    // On a narrow bridge or beside a wall there may be room on the other side only, or on neither.
    for (const float offset : {kFollowOffset, -kFollowOffset})
        if (const Vector3 point = owner.GetPosition() + side * offset; IsOpenWay(GetPosition(), point))
            return OnGround(point);
    return OnGround(owner.GetPosition());
}

void CFighterPet::SendMove(const Vector3& point, float speed)
{
    const Vector3 end = GridCellCentre(point);
    if (end.Flat() == GetPosition().Flat())
        return;

    const MoveMode gait = speed > m_pPetRow->walkSpeed ? MoveMode::Run : MoveMode::Walk;
    const TrackRecord track{.start = GetPosition(),
                            .end = end,
                            .speed = speed,
                            .startTime = GetElapsedTime(),
                            .mode = speed == 0 ? MoveMode::Stopped : gait};
    ByteWriter request = Request(Command::CreatureMove).U16(m_iSID).U8(track.mode);
    PutPoint(request, track.start);
    Send(PutPoint(request, track.end).F32(track.speed).U8(track.flag));

    m_vMoveTarget = end;
    // Started here as well, so that the pet sets off without waiting for an answer.
    SetMove(track);
}

// Tracing

void CFighterPet::UpdateTrace()
{
    if (m_nMode == PetMode::Follow)
        return BackToMove();
    if (m_nMode == PetMode::Hunt)
        SearchTarget();

    // Null for another pet, which it may not attack.
    const CLifeEntity* selected = g_pLifeEntityMgr->GetTarget();
    if (m_nMode == PetMode::Assist && selected)
        AdoptTarget(*selected);
    Pursue();
}

void CFighterPet::AdoptTarget(const CLifeEntity& selected)
{
    const bool mayFight = IsNpcSid(selected.GetSID()) || g_pMyPlayer->m_bPKMode || IsRival(selected);
    if (mayFight && IsHostile(selected))
        m_targets.AddThreat(selected.GetSID(), CPetTargetTable::kChosenByOwner);
}

void CFighterPet::SearchTarget()
{
    const float range = m_pPetRow->searchRange;
    if (GetTargetSID() != kNoSid || range == 0)
        return;

    // No other pet, as it may attack none.
    std::set<int> sids;
    g_pLifeEntityMgr->CollectInRange(GetPosition(), range, sids);
    FilterCandidates(sids, false);
    std::erase_if(sids, [](int sid) { return !CanBeFought(g_pLifeEntityMgr->Find(sid)); });
    if (sids.empty())
        return;
    // The set is in order of id, and the search goes round it: with 12, 30 and 45 found and 30
    // unreachable before, 45 is next, and after an unreachable 45 it is 12. So the pet does not
    // get stuck on one it has no way to.
    const auto next = sids.upper_bound(m_unreachableSid);
    m_targets.SetFound(next == sids.end() ? *sids.begin() : *next);
}

void CFighterPet::FilterCandidates(std::set<int>& sids, bool friendly) const
{
    sids.erase(GetOwnerSID());
    std::erase_if(sids, [friendly](int sid) {
        const CLifeEntity* other = FindCombatant(sid);
        if (!other)
            return false;
        const bool inParty = IsPartyMember(sid);
        return friendly ? !inParty : inParty || !IsHostile(*other);
    });
}

void CFighterPet::Pursue()
{
    if (HasStrayed() || !CheckTarget())
        return BackToMove();

    const CLifeEntity* target = FindEntity(GetTargetSID());
    if (!target)
        return ForgetTarget(GetTargetSID());
    if (!IsTargetOutOfRange())
    {
        RequestState(m_attack);
        return;
    }

    if (m_pMover->IsMoving(GetMachineTime()))
        return;
    if (const std::optional<Vector3> point = GetApproachPoint(target->GetPosition()))
        SendMove(*point, m_pPetRow->runSpeed);
    else
    {
        // Remembered so that SearchTarget starts with the id after it.
        m_unreachableSid = GetTargetSID();
        BackToMove();
    }
}

bool CFighterPet::CheckTarget()
{
    if (GetTargetSID() == kNoSid)
        return false;

    const CLifeEntity* target = FindEntity(GetTargetSID());
    if (!target)
        ForgetTarget(GetTargetSID());
    if (!target || !FindOwner())
        return false;

    if (GetPosition().Distance(target->GetPosition()) >
        (m_nMode == PetMode::Assist ? kAssistLeash : kTargetLeash))
        ForgetTarget(GetTargetSID());
    // Asked anew, as the target may just have been forgotten for being beyond the leash: 12 units,
    // or 48 in Assist.
    return GetTargetSID() != kNoSid;
}

// Only whole units count.
bool CFighterPet::IsTargetOutOfRange() const
{
    const CLifeEntity* target = FindEntity(GetTargetSID());
    return target && ToInt(GetPosition().Distance(target->GetPosition())) > ToInt(m_fReach);
}

std::optional<Vector3> CFighterPet::GetApproachPoint(const Vector3& target)
{
    const auto hasWayTo = [this](const Vector3& point) {
        // This is no mere query: it hands the mover the path to take, and Pursue later asks the
        // same mover whether it is moving.
        return m_pMover->SetAction({MoveKind::Path, GetPosition(), point, 0}, GetMachineTime());
    };

    // Stops short of the target by the reach: from (0, 0, 0) to (10, 0, 0) with a reach of 2 that
    // is (8, 0, 0), then moved to the centre of its cell.
    const Vector3 before = GridCellCentre(target - (target - GetPosition()).Normalized().Flat() * m_fReach);
    if (before.Flat() == GetPosition().Flat())
        return before;
    // When that cell is walkable it is the only one tried; the points around the target serve for
    // a blocked one.
    if (HasTileFlag(before, tile_flag::kWalkable))
        return hasWayTo(before) ? std::optional(before) : std::nullopt;

    for (const Vector3& direction : std::span(kCompass).first(kApproachDirections))
    {
        if (const Vector3 beside = target + direction * m_fReach; hasWayTo(beside))
            return beside;
    }
    return std::nullopt;
}

// Attacking

void CFighterPet::UpdateAttack()
{
    if (HasStrayed() || !IsTargetAttackable())
        BackToMove();
    else if (IsTargetOutOfRange())
        RequestState(m_trace);
    else
        AttackStep();
}

// Never another pet.
bool CFighterPet::IsTargetAttackable()
{
    const CLifeEntity* target = g_pLifeEntityMgr->Find(GetTargetSID());
    if (!target)
        return false;
    if (CanBeFought(target))
        return true;

    ForgetTarget(GetTargetSID());
    return false;
}

void CFighterPet::AttackStep()
{
    const auto isRunning = [this](TimedEvent event) { return m_Events.IsRunning(event, GetMachineTime()); };
    if (!m_Skills.empty() && isRunning(TimedEvent::SkillCoolDown))
        return;

    for (const std::unique_ptr<CPetSkill>& skill : m_Skills)
    {
        // After a friendly skill the next must be a blow or a skill that is not friendly, so that
        // helping does not take up the whole fight.
        if (skill->IsFriendly() && m_owesBlow)
            continue;
        std::set<int> sids = skill->TryUse(*this, GetTargetSID());
        FilterCandidates(sids, skill->IsFriendly());
        // One that reaches nobody may be ready again at once, and must not keep the pet from striking.
        if (!sids.empty())
            return SendSkill(*skill, sids);
    }
    // A pet without skills has passed over the test at the top, so the skill cool-down is asked
    // for again here.
    if (!isRunning(TimedEvent::SkillCoolDown) && !isRunning(TimedEvent::AttackCoolDown))
        SendAttack();
}

void CFighterPet::SendAttack()
{
    // Asked in either form, since that also moves the human form on to its next clip.
    const int clip = GetAttackClip();
    if (IsHuman())
        m_byAttackIndex = static_cast<uint8_t>((m_byAttackIndex + 1) % kAttackClipCount);
    // A human form sends a running count that wraps at kAttackClipCount, other pets the distance
    // of their clip from the first attack clip.
    const int index = IsHuman() ? m_byAttackIndex : clip - npc_clip::kFirstAttack;

    SendCommand(Request(Command::PetAttack).U16(m_iSID).U16(GetTargetSID()).U8(index).U8(index));
    // Looked at during thoughts alone: when these are 0.3 apart, 0.7 is found to be over at the
    // third, 0.9 after this blow.
    m_Events.SetEvent(TimedEvent::AttackCoolDown, kAttackCoolDown, GetMachineTime());
    m_owesBlow = false;
}

void CFighterPet::SendSkill(const CPetSkill& skill, const std::set<int>& sids)
{
    // The cap also keeps the count within the single byte it is sent in. The set must not be
    // empty, as its lowest id is read for the request; AttackStep sees to that.
    const size_t count = std::min(sids.size(), kMaxSkillTargets);
    ByteWriter request = Request(Command::PetSkill).U16(m_iSID).I32(skill.GetRow().id);
    PutPoint(request, GetPosition()).U16(*sids.begin()).U8(count);
    std::for_each_n(sids.begin(), count, [&](int sid) { request.U16(sid); });
    SendCommand(request);
    m_owesBlow = skill.IsFriendly();

    const int clip = skill.GetRow().phases[kChargePhase].clip;
    m_Events.SetEvent(TimedEvent::SkillCoolDown,
                      m_chr.GetAnimClip(clip) ? GetClipLength(clip) : kDefaultSkillCoolDown,
                      GetMachineTime());
    // Puts the count at its end, so the next SendAttack wraps it to 0 and the blows start over.
    if (IsHuman())
        m_byAttackIndex = kAttackClipCount - 1;
}
