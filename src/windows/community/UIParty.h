#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIParty : public CUIUnbuiltWindow
{
public:
    void RenameMember(int32_t, const std::string& /*oldName*/, const std::string&) { UNBUILT(); }
    void MarkRequestSent() { UNBUILT(); }

    uint32_t m_dwRemoveTargetID = 0;
};
