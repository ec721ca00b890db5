/*
 * Applies single events to single characters, named by SID: actions, hits, meditation, damage
 * numbers, shop and PK states, worn items, level-ups and gates. A method looks its character up
 * first and does nothing, or returns false, when it is absent. Hits and stances end in
 * SetActionOf, which decides by life state whether an action may start. Worn items go through the
 * slot and class checks into the player's outfit, and gates also change the terrain's tile flags
 * and the current target.
 */
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "settings/OptionMgr.h"
#include "world/GameBoards.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/movement/GridCell.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kPlainAttack = -1;
constexpr int kDamageOverTime = -2;

constexpr int32_t kLevelUpEffect = 401;
constexpr int32_t kLevelUpMessage = 700;

constexpr int kSitDownClip = 351;
constexpr int kMeditateClip = 352;

constexpr int kGateUpClip = 2;
constexpr int kGateFallingClip = 5;
constexpr int kGateRisingClip = 6;
constexpr int kGateDownClip = 7;
constexpr int kGateHalfWidth = 3;  // tiles

// The local player always sees itself, and sees others in stealth only while it has Detection
// itself. It must exist when another's stealth is judged.
bool IsUnseenInStealth(const CLifeEntity& character)
{
    return !character.IsMyPlayer() && character.HasBuff(BuffKind::Stealth) &&
           !g_pMyPlayer->HasBuff(BuffKind::Detection);
}

bool ShowsLevelUp(const CLifeEntity& character)
{
    if (character.IsMyPlayer())
        return !character.m_bNpcLook;
    return g_pOptionMgr->effects && !character.IsGameMaster() && character.m_byGMMode != GMMode::Quiet;
}

// The position comes from the item's table row, the kind from the caller. A weapon fits any kind
// in the weapon range, and the first two costume positions fit whatever the kind; the rest must
// match exactly.
bool FitsEquipmentKind(int position, int kind)
{
    if (position == item_slot::kWeapon)
        return item_slot::kWeapons.Holds(kind);
    return position == kind || IsOneOf(position, item_slot::kCostume.first, item_slot::kCostume.first + 1);
}

// The equipment slot whose look an item in this slot takes; kNone for one that does not show.
int ShownSlotOf(int slot)
{
    using namespace item_slot;
    // Indexed by the offset within the costume range, so it needs an entry for each costume slot.
    // Offsets 2 and 4 both show as clothes.
    constexpr int kUnderCostume[] = {kHead, kFace, kClothes, kBoots, kClothes};

    if (kCostume.Holds(slot))
        return kUnderCostume[slot - kCostume.first];
    return kCharms.Holds(slot) || slot == kUnused || slot >= kCount ? kNone : slot;
}

void SetPassage(const CLifeEntity& gate, bool passable)
{
    constexpr uint8_t kPassable = tile_flag::kWalkable | tile_flag::kArcPassable;
    if (!g_pTerrain)
        return;

    const Vector3 centre = GridCellCentre(gate.GetPosition());
    // The sideways direction, one tile long. For a gate that faces along z, the tiles lie along x.
    const Vector3 step = gate.GetDirection().Cross({0, 1, 0}) * kTileSize;
    // From -3 to 3, which makes seven tiles with the gate's own in the middle.
    for (int i = -kGateHalfWidth; i <= kGateHalfWidth; ++i)
    {
        const Vector3 point = centre + step * static_cast<float>(i);
        const int column = CJ8TileMap::IndexOf(point.x);
        const int row = CJ8TileMap::IndexOf(point.z);
        // The other flags of the tile are kept, and only the two passage flags change.
        const uint8_t others = g_pTerrain->GetTileFlags(column, row) & ~kPassable;
        g_pTerrain->SetTileFlags(column, row, passable ? others | kPassable : others);
    }
}
}  // namespace

