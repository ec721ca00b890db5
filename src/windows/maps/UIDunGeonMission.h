#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDunGeonMission : public CUIUnbuiltWindow
{
public:
    void SetButtonState(bool) { UNBUILT(); }
};
