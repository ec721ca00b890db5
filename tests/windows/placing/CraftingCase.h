/*
 * Gives crafting cases their shared steps: opening a window with the bag, recognising a request
 * and building the reply. IsFor() reads the head of a request, so it must come before ReadSlots().
 */
#pragma once

#include "net/Command.h"
#include "net/commands/CraftingCommands.h"
#include "tests/windows/placing/PlacingCase.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIHandler.h"

// What the cases of crafting windows have in common.

inline constexpr uint16_t kSuccess = 10;
inline constexpr uint16_t kRefused = 4005;

template <class Window>
CJ8UIBase* WindowOf()
{
    return g_pUIHandler->Existing<Window>();
}

template <class Window>
void OpenInMode(int mode)
{
    g_pUIHandler->Get<Window>()->SetMode(mode);
    OpenWithBag(*g_pUIHandler->Get<Window>());
}

template <class Window>
void Open()
{
    OpenWithBag(*g_pUIHandler->Get<Window>());
}

inline bool IsFor(ItemCraftSub sub, ByteReader& request)
{
    // With another command the && stops before the sub-command is read.
    return request.Read<Command>() == Command::ItemCraft && request.Read<ItemCraftSub>() == sub;
}

inline ByteWriter Reply(ItemCraftSub sub, uint16_t result)
{
    return ByteWriter().U8(Command::ItemCraft).U8(sub).U16(result);
}

// Success and Failure return false with nothing sent, so the caller must reply. Refusal sends
// kRefused, and any other outcome sends the caller's own silent code.
inline bool IsRefused(PlacingServer& server, ItemCraftSub sub, Outcome outcome, uint16_t silent)
{
    if (outcome == Outcome::Success || outcome == Outcome::Failure)
        return false;
    server.Reply(Reply(sub, outcome == Outcome::Refusal ? kRefused : silent));
    return true;
}

inline std::vector<int> ReadSlots(ByteReader& request, int count)
{
    std::vector<int> slots;
    for (int i = 0; i < count; ++i)
        slots.push_back(request.U16());
    return slots;
}
