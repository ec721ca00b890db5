#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

class CUIShopLIstCash : public CUIUnbuiltWindow
{
public:
    void OnShopListPacket(ByteReader&) { UNBUILT(); }
};
