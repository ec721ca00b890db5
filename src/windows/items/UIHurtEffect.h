#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHurtEffect : public CUIUnbuiltWindow
{
public:
    void Start() { UNBUILT(); }
    void Stop() { UNBUILT(); }
};
