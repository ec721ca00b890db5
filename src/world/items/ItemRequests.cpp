/*
 * Builds the item requests and sends them to the server. Each overload of SendItemRequest writes
 * the fields its sub-command needs and also keeps local records, such as the pick-up mark and the
 * swaps asked for. SendItemRequestOnce adds a guard against asking again while a reply is out, and
 * SendItemUse goes through it.
 */
#include "world/items/ItemRequests.h"

#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "world/items/AskedSwaps.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
ByteWriter& PutSwap(ByteWriter& out, const ItemSwap& swap)
{
    out.U8(swap.kind);
    for (const ItemSwap::Side& side : {swap.a, swap.b})
        out.I32(side.itemId).U16(side.from).U16(side.to);
    return out;
}

// A drop kind of None writes its one byte and nothing after it.
ByteWriter& PutThrownAway(ByteWriter& out, const ItemInstance& item)
{
    out.U8(item.dropKind);
    if (item.dropKind == DropKind::Item)
        out.I32(item.itemId);
    else if (item.dropKind == DropKind::Money)
        out.I64(item.price);
    return out;
}

// The field order is part of the protocol and differs between requests: Use puts the id before the
// slot, EquipTimed the slot before the id. A sub-command without a case goes out with no fields.
ByteWriter BuildItemRequest(ItemSub sub, const ItemInstance& item)
{
    ByteWriter request = Request(Command::ItemAction, sub);
    switch (sub)
    {
    case ItemSub::PickUp: return request.U8(item.dropKind).U16(item.dropId);
    case ItemSub::ThrowAway: return PutThrownAway(request, item);
    case ItemSub::Move:
    case ItemSub::QuickStripToBag: return request.I32(item.itemId).U16(item.slot).U16(item.toSlot);
    case ItemSub::Use:
    case ItemSub::Gamble: return request.I32(item.itemId).U16(item.slot).U8(item.reqFlag);
    case ItemSub::Merge: return request.U16(item.slot).U16(item.toSlot);
    case ItemSub::Split: return request.U16(item.slot).U16(item.toSlot).U16(item.toSlot2);
    case ItemSub::Reset:
    case ItemSub::StartPeriod: return request.U16(item.slot);
    case ItemSub::Dice: return request.I32(item.itemId).U16(item.slot).U16(item.slot);
    case ItemSub::EquipTimed: return request.U16(item.slot).I32(item.itemId).U16(item.toSlot);
    case ItemSub::Destroy: return request.I32(item.itemId).U16(item.slot).U16(item.count);
    case ItemSub::OpenRandomBox: return request.I32(item.itemId).U16(item.slot);
    default: return request;
    }
}
}  // namespace

// The item is a copy, so setting the flag does not touch the caller's. For Use and Gamble a
// running item gets 1 and a plain one 0; in other states the caller's flag is sent as it is.
bool SendItemRequest(ItemSub sub, ItemInstance item)
{
    if (sub == ItemSub::PickUp)
        g_pMyPlayer->MarkPickUpSent();
    else if ((sub == ItemSub::Use || sub == ItemSub::Gamble) &&
             (item.state == ItemState::Plain || item.state == ItemState::Running))
        item.reqFlag = item.state == ItemState::Running;

    return SendCommand(BuildItemRequest(sub, item));
}

bool SendItemRequest(ItemSub sub, const ItemSwap& swap)
{
    ByteWriter request = Request(Command::ItemAction, sub);
    if (!SendCommand(PutSwap(request, swap)))
        return false;
    // Noted only after a successful send, so that a failed one leaves no swap on record.
    g_AskedSwaps.Add(swap.a.from, swap.b.from);
    return true;
}

// False means that nothing went out now, either because an earlier request is still pending or
// because sending failed.
bool SendItemRequestOnce(Pending& reply, ItemSub sub, const ItemInstance& item)
{
    if (reply)
        return false;
    reply = SendItemRequest(sub, item);
    return reply.IsOut();
}

bool SendItemUse(const ItemInstance& item)
{
    // All uses share this one pending reply, so a second item cannot be used while the first is
    // unanswered.
    return SendItemRequestOnce(g_PendingItems.use, ItemSub::Use, item);
}

void RequestOtherWeapon()
{
    if (!g_pMyPlayer->HasPendingAction() && !g_pMyPlayer->IsDyingOrDead())
        SendCommand(Request(Command::ItemAction, ItemSub::SwitchWeapon).U8(GetSpareWeaponSlot()));
}

void DestroyItem(const ItemInstance& item)
{
    // `count` says how many pieces go, so a caller that wants to destroy part of a stack sets it
    // first.
    SendItemRequest(ItemSub::Destroy, item);
}
