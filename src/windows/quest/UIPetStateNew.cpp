#include "windows/quest/UIPetStateNew.h"

#include "net/PacketFields.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/Question.h"

namespace
{
constexpr int32_t kMessageConfirmMoney = 30063;
constexpr int32_t kMessageConfirmCount = 30064;

void Ask(int32_t messageId, int64_t amount, NpcServiceSub sub, int32_t id)
{
    const auto answer = [sub, id](bool yes) {
        return [=] { Send(Request(Command::NpcService, sub).I32(id).U16(yes)); };
    };
    AskYesNo(messageId, amount, answer(true), answer(false));
}
}  // namespace

void CUIPetStateNew::AskConfirmMoney(int32_t id, int64_t amount)
{
    Ask(kMessageConfirmMoney, amount, NpcServiceSub::ConfirmMoney, id);
}

void CUIPetStateNew::AskConfirmCount(int32_t id, uint32_t count)
{
    Ask(kMessageConfirmCount, count, NpcServiceSub::ConfirmCount, id);
}
