#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPartyInfo : public CUIUnbuiltWindow
{
public:
    void RenameMember(int32_t, const std::string& /*oldName*/, const std::string&) { UNBUILT(); }
    void StopSound() { UNBUILT(); }
};
