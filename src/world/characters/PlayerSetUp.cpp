/*
 * Turns a record that tells of a player into a ready character, with class row, model, equipment
 * slots, place, plate, guild and rank. ApplyAppearInfo and ApplyCharacterInfo share steps such as
 * BeginSetUp, ChooseClassRow and LoadClassModel but take them in different orders. Both return
 * false when no class row is found or the name is empty, and the player is then only partly set
 * up. The plate has to exist before guild, name and title are written to it, and old rank effects
 * end before SetPKState lights a new one.
 */
#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "world/MunpaDataMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/characters/RankTexts.h"
#include "world/movement/MoveController.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kZoneWithoutGuildMarks = 254;

// The model's own effects that show a rank have the ids from 0 on. Only the highest rank lights one.
constexpr int kRankEffectCount = 3;

// What both kinds of record tell of a player.
template <class Record>
void CopyIdentity(CPlayer& player, const Record& info)
{
    player.m_iSID = info.sid;
    player.m_iTID = info.tid;
    player.m_strName = info.name;
    player.m_iLevel = info.level;
    player.m_iClass = info.classCode;
    player.m_iCamp = info.camp;
    player.m_iJob = info.job;
    player.m_iHP = player.m_iShownHP = info.hp;
    player.m_iFuryState = info.furyState;
}

// Codes without a case of their own count as Normal, LifeCode::Blinking among them. CopyAppearInfo
// therefore passes the blinking on separately.
LifeState LifeStateOf(LifeCode code)
{
    switch (code)
    {
    case LifeCode::Dead:
    case LifeCode::Killed: return LifeState::Dead;
    case LifeCode::Weakened: return LifeState::Weakened;
    default: return LifeState::Normal;
    }
}
}  // namespace

bool CPlayer::ApplyAppearInfo(const PlayerAppearInfo& info, bool keepModel)
{
    BeginSetUp();
    // ChooseClassRow reads the form, so it is worked out first. On failure nothing else of the
    // record has been copied yet.
    m_byForm = FormOf(info.buffs, info.classCode);
    if (!ChooseClassRow(info.classCode))
        return false;
    // Even a model that may be kept is replaced when the chosen row differs from the one it was
    // loaded for, as after a change of form.
    const bool newModel = !keepModel || m_pClassRow->id != m_modelClass;

    TakeZoneLight();
    if (newModel)
        LoadClassModel();
    else if (m_chr.GetPartCount() == 0)
        AllocEquipmentSlots();

    CopyAppearInfo(info);
    if (newModel)
    {
        m_chr.SetAnimation(GetStandClip());
        SetActionState(ActionState::Standing);
    }

    m_byNaturalScaleStep = info.scaleStep;
    // The record's own step is kept apart in m_byNaturalScaleStep; the step in use comes from the
    // zone.
    m_byScaleStep = GetZoneScaleStep();
    ApplyPlace(info);

    // From here on the plate is used without a null check, so nothing that writes to it may move
    // above this call.
    SetUpPlate();
    ApplyGuild(info);
    m_pSelectEntity->SetMasterName("");
    m_pSelectEntity->ShowBars(m_iBarMode);
    RefreshPlateName();
    m_pSelectEntity->SetVisible(false);
    UpdateNameColor();
    if (m_strName.empty())
        return false;

    // Must come before SetPKState: the other way round, it would put out the effect just lit for
    // the highest rank.
    StopRankEffects();
    if (g_pLifeEntityMgr)
        SetPKState(info.pkState, info.titleClass);
    // SetPKState refreshes the scale only for a player that is not transformed, and it is skipped
    // without a manager.
    RefreshScale();

    m_wAttackSpeed = info.attackSpeed;
    SetBuffs(info.buffs);
    m_HitResults.clear();
    ApplySizeState(m_iFuryState);
    return true;
}

bool CPlayer::ApplyCharacterInfo(const CharacterInfo& info, bool keepModel)
{
    // BeginSetUp stands on the left so that it runs even if keepModel is false. A player that wore
    // an NPC's look gets its model loaded again in either case.
    const bool newModel = BeginSetUp() || !keepModel;
    // Copied before the class row is chosen, because that choice reads m_iClass.
    CopyCharacterInfo(info);

    const bool hadPlate = m_pSelectEntity != nullptr;
    SetUpPlate();
    if (!hadPlate)
        m_pSelectEntity->SetName(this, m_strName);
    if (m_strName.empty() || !ChooseClassRow(m_iClass))
        return false;

    TakeZoneLight();
    if (newModel)
        LoadClassModel();

    SetPosition(info.position);
    // A kept model whose record gives the zero position keeps the way it faces.
    if (!keepModel || info.position != Vector3{})
        SetYaw(YawOf(kAnyFacing), true);

    m_chr.SetAnimation(GetStandClip());
    m_fMoveStart = GetElapsedTime();
    m_HitResults.clear();
    KeepNaturalScaleStep();
    UpdateNameColor();
    StopRankEffects();
    RefreshScale();
    return true;
}

// Returns whether the player had an NPC's look, read before TransformToNpc(0) is called.
bool CPlayer::BeginSetUp()
{
    const bool hadNpcLook = m_bNpcLook;
    TransformToNpc(0);
    SetLeaving(false);
    m_bVisible = true;
    return hadNpcLook;
}

// A form goes before the class, and a form without a row falls back to the class. On failure
// m_pClassRow is left null, so LoadClassModel must not follow.
bool CPlayer::ChooseClassRow(int classCode)
{
    m_pClassRow = m_byForm != 0 ? PlayerTable::Find(m_byForm) : nullptr;
    if (!m_pClassRow)
        m_pClassRow = PlayerTable::Find(classCode);
    return m_pClassRow != nullptr;
}

