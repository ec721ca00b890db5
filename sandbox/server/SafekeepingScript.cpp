// The lock of items, and what can be had back: the things last thrown away, and those last sold.

#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

constexpr uint8_t kLocked = 4;

enum LockSub : uint8_t
{
    kLock = 1,
    kRelease = 2,
    kChangePassword = 6,
    kClearPassword = 7,
};

enum BasketSub : uint8_t
{
    kBuyBack = 1,
    kSoldItems = 2,
    kTakeBack = 3,
    kThrownAway = 4,
    kClear = 5,
};

void SetStates(Visit& visit, const std::vector<uint16_t>& slots, uint8_t state)
{
    for (const uint16_t slot : slots)
    {
        ItemIn(visit, slot).state = state;
        ShowSlot(visit, slot);
    }
}

// Which fields are read depends on the sub-command, so the order of the reads below must stay as
// it is. Locking and releasing carry slots, and changing the password carries a second text.
void OnLock(Visit& visit, Fields& in)
{
    std::string& password = visit.character.lockPassword;
    const uint8_t sub = in.U8();
    // The storehouse's lock shares this command. It is asked before anything more is read, because
    // both take from the same fields.
    if (OnStorehouseLock(visit, sub, in))
        return;
    // The extra byte is read for kLock alone, and a 0 there means that a password is being set for
    // the first time.
    const bool isFirst = sub == kLock && in.U8() == 0;
    std::vector<uint16_t> slots(sub == kLock || sub == kRelease ? in.U8() : 0);
    for (uint16_t& slot : slots)
        slot = in.U16();
    const std::string typed = in.Text();
    const std::string next = sub == kChangePassword ? in.Text() : isFirst ? typed : password;

    const bool anyLocked = std::ranges::any_of(
        visit.character.items, [](const auto& entry) { return entry.second.state == kLocked; });
    // Refused even with the right password, as locked items would be left without one.
    if (sub == kClearPassword && anyLocked)
        throw Refusal(kStillLocked);
    // With nothing locked, a first password is taken without comparison and replaces the former
    // one. Once an item is locked, the typed text has to match.
    const bool accepted = (isFirst && !anyLocked) || typed == password;
    if (accepted)
    {
        password = sub == kClearPassword ? "" : next;
        // For the two password sub-commands the list of slots is empty, so no item changes.
        SetStates(visit, slots, sub == kLock ? kLocked : 0);
    }
    visit.Send(ReplyTo(in, accepted ? kDone : kWrongPassword));
}

// Cells are numbered by position in the list, and TakeBack expects these same numbers.
void Show(Visit& visit, BasketSub list)
{
    const std::vector<Item>& kept = list == kSoldItems ? visit.character.sold : visit.character.basket;
    Body body = Body(kBasket).U8(list).U8(static_cast<uint8_t>(kept.size()));
    uint16_t cell = 0;
    for (const Item& item : kept)
        PutItem(body, cell++, item);
    visit.Send(body);
}

// Holds 12 items. A thirteenth pushes out the oldest, and the others move down one cell.
void Keep(std::vector<Item>& kept, const Item& item)
{
    constexpr size_t kCells = 12;
    if (kept.size() == kCells)
        kept.erase(kept.begin());
    kept.push_back(item);
}

void TakeBack(Visit& visit, Fields& in, bool wasSold)
{
    constexpr int64_t kFee = 1'000'000;
    const int32_t id = in.I32();
    const uint8_t cell = in.U8();
    const uint16_t slot = in.U16();
    Character& me = visit.character;
    std::vector<Item>& kept = wasSold ? me.sold : me.basket;
    // Cells shift as items come and go, so the id must match as well, or an outdated number would
    // fetch a different item.
    if (cell >= kept.size() || kept[cell].id != id)
        throw Fault("no such item is kept there");
    if (me.items.contains(slot))
        throw Refusal(kPlaceTaken);
    // Pay refuses when the purse is too small, so it comes before any change. An item priced at
    // 300 costs 600 to buy back; a thrown-away one costs the flat fee.
    Pay(visit, wasSold ? 2 * PriceFor(me, kept[cell]) : kFee);

    me.items[slot] = kept[cell];
    kept.erase(kept.begin() + cell);
    ShowSlot(visit, slot);
    visit.Send(ReplyTo(in).U8(cell));
    Show(visit, wasSold ? kSoldItems : kThrownAway);
}

void OnBasket(Visit& visit, Fields& in)
{
    switch (const auto sub = static_cast<BasketSub>(in.U8()))
    {
    case kBuyBack:
    case kTakeBack: return TakeBack(visit, in, sub == kBuyBack);
    case kSoldItems:
    case kThrownAway: return Show(visit, sub);
    case kClear: visit.character.basket.clear(); return visit.Send(ReplyTo(in));
    default: return Unscripted(visit, in);
    }
}

}  // namespace

void ThrowIntoBasket(Visit& visit, uint16_t slot)
{
    // A copy, because the count is still needed while Take empties the slot.
    const Item item = ItemIn(visit, slot);
    Keep(visit.character.basket, item);
    Take(visit, slot, item.count);
    Show(visit, kThrownAway);
}

void KeepSold(Visit& visit, const Item& item)
{
    Keep(visit.character.sold, item);
    Show(visit, kSoldItems);
}

Script SafekeepingScript()
{
    return {.answers = {{kItemLock, OnLock}, {kBasket, OnBasket}}};
}

}  // namespace stand_in
