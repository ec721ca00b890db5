#pragma once

#include "sandbox/server/Account.h"
#include "sandbox/server/SampleTable.h"

#include <string_view>

// What the sample's item table says of an item.
namespace stand_in
{

// Values of its column `kind`.
enum ItemKind : uint8_t
{
    kChangeCharm = 45,
    kGearChange = 46,
    kCharm = 51,
    kHealthBottle = 55,
    kManaBottle = 56,
    kMasterToken = 58,
    kBagExtension = 59,
    kSetCharm = 65,
    kTravelBook = 66,
    kCoupon = 92,
    kHuntingTime = 117,
    kPetGourd = 146,
    kTwinGourd = 147,
    kHealthGourd = 148,
    kManaGourd = 149,
    kCalmingTea = 150,
    kPotion = 151,
    kReturnScroll = 152,
    kTechniqueBook = 161,
    kArtScroll = 162,
    kFeather = 163,
    kTimedCharm = 171,
    kExchangeSlip = 172,
    kEventLetter = 173,
    kRecipe = 189,
    kStorehouseTicket = 198,
    kFortuneCharm = 199,
    kPet = 221,
    kFood = 222,
    kPetFood = 223,
    kBonusCoupon = 224,
    kTonic = 228,
    kStorehouseKey = 233,
    kDye = 248,
    kLuckyCoupon = 254,
};

const SampleTable& Items();
ItemKind KindOf(int32_t itemId);
// Anything that is worn, wherever on the body.
bool IsGear(int32_t itemId);

// As it comes from a shop: charged, and with its whole period; a pet healthy, fed and fond of its owner.
Item NewItem(int32_t itemId, uint16_t count = 1);
// One of a pet, of gear and of what is lent for a time, whose counts say other things.
uint16_t PiecesOf(const Item& item);
// The same prices that the client names.
int64_t SaleValue(const Item& item);

// Of a piece of gear, with the stones and options in it.
int32_t PromiseOf(const Item& item, std::string_view column);

// How many options an item has stands in this byte, before them. The stones come first.
inline constexpr size_t kOptionCountByte = 15;

// The number in the item's first four option bytes: what is left in a gourd or a bottle.
int32_t ChargeOf(const Item& item);
void SetCharge(Item& item, int32_t charge);

}  // namespace stand_in
