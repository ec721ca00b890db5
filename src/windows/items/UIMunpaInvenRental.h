#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaInvenRental : public CUIUnbuiltWindow
{
public:
    // Shows the window, or says why the player may not rent.
    void Open() { UNBUILT(); }
};
