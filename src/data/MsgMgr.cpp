/*
 * Decides whether, where and in which colour a message appears, and hands it to the sink for the
 * actual output. ShowMessage and ShowWarning both end in ShowMessageText, which asks IsWithheld
 * first, then takes colour, voice and kind from the table row and goes on to Display. ShowString
 * has no id and goes straight to Display, so neither delays nor class rules touch it. The sink has
 * to be set with SetSink before anything can be seen or heard.
 */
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
// Codes in the gaps have no name: 12 leads to text 20012, but 15 to kNoText.
constexpr Range kNamedClasses[] = {{1, 2}, {10, 14}, {20, 28}, {30, 34}, {40, 43}};

constexpr int32_t kClickSound = 9000;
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
    // The key is the id with the finished text, so the same warning with another value still
    // appears. While m_warnsOnce is off the insertion is skipped and nothing is remembered.
    if (!m_warnsOnce || m_warned.insert(std::to_string(id) + arg.PutInto(GetMessageText(id))).second)
        ShowMessage(id, arg, kMessageRed);
}

bool CMsgMgr::ShowMessageText(int32_t id, const std::string& text, const MessageArg& arg, Color colour,
                              BoxStyle style, AnswerCallback onAnswer)
{
    // Comes before voice and display, so a withheld message is silent too, and its onAnswer is
    // dropped without a call.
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

    // The row's colour replaces only the default and the red of warnings; any other colour from
    // the caller stands. A row colour of 0 means none, and the default then turns white.
    if (row->colour != 0 && IsOneOf(colour, kMessageOwnColour, kMessageRed))
        colour = row->colour;
    else if (colour == kMessageOwnColour)
        colour = kWhite;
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

// Setting a delay again starts it afresh, so the message may appear once more before the new time.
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
    // Sound 0 stands for none, as in rows without a voice.
    if (m_sink && soundId != 0)
        m_sink->PlaySound(soundId, position);
}

void CMsgMgr::PlayClickSound(const Vector3* position)
{
    PlaySound(kClickSound, position);
}

const std::string& CMsgMgr::GetClassName(int code)
{
    for (const Range& named : kNamedClasses)
        if (named.Holds(code))
            return GetTableString(kFirstClassNameText + code);
    return GetTableString(kNoText);
}

// Asking changes the answer, since it marks a delayed message as shown; call it once for each
// message.
bool CMsgMgr::IsWithheld(int32_t id)
{
    if (id == kMessageSuccess)
        return true;
    if (kMessagesNotForClassLine4.Holds(id) && m_sink && IsClassLine4(m_sink->PlayerClassCode()))
        return true;

    const auto delay = m_delays.find(id);
    if (delay == m_delays.end())
        return false;
    // The first call gets the old false and lets the message through; later ones get true until
    // the time is over.
    if (GetElapsedTime() < delay->second.until)
        return std::exchange(delay->second.shown, true);
    // The delay has run out, so from here on the message is shown without limit.
    m_delays.erase(delay);
    return false;
}

void CMsgMgr::Display(DisplayKind kind, const std::string& text, Color colour, BoxStyle style,
                      AnswerCallback onAnswer)
{
    // Without a sink onAnswer is never called, so a caller must not count on an answer.
    if (!m_sink)
        return;

    // Only a box can offer buttons and carry an answer, so a style other than Ok overrules the
    // kind. A box gets no colour, and the other two branches drop onAnswer.
    if (kind == DisplayKind::Box || style != BoxStyle::Ok)
        m_sink->ShowBox(text, style, std::move(onAnswer));
    else if (kind == DisplayKind::Notice || kind == DisplayKind::NoticeLine)
        m_sink->ShowNotice(kind, text, colour);
    else
        m_sink->AddChatLine(text, colour);
}
