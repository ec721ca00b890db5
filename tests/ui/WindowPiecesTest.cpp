// The small pieces that windows are put together from.
#include "platform/Events.h"
#include "tests/ui/ControlFixture.h"
#include "ui/Blink.h"
#include "ui/EditableText.h"
#include "ui/FlipBook.h"
#include "ui/Pager.h"
#include "ui/Pending.h"

using testing::ElementsAre;

TEST(Blink, IsLitFirstInEachPeriodAndWhenItDoesNotRun)
{
    DrivenClock clock;
    Blink blink;
    const auto lit = [&](double after) {
        clock.Advance(after);
        return blink.IsLit(1, 1.5f);
    };
    EXPECT_TRUE(lit(1.2));
    blink.Start();
    // The steps add up to 0.9, 1.1, 1.6 and 2.6 seconds. The light is on for the first second of
    // each 1.5, so 1.6 is lit, being 0.1 into the second period, and 2.6 is dark, being 1.1 into
    // it.
    EXPECT_THAT((std::array{lit(0.9), lit(0.2), lit(0.5), lit(1)}), ElementsAre(true, false, true, false));
    blink.Stop();
    EXPECT_TRUE(lit(0));
}

TEST(Pending, LetsOneRequestOutUntilItsAnswerOrItsTimeIsOver)
{
    DrivenClock clock;
    Pending request(3);
    EXPECT_TRUE(request.Begin());
    EXPECT_FALSE(request.Begin());
    request.End();
    EXPECT_TRUE(request.Begin());
    EXPECT_FALSE(request.HasRunOut());
    clock.Advance(3.1);
    EXPECT_FALSE(request.IsOut());
    // Running out is reported once; the next call says no again, and a new request may begin.
    EXPECT_TRUE(request.HasRunOut());
    EXPECT_FALSE(request.HasRunOut());
    EXPECT_TRUE(request.Begin());
    Pending::EndAll();
    EXPECT_TRUE(request.Begin());
}

TEST(FlipBook, RunsByTheClockHoweverLongATickTakes)
{
    DrivenClock clock;
    std::array<CJ8UIBase, 3> images;
    FlipBook book;
    book.Bind(std::array{&images[0], &images[1], &images[2]});
    const auto shown = [&] {
        return std::array{images[0].IsVisible(), images[1].IsVisible(), images[2].IsVisible()};
    };
    EXPECT_FALSE(book.Tick());
    EXPECT_THAT(shown(), ElementsAre(false, false, false));

    book.Start(0.1f);
    EXPECT_THAT(shown(), ElementsAre(true, false, false));
    clock.Advance(0.11);
    EXPECT_FALSE(book.Tick());
    EXPECT_FALSE(book.Tick());
    EXPECT_THAT(shown(), ElementsAre(false, true, false));
    // Three pictures of 0.1 seconds each are long over, so one tick passes the third, hides them
    // all and reports the end, once.
    clock.Advance(5);
    EXPECT_TRUE(book.Tick());
    EXPECT_THAT(shown(), ElementsAre(false, false, false));
    EXPECT_FALSE(book.Tick());
}

TEST(Pager, StaysWithinItsList)
{
    Pager pages{.perPage = 6};
    EXPECT_EQ(pages.PageCount(), 1);
    pages.SetCount(13);
    EXPECT_FALSE(pages.Turn(-1));
    // Thirteen entries at 6 a page make 3 pages, so turning by 5 stops at page 2, which starts at
    // entry 12 and shows 1. With 12 entries that page is gone, and the pager falls back to page 1.
    EXPECT_TRUE(pages.Turn(5));
    EXPECT_EQ(pages.First(), 12);
    EXPECT_EQ(pages.Shown(), 1);
    pages.SetCount(12);
    EXPECT_EQ(pages.page, 1);
    EXPECT_EQ(pages.Shown(), 6);
}

TEST(EditableText, HandsOverWhatWasTypedAtEnterAndNothingAtEscape)
{
    RecordingWindow window;
    CJ8UIString& label = window.CreateChild<CJ8UIString>();
    CJ8UIEdit& edit = window.CreateChild<CJ8UIEdit>();
    std::vector<std::string> typed;
    EditableText text;
    text.Bind(window, &label, edit, [&](const std::string& value) { typed.push_back(value); });
    EXPECT_FALSE(text.IsOpen());

    // Escape goes first: had it handed anything over, the list would hold more than the "older"
    // made of "old" and the typed "er".
    for (const platform::Key key : {platform::Key::Escape, platform::Key::KeypadEnter})
    {
        text.Begin("old");
        EXPECT_TRUE(edit.HasFocus());
        EXPECT_FALSE(label.IsVisible());
        platform::PostEvent(platform::TextEvent{"er"});
        platform::PostEvent(platform::KeyEvent{key, true});
        platform::PumpEvents();
        EXPECT_FALSE(text.IsOpen());
        EXPECT_TRUE(label.IsVisible());
    }
    EXPECT_THAT(typed, ElementsAre("older"));
}
