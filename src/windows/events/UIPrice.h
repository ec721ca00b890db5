#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPrice : public CUIUnbuiltWindow
{
public:
    void UpdateChance() { UNBUILT(); }
    int32_t GetEventId() const
    {
        UNBUILT();
        return 0;
    }
    void SetBid(int32_t /*eventId*/, int64_t /*amount*/) { UNBUILT(); }
};
