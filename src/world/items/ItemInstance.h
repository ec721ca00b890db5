#pragma once

#include "base/ByteReader.h"

#include <array>
#include <cstdint>

enum class ItemState : uint8_t
{
    Plain = 0,
    Sealed = 1,   // cannot be used or picked up
    Running = 3,  // its period or cool-down runs
    Locked = 4,   // by the item lock
    Started = 5,  // bound to its owner; keeps its remaining time
    QuickLocked = 7,
    Filled = 8,  // a bottle that takes no more
};

// Codes of ItemInstance::grade and ItemTableRow::nameGrade.
namespace item_grade
{
inline constexpr uint8_t kNotStorable = 160;
inline constexpr uint8_t kNoSockets = 161;  // the option bytes do not count as items set into it
inline constexpr uint8_t kFine = 162;
inline constexpr uint8_t kSuperior = 163;
inline constexpr uint8_t kRare = 164;
inline constexpr uint8_t kPrecious = 165;
inline constexpr uint8_t kHeroic = 166;
inline constexpr uint8_t kLegendary = 167;
}  // namespace item_grade

enum class DropKind : uint8_t
{
    None = 0,
    Item = 1,
    Money = 2,
};

// What a request to move something in the guild storage says first.
namespace storage_move
{
inline constexpr uint8_t kFromBag = 1;
inline constexpr uint8_t kToBag = 2;
inline constexpr uint8_t kWithin = 3;
}  // namespace storage_move

enum class ItemForm
{
    Long,
    Short,  // without the state
};

using ItemOptions = std::array<uint8_t, 30>;

// One stack of one item, wherever it is. Its holder looks the row of the item table up by `itemId`.
struct ItemInstance
{
    static constexpr int32_t kMoneyPileId = 99'999'999;
    static constexpr size_t kLongFormSize = 44;

    uint16_t dropId = 0;  // of something that lies in the world
    int32_t itemId = 0;   // a skill's id in a skill icon
    ItemState state = ItemState::Plain;
    uint8_t grade = 0;   // a pet's level
    uint16_t count = 0;  // minutes left, for a running cool-down item
    uint16_t slot = 0;
    ItemOptions options{};     // ids of the items set into it; also an appraisal, a charge or a pet's values
    int32_t appearanceId = 0;  // the costume applied to it
    float posX = 0;
    float posZ = 0;
    float posY = 0;
    DropKind dropKind = DropKind::None;
    int64_t price = 0;     // or the amount of a pile of money
    uint16_t toSlot = 0;   // where it is to go, or the cell that a window gave it
    uint16_t toSlot2 = 0;  // a third slot, for requests that join items
    uint8_t reqFlag = 0;   // in a use request: 1 ends the use of a running item
    int32_t remainTime = 0;
    uint16_t needCount = 0;  // shown as "count/needCount"

    bool operator==(const ItemInstance&) const = default;

    void Clear() { *this = {}; }
    // Fills the fields that the wire carries and leaves the others.
    void Read(ByteReader& in, ItemForm form = ItemForm::Long);
    // The report of an item or a pile of money that lies in the world.
    void ReadDropped(ByteReader& in, ItemForm form = ItemForm::Short);

    // The number that is stored in the option bytes from `index` on; 0 when it would not fit.
    uint16_t OptionU16(size_t index) const;
    uint32_t OptionU32(size_t index) const;
    bool IsLocked() const { return state == ItemState::Locked || state == ItemState::QuickLocked; }
    // A copy that is bound for another slot.
    ItemInstance Towards(int target) const;
};

// Two items that change places.
struct ItemSwap
{
    enum class Kind : uint8_t
    {
        Drag = 0,
        Equip = 1,
    };

    struct Side
    {
        int32_t itemId = 0;
        uint16_t from = 0;
        uint16_t to = 0;
    };

    Kind kind = Kind::Drag;
    Side a;
    Side b;

    static ItemSwap Of(Kind kind, const ItemInstance& a, const ItemInstance& b)
    {
        return {kind, {a.itemId, a.slot, b.slot}, {b.itemId, b.slot, a.slot}};
    }
};
