/*
 * Answers what the client knows of an item kind: its texts, its sound, the way it fights, what
 * using it does and its trait bits. All of it stands in one constant table whose rows each serve a
 * set of kind numbers. FindKind searches that table, and KindOf does so once for every possible
 * number and afterwards only indexes the result. WeaponOf goes the other way, from a way of
 * fighting to a kind, by asking KindOf for one number after another. Nothing here changes after
 * the first call, so the references handed out stay valid for the whole run.
 */
#include "world/items/ItemKinds.h"

#include <array>

using namespace item_kind;
using namespace item_trait;

namespace
{
using enum AttackKind;
using enum ItemUse;

// One row of the table: the numbers it serves, and the description they share. To give one number
// of a shared row a different trait, take it out of that row's set and write it a row of its own;
// otherwise the change reaches the others too.
struct KindRow
{
    // A set, not just a first and a last number, because alike kinds need not be neighbours: 110
    // and 112 share one row, while 111 and 113, which lack kUseNotice, share the next. A number
    // should stand in one row only, since a second mention would compile and never be found.
    CodeSet kinds;
    // The whole description, not to be confused with ItemKind::is, the trait bits inside it that
    // the rows set with `.is`. Fields that a row leaves out keep the defaults of ItemKind: kind 44
    // names no sound and no use, so it gets sound 9017 and ItemUse::Send. Designated initialisers
    // must follow the order in which ItemKind declares its fields, or the row does not compile.
    ItemKind is;
};

// Shorthand for rows that want both bits. Do not pass it to ItemKind::Is to ask for both, as Is is
// content with any one of the bits: kind 47 has only kNeverWorn and kind 84 only kUseNotice, yet
// Is(kUsed) is true for each.
constexpr uint32_t kUsed = kNeverWorn | kUseNotice;
// Also two independent bits. Kind 201 takes both, kUkungBook shows its count without hiding
// levels, and kind 181 hides levels without showing a count, so those two name their single bit.
constexpr uint32_t kCounted = kShowsCount | kHidesLevels;

// By number, so that a new kind finds its place. Kinds that are alike in everything share a row.
// clang-format off
constexpr KindRow kRows[] = {
    {{0, 98, kExtractionTool, 220, kCarried}, {.text = 343}},
    {{21, kHunterPermit, kPetLevelCharm, 209, kPremiumCoupon}, {.text = 307}},
    {{44}, {.text = 580, .attack = HeavyTool, .is = kWeapon}},
    {{kChangeCharm}, {.text = 800}},
    {{46}, {.text = 801, .opens = ItemWindow::ItemChange2, .is = kHidesItemLevel}},
    {{47}, {.text = 146, .is = kNeverWorn}},
    {{49}, {.text = 570, .attack = Tool, .is = kWeapon}},
    {{kKeepOptions}, {.text = 802, .is = kHidesWarning}},
    {{kCharm, 52, {60, 63}, 210}, {.text = 803, .use = AskPremium}},
    {{53, kCooldown}, {.text = 307, .is = kNeverWorn}},
    {{kServerMove}, {.text = 804, .use = ChooseServer, .is = kNeverWorn}},
    {{kHealthBottle}, {.text = 146, .is = kBottle | kSharesDelay | kForHunter}},
    {{kManaBottle}, {.text = 146, .is = kBottle | kForHunterPet}},
    {{57}, {.text = 805}},
    {{kMasterToken}, {.text = 307, .use = AskMasterPlace, .is = kNeverWorn}},
    {{kBagExtension}, {.text = 806, .use = AskBagExtension, .is = kNeverWorn}},
    {{kJewel}, {.text = 807, .is = kHidesWarning | kHidesItemLevel}},
    {{kSetCharm}, {.is = kUseNotice}},
    {{kTeleportBook}, {.text = 147, .use = ChoosePlace, .opens = ItemWindow::Teleport}},
    {{kTeleportPage}, {.text = 147, .use = ChoosePlace}},
    {{68, 94}, {.text = 809}},
    {{kSocketTool, kSocketDrill}, {.text = 802, .is = kOpensSockets}},
    {{70}, {.text = 568, .attack = Fan, .is = kWeapon}},
    {{71}, {.text = 569, .attack = Charm, .is = kWeapon}},
    {{72, kMixedMakingAid, kMakingCatalyst}, {.text = 302}},
    {{kSwitchedCharm}, {.text = 307, .use = Switch, .is = kNeverWorn}},
    {{kChanceCharm}, {.text = 307, .use = AskTimed, .is = kNeverWorn | kRunsAlone}},
    {{77, 251}, {.text = 810}},
    {{kPetRename}, {.text = 811, .use = RenamePet}},
    {{kChangeOptions, kOptionPowder}, {.text = 802}},
    {{kAddOption}, {.text = 812, .is = kUseNotice | kHidesWarning}},
    {{kSecondPet, 159, kGreatBonusCoupon, kTimedPass},
     {.text = 307, .use = AskTimed, .is = kUsed | kRunsAlone}},
    {{84, {177, 179}, 214, 215}, {.is = kUseNotice}},
    {{86, 87}, {.text = 803, .use = AskPremiumCharge, .is = kUsed}},
    {{88, 89}, {.text = 813, .is = kUpgradable}},
    {{90}, {.text = 813, .is = kUpgradable | kTryOn}},
    {{91}, {.text = 132, .is = kUpgradable}},
    {{92},
     {.text = 801, .use = ChangeItem2, .opens = ItemWindow::ItemChange2, .is = kUseNotice | kHidesItemLevel}},
    {{93}, {.text = 815, .is = kUsed}},
    {{95, 96}, {.text = 307, .is = kUseNotice}},
    {{kUnusable}, {.text = 343, .use = Refuse, .is = kUseNotice}},
    {{99}, {.text = 524, .sound = 9001, .attack = Claw, .is = kWeapon | kTryOn}},
    {{kPairedWeapon},
     {.text = 523, .sound = 9001, .attack = TwinBlades, .is = kWeapon | kTryOn | kDisposable}},
    {{kGauntlets}, {.text = 106, .sound = 9001, .attack = Gauntlet, .is = kWeapon | kTryOn}},
    {{kSword}, {.text = 107, .sound = 9001, .attack = Sword, .is = kWeapon | kTryOn | kDisposable}},
    {{kSabre}, {.text = 108, .sound = 9001, .attack = Sabre, .is = kWeapon | kTryOn}},
    {{104}, {.text = 109, .sound = 9002, .attack = Spear, .is = kWeapon | kTryOn | kDisposable}},
    {{105}, {.text = 110, .sound = 9003, .attack = Bow, .is = kWeapon | kTryOn}},
    {{106}, {.text = 111, .sound = 9004, .is = kWeapon | kHidesLevels}},
    {{107}, {.text = 112, .sound = 9004, .attack = Staff, .is = kWeapon | kTryOn}},
    {{108}, {.text = 113, .sound = 9004, .attack = Thrown, .is = kWeapon}},
    {{kAnyWeapon}, {.is = kUpgradable}},
    {{110, 112}, {.text = 145, .use = Ask, .is = kUpgradable | kUseNotice | kOneLook}},
    {{111, 113}, {.text = 145, .use = Ask, .is = kUpgradable | kOneLook}},
    {{kRandomBox}, {.text = 140, .use = AskRandomBox, .is = kUsed | kUpgradable | kOneLook | kDisposable}},
    {{kBoxKey}, {.text = 3024, .use = Nothing, .is = kUpgradable | kNeverWorn}},
    {{kLockedBox}, {.text = 3023, .is = kUpgradable | kNeverWorn}},
    {{kHuntingTime}, {.text = 145, .use = Ask, .is = kUpgradable | kForHunter}},
    {{{118, 120}}, {.text = 145, .use = Ask, .is = kUpgradable}},
    {{121}, {.text = 114, .sound = 9005, .use = Ask, .is = kUpgradable | kTryOn | kClothing}},
    {{122}, {.text = 115, .sound = 9006, .use = Ask, .is = kUpgradable | kTryOn | kClothing}},
    {{123}, {.text = 116, .sound = 9007, .use = Ask, .is = kUpgradable | kTryOn | kClothing}},
    {{124}, {.text = 117, .sound = 9008, .use = Ask, .is = kUpgradable | kTryOn | kClothing}},
    {{{125, 130}}, {.use = Ask, .is = kUpgradable}},
    {{131}, {.text = 118, .sound = 9009, .use = Ask, .is = kUpgradable | kTryOn}},
    {{132}, {.text = 119, .sound = 9009, .use = Ask, .is = kUpgradable | kTryOn}},
    {{133}, {.text = 120, .sound = 9009, .use = Ask, .is = kUpgradable | kTryOn}},
    {{134}, {.text = 121, .sound = 9009, .use = Ask, .is = kUpgradable | kTryOn}},
    {{135}, {.text = 114, .sound = 9010, .use = Ask, .is = kUpgradable | kPetGear}},
    {{136}, {.text = 117, .sound = 9010, .use = Ask, .is = kUpgradable | kPetGear}},
    {{137}, {.text = 116, .sound = 9010, .use = Ask, .is = kUpgradable | kPetGear}},
    {{{138, 140}}, {.use = Ask}},
    {{141}, {.text = 122, .sound = 9011, .is = kUsed | kCounted}},
    {{{142, 145}}, {.sound = 9011}},
    {{kPetCharge}, {.text = 146, .sound = 9011, .is = kCharged | kSharesDelay | kOneLook | kForHunterPet}},
    {{{kCharge, kManaCharge}},
     {.text = 146, .sound = 9011, .is = kCharged | kSharesDelay | kOneLook | kForHunter}},
    {{kCalmingTea}, {.text = 146, .sound = 9011, .is = kSharesDelay | kOneLook | kForHunter}},
    {{kHealthPotion}, {.text = 123, .sound = 9011, .is = kUsed | kSharesDelay | kCounted | kForHunter}},
    {{kReturnScroll}, {.text = 147, .sound = 9012, .is = kUsed | kTravels}},
    {{kWarpScroll}, {.text = 270, .sound = 9012, .use = Travel, .is = kUseNotice | kOneLook | kTravels}},
    {{kSavePointScroll}, {.text = 270, .sound = 9012, .use = Travel, .is = kUsed | kOneLook | kTravels}},
    {{155}, {.text = 270, .sound = 9012}},
    {{156}, {.text = 270, .sound = 9012, .is = kUseNotice | kTravels}},
    {{157}, {.text = 270, .sound = 9012, .is = kUsed | kTravels}},
    {{158}, {.text = 271}},
    {{kPassive}, {.text = 271, .use = Nothing, .is = kNeverWorn}},
    {{kUkungBook}, {.text = 124, .sound = 9013, .is = kUsed | kUkungItem | kShowsCount}},
    {{kUkungScroll}, {.text = 125, .sound = 9013, .is = kUsed | kUkungItem | kShowsCount}},
    {{kRevival}, {.text = 148, .is = kUseNotice | kOneLook}},
    {{kUpgradeAid}, {.text = 149, .is = kUpgradeHelp | kOneLook}},
    {{165}, {.text = 273}},
    {{kUpgradeGuard, kSecondMakingAid}, {.text = 438, .is = kUseNotice}},
    {{kResetScroll}, {.title = 309, .use = AskReset, .is = kUsed}},
    {{170}, {.text = 493}},
    {{kTimedCharm},
     {.text = 126, .title = 307, .use = AskTimed, .is = kUsed | kRunsAlone | kGivesAttributes}},
    {{172}, {.text = 801, .use = ChangeItem, .opens = ItemWindow::ItemChange, .is = kUseNotice}},
    {{kEventTicket}, {.text = 307, .use = OpenEventPage}},
    {{kFieldCharm}, {.text = 816, .use = AskTimed, .is = kUsed | kRunsAlone}},
    {{kGuildCostume}, {.text = 817, .is = kUpgradable}},
    {{kDice}, {.text = 307, .use = AskDice, .is = kUseNotice}},
    {{kSkillItem}, {.text = 145, .is = kUseNotice}},
    {{181}, {.text = 127, .sound = 9014, .is = kHidesLevels}},
    {{182}, {.text = 128, .sound = 9014, .is = kHidesLevels}},
    {{183}, {.text = 129, .sound = 9014, .is = kHidesLevels}},
    {{184}, {.text = 130, .sound = 9014, .is = kHidesLevels}},
    {{185}, {.text = 276, .sound = 9014, .is = kDisposable}},
    {{kMakingAid}, {.text = 277, .sound = 9014}},
    {{187}, {.text = 278, .sound = 9014, .is = kDisposable}},
    {{188}, {.text = 145}},
    {{kMixRecipe}, {.text = 818, .use = ShowRecipe, .is = kNeverWorn}},
    {{kUpgradeStone, kGreatUpgradeStone}, {.text = 131, .sound = 9015, .is = kUpgradeMaterial | kCounted}},
    {{kRefiningStone},
     {.text = 132, .sound = 9015, .is = kUpgradeMaterial | kPrecious | kCounted | kShowsAmount}},
    {{193}, {.text = 279, .sound = 9015, .is = kPrecious | kCounted}},
    {{194}, {.text = 134, .sound = 9015, .is = kUpgradeMaterial | kPrecious | kShowsAmount}},
    {{195}, {.text = 135, .sound = 9015, .is = kUpgradeMaterial | kPrecious | kShowsAmount}},
    {{196}, {.text = 136, .sound = 9015, .is = kUpgradeMaterial | kPrecious | kShowsAmount}},
    {{197}, {.text = 137, .title = 605, .sound = 9015, .is = kDisposable}},
    {{kStorageTicket}, {.text = 806, .use = AskStorage, .is = kUsed}},
    {{kPremiumCharm}, {.title = 306, .use = AskTimed, .is = kUsed}},
    {{kFirework}, {.use = LightFirework, .is = kNeverWorn}},
    {{201}, {.text = 138, .is = kCounted}},
    {{202}, {.text = 139, .is = kDisposable | kCounted}},
    {{kGamble}, {.text = 140, .use = AskGamble, .is = kUsed | kOneLook | kDisposable}},
    {{204, 205, 207}, {.text = 803, .use = AskPremium, .is = kUseNotice}},
    {{206, 208}, {.text = 803, .use = AskPremiumCharge, .is = kUseNotice}},
    {{211}, {.text = 141, .is = kHidesLevels}},
    {{213}, {.text = 307, .is = kUsed | kDisposable}},
    {{kRename}, {.text = 811, .use = Rename, .is = kUseNotice}},
    {{kTimedTalisman}, {.text = 307, .use = AskTimed, .is = kUsed | kRunsAlone | kGivesAttributes}},
    {{kUpgradeSeal}, {.text = 272, .is = kUpgradeHelp | kHidesWarning}},
    {{kPet}, {.text = 142, .sound = 9016}},
    {{kManaPotion}, {.text = 143, .sound = 9016, .is = kUsed | kShowsCount | kForHunterPet}},
    {{kPetFeed}, {.text = 144, .sound = 9016, .is = kUsed | kShowsCount}},
    {{kBonusCoupon}, {.text = 307, .use = AskTimed, .is = kUsed}},
    {{225}, {.text = 819}},
    {{kAppraisedStone}, {.text = 820}},
    {{230, 231}, {.text = 488, .is = kUsed}},
    {{kInventoryLock}, {.text = 488, .use = AskInventoryLock, .is = kUsed}},
    {{kInventoryKey}, {.text = 123, .use = OpenInventory2, .is = kUsed}},
    {{237}, {.text = 806, .is = kNeverWorn}},
    {{238}, {.text = 821, .is = kNeverWorn}},
    {{kHouse}, {.text = 822, .is = kNeverWorn}},
    {{{kUpgradeTalisman, 242}}, {.text = 437, .is = kUpgradeHelp | kOneLook}},
    {{243, kChangeMaterial}, {.text = 3029}},
    {{250}, {.text = 823, .is = kUseNotice}},
    {{kCoupon}, {.text = 824, .use = AskTimed, .is = kNeverWorn | kDisposable}},
    {{kNone}, {.text = 123}},
};
// clang-format on

constexpr ItemKind kUnknown;

// Walks the rows from the top and stops at the first whose set holds the number, so the order of
// the rows matters only if two of them hold the same one. The result refers to constant data and
// not to a copy, which KindOf relies on when it keeps the address.
const ItemKind& FindKind(int kind)
{
    const auto row =
        std::ranges::find_if(kRows, [kind](const KindRow& each) { return each.kinds.Holds(kind); });
    // A number without a row, such as 1 or 212, is no error: it gets the plain defaults, with no
    // text, sound 9017, no traits, and a use that is left to the server.
    return row == std::end(kRows) ? kUnknown : row->is;
}
}  // namespace