bool CLifeEntityMgr::SetActionOf(int sid, const Action& action, bool toMount)
{
    CLifeEntity* character = Find(sid);
    if (!character)
        return false;
    // Who is weakened can do nothing but die.
    const bool dies = action.type == ActionType::Die && character->GetLifeState() == LifeState::Weakened;
    if (!character->IsLifeNormal() && !dies)
        return false;

    // Life state is judged on the rider even when the mount is to act, and it is the rider whose
    // motion is updated afterwards. With no mount the call fails.
    CLifeEntity* actor = character;
    if (toMount)
        actor = character->AsHuman() ? character->AsHuman()->GetMount() : nullptr;
    if (!actor)
        return false;

    actor->SetAction(action);
    character->UpdateMotion();
    return true;
}

bool CLifeEntityMgr::ReactToHit(int attackerSid, int struckSid)
{
    if (IsPetSid(struckSid))
        return g_pPetMgr->ReactToHit(attackerSid, struckSid);
    const CLifeEntity* struck = Find(struckSid);
    if (!struck)
        return false;

    // A player on the move or casting is not interrupted, nor is anyone stunned or frozen. These
    // return true before the hit result is looked at, so they never count as guarded.
    const bool busy = struck->IsOnTheMove() || struck->m_actionInProgress.type == ActionType::Cast;
    const bool brokenGate = struck->m_iNPCType == NpcType::Gate && struck->GetMP() == 0;
    if (brokenGate || (busy && struck->IsPlayer()) || struck->HasBuff(BuffKind::Stunned) ||
        struck->HasBuff(BuffKind::Frozen))
        return true;

    // A hit result other than zero means that the blow is guarded. A busy NPC gets here as well:
    // it plays no reaction, but its guard still decides the answer.
    const bool guarded = struck->GetHitResult(attackerSid) != 0;
    if (!busy && struck->GetActionState() != ActionState::Casting && !g_AtGameBoard)
        SetActionOf(struckSid, {guarded ? ActionType::Guard : ActionType::Hit, m_targetSid});
    return !guarded;
}

void CLifeEntityMgr::SetStance(int sid, bool on, bool alternate)
{
    CPlayer* player = FindPlayer(sid);
    if (!player)
        return;

    // The flag is set even if no action follows, as when the player already sits or is unseen in
    // stealth.
    player->m_bMeditating = on;
    if (!on)
    {
        SetActionOf(sid, {ActionType::EndMeditation});
        return;
    }

    // Clips are checked as well as motions, so that a player who is already sitting down does not
    // start over.
    const bool meditating = IsOneOf(player->GetMotion(), Motion::StartMeditation, Motion::Meditate) ||
                            IsOneOf(player->GetClip(), kSitDownClip, kMeditateClip);
    if (!meditating && !IsUnseenInStealth(*player))
        SetActionOf(sid, {alternate ? ActionType::Meditate : ActionType::StartMeditation});
}

void CLifeEntityMgr::ShowDamageOf(int sid, int value)
{
    // Looked up through FindCombatant and not Find, so that pets show their numbers too.
    if (CLifeEntity* character = FindCombatant(sid))
        character->ShowDamage(sid, value);
}

void CLifeEntityMgr::ShowDamageValue(int sid, int value)
{
    if (CLifeEntity* character = FindCombatant(sid))
    {
        // The number has to be in place before ShowDamage is called, since the call itself passes
        // only the code.
        character->m_iDamageWord = value;
        character->ShowDamage(sid, static_cast<int>(DamageCode::None));
    }
}

void CLifeEntityMgr::SetPKStateOf(int sid, int state, uint8_t titleClass)
{
    // The local player is tried directly before the map, so this works even while it is not listed
    // there.
    if (CPlayer* player = g_pMyPlayer && sid == g_pMyPlayer->GetSID() ? g_pMyPlayer : FindPlayer(sid))
        player->SetPKState(state, titleClass);
}

void CLifeEntityMgr::SetShopStateOf(int sid, ShopState state, const std::string& title)
{
    if (CPlayer* player = FindPlayer(sid))
        player->SetShopState(state, title);
}

void CLifeEntityMgr::RefreshEquipment(int sid)
{
    // Items still waiting would otherwise be put on later, over the refreshed look.
    RemoveDeferred(sid);
    CPlayer* player = FindPlayer(sid);
    if (!player)
        return;

    for (const int slot : item_slot::kCostume)
        player->m_outfit.RemoveEquipRecord(slot);
    for (const int slot : item_slot::kEquipment)
        player->m_outfit.ResetEquipPart(slot);
}

