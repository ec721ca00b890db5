#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUINPCConver : public CUIUnbuiltWindow
{
public:
    void Arrange() { UNBUILT(); }
    static void EndConversation() { UNBUILT(); }
};
