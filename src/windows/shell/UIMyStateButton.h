#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMyStateButton : public CUIUnbuiltWindow
{
public:
    void SetUp() { UNBUILT(); }
};
