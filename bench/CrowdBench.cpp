/*
 * Times the ticking and drawing of a crowd of dressed players, for 300 and for 1200 of them. Each
 * round moves the clock on by a thirtieth of a second, sends off whoever has stopped walking, then
 * ticks the managers before rendering them.
 */
#include "base/Random.h"
#include "bench/Figure.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXManager.h"
#include "tests/support/Crowd.h"
#include "ui/J8UIManager.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"

#include <benchmark/benchmark.h>

namespace
{
// Before the camera, and near enough for a plate.
Vector3 PlaceInView()
{
    // A Unit of 0.5 gives offsets of 0 and 10.5.
    return TestWorld::Near(Random::Unit() * 14 - 7, Random::Unit() * 15 + 3);
}

// The characters' share of a frame, with their plates and effects.
void Crowd(benchmark::State& state)
{
    TestWorld world;
    std::vector<CPlayer*> players;
    for (int i = 0; i < state.range(0); ++i)
        players.push_back(&AddDressedPlayer(world, TestWorld::kMySid + 1 + i, PlaceInView()));
    world.Frames(3);

    for (auto _ : state)
    {
        world.GetClock().AdvanceFrame(1.0f / 30);
        for (CPlayer* player : players)
        {
            if (!player->IsOnTheMove())
                StartWalking(*player, PlaceInView(), 2);
        }

        g_pJ8UIManager->Tick();
        g_pFXManager->Tick();
        g_pLifeEntityMgr->Tick();
        g_pLifeEntityMgr->UpdateFades();
        g_pLifeEntityMgr->Render();
        g_pFXManager->Render();
        CJ8AlphaPrimitiveMgr::Render();
        g_pJ8UIManager->Render();
    }
}

BENCHMARK(Crowd)->Arg(300)->Arg(1200);
const Figure kCrowd = Figure::AtMostTimes("Crowd/300", 1.55, "Character/Frame/Floor");
// Four times the players may cost five times as much, so a cost that grew with the square of the
// crowd, 16 times, would miss.
const Figure kLargeCrowd = Figure::AtMostTimes("Crowd/1200", 5, "Crowd/300");
}  // namespace
