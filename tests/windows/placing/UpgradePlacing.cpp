// The smith's windows.

#include "base/CodeSet.h"
#include "tests/support/TestItems.h"
#include "tests/windows/placing/CraftingCase.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "world/items/ItemSlots.h"

#include <gtest/gtest.h>

using namespace sample_item;

namespace
{
// This and kStrengthRune are also written into single option bytes, where zero means free, so they
// must lie between 1 and 255.
constexpr int32_t kPrism = 12;
constexpr int32_t kStrengthRune = 20;
constexpr int32_t kBlessing = 11001;
constexpr int32_t kPaperShield = 11003;
constexpr int32_t kTwinSeal = 11004;
constexpr int32_t kTongs = 11011;
constexpr int32_t kAwl = 11021;
constexpr int32_t kOptionDust = 11023;
constexpr int32_t kPowder = 11024;
constexpr int32_t kDoubtStone = 11025;
constexpr int32_t kKeepingStone = 11026;
constexpr int32_t kBronzeBell = 11031;
constexpr int32_t kFeastCap = 11101;

// The item's next free upgrade byte.
void AddStone(ItemInstance& item, int32_t stone)
{
    // With 12 in the first byte and zeros after it, adding 20 gives 12, 20. When no byte is free
    // the item stays as it is.
    if (const auto free = std::ranges::find(item.options, 0); free != item.options.end())
        *free = static_cast<uint8_t>(stone);
}

// Zero stands for a cell left empty. The client is not told here, so the caller either shows the
// slots or leaves them to the window's reply.
void TakeNamed(PlacingServer& server, const std::vector<int>& slots)
{
    for (const int slot : slots)
        if (slot != 0)
            server.Take(slot);
}

// Success adds a stone to the gear, and Failure destroys it, whatever was named as aid or guard.
// The materials are used up both times. No slot is shown, as the client has to work out the
// changes from its own request and this reply.
bool AnswerUpgrade(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::Upgrade, request))
        return false;
    const int gear = request.U16();
    const std::vector<int> materials = ReadSlots(request, request.U8());
    const int aid = request.U16();
    const int guard = request.U16();
    if (IsRefused(server, ItemCraftSub::Upgrade, outcome, 11))
        return true;

    TakeNamed(server, materials);
    // One item may fill both places, and it is then taken once: slot 40 in both becomes 40 and 0.
    TakeNamed(server, {aid, guard == aid ? 0 : guard});
    ItemInstance& item = server.At(gear);
    if (outcome == Outcome::Success)
    {
        AddStone(item, kPrism);
        ByteWriter reply = Reply(ItemCraftSub::Upgrade, 4001).U8(1);
        server.Reply(PutRecord(reply, item));
        return true;
    }
    // The id has to be read before the gear is taken, as item refers into the bag and is invalid
    // once the slot is erased.
    server.Reply(Reply(ItemCraftSub::Upgrade, 4002).U8(0).I32(item.itemId));
    server.Take(gear);
    return true;
}

// Only SilentRefusal is refused here. Failure and Refusal alike use up the materials and leave the
// pet as it was.
bool AnswerPetUpgrade(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::UpgradePet, request))
        return false;
    const int pet = request.U16();
    const std::vector<int> materials = ReadSlots(request, request.U8());
    if (outcome == Outcome::SilentRefusal)
    {
        server.Reply(Reply(ItemCraftSub::UpgradePet, 11));
        return true;
    }

    // Unlike in TakeNamed a zero is not skipped, so the client must name filled slots only.
    for (const int slot : materials)
        server.Take(slot, 1);
    // After the flag comes the pet's full record on success, and otherwise just its item id.
    ByteWriter reply = Reply(ItemCraftSub::UpgradePet, 4001).U8(outcome == Outcome::Success);
    if (outcome == Outcome::Success)
        PutRecord(reply, server.At(pet));
    else
        reply.I32(server.At(pet).itemId);
    server.Reply(reply);
    return true;
}

