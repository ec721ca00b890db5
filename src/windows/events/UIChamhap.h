#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChamhap : public CUIUnbuiltWindow
{
public:
    void AskMode() { UNBUILT(); }
    void NotifyAlarm(bool) { UNBUILT(); }
};
