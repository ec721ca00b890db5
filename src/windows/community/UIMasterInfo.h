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
    void SetPending(bool) { UNBUILT(); }
    bool IsPending() const
    {
        UNBUILT();
        return false;
    }
    uint32_t GetSelectedDiscipleId() const
    {
        UNBUILT();
        return 0;
    }

    uint32_t inviterId = 0;
    bool invitationAccepted = false;
};
