#pragma once

#include "world/PlayerData.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace guild_position
{
inline constexpr uint8_t kOfficial = 4;
inline constexpr uint8_t kLeader = 5;
}  // namespace guild_position

struct MunpaMember
{
    static constexpr uint8_t kOnline = 1;

    int32_t id = 0;
    std::string name{};
    uint32_t level = 0;
    uint8_t position = 0;
    int32_t points = 0;  // what the member may see of its own
    int32_t renown = 0;
    int64_t donated = 0;
    uint8_t online = 0;
    int32_t channel = 0;
    int32_t zoneId = 0;
    std::string location{};  // stands in for a zone that is not known
    std::string memo{};
};

// The local player's guild, as the server has told it. Its emblem is among the marks of all guilds.
struct OwnGuild
{
    static constexpr int32_t kNone = -1;

    MunpaMember* FindMember(int32_t memberId) { return Find(memberId, &MunpaMember::id); }
    MunpaMember* FindMemberByName(const std::string& memberName)
    {
        return Find(memberName, &MunpaMember::name);
    }

    void RenameMember(const std::string& oldName, const std::string& newName)
    {
        if (MunpaMember* member = FindMemberByName(oldName))
        {
            member->name = newName;
            ++changes;
        }
    }

    std::string name{};
    uint32_t power = 0;
    int32_t id = kNone;
    uint8_t grade = 0;
    int64_t funds = 0;
    std::vector<MunpaMember> members{};

    // Windows see by these that there is something new to show, and that somebody has come or gone.
    int changes = 0;
    int listChanges = 0;

private:
    template <class Value, class Field>
    MunpaMember* Find(const Value& value, Field field)
    {
        const auto member = std::ranges::find(members, value, field);
        return member == members.end() ? nullptr : &*member;
    }
};
inline OwnGuild g_OwnGuild = PlayerFact(&g_OwnGuild);
