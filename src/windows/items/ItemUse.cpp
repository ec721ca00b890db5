/*
 * Decides what happens when the player uses one of their items. UseOwnItem sends what can be worn
 * to Wear and the rest to Use, which picks a handler by the ItemUse of the item's kind. A handler
 * sends a request, opens a window or asks a question first, and the action behind a question is
 * wrapped in IfStillThere because the bag may change before the answer. OpenWindowOfItem is a
 * separate entry that opens the window belonging to an item's kind.
 */
#include "windows/items/ItemUse.h"

#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "net/commands/ItemCommands.h"
#include "ui/Question.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIDicePlay.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIWebPage.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/Money.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/MasterGroup.h"
#include "world/Premium.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageCannotOpen = 1014;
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
// FormatGambleCost reads this with the index of GamblingItemRow::amount, so it needs an entry for
// each of those amounts.
constexpr std::array<int32_t, 2> kTextsOfGambleAmounts{503, 504};
constexpr int32_t kTextGambleMoney = 505;

constexpr int kMasterLevel = 101;
constexpr int kRenameModeCount = 2;
constexpr CodeSet kZonesForPromoted{{22, 27}};

// Tickets with ids in a row open the event pages with keys in a row.
constexpr int32_t kFirstEventTicket = 99002345;
constexpr int32_t kLastEventTicket = 99002348;
constexpr int kFirstEventPage = 6;

constexpr CodeSet kUsedPositions{{11, 13}, 15, 16, 18};  // what has one of these is never worn

// ---- Uses that ask first

bool SendOnce(ItemSub request, const ItemInstance& item)
{
    // Requests sent through here share one Pending. The premium and random box handlers call
    // SendItemRequest directly and are not tracked by it.
    return SendItemRequestOnce(g_PendingItems.use, request, item);
}

void SendUse(const ItemInstance& item)
{
    // Checked when the request is about to go out rather than when the question is put, since the
    // player may have mounted in between. Nothing is said in that case.
    if (!IsMounting())
        SendOnce(ItemSub::Use, item);
}

void AskToUse(const ItemInstance& item, int32_t question = kMessageAskUse)
{
    AskYesNo(ItemAsker(), question, {}, IfStillThere(item, SendUse));
}

std::string FormatRunTime(const ItemInstance& item, const ItemTableRow& row)
{
    if (row.periodType == item_period::kMinutes)
        return fmt::format("{} {} ", item.count, GetTableString(time_unit::kMinutes));
    // The count is in minutes for both period types. 4320 is shown as 3 days, and a part of a day
    // is dropped, so 2000 is shown as 1.
    if (row.periodType == item_period::kDays)
        return fmt::format("{} {} ", item.count / kMinutesPerDay, GetTableString(time_unit::kDays));
    return {};
}

void AskTimedUse(const ItemInstance& item, const ItemTableRow& row)
{
    const ZoneTableRow* zone = GetCurrentZone();
    // A field charm does nothing in a zone with a house class. Without a zone row this test lets
    // it pass.
    if (!RequireFittingForm(row) || (row.kind == item_kind::kFieldCharm && zone && zone->houseClass != 0))
        return;

    // Plain means not yet started. An item that is neither Plain nor Running can only go on if it
    // is a kCoupon, and its question then names no run time.
    const bool fresh = item.state == ItemState::Plain;
    // The two bonus coupon kinds exclude each other as well as themselves.
    const bool secondCoupon =
        IsOneOf(row.kind, item_kind::kBonusCoupon, item_kind::kGreatBonusCoupon) &&
        (IsItemKindRunning(item_kind::kBonusCoupon) || IsItemKindRunning(item_kind::kGreatBonusCoupon));
    // This has to be tested first. A running bonus coupon also makes `secondCoupon` true, so with
    // the order changed it would be refused as already running and could not be stopped.
    if (item.state == ItemState::Running)
        AskYesNo(ItemAsker(), kMessageAskStop, "", IfStillThere(item, SendUse));
    else if (secondCoupon || (fresh && !HasNoActiveTwin(row, item.slot)))
        Refuse(item_message::kAlreadyRunning);
    else if (!fresh && row.kind != item_kind::kCoupon)
        RefuseStartedItem();
    else
        AskYesNo(ItemAsker(), item_message::kAskStartPeriod, fresh ? FormatRunTime(item, row) : "",
                 IfStillThere(item, SendUse));
}

