#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDunGeon : public CUIUnbuiltWindow
{
public:
    void ResetChoice() { UNBUILT(); }
};
