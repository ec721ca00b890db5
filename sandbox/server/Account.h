#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace stand_in
{

struct Item
{
    int32_t id = 0;
    uint16_t count = 1;
};

// What the stand-in keeps of a character from one connection to the next.
struct Character
{
    int32_t id = 0;
    std::string name{};
    uint8_t classCode = 0;
    uint8_t job = 1;
    int32_t level = 1;
    uint8_t zone = 2;
    int8_t scaleStep = 0;
    int32_t headId = 0;
    int32_t faceId = 0;
    uint8_t weaponSlot = 3;
    std::map<uint16_t, Item> items{};      // by slot; 0 to 10 are worn
    std::optional<double> deletionTime{};  // on the server's clock
};

// The sample account, as both game servers see it.
struct Account
{
    static constexpr uint8_t kSlotCount = 6;

    // With one character and no faction.
    static Account Sample();

    // Null when no character has this id.
    Character* Find(int32_t id);

    uint8_t faction = 0;
    std::map<uint8_t, Character> characters;  // by their slot in the list
    int32_t lastCharacterId = 0;
};

}  // namespace stand_in
