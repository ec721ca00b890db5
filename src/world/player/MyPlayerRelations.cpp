// Whom the local player may attack or help. The server still decides every outcome.

#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "input/LocalInput.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
// Decides whom the local player may attack, help or aim a skill at, and gathers the targets of a
// sweeping blow. GetTargetRelation is the core: it turns camp, duel, safe zone and siege rights
// into a relation, on which the target checks and the sweep build. Protection and stealth are
// judged separately from that relation. Some checks also warn the player or drop the selection, so
// calling them is not always without effect.
constexpr int kMsgSkillNotForThatOne = 10085;
constexpr int kMsgSkillNotForYourJob = 10105;
constexpr int kMsgTargetProtected = 53142;
constexpr int kMsgYouAreProtected = 53145;

constexpr int kFirstFactionCamp = 2000;
constexpr int kLastFactionCamp = 3499;
constexpr int kShelterlessCamp = -10000;  // and below: no safe zone counts while such a one is the target

constexpr int kSiegeZone = 235;
constexpr int kGuildMasterPosition = 5;
constexpr auto kSiegeBuff = static_cast<BuffKind>(20);

// The cosine of 60 degrees: the sweep reaches less than 60 degrees to either side of the line to
// the target.
constexpr float kSweepCosine = 0.5f;

// A skill that works only on some types of NPC; on one of them, only for the job that has mastered it.
struct NpcTypeRule
{
    uint8_t code;
    CodeSet types;
    int refusal;
    // Stays at -1 in rules without a mastery, where no job is asked for.
    int masterType = -1;
    int masterJob = 0;
};

// Has no row in the table below. The flag in the NPC's own row decides instead.
constexpr uint8_t kFlaggedNpcRule = 4;
// With code 15, types 6 and 14 are open to every job, type 15 only to job 33, and any other type
// is refused with message 10086.
constexpr NpcTypeRule kNpcTypeRules[] = {
    {5, {6}, 10086},   {15, {6, 14}, 10086, 15, 33}, {16, {16}, 10102, 17, 32}, {17, {18}, 10103, 19, 34},
    {18, {20}, 10104},
};

NpcRuleVerdict AllowOrTell(bool allowed, int refusal)
{
    if (allowed)
        return NpcRuleVerdict::Allowed;
    g_pMsgMgr->ShowWarning(refusal);
    return NpcRuleVerdict::Refused;
}

bool IsSafeTile(const Vector3& point)
{
    return g_pTerrain &&
           (g_pTerrain->GetTileFlags(CJ8TileMap::IndexOf(point.x), CJ8TileMap::IndexOf(point.z)) &
            tile_flag::kSafeZone) != 0;
}

Relation HostileIf(bool hostile)
{
    return hostile ? Relation::Hostile : Relation::Neutral;
}

// In the siege zone a SiegeObject is for the guild master alone and a SiegeCore for holders of the
// siege buff. Other NPCs and other zones are not affected.
bool IsBeyondSiegeRights(const CMyPlayer& me, const CLifeEntity& other)
{
    if (me.GetZoneId() != kSiegeZone || !other.IsNpc())
        return false;
    return (other.m_iNPCType == NpcType::SiegeObject && me.m_iGuildPosition != kGuildMasterPosition) ||
           (other.m_iNPCType == NpcType::SiegeCore && !me.HasBuff(kSiegeBuff));
}

}  // namespace

// The first rule that fits wins, so the order matters. The player itself and a missing camp come
// before everything, and the safe zone comes after the own camp, so friends stay friendly inside
// it.
Relation CMyPlayer::GetTargetRelation(int camp, int sid, bool safeIfUnknown) const
{
    if (sid == GetSID())
        return Relation::Friendly;
    if (camp == kNoCamp)
        return Relation::Neutral;

    const CLifeEntity* other = g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(sid) : nullptr;
    // For an entity that is not found there is no position to test, so the caller's flag stands
    // in.
    const bool safe = other ? IsInSafeZone(other->GetPosition()) : safeIfUnknown;
    // Holding this key makes any other target with a camp hostile outside a safe zone, ahead of
    // siege rights and even of the own camp.
    if (!safe && g_pLocalInput && g_pLocalInput->IsKeyDown(Key::LeftSuper))
        return Relation::Hostile;
    if (other && IsBeyondSiegeRights(*this, *other))
        return Relation::Neutral;
    // Negative camps are settled before the safe zone is considered, so such targets stay hostile
    // inside it.
    if (camp < 0)
        return camp == kNeutralObjectCamp ? Relation::NeutralObject : Relation::Hostile;

    // For a duel the server puts both into one camp.
    if (camp == m_iCamp)
        return m_duel.running ? Relation::Hostile : Relation::Friendly;
    if (safe)
        return Relation::Neutral;
    // Outside a duel, camp 1500 is hostile at once, while 2500 lies in the faction range and goes
    // on to the check of guild grades.
    if (!m_duel.running && (camp < kFirstFactionCamp || camp > kLastFactionCamp))
        return Relation::Hostile;

    const CPlayer* player = other ? other->AsPlayer() : nullptr;
    // Within the faction range only a player can be hostile, through another guild grade or a PK
    // camp. The camp tested for PK is the other's during a duel and the player's own otherwise.
    return HostileIf(player &&
                     (player->m_byGuildGrade != m_byGuildGrade || IsPKCamp(m_duel.running ? camp : m_iCamp)));
}

