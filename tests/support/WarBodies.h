#pragma once

#include "base/ByteWriter.h"
#include "tests/support/Hex.h"

#include <fmt/format.h>

// Long replies about dungeon parties and wars, as TestWorld::Receive takes them.

inline std::string HexU32(uint32_t value)
{
    return ToHex(ByteWriter().U32(value).Data()) + " ";
}

// A length byte and the text.
inline std::string HexText(std::string_view text)
{
    return fmt::format("{:02X} '{}' ", text.size(), text);
}

struct DungeonFellow
{
    uint32_t id;
    std::string name;
    uint32_t hp = 100;
    bool present = true;
};

// Of 200 hit points and 50 mana, without buffs.
inline std::string HexMember(const DungeonFellow& fellow)
{
    return fmt::format("{} {:02X} {} C8000000 {} 32000000 32000000 00 ", HexU32(fellow.id), fellow.present,
                       HexText(fellow.name), HexU32(fellow.hp));
}

// A room of level 1 and the second rule.
inline std::string DungeonRoomBody(uint32_t leaderId, const std::vector<DungeonFellow>& fellows)
{
    std::string body = fmt::format("C0 10 09000000 {} 01 01 {:02X} ", HexU32(leaderId), fellows.size());
    for (const DungeonFellow& fellow : fellows)
        body += HexMember(fellow);
    return body;
}

// Guild 1 has one raid and so on; the places held and the kills run the other way.
inline std::string GuildRankingBody(uint8_t count)
{
    std::string body = "65 09 " + HexText("The gates have fallen") + fmt::format("{:02X} ", count);
    for (uint32_t i = 1; i <= count; ++i)
        body += HexText(fmt::format("Guild {}", i)) + HexU32(i) + HexU32(1000 - i) + HexU32(5000 - i);
    return body;
}
