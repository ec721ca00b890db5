// The chat events that the server sends.
#include "windows/chat/ChatMgr.h"

#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/ChatCommands.h"
#include "ui/Question.h"
#include "ui/TextWrap.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIShout.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/Friends.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/RankTexts.h"
#include "world/overhead/SpeechColour.h"
#include "world/player/MyPlayer.h"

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
constexpr Color kGameMasterColour = 0xFF9999FF;
constexpr Color kGameMasterShoutColour = 0xFFFF9999;
constexpr Color kFactionColours[] = {0xFF68B4F8, 0xFFF7941D};  // from faction 1 on
constexpr int kAlarmRepeats = 3;

// The emotes' codes, in the order of their actions.
constexpr uint8_t kEmoteCodes[] = {0,  9,  10, 11, 12, 13,  14,  15,  16, 17,
                                   18, 28, 29, 67, 68, 134, 135, 145, 146};

// The values are those of the byte in the packet, which OnChatItemNews casts directly, so they
// must not be renumbered.
enum class ItemNews : uint8_t
{
    Appraised = 0,
    Upgraded = 1,
};

std::string ReadLongText(ByteReader& in)
{
    // The length comes first, as 16 bits, and then that much text. The lines of the channels and
    // of the world chat are read this way; names and the other texts use Text8.
    return in.Text(in.U16());
}

bool IsHeard(const std::string& sender)
{
    // A sender without a name is dropped just like a blocked one, so lines that carry no name by
    // design must not be passed through here.
    return !sender.empty() && !g_Friends.Holds(sender, FriendKind::Blocked);
}

ChatLineKind LineKindOf(ChatSub channel)
{
    // Normal and Unsigned both end in the default and are shown as normal speech.
    switch (channel)
    {
    case ChatSub::Shout: return ChatLineKind::Shout;
    case ChatSub::Whisper: return ChatLineKind::Whisper;
    case ChatSub::Party: return ChatLineKind::Party;
    case ChatSub::Guild: return ChatLineKind::Guild;
    case ChatSub::Faction: return ChatLineKind::Faction;
    default: return ChatLineKind::Normal;
    }
}

// A game master is also told from which faction a shout comes.
Color ShoutColour(ByteReader& in)
{
    // The extra byte is read only for a player in a game master mode, and only if something is
    // left in the packet. Faction 1 takes the first colour and 2 the second; 0 or 3 falls back to
    // the usual colour of a shout.
    const bool toldFaction = g_pMyPlayer->m_byGMMode != GMMode::None && !in.AtEnd();
    const size_t faction = toldFaction ? in.U8() : 0;
    return faction >= 1 && faction <= std::size(kFactionColours) ? kFactionColours[faction - 1]
                                                                 : SpeechColour(ChatLineKind::Shout);
}

Color LineColour(ChatLineKind kind, bool fromGameMaster, ByteReader& in)
{
    // The reader is touched only for a shout that is not from a game master. Besides shouts, only
    // normal speech gets a game master's colour; a whisper or party line keeps that of its kind.
    if (kind == ChatLineKind::Shout)
        return fromGameMaster ? kGameMasterShoutColour : ShoutColour(in);
    return kind == ChatLineKind::Normal && fromGameMaster ? kGameMasterColour : SpeechColour(kind);
}

void OnChatEmote(ByteReader& in)
{
    // The whole packet is read before anything is checked, so a cut one neither plays a sound nor
    // moves anybody.
    const int sid = in.U16();
    const uint8_t code = in.U8();
    const int32_t soundId = in.I32();
    const CLifeEntity* character = g_pLifeEntityMgr->Find(sid);
    if (in.Failed() || !character || !IsHeard(character->GetName()))
        return;

    // The other's client names the sound, and could name any.
    if (soundId != 0 && std::ranges::count(g_pTableMgr->emotions, soundId, &EmotionRow::soundId) > 0)
        g_pMsgMgr->PlaySound(soundId, &g_pMyPlayer->GetPosition());
    // The place in the table, not the code itself, selects the action: code 9 stands at index 1
    // and gives FirstEmote + 1. A code that is not in the table changes no action, though the
    // sound may have been played.
    if (const auto* emote = std::ranges::find(kEmoteCodes, code); emote != std::end(kEmoteCodes))
    {
        const auto type = static_cast<int>(ActionType::FirstEmote) + (emote - kEmoteCodes);
        g_pLifeEntityMgr->SetActionOf(sid, {.type = static_cast<ActionType>(type)});
    }
}

void OnChatMessageNotice(ByteReader& in)
{
    const int32_t id = in.U16();
    // Only these two messages may be called up this way; other ids are ignored.
    if (id == kMessageFirstAlarm || id == kMessageSecondAlarm)
        g_pUIHandler->GetUIAlramMsgNotice()->AddMessage(GetMessageText(id), kMessageRed, kAlarmRepeats);
}

void OnChatAlarm(ByteReader& in)
{
    const std::string text = in.Text8();
    if (!in.Failed())
        g_pUIHandler->GetUIAlramMsg()->AddMessage(text);
}

