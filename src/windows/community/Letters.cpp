/*
 * Holds what the letter windows share: the mark on a returned title, and a way to send mail
 * requests that refuses while auto hunting runs.
 */
#include "windows/community/Letters.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/MailCommands.h"
#include "ui/Question.h"
#include "world/AutoHunt.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextReturned = 515;
constexpr int32_t kMessageAskDeletion = 2135;
}  // namespace

std::string MarkReturned(const std::string& title)
{
    return fmt::format("[{}] {}", GetUIString(kTextReturned), title);
}

bool SendMail(const ByteWriter& request)
{
    if (!g_AutoHunt.running)
        return SendCommand(request);
    g_pMsgMgr->ShowMessage(kMessageNotWhileAutoHunting);
    return false;
}

void AskDeletion(const Asker& asker, std::vector<int32_t> letterIds)
{
    AskYesNo(asker, kMessageAskDeletion, {}, [letterIds = std::move(letterIds)] {
        // SendMail checks for auto hunting when the answer comes, not when the question is asked.
        // The count goes out as one byte, so one call can name at most 255 letters.
        SendMail(Request(Command::Mail, MailSub::Delete)
                     .U8(static_cast<uint8_t>(letterIds.size()))
                     .Array(letterIds));
    });
}
