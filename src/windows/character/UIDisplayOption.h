#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDisplayOption : public CUIUnbuiltWindow
{
public:
    void ApplyMode() { UNBUILT(); }
    void FinishMode() { UNBUILT(); }
};
