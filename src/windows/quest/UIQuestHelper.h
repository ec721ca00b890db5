#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestHelper : public CUIUnbuiltWindow
{
public:
    void AddQuest(int32_t /*questId*/, bool /*save*/) { UNBUILT(); }
    void RemoveQuest(int32_t /*questId*/, bool /*save*/) { UNBUILT(); }
    void RefreshAll() { UNBUILT(); }
};
