// What an NPC says and offers.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvNpcService(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows NpcServicePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::NpcService, RecvNpcService},
    };
    return kRows;
}
