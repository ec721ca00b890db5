#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemCube : public CUIUnbuiltWindow
{
public:
    void MarkUsableItems(bool) { UNBUILT(); }
};
