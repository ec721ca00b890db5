// The dungeon party.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvDungeon(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows DungeonPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Dungeon, RecvDungeon},
    };
    return kRows;
}