void CLifeEntityMgr::ApplyEquipment(int sid, const ItemInstance& item, int equipmentKind, int level,
                                    bool deferred)
{
    CPlayer* player = FindPlayer(sid);
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!player || !row)
        return;

    // The item keeps its own slot while its look goes to the shown one: a costume at offset 3 is
    // drawn as boots.
    const int slot = ShownSlotOf(item.slot);
    if (slot != item_slot::kNone && FitsEquipmentKind(row->equipPos, equipmentKind) &&
        CanClassUseItem(player->m_iClass, row->classReq))
        player->m_outfit.SetEquipPart(item, slot, level, deferred);
}

bool CLifeEntityMgr::OnLevelUp(int sid)
{
    CLifeEntity* character = Find(sid);
    if (!character || !character->IsLifeNormal() || !ShowsLevelUp(*character))
        return false;

    if (character->IsMyPlayer())
        g_pMsgMgr->ShowMessage(kLevelUpMessage);
    // The effect would give away where a hidden player stands. The aura is still refreshed, and
    // the call still returns true.
    if (!IsUnseenInStealth(*character))
        g_pFXManager->TriggerFX(kLevelUpEffect, character->GetPosition());
    if (CPlayer* player = character->AsPlayer())
        player->RefreshLevelAura();
    return true;
}

void CLifeEntityMgr::SetGateState(CLifeEntity& gate, int state, bool standing, bool quiet)
{
    const NpcTableRow* row = gate.m_iNPCType == NpcType::Gate ? gate.GetNpcRow() : nullptr;
    if (!row)
        return;

    // A gate that holds its row's state stands intact, and bars the way.
    const bool barring = standing && state == row->openState;
    // The tiles change in every case. A gate that is not standing becomes passable, and its clips
    // and any target on it are left alone.
    SetPassage(gate, !barring);
    if (!standing)
        return;

    gate.ClearClipQueue();
    if (!quiet)
        gate.QueueClip(
            {.clip = barring ? kGateRisingClip : kGateFallingClip, .interrupt = true, .once = true});
    // After a transition clip the lasting one waits its turn; a quiet change has no transition, so
    // the lasting clip interrupts by itself. A gate that falls plays 5 and then 7, or 7 at once
    // when quiet.
    gate.QueueClip({.clip = barring ? kGateUpClip : kGateDownClip, .interrupt = quiet});

    // A gate that no longer bars the way is nothing to attack, so the local player lets go of it
    // and stops repeating its blows.
    if (!barring && gate.GetSID() == m_targetSid)
    {
        SelectTarget(kNoSid);
        g_pMyPlayer->m_attack.targetSid = kNoSid;
        g_pMyPlayer->m_attack.repeats = false;
    }
}

DamageCode CLifeEntityMgr::RelationCode(int attackerSid, int skillId)
{
    if (skillId == kDamageOverTime)
        return DamageCode::OverTime;
    // Of the numbers up to 0 only -1 goes on, so 0 or -3 gives None. Skill 120 from a pet gives
    // PetSkill, and -1 from an NPC gives NpcAttack.
    if (skillId <= 0 && skillId != kPlainAttack)
        return DamageCode::None;

    const bool skill = skillId > 0;
    if (IsPetSid(attackerSid))
        return skill ? DamageCode::PetSkill : DamageCode::PetAttack;
    if (IsNpcSid(attackerSid))
        return skill ? DamageCode::NpcSkill : DamageCode::NpcAttack;
    // A player's plain blow has no code of its own.
    return skill ? DamageCode::PlayerSkill : DamageCode::None;
}

void SendHitSync(int attackerSid, std::optional<uint8_t> hitNumber)
{
    // The test is for presence, so a hit numbered 0 is reported too.
    if (hitNumber && g_pMyPlayer && attackerSid == g_pMyPlayer->GetSID())
        SendCommand(Request(Command::HitSync).U8(*hitNumber));
}
