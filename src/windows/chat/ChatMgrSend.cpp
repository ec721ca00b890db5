// What the player says, on its way to the server.
#include "windows/chat/ChatMgr.h"

#include "base/CodePage.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/ChatCommands.h"
#include "windows/chat/UIChatID.h"
#include "world/WordFilter.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr size_t kMaxTextBytes = 412;
constexpr size_t kMaxNoticeBytes = 255;
constexpr int kShoutMana = 100;

constexpr int32_t kMessageNoFaction = 2125;
constexpr int32_t kTextNoticeUsage = 411;
constexpr int32_t kTextWhisperUsage = 412;

bool SendLine(ChatSub channel, std::string_view text)
{
    return Send(Request(Command::Chat, channel).Text16(text));
}
}  // namespace

// The result is true when a request was handed to Send and Send reported success. Every refusal
// gives false, and the caller starts the wait between shouts only on true.
bool CChatMgr::SendChat(ChatMode mode, std::string_view text)
{
    text = cp949::Cut(text, kMaxTextBytes);
    // The cut comes first, so the filter sees exactly the bytes that go out. Text that begins with
    // a slash skips the filter in every mode.
    if (text.empty() || (!text.starts_with('/') && CheckBannedWords(text)))
        return false;

    switch (mode)
    {
    case ChatMode::Normal: return SendLine(ChatSub::Normal, text);
    case ChatMode::Whisper: return SendWhisper(text);
    case ChatMode::Party: return SendLine(ChatSub::Party, text);
    case ChatMode::Guild: return SendLine(ChatSub::Guild, text);
    case ChatMode::World: return SendLine(ChatSub::World, text);
    case ChatMode::PlayerNotice: return SendPlayerNotice(text);
    case ChatMode::Shout: return CanAffordShout() && SendLine(ChatSub::Shout, text);
    case ChatMode::Faction:
        if (g_pMyPlayer->m_byFaction != 0)
            return SendLine(ChatSub::Faction, text);
        g_pMsgMgr->ShowWarning(kMessageNoFaction);
        return false;
    case ChatMode::Command:
        // One too long for its length byte is refused whole: cut short, it could mean something else.
        return Send(Request(Command::Chat, ChatSub::Command).Text8(text));
    case ChatMode::Nothing: break;
    }
    return false;
}

bool CChatMgr::CheckBannedWords(std::string_view text)
{
    // Check gives true when the text is to be refused, and the player has then been told before
    // this returns.
    if (!g_pWordFilter->Check(text))
        return false;

    AddChatLine(ChatLineKind::System, GetTableString(kTextBannedWord), chat_colour::kLightRed);
    return true;
}

bool CChatMgr::CanAffordShout()
{
    // This compares and takes nothing away: 100 mana is enough, 99 is not. The input line asks it
    // too, before it looks at the time since the last shout.
    if (g_pMyPlayer->GetMP() >= kShoutMana)
        return true;

    g_pMsgMgr->ShowMessage(kMessageNotEnoughMana, {}, chat_colour::kShoutRefused);
    return false;
}

void CChatMgr::ExplainWhisper()
{
    AddChatLine(ChatLineKind::System, GetTableString(kTextWhisperUsage), chat_colour::kNotice);
}

bool CChatMgr::SendWhisper(std::string_view text)
{
    // "Bob hi there" has its blank at 3, which gives the name "Bob" and the message "hi there". A
    // blank at 0 means no name, and no blank means no message.
    const size_t blank = text.find(' ');
    if (blank == 0 || blank == text.npos)
    {
        ExplainWhisper();
        return false;
    }

    const std::string_view name = text.substr(0, blank);
    const std::string_view message = text.substr(blank + 1);
    if (message.empty() || message == " ")
        return false;

    // Adding also selects the name, and happens before the sending, so it stays remembered even
    // when Send fails.
    m_whisperIDs->AddID(name);
    return Send(Request(Command::Chat, ChatSub::Whisper).Text8(name).Text16(message));
}

bool CChatMgr::SendPlayerNotice(std::string_view text)
{
    constexpr size_t kMinBytes = 2;
    // Either a colon or a blank ends the first word, whichever comes first: "/word hello" leaves
    // "hello".
    const size_t separator = text.find_first_of(": ");
    const std::string_view notice = separator == text.npos ? "" : text.substr(separator + 1);
    // The minimum counts bytes, so one two-byte character is enough while a single Latin letter
    // brings up the usage text. The upper cut keeps the notice within what a length byte can hold.
    if (notice.size() >= kMinBytes)
        return Send(Request(Command::Chat, ChatSub::PostNotice).Text8(cp949::Cut(notice, kMaxNoticeBytes)));

    AddChatLine(ChatLineKind::System, GetTableString(kTextNoticeUsage), chat_colour::kNotice);
    return false;
}
