// Houses and what grows in them.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvHouse(ByteReader&)
{
    UNBUILT();
}

void RecvHouseHunter(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows HousePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::House, RecvHouse},
        {Command::HouseHunter, RecvHouseHunter},
    };
    return kRows;
}
