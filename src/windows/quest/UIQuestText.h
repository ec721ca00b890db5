#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestText : public CUIUnbuiltWindow
{
public:
    void SetNpc(int /*sid*/) { UNBUILT(); }

    uint32_t chosenReply = 0;
};
