// What is made of items.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace stand_in
{
namespace
{

// Answers crafting requests. OnCrafting reads one byte that names the work and passes the rest of
// the request to the function for it, or to OnMaking when no case matches. The functions here read
// bag slots from the request, change those items and send a reply, or throw a Fault or a Refusal
// to break off. Where the work has a price and a check can refuse it, the check belongs before
// Pay, since nothing here gives money back.
enum Sub : uint8_t
{
    kUpgrade = 2,
    kMelt = 5,
    kTakeStonesOut = 6,
    kUpgradePet = 8,
    kAddOption = 16,
    kOpenSocket = 22,
    kChangeOptions = 23,
    kTakeOptionsBack = 24,
    kForge = 32,
    kCook = 33,
    kTakeLook = 34,
    kRestoreLook = 36,
    kUseCharmOfChange = 40,
};

constexpr uint16_t kTakesTool = 4121;
constexpr uint16_t kNoOptionRoom = 6041;
constexpr uint16_t kNoOption = 6045;
constexpr int32_t kOre = 4003;
constexpr uint8_t kFirstRune = 20;
constexpr size_t kSafeUpgrades = 2;

// The client's window takes it off the bag by itself. Slot 0 stands for nothing.
void UseUp(Visit& visit, uint16_t slot, uint16_t count = 1)
{
    // The entry goes when its count reaches zero, and with it any reference to the item: two of
    // three leave one, three of three erase it.
    if (slot != 0 && (ItemIn(visit, slot).count -= count) == 0)
        visit.character.items.erase(slot);
}

// ---- What the client's windows name for the work

int64_t UpgradeCost(const Item& item, int materials)
{
    // One more than the filled bytes among the first sixteen; each further material doubles the
    // price. Two filled bytes, a barterCount of 500 and three materials give 3 * 500 * 4 / 10 =
    // 600.
    const auto upgradeBytes = std::span(item.options).first<16>();
    const int64_t level = 17 - std::ranges::count(upgradeBytes, 0);
    return ((level * Items().Number(item.id, "barterCount")) << (materials - 1)) / 10;
}

int64_t PetUpgradeCost(size_t upgrades, int materials)
{
    constexpr int64_t kPerLevel = 20'000;
    return kPetLevel * static_cast<int64_t>(upgrades + 1) * materials * kPerLevel;
}

int64_t MeltingCost(const Item& item)
{
    static const SampleTable meltings("tb_itemmelting");
    return meltings.Number(item.id, "cost");
}

// By the last stone of all, whichever comes out.
int64_t TakingOutCost(const Item& item)
{
    // Needs at least one option that is not zero, or there is nothing to read at rend.
    // TakeStonesOut makes sure of that before it asks for the price.
    const uint8_t stone =
        *std::find_if(item.options.rbegin(), item.options.rend(), [](uint8_t option) { return option != 0; });
    const auto worth = static_cast<int64_t>(std::pow(Items().Number(stone, "baseValue"), 1.5));
    return worth * Items().Number(item.id, "barterCount") / 100;
}

int64_t SocketCost(const Item& item)
{
    return int64_t{Items().Number(item.id, "costFactor")} * Items().Number(item.id, "baseValue");
}

// ---- The work

// Every third upgrade fails. A guard then saves the item.
void Upgrade(Visit& visit, Fields& in)
{
    constexpr uint16_t kSucceeded = 4001;
    constexpr uint16_t kFailed = 4002;
    constexpr uint16_t kUnharmed = 4020;

    const uint16_t slot = in.U16();
    const uint8_t materials = in.U8();
    // The count less one is the shift in UpgradeCost, so a zero must not get that far.
    if (materials < 1 || materials > 3)
        throw Fault("an upgrade takes one to three materials");
    Pay(visit, UpgradeCost(ItemIn(visit, slot), materials));
    int32_t material = 0;
    for (uint8_t left = materials; left > 0; --left)
    {
        const uint16_t from = in.U16();
        // Read before UseUp, which may erase the entry. The last material named gives the option.
        material = ItemIn(visit, from).id;
        UseUp(visit, from);
    }
    const uint16_t aid = in.U16();
    const uint16_t guard = in.U16();
    UseUp(visit, aid);
    UseUp(visit, guard == aid ? uint16_t{0} : guard);

    Item& item = ItemIn(visit, slot);
    // The first zero byte is to take the option. At index 0 or 1 the upgrade succeeds; with both
    // filled it fails. A full item gives end(), which fails as well, so nothing is written behind
    // the options.
    const auto free = std::ranges::find(item.options, 0);
    const bool succeeded = free < item.options.begin() + kSafeUpgrades;
    if (!succeeded && guard == 0)
    {
        // Sent before the erase, because item refers into the bag.
        visit.Send(ReplyTo(in, kFailed).U8(0).I32(item.id));
        visit.character.items.erase(slot);
        return;
    }
    if (succeeded)
        *free = static_cast<uint8_t>(material);
    Body reply = ReplyTo(in, succeeded ? kSucceeded : kUnharmed).U8(1);
    visit.Send(PutItem(reply, slot, item));
}

void UpgradePet(Visit& visit, Fields& in)
{
    constexpr uint16_t kSucceeded = 4001;
    constexpr size_t kFirstUpgrade = 10;  // each has two bytes

    const uint16_t slot = in.U16();
    const uint8_t materials = in.U8();
    Item& pet = ItemIn(visit, slot);
    // Stops at the first pair whose leading byte is zero. With bytes 10 and 12 filled that is 14:
    // two upgrades are done, and the third is paid for. Without a free pair, at() throws before
    // any payment.
    size_t next = kFirstUpgrade;
    while (pet.options.at(next) != 0)
        next += 2;
    Pay(visit, PetUpgradeCost((next - kFirstUpgrade) / 2, materials));
    for (uint8_t left = materials; left > 0; --left)
        UseUp(visit, in.U16());
    pet.options[next] = 1;
    Body reply = ReplyTo(in, kSucceeded).U8(1);
    visit.Send(PutItem(reply, slot, pet));
}

// The bag hears of the new item before its window does, which shows a slot of its own, not a stack that was
// there.
void Yield(Visit& visit, Body& reply, int32_t itemId)
{
    const uint16_t slot = FreeSlotOf(visit.character);
    visit.character.items[slot] = {itemId};
    ShowSlot(visit, slot);
    PutItem(reply.U8(1), slot, {itemId});
    reply.U8(0);  // no bonus
}

void Melt(Visit& visit, Fields& in)
{
    constexpr uint16_t kMelted = 4200;
    constexpr int64_t kScrapValue = 25;

    const uint16_t slot = in.U16();
    // The scrap is set off against the price: a cost of 1000 takes 975, and the reply names the
    // 25.
    Pay(visit, MeltingCost(ItemIn(visit, slot)) - kScrapValue);
    Take(visit, slot);
    if (const uint16_t tool = in.U16(); tool != 0)
        Take(visit, tool);
    Body reply = ReplyTo(in, kMelted).U8(1).I64(kScrapValue);
    Yield(visit, reply, kOre);
    visit.Send(reply);
}

// The last one that went in.
void TakeStonesOut(Visit& visit, Fields& in)
{
    constexpr uint16_t kTakenOut = 4300;

    const uint16_t slot = in.U16();
    const uint16_t tool = in.U16();
    FreeSlotOf(visit.character);
    Item& item = ItemIn(visit, slot);
    // The stones are counted from the front up to the first zero, so of 5, 7, 0 it is the 7 that
    // comes out. The price is taken while it is still in its byte.
    const auto free = std::ranges::find(item.options, 0);
    if (free == item.options.begin())
        throw Fault("there is no stone to take out");
    const uint8_t stone = *(free - 1);
    Pay(visit, TakingOutCost(item));
    UseUp(visit, tool);
    *(free - 1) = 0;
    Body reply = ReplyTo(in, kTakenOut).U8(1);
    PutItem(reply, slot, item);
    Yield(visit, reply, stone);
    visit.Send(reply);
}

void RequireOptionRoom(const Item& item)
{
    if (item.options[kOptionCountByte] >= Items().Number(item.id, "extraOptionSlots"))
        throw Refusal(kNoOptionRoom);
}

void PutOption(Item& item, uint8_t option)
{
    RequireOptionRoom(item);
    // The count grows first and then serves as the offset: the second option lands two bytes
    // behind the count byte, where ChangeOptions looks for it.
    item.options.at(kOptionCountByte + ++item.options[kOptionCountByte]) = option;
}

void AddOption(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    const uint16_t rune = in.U16();
    // A refusal in PutOption comes before Take, so the rune stays in the bag.
    PutOption(ItemIn(visit, slot), static_cast<uint8_t>(ItemIn(visit, rune).id));
    ShowSlot(visit, slot);
    Take(visit, rune);
    visit.Send(ReplyTo(in));
}

// Turns each option into another of the three.
void ChangeOptions(Item& item, int by)
{
    for (size_t i = 1; i <= item.options[kOptionCountByte]; ++i)
    {
        uint8_t& option = item.options.at(kOptionCountByte + i);
        // A step of 1 leads from 20 to 21, to 22 and back to 20. A step of 2 goes the other way,
        // from 20 to 22, which is how TakeOptionsBack undoes one change.
        option = static_cast<uint8_t>(kFirstRune + (option - kFirstRune + by) % 3);
    }
}

void WorkOnSockets(Visit& visit, Sub sub, Fields& in)
{
    const uint16_t slot = in.U16();
    Item& item = ItemIn(visit, slot);
    const uint16_t tool = in.U16();
    if (tool == 0)
        throw Refusal(kTakesTool);
    // Opening needs room for an option, changing needs an option to change. Both are settled
    // before Pay.
    if (sub == kOpenSocket)
        RequireOptionRoom(item);
    else if (item.options[kOptionCountByte] == 0)
        throw Refusal(kNoOption);
    Pay(visit, SocketCost(item));
    UseUp(visit, tool);
    for (int left = sub == kOpenSocket ? 0 : 2; left > 0; --left)
        UseUp(visit, in.U16());
    in.TakeRest();  // the options that are to stay

    if (sub == kOpenSocket)
        PutOption(item, kFirstRune);
    else
        ChangeOptions(item, 1);
    Body reply = ReplyTo(in);
    visit.Send(PutItem(reply, slot, item));
}

void TakeOptionsBack(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    ChangeOptions(ItemIn(visit, slot), 2);
    ShowSlot(visit, slot);
    visit.Send(ReplyTo(in));
}

void OnCrafting(Visit& visit, Fields& in)
{
    const auto sub = static_cast<Sub>(in.U8());
    switch (sub)
    {
    case kUpgrade: return Upgrade(visit, in);
    case kUpgradePet: return UpgradePet(visit, in);
    case kMelt: return Melt(visit, in);
    case kTakeStonesOut: return TakeStonesOut(visit, in);
    case kAddOption: return AddOption(visit, in);
    case kOpenSocket:
    case kChangeOptions: return WorkOnSockets(visit, sub, in);
    case kTakeOptionsBack: return TakeOptionsBack(visit, in);
    case kForge:
    case kCook: return OnProduction(visit, sub, in);
    case kTakeLook:
    case kRestoreLook: return OnLookChange(visit, sub, in);
    case kUseCharmOfChange: return OnCharmOfChange(visit, in);
    default: return OnMaking(visit, sub, in);
    }
}

}  // namespace

Script CraftingScript()
{
    return {.answers = {{kCrafting, OnCrafting}}};
}

}  // namespace stand_in
