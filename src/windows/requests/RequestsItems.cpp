/*
 * Builds trade and item requests, mostly from g_StagedItem and g_StagedSwap, which the caller must
 * fill before it sends the command. Each case writes its fields in an order and width of its own,
 * and these are the wire format, so similar cases can't be merged freely.
 */
#include "windows/requests/RequestsItems.h"

#include "windows/character/UICharacterInfo.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/StagedItem.h"
#include "world/player/MyPlayer.h"

namespace
{
// The equipment slots of the two weapons.
constexpr uint8_t kFirstWeapon = 3;
constexpr uint8_t kSecondWeapon = 4;

// Writes the kind, then side a and side b in that order, each as item id, from and to. It returns
// the writer it was given, so that the result can be returned as the body.
ByteWriter& PutSwap(ByteWriter& out, const ItemSwap& swap)
{
    out.U8(swap.kind);
    for (const ItemSwap::Side& side : {swap.a, swap.b})
        out.I32(side.itemId).U16(side.from).U16(side.to);
    return out;
}

// A kind other than Item or Money sends its kind byte alone.
ByteWriter& PutThrownAway(ByteWriter& out, const ItemInstance& item)
{
    out.U8(item.dropKind);
    if (item.dropKind == DropKind::Item)
        out.I32(item.itemId);
    else if (item.dropKind == DropKind::Money)
        out.I64(item.price);
    return out;
}
}  // namespace

RequestBody BuildTrade(TradeSub sub)
{
    ByteWriter request = Request(Command::Trade, sub);
    return sub == TradeSub::Invite ? request.U16(g_pLifeEntityMgr->GetTargetSID()) : request;
}

RequestBody BuildItemAction(ItemSub sub)
{
    ByteWriter request = Request(Command::ItemAction, sub);
    // A reference, so the flag set under Use stays in the staged item after the call.
    ItemInstance& item = g_StagedItem;
    switch (sub)
    {
    // The mark is set while building, before anything is sent.
    case ItemSub::PickUp: g_pMyPlayer->MarkPickUpSent(); return request.U8(item.dropKind).U16(item.dropId);
    case ItemSub::ThrowAway: return PutThrownAway(request, item);
    case ItemSub::Move:
    case ItemSub::QuickStripToBag: return request.I32(item.itemId).U16(item.slot).U16(item.toSlot);
    case ItemSub::Use:
    case ItemSub::Gamble:
        // For these two states the flag follows from the state: Running gives 1, Plain gives 0. In
        // other states the flag already staged is sent.
        if (item.state == ItemState::Plain || item.state == ItemState::Running)
            item.reqFlag = item.state == ItemState::Running;
        return request.I32(item.itemId).U16(item.slot).U8(item.reqFlag);
    case ItemSub::SwitchWeapon:
        if (g_pMyPlayer->HasPendingAction())
            return std::nullopt;
        // A weapon side other than 0 asks for slot 3, and side 0 for slot 4.
        return request.U8(g_pUIHandler->GetUICharacterInfo()->GetWeaponSide() != 0 ? kFirstWeapon
                                                                                   : kSecondWeapon);
    case ItemSub::Merge: return request.U16(item.slot).U16(item.toSlot);
    case ItemSub::Swap:
    case ItemSub::SwapTimed: return PutSwap(request, g_StagedSwap);
    case ItemSub::Split: return request.U16(item.slot).U16(item.toSlot).U16(item.toSlot2);
    case ItemSub::Reset:
    case ItemSub::StartPeriod: return request.U16(item.slot);
    // The same slot is written twice.
    case ItemSub::Dice: return request.I32(item.itemId).U16(item.slot).U16(item.slot);
    case ItemSub::EquipTimed: return request.U16(item.slot).I32(item.itemId).U16(item.toSlot);
    case ItemSub::Destroy: return request.I32(item.itemId).U16(item.slot).U16(item.count);
    case ItemSub::OpenRandomBox: return request.I32(item.itemId).U16(item.slot);
    default: return request;
    }
}
