// Games, events, the calendar and hunting by itself.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvChamhap(ByteReader&)
{
    UNBUILT();
}

void RecvBoardGame(ByteReader&)
{
    UNBUILT();
}

void RecvMemorial(ByteReader&)
{
    UNBUILT();
}

void RecvDice(ByteReader&)
{
    UNBUILT();
}

void RecvBidding(ByteReader&)
{
    UNBUILT();
}

void RecvEventProgress(ByteReader&)
{
    UNBUILT();
}

void RecvAutoHunting(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows GamesPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Chamhap, RecvChamhap},         {Command::BoardGame, RecvBoardGame},
        {Command::Memorial, RecvMemorial},       {Command::Dice, RecvDice},
        {Command::Bidding, RecvBidding},         {Command::EventProgress, RecvEventProgress},
        {Command::AutoHunting, RecvAutoHunting},
    };
    return kRows;
}
