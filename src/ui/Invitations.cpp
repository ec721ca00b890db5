#include "ui/Invitations.h"

#include <algorithm>
#include <utility>

Question Invitations::Ask(uint32_t inviter, int32_t messageId, const MessageArg& name,
                          std::function<void(bool accepted)> answer)
{
    std::erase_if(m_open, [](const Open& open) { return !open.question.IsOpen(); });
    const auto asked = std::ranges::find(m_open, inviter, &Open::inviter);
    if (asked != m_open.end())
        return asked->question;
    const Question question = AskYesNo(
        messageId, name, [answer] { answer(true); }, [answer] { answer(false); });
    m_open.push_back({inviter, question});
    return question;
}

bool Invitations::HasOther(uint32_t inviter) const
{
    return std::ranges::any_of(
        m_open, [=](const Open& open) { return open.inviter != inviter && open.question.IsOpen(); });
}

void Invitations::Decline()
{
    for (const Open& open : std::exchange(m_open, {}))
        open.question.Decline();
}
