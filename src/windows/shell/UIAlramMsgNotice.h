#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAlramMsgNotice : public CUIUnbuiltWindow
{
public:
    void AddMessage(std::string /*text*/, Color, int /*repeat*/, CJ8UIBase* /*link*/ = nullptr) { UNBUILT(); }
};
