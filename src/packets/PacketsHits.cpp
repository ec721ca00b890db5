// What a hit has done to the one that it struck, and the local player's fall.

#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/chat/ChatMgr.h"
#include "windows/events/AutoHunter.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/AutoHunt.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Standing.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"

namespace
{
enum class WarpMenuSub : uint8_t
{
    Died = 1,
    Offer = 2,
};

// ChooseMark compares Hit::kind with this value; any other kind counts as a miss when no HP was
// lost.
constexpr uint8_t kBlockedHit = 2;
constexpr int kNoCause = 0;

// Values of CLifeEntity::m_iDamageWord.
constexpr int kMarkMissed = 0;
constexpr int kMarkBlocked = 1;

// One decoded hit. The potency and the extras keep their zeros unless the target is a player,
// because the packet carries them for players only.
struct Hit
{
    uint16_t targetSid = 0;
    uint16_t attackerSid = 0;
    int32_t hp = 0;
    int32_t mp = 0;
    int32_t skill = kNoCause;  // an id, or one of the values of CPlayStats
    std::vector<BuffEntry> buffs;
    uint32_t effectFlags = 0;
    bool critical = false;
    uint8_t kind = 0;
    int32_t potency = 0;  // of a player, as are the extras
    std::array<int32_t, 2> extras{};