// Two results and a bonus.
ByteWriter& GiveResults(PlacingServer& server, ByteWriter& reply)
{
    // The slots are kept because the records in the reply must carry the places the server chose.
    std::vector<int> slots;
    for (const int32_t itemId : {kRuby, kJade, kPelt})
    {
        // These messages enter the queue before the window's reply, which the caller sends
        // afterwards.
        slots.push_back(server.Give(itemId));
        server.ShowSlot(slots.back());
    }
    reply.U8(2);
    // The inner call writes first, so the records follow in the order of the slots.
    PutRecord(PutRecord(reply, server.At(slots[0])), server.At(slots[1]));
    return PutRecord(reply.U8(1), server.At(slots[2]));
}

// The tool is used up and the gear loses all its options on both Success and Failure. Only Success
// also returns stones. The gear's new state travels in the reply, so its slot is not shown.
bool AnswerTakingOut(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::TakeStonesOut, request))
        return false;
    const int gear = request.U16();
    const int tool = request.U16();
    if (IsRefused(server, ItemCraftSub::TakeStonesOut, outcome, 4106))
        return true;

    TakeNamed(server, {tool});
    server.At(gear).options = {};
    const bool succeeded = outcome == Outcome::Success;
    ByteWriter reply = Reply(ItemCraftSub::TakeStonesOut, succeeded ? 4300 : 4301).U8(succeeded);
    PutRecord(reply, server.At(gear));
    server.Reply(succeeded ? GiveResults(server, reply) : reply);
    return true;
}

// Both named items are used up even on Failure. Success adds an amount and three new items.
bool AnswerMelting(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::Melt, request))
        return false;
    const std::vector<int> slots = ReadSlots(request, 2);
    if (IsRefused(server, ItemCraftSub::Melt, outcome, 4106))
        return true;

    // The bag's changes are told apart.
    TakeNamed(server, slots);
    // This comes before GiveResults, which may put a result into a slot that has just been
    // emptied.
    for (const int slot : slots)
        server.ShowSlot(slot);
    const bool succeeded = outcome == Outcome::Success;
    ByteWriter reply = Reply(ItemCraftSub::Melt, succeeded ? 4200 : 4203).U8(succeeded);
    // The amount stands between the flag and the results, and is left out on Failure.
    server.Reply(succeeded ? GiveResults(server, reply.I64(500)) : reply);
    return true;
}

// The code in the reply tells only whether both items were still there. Without Success they stay
// unchanged and no slot is shown.
bool AnswerAddedOption(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::AddOption, request))
        return false;
    const int gear = request.U16();
    const int rune = request.U16();
    // OK can be pressed again before the reply has come.
    const bool isThere = server.bag.contains(gear) && server.bag.contains(rune);
    if (isThere && outcome == Outcome::Success)
    {
        // The rune's id is read before Take, which may erase its slot.
        AddStone(server.At(gear), server.At(rune).itemId);
        server.Take(rune);
        server.ShowSlot(gear);
        server.ShowSlot(rune);
    }
    server.Reply(Reply(ItemCraftSub::AddOption, isThere ? kSuccess : kRefused));
    return true;
}

// Serves both modes of one window. The flag decides which subs belong to the case, so that each
// leaves the other's requests alone.
bool AnswerSocketWork(PlacingServer& server, ByteReader& request, Outcome outcome, bool opensSocket)
{
    if (request.Read<Command>() != Command::ItemCraft)
        return false;
    const auto sub = request.Read<ItemCraftSub>();
    if (opensSocket ? sub != ItemCraftSub::OpenSocket
                    : !IsOneOf(sub, ItemCraftSub::ChangeOptions, ItemCraftSub::TakeOptionsBack))
        return false;
    const int gear = request.U16();
    // Opening a socket names one more slot, changing options three, and taking options back none.
    const std::vector<int> others = ReadSlots(request, sub == ItemCraftSub::OpenSocket      ? 1
                                                       : sub == ItemCraftSub::ChangeOptions ? 3
                                                                                            : 0);
    // The rest is passed over unread, so Hear's check for leftover bytes says nothing about it.
    request.Skip(request.Remaining());
    if (outcome != Outcome::Success)
    {
        server.Reply(Reply(sub, kRefused));
        return true;
    }

    TakeNamed(server, others);
    ItemInstance& item = server.At(gear);
    // The result is the same each time: 3 in byte 15 and the rune in bytes 16 to 18. The record or
    // the slot message must bring these to the client.
    item.options[15] = 3;
    item.options[16] = item.options[17] = item.options[18] = kStrengthRune;
    ByteWriter reply = Reply(sub, kSuccess);
    // This reply carries no record, so the gear is shown by a slot message. The other two subs put
    // the record into the reply.
    if (sub == ItemCraftSub::TakeOptionsBack)
        server.ShowSlot(gear);
    else
        PutRecord(reply, item);
    server.Reply(reply);
    return true;
}

