/*
 * Exercises the program-wide event queue, where PostEvent only stores an event and PumpEvents
 * hands it to the handlers subscribed to its type. A handler stays registered as long as its
 * Subscription lives. Timers, fatal errors and web addresses go through the same free functions,
 * with hooks catching what would otherwise reach the desktop. As this state is shared by the whole
 * process, the fixture resets it after each test.
 */
#include "platform/Events.h"

#include "base/Clock.h"
#include "platform/Desktop.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace platform;
using testing::ElementsAre;

namespace
{

class Events : public testing::Test
{
protected:
    void TearDown() override
    {
        ResetEvents();
        SetSystemMessageHook({});
        SetWebAddressHook({});
    }
};

TEST_F(Events, HandlersMayComeGoAndPostWhileAnEventIsHandled)
{
    std::vector<std::string> calls;
    const auto record = [&](std::string who) {
        return [&calls, who](const MessageEvent& event) { calls.push_back(who + std::to_string(event.id)); };
    };

    Subscription first, dropped, added;
    first = Subscribe<MessageEvent>([&](const MessageEvent& event) {
        // The handler ends its own subscription while it runs, yet uses its captures afterwards,
        // so the running function must outlive its registration.
        first = {};
        dropped = {};
        added = Subscribe<MessageEvent>(record("added"));
        PostEvent(MessageEvent{3});
        record("first")(event);
    });
    dropped = Subscribe<MessageEvent>(record("dropped"));
    const Subscription last = Subscribe<MessageEvent>(record("last"));

    PostEvent(MessageEvent{1});
    PostEvent(CloseEvent{});
    PostEvent(MessageEvent{2});
    PumpEvents();
    // Event 1 skips the dropped handler and the one added meanwhile, which first hears event 2.
    // Event 3, posted during the pump, waits for the next one.
    EXPECT_THAT(calls, ElementsAre("first1", "last1", "last2", "added2"));

    calls.clear();
    PumpEvents();
    EXPECT_THAT(calls, ElementsAre("last3", "added3"));
}

TEST_F(Events, TimersRepeatWithoutBurstsUntilStopped)
{
    DrivenClock clock;
    std::vector<int> fired;
    const Subscription timers =
        Subscribe<TimerEvent>([&](const TimerEvent& event) { fired.push_back(event.id); });
    const auto after = [&](double seconds) {
        fired.clear();
        clock.Advance(seconds);
        PumpEvents();
        return fired;
    };

    StartTimer(10, 60000);
    StartTimer(99, 10000);
    EXPECT_THAT(after(9), ElementsAre());
    EXPECT_THAT(after(1), ElementsAre(99));
    // At 510 seconds timer 10 has passed its minute eight times and timer 99 its ten seconds fifty
    // times, but each fires once.
    EXPECT_THAT(after(500), ElementsAre(10, 99));
    EXPECT_THAT(after(1), ElementsAre());
    StopTimer(99);
    EXPECT_THAT(after(59), ElementsAre(10));
}

TEST_F(Events, OnlyTheFirstFatalErrorGetsABox)
{
    const LogCapture log;
    std::vector<std::string> boxes;
    SetSystemMessageHook([&](std::string_view, std::string_view text) { boxes.emplace_back(text); });

    ReportFatalError("Can't open file", "a.tbl");
    ReportFatalError("Can't open file", "b.tbl");
    // The exit code 1 of the fatal error is kept; a later request to quit with 0 does not replace
    // it.
    RequestQuit(0);

    EXPECT_THAT(boxes, ElementsAre("a.tbl"));
    EXPECT_THAT(log.Lines(), ElementsAre("Can't open file: a.tbl", "Can't open file: b.tbl"));
    EXPECT_TRUE(QuitRequested());
    EXPECT_EQ(QuitExitCode(), 1);
}

TEST_F(Events, OnlyWebAddressesReachTheBrowser)
{
    std::vector<std::string> opened;
    SetWebAddressHook([&](std::string_view address) { opened.emplace_back(address); });
    // The scheme is matched in either letter case, but an address with no host, a space or a line
    // break is refused.
    for (const char* address :
         {"http://a.example/?b=1&c", "HTTPS://a.example", "file:///etc/passwd", "javascript:x", "--help",
          "a.example", "http://", "http://a.example -x", "http://a.example\n", ""})
    {
        OpenWebAddress(address);
    }
    EXPECT_THAT(opened, ElementsAre("http://a.example/?b=1&c", "HTTPS://a.example"));
}

}  // namespace
