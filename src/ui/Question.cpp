/*
 * Puts yes/no questions into the shared message box and hands back a number by which the asker can
 * reach them later. Each asking function first turns down a hidden asker, then shows the box
 * through g_pMsgMgr with the closures joined into one callback, and LastAsked ties the asker to
 * the newest box. The Question methods pass their number on to g_pMsgBox and do nothing when that
 * is null.
 */
#include "ui/Question.h"

#include "data/MsgMgr.h"
#include "ui/J8UIBase.h"
#include "ui/UIMsgBox.h"

namespace
{

AnswerCallback Either(std::function<void()> onYes, std::function<void()> onNo)
{
    return [onYes = std::move(onYes), onNo = std::move(onNo)](BoxAnswer answer) {
        // Any answer but Ok takes the no branch, and an empty closure is skipped.
        if (const auto& action = answer == BoxAnswer::Ok ? onYes : onNo)
            action();
    };
}

BoxStyle StyleFor(const std::function<void()>& onNo)
{
    return onNo ? BoxStyle::Awaited : BoxStyle::OkCancel;
}

Question LastAsked(const Asker& asker, bool wasShown)
{
    // Nothing was shown, so LastNumber would belong to an earlier box.
    if (!wasShown)
        return {};
    if (g_pMsgBox)
        g_pMsgBox->SetAsker(CUIMsgBox::LastNumber(), asker);
    return Question(CUIMsgBox::LastNumber());
}

}  // namespace

bool Question::IsOpen() const
{
    return g_pMsgBox && g_pMsgBox->Holds(m_number);
}

void Question::Decline() const
{
    if (g_pMsgBox)
        g_pMsgBox->Answer(m_number, BoxAnswer::Cancel);
}

void Question::Withdraw() const
{
    if (g_pMsgBox)
        g_pMsgBox->Withdraw(m_number);
}

const Question& Question::DeclineAfter(float seconds) const
{
    if (g_pMsgBox)
        g_pMsgBox->CancelAfter(m_number, seconds);
    return *this;
}

const Question& Question::WithButtons(std::string_view yes, std::string_view no) const
{
    if (g_pMsgBox)
        g_pMsgBox->SetButtonTexts(m_number, yes, no);
    return *this;
}

void EndOwnQuestions()
{
    if (!g_pMsgBox)
        return;
    g_pMsgBox->DropQuestions(Asker::Player);
    g_pMsgBox->DropQuestions(Asker::Npc);
}

void EndLastQuestion()
{
    if (g_pMsgBox)
        g_pMsgBox->DropLastQuestion();
}

Question AskYesNo(const Asker& asker, int32_t messageId, const MessageArg& arg, std::function<void()> onYes,
                  std::function<void()> onNo)
{
    if (asker.IsHidden())
        return {};
    // Worked out before the call: among its arguments, std::move(onNo) could empty onNo before the
    // style is chosen from it.
    const BoxStyle style = StyleFor(onNo);
    return LastAsked(asker, g_pMsgMgr->ShowMessage(messageId, arg, kMessageOwnColour, style,
                                                   Either(std::move(onYes), std::move(onNo))));
}

Question AskYesNoWithText(const Asker& asker, int32_t messageId, const std::string& text,
                          std::function<void()> onYes)
{
    if (asker.IsHidden())
        return {};
    // With an empty onNo, a no just ends the question.
    return LastAsked(asker, g_pMsgMgr->ShowMessageText(messageId, text, {}, kMessageOwnColour,
                                                       BoxStyle::OkCancel, Either(std::move(onYes), {})));
}

Question AskYesNo(const Asker& asker, const std::string& text, std::function<void()> onYes,
                  std::function<void()> onNo)
{
    if (asker.IsHidden())
        return {};
    const BoxStyle style = StyleFor(onNo);
    g_pMsgMgr->ShowString(DisplayKind::Box, text, style, Either(std::move(onYes), std::move(onNo)));
    return LastAsked(asker, true);
}

bool Asker::IsWithin(const CJ8UIBase& window) const
{
    return m_window && m_window->IsWithin(window);
}

bool Asker::IsHidden() const
{
    // An asker without a window never counts as hidden.
    return m_window && !m_window->IsShown();
}
