#pragma once

#include "world/PlayerData.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The local player's friends and the characters that it has blocked, as the server has told them.

enum class FriendKind : uint8_t
{
    Friend = 0,
    Blocked = 1,
};

struct FriendEntry
{
    FriendKind kind = FriendKind::Friend;
    std::string name;
    std::string memo;
    int32_t id = 0;
    uint8_t state = 0;  // the reported one plus 1
    bool online = false;
};

struct FriendList
{
    bool Holds(std::string_view name, FriendKind kind) const
    {
        return std::ranges::any_of(
            entries, [&](const FriendEntry& entry) { return entry.kind == kind && entry.name == name; });
    }

    FriendEntry* Find(int32_t id)
    {
        const auto entry = std::ranges::find(entries, id, &FriendEntry::id);
        return entry == entries.end() ? nullptr : &*entry;
    }

    void Rename(std::string_view oldName, const std::string& newName)
    {
        const auto entry = std::ranges::find(entries, oldName, &FriendEntry::name);
        if (entry == entries.end())
            return;
        entry->name = newName;
        ++revision;
    }

    std::vector<FriendEntry> entries;  // of both kinds, in the order in which they came
    int revision = 0;                  // counts their changes
};
inline FriendList g_Friends = PlayerFact(&g_Friends);
