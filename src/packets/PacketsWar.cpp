// Wars between the factions, and the battle realm.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvWarHome(ByteReader&)
{
    UNBUILT();
}

void RecvTriWarScore(ByteReader&)
{
    UNBUILT();
}

void RecvMapMarks(ByteReader&)
{
    UNBUILT();
}

void RecvWarNotice(ByteReader&)
{
    UNBUILT();
}

void RecvBattleRealm(ByteReader&)
{
    UNBUILT();
}

void RecvBattleRealmTime(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows WarPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::WarHome, RecvWarHome},         {Command::TriWarScore, RecvTriWarScore},
        {Command::MapMarks, RecvMapMarks},       {Command::WarNotice, RecvWarNotice},
        {Command::BattleRealm, RecvBattleRealm}, {Command::BattleRealmTime, RecvBattleRealmTime},
    };
    return kRows;
}
