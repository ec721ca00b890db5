#include "ui/Question.h"

#include "data/MsgMgr.h"
#include "ui/J8UIBase.h"

namespace
{

AnswerCallback Either(std::function<void()> onYes, std::function<void()> onNo)
{
    return [onYes = std::move(onYes), onNo = std::move(onNo)](BoxAnswer answer) {
        if (const auto& action = answer == BoxAnswer::Ok ? onYes : onNo)
            action();
    };
}

}  // namespace

void AskYesNo(int32_t messageId, const MessageArg& arg, std::function<void()> onYes,
              std::function<void()> onNo)
{
    g_pMsgMgr->ShowMessage(messageId, arg, kMessageOwnColour, BoxStyle::OkCancel,
                           Either(std::move(onYes), std::move(onNo)));
}

void AskYesNoWithText(int32_t messageId, const std::string& text, std::function<void()> onYes)
{
    g_pMsgMgr->ShowMessageText(messageId, text, {}, kMessageOwnColour, BoxStyle::OkCancel,
                               Either(std::move(onYes), {}));
}

void AskYesNo(const std::string& text, std::function<void()> onYes, std::function<void()> onNo)
{
    g_pMsgMgr->ShowString(DisplayKind::Box, text, BoxStyle::OkCancel,
                          Either(std::move(onYes), std::move(onNo)));
}

std::function<void()> WhileAlive(CJ8UIBase& window, std::function<void()> action)
{
    return [window = UIRef<>(&window), action = std::move(action)] {
        if (window)
            action();
    };
}
