// The world and its clock, fireworks, the server's questions and its time check.

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/TickEcho.h"
#include "net/commands/SystemCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/SceneHooks.h"
#include "packets/WireRecords.h"
#include "settings/OptionMgr.h"
#include "ui/Invitations.h"
#include "windows/events/UIBoom.h"
#include "windows/maps/UIBFOption.h"
#include "windows/maps/UIMap.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UIQuestion.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/ServerClock.h"
#include "world/WorldChannel.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/flight/FireworkPicture.h"
#include "world/player/MyPlayer.h"

namespace
{
// Handles the packets that set the world and its clock, launch fireworks, put the server's
// questions and carry summonses. RecvSystem and RecvYesNo read a sub-code and pass the rest of the
// packet to the handler for it. The handlers read their fields first and test the reader before
// they touch shared state such as the world channel, the server clock or the entry wait. Answers
// to a summons go back through a callback, which may run long after the packet is gone.
constexpr int32_t kMessageSummonsRefused = 10060;
constexpr int32_t kMessageSummonsFollowed = 10061;
constexpr float kSecondsToAnswerSummons = 60;
constexpr int32_t kMessageAskSummoned = 30016;

constexpr int kFirstYear = 2003;

// The calendar of the game's world, as it travels.
struct GameTime
{
    // Months count from 0, so 11 is the last one, and an hour of 13 already makes the whole time
    // impossible. The unsigned fields need no lower limit except the year, where 0 is refused.
    bool IsPossible() const
    {
        return year >= 1 && year <= 3000 && month <= 11 && day <= 31 && hour <= 12 && minute <= 59 &&
               second <= 59 && rest >= 0;
    }

