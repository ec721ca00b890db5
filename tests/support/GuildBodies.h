/*
 * Builds the server's message about the player's own guild: a head with id, name and number of
 * members, then one record for each member in the order given. What the caller cannot choose is
 * filled with fixed numbers and zeros.
 */
#pragma once

#include "base/ByteWriter.h"
#include "net/Command.h"
#include "world/OwnGuild.h"

// The server's list of a guild, long enough for many members.
inline Bytes OwnGuildBody(int32_t id, std::string_view name, const std::vector<MunpaMember>& members)
{
    ByteWriter out;
    out.U8(Command::Guild).U8(10).I32(id).U32(1).U8(0).U8(1).U8(3).Text8(name);
    out.Zeros(767).U8(0x40).U32(2500).I64(70'000).U16(static_cast<uint16_t>(members.size()));
    for (const MunpaMember& member : members)
    {
        // Name, location and memo are texts of varying length, so a member's record has no fixed
        // size and its fields can be found only by reading them in this order.
        out.I32(member.id).Text8(member.name).U32(member.level).U8(member.position).I32(member.points);
        out.I32(0).I32(member.renown).Zeros(2).U8(member.online).I32(member.channel).I32(member.zoneId);
        out.U8(0).I64(member.donated).Text8(member.location).Text8(member.memo);
    }
    return out.Data();
}
