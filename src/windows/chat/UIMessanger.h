#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMessanger : public CUIUnbuiltWindow
{
public:
    void Arrange() { UNBUILT(); }
    void OnOwnNameChanged() { UNBUILT(); }
};
