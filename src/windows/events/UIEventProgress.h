#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIEventProgress : public CUIUnbuiltWindow
{
public:
    void UpdateAlarm() { UNBUILT(); }
};
