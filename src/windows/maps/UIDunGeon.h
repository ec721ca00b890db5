#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

// The dungeon party that the local player is in. Its leader chooses the level and the rule.
struct DungeonRoom
{
    static constexpr uint8_t kNotChosen = 255;

    enum class Leader
    {
        None = 0,  // there is no party
        Me = 1,
        Other = 2,
    };

    Leader leader = Leader::None;
    int32_t value = -1;
    uint8_t level = kNotChosen;  // 0 to 4
    uint8_t rule = kNotChosen;   // 0 to 2
};

class CUIDunGeon : public CUIUnbuiltWindow
{
public:
    void ResetChoice() { UNBUILT(); }
    int GetMemberCount() const
    {
        UNBUILT();
        return 0;
    }

    DungeonRoom room;
    uint32_t contextMemberId = 0;
    bool IsEntered() const
    {
        UNBUILT();
        return false;
    }
    bool HasLeader() const
    {
        UNBUILT();
        return false;
    }
    void UpdateOwnMember() { UNBUILT(); }
    void RefreshHP() { UNBUILT(); }
};
