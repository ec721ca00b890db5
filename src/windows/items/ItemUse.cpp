#include "windows/items/ItemUse.h"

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
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIWebPage.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/Premium.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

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

constexpr int kMasterLevel = 101;
constexpr int kRenameModeCount = 2;
constexpr uint8_t kTargetsEnemy = 1;
constexpr uint8_t kTargetsFriend = 2;
constexpr CodeSet kZonesForPromoted{{22, 27}};

// Tickets with ids in a row open the event pages with keys in a row.
constexpr int32_t kFirstEventTicket = 99002345;
constexpr int32_t kLastEventTicket = 99002348;
constexpr int kFirstEventPage = 6;

constexpr CodeSet kUsedPositions{{11, 13}, 15, 16, 18};  // what has one of these is never worn

CUIChrInventory_New& Bag()
{
    return *g_pUIHandler->GetInventory();
}

// For a use that switches the item on, or off again.
ItemInstance AsToggle(ItemInstance item)
{
    item.reqFlag = item.state == ItemState::Running;
    return item;
}

// ---- Wearing

// The slot that a right press puts the item into, when that can be done now.
std::optional<int> PrepareEquipSlot(const CUIItemIcon& icon, const ItemTableRow& row)
{
    using namespace item_slot;
    const int position = row.equipPos;
    if (position == item_slot::kPet)
    {
        const bool fits = CanWearPetEquipment(icon.item.grade) || Refuse(item_message::kPetLevelTooLow);
        return fits && !g_pMyPlayer->IsRiding() ? std::optional(position) : std::nullopt;
    }
    if (kWeapons.Holds(position))
    {
        const int side = g_pUIHandler->GetUICharacterInfo()->GetWeaponSide();
        return g_pMyPlayer->HasPendingAction() ? std::nullopt : std::optional(position + side);
    }
    if (kGear.Holds(position))
        return position;

    if (!equip_pos::IsGear(position) || icon.CheckSpecialUse())
        return std::nullopt;
    if (kPetEquipment.Holds(position) && g_pMyPlayer->GetPetItem().grade < row.levelReq)
    {
        Refuse(item_message::kPetLevelTooLow);
        return std::nullopt;
    }
    if (kCostume.Holds(position) || kPetEquipment.Holds(position))
        RevealEquipPos(position);
    return position;
}

void OpenChangeCharm(const ItemInstance& charm, const ItemTableRow& row)
{
    CUIItemChange2& change = *g_pUIHandler->GetUIItemChange2();
    change.SetItem(row);
    Bag().Dock(change);
    change.SetVisible(true);
    change.SetCharm(charm);
}

void PutOn(const ItemInstance& item, const ItemTableRow& row, int target)
{
    if (!g_pMyPlayer->CanUseItem(&row, target))
    {
        Refuse(item_message::kCannotWear);
        return;
    }

    PlayOwnItemSound(item.itemId);
    if (const CUIItemIcon* worn = OwnIconAt(target))
        Bag().RequestSwap(ItemSwap::Of(ItemSwap::Kind::Equip, item, worn->item));
    else
        Bag().RequestMove(item.Towards(target));
}

void Wear(const CUIItemIcon& icon, const ItemTableRow& row)
{
    if (row.kind == item_kind::kChangeCharm)
        OpenChangeCharm(icon.item, row);
    else if (row.kind == item_kind::kSetCharm)
        Bag().UseItem(AsToggle(icon.item));
    else if (const std::optional<int> target = PrepareEquipSlot(icon, row))
        PutOn(icon.item, row, *target);
}

// ---- Uses that ask first

void Ask(int32_t message, const ItemInstance& item, ItemQuestion question = ItemQuestion::Use)
{
    Bag().Ask(message, {}, question, item);
}

std::string FormatRunTime(const ItemInstance& item, const ItemTableRow& row)
{
    if (row.periodType == item_period::kMinutes)
        return fmt::format("{} {} ", item.count, GetTableString(kTextMinutes));
    if (row.periodType == item_period::kDays)
        return fmt::format("{} {} ", item.count / kMinutesPerDay, GetTableString(kTextDays));
    return {};
}

