/*
 * Passes buff removal, motion and death on to CPlayer, and lets both approach ticks run MoveUpdate
 * alone.
 */
#include "base/Unbuilt.h"
#include "world/MyPlayer.h"

void CMyPlayer::OnBuffRemoved(const BuffEntry& buff)
{
    UNBUILT();
    CPlayer::OnBuffRemoved(buff);
}

void CMyPlayer::ProcessMotion()
{
    UNBUILT();
    CPlayer::ProcessMotion();
}

void CMyPlayer::Die()
{
    UNBUILT();
    CPlayer::Die();
}

bool CMyPlayer::CancelCasting(bool)
{
    UNBUILT();
    // The cast is cleared although the result is false, so false does not mean that it goes on.
    ClearCast();
    return false;
}

SkillResult CMyPlayer::ExecuteSkill(int, const Vector3*, int, bool)
{
    UNBUILT();
    return SkillResult::Refused;
}

void CMyPlayer::TickInteractApproach()
{
    UNBUILT();
    MoveUpdate();
}

void CMyPlayer::TickSkillApproach()
{
    UNBUILT();
    MoveUpdate();
}
