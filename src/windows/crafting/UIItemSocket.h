#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemSocket : public CUIUnbuiltWindow
{
public:
    void SetBaseItem(CUIItemIcon*) { UNBUILT(); }
    void RemoveAddOption() { UNBUILT(); }
};
