#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPost : public CUIUnbuiltWindow
{
public:
    void UpdatePos() { UNBUILT(); }
    int GetMailCount() const
    {
        UNBUILT();
        return 0;
    }

    int32_t selectedMail = 0;
    std::vector<int32_t> markedMails;
};
