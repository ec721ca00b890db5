#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ServerTime
{
    int year = 0;
    int month = 0;
    int day = 0;
    int hour = 0;
    int minute = 0;
    int second = 0;
};

class CUIClock : public CUIUnbuiltWindow
{
public:
    ServerTime GetTime() const
    {
        UNBUILT();
        return {};
    }
    void SetTime(const ServerTime&) { UNBUILT(); }
};
