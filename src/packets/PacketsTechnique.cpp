// The techniques that the local player knows and has in use.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvTechnique(ByteReader&)
{
    UNBUILT();
}

void RecvTechniqueEquip(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows TechniquePackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Technique, RecvTechnique},
        {Command::TechniqueEquip, RecvTechniqueEquip},
    };
    return kRows;
}
