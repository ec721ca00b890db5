#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

enum class AlarmKind
{
    PlayStatistics = 6,
    Events = 9,
};

class CUIAlramButton : public CUIUnbuiltWindow
{
public:
    Point GetOffset() const
    {
        UNBUILT();
        return {};
    }
    void ShowMailIcon() { UNBUILT(); }
    void SetAlarm(AlarmKind, bool /*show*/) { UNBUILT(); }
    void Refresh() { UNBUILT(); }
};
