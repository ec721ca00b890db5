// The replies of the windows in which items are made or changed.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvItemCraft(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows CraftingPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::ItemCraft, RecvItemCraft},
    };
    return kRows;
}
