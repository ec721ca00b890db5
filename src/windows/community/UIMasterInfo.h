#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMasterInfo : public CUIUnbuiltWindow
{
public:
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
};
