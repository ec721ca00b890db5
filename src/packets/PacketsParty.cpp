// The party, and the group of a master and the disciples.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvParty(ByteReader&)
{
    UNBUILT();
}

void RecvMasterGroup(ByteReader&)
{
    UNBUILT();
}

void RecvPartyHarmony(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows PartyPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Party, RecvParty},
        {Command::MasterGroup, RecvMasterGroup},
        {Command::PartyHarmony, RecvPartyHarmony},
    };
    return kRows;
}
