// Dungeons and those who enter them together.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kRoom = 16,
    kMission = 23,
};

void SetClock(Visit& visit)
{
    constexpr int32_t kFirstMission = 1;
    visit.Send(Body(kDungeon).U8(kMission).I32(300).I32(kFirstMission));
}

}  // namespace

// The character leads, and is alone.
void OpenDungeon(Visit& visit)
{
    const Character& me = visit.character;
    Body body = Body(kDungeon).U8(kRoom).I32(1).I32(me.id).U8(0).U8(0).U8(1);
    body.I32(me.id).U8(1).Text(me.name).I32(me.MaxHp()).I32(me.Hp()).I32(me.MaxMp()).I32(me.Mp()).U8(0);
    visit.Send(body);
    SetClock(visit);
}

Script DungeonScript()
{
    return {.answers = {{kDungeon, Unscripted}}, .pushes = {{"clock", SetClock}}};
}

}  // namespace stand_in
