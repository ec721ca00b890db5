#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUINPCConver : public CUIUnbuiltWindow
{
public:
    void Arrange() { UNBUILT(); }

    // These two need no window. The first gives the player the usual view and the area's music back.
    static void LeaveCloseUp();
    // Also closes the windows that the conversation has opened, and lets the NPC go.
    static void EndConversation();
};
