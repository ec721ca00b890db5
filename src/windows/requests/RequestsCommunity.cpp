#include "windows/requests/RequestsCommunity.h"

#include "data/MsgMgr.h"
#include "net/commands/CombatCommands.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/shell/UIHandler.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

namespace
{
constexpr size_t kLongestName = 20;

constexpr int32_t kMessageNameTooLong = 10008;
constexpr int32_t kMessageNoName = 32031;
}  // namespace

RequestBody BuildDungeon(DungeonSub sub)
{
    ByteWriter request = Request(Command::Dungeon, sub);
    const DungeonRoom& room = g_Dungeon.room;
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    switch (sub)
    {
    case DungeonSub::Invite: return target ? request.Text8(target->GetName()) : RequestBody();
    case DungeonSub::Remove: return request.U32(g_pUIHandler->GetUIDunGeon()->contextMemberId);
    case DungeonSub::Enter:
        if (room.leader != DungeonRoom::Leader::Me)
            return std::nullopt;
        return request.I32(room.value).U8(room.level).U8(room.rule);
    default: return request;
    }
}

RequestBody BuildPK()
{
    CUIPKSystem& window = *g_pUIHandler->GetUIPKSystem();
    const std::string& name = window.requestName;
    if (name.empty() || name.size() > kLongestName)
    {
        g_pMsgMgr->ShowMessage(name.empty() ? kMessageNoName : kMessageNameTooLong);
        return std::nullopt;
    }
    window.MarkRequestSent();
    return Request(Command::PK, PKSub::Register).Text8(name).U8(window.requestTab).U8(window.option);
}
