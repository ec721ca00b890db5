#pragma once

#include "data/BuffEntry.h"
#include "world/PlayerData.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class CLifeEntity;

// The local player's party, as the server has told it.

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
    uint8_t group = 0;       // members of one group harmonise
    bool removable = false;  // by the party's leader
    bool ofGroup = false;    // listed for the master's group, and maybe in the party too
    bool updated = false;    // since it joined
};

// The server may list the local player too, who is not shown among the others.
bool IsSomebodyElse(const PartyMember& member);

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
    PartyMember* Find(int32_t id);
    // Into the first free place. False when there is none, and for one who is in the party already. The local
    // player takes a place too, but is no news.
    bool Add(PartyMember member);
    // Of one who is on another channel, only what can be known there.
    void Update(const PartyMember& news);
    // These two leave whoever is listed for the master's group.
    void Remove(int32_t id);
    void Clear();
    void RemoveOfGroup(int32_t id);
    // Whoever has led it follows the local player.
    void TakeLead();
    void Rename(int32_t id, const std::string& oldName, const std::string& newName);

    // The others, without gaps.
    std::array<PartyMember, 6> members;
    PartyRole role = PartyRole::None;
    PartyHarmony harmony;
    int revision = 0;  // counts the changes of members and harmony
};
inline Party g_Party = PlayerFact(&g_Party);

// The local player, the party's members, and the pets and companions of either.
bool IsPartyMember(int serverId);
// From 0 to 7: how well that player would fit, or fits, into the party.
int GetHarmonyGrade(const CLifeEntity& player);
