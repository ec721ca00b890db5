// Attacks, skills and casts as the server has decided them, and the states that come of fighting.

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXVtxAniMeshPart.h"
#include "net/PacketFields.h"
#include "net/commands/CombatCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "settings/OptionMgr.h"
#include "ui/Invitations.h"
#include "windows/events/AutoHunter.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/WhileOpen.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"
#include "world/player/SkillTargets.h"

namespace
{
constexpr int32_t kMessagePenalty = 32032;
constexpr int32_t kMessageDuelRefused = 32073;
constexpr int32_t kMessageAskDuel = 32074;
constexpr int32_t kMessageSkillRefused = 53039;
constexpr int32_t kMessageStandingRose = 53157;
constexpr int32_t kMessageStandingFell = 53158;

// Given to attackers other than the local player, since the packet does not name what they shoot.
constexpr int32_t kPlainAmmunition = 10'810'001;
constexpr size_t kMostSweptTargets = 10;
constexpr float kSecondsToAnswerDuel = 10;

// ---- Attacks

struct Struck
{
    // One target of a blow or a skill. Skills bring no result code, so it stays 0 for them.
    uint16_t sid = 0;
    uint8_t resultCode = 0;
    bool landed = false;
};

// A blow as the server reports it. For an attacker that is not a player ReadAttack leaves sequence
// at 0.
struct Attack
{
    uint16_t attackerSid = 0;
    uint8_t sequence = 0;
    uint8_t variant = 0;  // of the clip
    Struck target;
};

// Serves the melee and the ranged attack, which share one layout. RecvMultiAttack reads its own.
Attack ReadAttack(ByteReader& in)
{
    Attack attack;
    in.Skip(1);  // whether the attacker goes on by itself
    attack.attackerSid = in.U16();
    // Only a player's blow is numbered in the packet. Reading the byte for others would shift all
    // fields after it.
    if (IsPlayerSid(attack.attackerSid))
        attack.sequence = in.U8();
    attack.target.sid = in.U16();
    attack.variant = in.U8();
    attack.target.resultCode = in.U8();
    attack.target.landed = in.Bool8();
    in.Skip(1);
    return attack;
}

void MarkStruck(CLifeEntity& target, int attackerSid, const Struck& struck)
{
    // The packet says whether the blow landed, while the second argument says whether it missed,
    // hence the negation.
    target.SetHitResult(attackerSid, !struck.landed);
}

void SetResultCode(CLifeEntity& target, const Struck& struck)
{
    // Only human entities keep the code; for others it is dropped without notice.
    if (CHumanEntity* human = target.AsHuman())
        human->m_iAttackResultCode = struck.resultCode;
}

// Must run before StartAttack. For the local player it ends the wait for an answer; for others it
// stores which clip the blow uses, in a player's combo or in the variant of any other attacker.
void PrepareAttacker(CLifeEntity& attacker, const Attack& attack)
{
    if (attacker.IsMyPlayer())
        g_pMyPlayer->m_skillLocks.request.End();
    else if (CPlayer* player = attacker.AsPlayer())
        player->SetAttackCombo(attack.variant);
    else
        attacker.m_iAttackVariant = attack.variant;
}

// With a slow connection a blow is asked for again before the server has granted it. What it grants while the
// player strikes must not begin the blow anew: none would ever land. Nor would anybody see one that comes in
// the midst of a skill or a leap. Its number counts all the same.
bool BeginsBlow(const Attack& attack)
{
    if (!IsMyPlayerSid(attack.attackerSid))
        return true;

    using enum ActionState;
    CMyPlayer& me = *g_pMyPlayer;
    // Follows the number before any test, so that a blow that is not shown still counts. Callers
    // therefore test the reader first: a number from a packet that broke off must not get in here.
    me.m_AttackSync.Follow(attack.sequence);
    // Example: while the player strikes 40, another grant for 40 gives false and the blow under
    // way goes on. A grant for 41 gives true, provided that the present action gives way to a
    // blow.
    return me.GivesWayTo(ActionType::MeleeAttack) &&
           (me.m_actionInProgress.targetSid != attack.target.sid ||
            !IsOneOf(me.GetActionState(), MeleeAttack, MultiAttack, RangedAttack));
}

// The local player shows the kind of attack that it asked for, whichever reply confirms it. It may have
// turned to another target since.
void StartAttack(const Attack& attack, ActionType type)
{
    const bool own = IsMyPlayerSid(attack.attackerSid);
    GiveAction(attack.attackerSid, {.type = own ? g_pMyPlayer->m_attack.action : type,
                                    .targetSid = attack.target.sid,
                                    .hitNumber = attack.sequence});
}

// Rouses the pets of the local player, either the one that was struck or, when the player itself
// was struck, all of them.
void AlertOwnPets(int attackerSid, int targetSid)
{
    if (IsOwnPet(targetSid))
        g_pPetMgr->OnAttacked(attackerSid, targetSid);
    if (!IsMyPlayerSid(targetSid))
        return;
    // Each pet is told of the attack with its own sid as the target, as if it had been struck
    // itself. Empty slots are passed over.
    for (int slot = 0; slot < CPetMgr::kSlotCount; ++slot)
        if (const CPet* pet = g_pPetMgr->FindBySlot(slot))
            g_pPetMgr->OnAttacked(attackerSid, pet->GetSID());
}

// Picks the attacker as target when the local player is struck and has none; a target already
// chosen is never replaced. During the automatic hunt the hunter is asked instead of selecting
// directly.
void TargetAssailant(int attackerSid, int targetSid)
{
    if (!IsMyPlayerSid(targetSid) || g_pLifeEntityMgr->GetTargetSID() != kNoSid)
        return;
    if (g_AutoHunt.running)
        CAutoHunter::CheckTarget(g_pLifeEntityMgr->Find(attackerSid));
    else
        g_pLifeEntityMgr->SelectTarget(attackerSid);
}

// ---- Skills

struct SkillUse
{
    // An accepted skill as the server reports it. The hits list who was struck, which need not
    // include targetSid.
    uint16_t casterSid = 0;
    uint8_t sequence = 0;
    int32_t skillId = 0;
    Vector3 point;
    bool afterimage = false;
    uint16_t targetSid = 0;
    std::vector<Struck> hits;
};

// The number and the afterimage byte are in the packet only for a player's skill, so the same test
// on the sid stands before each of them.
SkillUse ReadSkillUse(ByteReader& in)
{
    SkillUse use;
    use.casterSid = in.U16();
    if (IsPlayerSid(use.casterSid))
        use.sequence = in.U8();
    use.skillId = in.I32();
    use.point = ReadGroundPoint(in);
    if (IsPlayerSid(use.casterSid))
        use.afterimage = in.Bool8();
    use.targetSid = in.U16();
    use.hits.resize(in.U8());
    // Values in braces are evaluated from left to right, so the sid is read before the flag. As
    // arguments of a function they would have no such order.
    for (Struck& hit : use.hits)
        hit = {.sid = in.U16(), .landed = in.Bool8()};
    return use;
}

// Settles the books for a skill of the local player once the server has granted it: failures,
// fury, locks and the delay in the quick slots. Runs even if the body does not show the skill.
void OnOwnSkillAccepted(int32_t skillId)
{
    CMyPlayer& me = *g_pMyPlayer;
    // What else waits has been ordered since.
    const bool waitsAgain = me.m_click.command == ClickCommand::Skill && me.m_click.skillId == skillId;
    // True only if no automatic hunt runs and the waiting click is not for this same skill.
    g_pAutoHunter->ResetAutoFailures(!g_AutoHunt.running && !waitsAgain);
    if (const SkillTableRow* skill = SkillTable::Find(skillId); skill && IsFurySkill(*skill))
        me.m_fury.LetLoose(static_cast<float>(skill->durationBase / 10));
    g_pAutoHunter->OnSkillUsed(skillId);
    // All locks are released at once, not just the one for the request.
    me.m_skillLocks = {};
    g_pUIHandler->GetUIQuickSlot()->StartSkillDelay(skillId, 0);
}

void StartSkill(const SkillUse& use)
{
    const Action action{ActionType::Skill, use.targetSid, use.skillId, use.point, use.sequence};
    // If the action is not taken, the afterimage is left out too.
    if (!GiveAction(use.casterSid, action))
        return;
    // Not before, as it ends with the stand that the skill interrupts.
    if (CHumanEntity* human = g_pLifeEntityMgr->FindHuman(use.casterSid);
        human && use.afterimage && ShowsAllAfterimages())
        human->HoldAfterimage();
}

// Null for a skill that has no area to show.
CJ8FXBundle* StartAreaEffect(const SkillTableRow& skill, const CLifeEntity& target)
{
    // Size 1 takes effect 988 for a cone and 986 for a circle, size 2 takes 987 and 985. Both
    // tables must keep the same length, as only this one is measured below.
    constexpr int32_t kCones[] = {0, 988, 987};  // by the size of the area
    constexpr int32_t kCircles[] = {0, 986, 985};
    constexpr Vector3 kLift{0, 0.5f, 0};
    if (skill.areaSize >= std::size(kCones))
        return nullptr;

    // Place and facing are separate, because a cone at the target stands there but points the way
    // the local player faces.
    const auto start = [&](const int32_t* effects, const CLifeEntity& place, const CLifeEntity& facing) {
        return StartEffect(effects[skill.areaSize], place.GetPosition() + kLift, facing.GetDirection()).Get();
    };
    // The values are those of skillType in the skill table, so they must not be renumbered. Other
    // types have no outline.
    enum Shape : uint8_t
    {
        kConeAtTarget = 1,
        kCircleAtTarget = 2,
        kConeAtCaster = 3,
        kCircleAtCaster = 4,
        kSecondCircleAtTarget = 5,
    };
    const CLifeEntity& me = *g_pMyPlayer;
    switch (skill.skillType)
    {
    case kConeAtTarget: return start(kCones, target, me);
    case kCircleAtTarget:
    case kSecondCircleAtTarget: return start(kCircles, target, target);
    case kConeAtCaster: return start(kCones, me, me);
    case kCircleAtCaster: return start(kCircles, me, me);
    default: return nullptr;
    }
}

// Shows the reach of a skill that the local player has used on someone else. Each step that finds
// nothing to show just returns; an unknown skill or target is logged as well.
void ShowSkillAreaFX(int32_t skillId, int targetSid)
{
    constexpr float kModelledRadius = 5;
    constexpr size_t kOutlineParts = 3;
    if (IsCurrentZoneOfType(ZoneType::Cooperative) && IsPlayerSid(g_pLifeEntityMgr->GetTargetSID()))
        return;

    const SkillTableRow* skill = SkillTable::Find(skillId);
    if (!skill)
        return WriteLog("err pSkill");
    const CLifeEntity* target = FindCombatant(targetSid);
    if (!target)
        return WriteLog("err pEntity");

    // A negative radius means that there is no area, and no effect is started for it.
    const float radius = GetTechniquePower();
    CJ8FXBundle* effect = radius < 0 ? nullptr : StartAreaEffect(*skill, *target);
    if (!effect)
        return;

    // The effect is modelled with a radius of 5, so a radius of 10 gives a scale of 2.
    const float scale = radius / kModelledRadius;
    effect->SetRotation(Matrix44::Scaling({scale, scale, scale}) * effect->GetRotation());
    for (size_t index = 0; index < kOutlineParts; ++index)
        if (CJ8FXVtxAniMeshPart* part = effect->GetMeshPart(index))
            part->SetFollowShapes(true);
    // Below normal attack speed the effect keeps the pace it started with.
    if (g_pMyPlayer->m_wAttackSpeed >= kNormalAttackSpeed)
        effect->SetPlaySpeed(g_pMyPlayer->GetAttackSpeed());
}

// ---- Casting

// False for a skill that the local player has not learned, or no longer waits for.
bool StartOwnCast(const SkillTableRow& skill, int targetSid, const Vector3& point)
{
    // The cast is timed with what the player has learned of the skill, so without an entry in the
    // book there is nothing to begin.
    const LearnedSkill* learned = g_SkillBook.Find(skill);
    if (!learned)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    // The answer has come, so the locks open whether or not the cast begins below.
    me.m_skillLocks = {};
    // Whatever the player has begun since it asked ends a cast.
    if (me.IsBusy() || me.m_bMeditating || me.IsRiding() || me.m_casting.IsAppraising() || me.IsDyingOrDead())
    {
        // The server believes the cast is running and has to be told that it is not.
        Send(Request(Command::Casting, CastingSub::Cancel));
        return false;
    }
    // Target, spot and skill are in place before BeginCast sets the cast going.
    me.m_casting.targetSid = targetSid;
    me.m_casting.spot = point;
    me.m_casting.skillId = skill.id;
    me.m_casting.BeginCast(CastKind::Skill, learned->GetCastTime(skill));
    return true;
}

// Serves the local player and everybody else. All get the Cast action, but only the local player's
// cast is timed and may still be turned down here.
void RecvCastStart(ByteReader& in, int sid)
{
    constexpr int kNpcCastClips[] = {24, 25};
    const Vector3 point = ReadPoint(in);
    const uint16_t targetSid = in.U16();
    const SkillTableRow* skill = SkillTable::Find(in.I32());
    CLifeEntity* caster = g_pLifeEntityMgr->Find(sid);
    // StartOwnCast stands last because it changes state and may send a packet. It runs only once
    // the packet is whole and both skill and caster are known.
    if (in.Failed() || !skill || !caster || (caster->IsMyPlayer() && !StartOwnCast(*skill, targetSid, point)))
        return;

    // A caster in the shape of an NPC uses the NPC clips, 24 and 25, in place of those the skill
    // names.
    const bool transformed = caster->m_iTransformNpcId != 0;
    // Replaced as a whole before the Cast action is given, so nothing of an earlier cast is left
    // when it begins.
    caster->m_cast = {.firstClip = transformed ? kNpcCastClips[0] : skill->castingClips[0],
                      .secondClip = transformed ? kNpcCastClips[1] : skill->castingClips[1],
                      .effectId = skill->castingEffect,
                      .effectPoint = static_cast<BodyPoint>(skill->castingEffectPoint)};
    GiveAction(sid, {.type = ActionType::Cast, .point = point});
}

void StopCast(int sid)
{
    // The echo of a cast that the player has broken off itself must not stop what it does now.
    const bool own = IsMyPlayerSid(sid);
    // For others there is no such test: their cast ends whenever the server says so.
    if (own && !g_pMyPlayer->m_casting.running)
        return;

    // Also out of sight, or it would still be casting when it is seen again.
    GiveAction(sid, {ActionType::Stand});
    if (own)
        g_pMyPlayer->m_casting.CancelCasting(true);
}

// ---- Timed states

void RecvStateTime(ByteReader& in)
{
    const int32_t id = in.I32();
    const int32_t seconds = in.I32();
    if (!in.Failed())
        g_pMyPlayer->ShowStatusChange(id, seconds);
}

void RecvState(ByteReader& in)
{
    const int32_t id = in.I32();
    const uint8_t level = in.U8();
    const int32_t seconds = in.I32();
    const uint8_t count = in.U8();
    BuffEntry buff;
    // Set may refuse the values, in which case no state is added. It runs only on a packet that
    // has been read in full.
    if (in.Failed() || !buff.Set(id, level, count))
        return;
    buff.seconds = seconds;
    g_pMyPlayer->UpdateBuff(buff);
}

void RecvStateEnd(ByteReader& in)
{
    const int32_t id = in.I32();
    if (!in.Failed())
        g_pMyPlayer->RemoveBuff(id);
}

// Takes over the cooldowns of all techniques at once, then brings the quick slots in line with the
// book.
void RecvCoolDowns(ByteReader& in)
{
    // Cooldowns for another class tier than the player's do not fit its book and are dropped.
    if (GetClassTier(in.U8()) != GetClassTier(g_pMyPlayer->m_iClass))
        return;

    using Tenths = std::array<uint16_t, kSkillsPerUkung>;
    // Techniques without an id have no block in the packet, so their rows stay zero. If only 0 and
    // 2 have one, the first block read goes to row 0 and the second to row 2.
    std::array<Tenths, SkillBook::kTechniqueCount> rows{};
    for (size_t row = 0; row < rows.size(); ++row)
        if (g_SkillBook.techniques[row].id != 0)
            rows[row] = in.Read<Tenths>();
    if (in.Failed())
        return;

    // Applied only after everything has been read. A zero leaves its cell as it is rather than
    // clearing a cooldown.
    for (int row = 0; row < std::ssize(rows); ++row)
        for (int cell = 0; cell < std::ssize(rows[row]); ++cell)
            if (rows[row][cell] != 0)
                g_SkillBook.SetCellCooldown(row, cell, rows[row][cell]);
    g_pUIHandler->GetUIQuickSlot()->SyncSkillDelays();
}

// ---- Killers and standing

void RecvPKState(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const int32_t state = in.I32();
    const uint8_t titleClass = in.U8();
    if (!in.Failed())
        g_pLifeEntityMgr->SetPKStateOf(sid, state, titleClass);
}

// Opens the window, which has no other way in. What is known of the killers' whereabouts is kept.
void RecvKillerList(ByteReader& in)
{
    CUIKillerSearch& window = *g_pUIHandler->GetUIKillerSearch();
    std::vector<KillerEntry> entries(in.U8());
    for (KillerEntry& entry : entries)
    {
        // The id comes first, so that a known entry can be copied whole and then overwritten.
        // Level, channel, zone and position, which only RecvKillerPlace fills in, survive that
        // way.
        const uint32_t id = in.U32();
        if (const KillerEntry* known = window.FindEntry(id))
            entry = *known;
        entry.dwID = id;
        entry.strName = in.Text8();
        entry.byMonth = in.U8();
        entry.byDay = in.U8();
        entry.byHour = in.U8();
        entry.byMinute = in.U8();
        entry.dwCount = in.I32();
    }
    if (in.Failed())
        return;

    // Not earlier: the loop above still looked up the old entries, and a packet that breaks off
    // must leave the list alone.
    window.ClearEntries();
    for (const KillerEntry& entry : entries)
        window.SetEntry(entry);
    window.Refresh();
    // An empty list still clears the window, but does not open it.
    if (!entries.empty())
        window.SetVisible(true);
}

// Adds the whereabouts to a killer already listed. An id that the window does not know is ignored,
// as there is no entry to complete.
void RecvKillerPlace(ByteReader& in, CUIKillerSearch& window)
{
    const KillerEntry* known = window.FindEntry(in.U32());
    if (!known)
        return;

    // Worked on as a copy, so that a packet that breaks off does not leave the window with half an
    // entry.
    KillerEntry entry = *known;
    entry.strName = in.Text8();
    entry.dwLevel = in.U32();
    entry.dwChannel = in.U32();
    entry.byZone = in.U8();
    entry.fPosX = ReadCoordinate(in);
    entry.fPosZ = ReadCoordinate(in);
    entry.dwCount = in.I32();
    if (in.Failed())
        return;

    window.SetEntry(entry);
    window.Refresh();
}

void RecvKillerRemoved(ByteReader& in, CUIKillerSearch& window)
{
    const uint32_t id = in.U32();
    if (in.Failed())
        return;

    window.RemoveEntry(id);
    window.Refresh();
}

void RecvStanding(ByteReader& in)
{
    CPlayer* player = g_pLifeEntityMgr->FindPlayer(in.U16());
    const int32_t standing = in.I32();
    if (in.Failed() || !player)
        return;

    // Reported before the new value is stored, as the old one is needed for the difference. It is
    // taken in 64 bits: from 2,000,000,000 to -2,000,000,000 is a change of -4,000,000,000, which
    // 32 bits can't hold.
    if (player->IsMyPlayer())
        ShowChange(int64_t{standing} - player->m_info.standing, kMessageStandingRose, kMessageStandingFell);
    player->m_info.standing = standing;
}

// The rank is kept as the fury state, and the same number sets the player's size.
void RecvRank(ByteReader& in)
{
    CPlayer* player = g_pLifeEntityMgr->FindPlayer(in.U16());
    const int32_t rank = in.I32();
    if (in.Failed() || !player)
        return;

    player->m_iFuryState = rank;
    player->ApplySizeState(rank);
}

// Concerns the local player alone, as the packet names no sid.
void RecvFaction(ByteReader& in)
{
    const uint8_t faction = in.U8();
    if (in.Failed())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    me.m_byFaction = faction;
    // The plate's line is for the guild's name, if there is one.
    if (CUISelectEntity* plate = me.m_iMunpaId == kNoGuild ? me.GetPlate() : nullptr)
        plate->SetFaction(faction);
    me.SetPKState(me.m_iPKState, me.m_byTitleClass);
}

// Reads the blow, readies the attacker, marks the target, rouses whoever reacts to it, and last
// starts the motion, which by then finds everything set.
void RecvAttack(ByteReader& in)
{
    const Attack attack = ReadAttack(in);
    CLifeEntity* attacker = FindCombatant(attack.attackerSid);
    if (in.Failed() || !BeginsBlow(attack) || !attacker)
        return;
    // Stands before the search for the target, so that the local player's request ends even if the
    // target is no longer in view.
    PrepareAttacker(*attacker, attack);

    const int targetSid = attack.target.sid;
    CLifeEntity* target = FindCombatant(targetSid);
    if (!target)
        return;
    MarkStruck(*target, attack.attackerSid, attack.target);
    // The code is stored for the blows of others only; the local player's own leave it untouched.
    if (!attacker->IsMyPlayer())
        SetResultCode(*target, attack.target);

    TargetAssailant(attack.attackerSid, targetSid);
    // A struck pet is reported whoever owns it. For other targets AlertOwnPets looks whether the
    // local player was meant.
    if (IsPetSid(targetSid))
        g_pPetMgr->OnAttacked(attack.attackerSid, targetSid);
    else
        AlertOwnPets(attack.attackerSid, targetSid);
    StartAttack(attack, ActionType::MeleeAttack);
}

// Like RecvAttack, but the attacker is not chosen as a target, and nothing is prepared unless
// attacker and target are both in view.
void RecvRangedAttack(ByteReader& in)
{
    const Attack attack = ReadAttack(in);
    if (in.Failed() || !BeginsBlow(attack))
        return;

    // Ahead of the search for the two, so the pets hear of a shot even from an attacker that is
    // not in view.
    AlertOwnPets(attack.attackerSid, attack.target.sid);
    CLifeEntity* attacker = FindCombatant(attack.attackerSid);
    CLifeEntity* target = FindCombatant(attack.target.sid);
    if (!attacker || !target)
        return;

    MarkStruck(*target, attack.attackerSid, attack.target);
    PrepareAttacker(*attacker, attack);
    if (!attacker->IsMyPlayer())
    {
        // A human entity and a pet keep their ammunition in different fields, so each is set in
        // its own way.
        if (CHumanEntity* human = attacker->AsHuman())
            human->m_iAmmoItemId = kPlainAmmunition;
        else if (CPet* pet = g_pPetMgr->Find(attack.attackerSid))
            pet->m_nProjectileNpc = kPlainAmmunition;
        SetResultCode(*target, attack.target);
    }
    StartAttack(attack, ActionType::RangedAttack);
}

// One blow with several targets. The number is read here without a test of the sid, and the result
// codes come with each hit instead of once.
void RecvMultiAttack(ByteReader& in)
{
    Attack attack;
    in.Skip(1);
    attack.attackerSid = in.U16();
    attack.sequence = in.U8();
    attack.target.sid = in.U16();
    attack.variant = in.U8();
    in.Skip(1);
    // A larger count is cut to the limit: of 14 hits, ten are read and the rest are left in the
    // packet. Nothing is read after them, so this shifts no field.
    std::vector<Struck> hits(std::min<size_t>(in.U8(), kMostSweptTargets));
    for (Struck& hit : hits)
        hit = {.sid = in.U16(), .resultCode = in.U8(), .landed = in.Bool8()};

    CLifeEntity* attacker = FindCombatant(attack.attackerSid);
    if (in.Failed() || !BeginsBlow(attack) || !attacker || !FindCombatant(attack.target.sid))
        return;

    // The list of the last blow goes first. Only those in view are entered, so its length may be
    // less than the number of hits in the packet.
    attacker->m_hitTargets.clear();
    for (const Struck& hit : hits)
        if (CLifeEntity* struck = FindCombatant(hit.sid))
        {
            attacker->m_hitTargets.push_back(hit.sid);
            MarkStruck(*struck, attack.attackerSid, hit);
            SetResultCode(*struck, hit);
            AlertOwnPets(attack.attackerSid, attack.target.sid);
        }
    PrepareAttacker(*attacker, attack);
    StartAttack(attack, ActionType::MultiAttack);
}

// The answer to the player's own request and the report of others' skills in one. A refusal
// carries only the result that matters here; otherwise the use itself follows.
void RecvSkillResult(ByteReader& in)
{
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    if (!AcceptResult(result))
    {
        g_pMyPlayer->m_casting.request.End();  // no cast is to be awaited
        // Only this refusal bars the skill from the automatic hunt; after others it may be tried
        // again.
        if (result == kMessageSkillRefused && g_AutoHunt.running)
            g_pAutoHunter->BlockLastAutoSkill();
        return;
    }

    const SkillUse use = ReadSkillUse(in);
    CLifeEntity* caster = FindCombatant(use.casterSid);
    if (in.Failed() || !caster)
        return;

    const bool own = caster->IsMyPlayer();
    // The number and the locks are settled before any of the returns below, because the server has
    // accepted the skill whether or not it is shown.
    if (own)
    {
        g_pMyPlayer->m_AttackSync.Follow(use.sequence);
        OnOwnSkillAccepted(use.skillId);
    }
    // An item's skill may come in the middle of another. The body does not show it, but the server waits.
    if (own && caster->IsOwnAndEngaged())
        return SendHitSync(use.casterSid, use.sequence);
    // Nobody who helps the player, itself included.
    if (GetRelationTo(*caster) != Relation::Friendly)
        TargetAssailant(use.casterSid, use.targetSid);

    caster->m_hitTargets.clear();
    // Targets out of view are left out, so the list may end up empty although the packet names
    // some.
    for (const Struck& hit : use.hits)
        if (CLifeEntity* struck = FindCombatant(hit.sid))
        {
            MarkStruck(*struck, use.casterSid, hit);
            caster->m_hitTargets.push_back(hit.sid);
        }
    if (caster->m_hitTargets.empty())
    {
        // The hunter drops a target whose skill struck nobody in view, so that it can pick
        // another.
        if (own && g_AutoHunt.running)
            g_pLifeEntityMgr->SelectTarget(kNoSid);
        // There is nothing to show, but the cast is over.
        if (!own && caster->GetActionState() == ActionState::Casting)
            GiveAction(use.casterSid, {ActionType::Stand});
        return;
    }
    StartSkill(use);
    // A skill that the player uses on itself shows no outline.
    if (own && use.targetSid != use.casterSid)
        ShowSkillAreaFX(use.skillId, use.targetSid);
}

void RecvCasting(ByteReader& in)
{
    const auto sub = in.Read<CastingSub>();
    const uint16_t sid = in.U16();
    if (in.Failed())
        return;

    // Any word from the server about the player's cast is the answer it waited for, so the request
    // ends before the sub is looked at.
    if (IsMyPlayerSid(sid))
        g_pMyPlayer->m_casting.request.End();
    if (sub == CastingSub::Start)
        RecvCastStart(in, sid);
    else if (sub == CastingSub::Cancel)
        StopCast(sid);
}

void RecvTimedStates(ByteReader& in)
{
    const auto sub = in.Read<TimedStateSub>();
    if (in.Failed())
        return;

    switch (sub)
    {
    case TimedStateSub::Time: return RecvStateTime(in);
    case TimedStateSub::CoolDowns: return RecvCoolDowns(in);
    case TimedStateSub::Update: return RecvState(in);
    case TimedStateSub::Remove: return RecvStateEnd(in);
    }
}

void RecvKillerSearch(ByteReader& in)
{
    // Only looks for a window that is already there. An answer to Locate or Remove has nothing to
    // update without one, while List gets the window for itself.
    CUIKillerSearch* window = g_pUIHandler->Existing<CUIKillerSearch>();
    switch (in.Read<KillerSearchSub>())
    {
    case KillerSearchSub::PKState: return RecvPKState(in);
    case KillerSearchSub::List: return RecvKillerList(in);
    case KillerSearchSub::Locate:
        // The search is over even when the result is a refusal, so this stands before the result
        // is read.
        if (window)
            window->EndLocating();
        if (ReadResult(in) && window)
            RecvKillerPlace(in, *window);
        return;
    case KillerSearchSub::Remove:
        if (window)
            RecvKillerRemoved(in, *window);
        return;
    case KillerSearchSub::Standing: return RecvStanding(in);
    case KillerSearchSub::Rank: return RecvRank(in);
    case KillerSearchSub::Faction: return RecvFaction(in);
    }
}

CUIPKSystem::Entry ReadBounty(ByteReader& in)
{
    // Read in a statement of its own, ahead of the amount, as the packet has them in this order.
    std::string name = in.Text8();
    return {std::move(name), in.I64()};
}

void RecvBounties(ByteReader& in)
{
    // The least that an entry can take: one byte for the length of an empty name and eight for the
    // amount.
    constexpr size_t kEntrySize = 9;
    std::vector<CUIPKSystem::Entry> entries(in.CheckCount(in.U8(), kEntrySize));
    for (CUIPKSystem::Entry& entry : entries)
        entry = ReadBounty(in);
    if (!in.Failed())
        g_pUIHandler->GetUIPKSystem()->SetList(entries);
}

// Each case reads its own fields and tests the reader before it shows anything.
void RecvPK(ByteReader& in)
{
    switch (in.Read<PKSub>())
    {
    case PKSub::Answer:
        // The result is read first and the reader tested after it, so a packet that breaks off is
        // not taken for a refusal.
        if (const bool accepted = ReadResult(in); !in.Failed())
            g_pUIHandler->GetUIPKSystem()->OnRequestAnswer(accepted);
        return;
    case PKSub::List: return RecvBounties(in);
    case PKSub::Entry:
        if (const CUIPKSystem::Entry entry = ReadBounty(in); !in.Failed())
            g_pUIHandler->GetUIPKSystem()->UpdateEntry(entry);
        return;
    case PKSub::Penalty:
        if (const int64_t amount = in.I64(); !in.Failed())
            g_pMsgMgr->ShowMessage(kMessagePenalty, FormatMoney(amount, MoneyWords::NoCurrency), kMessageRed);
        return;
    default: return;
    }
}

// ---- Duels

bool MayBeChallenged()
{
    // Decides whether the player is asked at all. RecvChallenge refuses in its name when this is
    // false.
    return g_pOptionMgr->pvpPermit && !g_ExitCountdown.IsRunning() && !g_pMyPlayer->IsBusy() &&
           MayBeginWithAnother();
}

// Either refuses at once or asks the player, who has ten seconds. A requester that is not in view
// gets no answer.
void RecvChallenge(ByteReader& in)
{
    const int requesterSid = in.U16();
    const CLifeEntity* requester = FindEntity(requesterSid);
    if (in.Failed() || !requester)
        return;

    if (!MayBeChallenged())
        return Duel::Answer(requesterSid, false);
    // The question outlives this call, and the requester may be gone before the answer. So the sid
    // is copied and a CharacterRef is held instead of the pointer.
    g_Invitations
        .Ask(Invitation::Duel, static_cast<uint32_t>(requesterSid), kMessageAskDuel, requester->GetName(),
             [requesterSid, asked = CharacterRef(*requester)](bool accept) {
                 // Tested again when the answer is given, as things may have changed meanwhile. A
                 // yes to a requester that is gone is sent as a no.
                 Duel::Answer(requesterSid, accept && asked.Find() && MayBeginWithAnother());
             })
        .DeclineAfter(kSecondsToAnswerDuel);
}

void RecvDuel(ByteReader& in)
{
    // Only Challenge and Flag carry more than the sub; the others are complete with it.
    enum class Reply : uint8_t
    {
        Challenge = 1,
        Flag = 2,
        Refused = 3,
        Begins = 4,
        Ends = 5,
    };

    Duel& duel = g_pMyPlayer->m_duel;
    switch (in.Read<Reply>())
    {
    case Reply::Challenge: return RecvChallenge(in);
    case Reply::Flag:
    {
        const float x = ReadCoordinate(in);
        const float z = ReadCoordinate(in);
        if (!in.Failed())
            duel.CreateVsFlag(x, z);
        return;
    }
    case Reply::Refused: g_pMsgMgr->ShowMessage(kMessageDuelRefused); return;
    case Reply::Begins: duel.running = true; return;
    case Reply::Ends: duel.End(); return;
    }
}
}  // namespace

// The number in SubjectAt is the count of bytes before the sid: one for a sub or a skipped byte,
// two for Skill, which begins with its result. KillerSearch names the subs whose sid follows
// directly, as the others have none there.
PacketRows CombatPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::KillerSearch, RecvKillerSearch,
         SubjectAt<1, KillerSearchSub::PKState, KillerSearchSub::Standing, KillerSearchSub::Rank>},
        {Command::Attack, RecvAttack, SubjectAt<1>},
        {Command::Skill, RecvSkillResult, SubjectAt<2>},
        {Command::MultiAttack, RecvMultiAttack, SubjectAt<1>},
        {Command::RangedAttack, RecvRangedAttack, SubjectAt<1>},
        {Command::Casting, RecvCasting, SubjectAt<1>},
        {Command::TimedStates, RecvTimedStates},
        {Command::PK, RecvPK},
        {Command::Duel, RecvDuel},
    };
    return kRows;
}