void CPlayer::LoadClassModel()
{
    SwapModel(m_pClassRow->modelFile);
    // Remembered for the next appear record, which compares it with its own row to decide whether
    // the model can stay.
    m_modelClass = m_pClassRow->id;
    AllocEquipmentSlots();
}

void CPlayer::AllocEquipmentSlots()
{
    m_chr.PartAlloc(body_part::kCount);
    m_chr.PlugAlloc(body_plug::kCount);
}

void CPlayer::CopyAppearInfo(const PlayerAppearInfo& info)
{
    CopyIdentity(*this, info);
    m_info.standing = info.standing;
    m_info.potency = info.potency;
    m_iActiveWeaponSlot = info.weaponSlot;
    // A weapon that is just being drawn or put away would end up where the record says that it is not.
    if (Changed(m_bCombatStance, info.combatStance) &&
        IsOneOf(GetMotion(), Motion::DrawWeapon, Motion::SheatheWeapon))
        m_motion = {Motion::Stand};
    m_bMeditating = info.meditating;
    // An id of 0 in the record leaves the earlier one in force.
    if (info.gameId != 0)
        m_wGameId = info.gameId;

    m_lifeState = LifeStateOf(info.lifeCode);
    SetBlink(info.lifeCode == LifeCode::Blinking);
    m_byGMMode = info.gmMode;
    m_iGMEffect = info.gmEffect;
}

void CPlayer::CopyCharacterInfo(const CharacterInfo& info)
{
    CopyIdentity(*this, info);
    m_info = info.info;
    m_iMaxHP = info.maxHp;
    m_iMP = info.mp;
    m_iMaxMP = info.maxMp;
    m_iExtraHP = info.extraHp;
    m_byScaleStep = info.scaleStep;
    m_iActiveWeaponSlot = info.weaponSlot;
    m_bShowsHat = info.showEquip[0];
    m_bShowsMask = info.showEquip[1];
    m_iHeadId = info.lookItems[0];
    m_iFaceId = info.lookItems[1];
}

// The faction is stored first because SetMunpa reads it for the plate of a player without a guild.
void CPlayer::ApplyGuild(const PlayerAppearInfo& info)
{
    m_byFaction = info.faction;
    SetMunpa(info.guildId, false);
    m_iMunpaMarkVer = info.guildMarkVersion;

    // While there is no local player to ask for the zone, marks count as served.
    const bool marksAreServed = !g_pMyPlayer || g_pMyPlayer->GetZoneId() != kZoneWithoutGuildMarks;
    if (m_iMunpaId != kNoGuild && marksAreServed && g_pMunpaDataMgr &&
        g_pMunpaDataMgr->IsMarkStale(m_iMunpaId, static_cast<uint32_t>(m_iMunpaMarkVer)))
        RequestMunpaMark();
}

void CPlayer::ApplyPlace(const PlayerAppearInfo& info)
{
    // A fast run is taken as a plain run, both for the mode and for the kind of move passed on
    // below.
    m_moveMode = info.moveMode == MoveMode::FastRun ? MoveMode::Run : info.moveMode;
    m_fMoveSpeed = info.speed;
    m_fMoveStart = GetElapsedTime();
    m_vMoveStart = info.position;

    // The player is put where Resume says it is on its way, which need not be the record's
    // position. m_vMoveStart keeps that position.
    SetPosition(
        Mover().Resume({MoveKindOf(m_moveMode), info.position, info.destination, info.speed}, m_fMoveStart));
    SetYaw(YawOf(info.facing), true);
}

// The plate shows either the faction or the guild. Without a plate, the id and the costume's
// emblem are still brought up to date.
void CPlayer::SetMunpa(int guildId, bool force)
{
    m_iMunpaId = guildId;
    if (m_pSelectEntity && guildId == kNoGuild)
        m_pSelectEntity->SetFaction(m_byFaction);
    else if (m_pSelectEntity)
        m_pSelectEntity->SetMunpa(guildId, force);
    if (guildId >= 0)
        m_outfit.ApplyGuildCostumeEmblem();
    else
        m_chr.GetOptions().showDecal = false;
}

void CPlayer::RequestMunpaMark() const
{
    Send(Request(Command::Guild, GuildSub::Mark).I32(m_iMunpaId));
}

void CPlayer::SetPKState(int state, uint8_t titleClass)
{
    m_iPKState = state;
    m_byTitleClass = titleClass;

    // The old effect is stopped before its id is overwritten. The highest rank's effect has the id
    // 0, so the test is whether the optional holds a value, not what the value is.
    if (m_iPKFxPlug)
        m_chr.StopFXPlug(*m_iPKFxPlug, true);
    m_iPKFxPlug = state == kHighestRank ? std::optional(kHighestRankEffect) : std::nullopt;

    // A transformed player has its effect recorded but not lit.
    if (!IsTransformed())
    {
        RefreshScale();
        if (m_iPKFxPlug)
            m_chr.TriggerFXPlug(*m_iPKFxPlug);
    }

    if (m_pSelectEntity)
    {
        m_pSelectEntity->SetTitle(GetPKRankText(state, titleClass));
        m_pSelectEntity->SetTitleColour(GetTitleColour(state));
    }
}

// Goes by the ids 0, 1 and 2 and not by m_iPKFxPlug, so it also ends effects that SetPKState did
// not start. m_iPKFxPlug itself stays as it was.
void CPlayer::StopRankEffects()
{
    for (int id = 0; id < kRankEffectCount; ++id)
        m_chr.StopFXPlug(id, true);
}

// The state is stored nowhere here: without a plate the call has no effect.
void CPlayer::SetAutoHunting(bool on)
{
    if (m_pSelectEntity)
        m_pSelectEntity->ShowAutoHunting(on);
}
