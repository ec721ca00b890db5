#pragma once

#include "base/CodeSet.h"

// Values of ItemTableRow::kind. Kinds that the client only ever treats alike have no name of their
// own: they are in a CodeSet that is named for the treatment.
namespace item_kind
{
enum : uint8_t
{
    kChangeCharm = 45,  // these three open the second item-change window
    kChangeTicket = 46,
    kChangeCoupon = 92,
    kServerMove = 54,
    kHealthBottle = 55,
    kManaBottle = 56,
    kMasterToken = 58,
    kBagExtension = 59,
    kJewel = 64,
    kSetCharm = 65,  // switched on and off in the bag
    kTeleportBook = 66,
    kTeleportPage = 67,
    kSwitchedCharm = 74,
    kPetLevelCharm = 75,
    kChanceCharm = 76,
    kPetRename = 79,
    kSecondPet = 82,
    kUnusable = 97,
    kPairedWeapon = 100,
    kGauntlets = 101,
    kRandomBox = 114,
    kBoxKey = 115,
    kLockedBox = 116,
    kHealthPotion = 151,
    kReturnScroll = 152,
    kWarpScroll = 153,
    kSavePointScroll = 154,
    kPassive = 160,
    kUkungBook = 161,
    kUkungScroll = 162,
    kRevival = 163,
    kResetScroll = 168,
    kTimedCharm = 171,
    kItemChange = 172,
    kEventTicket = 173,
    kFieldCharm = 174,  // not in zones with houses
    kGuildCostume = 175,
    kDice = 176,
    kSkillItem = 180,
    kMixRecipe = 189,
    kUpgradeStone = 190,
    kGreatUpgradeStone = 191,
    kStorageTicket = 198,
    kPremiumCharm = 199,
    kFirework = 200,
    kGamble = 203,
    kRename = 216,
    kTimedTalisman = 217,
    kGreatBonusCoupon = 218,
    kPet = 221,
    kManaPotion = 222,
    kBonusCoupon = 224,
    kTimedPass = 226,
    kCooldown = 228,  // shares a cool-down with the others of its sub-kind
    kInventoryLock = 232,
    kInventoryKey = 233,
    kHouse = 239,
    kChangeMaterial = 248,
    kPremiumCoupon = 249,
    kCarried = 253,  // shown in the player's arms while it is in the bag's first slot
    kCoupon = 254,
    kNone = 255,  // of an icon without a row
};

inline constexpr CodeSet kPetGear{{135, 137}};
inline constexpr CodeSet kBoxes{{110, 140}};
inline constexpr CodeSet kBottles{kHealthBottle, kManaBottle};
inline constexpr CodeSet kCharged{{146, 149}};  // the first four option bytes hold what is left
inline constexpr CodeSet kUkungItems{kUkungBook, kUkungScroll};
inline constexpr CodeSet kSharedDelay{kHealthBottle, {146, kHealthPotion}};
}  // namespace item_kind

// Values of ItemTableRow::subKind.
namespace item_sub_kind
{
enum : uint8_t
{
    kThirtySockets = 12,
    kAlwaysActivates = 13,  // a right press uses it in any state
    kNeverBlocked = 21,
    kBlankFirework = 30,
    kPictureFirework = 31,
    kFreeWhileRunning = 74,
    kPersonal = 101,  // stays in the bag
};
}  // namespace item_sub_kind

// Values of ItemTableRow::periodType.
namespace item_period
{
enum : uint8_t
{
    kPermanent = 0,
    kMinutes = 1,
    kDays = 2,
    kFromFirstUse = 3,
    kBoundFromFirstUse = 4,
};
}  // namespace item_period

// Values of ItemTableRow::tradeRule.
namespace trade_rule
{
enum : uint8_t
{
    kBound = 0,
    kFree = 1,
    kBoundToBag = 2,  // not even into the second inventory
    kFromLevel40 = 3,
    kNoAuction = 4,
};
}  // namespace trade_rule

// Values of ItemTableRow::useRule: whether the player may have taken another shape.
namespace use_rule
{
enum : uint8_t
{
    kNotInForm = 1,
    kOnlyInForm = 2,
};
}  // namespace use_rule

// The zones in which no travel scroll works.
inline constexpr CodeSet kZonesWithoutTravel{247, 248, 253, 255};
