#pragma once

#include <cstdint>

// Runs of fields in the records of characters, in the order in which they travel. The stand-in leaves what it
// has no rule for as it stands here.
namespace stand_in
{

inline constexpr int32_t kGuildless = -1;
inline constexpr uint8_t kLanded = 1;  // of a blow that is not guarded
inline constexpr uint16_t kNormalAttackSpeed = 1000;
inline constexpr uint8_t kFirstWeaponSlot = 3;

#pragma pack(push, 1)

// A service that ends on a day.
struct TimedService
{
    uint8_t on = 0;
    char until[20] = {};
};

struct Element
{
    uint16_t attack = 0;
    uint16_t defence = 0;
    uint8_t unknown = 0;
};

struct FightFigures
{
    uint16_t leastAttack = 0;
    uint16_t mostAttack = 0;
    int32_t defences[3] = {};
    int32_t mostSkillAttack = 0;
    int32_t leastSkillAttack = 0;
    int32_t skillDefence = 0;
    uint16_t accuracy = 0;
    uint16_t evasion = 0;
    uint16_t unknown = 0;
    Element poison;
    Element frost;
    Element fire;
    int32_t againstPlayers[4] = {};  // both attacks, both defences
};

// The player's own record, from the gauges to the money.
struct OwnState
{
    int32_t hp = 0;
    int32_t maxHp = 0;
    int32_t mp = 0;
    int32_t maxMp = 0;
    int32_t extraHp = 0;
    uint8_t buffCount = 0;
    uint8_t weaponSlot = kFirstWeaponSlot;
    uint8_t strikesAnybody = 0;
    uint8_t shownCostumes = 0;
    uint8_t showsHat = 1;
    uint8_t showsMask = 1;
    int8_t scaleStep = 0;
    int32_t headId = 0;
    int32_t faceId = 0;
    uint8_t skillsLocked = 0;
    uint8_t rank = 0;
    uint8_t meditation = 0;
    uint8_t classOfTitle = 0;
    int64_t money = 0;
    int64_t storedMoney = 0;
    uint8_t wayOfLeaving = 2;  // without waiting for the server to hang up
    TimedService longerStorehouse;
    char bagPassword[20] = {};
    TimedService secondBag;
};

// What follows the figures when they have changed.
struct OwnBonuses
{
    float skillReach = 0;
    uint8_t charm = 0;
    uint16_t premiumKind = 0;
    char premiumTexts[2][20] = {};
    uint8_t state = 0;
    int32_t size = 0;
    uint8_t sizePercent = 0;
    uint8_t premium = 0;
    int32_t leastSkillDamage = 0;  // in addition
    int32_t mostSkillDamage = 0;
    int32_t skillRate = 100;
    float skillFactors[2] = {1, 1};
    uint16_t armour = 0;
};

// Another player's record, between the name and the places.
struct PlayerRank
{
    int32_t level = 1;
    uint8_t classCode = 0;
    uint8_t job = 1;
    int8_t scaleStep = 0;
    uint8_t gameMasterMode = 0;
    int32_t potency = 0;
    uint8_t gait = 1;
};

// The same record, between the places and the items.
struct PlayerLook
{
    float speed = 0;
    int16_t facing = 0;
    int32_t standing = 0;
    int32_t fury = 0;
    int32_t hp = 0;
    int32_t extraHp = 0;
    uint8_t buffCount = 0;
    uint8_t weaponSlot = kFirstWeaponSlot;
    uint16_t attackSpeed = kNormalAttackSpeed;
    uint8_t inFightingStance = 0;
    uint8_t meditates = 0;
    uint8_t effectOfArrival = 0;
    uint8_t shownCostumes = 0;
    int32_t shapeOfNpc = 0;
    int32_t rank = 0;
    uint8_t classOfTitle = 0;
    int32_t guild = kGuildless;
    int32_t guildMark = 0;
    uint8_t faction = 0;
    int32_t size = 0;
    uint8_t sizePercent = 0;
    int32_t effectOfGameMaster = 0;
};

// The end of that record.
struct PlayerPastime
{
    uint8_t atBoardGame = 0;
    uint8_t sideOfBoard = 0;
    uint8_t huntsByItself = 0;
};

// The record of an NPC, a monster or a pet, after the places.
struct CreatureLook
{
    float speed = 0;
    int16_t facing = 0;
    uint8_t buffCount = 0;
    uint16_t attackSpeed = kNormalAttackSpeed;
    int32_t shapeOfNpc = 0;
    uint8_t itemCount = 0;
};

// What a hit brings besides the loss.
struct HitEffects
{
    uint8_t buffCount = 0;
    uint32_t effects = 0;
    uint8_t critical = 0;
    uint8_t kind = 0;
};

// And besides, when a player is hit.
struct PlayersGauges
{
    int32_t potency = 0;
    int32_t extraHp = 0;
    int32_t extraMp = 0;
};

// What the fallen may do.
struct WaysBack
{
    uint8_t hasFeather = 0;
    uint8_t seconds = 0;
    uint8_t mode = 0;
};

// Whom a blow strikes, and how that looks.
struct Struck
{
    uint16_t target = 0;
    uint8_t clip = 0;
    uint8_t reaction = 0;
    uint8_t landed = kLanded;
    uint8_t unknown = 0;
};

// A worn item in the list of characters.
struct ListedItem
{
    int32_t id = 0;
    uint8_t grade = 0;
    uint16_t count = 0;
    uint16_t slot = 0;
    uint8_t upgrades = 0;
    int32_t look = 0;
    uint8_t unknown[8] = {};
};

#pragma pack(pop)

}  // namespace stand_in
