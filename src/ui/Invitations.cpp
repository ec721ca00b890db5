/*
 * Keeps the open questions of other players and answers No for those that come second. The answer
 * callback runs either from the question's buttons or at once from Ask.
 */
#include "ui/Invitations.h"

#include <algorithm>
#include <utility>

Question Invitations::Ask(Invitation what, uint32_t inviter, int32_t messageId, const MessageArg& name,
                          std::function<void(bool accepted)> answer)
{
    // Answered questions go first, or they would block the next one of their kind.
    std::erase_if(m_open, [](const Open& open) { return !open.question.IsOpen(); });
    if (const auto asked = std::ranges::find(m_open, what, &Open::what); asked != m_open.end())
    {
        if (asked->inviter == inviter)
            return asked->question;
        answer(false);
        return {};
    }
    const Question question = AskYesNo(
        Asker::Others, messageId, name, [answer] { answer(true); }, [answer] { answer(false); });
    m_open.push_back({what, inviter, question});
    return question;
}

void Invitations::Decline(Invitation what)
{
    // A copy, as an answer may bring about the next question.
    for (const Open& open : std::vector(m_open))
        if (open.what == what)
            open.question.Decline();
}

void Invitations::DeclineAll()
{
    // The list is emptied first, so an answer may add a question without disturbing this loop.
    for (const Open& open : std::exchange(m_open, {}))
        open.question.Decline();
}
