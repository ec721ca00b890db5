/*
 * Chooses the clips of a character from the NPC clip numbers, with simpler choices for creatures,
 * and reads its missile and height from the NPC row. PlayClip sets the pace of attack clips before
 * the base class plays them. The destructor ends the effects and withdraws the character from the
 * skill manager.
 */
#include "world/characters/HumanEntity.h"

#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/character/J8Billboard.h"
#include "world/flight/SkillEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/overhead/UIChatBoard.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"

namespace
{
constexpr int kAttackClipCount = 3;
}  // namespace

CHumanEntity::CHumanEntity(EntityKind kind)
    : CLifeEntity(kind), m_pMoveController(std::make_unique<CMoveController>(g_pPathGrid))
{}

CHumanEntity::~CHumanEntity()
{
    m_pSideFX.Stop();
    for (FXRef& effect : m_pStateFX)
        effect.Stop();
    // The manager may be gone already when the last characters are deleted.
    if (g_pSkillEntityMgr)
        g_pSkillEntityMgr->RemoveCaster(*this);
}

void CHumanEntity::PlayClip(const ClipEntry& entry)
{
    ClipEntry played = entry;
    // An attack clip loses the speed that its entry asked for; other clips keep theirs.
    if (IsAttackClip(entry.clip))
        played.speed = GetAttackSpeed();
    CLifeEntity::PlayClip(played);
}

bool CHumanEntity::IsAttackClip(int clip) const
{
    using namespace npc_clip;
    return (clip >= kFirstAttack && clip <= kSpecialAttack) || (clip >= kFirstSkill && clip <= kLastSkill);
}

int CHumanEntity::GetStandClip() const
{
    return m_bRunPosture && !IsCreature() ? npc_clip::kBattleStand : npc_clip::kStand;
}

int CHumanEntity::GetRunClip() const
{
    return npc_clip::kRun;
}

int CHumanEntity::GetAttackClip()
{
    if (IsCreature())
        return npc_clip::kFirstAttack;
    // The drawn variant, 0 to 2, is stored, so later calls return the same clip until the field is
    // set again. A variant outside that range gives kNoClip.
    if (m_iAttackVariant == kAnyAttackClip)
        m_iAttackVariant = Random::Below(kAttackClipCount);
    const bool exists = m_iAttackVariant >= 0 && m_iAttackVariant < kAttackClipCount;
    return exists ? npc_clip::kFirstAttack + m_iAttackVariant : kNoClip;
}

int CHumanEntity::GetReadyClip() const
{
    return IsCreature() ? npc_clip::kPetReady : npc_clip::kSpecialAttack;
}

float CHumanEntity::GetAttackInterval() const
{
    // An attack speed of 0 gives an interval of 1 instead of a division; a GetAttackSpeed of 2
    // gives 0.5.
    return m_wAttackSpeed != 0 ? 1 / GetAttackSpeed() : 1;
}

int CHumanEntity::GetMissileID() const
{
    const NpcTableRow* row = GetNpcRow();
    return row ? row->missileId : 0;
}

float CHumanEntity::GetHeight() const
{
    const NpcTableRow* row = GetNpcRow();
    return row ? row->height : 0.0f;
}
