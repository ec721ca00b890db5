#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyMenuTarget : public CUIUnbuiltWindow
{
public:
    // Opens it for the target, or forgets the one that it is open for.
    void ToggleFor(int /*sid*/) { UNBUILT(); }
    void Refresh() { UNBUILT(); }
};
