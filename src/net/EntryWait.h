#pragma once

#include "base/TimePoint.h"
#include "net/PacketFields.h"

#include <optional>

// How far the player has come into a zone.
enum class Arrival
{
    Loading,  // also once all is loaded: the loading screen stays up until the server has placed the player
    Placed,
    Shown,  // from the next frame on
};

// The wait until the server has put the player into a place: from the request to enter the game, or to go
// through a portal, on. Meanwhile nearly every other request is held back.
class EntryWait
{
public:
    bool HoldsBack(Command command) const;

    // The player is told when the portal's answer is late. One that never comes holds nothing back for long.
    void AwaitPortal();
    void StopPortalClock();
    // Whatever the answer was.
    void OnAnswered();
    void Tick();

    // It may also be moved within a zone that shows.
    void OnPlaced();
    bool IsWorldShown() const { return arrival == Arrival::Shown; }

    Arrival arrival = Arrival::Loading;
    bool awaitsAnswer = false;
    bool zoneRequestSent = false;     // from the request to enter a zone until its reply
    bool awaitsSystemPacket = false;  // the first after an entry
    bool changesZone = false;         // until the server has put the player into its new place

private:
    std::optional<TimePoint> m_portalTime;
    bool m_lateShown = false;
};
inline EntryWait g_EntryWait;

// Sends what the player asks for in the game, unless it is held back:
//
//     SendCommand(Request(Command::Party, PartySub::Remove).U32(memberId));
//
// Send does not ask.
bool SendCommand(const ByteWriter& request);
