/*
 * Runs actions on a character now or later. After drops an action once the scene's number has
 * changed, while AfterWherever also stores it with the character, and AwaitDeadlines sets the
 * timers again in the next scene. Delayed actions pass through Do, which reports changed gear or
 * riding speed.
 */
#include "sandbox/server/Visit.h"

namespace stand_in
{
namespace
{

void MeetDeadlines(Visit& visit)
{
    auto& deadlines = visit.character.deadlines;
    // Taken out before it runs, so an action that adds deadlines or leads back here cannot run
    // twice.
    while (!deadlines.empty() && deadlines.begin()->first <= visit.server.Now())
        deadlines.extract(deadlines.begin()).mapped()(visit);
}

}  // namespace

Visit::Visit(Server& host, Session& peer)
    : server(host), session(peer), character(host.CharacterOf(peer)), scene(peer.scene)
{}

uint16_t Visit::Sid() const
{
    return session.GetRole() == Role::Game ? 7 : 8;
}

uint16_t Visit::PetSid() const
{
    constexpr uint16_t kFirstPet = 2500;
    return kFirstPet + Sid();
}

void Visit::Do(const std::function<void(Visit&)>& action)
{
    // Returns copies, so the state before the action can be compared with the one after it.
    const auto shaping = [this] { return std::pair(character.WornItems(), character.RidingSpeed()); };
    const auto before = shaping();
    action(*this);
    if (shaping() != before)
        Send(OwnStatus(character));
}

void Visit::After(double seconds, std::function<void(Visit&)> action) const
{
    // Captures the server and the session, not this Visit, which may be gone by then; a new one is
    // made when the time comes.
    server.After(seconds, session,
                 [&host = server, &peer = session, number = session.sceneNumber, action = std::move(action)] {
                     if (peer.sceneNumber != number || !host.account.Find(peer.characterId))
                         return;
                     Visit(host, peer).Do(action);
                 });
}

void Visit::AfterWherever(double seconds, std::function<void(Visit&)> action) const
{
    character.deadlines.emplace(server.Now() + seconds, std::move(action));
    After(seconds, MeetDeadlines);
}

void Visit::AwaitDeadlines() const
{
    // Wakes a little late, so that MeetDeadlines finds the deadline already past.
    constexpr double kRoundingError = 0.001;
    for (const auto& [time, action] : character.deadlines)
        After(std::max(time - server.Now(), 0.0) + kRoundingError, MeetDeadlines);
}

}  // namespace stand_in
