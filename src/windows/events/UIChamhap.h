#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChamhap : public CUIUnbuiltWindow
{
public:
    void AskMode() { UNBUILT(); }
    void NotifyAlarm(bool) { UNBUILT(); }

    int mode = 1;  // 1 is the normal game, 2 the paid one
};
