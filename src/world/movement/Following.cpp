/*
 * Keeps the local player walking behind the character named by m_iFollowSid. GoAfterLeader reacts
 * to a way the leader takes, while CatchUpWithLeader works from where the leader is now. Both need
 * g_pMyPlayer to exist and drop an order that repeats the current one.
 */
#include "world/movement/Following.h"

#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"

void GoAfterLeader(const TrackRecord& way)
{
    CMyPlayer& me = *g_pMyPlayer;
    const Vector3 here = me.GetPosition();
    // A talk or a trade is not left for it.
    if (g_PlayerHooks.isHeld() || (!me.IsBusy() && here.Distance(way.end) <= kFollowDistance))
        return;

    // A leader that stops where it is has no way to stay behind on.
    const Vector3 direction = (way.end - way.start).Flat().Normalized();
    // The point lies on the leader's own way: for one from x = 0 to x = 10 it is x = 8. Without a
    // direction, it lies on the line from the leader to the player.
    const Vector3 behind =
        OnGround(direction == Vector3{} ? PointBehind(way.end, here) : way.end - direction * kFollowDistance);
    if (me.Mover().IsSameTarget({MoveKind::Path, here, behind, me.GetModeSpeed()}))
        return me.SetActionState(ActionState::Moving);

    // Read before ApproachTarget, since starting a walk ends the following.
    const int leaderSid = me.m_iFollowSid;
    if (me.ApproachTarget(behind, way.end, MovePurpose::Plain))
        me.m_iFollowSid = leaderSid;  // which any other walk ends
}

void CatchUpWithLeader()
{
    CMyPlayer& me = *g_pMyPlayer;
    const CLifeEntity* leader = g_pLifeEntityMgr->Find(me.m_iFollowSid);
    // Only a vanished leader ends the following; the other obstacles below leave it in place for a
    // later try.
    if (!leader)
        me.m_iFollowSid = kNoSid;
    if (!leader || !leader->IsOnTheMove() || me.IsBusy() || me.m_bMeditating || me.HasBuffFlag() ||
        g_PlayerHooks.isHeld())
        return;

    const Vector3 point = PointBehind(leader->GetPosition(), me.GetPosition());
    TrackRecord track = me.TrackTo(point, MovePurpose::Plain);
    track.speed = me.m_fBaseWalkSpeed;
    if (me.Mover().IsSameTarget({MoveKind::Path, track.start, point, me.m_fMoveSpeed}) || !me.SetMove(track))
        return;

    // Reported only once SetMove has accepted the track.
    me.m_move.destination = point;
    me.ReportMove();
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Move, kNoSid, -1, point});
}
