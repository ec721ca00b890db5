// The chat events that the server sends.
#include "windows/chat/ChatMgr.h"

#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "packets/SubCommands.h"
#include "ui/Question.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIShout.h"
#include "windows/community/UIFriendList.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/LifeEntityMgr.h"
#include "world/MyPlayer.h"
#include "world/RankTexts.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextAfterName = 4;
constexpr int32_t kTextSystem = 230;
constexpr int32_t kTextRankReached = 705;

constexpr int32_t kMessageFirstAlarm = 30018;
constexpr int32_t kMessageSecondAlarm = 30019;
constexpr int32_t kMessageQuestion = 30020;
constexpr int32_t kMessageItemUpgraded = 45006;
constexpr int32_t kMessageItemAppraised = 53151;

constexpr Color kSystemColour = 0xFF00FFFF;
constexpr Color kPlayerNoticeColour = 0xFF00BFF3;
constexpr int kAlarmRepeats = 3;

// The emotes' codes, in the order of their actions.
constexpr uint8_t kEmoteCodes[] = {0,  9,  10, 11, 12, 13,  14,  15,  16, 17,
                                   18, 28, 29, 67, 68, 134, 135, 145, 146};

enum class ItemNews : uint8_t
{
    Appraised = 0,
    Upgraded = 1,
};

struct LineLook
{
    ChatLineKind kind;
    Color colour;
};

std::string ReadLongText(ByteReader& in)
{
    return in.Text(in.U16());
}

bool IsHeard(const std::string& sender)
{
    return !sender.empty() && g_pUIHandler->GetUIFriendList()->IsNotListed(sender, FriendKind::Blocked);
}

// A game master is also told from which faction a shout comes.
Color ShoutColour(ByteReader& in)
{
    const bool toldFaction = g_pMyPlayer->m_byGMMode != GMMode::None && !in.AtEnd();
    const uint8_t faction = toldFaction ? in.U8() : 0;
    return faction == 1 ? 0xFF68B4F8 : faction == 2 ? 0xFFF7941D : 0xFF98FF00;
}

LineLook LookOf(ChatSub channel, bool fromGameMaster, ByteReader& in)
{
    switch (channel)
    {
    case ChatSub::Shout: return {ChatLineKind::Shout, fromGameMaster ? 0xFFFF9999 : ShoutColour(in)};
    case ChatSub::Whisper: return {ChatLineKind::Whisper, chat_colour::kWhisper};
    case ChatSub::Party: return {ChatLineKind::Party, 0xFF8BDB7C};
    case ChatSub::Guild: return {ChatLineKind::Guild, 0xFFF38B82};
    case ChatSub::Faction: return {ChatLineKind::Faction, 0xFF318CFD};
    default: return {ChatLineKind::Normal, fromGameMaster ? 0xFF9999FF : kWhite};
    }
}

void OnChatEmote(ByteReader& in)
{
    const int sid = in.U16();
    const uint8_t code = in.U8();
    const int32_t soundId = in.I32();
    if (in.Failed() || !g_pLifeEntityMgr->Find(sid))
        return;

    if (soundId != 0)
        g_pMsgMgr->PlaySound(soundId, &g_pMyPlayer->GetPosition());
    if (const auto* emote = std::ranges::find(kEmoteCodes, code); emote != std::end(kEmoteCodes))
    {
        const auto type = static_cast<int>(ActionType::FirstEmote) + (emote - kEmoteCodes);
        g_pLifeEntityMgr->SetActionOf(sid, {.type = static_cast<ActionType>(type)});
    }
}

void OnChatMessageNotice(ByteReader& in)
{
    const int32_t id = in.U16();
    if (id == kMessageFirstAlarm || id == kMessageSecondAlarm)
        g_pUIHandler->GetUIAlramMsgNotice()->AddMessage(GetMessageText(id), kMessageRed, kAlarmRepeats);
}

void OnChatQuestion(ByteReader& in)
{
    const int count = in.U8();
    if (in.Failed())
        return;

    const auto answer = [](bool yes) {
        return [yes] { Send(Request(Command::Chat, ChatSub::Answer).U8(yes)); };
    };
    AskYesNo(kMessageQuestion, count, answer(true), answer(false));
}

void OnChatPlayerNotice(ByteReader& in)
{
    const std::string name = PacketGetString(in);
    if (!IsHeard(name))
        return;

    const std::string line = name + " : " + chat_tags::StripTags(PacketGetString(in));
    if (!in.Failed())
        g_pUIHandler->GetUIAlramMsgNotice()->AddMessage(line, kPlayerNoticeColour, kAlarmRepeats);
}

