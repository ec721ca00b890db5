#pragma once

#include "packets/WireRecords.h"
#include "windows/items/ItemSlots.h"

#include <string>

// One character of the account, as the list tells of it.
struct CharSelectInfo
{
    static constexpr uint8_t kSlotCount = 6;

    enum class TaxState : uint8_t
    {
        Paid = 0,
        Due = 1,
        Overdue = 2,
    };

    uint8_t slot = 0;
    int32_t id = 0;
    std::string name{};
    uint8_t classCode = 0;
    uint8_t job = 0;
    int32_t level = 0;
    uint8_t zone = 0;
    uint8_t weaponSlot = 0;
    uint8_t look = 0;
    std::array<int32_t, 2> lookItems{};  // head and face
    int32_t deleteSeconds = 0;           // until a pending deletion is carried out
    std::array<WornItem, item_slot::kEquipment.Count()> equipment{};
    int32_t houseNpc = 0;
    TaxState taxState = TaxState::Paid;
    int32_t infectionId = 0;  // the buff that gives it another shape

    bool IsBeingDeleted() const { return deleteSeconds != 0; }
};

struct CharacterList
{
    // What follows the result. A record with a senseless or repeated slot is logged and left out.
    static CharacterList Read(ByteReader& in);

    bool factionChosen = false;
    uint8_t faction = 0;
    uint8_t count = 0;  // as announced; with too many, none is read
    std::vector<CharSelectInfo> characters;
    bool brokenOff = false;  // at a character that is in no zone
};
