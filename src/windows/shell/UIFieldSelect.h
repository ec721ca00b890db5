#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIFieldSelect : public CUIUnbuiltWindow
{
public:
    int FindField(int /*number*/) const
    {
        UNBUILT();
        return -1;
    }
};
