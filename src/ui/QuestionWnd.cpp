/*
 * Finds the frontmost asking window and turns a key press into its yes click or its closing, with
 * g_Attention deciding whether the key counts.
 */
#include "ui/QuestionWnd.h"

#include "input/LocalInput.h"
#include "ui/Attention.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"

QuestionWnd* QuestionWnd::GetOpen(Key key)
{
    if (!g_pJ8UIManager)
        return nullptr;
    QuestionWnd* open = nullptr;
    // The search goes on after a match, so the last matching child wins.
    for (CJ8UIBase* window : g_pJ8UIManager->GetChildren())
        if (auto* question = dynamic_cast<QuestionWnd*>(window);
            question && question->IsVisible() && question->m_yes &&
            (key == Key::None || question->TakesKey(key)))
            open = question;
    return open;
}

void QuestionWnd::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (!visible)
        return;
    g_Attention.Renew(*this);
    if (IsAskedByOthers() && !IsNotice())
        g_Attention.TakeCare(*this);
}

bool QuestionWnd::TakesKey(Key key) const
{
    using Saying = Attention::Saying;
    const Saying asked = IsAskedByOthers() ? Saying::Question : Saying::Price;
    return g_Attention.IsFor(*this, key, IsNotice() ? Saying::Notice : asked);
}

void QuestionWnd::AnswerBy(Key key)
{
    // Cleared before the check below, so the press is used up even when it does not answer.
    g_pLocalInput->ClearKey(key);
    if (!g_Attention.CouldRead(*this, key))
        return;
    const UIEventScope event(*this);
    key == Key::Escape ? Close() : void(ReceiveMessage(m_yes, UIMessage::Click));
}
