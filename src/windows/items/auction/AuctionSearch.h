#pragma once

#include "net/PacketFields.h"
#include "windows/items/auction/AuctionEntry.h"

#include <array>

class CJ8UITree;

// The two numbers between which something must lie to be found.
class AuctionRange
{
public:
    explicit AuctionRange(int64_t limit) : m_highest(limit), m_limit(limit) {}

    int64_t GetLowest() const { return m_lowest; }
    int64_t GetHighest() const { return m_highest; }

    // What the player has typed. No text is no bound, and anything but digits is refused with a false.
    bool TypeLowest(std::string_view text);
    bool TypeHighest(std::string_view text);

    bool operator==(const AuctionRange&) const = default;

private:
    int64_t m_lowest = 0;
    int64_t m_highest;
    int64_t m_limit;
};

// What the player looks for, and which page of it.
struct AuctionSearchCriteria
{
    static constexpr size_t kLongestName = 50;  // in bytes
    static constexpr int64_t kMostUpgrades = 30;

    uint8_t category = 0;  // a node of the tree
    std::string name;
    AuctionRange upgrades{kMostUpgrades};
    AuctionRange prices{kMostMoney};
    int16_t sortOrder = 1;  // 1 to 4 are the columns; negative: the greatest first
    int32_t page = 1;
    std::array<bool, 2> options{};

    ByteWriter ToRequest() const;
    // Whether both find the same, in whatever order.
    bool IsSameSearch(const AuctionSearchCriteria& other) const;
};

// Fills the tree with the kinds of item that can be searched for.
void AddAuctionCategories(CJ8UITree& tree);
