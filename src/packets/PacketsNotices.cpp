// Chat, and the notices that the client puts together from the server's words and its own.

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/ChatCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{

// Read by RecvNotice as one byte. A packet with another value is dropped without reading further.
enum class NoticeSub : uint8_t
{
    Deed = 1,
    Victory = 2,
};

// Shared by two commands that lay out their packets differently. After Named, RecvAlarmNotice
// reads a name and an item id and RecvAlarmMessage a name alone. RecvAlarmNotice accepts no other
// value.
enum class AlarmSub : uint8_t
{
    Named = 4,
    Fixed = 5,
    Gift = 7,
};

constexpr int32_t kMessageVictory = 32012;
constexpr int32_t kMessageDeedLink = 40000;
constexpr int32_t kMessageDeed = 52004;
constexpr int32_t kMessageGift = 53208;

constexpr int32_t kUITextFixedAlarm = 1031;
constexpr int32_t kTableTextVictoryLink = 2033;
constexpr int32_t kTableTextSecondSide = 2034;
constexpr int32_t kTableTextFirstSide = 2035;
constexpr int32_t kTableTextVictoryEnd = 2036;
constexpr int32_t kTableTextItemNotice = 3070;
constexpr int32_t kTableTextNamedAlarm = 3071;

constexpr Color kItemNoticeColour = 0xFFFFFF00;
constexpr int kItemNoticeRepeats = 3;

// Puts the values in place of the text's "%s" marks, from left to right. Nothing else is a mark.
std::string FillTextMarks(std::string text, std::initializer_list<std::string_view> values)
{
    constexpr std::string_view kMark = "%s";
    size_t position = 0;
    for (const std::string_view value : values)
    {
        position = text.find(kMark, position);
        // Values left over when the marks run out are ignored; marks left over when the values run
        // out stay in the text.
        if (position == std::string::npos)
            break;
        text.replace(position, kMark.size(), value);
        // The search goes on behind the inserted value, so a mark within a value is not filled.
        // "%s got %s" with "a%s" and "Sword" gives "a%s got Sword": the first value ends at
        // position 3, and the next mark is looked for from there.
        position += value.size();
    }
    return text;
}

void ShowDeed(ByteReader& in)
{
    constexpr std::array<Color, 3> kColours = {kMessageRed, 0xFF68B4F8, 0xFFF7941D};

    const std::string who = in.Text8();
    const std::string what = in.Text8();
    // Picks from kColours: 0 to 2 are places in it, and 3 or more falls back to red.
    const size_t colour = in.U8();
    if (!in.Failed())
        g_pMsgMgr->ShowMessage(kMessageDeed, who + GetMessageText(kMessageDeedLink) + what + " ",
                               colour < kColours.size() ? kColours[colour] : kMessageRed);
}

void ShowVictory(ByteReader& in)
{
    // Indexed by the side byte, which is clamped below: 5 becomes min(5, 2) = 2, so no byte from
    // the server reaches past the array.
    constexpr std::array kSides = {kTableTextFirstSide, kTableTextSecondSide, kTableTextVictoryEnd};

    const size_t side = in.U8();
    const std::string who = in.Text8();
    const std::string what = in.Text8();
    if (in.Failed())
        return;

    std::string line = who + GetTableString(kTableTextVictoryLink);
    // The side's text, the closing text and the last words are added together or not at all. Where
    // the side's text is empty, the line ends after the name and the link text.
    if (const std::string& sideName = GetTableString(kSides[std::min(side, kSides.size() - 1)]);
        !sideName.empty())
        line += sideName + GetTableString(kTableTextVictoryEnd) + what;
    g_pMsgMgr->ShowWarning(kMessageVictory, line);
}

void ShowNamedAlarm(ByteReader& in)
{
    const std::string name = in.Text8();
    if (!in.Failed())
        g_pUIHandler->GetUIAlramMsg()->AddMessage(FillTextMarks(GetTableString(kTableTextNamedAlarm), {name}),
                                                  nullptr);
}

// The item is read completely before it goes to the player, so a packet cut short adds nothing and
// shows no message.
void TakeGift(ByteReader& in)
{
    const ItemInstance item = ReadItem(in);
    if (in.Failed())
        return;

    g_pMyPlayer->AddInvenItem(item);
    g_pMsgMgr->ShowWarning(kMessageGift);
}

void RecvNotice(ByteReader& in)
{
    const auto sub = in.Read<NoticeSub>();
    if (sub == NoticeSub::Deed)
        ShowDeed(in);
    else if (sub == NoticeSub::Victory)
        ShowVictory(in);
}

void RecvChat(ByteReader& in)
{
    g_pUIHandler->GetChatMgr()->OnChatPacket(in);
}

// Shows the texts as a single warning, joined with spaces, under the message id that the server
// chooses.
void RecvTextMessage(ByteReader& in)
{
    const int32_t messageId = in.I32();
    const int count = in.U8();
    std::string joined;
    for (int index = 0; index < count; ++index)
    {
        // An empty text brings no space of its own: "a", "" and "b" become "a b".
        if (const std::string text = in.Text8(); !text.empty())
            joined += (index > 0 ? " " : "") + text;
    }

    // A packet cut short shows nothing, not even the texts already read. Nor does one whose texts
    // are all empty.
    if (!in.Failed() && !joined.empty())
        g_pMsgMgr->ShowWarning(messageId, joined);
}

void RecvAlarmNotice(ByteReader& in)
{
    if (in.Read<AlarmSub>() != AlarmSub::Named)
        return;

    const std::string name = in.Text8();
    const ItemTableRow* item = ItemTable::Find(in.I32());
    // Covers both a failed read and an item without a table row, whose name could not be filled
    // in.
    if (in.Failed() || !item)
        return;

    g_pUIHandler->GetUIAlramMsgNotice()->AddMessage(
        FillTextMarks(GetTableString(kTableTextItemNotice), {name, item->name}), kItemNoticeColour,
        kItemNoticeRepeats, nullptr);
}

// Fixed carries nothing after its sub value, as its words come from the client's own table. The
// other two read on in their own functions, and an unknown value is ignored.
void RecvAlarmMessage(ByteReader& in)
{
    switch (in.Read<AlarmSub>())
    {
    case AlarmSub::Named: return ShowNamedAlarm(in);
    case AlarmSub::Fixed:
        return g_pUIHandler->GetUIAlramMsg()->AddMessage(GetUIString(kUITextFixedAlarm), nullptr);
    case AlarmSub::Gift: return TakeGift(in);
    default: return;
    }
}
}  // namespace

PacketRows NoticePackets()
{
    // Static storage keeps the rows alive after the return.
    static constexpr PacketRow kRows[] = {
        {Command::Notice, RecvNotice},
        {Command::Chat, RecvChat, SubjectAt<1, ChatSub::Emote>},
        {Command::TextMessage, RecvTextMessage},
        {Command::AlarmNotice, RecvAlarmNotice},
        {Command::AlarmMessage, RecvAlarmMessage},
    };
    return kRows;
}
