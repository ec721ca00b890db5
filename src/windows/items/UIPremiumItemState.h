#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemState : public CUIUnbuiltWindow
{
public:
    bool IsTeleportActive() const
    {
        UNBUILT();
        return false;
    }
    void SetTeleportState(bool) { UNBUILT(); }
    void OnItemKind(int /*kind*/, int32_t /*total*/) { UNBUILT(); }
};
