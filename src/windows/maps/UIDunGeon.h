#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDunGeon : public CUIUnbuiltWindow
{
public:
    void ResetChoice() { UNBUILT(); }
    void UpdateOwnMember() { UNBUILT(); }
    void RefreshHP() { UNBUILT(); }

    uint32_t contextMemberId = 0;
};