// Takes any byte, so a kind straight from the item table needs no range check, and the answer is
// there even for numbers without a row. kNone is an ordinary entry with a row of its own, whose
// text is 123. The search through the rows is paid for at the first call; later ones cost one
// array access.
const ItemKind& KindOf(uint8_t kind)
{
    // Every icon asks in every frame.
    static const auto kinds = [] {
        // One entry for each value of a uint8_t, 0 to 255. The entries are pointers, so kinds that
        // share a row also share one description; 110 and 112 lead to the same object.
        std::array<const ItemKind*, 256> found{};
        // The counter is an int because it has to reach 256 to end the loop. A uint8_t would wrap
        // from 255 to 0 and go on for ever.
        for (int i = 0; i < std::ssize(found); ++i)
            found[static_cast<size_t>(i)] = &FindKind(i);
        return found;
    }();
    // No entry is null here: the loop has filled them all, with kUnknown where no row fits.
    return *kinds[kind];
}

// Finds the lowest kind number whose row names this way of fighting. Bow, for example, passes over
// 104, which is a Spear, and gives 105. If a second kind is given an attack that another already
// has, the lower number is the one returned.
uint8_t WeaponOf(AttackKind attack)
{
    // This has to come before the search, which would otherwise find the sabre's own row and
    // return kSabre, 103, instead of kSword, 102.
    if (attack == Sabre)
        return kSword;
    // Unarmed must not enter the loop: it is the default of every row that names no attack, so
    // kind 0 would match at once and bare hands would come out as an item. Stopping below kNone,
    // 255, also keeps the uint8_t counter from wrapping round.
    for (uint8_t kind = 0; attack != Unarmed && kind < kNone; ++kind)
        if (KindOf(kind).attack == attack)
            return kind;
    // Reached for Unarmed, and for an attack that no row names. Callers have to expect kNone,
    // which is not a weapon.
    return kNone;
}
