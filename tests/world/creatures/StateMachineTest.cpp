/*
 * Checks the order in which a state machine leaves, enters and ticks its states. Each state's
 * callbacks append to one shared log, which is emptied after every tick, so an expected string
 * covers that tick alone.
 */
#include "world/creatures/StateMachine.h"

#include <gtest/gtest.h>
#include <utility>

namespace
{
// Writes down each step as its state's name and +, . or -.
struct Creature : CStateMachine
{
    CNamedState State(std::string_view name)
    {
        // The inner closures keep this, so a Creature must stay where it was built.
        const auto note = [=, this](char step) { return [=, this] { (steps += name) += step; }; };
        return {name, note('+'), note('.'), note('-')};
    }

    std::string Step()
    {
        Tick({});
        return std::exchange(steps, {});
    }

    std::string steps;
    CNamedState a = State("a"), b = State("b"), c = State("c");
};
}  // namespace

TEST(StateMachine, TheLastRequestIsEnteredByTheNextTickThatIsNotHeld)
{
    Creature creature;
    creature.RequestState(creature.b);
    creature.RequestState(creature.a);
    EXPECT_EQ(creature.GetStateName(), "Initial");
    EXPECT_EQ(creature.Step(), "a+a.");

    // Asking for the current state a is refused and leaves the pending b in place. The hold lasts
    // one tick: the second Step switches without releasing it.
    EXPECT_TRUE(creature.RequestState(creature.b));
    EXPECT_FALSE(creature.RequestState(creature.a));
    creature.SetHold(true);
    EXPECT_EQ(creature.Step(), "");
    EXPECT_EQ(creature.Step(), "a-b+b.");
    EXPECT_EQ(creature.Step(), "b.");
}

TEST(StateMachine, ARequestFromEnterWaitsAndOneFromLeaveTakesOver)
{
    Creature creature;
    // These replace the logging callbacks, so neither a+ nor a- appears. The b requested on
    // entering waits a tick, then leaving a puts c in its place before anything is entered.
    creature.a.enter = [&] { creature.RequestState(creature.b); };
    creature.a.leave = [&] { creature.RequestState(creature.c); };
    creature.RequestState(creature.a);
    EXPECT_EQ(creature.Step(), "a.");
    EXPECT_EQ(creature.Step(), "c+c.");
}
