#pragma once

#include "base/CodeSet.h"
#include "world/characters/EntityTypes.h"

// Values of ItemTableRow::kind that the code names. What a kind is, named or not, says its row in
// ItemKinds.cpp.
namespace item_kind
{
enum : uint8_t
{
    kChangeCharm = 45,
    kHunterPermit = 48,  // lets a house send out more than two hunters
    kKeepOptions = 50,   // the sub-kind is how many options stay when the others change
    kCharm = 51,
    kServerMove = 54,
    kHealthBottle = 55,
    kManaBottle = 56,
    kMasterToken = 58,
    kBagExtension = 59,
    kJewel = 64,
    kSetCharm = 65,  // switched on and off in the bag
    kTeleportBook = 66,
    kTeleportPage = 67,
    kSocketTool = 69,  // these two open sockets
    kSocketDrill = 73,
    kSwitchedCharm = 74,
    kPetLevelCharm = 75,
    kChanceCharm = 76,
    kPetRename = 79,
    kChangeOptions = 80,
    kAddOption = 81,
    kSecondPet = 82,
    kOptionPowder = 83,
    kMixedMakingAid = 85,
    kUnusable = 97,
    kPairedWeapon = 100,
    kGauntlets = 101,
    kSword = 102,
    kSabre = 103,
    kAnyWeapon = 109,  // what a skill may ask for
    kRandomBox = 114,
    kBoxKey = 115,
    kLockedBox = 116,
    kHuntingTime = 117,       // more time for auto-hunting
    kPetGradeMaterial = 142,  // and the two after it: one for each grade
    kPetCharge = 146,
    kCharge = 147,
    kHealthCharge = 148,
    kManaCharge = 149,
    kCalmingTea = 150,  // lowers the gauge that auto-hunting fills
    kHealthPotion = 151,
    kReturnScroll = 152,
    kWarpScroll = 153,
    kSavePointScroll = 154,
    kPassive = 160,
    kUkungBook = 161,
    kUkungScroll = 162,
    kRevival = 163,
    kUpgradeAid = 164,
    kUpgradeGuard = 166,
    kMakingCatalyst = 167,
    kResetScroll = 168,
    kExtractionTool = 169,  // takes stones out, and melts
    kTimedCharm = 171,
    kEventTicket = 173,
    kFieldCharm = 174,  // not in zones with houses
    kGuildCostume = 175,
    kDice = 176,
    kSkillItem = 180,
    kMakingAid = 186,
    kMixRecipe = 189,
    kUpgradeStone = 190,
    kGreatUpgradeStone = 191,
    kRefiningStone = 192,
    kStorageTicket = 198,
    kPremiumCharm = 199,
    kFirework = 200,
    kGamble = 203,
    kRename = 216,
    kTimedTalisman = 217,
    kGreatBonusCoupon = 218,
    kUpgradeSeal = 219,  // an aid that leaves no room for a guard
    kPet = 221,
    kManaPotion = 222,
    kPetFeed = 223,
    kBonusCoupon = 224,
    kTimedPass = 226,
    kSecondMakingAid = 227,
    kCooldown = 228,        // shares a cool-down with the others of its sub-kind
    kAppraisedStone = 229,  // upgrades what has been appraised
    kInventoryLock = 232,
    kInventoryKey = 233,
    kHouse = 239,
    kUpgradeTalisman = 240,
    kChangeMaterial = 248,
    kPremiumCoupon = 249,
    kCarried = 253,  // shown in the player's arms while it is in the bag's first slot
    kCoupon = 254,
    kNone = 255,  // of an icon without a row
};
}  // namespace item_kind

// Bits of ItemKind::is.
namespace item_trait
{
enum : uint32_t
{
    // Using
    kNeverWorn = 1 << 0,    // a right press uses it, whatever its equipment position says
    kRunsAlone = 1 << 1,    // only one of the kind may run at a time
    kTravels = 1 << 2,      // not used where the zone forbids it
    kSharesDelay = 1 << 3,  // waits after the use of any other such item
    kForHunter = 1 << 4,    // what auto-hunting may use up for the character
    kForHunterPet = 1 << 5,

