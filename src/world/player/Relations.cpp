/*
 * Judges others from the local player's side: friend, foe or neither, and whether a skill or blow
 * may fall on them. GetRelationTo is the core; target checks, skill checks and the sweep build on
 * it, while it asks IsInSafeZone and IsRival in turn. The judgements work from g_pMyPlayer, which
 * must exist before a call. GetRelationTo copes without g_pLifeEntityMgr, but ClassifyTarget and
 * the collecting of targets do not.
 */
#include "world/player/Relations.h"

#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "input/LocalInput.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/OwnGuild.h"
#include "world/ZoneIds.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
constexpr int kMsgSkillNotForThatOne = 10085;
constexpr int kMsgSkillNotForYourJob = 10105;
constexpr int kMsgTargetProtected = 53142;
constexpr int kMsgYouAreProtected = 53145;

constexpr int kFirstFactionCamp = 2000;
constexpr int kLastFactionCamp = 3499;
constexpr int kShelterlessCamp = -10000;  // and below: no safe zone counts while such a one is the target

constexpr auto kSiegeBuff = static_cast<BuffKind>(20);

constexpr float kSweepCosine = 0.5f;

// A skill that works only on some types of NPC; on one of them, only for the job that has mastered it.
struct NpcTypeRule
{
    uint8_t code;
    CodeSet types;
    int refusal;
    int masterType = -1;
    int masterJob = 0;
};

constexpr uint8_t kFlaggedNpcRule = 4;
// Rule 15, for example, lets any job use the skill on types 6 and 14, only job 33 on type 15, and
// answers other types with message 10086. Code 4 has no entry because the NPC's own table row
// decides it.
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

// In this zone a siege object is closed to all but the guild leader, and a siege core to anyone
// without the siege buff.
bool IsBeyondSiegeRights(const CMyPlayer& me, const CLifeEntity& other)
{
    if (me.GetZoneId() != zone_id::kOreWar || !other.IsNpc())
        return false;
    return (other.m_iNPCType == NpcType::SiegeObject && me.m_iGuildPosition != guild_position::kLeader) ||
           (other.m_iNPCType == NpcType::SiegeCore && !me.HasBuff(kSiegeBuff));
}

// The direction must have unit length, since its dot product with the unit offset is taken as a
// cosine. Above 0.5 means less than 60 degrees to either side of the main target. Reach grows with
// both heights, so a tall creature is hit from farther away.
bool IsInSweep(const CLifeEntity& other, const Vector3& direction)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const Vector3 offset = other.GetPosition() - me.GetPosition();
    if (offset.Magnitude() > other.GetHeight() + me.GetHeight() + me.m_fReach ||
        direction.Dot(offset.Normalized()) <= kSweepCosine)
        return false;
    if (other.GetLifeState() >= LifeState::Dying || GetRelationTo(other) != Relation::Hostile)
        return false;
    return !IsSparedByAreaAttack(other);
}

// A buff on either side protects, but only players, and neither in a fighting zone nor against a
// duel rival.
bool IsProtectedFromMe(const CLifeEntity& other)
{
    const CMyPlayer& me = *g_pMyPlayer;
    if (other.GetKind() != EntityKind::Player || IsFightingZone() || IsRival(other))
        return false;
    return other.HasBuff(BuffKind::Protection) || me.HasBuff(BuffKind::Protection);
}

// Null for whatever is no creature, and also when the owner is not found; GetRelationTo then goes
// by the creature's own camp.
const CLifeEntity* FindOwnerOf(const CLifeEntity& creature)
{
    const int sid = creature.GetSID();
    return IsCreatureSid(sid) && g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(OwnerOfCreature(sid)) : nullptr;
}
}  // namespace

