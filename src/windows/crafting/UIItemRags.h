#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteWriter;

class CUIItemRags : public CUIUnbuiltWindow
{
public:
    bool WriteRagsRequest(ByteWriter&) const
    {
        UNBUILT();
        return false;
    }
};
