#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestIllustration : public CUIUnbuiltWindow
{
public:
    void PlayCloseSound() { UNBUILT(); }
    void SetNpc(int /*sid*/) { UNBUILT(); }

    uint32_t chosenReply = 0;
};
