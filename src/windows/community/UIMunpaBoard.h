#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaBoard : public CUIUnbuiltWindow
{
public:
    void ShowPages(bool) { UNBUILT(); }
};