Relation GetRelationTo(const CLifeEntity& character)
{
    if (const CLifeEntity* owner = FindOwnerOf(character))
        return GetRelationTo(*owner);

    const CMyPlayer& me = *g_pMyPlayer;
    const int sid = character.GetSID();
    const int camp = character.m_iCamp;
    if (sid == me.GetSID())
        return Relation::Friendly;
    if (camp == kNoCamp)
        return Relation::Neutral;

    // One that is not found counts as outside any safe zone, skips the siege test and cannot be
    // hostile by faction.
    const CLifeEntity* other = g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(sid) : nullptr;
    const bool safe = other && IsInSafeZone(other->GetPosition());
    // While the key is held everyone who gets this far, even of the own camp, is Hostile, except
    // in a safe zone.
    if (!safe && g_pLocalInput && g_pLocalInput->IsKeyDown(Key::LeftSuper))
        return Relation::Hostile;
    if (other && IsBeyondSiegeRights(me, *other))
        return Relation::Neutral;
    // Negative camps are settled before the safe zone counts, so theirs stay hostile even on a
    // safe tile. The same goes for a duel rival in the next test.
    if (camp < 0)
        return camp == kNeutralObjectCamp ? Relation::NeutralObject : Relation::Hostile;

    if (camp == me.m_iCamp)
        return IsRival(character) ? Relation::Hostile : Relation::Friendly;
    if (safe)
        return Relation::Neutral;
    // Outside a duel, another camp is enough for hostility unless it lies from 2000 to 3499: 1999
    // and 3500 end here, 2000 goes on to the faction test. In a duel every other camp goes on.
    if (!me.m_duel.running && (camp < kFirstFactionCamp || camp > kLastFactionCamp))
        return Relation::Hostile;

    // Only a player can be hostile from here on, by his faction or by a PK camp. The local
    // player's own camp is tested for that, but in a duel it is the shared duel camp, so the
    // other's is tested instead.
    const CPlayer* player = other ? other->AsPlayer() : nullptr;
    return HostileIf(
        player && (player->m_byFaction != me.m_byFaction || IsPKCamp(me.m_duel.running ? camp : me.m_iCamp)));
}

// For a duel the server puts both into one camp.
bool IsRival(const CLifeEntity& other)
{
    return g_pMyPlayer->m_duel.running && other.m_iCamp == g_pMyPlayer->m_iCamp;
}

bool IsInSafeZone(const Vector3& point)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const CLifeEntity* target = g_pLifeEntityMgr ? g_pLifeEntityMgr->GetTarget() : nullptr;
    if (target && target->m_iCamp <= kShelterlessCamp)
        return false;
    // The player's own tile is enough: while he stands on a safe one, every point counts as safe.
    return IsSafeTile(me.GetPosition()) || IsSafeTile(point);
}

TargetVerdict ClassifyTarget(int sid, TargetType type)
{
    const CMyPlayer& me = *g_pMyPlayer;
    if (IsPetSid(sid))
    {
        // A pet must be a combatant itself and not the player's own. After that only its owner is
        // judged, and the answer is Refused if he is not found.
        if (!FindCombatant(sid) || OwnerOfCreature(sid) == me.GetSID())
            return TargetVerdict::Refused;
        sid = OwnerOfCreature(sid);
    }

    const CLifeEntity* target = g_pLifeEntityMgr->Find(sid);
    if (!target || !GetCurrentZone())
        return TargetVerdict::Refused;

    const Relation relation = GetRelationTo(*target);
    if (type == TargetType::Enemy && relation == Relation::NeutralObject)
        return TargetVerdict::NeutralObject;

    // In PK mode even type Self accepts any target. Nobody matches no line and is refused.
    const bool allowed = (type == TargetType::Self && (target == &me || me.m_bPKMode)) ||
                         (type == TargetType::Enemy && relation == Relation::Hostile) ||
                         (type == TargetType::Friend && relation == Relation::Friendly) ||
                         type == TargetType::Anybody;
    return allowed ? TargetVerdict::Allowed : TargetVerdict::Refused;
}

bool IsValidSkillTarget(const CLifeEntity* target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    if (!target || !me.m_pSkill)
        return false;

    // Stricter than ClassifyTarget: Anybody means any player here, and Self and Nobody have no
    // valid target.
    switch (static_cast<TargetType>(me.m_pSkill->targetType))
    {
    case TargetType::Enemy: return GetRelationTo(*target) == Relation::Hostile;
    case TargetType::Friend: return GetRelationTo(*target) == Relation::Friendly;
    case TargetType::Anybody: return target->GetKind() == EntityKind::Player;
    default: return false;
    }
}

NpcRuleVerdict CheckSkillNpcType()
{
    const CMyPlayer& me = *g_pMyPlayer;
    const uint8_t code = me.m_pSkill ? me.m_pSkill->npcTypeRule : 0;
    const auto rule = std::ranges::find(kNpcTypeRules, code, &NpcTypeRule::code);
    if (code != kFlaggedNpcRule && rule == std::end(kNpcTypeRules))
        return NpcRuleVerdict::NoRule;

    const CLifeEntity* target = g_pLifeEntityMgr->Find(me.m_skillInHand.targetSid);
    if (!target)
        return NpcRuleVerdict::Refused;

    // Must be settled before rule is used: for this code it points past the table's end.
    if (code == kFlaggedNpcRule)
    {
        const NpcTableRow* row = target->GetNpcRow();
        return AllowOrTell(row && row->skillFlag == 1, kMsgSkillNotForThatOne);
    }

    const int type = static_cast<int>(target->m_iNPCType);
    // Under rule 16, type 17 is open to job 32 and refused to others with message 10105; type 16
    // is open to every job, and the rest get 10102.
    if (type == rule->masterType)
        return AllowOrTell(me.m_iJob == rule->masterJob, kMsgSkillNotForYourJob);
    return AllowOrTell(rule->types.Holds(type), rule->refusal);
}

