/*
 * Answers the combat questions that depend on who the player is: the hit effect comes from its
 * class row, the missile from its ammunition or, when transformed, from the NPC's row.
 */
#include "world/characters/Player.h"

#include "data/TableMgr.h"
#include "world/overhead/UISignBoard.h"

namespace
{
constexpr float kAttackIntervalAtNormalSpeed = 15;
}

CPlayer::CPlayer() : CHumanEntity(EntityKind::Player) {}

CPlayer::~CPlayer() = default;

int CPlayer::GetHitEffectColumn(size_t column) const
{
    // The last column is one that only NPCs have.
    if (column + 1 >= kHitEffectCount)
        return CHumanEntity::GetHitEffectColumn(column);
    return m_pClassRow ? m_pClassRow->hitEffects[column] : 0;
}

float CPlayer::GetAttackInterval() const
{
    // A larger factor means a longer wait: 2 gives 30.
    return GetAttackSpeed() * kAttackIntervalAtNormalSpeed;
}

int CPlayer::GetMissileID() const
{
    if (IsTransformed())
    {
        const NpcTableRow* npc = NpcTable::Find(m_iTransformNpcId);
        return npc ? npc->missileId : 0;
    }
    const ItemTableRow* item = ItemTable::Find(m_iAmmoItemId);
    return item ? item->missileId : 0;
}
