// The friend list, and what the messenger asks of the server.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvWebAnswer(ByteReader&)
{
    UNBUILT();
}

void RecvFriends(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows FriendsPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::WebAnswer, RecvWebAnswer},
        {Command::Friends, RecvFriends},
    };
    return kRows;
}
