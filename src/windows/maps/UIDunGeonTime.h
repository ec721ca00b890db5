#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDunGeonTime : public CUIUnbuiltWindow
{
public:
    int GetTextWidth() const
    {
        UNBUILT();
        return 0;
    }
};
