/*
 * Works out a character's fighting and moving figures from its level, raised stats, arts and worn
 * items, and builds the characters that an account holds. None of these figures is stored: each
 * call reads the character and the sample tables again, so a change of gear counts at the next
 * call. What gear gives goes through WornItems and then OfGear, which adds the bonuses of sets.
 * CallingOf serves both Newcomer and Promote, so a class's first weapon and its later group come
 * from one place. Account::Add gives out slots and ids, and Find returns pointers into the
 * account's own map.
 */
#include "sandbox/server/Account.h"

#include "sandbox/server/Goods.h"
#include "sandbox/server/SampleAccount.h"

#include <fmt/format.h>

namespace stand_in
{
namespace
{

constexpr uint8_t kSwordsman = 53;
constexpr int32_t kTopknot = 9000001;
constexpr int32_t kCalmFace = 9000101;

// What a class fights with, the technique for that, and the group that its first promotion leads to.
struct Calling
{
    int32_t weapon;
    int32_t technique;
    // Promote writes this into the character's job.
    uint8_t group;
};

// Only the last digit decides, so a promoted class keeps its calling: 53 and 63 both end in 3 and
// get the sword.
Calling CallingOf(uint8_t classCode)
{
    constexpr uint8_t kSwordDisciple = 11, kBowDisciple = 13, kPalmDisciple = 14;
    switch (classCode % 10)
    {
    case 0:
    case 1: return {sample_item::kClaw, 7006, kPalmDisciple};
    case 2: return {sample_item::kFan, 7004, kPalmDisciple};
    case 6:
    case 7: return {sample_item::kBow, 7003, kBowDisciple};
    case 9: return {sample_item::kTwinBlades, 7005, kSwordDisciple};
    default: return {sample_item::kSword, kWillowSword.id, kSwordDisciple};
    }
}

constexpr int32_t kOfPoint = 5;  // health for one of vitality, mana for one of spirit

// An art promises its base at level 1.
double ExactlyOfArts(const Character& character, std::string_view column)
{
    static const SampleTable arts("tb_ShinkungTable");
    // The sum keeps its fractions, which RunSpeed needs. An art at level 6 adds its base and five
    // times its perLevel; one at level 0 adds nothing.
    double sum = 0;
    for (const auto& [code, art] : character.arts)
        if (art.level > 0)
            sum += arts.Exact(art.id, fmt::format("{}.base", column)) +
                   (art.level - 1) * arts.Exact(art.id, fmt::format("{}.perLevel", column));
    return sum;
}

int32_t OfArts(const Character& character, std::string_view column)
{
    // The fraction is cut off once, from the whole sum: two arts of 1.5 each give 3, not 2.
    return static_cast<int32_t>(ExactlyOfArts(character, column));
}

// The first stage takes two pieces.
int32_t OfSet(int32_t setId, int pieces, std::string_view column)
{
    static const SampleTable sets("tb_ItemSet");
    // An option is itself a row of the item table. Id 0 stands for no option and is not looked up
    // there.
    const auto promise = [&](std::string_view option) {
        const int32_t id = sets.Number(setId, option);
        return id == 0 ? 0 : Items().Number(id, column);
    };
    const int32_t stageCount = sets.Number(setId, "stageCount");
    // With a stageCount of 5, three pieces bring stages 0 and 1, and five pieces bring stages 0 to
    // 3 and the full set's option as well.
    int32_t sum = pieces == stageCount ? promise("fullSetOptionId0") : 0;
    for (int stage = 0; stage < std::min(pieces - 1, stageCount); ++stage)
        sum += promise(fmt::format("stageOptionId{}", stage));
    return sum;
}

}  // namespace

Technique TechniqueOf(int32_t id)
{
    static const SampleTable techniques("tb_UkungTable");
    Technique technique{id};
    for (size_t cell = 0; cell < technique.skills.size(); ++cell)
        technique.skills[cell].id = techniques.Number(id, fmt::format("skillIds{}", cell));
    return technique;
}

int32_t Character::MaxHp() const
{
    return 80 + 10 * level + kOfPoint * raisedStats[kVitality] + OfArts(*this, "v51");
}

int32_t Character::MaxMp() const
{
    return 100 + 5 * level + kOfPoint * raisedStats[kSpirit] + OfArts(*this, "v53");
}

Damage Character::Attack() const
{
    constexpr int32_t kOfFist = 10;
    // This part goes into both bounds, so only the weapon spreads the damage. At level 10 with no
    // raised strength and no gear, both are 20.
    const int32_t own = level + raisedStats[kStrength] + StatOfGear(kStrength);
    const auto weapon = items.find(weaponSlot);
    if (weapon == items.end())
        return {own + kOfFist, own + kOfFist};
    const int32_t weaponId = weapon->second.id;
    return {own + Items().Number(weaponId, "lowStat"), own + Items().Number(weaponId, "highStat")};
}

int32_t Character::Defence() const
{
    // The table divides it into three, which are alike in the sample.
    return OfGear("avgStat0") + OfGear("stats.opt62") + OfArts(*this, "v62");
}

float Character::Reach() const
{
    constexpr float kOfArm = 1.2f, kOfShot = 6;
    const auto weapon = items.find(weaponSlot);
    // 0 stands for an empty hand. A class ending in 2 thus reaches 6 with nothing in hand, but 1.2
    // with a sword.
    const int32_t weaponId = weapon == items.end() ? 0 : weapon->second.id;
    // A mystic also throws with bare hands.
    const bool shoots =
        weaponId == 0 ? classCode % 10 == 2 : weaponId == sample_item::kBow || weaponId == sample_item::kFan;
    return shoots ? kOfShot : kOfArm;
}

std::optional<float> Character::RidingSpeed() const
{
    static const SampleTable pets("tb_PetTable");
    const auto pet = items.find(kPetSlot);
    // The pet must be found before its row is read. Only a pet whose action is 0 can be ridden;
    // for the others the result is empty and RunSpeed falls back on the legs.
    const bool rides = !petIsAway && pet != items.end() && pets.Number(pet->second.id, "action") == 0;
    return rides ? std::optional(static_cast<float>(pets.Exact(pet->second.id, "runSpeed"))) : std::nullopt;
}

float Character::RunSpeed() const
{
    constexpr double kOfLegs = 6.5;
    // A mount's speed replaces that of the legs, so the arts add nothing to it.
    return RidingSpeed().value_or(static_cast<float>(kOfLegs + ExactlyOfArts(*this, "v92")));
}

void Character::Promote()
{
    job = CallingOf(classCode).group;
    // Ten more leaves the last digit alone, so CallingOf still finds the same weapon and
    // technique. A second call would add another ten.
    classCode += 10;
}

int32_t Character::StatOfGear(size_t index) const
{
    constexpr std::array kColumns{"stats.opt29",  "stats.opt30",  "stats.opt31",
                                  "stats.opt379", "stats.opt380", "stats.opt381"};
    // The columns stand in the order of raisedStats. An index of 6 or more throws
    // std::out_of_range.
    return OfGear(kColumns.at(index));
}

int32_t Character::OfGear(std::string_view column) const
{
    int32_t sum = 0;
    std::map<int32_t, int> pieces;  // by their set
    for (const auto& [slot, item] : WornItems())
    {
        sum += PromiseOf(item, column);
        ++pieces[Items().Number(item.id, "setId")];
    }
    // Items without a set were counted under 0, which must go before the sets are looked up.
    pieces.erase(0);
    for (const auto& [setId, count] : pieces)
        sum += OfSet(setId, count, column);
    return sum;
}

std::map<uint16_t, Item> Character::WornItems() const
{
    // The filter works on a copy, so the character's own items stay as they are.
    std::map<uint16_t, Item> worn = items;
    std::erase_if(worn, [this](const auto& entry) {
        const uint16_t slot = entry.first;
        if (slot == kWeaponSlot || slot == kSecondWeaponSlot)
            return slot != weaponSlot;
        // Below the pet's slot everything stays. Above it only 307 to 315 and 397 to 401 do, which
        // leaves out the bag and the storehouse.
        return slot >= kPetSlot && (slot < 307 || slot > 315) && (slot < 397 || slot > 401);
    });
    return worn;
}

Character Newcomer(uint8_t classCode)
{
    const Calling calling = CallingOf(classCode);
    Technique technique = TechniqueOf(calling.technique);
    // TechniqueOf leaves every skill at level 0, so this one is all that a newcomer has learnt.
    technique.skills[0].level = 1;
    return {
        .classCode = classCode,
        .items = {{Character::kWeaponSlot, {calling.weapon}},
                  {Character::kFirstBagSlot, {sample_item::kPotion, 5}},
                  {Character::kFirstBagSlot + 1, {sample_item::kManaPotion, 5}}},
        .money = 500,
        .techniques = {technique},
        .arts = {{Character::kMovementArt, {sample_item::kFeatherStep, 1}}},
        .skillPoints = 10,
    };
}

Account Account::Sample()
{
    Account account;
    // The experience fits the level: level 10 runs from 8100 to 10000. The techniques are not
    // named here, so the default willow sword stays.
    account.Add({
        .name = std::string(sample::kCharacter),
        .classCode = kSwordsman,
        .level = 10,
        .headId = kTopknot,
        .faceId = kCalmFace,
        .items = {{Character::kWeaponSlot, {sample_item::kSword}},
                  {Character::kFirstBagSlot, {sample_item::kPotion, 10}},
                  {Character::kFirstBagSlot + 1, {sample_item::kManaPotion, 10}},
                  {Character::kFirstBagSlot + 2, kTameFox}},
        .experience = 9350,
        .money = 12'000,
        .arts = {{0, {7301, 1}}, {Character::kMovementArt, {sample_item::kFeatherStep, 6}}},
        .skillPoints = 30,
    });
    return account;
}

bool Account::Add(Character character)
{
    // The lowest gap is filled first: with 0, 1 and 3 taken, the newcomer gets 2.
    uint8_t slot = 0;
    while (characters.contains(slot))
        ++slot;
    if (slot >= kSlotCount)
        return false;

    // Ids only grow, so that of a deleted character is not given out again. A refused character
    // uses none up, as the check for a slot comes first.
    character.id = ++lastCharacterId;
    characters[slot] = std::move(character);
    return true;
}

// The pointer leads into the map: it outlives the adding or erasing of other characters, but not
// the erasing of its own.
Character* Account::Find(int32_t id)
{
    for (auto& [slot, character] : characters)
        if (character.id == id)
            return &character;
    return nullptr;
}

Character* Account::Find(std::string_view name)
{
    for (auto& [slot, character] : characters)
        if (character.name == name)
            return &character;
    return nullptr;
}

}  // namespace stand_in
