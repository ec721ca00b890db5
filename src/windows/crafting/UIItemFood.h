#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemFood : public CUIUnbuiltWindow
{
public:
    void MarkIngredients(bool) { UNBUILT(); }
};
