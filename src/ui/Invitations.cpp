#include "ui/Invitations.h"

#include <algorithm>
#include <utility>

Question Invitations::Ask(Invitation what, uint32_t inviter, int32_t messageId, const MessageArg& name,
                          std::function<void(bool accepted)> answer)
{
    std::erase_if(m_open, [](const Open& open) { return !open.question.IsOpen(); });
    const auto asked = std::ranges::find_if(
        m_open, [=](const Open& open) { return open.what == what && open.inviter == inviter; });
    if (asked != m_open.end())
        return asked->question;
    const Question question = AskYesNo(
        Asker::Others, messageId, name, [answer] { answer(true); }, [answer] { answer(false); });
    m_open.push_back({what, inviter, question});
    return question;
}

bool Invitations::HasOther(Invitation what, uint32_t inviter) const
{
    return std::ranges::any_of(m_open, [=](const Open& open) {
        return open.what == what && open.inviter != inviter && open.question.IsOpen();
    });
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
    for (const Open& open : std::exchange(m_open, {}))
        open.question.Decline();
}
