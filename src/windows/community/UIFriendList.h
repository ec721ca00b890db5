#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

enum class FriendKind : uint8_t
{
    Friend = 0,
    Blocked = 1,
};

class CUIFriendList : public CUIUnbuiltWindow
{
public:
    bool IsNotListed(const std::string& name, FriendKind) const
    {
        UNBUILT();
        return !name.empty();
    }

    std::string GetPendingName() const
    {
        UNBUILT();
        return {};
    }

    FriendKind tab = FriendKind::Friend;
    int32_t selectedId = 0;
};
