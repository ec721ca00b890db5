#include "world/OwnPet.h"

#include "base/Math.h"
#include "data/TableMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
// The one that is out.
const CPet* FindOwnPet()
{
    return g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
}

// What the player's pet wears does nothing for one in a shop, or for somebody else's.
bool IsMine(const ItemInstance& pet)
{
    const ItemInstance* own = g_pMyPlayer ? g_pMyPlayer->GetInvenItem(pet.slot) : nullptr;
    return own && own->itemId == pet.itemId && own->options == pet.options;
}
}  // namespace

std::string OwnPet::NameOf(const ItemInstance& item)
{
    // Nothing ends a name that takes all of its bytes.
    constexpr size_t kFirstByte = 16;
    const auto begin = item.options.begin() + kFirstByte;
    return {begin, std::find(begin, item.options.end(), 0)};
}

int GetPetLevel(const ItemInstance& item, const PetTableRow& row)
{
    return item.grade != 0 ? item.grade : row.petBaseLevel;
}

int32_t GrowPetValue(const Growth<uint16_t>& value, int levelsGrown, float keptBase)
{
    // In double, five times 0.7 would be less than 3.5.
    const float grown = value.perLevel * static_cast<float>(levelsGrown) + 0.5f;
    return ToInt(value.base * keptBase + grown);
}

int32_t GetPetStat(const ItemInstance& item, int gauge)
{
    const PetTableRow* row = PetTable::Find(item.itemId);
    if (!row)
        return -1;

    const bool isMine = IsMine(item);
    int level = GetPetLevel(item, *row);
    if (const CPet* pet = isMine && item.slot == item_slot::kPet ? FindOwnPet() : nullptr;
        pet && g_OwnPet.levelGapExempt)
        level = std::max(level, pet->GetLevel());

    const auto index = static_cast<size_t>(gauge);
    const int64_t grown = GrowPetValue(row->gauges[index], level - row->petBaseLevel);
    return ToInt(grown + (isMine ? g_OwnPet.equipBonus[index] : 0));
}

int32_t GetOwnPetStat(int gauge)
{
    if (const CPet* pet = FindOwnPet())
        return gauge == 0 ? pet->GetMaxHP() : pet->GetMaxMP();
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(item_slot::kPet);
    return item ? GetPetStat(*item, gauge) : 0;
}
