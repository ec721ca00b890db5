// What using an item means, kind by kind.
#include "windows/items/UIChrInventory_New.h"

#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/Question.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/events/UIBoom.h"
#include "windows/items/ActiveTwin.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIWebPage.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/UIHandler.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/Premium.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

using namespace item_kind;

namespace
{
constexpr int32_t kMessageCannotOpen = 1014;
constexpr int32_t kMessageNeedsPromotion = 4009;
constexpr int32_t kMessageCannotRename = 8037;
constexpr int32_t kMessageMasterLevel = 8104;
constexpr int32_t kMessageAskPremiumAgain = 20018;
constexpr int32_t kMessageAskPremium = 20020;
constexpr int32_t kMessageAskUse = 30013;
constexpr int32_t kMessageAskReset = 30025;
constexpr int32_t kMessageAskStorage = 30030;
constexpr int32_t kMessageAskStop = 30038;
constexpr int32_t kMessageAskLockInventory = 30052;
constexpr int32_t kMessageAskDice = 30080;
constexpr int32_t kMessageDismountFirst = 30091;
constexpr int32_t kMessageAskGamble = 41001;
constexpr int32_t kMessageAskPremiumCounter = 53245;
constexpr std::array<int32_t, 2> kTextsOfGambleAmounts{503, 504};
constexpr int32_t kTextGambleMoney = 505;

// The lowest level that may use a master token: 100 is refused, 101 is asked.
constexpr int kMasterLevel = 101;
// Sub kinds below this are cast straight to CUIItemChangeName::Mode, so the number must stay in
// step with that enum.
constexpr int kRenameModeCount = 2;
constexpr uint8_t kTargetsEnemy = 1;
constexpr uint8_t kTargetsFriend = 2;
constexpr CodeSet kZonesForPromoted{{22, 27}};

// Tickets with ids in a row open the event pages with keys in a row.
constexpr int32_t kFirstEventTicket = 99002345;
// Inclusive, so four tickets have a page.
constexpr int32_t kLastEventTicket = 99002348;
constexpr int kFirstEventPage = 6;

// clang-format off
// These are used whatever their equipment position says.
constexpr CodeSet kNeverWornKinds{
    47, 53, 54, 58, 59, 74, 76, 82, 86, 87, 93, {114, 116}, 141, 151, 152, 154, 157, {159, 162}, 168, 171, 174, 189,
    {198, 200}, 203, 213, 217, 218, {222, 224}, 226, 228, {230, 233}, {237, 239}, 254};
// clang-format on
constexpr CodeSet kUsedPositions{{11, 13}, 15, 16, 18};

// Only one of each of these may run at a time.
constexpr CodeSet kSpecialKinds{kSecondPet,        kTimedPass, kFieldCharm,  kTimedCharm,
                                kGreatBonusCoupon, 159,        kChanceCharm, kTimedTalisman};
// These go through the same questions as kSpecialKinds, but HasNoActiveTwin lets them pass, so
// several may run side by side as far as that test goes.
constexpr CodeSet kOtherTimedKinds{kPremiumCharm, kBonusCoupon, kCoupon};
constexpr CodeSet kPremiumKinds{51, 52, {60, 63}, 86, 87, {204, 208}, 210};
// Looked up only for kinds that are in kPremiumKinds already. A number added here alone would have
// no effect.
constexpr CodeSet kPremiumCounterKinds{86, 87, 206, 208};

// For both period types the count holds minutes. Days come from an integer division, so a part of
// a day is dropped. Other period types give an empty text.
std::string FormatRunTime(const ItemInstance& item, const ItemTableRow& row)
{
    if (row.periodType == item_period::kMinutes)
        return fmt::format("{} {} ", item.count, GetTableString(kTextMinutes));
    if (row.periodType == item_period::kDays)
        return fmt::format("{} {} ", item.count / kMinutesPerDay, GetTableString(kTextDays));
    return {};
}

// An item without a row gets the cost of a default-built row, so the question can still be shown.
// Amounts of zero are left out, but the money is written even then: amounts 3 and 0 with money 500
// give 3 with text 503, then 500 with text 505.
std::string FormatGambleCost(int32_t itemId)
{
    const GamblingItemRow* found = g_pTableMgr->gamblingItems.Find(itemId);
    const GamblingItemRow cost = found ? *found : GamblingItemRow{};

    std::string text;
    // The index is also used on kTextsOfGambleAmounts, so the row must not hold more amounts than
    // that array has texts.
    for (size_t i = 0; i < cost.amount.size(); ++i)
        if (const int amount = ToInt(cost.amount[i]); amount > 0)
            text += fmt::format("{}{} ", amount, GetTableString(kTextsOfGambleAmounts[i]));
    return text + fmt::format("{}{}", cost.money, GetTableString(kTextGambleMoney));
}

// The given window doesn't count as another one. Refuse yields false, so one expression both tells
// the player and reports the failure.
bool RequireOnlyWindow(const CJ8UIBase* window)
{
    return !g_pUIHandler->IsOtherItemWindowOpen(window) || Refuse(kMessageCloseOtherWindows);
}

// False when the item's skill needs an enemy and none is selected.
bool ChooseSkillTarget(const ItemTableRow& row)
{
    const SkillTableRow* skill = SkillTable::Find(row.skillId);
    const int own = g_pMyPlayer->GetSID();
    const int selected = g_pLifeEntityMgr->GetTargetSID();
    // The player counts as a friend, so selecting oneself can't satisfy a skill that needs an
    // enemy.
    const bool isFriend = selected != kNoSid && (selected == own || IsPartyMember(selected));

    // An item whose skill has no row also ends here, before the target is touched.
    if (!skill || (skill->targetType == kTargetsEnemy && (selected == kNoSid || isFriend)))
        return false;
    // A skill for friends falls back to the player when no friend is selected. A skill of any
    // other target type goes to the player whatever is selected.
    const bool onSelected =
        skill->targetType == kTargetsEnemy || (skill->targetType == kTargetsFriend && isFriend);
    // Has to be set before UseItem is called, which is why UseDirectly runs this function as the
    // condition of the use.
    g_pMyPlayer->m_skillInHand.itemTargetSid = onSelected ? selected : own;
    return true;
}

void OpenRename(const ItemTableRow& row)
{
    if (row.subKind < kRenameModeCount)
        g_pUIHandler->GetUIItemChangeName()->Open(static_cast<CUIItemChangeName::Mode>(row.subKind), row.id);
    else
        Refuse(kMessageCannotRename);
}

// Without a pet in its slot nothing opens and no message appears. A pet that is being ridden can't
// be renamed until the player dismounts.
void OpenPetRename(const ItemInstance& item)
{
    const CUIItemIcon* pet = OwnIconAt(item_slot::kPet);
    if (pet && g_pMyPlayer->IsRiding())
        Refuse(kMessageDismountFirst);
    else if (pet)
    {
        g_pUIHandler->GetUIItemPetRename()->SetPet(pet->item, item);
        g_pUIHandler->GetUIItemPetRename()->SetVisible(true);
    }
}

// A battle zone is refused with a message, while a zone in kZonesWithoutTravel is passed over
// silently. An unknown zone only has to pass the second test.
void OpenSavePoints(const ItemInstance& item, const ZoneTableRow* zone)
{
    if (zone && zone->zoneType == ZoneType::Battle)
        Refuse(item_message::kNoTravelHere);
    else if (!kZonesWithoutTravel.Holds(g_pMyPlayer->GetZoneId()))
    {
        g_pUIHandler->GetUIMoveCash()->SetVisible(true);
        g_pUIHandler->GetUIMoveCash()->SetItem(item);
    }
}

// For a use that switches the item on, or off again.
ItemInstance AsToggle(ItemInstance item)
{
    // The flag is true for a running item, which asks to stop it, and false otherwise, which asks
    // to start it.
    item.reqFlag = item.state == ItemState::Running;
    return item;
}

// The slot that a right press puts the item into, when that can be done now.
std::optional<int> PrepareEquipSlot(const CUIItemIcon& icon, const ItemTableRow& row)
{
    using namespace item_slot;
    const int position = row.equipPos;
    if (position == item_slot::kPet)
    {
        // Here grade is the level of the pet that is to be put on. Riding blocks the change
        // without a message.
        const bool fits = CanWearPetEquipment(icon.item.grade) || Refuse(item_message::kPetLevelTooLow);
        return fits && !g_pMyPlayer->IsRiding() ? std::optional(position) : std::nullopt;
    }
    if (kWeapons.Holds(position))
    {
        // The table names one weapon position only. The side chosen in the character window is
        // added to it, so a position p becomes p for side 0 and p + 1 for side 1.
        const int side = g_pUIHandler->GetUICharacterInfo()->GetWeaponSide();
        return g_pMyPlayer->HasPendingAction() ? std::nullopt : std::optional(position + side);
    }
    if (kGear.Holds(position))
        return position;

    // Whatever is left must be real equipment and free of a special use. Otherwise the press does
    // nothing.
    if (!equip_pos::IsGear(position) || icon.CheckSpecialUse())
        return std::nullopt;
    // This compares the pet that is worn now, unlike the test for kPet above, which looks at the
    // item being used.
    if (kPetEquipment.Holds(position) && g_pMyPlayer->GetPetItem().grade < row.levelReq)
    {
        Refuse(item_message::kPetLevelTooLow);
        return std::nullopt;
    }
    // Costume and pet slots are brought into view so that the player can see where the item goes.
    if (kCostume.Holds(position) || kPetEquipment.Holds(position))
        RevealEquipPos(position);
    return position;
}
}  // namespace

