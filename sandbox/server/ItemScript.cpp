// Items that change their place. But for dyes, anything may go into any slot.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// Moves, swaps, merges, splits and discards items, and hands the other item requests to their
// handlers. OnItem reads the sub-command and passes on the rest of the fields. Items live in
// visit.character.items, a map from slot to item, where slots below Character::kFirstBagSlot are
// worn. The handlers here look up what the client names, check it, change the map and reply; where
// worn things may be affected, OnSlotsChanged follows with the new looks.
enum Sub : uint8_t
{
    kPickUp = 1,
    kLayDown = 2,
    kMoveItem = 3,
    kUse = 4,
    kSwitchWeapon = 5,
    kMerge = 6,
    kSwap = 7,
    kGamble = 8,
    kSplit = 9,
    kPlayDice = 21,
    kStartPeriod = 22,
    kWearForTime = 33,
    kSwapForTime = 34,
    kSavePlace = 36,
    kReturn = 37,
    kFillBottle = 39,
    kThrowAway = 48,
    kTakeDelivery = 64,
    kAppraise = 65,
    kOpenBox = 66,
    kLook = 17,
};

// Call it after the map has changed, since the equipment is built from what the character has now.
// Both tests can hold in one move, and then both messages go out.
void OnSlotsChanged(Visit& visit, uint16_t first, uint16_t second)
{
    if (Character::IsSeen(first) || Character::IsSeen(second))
        visit.Send(Equipment(visit.Sid(), visit.character));
    if (first == Character::kPetSlot || second == Character::kPetSlot)
        ShowPet(visit);
}

// A dye has the position of a weapon, but nobody wears it.
void CheckWearing(const Item& item, uint16_t slot)
{
    // Moves between bag slots pass, so a dye can be carried about but not put where things are
    // worn.
    if (slot < Character::kFirstBagSlot && KindOf(item.id) == kDye)
        throw Refusal(kNoUseAlone);
}

// Moving onto an occupied slot is refused, and that includes from and to being the same slot.
void MoveTo(Visit& visit, uint16_t from, uint16_t to)
{
    auto& items = visit.character.items;
    if (items.contains(to))
        throw Refusal(kPlaceTaken);
    CheckWearing(ItemIn(visit, from), to);
    // Takes the entry out and copies the item, as the extracted node still carries the old slot as
    // its key. The slot must hold an item by now: extracting an absent key gives a node without a
    // value.
    const Item item = items.extract(from).mapped();
    items[to] = item;
}

void Move(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    // Called for its check alone: the client names both slot and id, and the two have to agree.
    ItemAt(visit, from, id);
    MoveTo(visit, from, to);
    visit.Send(ReplyTo(in).I32(id).U16(from).U16(to));
    OnSlotsChanged(visit, from, to);
}

// The reply comes before what the change brings with it.
void SwapItems(Visit& visit, ByteSpan swap, const Body& reply)
{
    // The swap is read from its raw bytes, because the same bytes are echoed in the reply. They
    // hold a kind, then id, own slot and other slot for each side.
    Fields in(swap);
    in.U8();  // its kind
    const auto readSide = [&] {
        const int32_t id = in.I32();
        const uint16_t from = in.U16();
        in.U16();  // the other's slot
        // A pointer into the map, not a copy, so that the swap below exchanges the items in place
        // while the slots stay as they are.
        return std::pair{from, &ItemAt(visit, from, id)};
    };
    const auto first = readSide();
    const auto second = readSide();
    // Each item is checked against the slot of the other. Both checks come before the reply, so a
    // refused swap is not confirmed first.
    CheckWearing(*first.second, second.first);
    CheckWearing(*second.second, first.first);
    visit.Send(reply);
    std::swap(*first.second, *second.second);
    OnSlotsChanged(visit, first.first, second.first);
}

void Swap(Visit& visit, Fields& in)
{
    const ByteSpan swap = in.TakeRest();
    // The reply is handed over unsent, since SwapItems may still refuse.
    SwapItems(visit, swap, ReplyTo(in).Append(swap));
}

void Merge(Visit& visit, Fields& in)
{
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    Item& source = ItemIn(visit, from);
    Item& target = ItemIn(visit, to);
    if (source.id != target.id || from == to)
        throw Fault("those stacks do not go together");
    if (source.state != target.state)
        throw Refusal(kLockedItem);
    // Moves as much as fits: if 30 are held and the target has room for 20, then 20 move and 10
    // stay. The target must not exceed kLargestStack, or the difference would wrap round to a
    // large number.
    const auto moved = std::min<uint16_t>(source.count, static_cast<uint16_t>(kLargestStack - target.count));
    source.count -= moved;
    target.count += moved;
    // Sent before the erase below, which would leave source dangling.
    visit.Send(ReplyTo(in).I32(target.id).U16(from).U16(source.count).U16(to).U16(target.count));
    if (source.count == 0)
        visit.character.items.erase(from);
}

