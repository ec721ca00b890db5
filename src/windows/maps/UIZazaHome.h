#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIZazaHome : public CUIUnbuiltWindow
{
public:
    void DestroyStartWindow() { UNBUILT(); }
    void DestroyResultWindow() { UNBUILT(); }
    void DestroyMineralScore() { UNBUILT(); }
    void DestroyUnlimitedWar() { UNBUILT(); }
};
