#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISurvey : public CUIUnbuiltWindow
{
public:
    void SetMode(int) { UNBUILT(); }

    uint32_t surveyId = 0;
    uint8_t choice = 0;
    std::string opinion;
};
