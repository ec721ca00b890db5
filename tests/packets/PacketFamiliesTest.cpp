/*
 * Walks the rows of all packet families and fails, showing its number, on a command listed twice.
 */
#include "packets/PacketFamilies.h"

#include <gmock/gmock.h>

#include <set>

TEST(PacketFamilies, HaveOneHandlerForACommand)
{
    std::set<Command> known;
    for (const PacketRows family : PacketFamilies())
    {
        for (const PacketRow& row : family)
            EXPECT_TRUE(known.insert(row.command).second) << static_cast<int>(row.command);
    }
}
