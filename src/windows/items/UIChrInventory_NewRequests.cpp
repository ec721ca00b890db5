// What the bag asks of the server, and what it asks the player first.

#include "windows/items/UIChrInventory_New.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/Question.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIDicePlay.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/House.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/ServerList.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kUITextPieces = 81;
constexpr int32_t kMessageAskBuy = 10088;
constexpr int32_t kMessageAskThrowAway = 19012;
constexpr int32_t kMessagePeriodStarted = 52013;
constexpr int32_t kMessagePeriodNotStarted = 52014;
constexpr int32_t kMessageStartedItemStays = 53076;
constexpr int32_t kMessageNoHouseHere = 53126;
constexpr int32_t kMessageNoHouseOnServer = 53127;
constexpr int32_t kMessageHouseTaxOwed = 53225;

constexpr float kUseLockSeconds = 1.5f;
constexpr uint8_t kZoneBlocksTravel = 2;

constexpr CodeSet kScrolls{{item_kind::kReturnScroll, item_kind::kSavePointScroll}};

bool IsMotionWithin(Motion first, Motion last)
{
    return g_pMyPlayer->GetMotion() >= first && g_pMyPlayer->GetMotion() <= last;
}

bool IsMounting()
{
    return IsMotionWithin(Motion::MountStart, Motion::DismountJump);
}

bool IsUsingSkill()
{
    return IsOneOf(g_pMyPlayer->GetActionState(), ActionState::SkillCast, ActionState::Skill) ||
           IsMotionWithin(Motion::SkillStart, Motion::SkillCast);
}

bool WouldUnseatRider(int from, int to)
{
    return IsOneOf(item_slot::kPet, from, to) && IsMounting();
}

// What is worn may only make way for something that the player can wear in its place.
bool MayMakeWay(const ItemSwap& swap, const ItemTableRow& leaving)
{
    const ItemTableRow* newcomer = ItemTable::Find(swap.b.itemId);
    if (leaving.equipPos == item_slot::kPet && newcomer && newcomer->useRule == use_rule::kNotInForm &&
        g_pMyPlayer->m_byForm != 0)
        return false;
    return !item_slot::IsWornByPlayer(swap.a.from) || g_pMyPlayer->CanUseItem(newcomer, swap.a.from);
}

bool MayUseNow(const ItemInstance& item, const ItemTableRow& row)
{
    if (g_pUIHandler->IsAnyVisible<CUIAuctionHouse>())
        return Refuse(item_message::kCloseItemWindows);
    if (item.state == ItemState::Started && !KindOf(row.kind).Is(item_trait::kBottle | item_trait::kCharged))
        return RefuseStartedItem();
    if (g_pUIHandler->IsAnyVisible<CUIItemDelete, CUIItemRags>())
        return false;
    if (CUIItemWndBase::IsItemPicked())
        return Refuse(item_message::kHandFull);
    return !IsMounting() && !(row.kind == item_kind::kSkillItem && IsUsingSkill());
}

bool MayTravel(uint8_t kind)
{
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    if (!zone || zone->itemBlock == kZoneBlocksTravel)
        return false;
    if (zone->zoneType == ZoneType::Battle)
        return Refuse(item_message::kNoTravelHere);
    if (!kScrolls.Holds(kind))
        return true;

    if (kZonesWithoutTravel.Holds(zone->id))
        return Refuse(item_message::kNoTravelHere);
    if (g_pMyPlayer->m_bReturning)
        return false;
    if (kind == item_kind::kWarpScroll && g_Premium.teleports)
        return Refuse(item_message::kAlreadyRunning);
    return true;
}

// Houses of kind 1 stand in zones of class 1, and those of kinds 2 and 3 in zones of class 2.
bool SuitsZone(const HouseTableRow& house, const ZoneTableRow& zone)
{
    return house.kind == 1 ? zone.houseClass == 1 : IsOneOf(house.kind, 2, 3) && zone.houseClass == 2;
}

// The request follows when the player has chosen the site.
bool StartPlacingHouse(const ItemInstance& item, const ItemTableRow& row)
{
    if (IsOnSpecialServer())
        return Refuse(kMessageNoHouseOnServer);

    const HouseTableRow* house = g_pTableMgr->houses.Find(row.houseId);
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    if (!CheckLevelRange(row) || !house || !zone)
        return false;
    if (house->kind != 1 && g_OwnHouse.IsTaxDue())
        return Refuse(kMessageHouseTaxOwed);
    if (!SuitsZone(*house, *zone))
        return Refuse(kMessageNoHouseHere);

    if (IsOneOf(g_pMyPlayer->GetActionState(), ActionState::Moving, ActionState::SkillCast,
                ActionState::Chasing))
        SendMove(MoveReport::StopNow);
    g_pHouseSiteMgr->StartPreview(house->id, g_pMyPlayer->GetPosition(), item.slot);
    // The bag would cover the ground.
    g_pUIHandler->GetInventory()->SetVisible(false);
    return true;
}

