/*
 * Runs a character's work for each tick and answers what others ask about it, such as whether it
 * is hidden or which effect a blow leaves. Tick runs the body before the stance effect, which is
 * then placed at the position the body has reached. The setters mostly store state that Tick and
 * the queries read later, while a stance change that is not silent also goes through
 * g_pLifeEntityMgr as an action.
 */
#include "world/characters/LifeEntity.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "settings/OptionMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <fmt/format.h>

namespace
{
constexpr float kDiagonal = 0.70710678f;
constexpr float kDetectionRange = 24;
constexpr int kFirstSummonTid = 30001;
constexpr int kLastSummonTid = 39999;
constexpr int kClassWithStanceEffect = 52;
constexpr int kStanceEffect = 1000;

struct HitEffectColumns
{
    size_t plain;
    size_t styled;
};

// The styled column lies 13 past the plain one, as with Sword at 2 and 15. Tool is the exception
// with one column for both, and a kind without a case shares 0 and 13.
HitEffectColumns ColumnsOf(AttackKind kind)
{
    switch (kind)
    {
    case AttackKind::Gauntlet: return {1, 14};
    case AttackKind::Sword: return {2, 15};
    case AttackKind::Sabre: return {3, 16};
    case AttackKind::Spear: return {4, 17};
    case AttackKind::Staff: return {6, 19};
    case AttackKind::Claw: return {7, 20};
    case AttackKind::TwinBlades: return {8, 21};
    case AttackKind::Fan: return {9, 22};
    case AttackKind::Charm: return {10, 23};
    case AttackKind::Tool: return {24, 24};
    default: return {0, 13};
    }
}
}  // namespace

// Unit vectors 45 degrees apart, so a diagonal step is no longer than a straight one, and entries
// i and i + 4 are opposite.
const std::array<Vector3, 8> CLifeEntity::kCompass = {{
    {0, 0, 1},
    {kDiagonal, 0, kDiagonal},
    {1, 0, 0},
    {kDiagonal, 0, -kDiagonal},
    {0, 0, -1},
    {-kDiagonal, 0, -kDiagonal},
    {-1, 0, 0},
    {-kDiagonal, 0, kDiagonal},
}};

CLifeEntity::~CLifeEntity()
{
    m_castEffect.Stop();
    m_stanceEffect.Stop();
}

void CLifeEntity::Tick()
{
    TickBody();
    if (IsMyPlayer() || g_pOptionMgr->effects)
        m_chr.TickFXEvents();
    UpdateStanceEffect();
}

void CLifeEntity::UpdateStanceEffect()
{
    // Tested on every tick, so hiding the character or ending the stance stops the effect, and it
    // can start again once all three conditions hold.
    if (!m_bCombatStance || m_bHidden || !m_bVisible)
        return m_stanceEffect.Stop();

    if (CJ8FXBundle* effect = m_stanceEffect.Get())
    {
        // A running effect is only moved. Its direction is the one given when it was triggered.
        effect->SetPosition(GetPosition());
    }
    else if (GetUnpromotedClass(m_iClass) == kClassWithStanceEffect)
    {
        const Vector3 direction = GetDirection();
        m_stanceEffect = g_pFXManager->TriggerFX(kStanceEffect, GetPosition(), &direction);
    }
}

bool CLifeEntity::IsOwnSummonedNpc() const
{
    return IsNpcSid(m_iSID) && m_iTID >= kFirstSummonTid && m_iTID <= kLastSummonTid;
}

const NpcTableRow* CLifeEntity::GetNpcRow() const
{
    return NpcTable::Find(m_iTID);
}

std::string CLifeEntity::GetDebugName() const
{
    return fmt::format("{}[TID:{}, SID:{}, EC:{}]", m_strName, m_iTID, m_iSID, m_iCamp);
}

// Deletes nothing itself, so the character can still be used after the call.
void CLifeEntity::Leave()
{
    SetLeaving(true);
    SetFadeState(FadeState::StartFadeOut);
}

bool CLifeEntity::IsHiddenFromMe() const
{
    if (!m_bHidden)
        return false;
    // Distance counts only when CanDetectHidden allows it. At exactly 24 the character is still
    // seen.
    if (IsMyPlayer() || !g_pMyPlayer || !CanDetectHidden())
        return true;
    return GetPosition().Distance(g_pMyPlayer->GetPosition()) > kDetectionRange;
}

void CLifeEntity::SetSelectMark(bool show, MarkMode mode)
{
    m_bSelectMark = show;
    m_iBarMode = mode;
}

void CLifeEntity::SetCombatStance(bool on, bool silent)
{
    m_bCombatStance = on;
    if (!silent && g_pLifeEntityMgr)
        g_pLifeEntityMgr->SetActionOf(m_iSID, {on ? ActionType::DrawWeapon : ActionType::SheatheWeapon});
}

void CLifeEntity::SetWeaponKind(int itemKind)
{
    m_attackKind = KindOf(static_cast<uint8_t>(itemKind)).attack;
}

bool CLifeEntity::IsOwnAndEngaged() const
{
    const bool engaged = m_actionState == ActionState::SkillCast || m_actionState == ActionState::Chasing ||
                         m_actionState == ActionState::Skill;
    return engaged && (IsMyPlayer() || (m_kind == EntityKind::Pet && IsOwnPet(m_iSID)));
}

// Goes through the virtual GetHitEffectColumn, so a derived class can take its effects from
// elsewhere and keep this choice of column.
int CLifeEntity::GetHitEffect(AttackKind attackKind, bool styled) const
{
    const HitEffectColumns columns = ColumnsOf(attackKind);
    return GetHitEffectColumn(styled ? columns.styled : columns.plain);
}

int CLifeEntity::GetHitEffectColumn(size_t column) const
{
    const NpcTableRow* row = GetNpcRow();
    // A TID without a row and a column past the row's end both give 0.
    return row && column < row->hitEffects.size() ? row->hitEffects[column] : 0;
}

uint8_t CLifeEntity::GetHitResult(int attackerSid) const
{
    const auto found = m_HitResults.find(attackerSid);
    return found == m_HitResults.end() ? 0 : found->second;
}

void CLifeEntity::SetHitResult(int attackerSid, uint8_t result)
{
    // A result that comes while this character is casting is dropped, and an earlier one from that
    // attacker stays. Otherwise the newest replaces it.
    if (m_actionState != ActionState::Casting)
        m_HitResults[attackerSid] = result;
}

void CLifeEntity::StartHitShake()
{
    // A gate stays put, since its position decides which tiles it bars.
    if (!m_hitShake && m_iNPCType != NpcType::Gate)
        m_hitShake = HitShake{Clock::Milliseconds(), GetPosition()};
}
