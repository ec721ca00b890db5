#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;
enum class SystemSub : uint8_t;

class CUIQuestion : public CUIUnbuiltWindow
{
public:
    void OnPacket(ByteReader&, SystemSub) { UNBUILT(); }
};