// Only kinds in kSpecialKinds are limited; others return true at once. The item's own slot is left
// out of the search, so a running item is not taken for its own twin.
bool HasNoActiveTwin(const ItemTableRow& row, int slot)
{
    return !kSpecialKinds.Holds(row.kind) || std::ranges::none_of(item_slot::kBag, [&](int other) {
        const CUIItemIcon* icon = other != slot ? OwnIconAt(other) : nullptr;
        return icon && icon->GetItemKind() == row.kind && icon->item.state == ItemState::Running;
    });
}

// Decides the path of a use: putting on, asking first, or using at once. AskBeforeUse returns true
// when it has dealt with the item, and UseDirectly gets only what it passes over.
void CUIChrInventory_New::UseByKind(CUIItemIcon& icon, const ItemTableRow& row)
{
    // A copy, so later steps work on the same item even if the icon changes meanwhile.
    const ItemInstance item = icon.item;
    if (!kNeverWornKinds.Holds(row.kind) && !kUsedPositions.Holds(row.equipPos))
        UseAsEquipment(icon, row);
    else if (!AskBeforeUse(item, row))
        UseDirectly(item, row);
}

// Two kinds of charm are picked out before the equipment position is looked at. For the rest, an
// empty result from PrepareEquipSlot ends the press, and any message has been given there.
void CUIChrInventory_New::UseAsEquipment(CUIItemIcon& icon, const ItemTableRow& row)
{
    if (row.kind == kChangeCharm)
    {
        CUIItemChange2& change = *g_pUIHandler->GetUIItemChange2();
        change.SetItem(row);
        Dock(change);
        change.SetVisible(true);
        change.SetCharm(icon.item);
    }
    else if (row.kind == kSetCharm)
        UseItem(AsToggle(icon.item));
    else if (const std::optional<int> target = PrepareEquipSlot(icon, row))
        Equip(icon.item, row, *target);
}

