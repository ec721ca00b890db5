#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteWriter;

class CUIItemDelete : public CUIUnbuiltWindow
{
public:
    int FindBySlot(int) const
    {
        UNBUILT();
        return -1;
    }
    bool WriteDeleteRequest(ByteWriter&) const
    {
        UNBUILT();
        return false;
    }
};
