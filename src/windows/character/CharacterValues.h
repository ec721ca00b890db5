#pragma once

#include <array>
#include <cstdint>
#include <string>

class CJ8UIString;
class StatGroups;
struct ItemInstance;
struct MyStatus;

// What the character windows show of a character, the local player or another.
struct CharacterValues
{
    struct Range
    {
        uint32_t low = 0;
        uint32_t high = 0;

        uint32_t Average() const { return static_cast<uint32_t>((uint64_t{low} + high) / 2); }
        bool operator==(const Range&) const = default;
    };

    static constexpr int kNoWeaponPercent = -1;

    static CharacterValues OfMyPlayer();

    void TakeStatus(const MyStatus& status);
    // Null for empty hands.
    void TakeWeapon(const ItemInstance* weapon);
    uint32_t Defence() const;
    bool operator==(const CharacterValues&) const = default;

    std::string name;
    int level = 0;
    int classCode = 0;
    int job = 1;
    int pkState = 10000;
    uint8_t titleClass = 0;

    std::array<int32_t, 2> health{};  // now, and at most
    std::array<int32_t, 2> mana{};
    int32_t vigour = 0;
    uint16_t attackSpeed = 0;  // thousandths
    int32_t standing = 0;

    std::array<int32_t, 2> statPoints{};
    std::array<int32_t, 6> attributes{};  // with the bonuses
    std::array<int32_t, 6> bonuses{};

    Range attack;
    Range skillAttack;
    std::array<uint32_t, 3> defences{};
    int32_t skillDefence = 0;
    int16_t accuracy = 0;
    uint16_t evasion = 0;
    float armourPercent = 0;
    int weaponPercent = kNoWeaponPercent;
    std::array<int32_t, 6> elements{};        // three attacks, three defences
    std::array<int32_t, 4> againstPlayers{};  // what is added to the two attacks, and both defences in full
};

// The lines above the groups.
struct CharacterTitles
{
    CJ8UIString* rank;
    CJ8UIString* name;
    CJ8UIString* level;
    CJ8UIString* className;
};

void ShowValues(const CharacterValues& values, const CharacterTitles& titles, const StatGroups& groups);
