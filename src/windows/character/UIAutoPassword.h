#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAutoPassword : public CUIUnbuiltWindow
{
public:
    void ShowChallenge(int32_t /*number*/, uint8_t /*attempt*/, uint8_t /*attempts*/, int32_t /*seconds*/)
    {
        UNBUILT();
    }
};
