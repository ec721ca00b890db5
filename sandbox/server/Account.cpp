#include "sandbox/server/Account.h"

#include "sandbox/server/SampleAccount.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kSwordsman = 53;
constexpr int32_t kTopknot = 9000001;
constexpr int32_t kCalmFace = 9000101;

}  // namespace

Account Account::Sample()
{
    Account account;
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
        .arts = {{0, {7301, 1}}, {Character::kMovementArt, {7302, 6}}},
        .skillPoints = 30,
    });
    return account;
}

bool Account::Add(Character character)
{
    uint8_t slot = 0;
    while (characters.contains(slot))
        ++slot;
    if (slot >= kSlotCount)
        return false;

    character.id = ++lastCharacterId;
    characters[slot] = std::move(character);
    return true;
}

Character* Account::Find(int32_t id)
{
    for (auto& [slot, character] : characters)
        if (character.id == id)
            return &character;
    return nullptr;
}

}  // namespace stand_in
