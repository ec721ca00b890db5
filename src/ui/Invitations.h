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

// What other players ask the local one. Who asks for something again before the answer gets just that one.
class Invitations
{
public:
    Question Ask(Invitation what, uint32_t inviter, int32_t messageId, const MessageArg& name,
                 std::function<void(bool accepted)> answer);
    // Whether the player has yet to answer somebody else than this one.
    bool HasOther(Invitation what, uint32_t inviter) const;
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
