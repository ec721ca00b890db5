// The character's guild. Its storehouse has a file of its own.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kMark = 9,
    kWholeGuild = 10,
    kFirstOfStorehouse = 15,
    kLastOfStorehouse = 28,
};

constexpr int32_t kStamp = 1;
constexpr uint8_t kGrade = 3;

// Everybody is where the character is.
void PutMember(Body& body, const GuildMember& member, const Character& me)
{
    const bool isMe = member.name == me.name;
    body.I32(isMe ? me.id : member.id).Text(member.name).I32(member.level).U8(member.position);
    body.Zeros(3 * 4 + 2).U8(isMe || member.online).I32(1).I32(me.zone).U8(0);
    body.I64(0).Text("").Text("");
}

void ShowGuild(Visit& visit)
{
    const Character& me = visit.character;
    if (!me.guild)
        return;
    const Guild& guild = *me.guild;
    Body body = Body(kGuild).U8(kWholeGuild).I32(guild.id).I32(kStamp).U8(0).U8(visit.server.account.faction);
    body.U8(kGrade).Text(guild.name).Append(guild.mark).I32(guild.power).I64(guild.funds);
    body.U16(static_cast<uint16_t>(guild.members.size()));
    for (const GuildMember& member : guild.members)
        PutMember(body, member, me);
    visit.Send(body);
}

void OnGuild(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub >= kFirstOfStorehouse && sub <= kLastOfStorehouse)
        return OnStorehouse(visit, sub, in);
    Unscripted(visit, in);
}

}  // namespace

Script GuildScript()
{
    return {.answers = {{kGuild, OnGuild}}, .pushes = {{"storehouse", OpenStorehouse}}, .arrive = ShowGuild};
}

}  // namespace stand_in