void AskPremiumUse(const ItemInstance& item, bool isCharge)
{
    int32_t question = kMessageAskPremium;
    // A charge has its own question, whether or not premium charms are active.
    if (isCharge)
        question = kMessageAskPremiumCounter;
    else if (!g_Premium.charms.empty())
        question = kMessageAskPremiumAgain;
    // Unlike SendUse, this neither looks at IsMounting nor waits for an earlier use to be
    // answered.
    AskYesNo(ItemAsker(), question, {},
             IfStillThere(item, [](const ItemInstance& own) { SendItemRequest(ItemSub::Use, own); }));
}

std::string FormatGambleCost(int32_t itemId)
{
    const GamblingItemRow* found = g_pTableMgr->gamblingItems.Find(itemId);
    // An item without a row gets a default one, so the question is still asked.
    const GamblingItemRow cost = found ? *found : GamblingItemRow{};

    std::string text;
    // Amounts of zero are left out: 3 and 0 give the 3 with its text and nothing for the second,
    // and the money follows in either case.
    for (size_t i = 0; i < cost.amount.size(); ++i)
        if (const int amount = ToInt(cost.amount[i]); amount > 0)
            text += fmt::format("{}{} ", amount, GetTableString(kTextsOfGambleAmounts[i]));
    return text + FormatMoney(cost.money, MoneyWords::NoCurrency) + GetTableString(kTextGambleMoney);
}

void AskGamble(const ItemInstance& item)
{
    const auto open = [](const ItemInstance& own) { SendOnce(ItemSub::Gamble, own); };
    AskYesNoWithText(ItemAsker(), kMessageAskGamble, FormatGambleCost(item.itemId), IfStillThere(item, open));
}

void AskMasterPlace(const ItemInstance& item)
{
    // An extra place that is already there is reported before the level is looked at. Level 100 is
    // refused and 101 passes.
    if (g_MasterGroup.HasExtraPlace())
        Refuse(item_message::kAlreadyRunning);
    else if (g_pMyPlayer->GetLevel() < kMasterLevel)
        Refuse(kMessageMasterLevel);
    else
        AskToUse(item);
}

void AskRandomBox(const ItemInstance& item)
{
    const auto open = [](const ItemInstance& own) { SendItemRequest(ItemSub::OpenRandomBox, own); };
    // The row is only a sign that the box can be opened. Its contents are not used here, and a box
    // without one is refused before any question.
    if (g_pTableMgr->gambleRates.Find(item.itemId))
        AskYesNo(ItemAsker(), kMessageAskUse, {}, IfStillThere(item, open));
    else
        Refuse(kMessageCannotOpen);
}

void AskBagExtension(const ItemInstance& item)
{
    if (g_pMyPlayer->m_bSecondTabOpen)
        Refuse(item_message::kAlreadyRunning);
    else
        AskToUse(item);
}

void AskReset(const ItemInstance& item)
{
    const auto reset = [](const ItemInstance& own) { SendOnce(ItemSub::Reset, own); };
    AskYesNo(ItemAsker(), kMessageAskReset, {}, IfStillThere(item, reset));
}

void AskInventoryLock(const ItemInstance& item)
{
    // No request is sent from here. The answer opens the lock window, which is given its padlock
    // before it is shown.
    AskYesNo(ItemAsker(), kMessageAskLockInventory, {}, IfStillThere(item, [](const ItemInstance& own) {
                 g_pUIHandler->GetUILockInven2()->SetPadlock(own);
                 g_pUIHandler->GetUILockInven2()->SetVisible(true);
             }));
}

void AskDice(const ItemInstance& item)
{
    if (g_pUIHandler->IsAnyVisible<CUIDicePlay>())
        return;
    AskYesNo(ItemAsker(), kMessageAskDice, {}, IfStillThere(item, [](const ItemInstance& own) {
                 CUIDicePlay& game = *g_pUIHandler->GetUIDicePlay();
                 // A game that still awaits its roll keeps its dice. New ones are set only after
                 // their request has gone out, so the window does not hold dice that the server
                 // was never asked about.
                 if (!game.AwaitsRoll() && SendOnce(ItemSub::Dice, own))
                     game.SetDice(own);
             }));
}

// ---- Uses that open a window or go to the server

// The window of an item opens beside no other that has a claim on items.
bool RequireRoomFor(const CJ8UIBase* window)
{
    using namespace while_open;
    return !FindOpen(kExcludesOthers | kTakesItems | kRefusesItems, window) ||
           Refuse(kMessageCloseOtherWindows);
}

