#pragma once

#include "packets/LearnedRecords.h"
#include "world/characters/Appearance.h"
#include "world/items/ItemInstance.h"
#include "world/quests/MsInfo.h"

struct MyStatus;

// All that the server tells of the local player as it enters the world. The spans lie in the packet.
struct OwnCharacter
{
    struct RunningQuest
    {
        int32_t id = 0;
        QuestKind kind = QuestKind::None;
        QuestValues values{};
    };

    enum class Verdict
    {
        Whole,
        Damaged,  // the reader has failed
        Invalid,  // there can be no such character
    };

    Verdict Read(ByteReader& in);

    CharacterInfo info;
    uint8_t pkMode = 0;
    bool meditating = false;
    uint8_t exitMode = 0;
    uint8_t premiumAbility = 0;

    bool secondInventoryExtended = false;
    std::string secondInventoryText;
    std::string lockCode;
    ByteSpan secondTab;
    std::vector<ItemInstance> bag;  // with the equipment
    std::vector<ItemInstance> otherItems;
    ByteSpan lootingSlots;

    uint16_t artLevels = 0;
    uint8_t techniqueLock = 0;
    LearnedRecords learned;

    ByteSpan questKinds;  // by quest id
    std::vector<RunningQuest> runningQuests;
};

// A character with any other name cannot be played.
bool IsCharacterName(std::string_view name);
// A negative total is senseless.
int64_t ReadExperience(ByteReader& in);
// Six pairs of a base value and a total.
void ReadAttributes(ByteReader& in, std::array<int32_t, 6>& totals, std::array<int16_t, 6>& bonuses);
// What the server works out from attributes, equipment and buffs, as far as it tells it of others too.
void ReadFigures(ByteReader& in, MyStatus& status);
