#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

class CUIAlramMsg : public CUIUnbuiltWindow
{
public:
    void AddMessage(std::string /*text*/, CJ8UIBase* /*link*/ = nullptr) { UNBUILT(); }
    void OnAuctionAlarm(ByteReader&) { UNBUILT(); }
};