// Those that open a window of their own when the server says yes.
void UseInWindow(const ItemInstance& item, const CJ8UIBase* window)
{
    // Only the request goes out here; the window itself is opened in OpenWindowOfItem.
    if (RequireRoomFor(window))
        UseItem(item);
}

void OpenRename(const ItemTableRow& row)
{
    // Sub-kinds 0 and 1 are cast straight to a Mode, so a new mode needs a higher
    // kRenameModeCount.
    if (row.subKind < kRenameModeCount)
        g_pUIHandler->GetUIItemChangeName()->Open(static_cast<CUIItemChangeName::Mode>(row.subKind), row.id);
    else
        Refuse(kMessageCannotRename);
}

void OpenPetRename(const ItemInstance& item)
{
    // Without a pet nothing happens and nothing is said. With one, the player has to dismount
    // first.
    const CUIItemIcon* pet = OwnIconAt(item_slot::kPet);
    if (pet && g_pMyPlayer->IsRiding())
        Refuse(kMessageDismountFirst);
    else if (pet)
    {
        g_pUIHandler->GetUIItemPetRename()->SetPet(pet->item, item);
        g_pUIHandler->GetUIItemPetRename()->SetVisible(true);
    }
}

void OpenSavePoints(const ItemInstance& item, const ZoneTableRow* zone)
{
    // Without a zone row only the list of zone ids can forbid it.
    if ((zone && zone->zoneType == ZoneType::Battle) || kZonesWithoutTravel.Holds(g_pMyPlayer->GetZoneId()))
    {
        Refuse(item_message::kNoTravelHere);
        return;
    }
    g_pUIHandler->GetUIMoveCash()->SetVisible(true);
    g_pUIHandler->GetUIMoveCash()->SetItem(item);
}

void UseTravelScroll(const ItemInstance& item, const ItemTableRow& row)
{
    const int zoneId = g_pMyPlayer->GetZoneId();
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    // The zone's own ban holds for both kinds of scroll. Save point scrolls branch off before the
    // class test, so they are not bound by it, and they go to a window instead of straight to the
    // server.
    if (zone && !zone->warpAllowed)
        Refuse(kMessageNoTravelHere);
    else if (row.kind == item_kind::kSavePointScroll)
        OpenSavePoints(item, zone);
    else if (kZonesForPromoted.Holds(zoneId) && GetClassTier(g_pMyPlayer->m_iClass) == 0)
        Refuse(kMessageNoTravelYet);
    else
        UseItem(item);
}

void UseFirework(const ItemInstance& item, const ItemTableRow& row)
{
    CUIBoom& fireworks = *g_pUIHandler->GetUIBoom();
    fireworks.SetFirework(item);
    // Other sub-kinds only open the window. The two named here send their picture at once without
    // showing it.
    if (!IsOneOf(row.subKind, item_sub_kind::kBlankFirework, item_sub_kind::kPictureFirework))
        return fireworks.SetVisible(true);

    // Clearing comes first, so that a blank firework sends nothing left over from an earlier one
    // and a preset is loaded onto an empty canvas.
    fireworks.ClearCanvas();
    if (row.subKind == item_sub_kind::kPictureFirework)
        fireworks.LoadPreset();
    fireworks.SendPicture();
}

void UseRecipe(const ItemInstance& item)
{
    CUIItemMix_List& recipes = *g_pUIHandler->GetUIItemMix_List();
    // Checked before anything else, so that a refusal neither changes the recipe shown nor sends a
    // request.
    if (!RequireRoomFor(&recipes))
        return;
    recipes.SetMixId(item.itemId);
    recipes.SetVisible(true);
    UseItem(item);
}

// A dying or dead player, or an unlock window that is already open, ends this before
// RequireFreeRightPress is asked.
void UseInventoryKey(const ItemInstance& item)
{
    // It closes all windows but its own.
    if (!g_pMyPlayer->IsDyingOrDead() && !g_pUIHandler->IsAnyVisible<CUIUnlockInven2>() &&
        RequireFreeRightPress())
        UseItem(item);
}

void UseEventTicket(const ItemInstance& item)
{
    // Both ends are included: ticket 99002345 opens page 6 and 99002347 opens page 8. The request
    // goes out for tickets outside the range too.
    if (item.itemId >= kFirstEventTicket && item.itemId <= kLastEventTicket)
        g_pUIHandler->GetUIWebPage()->OpenEventPage(kFirstEventPage + item.itemId - kFirstEventTicket);
    UseItem(item);
}

