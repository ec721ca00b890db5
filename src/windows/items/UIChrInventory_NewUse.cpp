// A right press in the bag: the windows that are open have the first say, then the item's kind.
#include "windows/items/UIChrInventory_New.h"

#include "data/CommonMessages.h"
#include "data/Placeholder.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "ui/Question.h"
#include "windows/character/UIBottle.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/QuickStrip.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIItemLock.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/AutoHunt.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
// Passed to Refuse or GetMessageText, while the kText numbers below go to GetUIString, so the two
// groups must not be mixed.
constexpr int32_t kMessageNoAppraisalWhileHunting = 880;
constexpr int32_t kMessageAskAppraise = 882;
constexpr int32_t kMessageNotSellable = 1026;
constexpr int32_t kMessageAskSell = 10043;
constexpr int32_t kMessageAskSellPersonal = 10120;
constexpr int32_t kMessageAskSellBartered = 10132;
constexpr int32_t kMessageBottleFilled = 53057;
constexpr int32_t kTextAskDiscard = 930;
constexpr int32_t kTextBarterPrice = 936;

// Multiplied by the row's levelReq, so an item that needs level 30 costs 150000 to appraise.
constexpr int64_t kAppraisalCostPerLevel = 5000;
// ConfirmSell compares these with the row's equipPos, not with the slot in which the item happens
// to lie.
constexpr SlotRange kUnsellableCharms{314, 315};

bool IsLockAsking()
{
    const auto* lock = g_pUIHandler->IfVisible<CUIItemLock>();
    return lock && lock->IsPopupShown();
}

// Some windows take an item as it is.
bool NeedsAppraisal(const ItemInstance& item)
{
    return GetItemJudgeState(item) == JudgeState::Unappraised && !FindOpen(while_open::kTakesUnappraised);
}

// Out of a charm's slot or the quick strip.
void SendBackToBag(const ItemInstance& item)
{
    // An empty slot is demanded before the branch, so without one neither way out is taken and no
    // sound plays. The quick strip needs only that a slot exists; the number itself is used just
    // for the charm's move.
    const std::optional<int> slot = RequireEmptyBagSlot();
    if (!slot)
        return;

    if (item_slot::kQuickStrip.Holds(item.slot))
        AskToLeaveQuickStrip(item);
    else
        RequestMove(item.Towards(*slot));
    PlayOwnItemSound(item.itemId);
}

// Only puts the question. OnAppraiseConfirmed takes no arguments, so the slot and the cost are
// left in m_casting before the player can answer.
void AskAppraisal(const ItemInstance& item, const ItemTableRow& row)
{
    if (g_pMyPlayer->m_casting.IsCastingBarShown())
        return;
    if (g_AutoHunt.running)
    {
        Refuse(kMessageNoAppraisalWhileHunting);
        return;
    }

    const int64_t cost = row.levelReq * kAppraisalCostPerLevel;
    g_pMyPlayer->m_casting.offeredSlot = item.slot;
    g_pMyPlayer->m_casting.offeredCost = cost;
    const std::string text = FillPlaceholders(GetMessageText(kMessageAskAppraise),
                                              {FormatMoney(cost, MoneyWords::NoCurrency), row.name});
    AskYesNo(ItemAsker(), text,
             IfStillThere(item, [](const ItemInstance&) { g_pMyPlayer->m_casting.OnAppraiseConfirmed(); }));
}

bool NeedsPeriodConfirm(const ItemInstance& item, const ItemTableRow& row)
{
    if (!IsPeriodUnstarted(item, row))
        return false;
    // With the item shop visible, the answer is true without a look at the form. Otherwise the
    // form must fit, and neither the personal shop nor the post window may be visible.
    return g_pUIHandler->IsAnyVisible<CUIItemShop>() ||
           (RequireFittingForm(row) && !g_pUIHandler->IsAnyVisible<CUIPersonShop, CUIPostSub>());
}

std::string FormatSellPrice(const CUIItemIcon& icon, const ItemTableRow& row)
{
    const auto value = static_cast<int64_t>(GetItemValue(icon.item));
    const std::string price = FormatMoney(value, MoneyWords::NoCurrency);
    // A bartered item gets its own text before the value and never reaches the surcharge. For the
    // others, a value of 500 with a surcharge of 20 reads 500( +20 ), and a surcharge of zero
    // leaves the bare value.
    if (row.barterItemId != 0)
        return GetUIString(kTextBarterPrice) + " " + price;

    const int64_t surcharge = GetPriceSurcharge(row.priceClass, value, true);
    return surcharge == 0 ? price
                          : fmt::format("{}( +{} )", price, FormatMoney(surcharge, MoneyWords::NoCurrency));
}