void OnChatQuestion(ByteReader& in)
{
    const int count = in.U8();
    if (in.Failed())
        return;

    // Builds the handler for one of the two answers. The choice is copied into it, because it runs
    // long after this function has returned.
    const auto answer = [](bool yes) {
        return [yes] { Send(Request(Command::Chat, ChatSub::Answer).U8(yes)); };
    };
    // Static, so that the question from an earlier packet is still known here and can be taken
    // back before the new one is put.
    static Question s_asked;
    s_asked.Withdraw();  // it is asked again
    s_asked = AskYesNo(Asker::Others, kMessageQuestion, count, answer(true), answer(false));
}

void OnChatPlayerNotice(ByteReader& in)
{
    const std::string name = in.Text8();
    if (!IsHeard(name))
        return;

    // The text was written by another player, so its tags are removed and it is brought onto one
    // line before it goes into the banner.
    const std::string line = name + " : " + OnOneLine(chat_tags::StripTags(in.Text8()));
    if (!in.Failed())
        g_pUIHandler->GetUIAlramMsgNotice()->AddMessage(line, kPlayerNoticeColour, kAlarmRepeats);
}

// What the value means depends on the news: for an upgrade it is the level, so 7 is shown as [+7];
// for an appraisal it is the key of a row in itemJudgements.
std::string ItemNewsText(ItemNews news, const std::string& player, const std::string& item, int32_t value)
{
    if (news == ItemNews::Upgraded)
        return FillPlaceholders(GetMessageText(kMessageItemUpgraded),
                                {player, item, fmt::format("[+{}]", value)});
    if (news != ItemNews::Appraised)
        return {};

    // Without a matching row the item is named without a prefix.
    const ItemJudgementRow* appraisal = g_pTableMgr->itemJudgements.Find(value);
    return FillPlaceholders(GetMessageText(kMessageItemAppraised),
                            {player, appraisal ? appraisal->judgePrefix + " " + item : item});
}

void OnChatItemNews(ByteReader& in)
{
    const std::string player = in.Text8();
    // An item that the table does not know ends the handling here, since there would be no name to
    // show.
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
    // The first byte selects the handler, which reads the rest from the same reader. The channels
    // of the first group share one layout, apart from Unsigned, and need their kind passed on; an
    // unknown kind is ignored.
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
    case ChatSub::Notice: return OnChatNotice(in);
    case ChatSub::SystemLine: return OnChatSystemLine(in);
    case ChatSub::Alarm: return OnChatAlarm(in);
    case ChatSub::Banner: return OnChatShout(in);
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
    // An unsigned line carries neither id nor name. It has to go round IsHeard, which would drop
    // it for its empty name.
    if (channel != ChatSub::Unsigned)
    {
        sid = in.U16();
        name = in.Text8();
        if (!IsHeard(name))
            return;
    }
    const std::string text = ReadLongText(in);
    if (in.Failed())
        return;

    // May be null, for instance when somebody far away whispers. The line is still shown, but
    // without a balloon and without a game master's colour.
    CLifeEntity* speaker = g_pLifeEntityMgr->Find(sid);
    const ChatLineKind kind = LineKindOf(channel);
    // May read one more byte from the packet, so it has to come after the text.
    const Color colour = LineColour(kind, speaker && speaker->IsGameMaster(), in);
    AddChatLine(kind, chat_tags::WithSender(name, text), colour, speaker);
}

void CChatMgr::OnChatWorldLine(ByteReader& in)
{
    // No id is sent here, so there is no speaker to give a balloon to, and the colour is fixed.
    const std::string name = in.Text8();
    if (!IsHeard(name))
        return;

    const std::string text = ReadLongText(in);
    if (!in.Failed())
        AddChatLine(ChatLineKind::World, chat_tags::WithSender(name, text), chat_colour::kWorld);
}

void CChatMgr::OnChatNotice(ByteReader& in)
{
    const std::string text = in.Text8();
    if (!in.Failed())
        AddNoticeLine(text);
}

void CChatMgr::OnChatSystemLine(ByteReader& in)
{
    const std::string text = in.Text8();
    if (in.Failed())
        return;

    // If the string table has no title, the brackets are left out along with it.
    const std::string& title = GetTableString(kTextSystem);
    AddChatLine(ChatLineKind::System, title.empty() ? text : "[" + title + "] " + text, kSystemColour);
}

void CChatMgr::OnChatShout(ByteReader& in)
{
    const std::string text = in.Text8();
    if (!in.Failed())
        m_shout->ShowShout(text);
}

void CChatMgr::OnChatClassShout(ByteReader& in)
{
    // The fields must be read in this order. The rank's text depends on both the value and the
    // class code, so it can be put together only once all three are in.
    const std::string name = in.Text8();
    const int32_t rankValue = in.I32();
    const uint8_t classCode = in.U8();
    if (!in.Failed())
        m_shout->ShowShoutFrom(GetPKRankText(rankValue, classCode) + " " + name +
                                   GetTableString(kTextAfterName),
                               GetTableString(kTextRankReached));
}