// A free slot needs a move and a taken one a swap, because the server has to be told where the
// worn item goes. RequestMove and RequestSwap may still hold the request back.
void CUIChrInventory_New::Equip(const ItemInstance& item, const ItemTableRow& row, int target)
{
    if (!g_pMyPlayer->CanUseItem(&row, target))
    {
        Refuse(item_message::kCannotWear);
        return;
    }

    PlayOwnItemSound(item.itemId);
    if (const CUIItemIcon* worn = OwnIconAt(target))
        RequestSwap(ItemSwap::Of(ItemSwap::Kind::Equip, item, worn->item));
    else
        RequestMove(item.Towards(target));
}

// ---- Kinds that ask first

// False for a kind that does not.
bool CUIChrInventory_New::AskBeforeUse(const ItemInstance& item, const ItemTableRow& row)
{
    // Shows either the refusal or the question, never both. The question defaults to a plain use.
    const auto askUnless = [&](bool refused, int32_t refusal, ItemQuestion question = ItemQuestion::Use) {
        if (refused)
            Refuse(refusal);
        else
            Ask(kMessageAskUse, {}, question, item);
    };

    switch (row.kind)
    {
    case kBoxKey:
    // Returned early so that the group tests under default can't claim these two. UseDirectly
    // ignores the key and lets the box fall to its default.
    case kLockedBox: return false;
    case kGamble: AskGamble(item); break;
    case kResetScroll: Ask(kMessageAskReset, {}, ItemQuestion::Reset, item); break;
    case kStorageTicket: Ask(kMessageAskStorage, {}, ItemQuestion::Use, item); break;
    case kInventoryLock: Ask(kMessageAskLockInventory, {}, ItemQuestion::LockInventory, item); break;
    case kBagExtension: askUnless(g_pMyPlayer->m_bSecondTabOpen, item_message::kAlreadyRunning); break;
    case kRandomBox:
        askUnless(!g_pTableMgr->gambleRates.Find(item.itemId), kMessageCannotOpen,
                  ItemQuestion::OpenRandomBox);
        break;
    case kDice:
        // An open dice window swallows the press. The function still returns true, otherwise
        // UseDirectly would use the dice unasked.
        if (!g_pUIHandler->IsAnyVisible<CUIDicePlay>())
            Ask(kMessageAskDice, {}, ItemQuestion::Dice, item);
        break;
    case kMasterToken:
        // A place already gained is reported before the level, so a low level is mentioned only if
        // the token could still help.
        if (g_MasterGroup.HasExtraPlace())
            Refuse(item_message::kAlreadyRunning);
        else
            askUnless(g_pMyPlayer->GetLevel() < kMasterLevel, kMessageMasterLevel);
        break;
    default:
        // The groups are tried in this order and the first match wins, so a kind listed in two of
        // them follows the earlier one.
        if (kBoxes.Holds(row.kind))
            Ask(kMessageAskUse, {}, ItemQuestion::Use, item);
        else if (kSpecialKinds.Holds(row.kind) || kOtherTimedKinds.Holds(row.kind))
            AskTimedUse(item, row);
        else if (kPremiumKinds.Holds(row.kind))
            AskPremiumUse(item, row);
        else
            return false;
    }
    // True also after a refusal, which keeps UseDirectly from using the item anyway.
    return true;
}

