/*
 * Answers the questions that item windows ask before they touch the local player's items, and
 * carries out the small steps they share. The Require and Check functions test one condition each
 * and end in Refuse, which shows a warning and returns false, so a caller can chain them with &&
 * and stop at the first obstacle with a single message. The functions about dropping read the
 * picked-up item from the static pick state of CUIItemWndBase. Icons come from g_pOwnIcons, which
 * may be null, while most of the checks use g_pMyPlayer without testing it.
 */
#include "windows/items/OwnItems.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextAlreadyStarted = 308;
constexpr int32_t kMessageLevelTooLow = 1008;
constexpr int32_t kMessageLevelTooHigh = 1042;
constexpr int32_t kMessagePetLevelTooLow = 1043;
constexpr int32_t kMessageNotInForm = 53227;
constexpr int32_t kMessageOnlyInForm = 53229;

// Whether a pet of that level could wear all the pet equipment that is on.
bool CanWearPetEquipment(uint32_t petLevel)
{
    // Empty slots and icons without a table row do not count against the pet. An equal level is
    // enough: gear for level 30 rules out a pet of 29 but not one of 30.
    for (const int slot : item_slot::kPetEquipment)
        if (const CUIItemIcon* icon = OwnIconAt(slot);
            icon && icon->GetRow() && icon->GetRow()->levelReq > petLevel)
            return false;
    return true;
}
}  // namespace

CUIItemIcon* OwnIconAt(int slot)
{
    return g_pOwnIcons ? g_pOwnIcons->At(slot) : nullptr;
}

CUIItemIcon* StorageIconAt(int slot)
{
    return g_pOwnIcons ? g_pOwnIcons->StorageAt(slot) : nullptr;
}

bool IsOwnIcon(const CUIItemIcon& icon)
{
    // Compares addresses, since a copy in another window can carry the same slot number and item.
    return OwnIconAt(icon.item.slot) == &icon;
}

bool CanPutItem(int slot)
{
    using namespace item_slot;
    const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
    const ItemTableRow* row = source ? source->GetRow() : nullptr;
    // Jewel slots are decided before the test for an occupied slot, so an item already lying there
    // is no reason to refuse at this point.
    if (kJewels.Holds(slot))
        return g_pMyPlayer->CanUseItem(row, slot);
    if (g_pMyPlayer->GetInvenItem(slot))
        return false;
    // With nothing picked up, or for a slot that is neither equipment nor charm, being empty is
    // all that counts.
    if (!source || !(kEquipment.Holds(slot) || kCharms.Holds(slot)))
        return true;
    if (!row)
        return false;

    const PickMode mode = CUIItemWndBase::s_iPickMode;
    // Matters only for goods picked from a shop: with 500 in money and a barterCount of 600 they
    // cannot go straight into an equipment slot. What comes from the bag is not measured against
    // money.
    const bool isAffordable = g_pMyPlayer->m_llMoney >= static_cast<uint32_t>(row->barterCount);
    // A weapon is tested against the position in its own row and not against the slot under the
    // mouse; other gear is tested against that slot.
    return (mode == PickMode::Bag || (mode == PickMode::ShopGoods && isAffordable)) &&
           g_pMyPlayer->CanUseItem(row, kWeapons.Holds(row->equipPos) ? row->equipPos : slot);
}

bool CanDropToStorage(int slot)
{
    return item_slot::kStorage.Holds(slot) && !g_pMyPlayer->GetStorageItem(slot) &&
           CUIItemWndBase::IsItemPicked() &&
           IsOneOf(CUIItemWndBase::s_iPickMode, PickMode::Bag, PickMode::Storage);
}

bool Refuse(int32_t messageId)
{
    g_pMsgMgr->ShowWarning(messageId);
    return false;
}

bool RefuseDrop(int32_t messageId)
{
    CUIItemWndBase::CancelPickedItem();
    return Refuse(messageId);
}

bool RefuseStartedItem()
{
    g_pMsgMgr->ShowString(DisplayKind::Box, GetTableString(kTextAlreadyStarted));
    return false;
}

