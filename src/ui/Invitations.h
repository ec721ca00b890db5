#pragma once

#include "ui/Question.h"

#include <vector>

// What others ask the player about one matter. Each has one question open at most: who asks again before the
// answer gets just that one.
class Invitations
{
public:
    Question Ask(uint32_t inviter, int32_t messageId, const MessageArg& name,
                 std::function<void(bool accepted)> answer);
    // Whether the player has yet to answer somebody else than this one.
    bool HasOther(uint32_t inviter) const;
    void Decline();

private:
    struct Open
    {
        uint32_t inviter;
        Question question;
    };

    std::vector<Open> m_open;  // some may have been answered
};
