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
};