// All that the slot holds by now: the reply empties it.
void Sell(const ItemInstance& item)
{
    // Runs on the player's yes, when the stack may have changed since the question. The count is
    // therefore read from the inventory again: a stack of 10 that has grown to 12 is sold as 12.
    // Items not counted in pieces go as 1.
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(item.slot);
    if (row && own)
        g_PendingItems.sell = CUIItemShop::SendSale(item, IsCountedInPieces(*row) ? own->count : 1);
}
}  // namespace

// The checks run from the general to the particular: a pending refill or an asking lock window
// ends the press silently, then an open window that refuses items or a full hand gets a message.
// Only after these is the icon itself looked at.
bool CUIChrInventory_New::OnRightPress(CUIItemIcon& icon)
{
    CUIHandler& ui = *g_pUIHandler;
    if (g_PendingItems.refill || IsLockAsking())
        return false;
    if (IsAnyOpen(while_open::kRefusesItems))
        return Refuse(item_message::kOtherWindowOpen);
    if (IsItemPicked())
        return Refuse(item_message::kHandFull);
    // The row is checked here because ActivateItem dereferences it. IsPressedTwice stands last, so
    // it is asked only about an own icon that has a row.
    if (!IsOwnIcon(icon) || !icon.GetRow() || IsPressedTwice(icon))
        return false;

    // With CUIChrInventory2 visible the icon goes there instead of being used, unless the auction
    // house is visible too or the icon lies in the quick strip. That holds for a charm's slot as
    // well; only otherwise does a charm return to the bag, and not when CheckSpecialUse has
    // already answered the press.
    const int slot = icon.item.slot;
    // What has been delivered is asked about before it leaves its strip.
    if (ui.IsAnyVisible<CUIChrInventory2>() && !ui.IsAnyVisible<CUIAuctionHouse>() &&
        !item_slot::kQuickStrip.Holds(slot))
        ui.GetUIChrInventory2()->ReceiveFromBag(icon);
    else if (item_slot::IsInBag(slot))
        ActivateItem(icon);
    else if ((item_slot::kCharms.Holds(slot) || item_slot::kQuickStrip.Holds(slot)) &&
             !icon.CheckSpecialUse())
        SendBackToBag(icon.item);
    // Also reached when no branch applied, for instance for a slot outside the bag, the charms and
    // the quick strip.
    return true;
}

// Needs an icon with a row. An item on a closed tab can only go back to the bag, except while the
// item shop is visible: then it goes on through the other checks to the sale. UseOwnItem is the
// last resort, after the open windows have passed the item over.
void CUIChrInventory_New::ActivateItem(CUIItemIcon& icon)
{
    const ItemTableRow& row = *icon.GetRow();
    if (IsOnClosedTab(icon.item.slot) && !g_pUIHandler->IsAnyVisible<CUIItemShop>())
        ReturnToBag(icon.item);
    else if (icon.IsDisabled())
        Refuse(item_message::kInWindow);
    else if (RequireUsable(icon) && !OfferToOpenWindows(icon, row))
        UseOwnItem(icon);
}

// False when neither a window nor a question has a claim on the item.
bool CUIChrInventory_New::OfferToOpenWindows(CUIItemIcon& icon, const ItemTableRow& row)
{
    // The order decides who wins. The auction house and the cube come before the appraisal, so
    // they receive unappraised items too. The period question comes before the sale, so with the
    // shop open an item whose period has not started brings up that question and not the price.
    CUIHandler& ui = *g_pUIHandler;
    if (auto* auction = ui.IfVisible<CUIAuctionHouse>())
        auction->PlaceItemForSale(icon);
    else if (auto* cube = ui.IfVisible<CUIItemCube>())
        cube->TakeItem(icon);
    else if (ui.IsAnyVisible<CUIItemChangeDress>())
        Refuse(kMessageNoUseHere);
    else if (NeedsAppraisal(icon.item))
        AskAppraisal(icon.item, row);
    else if (NeedsPeriodConfirm(icon.item, row))
        AskPeriodStart(*this, icon.item, row, GetWearingSlot(row.equipPos));
    else if (!ConfirmSell(icon) && !ConfirmDiscard(icon))
    {
        CJ8UIBase* taker = FindOpen(while_open::kTakesItems);
        if (!taker)
            return false;
        // An open taker of another class gets nothing, yet the result is still true, which keeps
        // the item from being used behind that window.
        if (auto* window = dynamic_cast<CUIItemWndBase*>(taker))
            window->TakeItem(icon);
    }
    return true;
}

