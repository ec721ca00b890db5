#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

class CUIItemServerMove : public CUIUnbuiltWindow
{
public:
    void SetItemSlot(int) { UNBUILT(); }
    void SetServerList(ByteReader&) { UNBUILT(); }
    void SetRequirements(ByteReader&) { UNBUILT(); }

    uint8_t chosenServer = 0;
};
