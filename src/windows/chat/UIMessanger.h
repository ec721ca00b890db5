/*
 * Gives callers a messenger window whose methods only run UNBUILT and, where they have a result,
 * return a fixed one.
 */
#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

/* Each state but Closed has a bit of its own. */
enum class MessengerState
{
    Closed = 0,
    Unscheduled = 1,
    Starting = 2,
    Waiting = 4,
    Online = 8,
};

class CUIMessanger : public CUIUnbuiltWindow
{
public:
    void Arrange() { UNBUILT(); }
    void OnOwnNameChanged() { UNBUILT(); }
    void SetClassMark(int /*classCode*/) { UNBUILT(); }
    MessengerState GetConnectionState() const
    {
        UNBUILT();
        /* The same whatever SetConnectionState was given. */
        return MessengerState::Waiting;
    }
    void SetConnectionState(MessengerState) { UNBUILT(); }
    void ClearLists() { UNBUILT(); }
    bool IsWaitingToConnect() const
    {
        UNBUILT();
        return false;
    }
    void SetRetryTime(float /*time*/) { UNBUILT(); }
    void ShowFriendRequest() { UNBUILT(); }
};
