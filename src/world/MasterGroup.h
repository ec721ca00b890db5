#pragma once

#include "world/PlayerData.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>

class CPlayer;

// The group of a master and its disciples that the local player belongs to, as the server has told it.

struct GroupMaster
{
    uint32_t id = 0;
    std::string name{};
    uint32_t level = 0;
    bool online = false;
    uint8_t extraPlace = 0;  // not 0: may have one more disciple
};

struct Disciple
{
    uint32_t id = 0;
    std::string name{};
    uint32_t level = 0;
    uint8_t zone = 0;
    bool online = false;
};

struct MasterGroup
{
    // The local player's place, where it is not that of a disciple.
    static constexpr uint8_t kMaster = 12;
    static constexpr uint8_t kNoGroup = 13;

    bool Holds(int characterId) const;
    // The local player is a master, and may have one more disciple already.
    bool HasExtraPlace() const { return ownPlace == kMaster && master && master->extraPlace != 0; }
    // As the master's level allows, without the extra place.
    int CountPlaces() const;
    int CountDisciples() const;

    // Whether somebody wears the group's mark: while master and disciple are both there.
    bool Marks(int characterId) const;
    // Gives those in view their mark, and a name of another colour.
    void ShowMarks() const;
    void Rename(int characterId, const std::string& newName);
    // Gives the disciple's name; nothing for an unknown one.
    std::optional<std::string> Remove(uint32_t id);
    void Clear();

    uint8_t ownPlace = kNoGroup;
    bool joined = false;
    std::optional<GroupMaster> master{};
    std::array<std::optional<Disciple>, 11> disciples{};
    int revision = 0;  // counts the changes
};
inline MasterGroup g_MasterGroup = PlayerFact(&g_MasterGroup);