void AskTimedUse(const ItemInstance& item, const ItemTableRow& row)
{
    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    if (!RequireFittingForm(row) || (row.kind == item_kind::kFieldCharm && zone && zone->houseClass != 0))
        return;

    const bool fresh = item.state == ItemState::Plain;
    const bool secondCoupon =
        g_Premium.hasBonusCoupon && IsOneOf(row.kind, item_kind::kBonusCoupon, item_kind::kGreatBonusCoupon);
    if (item.state == ItemState::Running)
        Bag().Ask(kMessageAskStop, "", ItemQuestion::Use, AsToggle(item));
    else if (secondCoupon || (fresh && !HasNoActiveTwin(row, item.slot)))
        Refuse(item_message::kAlreadyRunning);
    else if (!fresh && row.kind != item_kind::kCoupon)
        RefuseStartedItem();
    else
        Bag().Ask(item_message::kAskStartPeriod, fresh ? FormatRunTime(item, row) : "", ItemQuestion::Use,
                  item);
}

void AskPremiumUse(const ItemInstance& item, bool isCharge)
{
    int32_t question = kMessageAskPremium;
    if (isCharge)
        question = kMessageAskPremiumCounter;
    else if (g_pUIHandler->GetUIPremiumItemDraw()->HasDraws())
        question = kMessageAskPremiumAgain;
    Ask(question, item, ItemQuestion::Premium);
}

std::string FormatGambleCost(int32_t itemId)
{
    const GamblingItemRow* found = g_pTableMgr->gamblingItems.Find(itemId);
    const GamblingItemRow cost = found ? *found : GamblingItemRow{};

    std::string text;
    for (size_t i = 0; i < cost.amount.size(); ++i)
        if (const int amount = ToInt(cost.amount[i]); amount > 0)
            text += fmt::format("{}{} ", amount, GetTableString(kTextsOfGambleAmounts[i]));
    return text + fmt::format("{}{}", cost.money, GetTableString(kTextGambleMoney));
}

void AskGamble(const ItemInstance& item)
{
    const auto onYes = [item] { Bag().OnConfirm(ItemQuestion::Gamble, item); };
    AskYesNoWithText(kMessageAskGamble, FormatGambleCost(item.itemId), WhileAlive(Bag(), onYes));
}

void AskMasterPlace(const ItemInstance& item)
{
    if (g_MasterGroup.HasExtraPlace())
        Refuse(item_message::kAlreadyRunning);
    else if (g_pMyPlayer->GetLevel() < kMasterLevel)
        Refuse(kMessageMasterLevel);
    else
        Ask(kMessageAskUse, item);
}

// ---- Uses that open a window or go to the server

// Those that open a window of their own when the server says yes.
void UseInWindow(const ItemInstance& item, const CJ8UIBase* window)
{
    if (FindOpen(while_open::kExcludesOthers, window))
        Refuse(kMessageCloseOtherWindows);
    else
        Bag().UseItem(item);
}

