#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBoardGame : public CUIUnbuiltWindow
{
public:
    bool IsPlaying() const
    {
        UNBUILT();
        return false;
    }
};
