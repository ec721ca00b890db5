#include "ui/Question.h"

#include "data/MsgMgr.h"
#include "ui/J8UIBase.h"
#include "ui/UIMsgBox.h"

namespace
{

AnswerCallback Either(std::function<void()> onYes, std::function<void()> onNo)
{
    return [onYes = std::move(onYes), onNo = std::move(onNo)](BoxAnswer answer) {
        if (const auto& action = answer == BoxAnswer::Ok ? onYes : onNo)
            action();
    };
}

BoxStyle StyleFor(const std::function<void()>& onNo)
{
    return onNo ? BoxStyle::Awaited : BoxStyle::OkCancel;
}

Question LastAsked(bool wasShown)
{
    return wasShown ? Question(CUIMsgBox::LastNumber()) : Question();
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

Question AskYesNo(int32_t messageId, const MessageArg& arg, std::function<void()> onYes,
                  std::function<void()> onNo)
{
    const BoxStyle style = StyleFor(onNo);
    return LastAsked(g_pMsgMgr->ShowMessage(messageId, arg, kMessageOwnColour, style,
                                            Either(std::move(onYes), std::move(onNo))));
}

Question AskYesNoWithText(int32_t messageId, const std::string& text, std::function<void()> onYes)
{
    return LastAsked(g_pMsgMgr->ShowMessageText(messageId, text, {}, kMessageOwnColour, BoxStyle::OkCancel,
                                                Either(std::move(onYes), {})));
}

Question AskYesNo(const std::string& text, std::function<void()> onYes, std::function<void()> onNo)
{
    const BoxStyle style = StyleFor(onNo);
    g_pMsgMgr->ShowString(DisplayKind::Box, text, style, Either(std::move(onYes), std::move(onNo)));
    return LastAsked(true);
}

std::function<void()> WhileAlive(CJ8UIBase& window, std::function<void()> action)
{
    return [window = UIRef<>(&window), action = std::move(action)] {
        if (window)
            action();
    };
}
