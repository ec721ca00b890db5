#pragma once

#include "base/Math.h"
#include "data/BuffEntry.h"
#include "world/characters/EntityTypes.h"

#include <array>
#include <string>
#include <vector>

// The records that carry a character from its packet to the class that builds it.

constexpr int16_t kAnyFacing = -1;
constexpr uint16_t kNormalAttackSpeed = 1000;
constexpr int32_t kNoGuild = -1;

// An NPC, a pet or a companion.
struct AppearInfo
{
    uint16_t sid = 0;
    int32_t tid = 0;  // in the NPC table or the pet table
    int32_t hp = 0;
    int32_t mp = 0;
    int32_t maxHp = 0;
    int32_t maxMp = 0;
    MoveMode moveMode = MoveMode::Stopped;
    Vector3 destination{};
    Vector3 position{};
    int16_t facing = kAnyFacing;  // degrees
    float speed = 0;
    int32_t level = 0;
    int32_t camp = kNoCamp;
    std::vector<BuffEntry> buffs{};
    uint16_t attackSpeed = kNormalAttackSpeed;  // thousandths
    std::string ownerName{};
};

enum class LifeCode : uint8_t
{
    Dead = 0,
    Alive = 1,
    Weakened = 2,
    Blinking = 4,
    Killed = 5,
};

// Another player, or a pet in human form.
struct PlayerAppearInfo
{
    uint16_t sid = 0;
    int32_t tid = 0;
    int32_t hp = 0;
    LifeCode lifeCode = LifeCode::Dead;
    int32_t camp = kNoCamp;
    std::string name{};
    int32_t level = 0;
    uint8_t classCode = 0;
    uint8_t job = 0;
    GMMode gmMode = GMMode::None;
    int32_t potency = 0;
    MoveMode moveMode = MoveMode::Stopped;
    Vector3 position{};
    Vector3 destination{};
    int16_t facing = 0;  // degrees, or kAnyFacing
    float speed = 0;
    bool combatStance = false;
    int32_t standing = 0;
    int32_t furyState = 0;
    std::vector<BuffEntry> buffs{};
    uint8_t weaponSlot = 0;
    bool meditating = false;
    uint16_t attackSpeed = 0;  // thousandths
    int32_t guildId = kNoGuild;
    int32_t guildMarkVersion = 0;
    int32_t gmEffect = -1;  // 1: a visible game master shows its effect
    uint8_t faction = 0;
    uint16_t gameId = 0xFFFF;
    int8_t scaleStep = 0;
    int32_t pkState = 0;
    uint8_t titleClass = 0;
};

// What the server tells of a player beyond its body. The client mostly just shows it.
struct PlayerInfo
{
    int32_t standing = 0;
    int32_t zoneId = 0;
    std::array<int32_t, 6> attributes{};  // with their bonuses
    std::array<int32_t, 2> statPoints{};  // to spend on the first three attributes, and on the others
    int64_t nextLevelExperience = 0;
    int32_t potency = 0;
};

// A player in full: the local one, and the previews of the selection screen and the windows.
struct CharacterInfo
{
    uint16_t sid = 0;
    int32_t tid = 0;
    std::string name{};
    uint8_t classCode = 0;
    uint8_t job = 0;
    Vector3 position{};
    int32_t level = 0;
    int32_t furyState = 0;
    PlayerInfo info{};
    std::array<int16_t, 6> attributeBonuses{};
    int32_t techniqueData = 0;
    int64_t experience = 0;
    int64_t money = 0;
    int64_t storedMoney = 0;
    int32_t hp = 0;
    int32_t maxHp = 0;
    int32_t mp = 0;
    int32_t maxMp = 0;
    int32_t extraHp = 0;
    std::vector<BuffEntry> buffs{};
    uint8_t weaponSlot = 0;
    uint8_t costumeMask = 0;
    uint8_t faction = 0;
    int32_t pkState = 0;
    uint8_t titleClass = 0;
    int32_t camp = kNoCamp;
    std::array<bool, 2> showEquip{true, true};  // of equipment slots 0 and 1
    int8_t scaleStep = 0;
    std::array<int32_t, 2> lookItems{};  // what those two slots show otherwise
};

struct HouseInfo
{
    int32_t sid = 0;
    int32_t houseId = 0;
    int32_t tid = 0;
    float yaw = 0;
    Vector3 position{};
    bool openToVisitors = false;
    std::string timeText{};
    std::string ownerName{};
};
