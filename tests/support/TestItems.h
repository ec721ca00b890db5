/*
 * Names the ids of items in the sample data and builds item instances from plain ints, so that a
 * test can fill a slot in one call.
 */
#pragma once

#include "world/items/ItemInstance.h"

// The sample installation's items.
namespace sample_item
{
inline constexpr int32_t kRuby = 1;
inline constexpr int32_t kJade = 2;
inline constexpr int32_t kSword = 1001;
inline constexpr int32_t kSabre = 1002;
inline constexpr int32_t kSpear = 1003;
inline constexpr int32_t kJerkin = 2001;
inline constexpr int32_t kRing = 2301;
inline constexpr int32_t kPotion = 3001;
inline constexpr int32_t kTonic = 3003;
inline constexpr int32_t kReturnScroll = 3004;
inline constexpr int32_t kPelt = 4001;
inline constexpr int32_t kCharm = 5001;
inline constexpr int32_t kBorrowedSabre = 5002;
inline constexpr int32_t kKey = 5003;
inline constexpr int32_t kFox = 6001;
inline constexpr int32_t kSnowWolf = 6002;  // can be ridden
inline constexpr int32_t kNotes = 7009;     // a book
}  // namespace sample_item

// Count and slot are narrowed to 16 bits without a check, so both must lie in 0 to 65535: a slot
// of -1 would become 65535.
inline ItemInstance ItemAt(int slot, int32_t itemId, int count = 1, ItemState state = ItemState::Plain)
{
    return {.itemId = itemId,
            .state = state,
            .count = static_cast<uint16_t>(count),
            .slot = static_cast<uint16_t>(slot)};
}