// Restock compares options, so once the stone is out this sword no longer counts and a new one is
// given.
ItemInstance Stoned(int32_t itemId)
{
    ItemInstance item = ItemAt(0, itemId);
    item.options[0] = kPrism;
    return item;
}

// Shift and a right press in the bag.
void OpenForFirstSword()
{
    // The lowest slot with a sword wins, whatever its options. Without a sword nothing opens.
    for (const int slot : item_slot::kFirstTab)
        if (CUIItemIcon* icon = OwnIconAt(slot); icon && icon->item.itemId == kSword)
        {
            g_pUIHandler->SetInfo(InfoButton::Inventory, true);
            g_pUIHandler->GetInventory()->OpenSocketWindow(*icon);
            return;
        }
}

// Work places the items in the order listed, so the piece to be worked on stands first and its
// materials follow. The named fields must keep the order in which PlacingCase declares them.
[[maybe_unused]] const bool kAdded =
    AddPlacingCase({.name = "upgrade",
                    .items = {ItemAt(0, kSword), ItemAt(0, kRuby, 9), ItemAt(0, kJade, 2),
                              ItemAt(0, kBlessing, 3), ItemAt(0, kPaperShield, 3), ItemAt(0, kTwinSeal)},
                    .open = [] { OpenInMode<CUIItemUpgrade>(0); },
                    .window = WindowOf<CUIItemUpgrade>,
                    .answer = AnswerUpgrade}) &&
    AddPlacingCase({.name = "pet upgrade",
                    .items = {ItemAt(0, kFox), ItemAt(0, kBronzeBell, 3)},
                    .open = Open<CUIItemPetUpgrade>,
                    .window = WindowOf<CUIItemPetUpgrade>,
                    .answer = AnswerPetUpgrade}) &&
    AddPlacingCase({.name = "taking stones out",
                    .items = {Stoned(kSword), ItemAt(0, kTongs, 4)},
                    .open = Open<CUIItemUpgradeInv>,
                    .window = WindowOf<CUIItemUpgradeInv>,
                    .answer = AnswerTakingOut}) &&
    AddPlacingCase({.name = "melting",
                    .items = {ItemAt(0, kJerkin), ItemAt(0, kTongs, 4)},
                    .open = Open<CUIItemMakingInv>,
                    .window = WindowOf<CUIItemMakingInv>,
                    .answer = AnswerMelting}) &&
    AddPlacingCase({.name = "adding an option",
                    .items = {ItemAt(0, kSword), ItemAt(0, kStrengthRune, 2)},
                    .open = OpenForFirstSword,
                    .window = WindowOf<CUIItemSocket>,
                    .answer = AnswerAddedOption}) &&
    AddPlacingCase(
        {.name = "opening sockets",
         .items = {ItemAt(0, kFeastCap), ItemAt(0, kAwl, 3)},
         .open = [] { OpenInMode<CUIItemUpgradeSocket>(0); },
         .window = WindowOf<CUIItemUpgradeSocket>,
         .answer = [](PlacingServer& server, ByteReader& request,
                      Outcome outcome) { return AnswerSocketWork(server, request, outcome, true); }}) &&
    AddPlacingCase(
        {.name = "changing options",
         .items = {ItemAt(0, kFeastCap), ItemAt(0, kOptionDust, 3), ItemAt(0, kPowder, 3),
                   ItemAt(0, kDoubtStone, 2), ItemAt(0, kKeepingStone, 2)},
         .open = [] { OpenInMode<CUIItemUpgradeSocket>(1); },
         .window = WindowOf<CUIItemUpgradeSocket>,
         .answer = [](PlacingServer& server, ByteReader& request,
                      Outcome outcome) { return AnswerSocketWork(server, request, outcome, false); }});
}  // namespace
