#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWarpMenu : public CUIUnbuiltWindow
{
public:
    void OnQuestion(bool /*accepted*/) { UNBUILT(); }
};
