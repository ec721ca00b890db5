#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWorldMap : public CUIUnbuiltWindow
{
public:
    void CloseByEscape() { UNBUILT(); }
};
