#include "ui/QuestionWnd.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"

namespace
{
const QuestionWnd* s_shown = nullptr;  // only to be compared
TimePoint s_keysCountFrom;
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
        s_keysCountFrom = GetElapsedTime() + kUnreadSeconds;
    for (const Key key : {Key::Enter, Key::KeypadEnter})
    {
        if (!question || !g_pLocalInput->WasKeyPressed(key))
            continue;
        g_pLocalInput->ClearKey(key);
        if (question->m_comesUnasked && GetElapsedTime() < s_keysCountFrom)
            return;
        const UIEventScope event(*question);
        question->ReceiveMessage(question->m_yes, UIMessage::Click);
        return;
    }
}
