/*
 * Decodes item records from the wire, where the order of the reads is the layout of the message,
 * and picks numbers out of the option bytes.
 */
#include "world/items/ItemInstance.h"

#include <cstring>

namespace
{
template <class Number>
Number NumberAt(const ItemOptions& options, size_t index)
{
    Number number = 0;
    // With 30 option bytes the last index that fits is 28 for a two-byte number and 26 for a
    // four-byte one. The bytes are copied because the index need not be aligned for the number.
    if (index <= options.size() - sizeof number)
        std::memcpy(&number, &options[index], sizeof number);
    return number;
}
}  // namespace

void ItemInstance::Read(ByteReader& in, ItemForm form)
{
    itemId = in.I32();
    // The long form takes 4+1+1+2+2+30+4 = 44 bytes. The short one takes 43 and leaves `state` as
    // it was.
    if (form == ItemForm::Long)
        state = static_cast<ItemState>(in.U8());
    grade = in.U8();
    count = in.U16();
    slot = in.U16();
    options = in.Read<ItemOptions>();
    appearanceId = in.I32();
}

void ItemInstance::ReadDropped(ByteReader& in, ItemForm form)
{
    dropId = in.U16();
    dropKind = static_cast<DropKind>(in.U8());
    in.Skip(1);
    // Unlike most points on the wire, this one has its height in the middle.
    posX = in.F32();
    posY = in.F32();
    posZ = in.F32();

    if (dropKind == DropKind::Item)
        Read(in, form);
    else if (dropKind == DropKind::Money)
    {
        price = in.I64();
        itemId = kMoneyPileId;
        count = 1;
    }
}

uint16_t ItemInstance::OptionU16(size_t index) const
{
    return NumberAt<uint16_t>(options, index);
}

uint32_t ItemInstance::OptionU32(size_t index) const
{
    return NumberAt<uint32_t>(options, index);
}

ItemInstance ItemInstance::Towards(int target) const
{
    ItemInstance copy = *this;
    copy.toSlot = static_cast<uint16_t>(target);
    return copy;
}
