#include "ui/QuestionWnd.h"

#include "base/Changed.h"
#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"
#include "ui/UIMsgBox.h"
#include "ui/UnreadTime.h"

namespace
{
const QuestionWnd* s_shown = nullptr;  // only to be compared
UnreadTime s_unread;
UnreadTime s_typed;  // Enter may still belong to a text
}  // namespace

QuestionWnd* QuestionWnd::GetOpen()
{
    QuestionWnd* open = nullptr;
    for (CJ8UIBase* window : g_pJ8UIManager->GetChildren())
        if (auto* question = dynamic_cast<QuestionWnd*>(window);
            question && question->IsVisible() && question->m_yes)
            open = question;
    return open;
}

void QuestionWnd::SetVisible(bool visible)
{
    // Shown again, it asks something else.
    if (s_shown == this)
        s_shown = nullptr;
    CJ8UIBase::SetVisible(visible);
}

bool QuestionWnd::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // Beside a message nobody reads it either.
    const bool isUnread = m_comesUnasked && (IsMessageShown() || (s_shown == this && !s_unread.IsOver()));
    return (isUnread && message == UIMessage::Click) || CJ8UIBase::ReceiveMessage(sender, message);
}

void QuestionWnd::ReadKeys()
{
    QuestionWnd* question = IsMessageShown() ? nullptr : GetOpen();
    if (Changed(s_shown, question))
        s_unread.Start();
    if (question && question->m_comesUnasked && !s_unread.IsOver())
        g_pLocalInput->ClearKey(Key::Escape);  // which would refuse
    if (g_pFocusedEdit)
        return s_typed.Start();
    for (const Key key : {Key::Enter, Key::KeypadEnter})
    {
        if (!question || !g_pLocalInput->WasKeyPressed(key))
            continue;
        g_pLocalInput->ClearKey(key);
        if (question->m_comesUnasked && !s_typed.IsOver())
            return;
        const UIEventScope event(*question);
        question->ReceiveMessage(question->m_yes, UIMessage::Click);
        return;
    }
}
