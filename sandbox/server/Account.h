#pragma once

#include "sandbox/server/Place.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace stand_in
{

struct Visit;

// Ids of the sample's item table.
namespace sample_item
{
inline constexpr int32_t kSword = 1001;
inline constexpr int32_t kBow = 1004;
inline constexpr int32_t kFan = 1005;
inline constexpr int32_t kTwinBlades = 1006;
inline constexpr int32_t kClaw = 1007;
inline constexpr int32_t kJerkin = 2001;
inline constexpr int32_t kPotion = 3001;
inline constexpr int32_t kManaPotion = 3002;
inline constexpr int32_t kPelt = 4001;
inline constexpr int32_t kFox = 6001;
inline constexpr int32_t kSnowWolf = 6002;
inline constexpr int32_t kFeatherStep = 7302;  // the art of movement: without it nobody can run
}  // namespace sample_item

// Who is in one camp is at peace, but for the two of a duel.
inline constexpr int32_t kPlayersCamp = 1;
inline constexpr int32_t kDuelCamp = 2;

struct Item
{
    bool operator==(const Item&) const = default;

    int32_t id = 0;
    uint16_t count = 1;
    uint8_t state = 0;
    std::array<uint8_t, 30> options{};
    int32_t look = 0;  // the item whose look it wears
};

inline constexpr uint8_t kPetLevel = 10;
inline constexpr uint16_t kPetDamage = 8;
inline constexpr size_t kFirstPetNameByte = 16;  // of a pet's options
// Well fed, and fond of its owner: these are the two bytes of the count.
inline const Item kTameFox{sample_item::kFox, 80 << 8 | 100, 0, {150, 0, 47}};

// What a blow does lies between the two.
struct Damage
{
    int32_t Average() const { return (least + most) / 2; }

    int32_t least = 0;
    int32_t most = 0;
};

struct Skill
{
    int32_t id = 0;
    uint8_t level = 0;
};

struct Technique
{
    int32_t id = 0;
    std::array<uint8_t, 3> points{};
    std::array<Skill, 24> skills{};
};

// With all its skills, of which none has a level yet.
Technique TechniqueOf(int32_t id);

// The willow sword, with its first skills.
inline constexpr Technique kWillowSword{7001, {}, {{{7101, 2}, {7102, 1}, {7103, 1}, {7104, 1}, {7105, 1}}}};

// A day to keep in mind.
struct Day
{
    uint8_t month = 1;
    uint8_t day = 1;
    std::string name{};
};

struct GuildMember
{
    int32_t id = 0;
    std::string name{};
    int32_t level = 1;
    uint8_t position = 1;
    bool online = false;
    int64_t donated = 0;
    std::string memo{};
};

struct Guild
{
    static constexpr uint8_t kLeader = 5;

    int32_t id = 0;
    std::string name{};
    std::array<uint8_t, 16 * 16 * 3> mark{};  // blue, green, red; the bottom row first
    int32_t power = 0;
    int64_t funds = 0;
    std::vector<GuildMember> members{};
    std::map<uint16_t, Item> storehouse{};
};

struct House
{
    int32_t id = 0;
    int32_t tableId = 1;
    Place place{};
    float yaw = 0;
    bool open = true;  // to visitors
};

struct Letter
{
    int32_t id = 0;
    std::string sender{};
    std::string title{};
    std::string text{};
    int64_t money = 0;
    std::vector<Item> items{};
    bool read = false;
};

// A friend, or somebody whom the character has blocked.
struct Acquaintance
{
    int32_t id = 0;
    std::string name{};
    bool blocked = false;
    std::string memo{};
};

// Of a master and the disciples. Sora is the master, if the character is not.
struct MasterGroup
{
    bool isMaster = true;
    bool hasSora = false;     // among the disciples
    bool extraPlace = false;  // for one disciple more
};

// What the character offers at the auction house.
struct Sale
{
    int32_t id = 0;
    Item item{};
    int64_t price = 0;
    bool sold = false;
};

struct Quest
{
    static constexpr uint8_t kOpen = 0;  // for whoever asks; the player's book does not list it
    static constexpr uint8_t kRunning = 1;
    static constexpr uint8_t kDone = 2;

    uint8_t state = kOpen;
    std::array<int32_t, 10> values{};  // for the quest's script
};

// What the stand-in keeps of a character from one connection to the next.
struct Character
{
    static constexpr uint16_t kWeaponSlot = 3;
    static constexpr uint16_t kSecondWeaponSlot = 4;
    static constexpr uint16_t kPetSlot = 10;
    static constexpr uint16_t kFirstBagSlot = 11;
    static constexpr uint16_t kLastBagSlot = 66;
    static constexpr uint16_t kFirstStoredSlot = 67;
    static constexpr uint16_t kLastStoredSlot = 306;
    static constexpr uint16_t kFirstSecondTabSlot = 341;
    static constexpr uint16_t kLastSecondTabSlot = 396;
    static constexpr uint8_t kMovementArt = 8;  // the code of its place
    static constexpr size_t kStrength = 0;      // of the six stats
    static constexpr size_t kVitality = 2;
    static constexpr size_t kSpirit = 3;
    static constexpr int32_t kFullFury = 200;
    static constexpr int32_t kFullPotency = 6'000'000;
    static constexpr int32_t kRestedPotency = kFullPotency * 3 / 10;

    // Gear, the pet and costumes, which everybody sees.
    static bool IsSeen(uint16_t slot) { return slot < kFirstBagSlot || (slot >= 307 && slot <= 311); }

    // These follow from the level, the raised stats, the inner arts and what is worn.
    int32_t MaxHp() const;
    int32_t MaxMp() const;
    Damage Attack() const;
    int32_t Defence() const;
    float Reach() const;
    // A mount that is out carries its owner, faster than anybody runs.
    std::optional<float> RidingSpeed() const;
    float RunSpeed() const;
    // One of the six, and what gear adds to it.
    int32_t Stat(size_t index) const { return 20 + 2 * level + raisedStats.at(index); }
    int32_t StatOfGear(size_t index) const;
    // What the worn items and their sets promise, with stones and options, in that column of the item table.
    int32_t OfGear(std::string_view column) const;
    // Gear, costumes and charms, and jewels, by slot; of the weapons the one in hand.
    std::map<uint16_t, Item> WornItems() const;
    int32_t Hp() const { return MaxHp() - hpLost; }
    int32_t Mp() const { return MaxMp() - mpLost; }
    // Whoever is pays more for some things.
    bool IsPromoted() const { return classCode >= 60; }
    // Each of the classes from 50 on has its first promotion ten further on.
    void Promote();
    // Experience is never reset. This is the rule of tb_ExpTable, by which the client fills its bar.
    int64_t NextLevelExperience() const { return int64_t{100} * level * level; }
    int64_t LastLevelExperience() const { return int64_t{100} * (level - 1) * (level - 1); }
    // Fighting heats the body; sitting down and going home cool it.
    void GainPotency(int32_t amount) { potency = std::min(potency + amount, kFullPotency); }
    // No further: who has none left cannot hunt by itself.
    void CoolDown() { potency = std::min(potency, kRestedPotency); }

    int32_t id = 0;
    std::string name{};
    uint8_t classCode = 0;
    uint8_t job = 2;  // an apprentice
    int32_t level = 1;
    uint8_t zone = 2;
    int8_t scaleStep = 0;
    int32_t headId = 0;
    int32_t faceId = 0;
    uint8_t weaponSlot = kWeaponSlot;
    uint8_t shownCostumes = 0x1F;  // a bit for each; the client ticks them
    bool showsHat = true;
    bool showsMask = true;
    int32_t camp = kPlayersCamp;
    std::map<uint16_t, Item> items{};      // by slot; 0 to 10 are worn
    bool petIsAway = false;                // until its owner calls it
    std::optional<double> deletionTime{};  // on the server's clock

    Place place{250, 230};
    // Where it last stood in the open land, which houses, dungeons and wars lead back to.
    uint8_t landOutside = 2;
    Place placeOutside{250, 230};
    int32_t hpLost = 0;
    int32_t mpLost = 0;
    int64_t experience = 0;
    int64_t money = 0;
    uint8_t premium = 0;       // a row of tb_premiumability: better prices
    int32_t gems = 20000;      // for the cash shop
    int32_t feastCaps = 7;     // that the cash shop has left for it
    std::vector<Item> sold{};  // to the merchant, who gives it back
    int32_t potency = 0;
    int32_t fury = 0;
    std::array<Technique, 7> techniques{kWillowSword};
    std::map<uint8_t, Skill> arts{};  // by the codes of their places
    int32_t skillPoints = 0;
    uint32_t huntingSeconds = 0;               // that it may hunt by itself
    std::array<uint16_t, 2> statPoints{5, 0};  // for the first three stats, and for the others
    std::array<uint16_t, 6> raisedStats{};
    std::array<uint8_t, 40 * 7> quickSlots{};  // as the client sent them

    int64_t storedMoney = 0;  // in its own storehouse
    bool storehouseExtended = false;
    bool secondTabOpen = false;
    std::string storehousePassword{};  // as it travels, like the next; empty while there is none
    std::string lockPassword{};
    std::vector<Item> basket{};     // what was thrown away last
    std::vector<uint8_t> charms{};  // their kinds
    uint8_t charm = 0;              // the one that works

    std::array<int32_t, 2> killerSearches{0, 1};  // each raises the fee of the next

    uint8_t gameMasterMode = 0;
    std::optional<Guild> guild{};
    std::map<uint8_t, Day> days{{1, {3, 14}}, {2, {12, 24, "Sora's birthday"}}};
    std::optional<House> house{};
    std::optional<bool> soraLeads{};  // the party with her, when there is one
    std::optional<MasterGroup> masterGroup{};
    std::vector<Letter> letters{};
    std::vector<Acquaintance> acquaintances{};
    std::vector<Sale> sales{};
    bool feasting = false;       // with half as much experience again
    std::set<int32_t> prizes{};  // won at the feast, and not fetched yet
    std::map<int32_t, Quest> quests{{1, {}}, {2, {}}};
    std::multimap<double, std::function<void(Visit&)>> deadlines{};  // by the server's clock
};

// With the weapon of its class, the first skill for it, and something to begin with.
Character Newcomer(uint8_t classCode);

// For whatever a beginner may not do yet: of a high level, promoted and rich, a game master, the owner of a
// house, and the leader of a guild.
Character Veteran();

// The sample account, as both game servers see it.
struct Account
{
    static constexpr uint8_t kSlotCount = 6;

    // With one character and no faction.
    static Account Sample();

    // Into the first free slot; false when there is none.
    bool Add(Character character);
    // Null when no character has this id, or name.
    Character* Find(int32_t id);
    Character* Find(std::string_view name);

    uint8_t faction = 0;
    std::map<uint8_t, Character> characters;  // by their slot in the list
    int32_t lastCharacterId = 0;
};

}  // namespace stand_in
