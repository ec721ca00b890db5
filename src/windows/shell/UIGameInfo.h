#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIGameInfo : public CUIUnbuiltWindow
{
public:
    void RequestModeToggle() { UNBUILT(); }
};
