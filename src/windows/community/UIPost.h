#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPost : public CUIUnbuiltWindow
{
public:
    void UpdatePos() { UNBUILT(); }

    int32_t selectedMail = 0;
    std::vector<int32_t> markedMails;
};
