#include "ui/QuestionWnd.h"

#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"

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
    for (const Key key : {Key::Enter, Key::KeypadEnter})
    {
        if (!question || !g_pLocalInput->WasKeyPressed(key))
            continue;
        g_pLocalInput->ClearKey(key);
        const UIEventScope event(*question);
        question->ReceiveMessage(question->m_yes, UIMessage::Click);
        return;
    }
}
