#pragma once

#include "windows/quest/MsInfo.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestNotice : public CUIUnbuiltWindow
{
public:
    // Before the quest's record takes that kind.
    void Show(int32_t /*questId*/, QuestKind) { UNBUILT(); }
};
