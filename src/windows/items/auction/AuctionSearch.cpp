/*
 * Turns what the player types and picks into a search request. One table of groups serves both the
 * tree and the request: AddAuctionCategories numbers the nodes by it, and ToRequest turns such a
 * number back into group and subgroup. The two must therefore go through the table in the same
 * order. AuctionRange takes typed text and fits each new bound to the other one and to its limit.
 */
#include "windows/items/auction/AuctionSearch.h"

#include "base/CodePage.h"
#include "data/Texts.h"
#include "net/commands/AuctionCommands.h"
#include "ui/J8UITree.h"

#include <algorithm>
#include <charconv>

namespace
{
constexpr Color kSubgroupColour = 0xFFC8C8C8;

// On the wire a category is the numbers of its group and, from 1 on, of its place in the group.
struct Group
{
    uint16_t number;
    int32_t text;
    std::vector<int32_t> subgroups{};
};

// The nodes of the tree are numbered in this order: first all groups, then all subgroups.
const Group kGroups[] = {
    {0, 724},
    {1, 846, {805, 806, 807, 808, 809, 810, 811, 812, 813, 1110}},
    {2, 797, {814, 815, 816, 817, 818, 819, 820, 821, 1106, 1107, 1108, 1109, 822}},
    {3, 798, {823, 824, 825, 826, 827, 828, 829, 830}},
    {4, 799, {831, 832, 833, 834, 835}},
    {5, 841, {841, 842, 843, 844, 845, 1136}},
    {6, 840, {1112, 1113, 1114, 1115, 1116, 1117, 1118}},
    {7, 803, {846, 797, 798, 1119, 1120, 1121, 850, 849}},
    {8, 1128, {1123, 1124, 1125, 1126, 1127, 1118}},
    {9, 801, {837, 838, 1129, 1130}},
    {10, 800, {1131, 1132}},
    {11, 1133, {1134, 1135, 1118}},
    {100, 804},
};

// False for a text that is not all digits. More of them than fit are the greatest number.
bool ParseNumber(std::string_view digits, int64_t& number)
{
    // The text must not be empty, as its first character is read below. When the number is too
    // great, from_chars leaves it unchanged but still moves past the digits, so the end test holds
    // for that case too.
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error == std::errc::result_out_of_range)
        number = std::numeric_limits<int64_t>::max();
    return end == digits.data() + digits.size() && digits.front() != '-';
}
}  // namespace

bool AuctionRange::TypeLowest(std::string_view text)
{
    int64_t number = 0;
    if (!text.empty() && !ParseNumber(text, number))
        return false;
    // A number too great for 64 bits is accepted but leaves the bound as it was.
    if (number == std::numeric_limits<int64_t>::max())
        return true;
    // The highest bound holds the lowest down unless it is 0: with a highest of 20, typing 40
    // gives 20.
    m_lowest = m_highest == 0 || m_highest >= number ? std::min(number, m_limit) : m_highest;
    return true;
}

bool AuctionRange::TypeHighest(std::string_view text)
{
    int64_t number = m_limit;
    if (!text.empty() && !ParseNumber(text, number))
        return false;
    // A number below the lowest bound is raised to it: with a lowest of 5, typing 1 gives 5.
    m_highest = std::clamp(number, m_lowest, m_limit);
    return true;
}

ByteWriter AuctionSearchCriteria::ToRequest() const
{
    uint16_t group = 0;
    uint16_t subgroup = 0;
    if (category < std::size(kGroups))
        group = kGroups[category].number;
    else
    {
        // The category must be the number of a node in the tree. With 13 groups, category 25
        // leaves 12; group 1 takes 10 of them, and the remaining 2 means the third subgroup of
        // group 2.
        size_t rest = category - std::size(kGroups);
        const auto* owner = std::ranges::find_if(kGroups, [&rest](const Group& candidate) {
            if (rest < candidate.subgroups.size())
                return true;
            rest -= candidate.subgroups.size();
            return false;
        });
        group = owner->number;
        subgroup = static_cast<uint16_t>(rest + 1);
    }

    ByteWriter request = Request(Command::AuctionHouse, AuctionSub::Search);
    request.U16(group).U16(subgroup).Text8(cp949::Cut(name, kLongestName));
    request.U8(static_cast<uint8_t>(upgrades.GetLowest())).U8(static_cast<uint8_t>(upgrades.GetHighest()));
    // Pages count from 1 here but from 0 in the request.
    request.I64(prices.GetLowest()).I64(prices.GetHighest()).I16(sortOrder).I32(page - 1);
    return request.U8(options[0]).U8(options[1]);
}

bool AuctionSearchCriteria::IsSameSearch(const AuctionSearchCriteria& other) const
{
    // The page is left out like the sort order, so turning pages stays within the same search.
    return category == other.category && name == other.name && upgrades == other.upgrades &&
           prices == other.prices && options == other.options;
}

void AddAuctionCategories(CJ8UITree& tree)
{
    std::vector<UITreeNode*> nodes;
    int32_t id = 0;
    for (const Group& group : kGroups)
        nodes.push_back(&tree.AddNode(nullptr, GetUIString(group.text), id++));
    // The second pass starts only when all groups have their numbers, so the first subgroup gets
    // 13.
    for (size_t i = 0; i < nodes.size(); ++i)
        for (const int32_t text : kGroups[i].subgroups)
            tree.AddNode(nodes[i], GetUIString(text), id++, kSubgroupColour);
}
