/*
 * Holds what pets and companions share: taking over an appear record, building the body, motions,
 * state effects and the plate. Apply must run before BuildBody or TakeName, since it stores the
 * table row they read. On each frame Tick moves the state effects and the motion on, and Render
 * draws the body and then has the derived class draw what floats above it.
 */
#include "world/creatures/Creature.h"

#include "engine/fx/J8FXBundle.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetBody.h"
#include "world/movement/MoveController.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr StateSlot kFirstAilment = StateSlot::Silenced;
constexpr StateSlot kLastAilment = StateSlot::Frozen;
}  // namespace

CCreature::CCreature(EntityKind kind) : CLifeEntity(kind)
{
    // Unlike the other characters it does not fade at their sight, so it must go on moving there.
    m_chr.GetOptions().noDistanceCull = true;
}

CCreature::~CCreature()
{
    // StateSlot{} is the slot with the value 0, so this stops the effects of all slots.
    StopStateEffects(StateSlot{});
}

// Null when the manager does not find the owner, so callers must check.
CPlayer* CCreature::FindOwner() const
{
    return g_pLifeEntityMgr->FindPlayer(GetOwnerSID());
}

// Set-up

void CCreature::Apply(const AppearInfo& info, const PetTableRow& row, bool /*refresh*/)
{
    // Only the address is kept: the row must outlive the creature.
    m_pPetRow = &row;
    m_iSID = info.sid;
    m_iTID = info.tid;
    m_iCamp = info.camp;
    m_iLevel = info.level;
    m_iShownHP = m_iHP = info.hp;
    m_iMP = info.mp;
    m_iMaxHP = info.maxHp;
    m_iMaxMP = info.maxMp;
    m_fMoveSpeed = info.speed;
    m_wAttackSpeed = info.attackSpeed;
    m_lifeState = LifeState::Normal;
    m_bShown = true;
    m_HitResults.clear();
    SetLeaving(false);
    SetBuffs(info.buffs);
    // Runs after the buffs are taken over, so no effect held in a slot until then plays on.
    StopStateEffects(StateSlot{});
}

void CCreature::BuildBody()
{
    m_chr.SetResourceSet(ResourceSet::Kept);
    LoadModel(m_pPetRow->modelFile);
    TakeZoneLight();
    PutOnPetParts(m_chr, *m_pPetRow);
    m_chr.UpdateJoints();
}

void CCreature::TakeZoneLight()
{
    // Without a current zone the light stays as it is.
    if (const ZoneTableRow* zone = GetCurrentZone())
        SetLightLevel(zone->lightLevel);
}

void CCreature::MakePlate()
{
    m_pPlate = CUISelectEntity::Create();
    m_pPlate->ShowBars(m_iBarMode);
    m_pPlate->SetNameColour(kNameColour);
}

// Splits a text such as \"Ann|Rex\": \"Ann\" is returned and \"Rex\" becomes the creature's name.
// With nothing after the bar, or no bar at all, the table's name is used.
std::string CCreature::TakeName(std::string_view both)
{
    const size_t bar = both.find('|');
    m_strName = bar == std::string_view::npos ? "" : both.substr(bar + 1);
    if (m_strName.empty())
        m_strName = m_pPetRow->petName;
    return std::string(both.substr(0, bar));
}

// Needs the local player to exist. Game masters see the debug name instead.
std::string CCreature::GetPlateName() const
{
    return g_pMyPlayer->IsGameMaster() ? GetDebugName() : m_strName;
}

bool CCreature::IsUnderWay(const AppearInfo& info)
{
    // Heights are ignored: a destination straight above or below is no way to go.
    return info.speed > 0 && info.destination.Flat() != info.position.Flat();
}

void CCreature::StartStanding(int16_t facing)
{
    SetYaw(YawOf(facing), true);
    // With its owner found it starts with the idle clip, otherwise with the stand clip.
    StartClip(FindOwner() ? GetIdleClip() : GetStandClip());
}

// Motions

void CCreature::StartClip(int clip)
{
    m_clip = {clip};
    m_chr.SetAnimation(clip);
}

// The base class goes first; only falling, dying and guarding get more done here.
void CCreature::ProcessMotion()
{
    CLifeEntity::ProcessMotion();
    switch (GetMotion())
    {
    case Motion::Fall: return QueueClip({GetFallClip(), true});
    case Motion::Die: return Die();
    case Motion::Guard: return QueueClip({GetGuardClip(), true});
    default: return;
    }
}

void CCreature::StartMove(bool interrupt)
{
    BeginAction(ActionState::Moving);
    // In other modes the creature still counts as moving but keeps its current clip.
    if (m_moveMode == MoveMode::Walk)
        QueueClip({GetWalkClip(), interrupt});
    else if (m_moveMode == MoveMode::Run || m_moveMode == MoveMode::LightStep)
        QueueClip({GetRunClip(), interrupt});
}

void CCreature::Die()
{
    BeginAction(ActionState::Dying);
    m_lifeState = LifeState::Dead;
    SetSelectMark(false, MarkMode::Hover);
    // Effects in the slots before the first ailment play on.
    StopStateEffects(kFirstAilment);
}

// Each frame

void CCreature::Tick()
{
    TickStateEffects();
    // Ends the tint of the last frame.
    m_chr.RestoreMaterials();
    // A dead creature gets no new motions, but the base class still ticks it.
    if (!IsCorpse() && !IsDead())
        UpdateMotion();
    CLifeEntity::Tick();
}

// Stops the given slot and all after it.
void CCreature::StopStateEffects(StateSlot first)
{
    for (FXRef& effect : std::span(m_aStateFX).subspan(static_cast<size_t>(first)))
        effect.Stop(true);
}

void CCreature::TickStateEffects()
{
    // Emptying a slot lets go of the effect, so StopStateEffects cannot reach it any more. Slots
    // after the ailments follow the top of the creature, and those before them are not touched.
    for (auto slot = static_cast<size_t>(kFirstAilment); slot < m_aStateFX.size(); ++slot)
    {
        // An ailment's effect is left to play out where it began.
        if (slot <= static_cast<size_t>(kLastAilment))
            m_aStateFX[slot] = {};
        else if (CJ8FXBundle* effect = m_aStateFX[slot].Get())
            effect->SetPosition(GetTopPos());
    }
}

void CCreature::Render()
{
    // A creature out of view must not remain the target. One that is merely hidden keeps that
    // place.
    if (!m_bShown && g_pLifeEntityMgr->GetTargetSID() == m_iSID)
        g_pLifeEntityMgr->SelectTarget(kNoSid);
    // The plate has its own visibility, so it is hidden explicitly when the creature is not drawn.
    if (!m_bShown || m_bHidden)
        return HidePlate();

    CLifeEntity::Render();
    DrawOverheads();
}

// The plate

void CCreature::SetNameColour(Color colour)
{
    if (m_pPlate)
        m_pPlate->SetNameColour(colour);
}

void CCreature::HidePlate()
{
    if (m_pPlate && m_pPlate->IsVisible())
        m_pPlate->SetVisible(false);
}

// Needs a plate, unlike HidePlate and SetNameColour, which accept its absence. Colour and bars are
// set again on each call, so a colour given through SetNameColour lasts only until then.
void CCreature::ShowPlateAt(Point foot, Color nameColour)
{
    m_pPlate->SetNameColour(nameColour);
    m_pPlate->ShowBars(m_iBarMode);
    m_pPlate->ShowNameAt(foot);
}
