#include "sandbox/server/Account.h"

#include "sandbox/server/SampleAccount.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kSwordsman = 53;
constexpr int32_t kTopknot = 9000001;
constexpr int32_t kCalmFace = 9000101;
constexpr uint16_t kWeaponSlot = 3;
constexpr Item kSword{1001};

}  // namespace

Account Account::Sample()
{
    Account account;
    account.characters[0] = {
        .id = ++account.lastCharacterId,
        .name = std::string(sample::kCharacter),
        .classCode = kSwordsman,
        .level = 10,
        .headId = kTopknot,
        .faceId = kCalmFace,
        .items = {{kWeaponSlot, kSword}},
    };
    return account;
}

Character* Account::Find(int32_t id)
{
    for (auto& [slot, character] : characters)
        if (character.id == id)
            return &character;
    return nullptr;
}

}  // namespace stand_in
