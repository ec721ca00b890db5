#pragma once

#include "packets/WireRecords.h"
#include "world/items/ItemSlots.h"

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

    uint8_t bySlot = 0;
    int32_t iCharID = 0;
    std::string szName{};
    uint8_t byClass = 0;
    uint8_t byJob = 0;
    int32_t iLevel = 0;
    uint8_t byZone = 0;
    uint8_t byWeaponSlot = 0;
    uint8_t byScaleStep = 0;  // signed
    int32_t iHeadId = 0;
    int32_t iFaceId = 0;
    int32_t iDeleteSeconds = 0;  // until a pending deletion is carried out
    std::array<WornItem, item_slot::kEquipment.Count()> equipment{};
    int32_t iHouseNpc = 0;
    TaxState byTaxState = TaxState::Paid;
    int32_t iInfectionID = 0;  // the buff that gives it another shape

    bool IsBeingDeleted() const { return iDeleteSeconds != 0; }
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