void CUIChrInventory_New::AskGamble(const ItemInstance& item)
{
    AskYesNoWithText(kMessageAskGamble, FormatGambleCost(item.itemId), OnYes(ItemQuestion::Gamble, item));
}

// Sorts the item by its state. A running one may be stopped, a fresh one may be started, and one
// that was started and is not running can be continued only if it is a kCoupon.
void CUIChrInventory_New::AskTimedUse(const ItemInstance& item, const ItemTableRow& row)
{
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    if (!RequireFittingForm(row) || (row.kind == kFieldCharm && zone && zone->houseClass != 0))
        return;

    const bool fresh = item.state == ItemState::Plain;
    // Two bonus coupons exclude each other across both kinds, which the search for a twin of the
    // same kind would not notice.
    const bool secondCoupon = g_Premium.hasBonusCoupon && IsOneOf(row.kind, kBonusCoupon, kGreatBonusCoupon);
    // Comes before the other tests, or a running coupon would be refused as already running and
    // could never be stopped.
    if (item.state == ItemState::Running)
        Ask(kMessageAskStop, "", ItemQuestion::Use, AsToggle(item));
    else if (secondCoupon || (fresh && !HasNoActiveTwin(row, item.slot)))
        Refuse(item_message::kAlreadyRunning);
    else if (!fresh && row.kind != kCoupon)
        RefuseStartedItem();
    else
        Ask(item_message::kAskStartPeriod, fresh ? FormatRunTime(item, row) : "", ItemQuestion::Use, item);
}

// Only the wording changes here; the answer is handled as ItemQuestion::Premium in each case. The
// counter's question takes precedence over the one for draws that are left.
void CUIChrInventory_New::AskPremiumUse(const ItemInstance& item, const ItemTableRow& row)
{
    int32_t question = kMessageAskPremium;
    if (row.equipPos == equip_pos::kCounter && kPremiumCounterKinds.Holds(row.kind))
        question = kMessageAskPremiumCounter;
    else if (g_pUIHandler->GetUIPremiumItemDraw()->HasDraws())
        question = kMessageAskPremiumAgain;
    Ask(question, {}, ItemQuestion::Premium, item);
}

