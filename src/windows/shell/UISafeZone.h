#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ZoneTableRow;

class CUISafeZone : public CUIUnbuiltWindow
{
public:
    void SetZoneText(const ZoneTableRow*, bool /*unsafe*/) { UNBUILT(); }
};
