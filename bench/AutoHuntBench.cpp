/*
 * Times one step of the automatic hunt among 300 wolves strewn around the player. Between the
 * timed steps, with the timer paused, the clock moves on and the target is dropped, so that the
 * step has to choose again instead of keeping what it had.
 */
#include "base/Random.h"
#include "bench/Figure.h"
#include "tests/support/TestWorld.h"
#include "windows/events/AutoHunter.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

#include <benchmark/benchmark.h>

namespace
{
using namespace std::chrono_literals;

// Each step chooses a target anew, and sets off for it.
void AutoHuntStep(benchmark::State& state)
{
    constexpr int kFirstSid = 20001;
    constexpr int kWolfRow = 2101;
    TestWorld world;
    g_pMyPlayer->SetPosition(OnGround({233, 0, 286}));  // outside the village, where blows count
    for (int i = 0; i < 300; ++i)
        world.AddNpc(kFirstSid + i, kWolfRow, world.Near(Random::Unit() * 60 - 30, Random::Unit() * 60 - 30),
                     -1);
    g_pMyPlayer->m_info.potency = 1'800'000;
    world.Receive("FA 0700 01");
    world.RunFor(2);

    for (auto _ : state)
    {
        state.PauseTiming();
        world.GetClock().Advance(0.6);
        g_pLifeEntityMgr->SelectTarget(kNoSid);
        state.ResumeTiming();
        g_pAutoHunter->AutoHuntStep();
    }
    // The target was dropped before the last step, so a negative id here means that this step
    // chose nothing.
    if (g_pLifeEntityMgr->GetTargetSID() < 0)
        state.SkipWithError("nothing is hunted");
}

BENCHMARK(AutoHuntStep)->Name("AutoHunt/Step");
const Figure kStep = Figure::Under("AutoHunt/Step", 200us);
}  // namespace
