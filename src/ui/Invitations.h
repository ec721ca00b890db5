#pragma once

#include "ui/Question.h"

#include <vector>

enum class Invitation
{
    Trade,
    Duel,
    BoardGame,
    Summons,
    Dungeon,
    ToBeDisciple,
    ToBeMaster,
};

// What other players ask the local one, one of a kind at a time: somebody else who asks for the same
// meanwhile gets a No. Who asks again before the answer gets just that one.
class Invitations
{
public:
    Question Ask(Invitation what, uint32_t inviter, int32_t messageId, const MessageArg& name,
                 std::function<void(bool accepted)> answer);
    void Decline(Invitation what);
    void DeclineAll();

private:
    struct Open
    {
        Invitation what;
        uint32_t inviter;
        Question question;
    };

    std::vector<Open> m_open;  // some may have been answered
};
inline Invitations g_Invitations;
