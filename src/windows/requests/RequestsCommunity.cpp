/*
 * Builds the dungeon requests from the current target and the room in g_Dungeon. An invitation
 * without a target, or an entry asked for by anyone but the room's leader, gives nothing, so
 * SendCommand returns false.
 */
#include "windows/requests/RequestsCommunity.h"

#include "data/MsgMgr.h"
#include "windows/shell/UIHandler.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

RequestBody BuildDungeon(DungeonSub sub)
{
    ByteWriter request = Request(Command::Dungeon, sub);
    const DungeonRoom& room = g_Dungeon.room;
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    switch (sub)
    {
    // RequestBody() is the empty optional, not an empty request.
    case DungeonSub::Invite: return target ? request.Text8(target->GetName()) : RequestBody();
    case DungeonSub::Enter:
        if (room.leader != DungeonRoom::Leader::Me)
            return std::nullopt;
        return request.I32(room.value).U8(room.level).U8(room.rule);
    default: return request;
    }
}
