/*
 * Works out what a stall shows of an item: its name with the number of upgrades, how many pieces
 * it counts as, and what percentage is left. The three functions are independent and read only the
 * item and its table row.
 */
#include "windows/items/StallTexts.h"

#include "data/rows/ItemRows.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
constexpr uint8_t kKindCounted = 106;
}  // namespace

std::string FormatStallName(const ItemInstance& item, const ItemTableRow& row)
{
    if (row.kind == item_kind::kPet || row.subKind == item_sub_kind::kWithoutUpgrades ||
        row.equipPos == equip_pos::kCounter)
        return row.name;

    // For sub-kinds 0 and 4 only the first kUsualSocketCount options count as upgrades; for the
    // rest all do.
    const size_t places = row.subKind == 0 || row.subKind == 4 ? kUsualSocketCount : item.options.size();
    // Each option that is not 0 adds one, so three of them give "[+3]" before the name, and none
    // leaves the name bare.
    const auto upgrades = std::ranges::count_if(std::span(item.options).first(places),
                                                [](uint8_t option) { return option != 0; });
    return upgrades > 0 ? fmt::format("[+{}] {}", upgrades, row.name) : row.name;
}

int CountStallPieces(const ItemInstance& item, const ItemTableRow& row)
{
    // Anything else is one piece, even if its count field holds another number.
    return equip_pos::IsStackable(row.equipPos) || row.kind == kKindCounted ? item.count : 1;
}

std::optional<uint64_t> GetStallPercent(const ItemInstance& item, const ItemTableRow& row)
{
    uint64_t left = 0;
    uint64_t whole = 0;
    // For these items the count field holds the time left, not a number of pieces. This case goes
    // before the charged one if both apply.
    if (row.duration > 0 && row.periodType <= item_period::kMinutes)
    {
        left = item.count;
        whole = row.duration;
    }
    else if (KindOf(row.kind).Is(item_trait::kCharged))
    {
        left = item.OptionU32(0);
        whole = row.baseValue;
    }
    // Covers items of neither sort, and keeps a zero in the table from becoming a divisor.
    if (whole == 0)
        return std::nullopt;

    // Only what is whole is shown as 100, and only what is used up as 0.
    const uint64_t percent = left * 100 / whole;
    if (percent == 100 && left != whole)
        return 99;
    // 1 left of 300 divides down to 0 and is shown as 1.
    return percent == 0 && left != 0 ? 1 : percent;
}
