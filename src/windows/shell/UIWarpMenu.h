#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWarpMenu : public CUIUnbuiltWindow
{
public:
    void OnQuestion(bool /*accepted*/) { UNBUILT(); }
    uint8_t GetLastWarpKind() const
    {
        UNBUILT();
        return 0;
    }
    uint8_t GetAnswer() const
    {
        UNBUILT();
        return 0;
    }
    void SetReady(bool /*offerItemRevive*/, uint8_t /*countdown*/) { UNBUILT(); }
};