std::string ItemNewsText(ItemNews news, const std::string& player, const std::string& item, int32_t value)
{
    if (news == ItemNews::Upgraded)
        return FillPlaceholders(GetMessageText(kMessageItemUpgraded),
                                {player, item, fmt::format("[+{}]", value)});
    if (news != ItemNews::Appraised)
        return {};

    const ItemJudgementRow* appraisal = g_pTableMgr->itemJudgements.Find(value);
    return FillPlaceholders(GetMessageText(kMessageItemAppraised),
                            {player, appraisal ? appraisal->judgePrefix + " " + item : item});
}

void OnChatItemNews(ByteReader& in)
{
    const std::string player = PacketGetString(in);
    const ItemTableRow* item = ItemTable::Find(in.I32());
    if (!item)
        return;

    const auto news = static_cast<ItemNews>(in.U8());
    const int32_t value = in.I32();
    if (!in.Failed())
        g_pUIHandler->GetUIAlramMsg()->AddMessage(ItemNewsText(news, player, item->name, value));
}
}  // namespace

void CChatMgr::OnChatPacket(ByteReader& in)
{
    switch (const auto kind = static_cast<ChatSub>(in.U8()))
    {
    case ChatSub::Normal:
    case ChatSub::Whisper:
    case ChatSub::Party:
    case ChatSub::Guild:
    case ChatSub::Shout:
    case ChatSub::Faction:
    case ChatSub::Unsigned: return OnChatLine(kind, in);
    case ChatSub::World: return OnChatWorldLine(in);
    case ChatSub::Notice:
    case ChatSub::SystemLine:
    case ChatSub::Alarm:
    case ChatSub::Banner: return OnChatText(kind, in);
    case ChatSub::Emote: return OnChatEmote(in);
    case ChatSub::MessageNotice: return OnChatMessageNotice(in);
    case ChatSub::Question: return OnChatQuestion(in);
    case ChatSub::PlayerNotice: return OnChatPlayerNotice(in);
    case ChatSub::RankBanner: return OnChatClassShout(in);
    case ChatSub::ItemNews: return OnChatItemNews(in);
    default: break;
    }
}

void CChatMgr::OnChatLine(ChatSub channel, ByteReader& in)
{
    int sid = 0;
    std::string name;
    if (channel != ChatSub::Unsigned)
    {
        sid = in.U16();
        name = PacketGetString(in);
        if (!IsHeard(name))
            return;
    }
    const std::string text = ReadLongText(in);
    if (in.Failed())
        return;

    CLifeEntity* speaker = g_pLifeEntityMgr->Find(sid);
    const LineLook look = LookOf(channel, speaker && speaker->IsGameMaster(), in);
    AddChatLine(look.kind, chat_tags::WithSender(name, text), look.colour, speaker);
}

void CChatMgr::OnChatWorldLine(ByteReader& in)
{
    const std::string name = PacketGetString(in);
    if (!IsHeard(name))
        return;

    const std::string text = ReadLongText(in);
    if (!in.Failed())
        AddChatLine(ChatLineKind::World, chat_tags::WithSender(name, text), chat_colour::kWorld);
}

// The kinds that carry nothing but a short text.
void CChatMgr::OnChatText(ChatSub kind, ByteReader& in)
{
    const std::string text = PacketGetString(in);
    if (in.Failed())
        return;

    if (kind == ChatSub::Notice)
        AddNoticeLine(text);
    else if (kind == ChatSub::Alarm)
        g_pUIHandler->GetUIAlramMsg()->AddMessage(text);
    else if (kind == ChatSub::Banner)
        m_shout->ShowShout(text);
    else
    {
        const std::string& title = GetTableString(kTextSystem);
        AddChatLine(ChatLineKind::System, title.empty() ? text : "[" + title + "] " + text, kSystemColour);
    }
}

void CChatMgr::OnChatClassShout(ByteReader& in)
{
    const std::string name = PacketGetString(in);
    const int32_t rankValue = in.I32();
    const uint8_t classCode = in.U8();
    if (!in.Failed())
        m_shout->ShowShoutFrom(GetPKRankText(rankValue, classCode) + " " + name +
                                   GetTableString(kTextAfterName),
                               GetTableString(kTextRankReached));
}
