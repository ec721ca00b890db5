#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteWriter;

class CUIItemRags : public CUIUnbuiltWindow
{
public:
    bool okEnabled = true;  // no request waits for its reply

    bool WriteRagsRequest(ByteWriter&) const
    {
        UNBUILT();
        return false;
    }
};
