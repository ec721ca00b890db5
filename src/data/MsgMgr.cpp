#include "data/MsgMgr.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "data/Texts.h"

CMsgMgr* g_pMsgMgr = nullptr;

namespace
{

struct Range
{
    int32_t first;
    int32_t last;

    constexpr bool Holds(int32_t value) const { return value >= first && value <= last; }
};

constexpr Range kMessagesNotForClassLine4 = {702, 718};

// The name of class group N is string-table text kFirstClassNameText + N.
constexpr int32_t kFirstClassNameText = 20000;
constexpr int32_t kNoText = -1;
constexpr Range kNamedClasses[] = {{1, 2}, {10, 14}, {20, 28}, {30, 34}, {40, 43}};

constexpr int32_t kClickSound = 9000;
constexpr int32_t kOtherItemSound = 9017;

struct ItemSound
{
    Range kinds;
    int32_t soundId;
};

constexpr ItemSound kItemSounds[] = {
    {{99, 103}, 9001},   // blades
    {{104, 104}, 9002},  // polearms
    {{105, 105}, 9003},  // bows
    {{106, 108}, 9004},  // other weapons
    {{121, 121}, 9005},  // clothing, first piece
    {{122, 122}, 9006},  // second piece
    {{123, 123}, 9007},  // third piece
    {{124, 124}, 9008},  // fourth piece
    {{131, 134}, 9009},  // jewellery
    {{135, 137}, 9010},  // pet equipment
    {{141, 151}, 9011},  // food and medicine
    {{152, 157}, 9012},  // travel scrolls
    {{161, 162}, 9013},  // books
    {{181, 187}, 9014},  // materials
    {{190, 197}, 9015},  // stones
    {{221, 223}, 9016},  // pets
};

int32_t SoundOfItemKind(uint8_t kind)
{
    for (const ItemSound& sound : kItemSounds)
        if (sound.kinds.Holds(kind))
            return sound.soundId;
    return kOtherItemSound;
}

}  // namespace

CMsgMgr::CMsgMgr()
{
    g_pMsgMgr = this;
}

CMsgMgr::~CMsgMgr()
{
    g_pMsgMgr = nullptr;
}

bool CMsgMgr::ShowMessage(int32_t id, const MessageArg& arg, Color colour, BoxStyle style,
                          AnswerCallback onAnswer)
{
    return ShowMessageText(id, GetMessageText(id), arg, colour, style, std::move(onAnswer));
}

void CMsgMgr::ShowWarning(int32_t id, const MessageArg& arg)
{
    if (!m_warnsOnce || m_warned.insert(std::to_string(id) + arg.PutInto(GetMessageText(id))).second)
        ShowMessage(id, arg, kMessageRed);
}

bool CMsgMgr::ShowMessageEx(int32_t id, int64_t amount, Color colour, BoxStyle style, AnswerCallback onAnswer)
{
    return ShowMessage(id, amount, colour, style, std::move(onAnswer));
}

bool CMsgMgr::ShowMessageText(int32_t id, const std::string& text, const MessageArg& arg, Color colour,
                              BoxStyle style, AnswerCallback onAnswer)
{
    if (IsWithheld(id))
        return false;

    const MessageTableRow* row = MessageTable::Find(id);
    if (!row)
    {
        // Without its text a question was never asked, so OK must not answer it.
        const bool tells = IsOneOf(style, BoxStyle::Ok, BoxStyle::Last);
        ShowString(DisplayKind::Box, "error code : " + std::to_string(id), tells ? style : BoxStyle::Ok,
                   tells ? std::move(onAnswer) : AnswerCallback());
        return true;
    }

    if (colour == kMessageOwnColour)
        colour = row->colour != 0 ? row->colour : kWhite;
    if (m_sink && m_sink->VoicesOn())
        PlaySound(row->voiceSound);
    Display(row->kind, arg.PutInto(text), colour, style, std::move(onAnswer));
    return true;
}

void CMsgMgr::ShowString(DisplayKind kind, const std::string& text, BoxStyle style, AnswerCallback onAnswer)
{
    Display(kind, text, kWhite, style, std::move(onAnswer));
}

void CMsgMgr::Trace(const std::string& text)
{
    if (m_sink)
        m_sink->Trace(text);
}

void CMsgMgr::SetDelay(int32_t id, TimePoint until)
{
    m_delays[id] = {.until = until};
}

void CMsgMgr::HideWaitingWindow()
{
    if (m_sink)
        m_sink->EndWaitingBox();
}

void CMsgMgr::PlaySound(int32_t soundId, const Vector3* position)
{
    if (m_sink && soundId != 0)
        m_sink->PlaySound(soundId, position);
}

void CMsgMgr::PlayClickSound(const Vector3* position)
{
    PlaySound(kClickSound, position);
}

void CMsgMgr::PlayItemSound(int32_t itemId, const Vector3* position)
{
    if (const ItemTableRow* item = ItemTable::Find(itemId))
        PlaySound(SoundOfItemKind(item->kind), position);
}

const std::string& CMsgMgr::GetClassName(int code)
{
    for (const Range& named : kNamedClasses)
        if (named.Holds(code))
            return GetTableString(kFirstClassNameText + code);
    return GetTableString(kNoText);
}

bool CMsgMgr::IsWithheld(int32_t id)
{
    if (id == kMessageSuccess)
        return true;
    if (kMessagesNotForClassLine4.Holds(id) && m_sink && IsClassLine4(m_sink->PlayerClassCode()))
        return true;

    const auto delay = m_delays.find(id);
    if (delay == m_delays.end())
        return false;
    if (GetElapsedTime() < delay->second.until)
        return std::exchange(delay->second.shown, true);
    m_delays.erase(delay);
    return false;
}

void CMsgMgr::Display(DisplayKind kind, const std::string& text, Color colour, BoxStyle style,
                      AnswerCallback onAnswer)
{
    if (!m_sink)
        return;

    if (kind == DisplayKind::Box || style != BoxStyle::Ok)
        m_sink->ShowBox(text, style, std::move(onAnswer));
    else if (kind == DisplayKind::Notice || kind == DisplayKind::NoticeLine)
        m_sink->ShowNotice(kind, text, colour);
    else
        m_sink->AddChatLine(text, colour);
}
