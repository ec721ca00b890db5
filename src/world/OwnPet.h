#pragma once

#include "data/rows/Growth.h"
#include "world/PlayerData.h"
#include "world/items/ItemInstance.h"

struct PetTableRow;

// What the owner has told a fighter pet to do.
enum class PetMode : uint8_t
{
    Defend = 0,  // fights whoever attacks its owner or itself
    Assist = 1,  // fights its owner's target, and nobody else
    Hunt = 2,    // defends, and looks for enemies too
    Follow = 3,  // never fights
};

// Which orders the pets' bar offers.
enum class PetBarMode : uint8_t
{
    Basic = 0,
    Full = 1,  // to a second pet too
    Hidden = 2,
};

// What the local player's pet adds and may do. Its body is in g_pPetMgr.
struct OwnPet
{
    // What its item keeps in its option bytes. Its health and mana are those of its body, once it is out.
    static int HealthOf(const ItemInstance& item) { return item.OptionU16(0); }
    static int ManaOf(const ItemInstance& item) { return item.OptionU16(2); }
    static uint32_t ExperienceOf(const ItemInstance& item) { return item.OptionU32(4); }
    // Empty unless its owner has named it.
    static std::string NameOf(const ItemInstance& item);
    // And in the two bytes of its count; there can be so much of either.
    static constexpr int kFullCare = 100;
    static int FoodOf(const ItemInstance& item) { return item.count & 0xFF; }
    static int LoyaltyOf(const ItemInstance& item) { return item.count >> 8; }

    bool IsLooting() const { return isLooter || mayLoot; }

    bool isOut = false;
    // Of the first two pets, as the server has agreed. They outlast the pets' bodies.
    std::array<std::optional<PetMode>, 2> orders{};
    // What its equipment adds to its health, mana, least and greatest attack, defence and skill defence.
    std::array<int32_t, 6> equipBonus{};
    std::array<bool, 7> slotFlags{};
    PetBarMode barMode = PetBarMode::Hidden;

    bool isLooter = false;  // by its kind
    bool mayLoot = false;   // by the server's leave

    bool levelGapExempt = false;  // by a charm: it fights at its full level, however far above its owner
};
inline OwnPet g_OwnPet = PlayerFact(&g_OwnPet);

// Of a pet in its item. Goods and prizes have no level of their own yet, but that of their kind.
int GetPetLevel(const ItemInstance& item, const PetTableRow& row);
// What a value has come to, or what it comes to if the pet keeps only a share of its base.
int32_t GrowPetValue(const Growth<uint16_t>& value, int levelsGrown, float keptBase = 1);

// A pet's health or mana, wherever it is shown.
struct PetGauge
{
    enum Kind
    {
        kHealth,
        kMana,
    };

    // That of the player's pet is its body's while it is out.
    static PetGauge Of(const ItemInstance& pet, Kind kind);

    bool operator==(const PetGauge&) const = default;

    int32_t now = 0;
    int32_t most = 0;
};
