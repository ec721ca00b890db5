#pragma once

#include "base/Math.h"
#include "world/CurrentZone.h"
#include "world/PlayerData.h"

#include <array>
#include <cstdint>
#include <string>

// A treasure hunter of the local player's house.
struct HunterEntry
{
    enum class State : uint8_t
    {
        Idle = 0,
        Away = 1,
        Back = 2,  // with something to collect
    };

    bool IsBusy() const { return state == State::Away || state == State::Back; }

    State state{};
    uint32_t adventures = 0;
    std::string time{};

    bool operator==(const HunterEntry&) const = default;
};

// The local player's house, as the server has told it.
struct OwnHouse
{
    static constexpr size_t kHunterCount = 12;

    bool IsTaxDue() const { return taxWeek != 0; }
    bool Is(int32_t houseId) const { return id != 0 && houseId == id; }
    // Who enters the game inside a house has clicked on none.
    bool IsVisitingAnother() const { return clickedId != 0 && clickedId != id; }

    int32_t id = 0;  // 0: it owns none
    uint32_t tableId = 0;
    bool open = false;  // to visitors
    std::string time;
    int32_t zoneId = -1;  // where it has been told; the server says it again in each zone
    Vector3 position;
    uint8_t taxWeek = 0;  // 0: paid, 1: due, 2: overdue
    int64_t taxPrice = 0;
    std::array<int32_t, 2> rest{};  // the value and its maximum

    std::array<HunterEntry, kHunterCount> hunters{};  // numbered from 1

    int32_t clickedId = 0;  // of the house that was clicked last, anybody's

    bool operator==(const OwnHouse&) const = default;
};
inline OwnHouse g_OwnHouse = PlayerFact(&g_OwnHouse);

// Inside the player's own house.
inline bool IsAtHome()
{
    return IsCurrentZoneOfType(ZoneType::Home) && g_OwnHouse.id != 0 && !g_OwnHouse.IsVisitingAnother();
}