// ---- Kinds that do not

void CUIChrInventory_New::UseDirectly(const ItemInstance& item, const ItemTableRow& row)
{
    CUIHandler& ui = *g_pUIHandler;
    const auto useIf = [&](bool allowed) {
        if (allowed)
            UseItem(item);
    };

    switch (row.kind)
    {
    case kBoxKey:
    // Nothing happens on a press, and no message is given.
    case kPassive: break;
    case kUnusable: Refuse(kMessageUnusable); break;
    case kWarpScroll:
    case kSavePointScroll: UseTravelScroll(item, row); break;
    case kFirework: UseBoomItem(item); break;
    case kInventoryKey: UseInventoryKey(item); break;
    case kRename: OpenRename(row); break;
    case kPetRename: OpenPetRename(item); break;
    case kSwitchedCharm: UseItem(AsToggle(item)); break;
    case kSkillItem: useIf(ChooseSkillTarget(row)); break;
    // The item's own window may already be open. Only a different item window blocks the use.
    case kItemChange: useIf(RequireOnlyWindow(ui.Existing<CUIItemChange>())); break;
    case kChangeCoupon: useIf(RequireOnlyWindow(ui.Existing<CUIItemChange2>())); break;
    case kTeleportBook:
    case kTeleportPage: useIf(RequireOnlyWindow(ui.Existing<CUIItem_Teleport>())); break;
    case kServerMove: g_pUIHandler->GetUIItemServerMove()->AskServers(item); break;
    case kMixRecipe:
        ui.GetUIItemMix_List()->SetMixId(item.itemId);
        ui.GetUIItemMix_List()->SetVisible(true);
        UseItem(item);
        break;
    case kEventTicket:
        // The page follows from the distance to the first ticket: 99002346 gives 6 + 1 = 7.
        // Tickets outside the range are still used below, but open no page.
        if (item.itemId >= kFirstEventTicket && item.itemId <= kLastEventTicket)
            ui.GetUIWebPage()->OpenEventPage(kFirstEventPage + item.itemId - kFirstEventTicket);
        UseItem(item);
        break;
    default: UseItem(item);
    }
}

// A zone without a row counts as allowing travel. Save point scrolls branch off before the
// promotion test, so that rule holds for warp scrolls only.
void CUIChrInventory_New::UseTravelScroll(const ItemInstance& item, const ItemTableRow& row)
{
    const int zoneId = g_pMyPlayer->GetZoneId();
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    if (zone && !zone->warpAllowed)
        Refuse(kMessageNoTravelHere);
    else if (row.kind == kSavePointScroll)
        OpenSavePoints(item, zone);
    else if (kZonesForPromoted.Holds(zoneId) && GetClassTier(g_pMyPlayer->m_iClass) == 0)
        Refuse(kMessageNeedsPromotion);
    else
        UseItem(item);
}

// These conditions fail silently. The key waits until the windows named here are closed.
void CUIChrInventory_New::UseInventoryKey(const ItemInstance& item)
{
    if (!g_pMyPlayer->IsDyingOrDead() &&
        !g_pUIHandler->IsAnyVisible<CUIChrInventory2, CUIUnlockInven2, CUIItemShop>())
        UseItem(item);
}

void CUIChrInventory_New::UseBoomItem(const ItemInstance& item)
{
    CUIBoom& fireworks = *g_pUIHandler->GetUIBoom();
    fireworks.SetFirework(item);

    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // Other sub kinds, and items without a row, open the window so that the player can draw. The
    // two named here skip it and are sent at once.
    if (!row || !IsOneOf(row->subKind, item_sub_kind::kBlankFirework, item_sub_kind::kPictureFirework))
        return fireworks.SetVisible(true);

    // Clears what an earlier drawing left behind, which would otherwise be sent along. A blank
    // firework then goes out empty, while a picture firework gets its preset first.
    fireworks.ClearCanvas();
    if (row->subKind == item_sub_kind::kPictureFirework)
        fireworks.LoadPreset();
    fireworks.SendPicture();
}
