// The guild, its members and its storage.

#include "base/Unbuilt.h"
#include "packets/GuildStorage.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvGuild(ByteReader& in)
{
    if (!RecvGuildStorage(in.U8(), in))
        UNBUILT();
}
}  // namespace

PacketRows GuildPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Guild, RecvGuild},
    };
    return kRows;
}
