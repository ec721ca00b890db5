// The guild, its members and its storage.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvGuild(ByteReader&)
{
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