void Use(const ItemInstance& item, const ItemTableRow& row)
{
    const CUIHandler& ui = *g_pUIHandler;
    // There is no default, so a compiler that warns about enum switches can point out an ItemUse
    // without a case, which would otherwise do nothing.
    switch (KindOf(row.kind).use)
    {
    case ItemUse::Send:
    case ItemUse::Switch: UseItem(item); break;
    case ItemUse::Nothing: break;
    case ItemUse::Refuse: Refuse(kMessageUnusable); break;

    case ItemUse::Ask: AskToUse(item); break;
    case ItemUse::AskTimed: AskTimedUse(item, row); break;
    case ItemUse::AskPremium: AskPremiumUse(item, false); break;
    // The counter position decides whether this is asked as a charge; plain premium items pass
    // false.
    case ItemUse::AskPremiumCharge: AskPremiumUse(item, row.equipPos == equip_pos::kCounter); break;
    case ItemUse::AskReset: AskReset(item); break;
    case ItemUse::AskGamble: AskGamble(item); break;
    case ItemUse::AskRandomBox: AskRandomBox(item); break;
    case ItemUse::AskBagExtension: AskBagExtension(item); break;
    case ItemUse::AskStorage: AskToUse(item, kMessageAskStorage); break;
    case ItemUse::AskMasterPlace: AskMasterPlace(item); break;
    case ItemUse::AskInventoryLock: AskInventoryLock(item); break;
    case ItemUse::AskDice: AskDice(item); break;

    case ItemUse::Travel: UseTravelScroll(item, row); break;
    case ItemUse::ChooseServer: g_pUIHandler->GetUIItemServerMove()->AskServers(item); break;
    case ItemUse::ChoosePlace: UseInWindow(item, ui.Existing<CUIItem_Teleport>()); break;
    case ItemUse::ChangeItem: UseInWindow(item, ui.Existing<CUIItemChange>()); break;
    case ItemUse::ChangeItem2: UseInWindow(item, ui.Existing<CUIItemChange2>()); break;
    case ItemUse::Rename: OpenRename(row); break;
    case ItemUse::RenamePet: OpenPetRename(item); break;
    case ItemUse::LightFirework: UseFirework(item, row); break;
    case ItemUse::ShowRecipe: UseRecipe(item); break;
    case ItemUse::OpenInventory2: UseInventoryKey(item); break;
    case ItemUse::OpenEventPage: UseEventTicket(item); break;
    }
}
}  // namespace

void UseOwnItem(const CUIItemIcon& icon)
{
    // The row is dereferenced unchecked, so the icon must have one.
    const ItemTableRow& row = *icon.GetRow();
    // Its record may go while it is used.
    const ItemInstance item = icon.item;
    // Either sign is enough to keep an item from being worn: the trait of its kind, or its
    // position. One with position 15 goes to Use whatever its kind.
    const bool isWorn = !KindOf(row.kind).Is(item_trait::kNeverWorn) && !kUsedPositions.Holds(row.equipPos);
    if (!isWorn)
        Use(item, row);
    else
        Wear(icon, row);
}

void OpenWindowOfItem(const ItemTableRow& row, int slot)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (KindOf(row.kind).opens)
    {
    case ItemWindow::None: break;
    case ItemWindow::ItemChange:
        // Room is checked again although UseInWindow did so before the request, since another
        // window may have been opened meanwhile.
        if (!RequireRoomFor(ui.GetUIItemChange()))
            break;
        ui.GetUIItemChange()->SetVisible(true);
        KeepOffBag(*ui.GetUIItemChange());
        break;
    case ItemWindow::ItemChange2:
        if (RequireRoomFor(ui.GetUIItemChange2()))
            ui.GetUIItemChange2()->Open(row);
        break;
    case ItemWindow::Teleport:
        // A teleport window that is already open keeps its item. Past this test it is known to be
        // closed, so there is no own window to name when asking for room.
        if (ui.IsAnyVisible<CUIItem_Teleport>() || !RequireRoomFor(nullptr))
            break;
        ui.GetUIItem_Teleport()->SetVisible(true);
        ui.GetUIItem_Teleport()->SetItem(row, slot);
        break;
    }
}
