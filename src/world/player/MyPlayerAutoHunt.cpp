/*
 * Hunting entry points that run UNBUILT, with 0 as the skill query's result.
 */
#include "base/Unbuilt.h"
#include "world/player/MyPlayer.h"

void CMyPlayer::AutoHuntStep()
{
    UNBUILT();
}

void CMyPlayer::NoteAutoSkillResult(SkillResult)
{
    UNBUILT();
}

int CMyPlayer::GetNextAutoSkill() const
{
    UNBUILT();
    return 0;
}
