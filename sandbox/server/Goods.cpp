/*
 * Tells what an item is and what it is worth, from one sample table that is built on first use and
 * shared by all these functions. NewItem fills an item's count and option bytes by its kind, and
 * the other functions read them back with the same distinctions. A new kind with a count of its
 * own meaning therefore has to be handled in both NewItem and PiecesOf.
 */
#include "sandbox/server/Goods.h"

#include <cstring>

namespace stand_in
{
namespace
{

constexpr int32_t kInMinutes = 1;  // of the column periodType

}  // namespace

const SampleTable& Items()
{
    static const SampleTable items("tb_ItemTable_Normal");
    return items;
}

ItemKind KindOf(int32_t itemId)
{
    return static_cast<ItemKind>(Items().Number(itemId, "kind"));
}

bool IsGear(int32_t itemId)
{
    const int32_t position = Items().Number(itemId, "equipPos");
    return position <= 9 || (position >= 307 && position <= 319) || position >= 397;
}

Item NewItem(int32_t itemId, uint16_t count)
{
    Item item{itemId, count};
    const ItemKind kind = KindOf(itemId);
    if (kind == kPet)
        return {itemId, kTameFox.count, kTameFox.state, kTameFox.options};
    if (kind >= kPetGourd && kind <= kManaGourd)
        SetCharge(item, Items().Number(itemId, "baseValue"));
    else if (Items().Number(itemId, "periodType") == kInMinutes)
        item.count = static_cast<uint16_t>(Items().Number(itemId, "duration"));
    return item;
}

uint16_t PiecesOf(const Item& item)
{
    // NewItem puts minutes into the count of an item with a period, so that count must not
    // multiply a price.
    const bool stacks =
        KindOf(item.id) != kPet && Items().Number(item.id, "periodType") == 0 && !IsGear(item.id);
    return stacks ? item.count : uint16_t{1};
}

int64_t SaleValue(const Item& item)
{
    return int64_t{Items().Number(item.id, "baseValue")} * PiecesOf(item);
}

int32_t PromiseOf(const Item& item, std::string_view column)
{
    if (!IsGear(item.id))
        return 0;
    int32_t sum = Items().Number(item.id, column);
    // With 2 options the end is 18: bytes 0 to 14 and 16 to 17 are looked up, and byte 15, the
    // number itself, is skipped.
    const size_t end = kOptionCountByte + 1 + item.options[kOptionCountByte];
    for (size_t i = 0; i < end; ++i)
        if (i != kOptionCountByte && item.options.at(i) != 0)
            sum += Items().Number(item.options[i], column);
    return sum;
}

int32_t ChargeOf(const Item& item)
{
    int32_t charge = 0;
    std::memcpy(&charge, item.options.data(), sizeof(charge));
    return charge;
}

void SetCharge(Item& item, int32_t charge)
{
    std::memcpy(item.options.data(), &charge, sizeof(charge));
}

}  // namespace stand_in