// True means that the press is dealt with, not that a sale was asked for: a dying player or an
// item that may not be removed also gives true, so the chain in OfferToOpenWindows stops there.
// False comes only without a visible shop.
bool CUIChrInventory_New::ConfirmSell(const CUIItemIcon& icon)
{
    if (!g_pUIHandler->IsAnyVisible<CUIItemShop>())
        return false;

    const ItemTableRow* row = icon.GetRow();
    if (!row || g_pMyPlayer->IsDyingOrDead() || !RequireRemovable(icon.item))
        return true;

    // The personal kind is tested first, so a personal item that is also bartered gets the
    // personal question.
    const int32_t messageId = row->subKind == item_sub_kind::kPersonal ? kMessageAskSellPersonal
                              : row->barterItemId != 0                 ? kMessageAskSellBartered
                                                                       : kMessageAskSell;
    if (!row->sellAllowed || kUnsellableCharms.Holds(row->equipPos))
        Refuse(kMessageNotSellable);
    else
        g_pUIHandler->GetUIItemShop()->Ask(messageId, FormatSellPrice(icon, *row), *row,
                                           IfStillThere(icon.item, Sell));
    return true;
}

// Follows the same contract as ConfirmSell, with the waste basket in place of the shop. With both
// windows visible the shop wins, since it is asked first.
bool CUIChrInventory_New::ConfirmDiscard(const CUIItemIcon& icon)
{
    if (!g_pUIHandler->IsAnyVisible<CUIWasteBasket>())
        return false;

    const ItemTableRow* row = icon.GetRow();
    if (!row || g_pMyPlayer->IsDyingOrDead() || !RequireRemovable(icon.item))
        return true;

    std::string question = GetUIString(kTextAskDiscard);
    // Changes the question in place, unlike FillPlaceholders in AskAppraisal, which returns the
    // finished text.
    FillPlaceholder(question, row->name);
    if (row->dropAllowed)
        AskYesNo(*this, question, IfStillThere(icon.item, DestroyItem));
    else
        Refuse(item_message::kNotDiscardable);
    return true;
}

// ---- With Shift

bool CUIChrInventory_New::OpenBottleWindow(CUIItemIcon& icon)
{
    if (!KindOf(icon.GetItemKind()).Is(item_trait::kBottle))
        return false;
    if (icon.item.state == ItemState::Filled)
        return Refuse(kMessageBottleFilled);
    if (icon.IsDisabled())
        return Refuse(item_message::kInWindow);
    // Filled was refused with a message above; the remaining states other than Plain and Started
    // end here without one.
    if (!IsOneOf(icon.item.state, ItemState::Plain, ItemState::Started))
        return false;

    CUIBottle& bottle = *g_pUIHandler->GetUIBottle();
    if (!RequireFreeRightPress(&bottle))
        return false;
    // The bottle is set and the window docked before it is shown, so it appears complete and in
    // its place.
    bottle.SetBottle(icon.item);
    Dock(bottle);
    bottle.SetVisible(true);
    return true;
}

bool CUIChrInventory_New::OpenSocketWindow(CUIItemIcon& icon)
{
    if (IsOnClosedTab(icon.item.slot))
        return Refuse(item_message::kSecondTabClosed);
    // Goes by where the item is worn, while the closed tab above goes by where it lies. A weapon
    // in the bag therefore passes if its equipPos is within the gear range.
    if (!item_slot::kGear.Holds(icon.GetEquipPos()) && !item_slot::kCharms.Holds(icon.GetEquipPos()))
        return false;
    if (icon.IsDisabled())
        return Refuse(item_message::kInWindow);
    if (!RequireUnlocked(icon.item))
        return false;

    CUIItemSocket& sockets = *g_pUIHandler->GetUIItemSocket();
    if (!RequireFreeRightPress(&sockets))
        return false;
    if (!sockets.IsVisible())
    {
        if (IsOneOf(GetItemJudgeState(icon.item), JudgeState::Unappraised, JudgeState::Appraised))
            return Refuse(kMessageNotForAppraised);
        // Docked only on opening, so a window that is already visible stays where it is and just
        // gets a new base item.
        Dock(sockets);
    }
    sockets.SetBaseItem(&icon);
    sockets.SetVisible(true);
    return true;
}
