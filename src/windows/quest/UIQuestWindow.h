#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestWindow : public CUIUnbuiltWindow
{
public:
    void RefreshRequests() { UNBUILT(); }
    void OnQuestChanged(int32_t /*questId*/) { UNBUILT(); }
    void OnQuestStateChanged(int32_t /*questId*/) { UNBUILT(); }

    int32_t selectedQuest = 0;
};
