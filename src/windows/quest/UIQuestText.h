#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestText : public CUIUnbuiltWindow
{
public:
    uint32_t chosenReply = 0;
};
