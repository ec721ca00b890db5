#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIDunGeonMission : public CUIUnbuiltWindow
{
public:
    bool IsActive() const
    {
        UNBUILT();
        return false;
    }
    void SetActive(bool) { UNBUILT(); }
    void SetButtonState(bool) { UNBUILT(); }
};
