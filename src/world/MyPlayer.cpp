/*
 * Publishes the local player through g_pMyPlayer and passes most of its overrides on to CPlayer
 * with their arguments unchanged. The relation, view and safe zone queries do not ask the base
 * class but answer from their arguments or with a constant. MarkId and UnmarkId do not reach the
 * base class either.
 */
#include "world/MyPlayer.h"

#include "base/Unbuilt.h"
#include "engine/character/J8ShapePart.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UICastingBar.h"
#include "windows/shell/UISelectEntity.h"
#include "world/PathFollower.h"

CMyPlayer::CMyPlayer()
{
    m_kind = EntityKind::MyPlayer;
    m_iAttackRepeat = 2;
    // The global does not own the object. A second player would take over the pointer, so there
    // may be only one at a time.
    g_pMyPlayer = this;
}

CMyPlayer::~CMyPlayer()
{
    // Cleared without a look at whom it points to; code that tests the global for null then sees
    // that the player is gone.
    g_pMyPlayer = nullptr;
}

bool CMyPlayer::ApplyOwnCharacterInfo(const CharacterInfo& info)
{
    UNBUILT();
    return ApplyCharacterInfo(info, false);
}

void CMyPlayer::Tick()
{
    UNBUILT();
    CPlayer::Tick();
}

void CMyPlayer::Render()
{
    UNBUILT();
    CPlayer::Render();
}

void CMyPlayer::UpdateMotion()
{
    UNBUILT();
    CPlayer::UpdateMotion();
}

void CMyPlayer::ResetFormModel()
{
    UNBUILT();
    CPlayer::ResetFormModel();
}

void CMyPlayer::SetCombatStance(bool on, bool silent)
{
    UNBUILT();
    CPlayer::SetCombatStance(on, silent);
}

void CMyPlayer::OnBuffAdded(const BuffEntry& buff)
{
    UNBUILT();
    CPlayer::OnBuffAdded(buff);
}

void CMyPlayer::OnBuffRemoved(const BuffEntry& buff)
{
    UNBUILT();
    CPlayer::OnBuffRemoved(buff);
}

Relation CMyPlayer::GetTargetRelation(int camp, int, bool) const
{
    UNBUILT();
    // The camp alone decides; the sid and the third argument have no influence.
    return camp == kNoCamp ? Relation::Neutral : Relation::Hostile;
}

bool CMyPlayer::CheckTargetInView(const CLifeEntity* target)
{
    UNBUILT();
    return target != nullptr;
}

void CMyPlayer::MarkId(int)
{
    UNBUILT();
}

void CMyPlayer::UnmarkId(int)
{
    UNBUILT();
}

bool CMyPlayer::SetMove(const TrackRecord& track)
{
    UNBUILT();
    return CPlayer::SetMove(track);
}

void CMyPlayer::ProcessMotion()
{
    UNBUILT();
    CPlayer::ProcessMotion();
}

void CMyPlayer::StartMove(bool interrupt)
{
    UNBUILT();
    CPlayer::StartMove(interrupt);
}

void CMyPlayer::OnMotionChanged(Motion next)
{
    UNBUILT();
    CPlayer::OnMotionChanged(next);
}

void CMyPlayer::StartAttack(bool ready, int kind)
{
    UNBUILT();
    CPlayer::StartAttack(ready, kind);
}

void CMyPlayer::Die()
{
    UNBUILT();
    CPlayer::Die();
}

bool CMyPlayer::FollowGround(Vector3& position)
{
    UNBUILT();
    return CPlayer::FollowGround(position);
}

bool CMyPlayer::IsInSafeZone(const Vector3&) const
{
    UNBUILT();
    return false;
}

uint8_t CAttackSync::Take(int, HitKind, int)
{
    UNBUILT();
    // Reads the number without advancing it, so calls in a row give the same one while nothing
    // else changes m_sequence.
    return m_sequence;
}
