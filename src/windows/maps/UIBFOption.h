#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBFOption : public CUIUnbuiltWindow
{
public:
    void ApplyOptions(uint8_t /*flags*/) { UNBUILT(); }
};
