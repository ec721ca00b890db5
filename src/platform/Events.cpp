/*
 * Keeps the queued events, the subscribed handlers, the timers and the exit code in one shared
 * Queue. PumpEvents adds what the system and the timers have, then takes events from the front and
 * dispatches each to the handlers in order of their ids, which is the order of subscription.
 */
#include "platform/Events.h"

#include "base/Clock.h"
#include "platform/SystemEvents.h"

#include <deque>
#include <map>
#include <memory>
#include <optional>

namespace platform
{
namespace
{

using Handler = std::function<void(const Event&)>;

struct Timer
{
    int64_t interval = 0;
    int64_t due = 0;
};

struct Queue
{
    std::deque<Event> events;
    std::map<uint64_t, std::shared_ptr<Handler>> handlers;
    uint64_t lastHandlerId = 0;
    std::map<int, Timer> timers;
    std::optional<int> exitCode;
};

// Never destroyed, since global objects may hold subscriptions until the very end.
Queue& TheQueue()
{
    static Queue* const queue = new Queue;
    return *queue;
}

void PostDueTimers()
{
    const int64_t now = Clock::Milliseconds();
    for (auto& [id, timer] : TheQueue().timers)
    {
        // With an interval of 100 and due at 1000, a call at 1350 posts one event and sets the
        // next for 1450.
        if (now < timer.due)
            continue;

        // A long stall yields one event, not a burst.
        timer.due = now + timer.interval;
        PostEvent(TimerEvent{id});
    }
}

// Handlers come and go meanwhile, so each is looked up afresh and kept alive while it runs.
void Dispatch(const Event& event)
{
    const auto& handlers = TheQueue().handlers;
    // Ids only grow, so a handler that is added during this event lies above the mark and first
    // sees the next event.
    const uint64_t newest = TheQueue().lastHandlerId;
    for (auto next = handlers.begin(); next != handlers.end() && next->first <= newest;)
    {
        const auto [id, handler] = *next;
        (*handler)(event);
        // Searching by id works even if the handler has erased its own entry. With 1, 2 and 5
        // registered, and 2 erased while 1 runs, 5 comes next.
        next = handlers.upper_bound(id);
    }
}

}  // namespace

Subscription::Subscription(std::function<void(const Event&)> handler) : m_id(++TheQueue().lastHandlerId)
{
    TheQueue().handlers.emplace(m_id, std::make_shared<Handler>(std::move(handler)));
}

Subscription::~Subscription()
{
    // Ids start at 1, so the 0 of an empty or moved-from subscription erases nothing.
    TheQueue().handlers.erase(m_id);
}

void PostEvent(Event event)
{
    TheQueue().events.push_back(std::move(event));
}

void PumpEvents()
{
    PostSystemEvents();
    PostDueTimers();

    auto& events = TheQueue().events;
    // The count is taken once, so events posted by handlers stay for the next call. The test for
    // empty is needed because a handler may call ResetEvents.
    for (size_t left = events.size(); left > 0 && !events.empty(); --left)
    {
        const Event event = std::move(events.front());
        events.pop_front();
        Dispatch(event);
    }
}

void StartTimer(int id, int64_t intervalMilliseconds)
{
    TheQueue().timers[id] = {intervalMilliseconds, Clock::Milliseconds() + intervalMilliseconds};
}

void StopTimer(int id)
{
    TheQueue().timers.erase(id);
}

void RequestQuit(int exitCode)
{
    if (!QuitRequested())
        TheQueue().exitCode = exitCode;
}

bool QuitRequested()
{
    return TheQueue().exitCode.has_value();
}

int QuitExitCode()
{
    return TheQueue().exitCode.value_or(0);
}

void ResetEvents()
{
    // The handlers stay, as their Subscription objects are still alive and hold the ids.
    TheQueue().events.clear();
    TheQueue().timers.clear();
    TheQueue().exitCode.reset();
}

}  // namespace platform
