#pragma once

#include "windows/shell/UIUnbuiltWindow.h"
#include "world/Friends.h"

class CUIFriendList : public CUIUnbuiltWindow
{
public:
    std::string GetPendingName() const
    {
        UNBUILT();
        return {};
    }

    FriendKind tab = FriendKind::Friend;
    int32_t selectedId = 0;
};
