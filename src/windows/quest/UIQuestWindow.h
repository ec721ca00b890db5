#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestWindow : public CUIUnbuiltWindow
{
public:
    void RefreshRequests() { UNBUILT(); }

    int32_t selectedQuest = 0;
};
