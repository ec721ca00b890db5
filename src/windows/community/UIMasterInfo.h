#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMasterInfo : public CUIUnbuiltWindow
{
public:
    bool IsTokenActive() const
    {
        UNBUILT();
        return false;
    }

    bool IsInGroup() const
    {
        UNBUILT();
        return false;
    }

    bool IsGroupMember(int /*characterId*/) const
    {
        UNBUILT();
        return false;
    }
};
