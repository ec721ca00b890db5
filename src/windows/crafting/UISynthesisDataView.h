#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISynthesisDataView : public CUIUnbuiltWindow
{
public:
    void ShowGMMark() { UNBUILT(); }
};
