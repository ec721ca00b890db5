// The windows that make new things of others, or take things away.

#include "base/CodeSet.h"
#include "net/commands/NpcServiceCommands.h"
#include "tests/support/TestItems.h"
#include "tests/windows/placing/CraftingCase.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemRags.h"

#include <gtest/gtest.h>

using namespace sample_item;

namespace
{
constexpr int32_t kAmberBead = 10001;
constexpr int32_t kHerb = 4002;
constexpr int32_t kOre = 4003;
constexpr int32_t kSpice = 11082;
constexpr int32_t kGoldLeaf = 11084;
constexpr int32_t kStew = 11091;
constexpr int32_t kFeastCap = 11101;
constexpr int32_t kSilkCap = 11102;
constexpr int32_t kLuckJar = 10041;
constexpr int32_t kSealedChest = 10042;
constexpr int32_t kPeltMixture = 5;

// For requests whose items stay free in the bag: another may have used them up before the client hears of it.
// The server takes only what no other window does, or that one's request would come too late.
bool AreLeft(const PlacingServer& server, const std::vector<std::pair<int, int>>& slotsAndCounts)
{
    // Each pair is checked on its own against the bag as it is now. The kind of item counts as
    // well as the number, since Give refills the lowest free slot and a slot the client named may
    // by now hold something else.
    return std::ranges::all_of(slotsAndCounts, [&](const auto& wanted) {
        const auto entry = server.bag.find(wanted.first);
        return entry != server.bag.end() && entry->second.count >= wanted.second &&
               IsOneOf(entry->second.itemId, kPelt, kNotes, kStew, kLuckJar, kSealedChest);
    });
}

// Take has to come first, because ShowSlot copies the slot as it is at that moment.
void TakeAway(PlacingServer& server, int slot, int count)
{
    server.Take(slot, count);
    server.ShowSlot(slot);
}

// Serves both modes of the making window, which differ in sub and in the number of extra slots.
// Success and Failure both use up the named items, but only Success puts a tonic into the target
// slot.
bool AnswerMaking(PlacingServer& server, ByteReader& request, Outcome outcome, ItemCraftSub sub)
{
    if (!IsFor(sub, request))
        return false;
    EXPECT_EQ(request.U8(), 3);
    std::vector<std::pair<int, int>> used{{request.U16(), 1}};
    // These two slots each come with a count byte, unlike the first one, which stands for a single
    // piece.
    for (int i = 0; i < 2; ++i)
    {
        const int slot = request.U16();
        used.emplace_back(slot, request.U8());
    }
    // Make sends one extra slot and MakeFine two. Zero is a cell left empty and must not reach
    // TakeAway.
    for (const int extra : ReadSlots(request, sub == ItemCraftSub::Make ? 1 : 2))
        if (extra != 0)
            used.emplace_back(extra, 1);
    // The client picks the target itself, and another window's result may have landed there since.
    // The request is then refused, so that item is not overwritten.
    const int target = request.U16();
    if (server.bag.contains(target))
        outcome = Outcome::Refusal;
    if (IsRefused(server, sub, outcome, kSuccess))
        return true;

    // Nothing is taken before the refusal above, so a refused request leaves the bag as it was.
    for (const auto& [slot, count] : used)
        TakeAway(server, slot, count);
    const bool succeeded = outcome == Outcome::Success;
    if (succeeded)
    {
        // Give would choose the lowest free slot, but the client has already named one.
        server.bag[target] = ItemAt(target, kTonic);
        server.ShowSlot(target);
    }
    server.Reply(Reply(sub, succeeded ? 4104 : 4105).U8(succeeded));
    return true;
}

// Both items stay in the bag whatever happens. Success swaps all their options. Failure changes
// nothing yet is still answered with kSuccess, so only the last byte tells the two apart.
bool AnswerHandover(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::HandOver, request))
        return false;
    const std::vector<int> slots = ReadSlots(request, 2);
    if (IsRefused(server, ItemCraftSub::HandOver, outcome, kRefused))
        return true;
    if (outcome == Outcome::Success)
        std::swap(server.At(slots[0]).options, server.At(slots[1]).options);
    for (const int slot : slots)
        server.ShowSlot(slot);
    server.Reply(Reply(ItemCraftSub::HandOver, kSuccess).U8(outcome == Outcome::Success));
    return true;
}

// Takes one piece from each named slot and gives a jerkin. Failure and both refusals are answered
// alike, before anything is taken.
bool AnswerMix(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (!IsFor(ItemCraftSub::Mix, request))
        return false;
    // The mixing case opens the window with the same number.
    EXPECT_EQ(request.I32(), kPeltMixture);
    std::vector<std::pair<int, int>> used;
    for (const int slot : ReadSlots(request, request.U8()))
        used.emplace_back(slot, 1);
    // Read only to get past it, as Hear expects a claimed request to be read to its end.
    request.U16();
    if (!AreLeft(server, used) || outcome != Outcome::Success)
    {
        server.Reply(Reply(ItemCraftSub::Mix, kRefused));
        return true;
    }
    for (const auto& [slot, count] : used)
        TakeAway(server, slot, count);
    // The used slots are emptied first, so the jerkin may go into one of them. The client then
    // hears of the empty slot before it hears of the jerkin.
    server.ShowSlot(server.Give(kJerkin));
    server.Reply(Reply(ItemCraftSub::Mix, 4112).U8(0).I32(kJerkin).U8(0).U8(0));
    return true;
}

