#pragma once

#include "ui/J8UIString.h"
#include "world/items/ItemInstance.h"
#include "world/overhead/ChatTypes.h"

// A piece of one line of a chat window: the sender, some text or an item link.
class CUIChatListRow : public CJ8UIString
{
public:
    std::string sender;  // empty unless it names one
    ItemInstance item;   // its id is 0 unless it is a link
    ChatLineKind kind = ChatLineKind::Normal;
};
