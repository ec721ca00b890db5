#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPost : public CUIUnbuiltWindow
{
public:
    void UpdatePos() { UNBUILT(); }
    int GetMailCount() const
    {
        UNBUILT();
        return 0;
    }
};