// Answers two subs and so reads the header itself. Closing is accepted whatever outcome was drawn.
bool AnswerCube(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (request.Read<Command>() != Command::ItemCraft)
        return false;
    const auto sub = request.Read<ItemCraftSub>();
    if (sub == ItemCraftSub::CloseCube)
    {
        server.Reply(Reply(sub, kSuccess));
        return true;
    }
    if (sub != ItemCraftSub::FillCube)
        return false;
    std::vector<std::pair<int, int>> used;
    for (const int slot : ReadSlots(request, request.U8()))
        used.emplace_back(slot, 1);
    const bool accepted = AreLeft(server, used) && outcome == Outcome::Success;
    // The request names slots without counts, and the whole stack goes: a stew of three is taken
    // as three.
    if (accepted)
        for (const auto& [slot, count] : used)
            TakeAway(server, slot, server.At(slot).count);
    if (accepted)
        server.Reply(Reply(sub, kSuccess).I32(0));
    else
        server.Reply(Reply(sub, kRefused));
    return true;
}

// Serves rags and disposal, whose requests share one form: a count byte, then a 16-bit slot and a
// 16-bit number for each entry. The list is accepted or turned down as a whole.
bool AnswerList(PlacingServer& server, ByteReader& request, NpcServiceSub sub)
{
    if (request.Read<Command>() != Command::NpcService || request.Read<NpcServiceSub>() != sub)
        return false;
    std::vector<std::pair<int, int>> listed;
    for (int left = request.U8(); left > 0; --left)
    {
        const int slot = request.U16();
        listed.emplace_back(slot, request.U16());
    }
    const bool accepted = AreLeft(server, listed);
    if (accepted)
        for (const auto& [slot, count] : listed)
            TakeAway(server, slot, count);
    // Disposal has no reply of its own. The client learns of it through the slot messages, and
    // hears nothing when the list is turned down.
    if (sub != NpcServiceSub::Rags)
        return true;
    ByteWriter reply = ByteWriter().U8(Command::NpcService).U8(NpcServiceSub::Rags).U8(accepted ? 1 : 2);
    server.Reply(accepted ? reply.I32(kHerb) : reply);
    return true;
}

// Two options are set so that a handover has something to move, and Compare can tell whether it
// did.
ItemInstance Adorned(int32_t itemId)
{
    ItemInstance item = ItemAt(0, itemId);
    item.options[0] = item.options[1] = 12;
    return item;
}

// AddPlacingCase returns true, so the chain runs on to its last case. Hear offers requests to the
// cases in the order they were added, so each answer has to return false for what belongs to
// another.
[[maybe_unused]] const bool kAdded =
    AddPlacingCase({"making",
                    {ItemAt(0, kRuby, 2), ItemAt(0, kOre, 6), ItemAt(0, kHerb, 6), ItemAt(0, kSpice, 2)},
                    [] { OpenInMode<CUIItemMaking>(0); },
                    WindowOf<CUIItemMaking>,
                    [](PlacingServer& server, ByteReader& request, Outcome outcome) {
                        return AnswerMaking(server, request, outcome, ItemCraftSub::Make);
                    }}) &&
    AddPlacingCase(
        {"making of jewels",
         {ItemAt(0, kAmberBead, 2), ItemAt(0, kOre, 6), ItemAt(0, kHerb, 6), ItemAt(0, kGoldLeaf, 2)},
         [] { OpenInMode<CUIItemMaking>(2); },
         WindowOf<CUIItemMaking>,
         [](PlacingServer& server, ByteReader& request, Outcome outcome) {
             return AnswerMaking(server, request, outcome, ItemCraftSub::MakeFine);
         }}) &&
    AddPlacingCase({"handover",
                    {Adorned(kFeastCap), ItemAt(0, kSilkCap)},
                    Open<CUIItemHandover>,
                    WindowOf<CUIItemHandover>,
                    AnswerHandover}) &&
    AddPlacingCase({"mixing",
                    {ItemAt(0, kPelt), ItemAt(0, kPelt, 2), ItemAt(0, kPelt, 3)},
                    [] { g_pUIHandler->GetUIItemMix()->Open(kPeltMixture); },
                    WindowOf<CUIItemMix>,
                    AnswerMix}) &&
    AddPlacingCase({"cube",
                    {ItemAt(0, kStew, 3), ItemAt(0, kFeastCap)},
                    Open<CUIItemCube>,
                    WindowOf<CUIItemCube>,
                    AnswerCube}) &&
    AddPlacingCase({"rags",
                    {ItemAt(0, kPelt, 2), ItemAt(0, kNotes)},
                    Open<CUIItemRags>,
                    WindowOf<CUIItemRags>,
                    [](PlacingServer& server, ByteReader& request, Outcome) {
                        // The drawn outcome is ignored, as AnswerList decides by what is left in
                        // the bag.
                        return AnswerList(server, request, NpcServiceSub::Rags);
                    }}) &&
    AddPlacingCase({"disposal",
                    {ItemAt(0, kLuckJar), ItemAt(0, kSealedChest)},
                    Open<CUIItemDelete>,
                    WindowOf<CUIItemDelete>,
                    [](PlacingServer& server, ByteReader& request, Outcome) {
                        return AnswerList(server, request, NpcServiceSub::DeleteItems);
                    }});
}  // namespace
