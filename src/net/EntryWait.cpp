/*
 * Holds back most requests while an answer from the server is due, and tells the player when a
 * portal's answer is late. AwaitPortal starts the wait and its clock, Tick reads the clock once it
 * runs, and OnAnswered ends both. SendCommand asks the shared g_EntryWait before it sends.
 */
#include "net/EntryWait.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"

#include <utility>

namespace
{
constexpr float kLateReplySeconds = 1.5f;
constexpr float kPatienceSeconds = 10;
}  // namespace

bool EntryWait::HoldsBack(Command command) const
{
    switch (command)
    {
    // Entering a zone is itself part of the wait, so it is stopped only while an earlier request
    // to enter has no reply.
    case Command::ZoneEntry: return awaitsAnswer && zoneRequestSent;
    case Command::KeepAlive:
    case Command::Session:  // the ways out of the game
    case Command::Respawn:
    case Command::Teleport:
    case Command::Ping: return false;
    default: return awaitsAnswer;
    }
}

void EntryWait::AwaitPortal()
{
    awaitsAnswer = true;
    StopPortalClock();
    m_portalTime = GetElapsedTime();
}

void EntryWait::StopPortalClock()
{
    m_portalTime.reset();
    if (std::exchange(m_lateShown, false))
        g_pMsgMgr->HideWaitingWindow();
}

void EntryWait::OnAnswered()
{
    awaitsAnswer = false;
    StopPortalClock();
}

void EntryWait::Tick()
{
    if (!m_portalTime)
        return;
    const float waited = GetElapsedTime() - *m_portalTime;
    // After ten seconds the wait ends as if it had been answered, so requests go out again.
    // Between 1.5 and 10 seconds the box is shown once.
    if (waited > kPatienceSeconds)
        return OnAnswered();
    if (m_lateShown || waited <= kLateReplySeconds)
        return;
    g_pMsgMgr->ShowMessage(kMessageStillWaiting, {}, kMessageOwnColour, BoxStyle::Waiting);
    m_lateShown = true;
}

void EntryWait::OnPlaced()
{
    if (arrival == Arrival::Loading)
        arrival = Arrival::Placed;
}

bool SendCommand(const ByteWriter& request)
{
    // The command is the first byte, so the request must not be empty.
    const auto command = static_cast<Command>(request.Data().front());
    return !g_EntryWait.HoldsBack(command) && Send(request);
}