Relation CMyPlayer::GetRelationTo(const CLifeEntity& other) const
{
    return GetTargetRelation(other.m_iCamp, other.GetSID());
}

bool CMyPlayer::IsInSafeZone(const Vector3& point) const
{
    const CLifeEntity* target = g_pLifeEntityMgr ? g_pLifeEntityMgr->GetTarget() : nullptr;
    // This looks at the selected target, not at whoever stands at the point. While such a target
    // is selected, every point counts as outside.
    if (target && target->m_iCamp <= kShelterlessCamp)
        return false;
    // One safe tile is enough, whether under the player or at the point.
    return IsSafeTile(GetPosition()) || IsSafeTile(point);
}

TargetVerdict CMyPlayer::ClassifyTarget(int sid, TargetType type) const
{
    // A pet is what its owner is.
    if (IsPetSid(sid))
    {
        // The player's own pet is refused, as is one that cannot be found as a combatant. For
        // another's pet the owner's id replaces it, so the owner must be found below as well.
        if (!FindCombatant(sid) || OwnerOfCreature(sid) == GetSID())
            return TargetVerdict::Refused;
        sid = OwnerOfCreature(sid);
    }

    const CLifeEntity* target = g_pLifeEntityMgr->Find(sid);
    if (!target || !ZoneTable::Find(GetZoneId()))
        return TargetVerdict::Refused;

    const Relation relation = GetRelationTo(*target);
    if (type == TargetType::Enemy && relation == Relation::NeutralObject)
        return TargetVerdict::NeutralObject;

    // In PK mode the type Self accepts targets other than the player.
    const bool allowed = (type == TargetType::Self && (target == this || m_bPKMode)) ||
                         (type == TargetType::Enemy && relation == Relation::Hostile) ||
                         (type == TargetType::Friend && relation == Relation::Friendly) ||
                         type == TargetType::Anybody;
    return allowed ? TargetVerdict::Allowed : TargetVerdict::Refused;
}

bool CMyPlayer::IsValidSkillTarget(const CLifeEntity* target) const
{
    if (!target || !m_pSkill)
        return false;

    switch (static_cast<TargetType>(m_pSkill->targetType))
    {
    case TargetType::Enemy: return GetRelationTo(*target) == Relation::Hostile;
    case TargetType::Friend: return GetRelationTo(*target) == Relation::Friendly;
    // Narrower than in ClassifyTarget: Anybody means any player here, while there it takes every
    // target that is found.
    case TargetType::Anybody: return target->GetKind() == EntityKind::Player;
    default: return false;
    }
}

NpcRuleVerdict CMyPlayer::CheckSkillNpcType() const
{
    const uint8_t code = m_pSkill ? m_pSkill->npcTypeRule : 0;
    const auto rule = std::ranges::find(kNpcTypeRules, code, &NpcTypeRule::code);
    // Code 4 is let through by name because the search cannot find it. For every other code that
    // passes, rule points to a real row, which the code below relies on.
    if (code != kFlaggedNpcRule && rule == std::end(kNpcTypeRules))
        return NpcRuleVerdict::NoRule;

    const CLifeEntity* target = g_pLifeEntityMgr->Find(m_skillInHand.targetSid);
    // A missing target is refused without a message.
    if (!target)
        return NpcRuleVerdict::Refused;

    if (code == kFlaggedNpcRule)
    {
        const NpcTableRow* row = target->GetNpcRow();
        return AllowOrTell(row && row->skillFlag == 1, kMsgSkillNotForThatOne);
    }

    const int type = static_cast<int>(target->m_iNPCType);
    // The mastered type is tested first because it is not among the open types. With code 16, type
    // 17 needs job 32, while type 16 is open to all.
    if (type == rule->masterType)
        return AllowOrTell(m_iJob == rule->masterJob, kMsgSkillNotForYourJob);
    return AllowOrTell(rule->types.Holds(type), rule->refusal);
}

// ---- Distances

bool CMyPlayer::IsInReach(const CLifeEntity& target) const
{
    const float distance = target.GetPosition().FlatDistance(GetPosition());
    if (target.IsNpc() || target.GetKind() == EntityKind::Companion)
        return distance <= kTalkingDistance;

    const float radii = target.Model().GetExtents().horizontalRadius + m_chr.GetExtents().horizontalRadius;
    // Reach grows with both bodies: two radii of 1 give (2 + 2) * 3 = 12. NPCs and companions use
    // the fixed talking distance instead.
    return distance <= (radii + 2) * 3;
}