    // The packet states the HP that is left, not the damage, so zero means that the target falls.
    bool Kills() const { return hp == 0; }
};

// Reads the fields in the order of the wire. The target's sid has to come first, since it decides
// how wide the HP and MP are and whether the player's fields follow. The caller checks
// in.Failed().
Hit ReadHit(ByteReader& in)
{
    Hit hit;
    hit.targetSid = in.U16();
    hit.attackerSid = in.U16();
    // Creatures send HP and MP as 16 bits each; for any other target ReadAmount reads them. A
    // wrong choice here would shift every field behind it.
    const bool narrow = IsCreatureSid(hit.targetSid);
    hit.hp = narrow ? in.U16() : ReadAmount(in);
    hit.mp = narrow ? in.U16() : ReadAmount(in);
    hit.skill = in.I32();
    hit.buffs = ReadBuffs(in);
    hit.effectFlags = in.U32();
    hit.critical = in.Bool8();
    hit.kind = in.U8();
    if (IsPlayerSid(hit.targetSid))
    {
        hit.potency = in.I32();
        hit.extras = in.Read<std::array<int32_t, 2>>();
    }
    return hit;
}

// Picks the word for a hit that took nothing. With damage 0, kind 2 gives kMarkBlocked and kind 0
// gives kMarkMissed. A change of HP gets no word, nor does a hit on oneself or an owner's hit on
// the own pet.
int ChooseMark(const Hit& hit, int damage)
{
    const bool byOwner = IsPetSid(hit.targetSid) && hit.attackerSid == OwnerOfCreature(hit.targetSid);
    if (damage != 0 || hit.targetSid == hit.attackerSid || byOwner)
        return CLifeEntity::kNoDamageWord;
    return hit.kind == kBlockedHit ? kMarkBlocked : kMarkMissed;
}

// Writes the result of the hit into the target. The caller has already worked out the damage,
// because the old HP is gone after this.
void TakeValues(CLifeEntity& target, const Hit& hit, int damage)
{
    // Whoever struck may be out of view; the target takes its values all the same.
    if (CLifeEntity* attacker = FindCombatant(hit.attackerSid))
        attacker->m_iCriticalAttack = hit.critical;
    target.SetHitStyle(hit.critical);
    // The shown HP takes the old value, so this must come before SetHP overwrites it.
    target.SetShownHP(target.GetHP());
    target.m_iDamageWord = ChooseMark(hit, damage);
    target.SetHP(hit.hp);
    target.SetMP(hit.mp);
    if (CPlayer* player = target.AsPlayer())
    {
        player->m_iExtraHP = hit.extras[0];
        player->m_iExtraMP = hit.extras[1];
    }
}

// Copies the local player's values into its own row of the dungeon party, if there is one. It runs
// after TakeValues, so that the row gets the new HP and MP, and the raised revision marks the
// change.
void UpdateInDungeonParty(const CLifeEntity& me)
{
    DungeonMember* member = g_Dungeon.HasParty() ? g_Dungeon.FindMember(me.GetTID()) : nullptr;
    if (!member)
        return;
    member->buffs = me.m_buffs;
    member->maxHp = me.GetMaxHP();
    member->hp = me.GetHP();
    member->maxMp = me.GetMaxMP();
    member->mp = me.GetMP();
    ++g_Dungeon.revision;
}

bool IsSelected(const CLifeEntity& character)
{
    return character.GetSID() == g_pLifeEntityMgr->GetTargetSID();
}

// Humans carry their own plate, and pets are looked up in the pet manager. Other characters have
// no plate here and are passed over.
void ShowHPOnPlate(CLifeEntity& target)
{
    CUISelectEntity* plate = nullptr;
    if (const CHumanEntity* human = target.AsHuman())
        plate = human->GetPlate();
    else if (const CPet* pet = g_pPetMgr->Find(target.GetSID()))
        plate = pet->GetPlate();
    if (plate)
        plate->SetHPValue(target.GetHP());
}

// Brings the plate down to the final HP, then gives up the selection and stops the repeated
// attack, so that the local player does not go on striking at the dead.
void DropDeadTarget(CLifeEntity& target, const Hit& hit)
{
    ShowHPOnPlate(target);
    if (CHumanEntity* human = target.AsHuman())
        human->ShowEffectText8(hit.effectFlags);
    target.LookAt(g_pMyPlayer, true);
    g_pLifeEntityMgr->SelectTarget(kNoSid);

    CMyPlayer& me = *g_pMyPlayer;
    me.m_attack.repeats = false;
    me.m_skillLocks = {};
}

// Handles a hit that left no HP. The selection is dropped for any target, but the death itself is
// played here only for others than the local player, whose fall arrives in RecvWarpMenu.
void OnKilled(CLifeEntity& target, const Hit& hit)
{
    if (IsSelected(target))
        DropDeadTarget(target, hit);
    // The server orders the local player's death by a packet of its own.
    if (target.IsMyPlayer())
        return;

    GiveAction(hit.targetSid, {ActionType::Die});
    // True stands for a kill made by the local player; RecvWarpMenu passes false for its own
    // death.
    if (IsMyPlayerSid(hit.attackerSid))
        g_pPlayStats->AddKill(true, hit.skill);
}

void OnSurvived(CLifeEntity& target, const Hit& hit)
{
    // The local player's buffs are left as they are; the list in this packet is taken for others
    // only.
    if (!target.IsMyPlayer())
        target.SetBuffs(hit.buffs);

    if (IsSelected(target))
        ShowHPOnPlate(target);
    if (CPlayer* player = target.AsPlayer())
    {
        player->m_info.potency = hit.potency;
        // A hit on oneself does not replace the last one who struck.
        if (hit.attackerSid != hit.targetSid)
            player->m_iLastAttackerSid = hit.attackerSid;
        player->ShowEffectTexts(hit.effectFlags);
        player->ShowEffectText8(hit.effectFlags);
        StandAnew(*player);
    }
}

// Shows the damage and adds it to the combat chat and the play statistics. It reads m_iDamageWord,
// so TakeValues must have run before.
void ReportDamage(const CLifeEntity& target, const Hit& hit, int damage)
{
    // A hit without a cause gets no chat line and no statistics; only a miss is shown.
    if (hit.skill == kNoCause)
    {
        if (target.m_iDamageWord == kMarkMissed)
            g_pLifeEntityMgr->ShowDamageOf(hit.targetSid, static_cast<int>(DamageCode::None));
        return;
    }

    // Kept for RecvWarpMenu, which names this skill as the cause if the local player dies.
    if (target.IsMyPlayer())
        g_pMyPlayer->m_iLastSkillSuffered = hit.skill;

    const DamageCode code = CLifeEntityMgr::RelationCode(hit.attackerSid, hit.skill);
    g_pLifeEntityMgr->ShowDamageOf(hit.targetSid, static_cast<int>(code));
    g_pUIHandler->GetChatMgr()->AddCombatLine(hit.targetSid, hit.attackerSid, damage,
                                              hit.critical && !hit.Kills(), hit.Kills(), hit.skill);
    const bool isMine = IsMyPlayerSid(hit.attackerSid);
    // Damage over time caused by the local player is still added, but not as dealt. Hits on the
    // local player are added too, unless a pet struck.
    const bool dealt = isMine && hit.skill != CPlayStats::kOverTime;
    if (isMine || (target.IsMyPlayer() && !IsPetSid(hit.attackerSid)))
        g_pPlayStats->AddDamage(dealt, hit.skill, damage, hit.critical);
}

// Takes a hit from the packet to the screen. The old HP and MP are compared first, then TakeValues
// replaces them, then the target falls or lives on, and ReportDamage comes last because it needs
// the new damage word.
void RecvHitResult(ByteReader& in)
{
    const Hit hit = ReadHit(in);
    CLifeEntity* target = FindEntity(hit.targetSid);
    // Others who are already dying ignore further hits. The local player passes here even then, so
    // that the gate state and the auto hunter still hear of the hit; the next check stops it.
    if (in.Failed() || !target || (target->IsDyingOrDead() && !target->IsMyPlayer()))
        return;

    // Has to come before TakeValues, which would make the two MP values equal.
    if (hit.mp != target->GetMP() || hit.Kills())
        g_pLifeEntityMgr->SetGateState(*target, hit.mp, !hit.Kills(), false);
    if (target->IsMyPlayer() && g_AutoHunt.running && !IsMyPlayerSid(hit.attackerSid))
        CAutoHunter::CheckTarget(g_pLifeEntityMgr->Find(hit.attackerSid));
    // HP at zero also counts as fallen, so a second killing hit does not report the same death
    // again.
    if (target->IsDyingOrDead() || (target->GetHP() <= 0 && hit.Kills()))
        return;

    // From 500 HP to 380 the damage is 120; from 380 to 500 it is -120, a gain. An old HP below
    // zero counts as zero.
    const int damage = std::max(target->GetHP(), 0) - hit.hp;
    TakeValues(*target, hit, damage);
    if (target->IsMyPlayer())
        UpdateInDungeonParty(*target);

    if (hit.Kills())
        OnKilled(*target, hit);
    else
        OnSurvived(*target, hit);
    ReportDamage(*target, hit, damage);

    if (!hit.Kills())
        g_pPetMgr->OnAttacked(hit.attackerSid, hit.targetSid);
    if (target->GetKind() == EntityKind::Player)
        target->AsPlayer()->RefreshForm();
}

// Receives the local player's death and, separately, the offer to revive. The offer reads all its
// fields before it changes anything.
void RecvWarpMenu(ByteReader& in)
{
    // Indexed by the mode from the packet: mode 0 gives menu 3, mode 1 gives 1 and mode 2 gives 2.
    // A higher mode leaves the former menu in place.
    constexpr std::array kMenuByMode = {3, 1, 2};

    const auto sub = in.Read<WarpMenuSub>();
    if (sub == WarpMenuSub::Died)
    {
        if (g_pMyPlayer->IsDyingOrDead())
            return;  // nobody dies twice
        g_pMyPlayer->ForcedStop();
        g_pPlayStats->AddKill(false, g_pMyPlayer->m_iLastSkillSuffered);
    }
    else if (sub == WarpMenuSub::Offer)
    {
        const bool itemRevive = in.Bool8();
        const uint8_t countdown = in.U8();
        const size_t mode = in.U8();
        if (in.Failed())
            return;

        if (mode < kMenuByMode.size())
            g_pMyPlayer->m_iRevivalMenu = kMenuByMode[mode];
        g_pUIHandler->GetUIWarpMenu()->SetReady(itemRevive, countdown);
    }
}
}  // namespace

PacketRows HitPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::WarpMenu, RecvWarpMenu},
        {Command::HitResult, RecvHitResult, SubjectAt<0>},
    };
    return kRows;
}
