#include "ui/QuestionWnd.h"

#include "base/Changed.h"
#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"
#include "ui/UnreadTime.h"

namespace
{
const QuestionWnd* s_shown = nullptr;  // only to be compared
UnreadTime s_unread;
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

void QuestionWnd::ReadKeys()
{
    QuestionWnd* question = g_pFocusedEdit ? nullptr : GetOpen();
    if (Changed(s_shown, question))
        question && question->m_comesUnasked ? s_unread.Start() : s_unread.Skip();
    for (const Key key : {Key::Enter, Key::KeypadEnter})
    {
        if (!question || !g_pLocalInput->WasKeyPressed(key))
            continue;
        g_pLocalInput->ClearKey(key);
        if (!s_unread.IsOver())
            return;
        const UIEventScope event(*question);
        question->ReceiveMessage(question->m_yes, UIMessage::Click);
        return;
    }
}
