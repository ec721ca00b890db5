/*
 * Works out a pet's name, level and gauges from its item and its table row. PetGauge::Of prefers
 * the live body of the local player's own pet, and otherwise reckons the maximum from level,
 * growth and equipment.
 */
#include "world/OwnPet.h"

#include "base/Math.h"
#include "data/TableMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
// Not one in the bag or in a shop, nor somebody else's.
bool IsWornByMe(const ItemInstance& pet)
{
    const ItemInstance* own = g_pMyPlayer ? g_pMyPlayer->GetInvenItem(item_slot::kPet) : nullptr;
    // The option bytes are compared too, since two pets of one kind share an itemId.
    return own && pet.slot == item_slot::kPet && own->itemId == pet.itemId && own->options == pet.options;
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
    // Base 100, 0.7 a level and five levels give 100 + 3.5 + 0.5 = 104.
    return ToInt(value.base * keptBase + grown);
}

PetGauge PetGauge::Of(const ItemInstance& pet, Kind kind)
{
    const bool isWorn = IsWornByMe(pet);
    const CPet* body = isWorn && g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
    // A body of another kind does not belong to this item, which is then reckoned from its own
    // bytes.
    if (body && body->GetTID() == pet.itemId)
        return kind == kHealth ? PetGauge{body->GetHP(), body->GetMaxHP()}
                               : PetGauge{body->GetMP(), body->GetMaxMP()};

    const PetTableRow* row = PetTable::Find(pet.itemId);
    if (!row)
        return {};
    // In 64 bits, so that adding the bonus cannot overflow. Kind indexes both gauges and
    // equipBonus, so their order must agree.
    const int64_t grown = GrowPetValue(row->gauges[kind], GetPetLevel(pet, *row) - row->petBaseLevel);
    const int32_t most = ToInt(grown + (isWorn ? g_OwnPet.equipBonus[kind] : 0));
    // 500 stored against a maximum of 450 shows as 450 of 450.
    return {std::min(kind == kHealth ? OwnPet::HealthOf(pet) : OwnPet::ManaOf(pet), most), most};
}
