#pragma once

#include "base/Clock.h"
#include "base/Math.h"
#include "data/BuffEntry.h"
#include "world/PlayerData.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

// The dungeon party that the local player is in. Its leader chooses the level and the rule.
struct DungeonRoom
{
    static constexpr uint8_t kNotChosen = 255;

    enum class Leader
    {
        None = 0,  // there is no party
        Me = 1,
        Other = 2,
    };

    bool operator==(const DungeonRoom&) const = default;

    Leader leader = Leader::None;
    int32_t value = -1;
    uint8_t level = kNotChosen;  // 0 to 4
    uint8_t rule = kNotChosen;   // 0 to 2
};

struct DungeonMember
{
    int32_t id = -1;
    std::string name;
    bool present = false;
    int32_t maxHp = 100;
    int32_t hp = 100;
    int32_t maxMp = 100;
    int32_t mp = 100;
    std::vector<BuffEntry> buffs;
};

struct Dungeon
{
    bool HasParty() const { return room.leader != DungeonRoom::Leader::None; }
    // Null when nobody of the party has the id.
    DungeonMember* FindMember(int32_t id)
    {
        const auto member = std::ranges::find(members, id, &DungeonMember::id);
        return member == members.end() ? nullptr : &*member;
    }

    // From now on; 0 for none.
    void SetTime(uint32_t seconds)
    {
        m_seconds = seconds;
        m_timedAt = GetElapsedTime();
    }

    uint32_t SecondsLeft() const
    {
        const auto elapsed = ToInt<uint32_t>(GetElapsedTime() - m_timedAt);
        return elapsed < m_seconds ? m_seconds - elapsed : 0;
    }

    DungeonRoom room;
    int32_t leaderId = -1;
    std::vector<DungeonMember> members;  // the leader first, and the local player among them
    uint32_t revision = 0;               // whoever changes the members counts it up
    bool onMission = false;

private:
    uint32_t m_seconds = 0;
    TimePoint m_timedAt;
};
inline Dungeon g_Dungeon = PlayerFact(&g_Dungeon);