// Starts a limited period, and puts the item on if it is something to wear.
void StartPeriod(const ItemInstance& item)
{
    const CUIItemIcon* icon = OwnIconAt(item.slot);
    const int position = icon ? icon->GetEquipPos() : equip_pos::kNone;
    if (!icon || !g_pMyPlayer->CanUseItem(ItemTable::Find(item.itemId), position))
        return;

    using namespace item_slot;
    const bool hasOwnPage = kCostume.Holds(position) || kPetEquipment.Holds(position);
    if (!hasOwnPage && !kEquipment.Holds(position) && !kCharms.Holds(position))
    {
        SendItemRequest(ItemSub::StartPeriod, item);
        return;
    }

    const CUIItemIcon* worn = OwnIconAt(position);
    if (hasOwnPage || (!worn && kEquipment.Holds(position)))
        RevealEquipPos(position);
    if (worn)
        SendItemRequest(ItemSub::SwapTimed, ItemSwap::Of(ItemSwap::Kind::Equip, item, worn->item));
    else
        SendItemRequest(ItemSub::EquipTimed, item.Towards(position));
    PlayOwnItemSound(item.itemId);
}

}  // namespace

bool CUIChrInventory_New::SendOnce(Pending& reply, ItemSub request, const ItemInstance& item)
{
    if (reply)
        return false;
    reply = SendItemRequest(request, item);
    return reply.IsOut();
}

bool CUIChrInventory_New::RequestMove(const ItemInstance& item, bool merge)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || pending.swap || WouldUnseatRider(item.slot, item.toSlot))
        return false;
    // Such an item is put on by using it, which asks first.
    if (IsPeriodUnstarted(item, *row) && item_slot::IsWorn(item.toSlot))
        return false;
    return merge ? SendOnce(pending.merge, ItemSub::Merge, item)
                 : SendOnce(pending.move, ItemSub::Move, item);
}

bool CUIChrInventory_New::RequestSwap(const ItemSwap& swap)
{
    if (!MaySwap(swap) || pending.swap)
        return false;
    pending.swap = SendItemRequest(ItemSub::Swap, swap);
    return pending.swap.IsOut();
}

bool CUIChrInventory_New::MaySwap(const ItemSwap& swap) const
{
    using namespace item_slot;
    if (kSecondInventoryExtension.Holds(swap.a.from) && !g_SecondInventory.extended)
        return RefuseDrop(item_message::kExtensionClosed);

    const CUIItemIcon* a = OwnIconAt(swap.a.from);
    const ItemTableRow* row = ItemTable::Find(swap.a.itemId);
    if (!a || !row)
        return false;
    if (!MayMakeWay(swap, *row))
        return RefuseDrop(item_message::kCannotWear);
    if (IsPeriodUnstarted(a->item, *row) &&
        (kEquipment.Holds(swap.b.from) || kExtraEquipment.Holds(swap.b.from)))
        return false;

    const CUIItemIcon* b = OwnIconAt(swap.b.from);
    if (!b)
        return false;
    if (b->GetRow() && IsBoundByPeriod(b->item, *b->GetRow()) && kSecondInventory.Holds(swap.b.from))
        return Refuse(kMessageStartedItemStays);
    return !WouldUnseatRider(swap.a.from, swap.b.from);
}

bool CUIChrInventory_New::UseItem(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || sortPending || !MayUseNow(item, *row))
        return false;
    if (row->kind == item_kind::kHouse)
    {
        StartPlacingHouse(item, *row);
        return false;
    }
    if ((KindOf(row->kind).Is(item_trait::kTravels) && !MayTravel(row->kind)) || !RequireFittingForm(*row) ||
        !SendUse(item))
        return false;

    if (kScrolls.Holds(row->kind))
        g_pMyPlayer->m_bWarpItemUsed = true;
    return true;
}

// The time is never renewed: quick slots and auto-hunting rely on a lost reply not blocking them.
bool CUIChrInventory_New::SendUse(const ItemInstance& item)
{
    if (!m_firstUseTime)
        m_firstUseTime = GetElapsedTime();
    if (GetElapsedTime() - *m_firstUseTime > kUseLockSeconds)
        pending.use = false;
    return SendOnce(pending.use, ItemSub::Use, item);
}

// ---- Questions

void CUIChrInventory_New::ConfirmBuy(const ItemInstance& item)
{
    if (pending.buy)
        return;

    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const ItemTableRow* payment = row ? ItemTable::Find(row->barterItemId) : nullptr;
    const std::string price =
        payment ? fmt::format("{} {}{}", payment->name, item.price, GetUIString(kUITextPieces))
                : FormatMoney(item.price);
    Ask(kMessageAskBuy, price, ItemQuestion::Buy, item);
}

