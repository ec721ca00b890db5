/*
 * Builds one ready-made character of high level, with gear, arts, a guild, a house and a letter
 * waiting. Veteran puts it together from fixed values, and takes its guild from FoundGuild, which
 * in turn has PaintMark draw the guild's mark. Nothing is kept between calls, so each caller gets
 * a fresh character of its own.
 */
#include "sandbox/server/Account.h"
#include "sandbox/server/SampleAccount.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kPromotedSwordsman = 63;
// Shared by the character and its entry among the guild's members, so that the two agree.
constexpr int32_t kLevel = 120;
constexpr int kGuildMembers = 40;
constexpr Place kHouseSite{232, 292};

// A white peak under a blue sky.
std::array<uint8_t, 768> PaintMark()
{
    std::array<uint8_t, 768> mark{};
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
        {
            // Row 0 is white across all 16 pixels, row 8 across 8, and row 15 not at all. The peak
            // thus points up when row 0 is drawn at the bottom, and the other colour is blue when
            // its bytes are read as blue, green, red.
            const bool peak = std::abs(2 * x - 15) < 16 - y;
            const std::array<uint8_t, 3> colour =
                peak ? std::array<uint8_t, 3>{240, 240, 240} : std::array<uint8_t, 3>{180, 90, 30};
            std::ranges::copy(colour, &mark[static_cast<size_t>(3 * (16 * y + x))]);
        }
    return mark;
}

Guild FoundGuild(std::string_view leader)
{
    Guild guild{.id = 1, .name = "White Peak", .mark = PaintMark(), .power = 2500, .funds = 55'000'000};
    guild.members.push_back({.name = std::string(leader), .level = kLevel, .position = Guild::kLeader});
    // Starts at 1 because the leader is already in, which makes 40 in all. The first three hold
    // positions 4, 3 and 2, the rest 1; levels run from 13 to 127, and every fourth member is
    // online, beginning with the first.
    for (int i = 1; i < kGuildMembers; ++i)
        guild.members.push_back({.id = 5000 + i,
                                 .name = "Member" + std::to_string(i),
                                 .level = 10 + 3 * i,
                                 .position = static_cast<uint8_t>(i <= 3 ? 5 - i : 1),
                                 .online = i % 4 == 1});
    return guild;
}

}  // namespace

Character Veteran()
{
    // Designated initializers must keep the order in which Character declares its members. The
    // arts use the place codes that LearnArt gives out, and the experience comes to 100 * 119 *
    // 119 = 1,416,100.
    Character character{
        .name = std::string(sample::kVeteran),
        .classCode = kPromotedSwordsman,
        .job = 11,  // a disciple of the sword
        .level = kLevel,
        .headId = 9000001,
        .faceId = 9000101,
        .items = {{Character::kWeaponSlot, {sample_item::kSword}},
                  {Character::kFirstBagSlot, {sample_item::kPotion, 100}},
                  {Character::kFirstBagSlot + 1, {sample_item::kManaPotion, 100}},
                  {Character::kFirstBagSlot + 2, kTameFox}},
        .experience = int64_t{100} * (kLevel - 1) * (kLevel - 1),
        .money = 1'000'000'000,
        .premium = 1,
        .arts = {{0, {7301, 12}}, {5, {7401, 1}}, {Character::kMovementArt, {sample_item::kFeatherStep, 12}}},
        .skillPoints = 2000,
        .charms = {1, 4, 7},
        .charm = 1,
        .gameMasterMode = 1,
        .guild = FoundGuild(sample::kVeteran),
        .house = House{.id = 1, .place = kHouseSite},
    };
    character.letters.push_back({.id = 1,
                                 .sender = "Sora",
                                 .title = "Welcome back",
                                 .text = "The valley has missed you. Drink this on the way.",
                                 .money = 500,
                                 .items = {{sample_item::kPotion, 5}}});
    return character;
}

}  // namespace stand_in
