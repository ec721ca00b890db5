#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;

// The part that the player has just played in an initiation, after which the server sends it anew.
enum class InitiationRole
{
    Inviter = 0,
    Invited = 1,
    None = 2,
};

class CUIInitiate : public CUIUnbuiltWindow
{
public:
    InitiationRole finishedAs = InitiationRole::None;
    void OnPacket(ByteReader&) { UNBUILT(); }
    void SendRequest(int /*request*/) { UNBUILT(); }
    void SetMoneyText(int64_t) { UNBUILT(); }
};