// False when the item's skill needs an enemy and none is selected.
bool ChooseSkillTarget(const ItemTableRow& row)
{
    const SkillTableRow* skill = SkillTable::Find(row.skillId);
    const int own = g_pMyPlayer->GetSID();
    const int selected = g_pLifeEntityMgr->GetTargetSID();
    const bool isFriend = selected != kNoSid && (selected == own || IsPartyMember(selected));

    if (!skill || (skill->targetType == kTargetsEnemy && (selected == kNoSid || isFriend)))
        return false;
    const bool onSelected =
        skill->targetType == kTargetsEnemy || (skill->targetType == kTargetsFriend && isFriend);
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

void UseTravelScroll(const ItemInstance& item, const ItemTableRow& row)
{
    const int zoneId = g_pMyPlayer->GetZoneId();
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    if (zone && !zone->warpAllowed)
        Refuse(kMessageNoTravelHere);
    else if (row.kind == item_kind::kSavePointScroll)
        OpenSavePoints(item, zone);
    else if (kZonesForPromoted.Holds(zoneId) && GetClassTier(g_pMyPlayer->m_iClass) == 0)
        Refuse(kMessageNeedsPromotion);
    else
        Bag().UseItem(item);
}

void UseFirework(const ItemInstance& item, const ItemTableRow& row)
{
    CUIBoom& fireworks = *g_pUIHandler->GetUIBoom();
    fireworks.SetFirework(item);
    if (!IsOneOf(row.subKind, item_sub_kind::kBlankFirework, item_sub_kind::kPictureFirework))
        return fireworks.SetVisible(true);

    fireworks.ClearCanvas();
    if (row.subKind == item_sub_kind::kPictureFirework)
        fireworks.LoadPreset();
    fireworks.SendPicture();
}

void UseRecipe(const ItemInstance& item)
{
    CUIItemMix_List& recipes = *g_pUIHandler->GetUIItemMix_List();
    recipes.SetMixId(item.itemId);
    recipes.SetVisible(true);
    Bag().UseItem(item);
}

void UseInventoryKey(const ItemInstance& item)
{
    if (!g_pMyPlayer->IsDyingOrDead() &&
        !g_pUIHandler->IsAnyVisible<CUIChrInventory2, CUIUnlockInven2, CUIItemShop>())
        Bag().UseItem(item);
}

void UseEventTicket(const ItemInstance& item)
{
    if (item.itemId >= kFirstEventTicket && item.itemId <= kLastEventTicket)
        g_pUIHandler->GetUIWebPage()->OpenEventPage(kFirstEventPage + item.itemId - kFirstEventTicket);
    Bag().UseItem(item);
}

void Use(const ItemInstance& item, const ItemTableRow& row)
{
    const CUIHandler& ui = *g_pUIHandler;
    switch (KindOf(row.kind).use)
    {
    case ItemUse::Send: Bag().UseItem(item); break;
    case ItemUse::Nothing: break;
    case ItemUse::Refuse: Refuse(kMessageUnusable); break;

    case ItemUse::Ask: Ask(kMessageAskUse, item); break;
    case ItemUse::AskTimed: AskTimedUse(item, row); break;
    case ItemUse::AskPremium: AskPremiumUse(item, false); break;
    case ItemUse::AskPremiumCharge: AskPremiumUse(item, row.equipPos == equip_pos::kCounter); break;
    case ItemUse::AskReset: Ask(kMessageAskReset, item, ItemQuestion::Reset); break;
    case ItemUse::AskGamble: AskGamble(item); break;
    case ItemUse::AskRandomBox:
        if (g_pTableMgr->gambleRates.Find(item.itemId))
            Ask(kMessageAskUse, item, ItemQuestion::OpenRandomBox);
        else
            Refuse(kMessageCannotOpen);
        break;
    case ItemUse::AskBagExtension:
        if (g_pMyPlayer->m_bSecondTabOpen)
            Refuse(item_message::kAlreadyRunning);
        else
            Ask(kMessageAskUse, item);
        break;
    case ItemUse::AskStorage: Ask(kMessageAskStorage, item); break;
    case ItemUse::AskMasterPlace: AskMasterPlace(item); break;
    case ItemUse::AskInventoryLock: Ask(kMessageAskLockInventory, item, ItemQuestion::LockInventory); break;
    case ItemUse::AskDice:
        if (!ui.IsAnyVisible<CUIDicePlay>())
            Ask(kMessageAskDice, item, ItemQuestion::Dice);
        break;

    case ItemUse::Switch: Bag().UseItem(AsToggle(item)); break;
    case ItemUse::CastSkill:
        if (ChooseSkillTarget(row))
            Bag().UseItem(item);
        break;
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

bool RequireUsable(const CUIItemIcon& icon)
{
    return icon.GetItemSubKind() == item_sub_kind::kAlwaysActivates || !icon.CheckSpecialUse();
}

void UseOwnItem(const CUIItemIcon& icon)
{
    const ItemTableRow& row = *icon.GetRow();
    // Its record may go while it is used.
    const ItemInstance item = icon.item;
    if (KindOf(row.kind).Is(item_trait::kNeverWorn) || kUsedPositions.Holds(row.equipPos))
        Use(item, row);
    else
        Wear(icon, row);
}

bool HasNoActiveTwin(const ItemTableRow& row, int slot)
{
    return !KindOf(row.kind).Is(item_trait::kRunsAlone) ||
           std::ranges::none_of(item_slot::kBag, [&](int other) {
               const CUIItemIcon* icon = other != slot ? OwnIconAt(other) : nullptr;
               return icon && icon->GetItemKind() == row.kind && icon->item.state == ItemState::Running;
           });
}
