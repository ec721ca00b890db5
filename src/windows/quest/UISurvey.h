#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISurvey : public CUIUnbuiltWindow
{
public:
    void SetMode(int) { UNBUILT(); }
};