    // What it holds
    kBottle = 1 << 6,
    kCharged = 1 << 7,  // the first four option bytes hold what is left
    kUkungItem = 1 << 8,
    kGivesAttributes = 1 << 9,  // those of its row are what it gives, not what it asks for

    // Gear, and what works on it
    kWeapon = 1 << 10,
    kClothing = 1 << 11,  // an item change may take it although it is locked
    kPetGear = 1 << 12,
    kUpgradable = 1 << 13,
    kUpgradeMaterial = 1 << 14,
    kUpgradeHelp = 1 << 15,
    kOpensSockets = 1 << 16,
    kTryOn = 1 << 17,       // the cash shop may show it on its character
    kDisposable = 1 << 18,  // the window for deleting items takes it

    // Looks
    kPrecious = 1 << 19,    // picked up with a sound of its own
    kOneLook = 1 << 20,     // the icon never takes its selected look
    kUseNotice = 1 << 21,   // the tooltip says that a right press uses it
    kShowsCount = 1 << 22,  // and so on, in the tooltip
    kShowsAmount = 1 << 23,
    kHidesLevels = 1 << 24,
    kHidesItemLevel = 1 << 25,
    kHidesWarning = 1 << 26,
};
}  // namespace item_trait

// What using an item does while it is not for wearing; windows/items/ItemUse.cpp has a function for each.
enum class ItemUse : uint8_t
{
    Send,  // the server is asked, and does the rest
    Nothing,
    Refuse,
    Ask,
    AskTimed,  // to start its time, or to end it
    AskPremium,
    AskPremiumCharge,
    AskReset,
    AskGamble,
    AskRandomBox,
    AskBagExtension,
    AskStorage,
    AskMasterPlace,
    AskInventoryLock,
    AskDice,
    Switch,  // on, or off again
    Travel,
    ChooseServer,
    ChoosePlace,
    ChangeItem,
    ChangeItem2,
    Rename,
    RenamePet,
    LightFirework,
    ShowRecipe,
    OpenInventory2,
    OpenEventPage,
};

// The window that opens when the server has agreed to a use.
enum class ItemWindow : uint8_t
{
    None,
    ItemChange,
    ItemChange2,
    Teleport,
};

// What the client knows of a kind of items.
struct ItemKind
{
    constexpr bool Is(uint32_t traits) const { return (is & traits) != 0; }

    int32_t text = 0;                         // what its items are called, in the string table; 0: nothing
    int32_t title = 0;                        // 0: the tooltip's title calls them the same
    int32_t sound = 9017;                     // of moving or using one
    AttackKind attack = AttackKind::Unarmed;  // how a character fights who holds one
    ItemUse use = ItemUse::Send;
    ItemWindow opens = ItemWindow::None;
    uint32_t is = 0;  // bits of item_trait
};

const ItemKind& KindOf(uint8_t kind);
// The kind of weapon with which a character fights that way; kNone for bare hands. A sabre serves as a sword.
uint8_t WeaponOf(AttackKind attack);

// Values of ItemTableRow::subKind.
namespace item_sub_kind
{
enum : uint8_t
{
    kAppraisedSeal = 2,    // of an upgrade seal: for what has been appraised
    kWithoutUpgrades = 2,  // of gear
    kExtractable = 3,      // of a stone: it can be taken out again
    kThirtySockets = 12,
    kAlwaysActivates = 13,  // a right press uses it in any state
    kNeverBlocked = 21,
    kBlankFirework = 30,
    kPictureFirework = 31,
    kOnePlace = 32,  // of a teleport book: how many places it remembers
    kSixPlaces = 33,
    kAppraisedAid = 39,  // of an upgrade aid: for what has been appraised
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
