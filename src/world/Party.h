#pragma once

#include "data/BuffEntry.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class CLifeEntity;

// The local player's party, and the group of a master and its disciples, as the server has told them.

struct PartyMember
{
    static constexpr int32_t kNobody = -1;

    uint8_t role = 0;  // 0 leads the party
    int32_t id = kNobody;
    std::string name;  // empty in a free place
    uint32_t hp = 0;
    uint32_t maxHp = 0;
    uint32_t ki = 0;
    uint32_t maxKi = 0;
    uint8_t zone = 0;
    uint8_t channel = 0;
    int32_t extra = -1;     // sent with the member, and not shown
    uint8_t extraByte = 0;  // likewise
    float x = 0;
    float z = 0;
    uint32_t level = 0;
    std::vector<BuffEntry> buffs;
    uint8_t group = 0;  // members of one group harmonise
};

enum class PartyRole : uint8_t
{
    Leader = 0,
    Member = 1,
    None = 2,
};

// How well the party fits together, and what that earns it.
struct PartyHarmony
{
    uint8_t value = 0;  // 1 to 100; 0 without harmony
    uint16_t bonus = 0;
    std::array<uint8_t, 7> bonuses{};
};

struct Party
{
    // The others, without gaps.
    std::array<PartyMember, 6> members;
    PartyRole role = PartyRole::None;
    PartyHarmony harmony;
};
inline Party g_Party;

// The local player, the party's members, and the pets and companions of either.
bool IsPartyMember(int serverId);
// From 0 to 7: how well that player would fit, or fits, into the party.
int GetHarmonyGrade(const CLifeEntity& player);

struct GroupMaster
{
    uint32_t id = 0;
    std::string name;
    uint32_t level = 0;
    bool online = false;
    uint8_t extraPlace = 0;  // not 0: may have one more disciple
};

struct Disciple
{
    uint32_t id = 0;
    std::string name;
    uint32_t level = 0;
    uint8_t zone = 0;
    bool online = false;
};

struct MasterGroup
{
    // The local player's place, where it is not that of a disciple.
    static constexpr uint8_t kMaster = 12;
    static constexpr uint8_t kNoGroup = 13;

    uint8_t ownPlace = kNoGroup;
    bool joined = false;
    std::optional<GroupMaster> master;
    std::array<std::optional<Disciple>, 11> disciples;

    // The last offer to join, and the player's answer.
    uint32_t inviterId = 0;
    bool invitationAccepted = false;

    bool Holds(int characterId) const;
    // The local player is a master, and may have one more disciple already.
    bool HasExtraPlace() const { return ownPlace == kMaster && master && master->extraPlace != 0; }
};
inline MasterGroup g_MasterGroup;
