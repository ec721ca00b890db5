#pragma once

#include <array>
#include <cstdint>

// Slot ids from `first` to `last`, both included:  for (const int slot : item_slot::kQuickStrip)
struct SlotRange
{
    struct Iterator
    {
        int slot;

        constexpr int operator*() const { return slot; }
        constexpr void operator++() { ++slot; }
        constexpr bool operator==(const Iterator&) const = default;
    };

    int first;
    int last;

    constexpr bool Holds(int slot) const { return slot >= first && slot <= last; }
    constexpr int Count() const { return last - first + 1; }
    constexpr Iterator begin() const { return {first}; }
    constexpr Iterator end() const { return {last < first ? first : last + 1}; }
};

// The slots of the local player. ItemTableRow::equipPos uses the same numbers.
namespace item_slot
{
inline constexpr int kCount = 402;
inline constexpr int kNone = -1;
inline constexpr uint16_t kOfEmptyIcon = 0xFFFF;

inline constexpr int kHead = 0;
inline constexpr int kFace = 1;
inline constexpr int kClothes = 2;
inline constexpr int kWeapon = 3;
inline constexpr int kSecondWeapon = 4;
inline constexpr int kBoots = 9;
inline constexpr int kPet = 10;

inline constexpr SlotRange kEquipment{0, 10};
inline constexpr SlotRange kGear{0, 9};  // the equipment without the pet
inline constexpr SlotRange kWeapons{3, 4};
inline constexpr SlotRange kJewellery{5, 8};
inline constexpr SlotRange kFirstTab{11, 66};
inline constexpr SlotRange kSecondInventory{67, 306};
inline constexpr SlotRange kSecondInventoryExtension{187, 306};
inline constexpr SlotRange kExtraEquipment{307, 326};  // holds the next three, and some unused slots
inline constexpr SlotRange kCostume{307, 311};
inline constexpr SlotRange kCharms{312, 315};
inline constexpr SlotRange kPetEquipment{317, 319};
inline constexpr int kUnused = 316;
inline constexpr SlotRange kQuickStrip{327, 340};
inline constexpr SlotRange kSecondTab{341, 396};
inline constexpr SlotRange kJewels{397, 401};

// The guild storage counts on its own.
inline constexpr SlotRange kStorage{0, 479};

// Both tabs of the bag, in the order in which they are searched.
inline constexpr auto kBag = [] {
    std::array<int, kFirstTab.Count() + kSecondTab.Count()> slots{};
    size_t next = 0;
    for (const SlotRange& tab : {kFirstTab, kSecondTab})
        for (const int slot : tab)
            slots[next++] = slot;
    return slots;
}();

constexpr bool IsInBag(int slot)
{
    return kFirstTab.Holds(slot) || kSecondTab.Holds(slot);
}

// The equipment slot that a costume covers. Any other slot gives itself.
constexpr int GetCoveredSlot(int slot)
{
    constexpr std::array kCovered{kHead, kFace, kClothes, kBoots, kClothes};
    return kCostume.Holds(slot) ? kCovered[static_cast<size_t>(slot - kCostume.first)] : slot;
}

// Whether an item in this slot is worn.
constexpr bool IsWorn(int slot)
{
    return kEquipment.Holds(slot) || kExtraEquipment.Holds(slot) || kJewels.Holds(slot);
}

// The same without the pet's equipment and the unused slots after it.
constexpr bool IsWornByPlayer(int slot)
{
    return IsWorn(slot) && !SlotRange{kPetEquipment.first, kExtraEquipment.last}.Holds(slot);
}
}  // namespace item_slot

// Values of ItemTableRow::equipPos that name no slot.
namespace equip_pos
{
inline constexpr int kNone = -1;
inline constexpr int kStack = 11;
inline constexpr int kCounter = 12;  // its count is a charge

constexpr bool IsStackable(int position)
{
    return position == kStack || position == 14 || (position >= 17 && position <= 19);
}

// Gear of any sort, of which a slot holds one piece whatever its count says.
constexpr bool IsGear(int position)
{
    using namespace item_slot;
    return kGear.Holds(position) || kCostume.Holds(position) || kCharms.Holds(position) ||
           kPetEquipment.Holds(position) || kJewels.Holds(position);
}
}  // namespace equip_pos