bool RequireUnlocked(const ItemInstance& item)
{
    // The right side runs only when the left is false, so the warning appears only on refusal. The
    // other one-line checks work the same way.
    return item.state != ItemState::Locked || Refuse(kMessageLocked);
}

bool RequireFree(const ItemInstance& item)
{
    return !PlacedItem::IsHeld(item.slot) || Refuse(item_message::kInWindow);
}

bool RequireRemovable(const ItemInstance& item)
{
    return RequireUnlocked(item) && RequireFree(item);
}

bool RequireItemWindowsClosed()
{
    return !IsAnyOpen(while_open::kBlocksItemUse) || Refuse(item_message::kCloseItemWindows);
}

bool RequireFreeRightPress(const CJ8UIBase* window)
{
    // The two groups of windows are joined into one mask, and `window` is handed on as the one
    // that does not count.
    return !FindOpen(while_open::kTakesItems | while_open::kRefusesItems, window) ||
           Refuse(item_message::kCloseItemWindows);
}

bool RequireNoNumberAsked()
{
    if (!IsAnyOpen(while_open::kTakesNumber))
        return true;
    // Whoever has not noticed types the next number all the same.
    g_pUIHandler->GetUICalculation()->BeginAnew();
    return Refuse(item_message::kOtherWindowOpen);
}

bool RequireMovesUnblocked()
{
    return !IsAnyOpen(while_open::kBlocksItemMoves) || Refuse(item_message::kOtherWindowOpen);
}

bool CheckLevelRange(const ItemTableRow& row)
{
    // Both limits are inclusive, and a levelMax of 0 means no upper limit. With 10 and 20 in the
    // row, levels 10 and 20 pass, 9 is too low and 21 too high.
    const int64_t level = g_pMyPlayer->GetLevel();
    if (level < row.levelReq)
        return Refuse(kMessageLevelTooLow);
    return row.levelMax == 0 || level <= row.levelMax || Refuse(kMessageLevelTooHigh);
}

bool RequireFittingForm(const ItemTableRow& row)
{
    const bool inForm = g_pMyPlayer->m_byForm != 0;
    if (row.useRule == use_rule::kNotInForm && inForm)
        return Refuse(kMessageNotInForm);
    if (row.useRule == use_rule::kOnlyInForm && !inForm)
        return Refuse(kMessageOnlyInForm);
    return true;
}

bool RequireFittingPet(const ItemInstance& item, const ItemTableRow& row)
{
    using namespace item_slot;
    // Unlike the other refusals this one shows no message.
    if (row.equipPos == kPet && g_pMyPlayer->IsRiding())
        return false;
    // For a pet, its own grade serves as the level that the worn pet gear must not exceed. For pet
    // gear it is the grade of the present pet that must reach levelReq.
    const bool fits = row.equipPos == kPet ? CanWearPetEquipment(item.grade)
                                           : !kPetEquipment.Holds(row.equipPos) ||
                                                 g_pMyPlayer->GetPetItem().grade >= row.levelReq;
    return fits || Refuse(kMessagePetLevelTooLow);
}

void PlayOwnItemSound(int32_t itemId)
{
    // An unknown item makes no sound. Without a player the sound is played with no position.
    if (const ItemTableRow* row = ItemTable::Find(itemId))
        g_pMsgMgr->PlaySound(KindOf(row->kind).sound, g_pMyPlayer ? &g_pMyPlayer->GetPosition() : nullptr);
}

Asker ItemAsker()
{
    const CJ8UIBase* bag = g_pUIHandler->IfVisible<CUIChrInventory_New>();
    return bag ? Asker(*bag) : Asker::Player;
}

void RevealEquipPos(int position)
{
    CUICharacterInfo& window = *g_pUIHandler->GetUICharacterInfo();
    // A window that is open already keeps the page the player has chosen.
    if (window.IsVisible())
        return;
    window.SetPage(item_slot::kPetEquipment.Holds(position) ? CharacterPage::Pet : CharacterPage::Character);
    window.SetVisible(true);
    // The bag is docked only once the character window is visible, and only if it is open itself.
    if (CUIChrInventory_New& bag = *g_pUIHandler->GetInventory(); bag.IsVisible())
        bag.Dock(window);
}
