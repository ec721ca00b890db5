#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFuryNew : public CUIUnbuiltWindow
{
public:
    void SetSlot(int /*slot*/, int32_t /*skillId*/, bool /*on*/) { UNBUILT(); }
    void UseSlot(int) { UNBUILT(); }
};
