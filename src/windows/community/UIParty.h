#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CLifeEntity;

class CUIParty : public CUIUnbuiltWindow
{
public:
    static constexpr int kMaxMembers = 6;

    // The character id in that place of the party; -1 for an empty one.
    int32_t GetMemberId(int) const
    {
        UNBUILT();
        return -1;
    }
    void RenameMember(int32_t, const std::string& /*oldName*/, const std::string&) { UNBUILT(); }

    int GetHarmonyGrade(const CLifeEntity&) const
    {
        UNBUILT();
        return 0;
    }
    void MarkRequestSent() { UNBUILT(); }

    uint32_t m_dwRemoveTargetID = 0;
};