    // TakeWorldAndClock reads the struct in one piece, so the order and width of these fields are
    // the packet's layout: seven values of 16 bits, 14 bytes in all.
    uint16_t year, month, day, hour, minute, second;
    int16_t rest;
};

void SetSkyTime(const GameTime& time)
{
    // An impossible time gives a fixed 21:30 instead of being corrected field by field. In a
    // possible one only the hour is adjusted: 0 becomes 1.
    if (!time.IsPossible())
        g_SceneHooks.setSkyClock(21, 30, 0);
    else
        g_SceneHooks.setSkyClock(std::max<int>(time.hour, 1), time.minute, time.second);
}

void TakeWorldAndClock(ByteReader& in)
{
    // The braces matter: they have the three reads done from left to right, in packet order. As
    // arguments in parentheses they could run in another order.
    const WorldChannel world{in.U8(), in.Text8(), in.U8()};
    const auto time = in.Read<GameTime>();
    // The year travels as a distance from 2003 and the month from 0, so year 1 and month 0 become
    // January 2004. The time of day comes from three further values, since the hours in GameTime
    // end at 12; those serve the sky only.
    const ServerTime clock{time.year + kFirstYear, time.month + 1, time.day, in.U16(), in.U16(), in.U16()};
    if (in.Failed())
        return;

    g_WorldChannel = world;
    g_pUIHandler->GetUIMap()->SetChannelText(world.worldName);
    g_ServerClock.Set(clock);
    g_pUIHandler->GetUIClock();  // shows it from now on
    SetSkyTime(time);
    // The exchange clears the flag as it tests it, so a later packet of this kind does not report
    // the entry again unless the flag has been set anew.
    if (std::exchange(g_EntryWait.awaitsSystemPacket, false))
        g_pIrc->OnZoneEntered();
}

void LaunchFirework(ByteReader& in)
{
    const int sid = in.U16();
    Vector3 start = ReadPoint(in);
    const int facing = in.I16();
    FireworkDesign design;
    design.burst = in.U8();
    design.rowMasks = in.Read<decltype(design.rowMasks)>();
    design.colourWords = in.Read<decltype(design.colourWords)>();
    if (in.Failed())
        return;

    // Adds a quarter turn and keeps the result below a full circle: 0 becomes 90, 269 becomes 359,
    // 270 becomes 0 and 300 becomes 30.
    const float degrees = static_cast<float>(facing < 270 ? facing + 90 : facing - 270);
    Vector3 direction = Vector3{1, 0, 0}.TransformNormal(Matrix44::RotationY(ToRadians(degrees)));
    // For the player's own firework the position and direction known here replace those of the
    // packet. This has to happen before the launch, as both the flying object and the picture use
    // them.
    if (sid == g_pMyPlayer->GetSID())
    {
        start = g_pMyPlayer->GetPosition();
        direction = g_pMyPlayer->GetDirection();
        g_pUIHandler->CloseOpenWindows();
        if (CUIBoom* editor = g_pUIHandler->Existing<CUIBoom>())
            editor->OnLaunched();
    }

    auto firework = std::make_unique<CBoomObject>();
    firework->Launch(start, direction);
    // The manager takes ownership here and the local pointer is empty afterwards, so the launch
    // has to come before.
    g_pBoomObjectMgr->Add(std::move(firework));
    ShowFireworkPicture(design, start, direction);
}

void CheckTime(ByteReader& in)
{
    const uint32_t value = in.U32();
    const uint16_t interval = in.U16();
    if (!in.Failed())
        pGameTime->OnTick(value, interval);
}

// ---- The question that nobody answers in his sleep

CUIQuestion::Family FamilyOf(SystemSub sub)
{
    // A question and its result must map to the same family, or the window would be told of a
    // result for the other one. Everything that is not named here counts as slow.
    return IsOneOf(sub, SystemSub::SecondQuestion, SystemSub::SecondQuestionResult)
               ? CUIQuestion::Family::Quick
               : CUIQuestion::Family::Slow;
}

void RecvQuestion(ByteReader& in, CUIQuestion::Family family)
{
    const uint32_t first = in.U32();
    const uint32_t second = in.U32();
    if (!in.Failed())
        g_pUIHandler->GetUIQuestion()->Ask(family, first, second);
}

void RecvQuestionResult(ByteReader& in, CUIQuestion::Family family)
{
    const bool wrong = in.Bool8();
    if (!in.Failed())
        g_pUIHandler->GetUIQuestion()->OnResult(family, wrong);
}

void RecvSystem(ByteReader& in)
{
    // Nothing interrupts the scene of a class change.
    const bool inScene = g_pMyPlayer->m_classChange.presenting;

    switch (const auto sub = in.Read<SystemSub>(); sub)
    {
    case SystemSub::Channel: return TakeWorldAndClock(in);
    case SystemSub::Firework: return LaunchFirework(in);
    case SystemSub::Message:
        // During the scene the message is dropped, not kept for later.
        if (const int32_t id = in.I32(); !in.Failed() && !inScene)
            g_pMsgMgr->ShowWarning(id);
        return;
    case SystemSub::Question:
    case SystemSub::SecondQuestion:
        // Only the asking is held back by the scene; a result is passed on even then.
        if (!inScene)
            RecvQuestion(in, FamilyOf(sub));
        return;
    case SystemSub::QuestionResult:
    case SystemSub::SecondQuestionResult: return RecvQuestionResult(in, FamilyOf(sub));
    case SystemSub::Sound:
        if (const int32_t id = in.I32(); !in.Failed())
            PlayOwnSound(id);
        return;
    case SystemSub::BattleFieldOptions:
        if (const uint8_t flags = in.U8(); !in.Failed())
        {
            // The exchange stores the new flags and yields the old ones, so the window is told
            // after the player's flags are up to date. Going from 1 to 3 is news; a repeated 3 is
            // not, but is still applied.
            const bool isNews = std::exchange(g_pMyPlayer->m_byBFOption, flags) != flags;
            g_pUIHandler->GetUIBFOption()->ApplyOptions(isNews);
        }
        return;
    case SystemSub::TimeCheck: return CheckTime(in);
    default: return;
    }
}

// ---- A summons by another player

void RecvSummons(ByteReader& in)
{
    const uint16_t questionId = in.U16();
    const std::string summoner = in.Text8();
    if (in.Failed())
        return;

    // The question id is captured by value because the callback outlives this handler's locals.
    const auto answer = [questionId](bool accepted) {
        Send(Request(Command::YesNo, YesNoSub::Answer).U8(accepted).U16(questionId));
    };
    // With the option set, the server still gets its answer, a refusal, and the player is not
    // asked.
    if (g_pOptionMgr->summonRefuse)
        return answer(false);
    g_Invitations.Ask(Invitation::Summons, questionId, kMessageAskSummoned, summoner, answer)
        .DeclineAfter(kSecondsToAnswerSummons);
}

void RecvSummonsResult(ByteReader& in)
{
    const uint8_t outcome = in.U8();
    const std::string name = in.Text8();
    if (in.Failed())
        return;

    // Only a refusal names the other player in its message. Outcomes other than 0 and 1 are
    // ignored.
    if (outcome == 0)
        g_pMsgMgr->ShowMessage(kMessageSummonsRefused, name);
    else if (outcome == 1)
        g_pMsgMgr->ShowMessage(kMessageSummonsFollowed);
}

void RecvYesNo(ByteReader& in)
{
    const auto sub = in.Read<YesNoSub>();
    if (sub == YesNoSub::Question)
        RecvSummons(in);
    else if (sub == YesNoSub::Answer)
        RecvSummonsResult(in);
}
}  // namespace

PacketRows SystemPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::System, RecvSystem},
        {Command::YesNo, RecvYesNo},
    };
    return kRows;
}