// ---- Distances

bool IsInReach(const CLifeEntity& target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const float distance = target.GetPosition().FlatDistance(me.GetPosition());
    if (target.IsNpc() || target.GetKind() == EntityKind::Companion)
        return distance <= kTalkingDistance;

    // Big models may be farther apart: with radii of 1 and 2 the limit is (3 + 2) * 3 = 15.
    const float radii =
        target.Model().GetExtents().horizontalRadius + me.Model().GetExtents().horizontalRadius;
    return distance <= (radii + 2) * 3;
}

bool CheckTargetInView(const CLifeEntity* target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    if (!target)
        return false;
    // One unit beyond the camera's sight is still tolerated. Past it the current selection is
    // dropped, whatever it is, so the target passed in should be the selected one.
    if (!me.m_bDropsFarTargets ||
        me.GetPosition().Distance(target->GetPosition()) <= g_pGameEng->GetCamera().GetCharacterSight() + 1)
        return true;

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    return false;
}

// ---- The sweep of a long weapon

void CollectAreaTargets()
{
    CMyPlayer& me = *g_pMyPlayer;
    const CLifeEntity* target = FindCombatant(g_pLifeEntityMgr->GetTargetSID());
    if (!target)
        return;

    // Starts the list afresh with the main target in front; a player as main target is hit alone.
    // Without a combatant selected the list keeps what it held.
    me.m_hitTargets = {static_cast<uint16_t>(target->GetSID())};
    if (IsPlayerSid(target->GetSID()))
        return;

    const Vector3 direction = (target->GetPosition() - me.GetPosition()).Normalized();
    const auto consider = [&](CLifeEntity& other) {
        if (&other == target || !IsInSweep(other, direction))
            return;
        me.m_hitTargets.push_back(static_cast<uint16_t>(other.GetSID()));
        MeasureHitHeight(other);
    };
    if (IsPetSid(target->GetSID()))
        g_pPetMgr->ForEach(consider);
    else
    {
        for (const auto& [sid, other] : g_pLifeEntityMgr->All())
            consider(*other);
    }
}

void MeasureHitHeight(CLifeEntity& target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    if (CHumanEntity* human = target.AsHuman())
    {
        human->SetHitHeight(me.GetSeatHeight());
        human->m_iAttackResultCode = human->m_iHitHeight;
    }
}

// ---- Protection and stealth

bool IsSparedByAreaAttack(const CLifeEntity& other)
{
    return (other.IsPlayer() && IsCurrentZoneOfType(ZoneType::Cooperative)) || IsProtectedFromMe(other);
}

bool RefuseIfProtected(const CLifeEntity& target)
{
    // A running duel lifts the refusal for everyone, not just for the rival.
    if (g_pMyPlayer->m_duel.running || !IsProtectedFromMe(target))
        return false;
    g_pMsgMgr->ShowWarning(target.HasBuff(BuffKind::Protection) ? kMsgTargetProtected : kMsgYouAreProtected);
    return true;
}

bool CanDetectHidden()
{
    const CMyPlayer& me = *g_pMyPlayer;
    // m_bSeesHidden counts here but not in CanAimAt, so the player may detect someone without
    // being able to aim at him.
    return me.m_bSeesHidden || me.m_bAimsAtHidden || me.HasBuff(BuffKind::Detection);
}

bool CanAimAt(const CLifeEntity& target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const bool hidden = target.GetKind() == EntityKind::Player && target.HasBuff(BuffKind::Stealth);
    return !hidden || me.m_bAimsAtHidden || me.HasBuff(BuffKind::Detection);
}

void RefreshHidden()
{
    for (const auto& [sid, character] : g_pLifeEntityMgr->All())
    {
        CHumanEntity* human = character->AsHuman();
        if (!human || !human->HasBuff(BuffKind::Stealth))
            continue;
        human->ShowStealth();
        human->RefreshStateFX();
    }
}
