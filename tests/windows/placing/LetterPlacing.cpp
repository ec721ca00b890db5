// The letter that is being written.

#include "net/Command.h"
#include "net/commands/MailCommands.h"
#include "tests/support/TestItems.h"
#include "tests/windows/placing/PlacingCase.h"
#include "windows/community/UIPostSub.h"
#include "windows/shell/UIHandler.h"

#include <gtest/gtest.h>

using namespace sample_item;

namespace
{
constexpr uint16_t kSuccess = 10;
constexpr uint16_t kRefused = 4005;

// What is attached stays in the bag until the letter goes.
bool Answer(PlacingServer& server, ByteReader& request, Outcome outcome)
{
    if (request.Read<Command>() != Command::Mail)
        return false;
    const auto sub = request.Read<MailSub>();
    if (sub == MailSub::Attach || sub == MailSub::Detach)
    {
        // What a villager has just taken as rags was free in the bag until then.
        const auto item = server.bag.find(request.U16());
        const int32_t itemId = request.I32();
        const bool accepted = outcome == Outcome::Success && item != server.bag.end();
        EXPECT_TRUE(item == server.bag.end() || item->second.itemId == itemId);
        server.Reply(ByteWriter().U8(Command::Mail).U8(sub).U16(accepted ? kSuccess : kRefused));
    }
    return true;
}

void Open()
{
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    g_pUIHandler->GetUIPostSub()->OpenWrite();
}

[[maybe_unused]] const bool kAdded =
    AddPlacingCase({.name = "a letter",
                    .items = {ItemAt(0, kSword), ItemAt(0, kPotion, 5), ItemAt(0, kPelt, 3)},
                    .open = Open,
                    .window = []() -> CJ8UIBase* { return g_pUIHandler->Existing<CUIPostSub>(); },
                    .answer = Answer});
}  // namespace
