#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBattleRealm : public CUIUnbuiltWindow
{
public:
    void RequestInfo() { UNBUILT(); }
};
