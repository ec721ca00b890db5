#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ZoneTableRow;

class CUIChatNotice : public CUIUnbuiltWindow
{
public:
    void ShowZoneNotice(const ZoneTableRow&) { UNBUILT(); }
};
