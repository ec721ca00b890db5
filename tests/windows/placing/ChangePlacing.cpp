// The windows that change an item into another, or its look.

#include "data/TableMgr.h"
#include "net/Command.h"
#include "net/commands/CraftingCommands.h"
#include "tests/support/TestItems.h"
#include "tests/windows/placing/PlacingCase.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

using namespace sample_item;

namespace
{
constexpr int32_t kCharm = 11042;
constexpr int32_t kTicket = 11043;
constexpr int32_t kDye = 11045;
constexpr int32_t kCap = 11101;
constexpr uint16_t kDone = 10;
constexpr uint16_t kRefusal = 4005;

// What the server does with an item that may have gone since the client named it.
bool ChangeIfThere(PlacingServer& server, int slot, Outcome outcome)
{
    // Anything but success leaves the bag as it is, and so does a slot that has become empty;
    // callers tell the two apart only by looking themselves.
    if (outcome != Outcome::Success || !server.bag.contains(slot))
        return false;
    // Flips one bit, so that the item differs from what the client last saw.
    server.bag[slot].options[29] ^= 1;
    return true;
}

// Returns false for another command and true once it has replied. The record of the changed item
// follows only on success; a refusal is the bare result.
bool AnswerChange(PlacingServer& server, ByteReader& request, Outcome outcome, Command command)
{
    if (request.Read<Command>() != command)
        return false;
    request.Skip(1);
    const int slot = request.U16();
    const bool changed = ChangeIfThere(server, slot, outcome);
    ByteWriter reply = ByteWriter().U8(command).U8(2).U16(changed ? kDone : kRefusal);
    server.Reply(changed ? PutRecord(reply, server.At(slot)) : reply);
    return true;
}

// The bag alone tells what has become of it.
bool AnswerCharm(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (request.Read<Command>() != Command::ItemCraft ||
        request.Read<ItemCraftSub>() != ItemCraftSub::UseChangeCharm)
        return false;
    const int slot = request.U16();
    const int charm = request.U16();
    // The charm is looked for first, because ChangeIfThere() already alters the item when it
    // succeeds. If either is missing, the request counts as handled but gets no reply.
    if (!server.bag.contains(charm) || !ChangeIfThere(server, slot, outcome))
        return true;
    server.Take(charm);
    server.ShowSlot(slot);
    server.ShowSlot(charm);
    return true;
}

// Serves both directions. Taking a look reads three slots: the item, the one whose look it gets
// and the dye. Restoring reads only the item and sets its look to 0.
bool AnswerLook(PlacingServer& server, ByteReader& request, Outcome outcome, ItemCraftSub wanted)
{
    if (request.Read<Command>() != Command::ItemCraft || request.Read<ItemCraftSub>() != wanted)
        return false;
    const int slot = request.U16();
    const bool takes = wanted == ItemCraftSub::TakeLook;
    const int look = takes ? request.U16() : 0;
    const int dye = takes ? request.U16() : 0;
    const bool succeeds = outcome == Outcome::Success;
    if (succeeds)
    {
        // The look is copied before the loop below takes the item that it comes from.
        server.At(slot).appearanceId = takes ? server.At(look).itemId : 0;
        server.ShowSlot(slot);
    }
    // Both used items leave the bag only when a look is taken, and each slot is shown again so
    // that the client follows.
    if (succeeds && takes)
        for (const int used : {look, dye})
        {
            server.Take(used);
            server.ShowSlot(used);
        }
    server.Reply(ByteWriter().U8(Command::ItemCraft).U8(wanted).U16(succeeds ? kDone : kRefusal));
    return true;
}

ItemInstance Appraised()
{
    ItemInstance ring = ItemAt(0, kRing);
    ring.options[25] = 2;
    return ring;
}

// The options only tell it from other swords.
ItemInstance SecondSword(int32_t look = 0)
{
    ItemInstance sword = ItemAt(0, kSword);
    // A sword without a look of its own gets 1 here, one with a look such as kSabre gets 2.
    sword.options[28] = look == 0 ? 1 : 2;
    sword.appearanceId = look;
    return sword;
}

void OpenSecond(int32_t changeItem)
{
    CUIItemChange2& window = *g_pUIHandler->GetUIItemChange2();
    window.Open(*ItemTable::Find(changeItem));
    // Puts the change item in from the first tab of the bag. The ticket case has no ticket among
    // its items, so there the loop finds nothing and the window opens with the table entry alone.
    // With several stacks the last one would stay.
    for (const int slot : item_slot::kFirstTab)
        if (const CUIItemIcon* icon = OwnIconAt(slot); icon && icon->item.itemId == changeItem)
            window.SetCharm(icon->item);
}

void OpenDress(CUIItemChangeDress::Mode mode)
{
    g_pUIHandler->GetUIItemChangeDress()->Open(mode);
}

template <class Window>
CJ8UIBase* WindowOf()
{
    return g_pUIHandler->Existing<Window>();
}

// The cases are added while the program's globals are set up, before any test runs, and nothing
// reads the constant itself. The && keeps them in order, but a false from one would leave out all
// those after it.
[[maybe_unused]] const bool kAdded =
    AddPlacingCase({.name = "exchange",
                    .items = {ItemAt(0, kSword), ItemAt(0, kJerkin)},
                    .open = [] { g_pUIHandler->GetUIItemChange()->SetVisible(true); },
                    .window = WindowOf<CUIItemChange>,
                    .answer =
                        [](PlacingServer& server, ByteReader& request, Outcome outcome) {
                            // Both change windows share one answer and differ here only in the
                            // command it accepts.
                            return AnswerChange(server, request, outcome, Command::ItemChange);
                        }}) &&
    AddPlacingCase({.name = "change by ticket",
                    .items = {Appraised(), ItemAt(0, kCap)},
                    .open = [] { OpenSecond(kTicket); },
                    .window = WindowOf<CUIItemChange2>,
                    .answer =
                        [](PlacingServer& server, ByteReader& request, Outcome outcome) {
                            return AnswerChange(server, request, outcome, Command::ItemChange2);
                        }}) &&
    AddPlacingCase({.name = "change by charm",
                    .items = {Appraised(), ItemAt(0, kCharm, 3)},
                    .open = [] { OpenSecond(kCharm); },
                    .window = WindowOf<CUIItemChange2>,
                    .answer = AnswerCharm}) &&
    AddPlacingCase({.name = "taking a look",
                    .items = {ItemAt(0, kSword), SecondSword(), ItemAt(0, kDye, 3)},
                    .open = [] { OpenDress(CUIItemChangeDress::Mode::TakeLook); },
                    .window = WindowOf<CUIItemChangeDress>,
                    .answer =
                        [](PlacingServer& server, ByteReader& request, Outcome outcome) {
                            return AnswerLook(server, request, outcome, ItemCraftSub::TakeLook);
                        }}) &&
    AddPlacingCase({.name = "restoring a look",
                    .items = {SecondSword(kSabre)},
                    .open = [] { OpenDress(CUIItemChangeDress::Mode::RestoreLook); },
                    .window = WindowOf<CUIItemChangeDress>,
                    .answer =
                        [](PlacingServer& server, ByteReader& request, Outcome outcome) {
                            return AnswerLook(server, request, outcome, ItemCraftSub::RestoreLook);
                        }});
}  // namespace
