#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIOccupation : public CUIUnbuiltWindow
{
public:
    void SetTarget(int /*sid*/) { UNBUILT(); }
};