void CUIChrInventory_New::ConfirmThrowAway()
{
    if (!s_pPickedIcon)
        return;

    ItemInstance item = s_pPickedIcon->item;
    const ItemTableRow* row = s_pPickedIcon->GetRow();
    // The request names no slot: were the source gone, it would cost another item of the same id.
    const bool isOwn =
        s_pPickSource && IsOneOf(s_iPickMode, PickMode::Bag, PickMode::SecondInventory, PickMode::Equipment);
    CancelPickedItem();
    if (!isOwn || !row || !RequireUnlocked(item))
        return;

    item.dropKind = DropKind::Item;
    if (g_pUIHandler->IsAnyVisible<CUIItemDelete>())
        Refuse(kMessageCannotDispose);
    else if (!row->dropAllowed)
        Refuse(item_message::kNotDiscardable);
    else
        Ask(kMessageAskThrowAway, row->name, ItemQuestion::ThrowAway, item);
}

void CUIChrInventory_New::Ask(int32_t messageId, const MessageArg& arg, ItemQuestion question,
                              const ItemInstance& item)
{
    AskYesNo(messageId, arg, OnYes(question, item),
             WhileAlive(*this, [this, question] { OnDecline(question); }));
}

std::function<void()> CUIChrInventory_New::OnYes(ItemQuestion question, const ItemInstance& item)
{
    return WhileAlive(*this, [this, question, item] { OnConfirm(question, item); });
}

void CUIChrInventory_New::OnDecline(ItemQuestion question)
{
    if (question == ItemQuestion::Warp)
        g_pUIHandler->GetUIWarpMenu()->OnQuestion(false);
    else if (question == ItemQuestion::StartOfferedPeriod)
        g_pMsgMgr->ShowWarning(kMessagePeriodNotStarted);
}

void CUIChrInventory_New::OnConfirm(ItemQuestion question, const ItemInstance& item)
{
    switch (question)
    {
    case ItemQuestion::Buy:
        pending.buy = g_pUIHandler->GetUIItemShop()->SendPurchase(item, item.count);
        break;
    case ItemQuestion::NpcService: SendCommand(Request(Command::NpcService, NpcServiceSub::Confirm)); break;
    case ItemQuestion::Warp: g_pUIHandler->GetUIWarpMenu()->OnQuestion(true); break;
    default:
        if (const std::optional<ItemInstance> own = FindAgain(item))
            DoWithOwn(question, *own);
    }
}

void CUIChrInventory_New::DoWithOwn(ItemQuestion question, const ItemInstance& item)
{
    switch (question)
    {
    case ItemQuestion::Sell: Sell(item); break;
    case ItemQuestion::Use:
        if (!IsMounting())
            SendOnce(pending.use, ItemSub::Use, item);
        break;
    case ItemQuestion::Gamble: SendOnce(pending.use, ItemSub::Gamble, item); break;
    case ItemQuestion::Reset: SendOnce(pending.use, ItemSub::Reset, item); break;
    case ItemQuestion::Dice:
        if (!g_pUIHandler->GetUIDicePlay()->AwaitsRoll() && SendOnce(pending.use, ItemSub::Dice, item))
            g_pUIHandler->GetUIDicePlay()->SetDice(item);
        break;
    case ItemQuestion::ThrowAway: SendItemRequest(ItemSub::ThrowAway, item); break;
    case ItemQuestion::Destroy: SendItemRequest(ItemSub::Destroy, item); break;
    case ItemQuestion::Premium: SendItemRequest(ItemSub::Use, item); break;
    case ItemQuestion::OpenRandomBox: SendItemRequest(ItemSub::OpenRandomBox, item); break;
    case ItemQuestion::StartPeriod: StartPeriod(item); break;
    case ItemQuestion::StartOfferedPeriod:
        if (SendItemRequest(ItemSub::StartPeriod, item))
            g_pMsgMgr->ShowWarning(kMessagePeriodStarted);
        break;
    case ItemQuestion::LockInventory:
        g_pUIHandler->GetUILockInven2()->SetPadlock(item);
        g_pUIHandler->GetUILockInven2()->SetVisible(true);
        break;
    case ItemQuestion::QuickStripToBag:
        if (const std::optional<int> slot = RequireEmptySlot())
            SendItemRequest(ItemSub::QuickStripToBag, item.Towards(*slot));
        break;
    default: break;
    }
}

void CUIChrInventory_New::Sell(const ItemInstance& item)
{
    if (const ItemTableRow* row = ItemTable::Find(item.itemId))
        pending.sell = CUIItemShop::SendSale(item, IsCountedInPieces(*row) ? item.count : 1);
}
