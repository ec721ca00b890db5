#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestIllustration : public CUIUnbuiltWindow
{
public:
    void PlayCloseSound() { UNBUILT(); }

    uint32_t chosenReply = 0;
};
