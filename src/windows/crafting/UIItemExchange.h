#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemExchange : public CUIUnbuiltWindow
{
public:
    void EnableMoneyButton() { UNBUILT(); }
};