void Split(Visit& visit, Fields& in)
{
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    const uint16_t count = in.U16();
    Item& source = ItemIn(visit, from);
    // At least one piece has to move and one has to stay, so a stack of 5 can give away 1 to 4.
    // The test for the target slot also catches a split onto itself.
    if (count == 0 || count >= source.count || visit.character.items.contains(to))
        throw Refusal(kPlaceTaken);
    source.count -= count;
    // Copying the whole item lets the new stack keep the state and options of the old one.
    Item part = source;
    part.count = count;
    // source is used again after this insertion; a map keeps references to its other items valid.
    visit.character.items[to] = part;
    Body reply = ReplyTo(in);
    visit.Send(PutItem(PutItem(reply, from, source), to, part));
}

// Goods of the cash shop wait on a strip of their own.
void TakeDelivery(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    ItemAt(visit, from, id);
    if (!Carry(visit, from, to))
        throw Refusal(kPlaceTaken);
    visit.Send(ReplyTo(in).I32(id).U16(from));
}

// ---- Things that are lent for a time, which begins when they are first worn

constexpr uint8_t kStarted = 5;

// Marks the item as started and returns its duration from the item table, which the callers send
// as minutes. No timer is set here.
int32_t StartPeriod(Visit& visit, uint16_t slot)
{
    Item& item = ItemIn(visit, slot);
    item.state = kStarted;
    return Items().Number(item.id, "duration");
}

void WearForTime(Visit& visit, Fields& in)
{
    const uint16_t from = in.U16();
    const int32_t id = in.I32();
    const uint16_t to = in.U16();
    ItemAt(visit, from, id);
    const int32_t minutes = StartPeriod(visit, from);
    // Shown while the item still lies in its old slot, before MoveTo takes it away.
    ShowSlot(visit, from);
    MoveTo(visit, from, to);
    visit.Send(ReplyTo(in).U16(from).I32(minutes).I32(id).U16(to));
    OnSlotsChanged(visit, from, to);
}

void SwapForTime(Visit& visit, Fields& in)
{
    const ByteSpan swap = in.TakeRest();
    Fields first(swap);
    // Skips the kind and the first side's id, five bytes, to reach the first side's slot. Only
    // that item's period starts; the other side is swapped as it is.
    first.Take(1 + sizeof(int32_t));
    const uint16_t slot = first.U16();
    const int32_t minutes = StartPeriod(visit, slot);
    ShowSlot(visit, slot);
    // The minutes go in front of the echoed swap, which sets this reply apart from that of a plain
    // swap.
    SwapItems(visit, swap, ReplyTo(in).I32(minutes).Append(swap));
}

void ThrowAway(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    in.U16();  // the count: it is always all of them
    ItemAt(visit, slot, id);
    ThrowIntoBasket(visit, slot);
    visit.Send(ReplyTo(in));
}

void SwitchWeapon(Visit& visit, Fields& in)
{
    visit.character.weaponSlot = in.U8();
    visit.Send(Equipment(visit.Sid(), visit.character));
}

// The costumes keep the byte as sent, while hat and mask become a plain yes or no. An unknown look
// fails before anything is changed or confirmed.
void ChangeLook(Visit& visit, Fields& in)
{
    enum Look : uint8_t
    {
        kCostumes = 1,
        kHat = 2,
        kMask = 3,
    };
    const uint8_t look = in.U8();
    const uint8_t shown = in.U8();
    Character& me = visit.character;
    switch (look)
    {
    case kCostumes: me.shownCostumes = shown; break;
    case kHat: me.showsHat = shown != 0; break;
    case kMask: me.showsMask = shown != 0; break;
    default: throw Fault("there is no such look");
    }
    visit.Send(ReplyTo(in).U8(look).U8(shown));
}

// Drops whatever was sent and confirms; nothing about the character changes.
void PlayDice(Visit& visit, Fields& in)
{
    in.TakeRest();
    visit.Send(ReplyTo(in));
}

}  // namespace

void OnItem(Visit& visit, Fields& in)
{
    switch (const uint8_t sub = in.U8())
    {
    case kPickUp: return PickUp(visit, in);
    case kLayDown: return LayDown(visit, in);
    case kMoveItem: return Move(visit, in);
    case kSwap: return Swap(visit, in);
    case kMerge: return Merge(visit, in);
    case kSplit: return Split(visit, in);
    case kTakeDelivery: return TakeDelivery(visit, in);
    // The minutes are not needed here, as this reply is a bare confirmation.
    case kStartPeriod: StartPeriod(visit, in.U16()); return visit.Send(ReplyTo(in));
    case kWearForTime: return WearForTime(visit, in);
    case kSwapForTime: return SwapForTime(visit, in);
    case kUse: return UseItem(visit, in);
    case kGamble: return OpenJar(visit, in);
    case kOpenBox: return OpenChest(visit, in);
    case kFillBottle: return FillBottle(visit, in);
    case kAppraise: return Appraise(visit, in);
    case kThrowAway: return ThrowAway(visit, in);
    case kSwitchWeapon: return SwitchWeapon(visit, in);
    case kLook: return ChangeLook(visit, in);
    case kPlayDice: return PlayDice(visit, in);
    case kSavePlace: return SavePlace(visit, in);
    case kReturn: return ReturnToPlace(visit, in);
    default: return Unscripted(visit, in);
    }
}

}  // namespace stand_in