// Not a mere question: a target beyond sight is also deselected. The limit applies only in view
// range mode 1 and allows one unit more than the camera's sight.
bool CMyPlayer::CheckTargetInView(const CLifeEntity* target)
{
    if (!target)
        return false;
    if (m_iViewRangeMode != 1 ||
        GetPosition().Distance(target->GetPosition()) <= g_pGameEng->GetCamera().GetCharacterSight() + 1)
        return true;

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    return false;
}

// ---- The sweep of a long weapon

void CMyPlayer::CollectAreaTargets()
{
    const CLifeEntity* target = FindCombatant(g_pLifeEntityMgr->GetTargetSID());
    if (!target)
        return;

    // Starts the list afresh with the selected target at its head. Without a target the method has
    // returned and the old list stays.
    m_hitTargets = {static_cast<uint16_t>(target->GetSID())};
    // A blow at a player hits that player alone and sweeps nobody else.
    if (IsPlayerSid(target->GetSID()))
        return;

    const Vector3 direction = (target->GetPosition() - GetPosition()).Normalized();
    const auto consider = [&](CLifeEntity& other) {
        if (&other == target || !IsInSweep(other, direction))
            return;
        m_hitTargets.push_back(static_cast<uint16_t>(other.GetSID()));
        MeasureHitHeight(other);
    };
    // With a pet as target only pets are considered, otherwise everyone the entity manager holds.
    if (IsPetSid(target->GetSID()))
        g_pPetMgr->ForEach(consider);
    else
    {
        for (const auto& [sid, other] : g_pLifeEntityMgr->All())
            consider(*other);
    }
}

bool CMyPlayer::IsInSweep(const CLifeEntity& other, const Vector3& direction) const
{
    const Vector3 offset = other.GetPosition() - GetPosition();
    // Both heights add to the reach: heights of 2 and 2 with a reach of 3 take in targets up to 7
    // away. Someone at exactly 60 degrees is left out.
    if (offset.Magnitude() > other.GetHeight() + GetHeight() + m_fReach ||
        direction.Dot(offset.Normalized()) <= kSweepCosine)
        return false;
    if (other.GetLifeState() >= LifeState::Dying || GetRelationTo(other) != Relation::Hostile)
        return false;
    // Players are spared in cooperative zones and under protection. Others need only be alive and
    // hostile.
    return !other.IsPlayer() || !(IsCurrentZoneOfType(ZoneType::Cooperative) || IsSparedByProtection(other));
}

void CMyPlayer::MeasureHitHeight(CLifeEntity& target) const
{
    if (CHumanEntity* human = target.AsHuman())
    {
        human->SetHitHeight(GetSeatHeight());
        // Copied after SetHitHeight, so that the result code matches the height just set.
        human->m_iAttackResultCode = human->m_iHitHeight;
    }
}

// ---- Protection and stealth

bool CMyPlayer::IsSparedByProtection(const CLifeEntity& other) const
{
    // A duel opponent shares the player's camp while the duel runs, and protection does not count
    // between the two.
    if (other.GetKind() != EntityKind::Player || (m_duel.running && other.m_iCamp == m_iCamp))
        return false;
    return other.HasBuff(BuffKind::Protection) || HasBuff(BuffKind::Protection);
}

bool CMyPlayer::RefuseIfProtected(const CLifeEntity& target) const
{
    // Any running duel lifts this refusal, whoever the target is, unlike in IsSparedByProtection.
    // Contested and battle zones lift it too.
    if (!target.IsPlayer() || m_duel.running || IsCurrentZoneOfType(ZoneType::Contested) ||
        IsCurrentZoneOfType(ZoneType::Battle))
        return false;

    const bool isTheirs = target.HasBuff(BuffKind::Protection);
    if (!isTheirs && !HasBuff(BuffKind::Protection))
        return false;
    // If both are protected, the message speaks of the target's protection.
    g_pMsgMgr->ShowWarning(isTheirs ? kMsgTargetProtected : kMsgYouAreProtected);
    return true;
}

bool CMyPlayer::CanAimAt(const CLifeEntity& target) const
{
    const bool hidden = target.GetKind() == EntityKind::Player && target.HasBuff(BuffKind::Stealth);
    return !hidden || m_bDetect2 || HasBuff(BuffKind::Detection);
}

// Brings all stealthed players into line with whether the local player can detect them now.
// Detected ones are shown at the stealth alpha; the others are hidden and lose their state
// effects.
void CMyPlayer::RefreshHiddenPlayers()
{
    const bool detects = CanDetectHidden();
    for (const auto& [sid, character] : g_pLifeEntityMgr->All())
    {
        CPlayer* player = character->AsPlayer();
        if (!player || player == this || !IsPlayerSid(sid) || !player->HasBuff(BuffKind::Stealth))
            continue;

        player->SetHidden(!detects);
        if (detects)
        {
            player->SetAlpha(kStealthAlpha);
            continue;
        }

        player->StopAllStateFX();
        // A player who vanishes must not stay selected, so the target panel is hidden and the
        // selection dropped.
        if (sid == g_pLifeEntityMgr->GetTargetSID())
        {
            g_pUIHandler->HideExisting<CUINPC_HP>();
            g_pLifeEntityMgr->SelectTarget(kNoSid);
        }
    }
}
