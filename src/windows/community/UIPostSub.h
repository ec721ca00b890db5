#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPostSub : public CUIUnbuiltWindow
{
public:
    void UpdatePos() { UNBUILT(); }
    int GetFreeAttachSlot() const
    {
        UNBUILT();
        return -1;
    }
    void AttachFromInventory(int /*attachSlot*/, int32_t /*itemId*/, int /*bagSlot*/) { UNBUILT(); }
    void UpdateTexts() { UNBUILT(); }
    void UpdateFee() { UNBUILT(); }

    int64_t money = 0;  // that goes with the mail
};
