/*
 * Times the name plates of a crowd: once making 1200 of them, and once drawing them as they move.
 * Both need a started client first. Frame makes its plates before the timed loop, so that it
 * measures only placing, ticking and rendering.
 */
#include "bench/Figure.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"
#include "world/characters/LifeEntity.h"
#include "world/overhead/UISelectEntity.h"

#include <benchmark/benchmark.h>

namespace
{
constexpr int kPlates = 1200;

std::vector<UIPtr<CUISelectEntity>> MakePlates(const CLifeEntity& owner)
{
    std::vector<UIPtr<CUISelectEntity>> plates;
    for (int i = 0; i < kPlates; ++i)
    {
        CUISelectEntity& plate = *plates.emplace_back(CUISelectEntity::Create());
        plate.SetName(&owner, "Player" + std::to_string(i));
        plate.SetTitle("Wanderer");
        plate.SetFaction(1 + i % 2);
    }
    return plates;
}

void Make(benchmark::State& state)
{
    TestClient client;
    client.Start();
    const CLifeEntity owner(EntityKind::Player);
    // The returned vector is dropped at once, so the time includes releasing the plates.
    for (auto _ : state)
        MakePlates(owner);
}

void Frame(benchmark::State& state)
{
    TestClient client;
    client.Start();
    const CLifeEntity owner(EntityKind::Player);
    const auto plates = MakePlates(owner);

    int step = 0;
    for (auto _ : state)
    {
        for (const UIPtr<CUISelectEntity>& plate : plates)
        {
            plate->ShowBars(MarkMode::Hover);
            plate->SetMarks(0);
            // The step runs on from frame to frame. As 1200 % 811 is 389, a plate never stands
            // where it stood a frame before.
            plate->ShowNameAt({100 + step % 811, 100 + step % 601});
            ++step;
        }
        g_pJ8UIManager->Tick();
        g_pJ8UIManager->Render();
    }
}

BENCHMARK(Make)->Name("Plates/Make");
BENCHMARK(Frame)->Name("Plates/Frame");
// A crowd of this size has a whole frame; its plates get a small part of it.
const Figure kFrame = Figure::Under("Plates/Frame", std::chrono::milliseconds(4));
}  // namespace
