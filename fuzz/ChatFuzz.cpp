// Takes the input as a chat text, for the tag parser and for every window that shows one.

#include "tests/support/TestWorld.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIChatInput.h"
#include "windows/chat/UIShout.h"
#include "windows/shell/UIHandler.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // On the heap, so that it ends before the statics that its start has made.
    static const auto world = std::make_unique<TestWorld>();
    const std::string text(data, data + size);

    CChatMgr& chat = *g_pUIHandler->GetChatMgr();
    chat.AddChatLine(ChatLineKind::Normal, text, kWhite);
    chat.AddNoticeLine(chat_tags::StripTags(text));
    chat.GetShout()->ShowShout(text);

    chat.SetInputActive(true);
    chat.GetChatInput()->ResetInput();
    chat.AddItemLink(text);
    chat.AddItemLink(text);
    return 0;
}
