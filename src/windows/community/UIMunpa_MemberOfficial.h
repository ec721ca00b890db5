#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpa_MemberOfficial : public CUIUnbuiltWindow
{
public:
    void RenameMember(int32_t, const std::string& /*oldName*/, const std::string&) { UNBUILT(); }
    bool IsSubWindowShown() const
    {
        UNBUILT();
        return false;
    }
};
