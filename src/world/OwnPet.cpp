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
}  // namespace

int32_t GetPetStat(const ItemInstance& item, int gauge)
{
    const PetTableRow* row = PetTable::Find(item.itemId);
    if (!row)
        return -1;

    int level = item.grade;
    if (const CPet* pet = FindOwnPet(); pet && item.slot == item_slot::kPet && g_OwnPet.levelGapExempt)
        level = std::max(level, pet->GetLevel());

    const auto index = static_cast<size_t>(gauge);
    const Growth<uint16_t>& growth = row->gauges[index];
    const double grown =
        std::trunc((level - row->petBaseLevel) * double{growth.perLevel} + growth.base + 0.5);
    return ToInt(grown + g_OwnPet.equipBonus[index]);
}

int32_t GetOwnPetStat(int gauge)
{
    if (const CPet* pet = FindOwnPet())
        return gauge == 0 ? pet->GetMaxHP() : pet->GetMaxMP();
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(item_slot::kPet);
    return item ? GetPetStat(*item, gauge) : 0;
}
