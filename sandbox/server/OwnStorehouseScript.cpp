// The character's own storehouse, with its money and its lock, and the order in it and in the bag.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// Answers the client's requests to sort the bag or the storehouse and to move money between them,
// and opens or locks the storehouse. OwnStorehouseScript routes three commands to handlers that
// change visit.character first and then send the new state. Opening starts in OpenSecondBag, which
// notes the key's slot in the scene. It goes straight on to Open without a password; with one, it
// waits until OnStorehouseLock has checked the client's answer.
enum SortSub : uint8_t
{
    kSort = 1,
    kSlot = 2,
};

enum MoneySub : uint8_t
{
    kDeposit = 1,
    kWithdraw = 2,
};

enum LockSub : uint8_t
{
    kLock = 3,
    kUnlock = 4,
    kAskPassword = 5,
};

using Slots = std::vector<uint16_t>;

// Both ends are included. The last slot must be below 65535, or the 16-bit counter would wrap to 0
// and the loop would not end.
void AddRange(Slots& slots, uint16_t first, uint16_t last)
{
    for (uint16_t slot = first; slot <= last; ++slot)
        slots.push_back(slot);
}

// By their ids, without gaps. The answer is the slots that were or are in use.
Slots PutInOrder(std::map<uint16_t, Item>& items, const Slots& slots)
{
    std::vector<Item> found;
    Slots touched;
    for (const uint16_t slot : slots)
        if (const auto entry = items.find(slot); entry != items.end())
        {
            found.push_back(entry->second);
            items.erase(entry);
            touched.push_back(slot);
        }
    // The sort is stable, so items of the same id keep the order of their slots; they are not
    // merged into one.
    std::ranges::stable_sort(found, {}, &Item::id);
    for (size_t i = 0; i < found.size(); ++i)
    {
        items[slots[i]] = found[i];
        touched.push_back(slots[i]);
    }
    std::ranges::sort(touched);
    touched.erase(std::unique(touched.begin(), touched.end()), touched.end());
    // With nothing to sort, one empty slot is still reported, because Sort needs a last slot to
    // mark.
    return touched.empty() ? Slots{slots.front()} : touched;
}

// The last one ends the client's wait.
void Sort(Visit& visit, Command command, const Slots& slots)
{
    auto& items = visit.character.items;
    const Slots touched = PutInOrder(items, slots);
    for (const uint16_t slot : touched)
    {
        const bool last = slot == touched.back();
        Body body = Body(command).U8(kSlot);
        // The look with contains comes first, because items[slot] alone would add an entry for a
        // slot that has just been emptied.
        PutItem(body, slot, items.contains(slot) ? items[slot] : Item{0, 0}).U8(last);
        if (command == kBagSlot)
            body.U8(last).U16(0);
        visit.Send(body);
    }
}

void SortBag(Visit& visit, Fields& in)
{
    if (in.U8() != kSort)
        return Unscripted(visit, in);
    Slots slots;
    AddRange(slots, Character::kFirstBagSlot, Character::kLastBagSlot);
    // While the second tab is closed its slots stay out of the list, so nothing is moved into them
    // or out of them.
    if (visit.character.secondTabOpen)
        AddRange(slots, Character::kFirstSecondTabSlot, Character::kLastSecondTabSlot);
    Sort(visit, kBagSlot, slots);
}

void SortStorehouse(Visit& visit, Fields& in)
{
    if (in.U8() != kSort)
        return Unscripted(visit, in);
    Slots slots;
    AddRange(slots, Character::kFirstStoredSlot, Character::kLastStoredSlot);
    Sort(visit, kSecondBagSlot, slots);
}

void TellMoney(Visit& visit)
{
    const Character& me = visit.character;
    visit.Send(Body(kStoredMoney).U8(0).I64(me.money).I64(me.storedMoney));
}

// More than there is moves all of it.
void MoveMoney(Visit& visit, Fields& in)
{
    Character& me = visit.character;
    // Any sub other than kDeposit counts as a withdrawal.
    const bool deposits = in.U8() == kDeposit;
    int64_t& from = deposits ? me.money : me.storedMoney;
    int64_t& to = deposits ? me.storedMoney : me.money;
    // A negative amount becomes 0. With 100 coins in the bag, a deposit of 250 moves 100, so
    // neither side falls below zero.
    const int64_t amount = std::clamp<int64_t>(in.I64(), 0, from);
    from -= amount;
    to += amount;
    TellMoney(visit);
}

void Open(Visit& visit)
{
    constexpr uint8_t kStorehouse = 5;
    constexpr uint8_t kOpens = 1;
    // The exchange forgets the slot as it reads it, so one use of a key is not charged twice. The
    // slot is checked again because the bag may have changed while the password was asked. Without
    // a key there the storehouse opens all the same, and nothing is taken.
    if (const auto slot = std::exchange(visit.scene.keySlot, std::nullopt);
        slot && visit.character.items.contains(*slot) && KindOf(ItemIn(visit, *slot).id) == kStorehouseKey)
        Take(visit, *slot);
    // The client has its items already.
    visit.Send(Body(kNpc).U8(kStorehouse).U8(kOpens).U8(0));
    TellMoney(visit);
}

}  // namespace

void OpenSecondBag(Visit& visit, std::optional<uint16_t> keySlot)
{
    visit.scene.keySlot = keySlot;
    if (visit.character.storehousePassword.empty())
        return Open(visit);
    visit.Send(Body(kItemLock).U8(kAskPassword));
}

// False for the requests that are about the lock of single items.
bool OnStorehouseLock(Visit& visit, uint8_t sub, Fields& in)
{
    std::string& password = visit.character.storehousePassword;
    if (sub == kLock)
    {
        const uint16_t padlock = in.U16();
        password = in.Text();
        Take(visit, padlock);
        visit.Send(ReplyTo(in).Text(""));
        return true;
    }
    if (sub != kUnlock)
        return false;
    // A refusal leaves the scene's keySlot as it was, so the key is used up by a later, correct
    // try.
    if (in.Text() != password)
        throw Refusal(kWrongPassword);
    visit.Send(ReplyTo(in));
    Open(visit);
    return true;
}

Script OwnStorehouseScript()
{
    return {.answers = {{kStoredMoney, MoveMoney},
                        {kBagSlot, SortBag},
                        {kSecondBagSlot, SortStorehouse},
                        {kExpansion, Unscripted}},
            .arrive = ShowExtensions};
}

}  // namespace stand_in
