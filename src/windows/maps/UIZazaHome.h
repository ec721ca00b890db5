#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIZazaHome : public CUIUnbuiltWindow
{
public:
    void DestroyMineralScore() { UNBUILT(); }
    void DestroyUnlimitedWar() { UNBUILT(); }
};
