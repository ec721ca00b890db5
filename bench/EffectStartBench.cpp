/*
 * Times how long an effect takes from its trigger to its removal when its files have already been
 * read. The effects are preloaded and the installation folder is then deleted, so the rounds,
 * which go through the table row by row, cannot read from it.
 */
#include "bench/Figure.h"
#include "engine/fx/J8FXManager.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace
{
// Starts, stops and deletes each of the sample's effects in turn.
void StartEffect(benchmark::State& state)
{
    const TempInstallation installation(TempInstallation::Contents::Sample);
    TestEngine engine;
    J8TableBase<FXTableRow> table;
    if (!table.OpenFromFolder() || table.Count() == 0)
        return state.SkipWithError("the sample has no effects");

    CJ8FXManager manager;
    manager.PreloadAll(true, [](int) {});
    // Whatever still wanted a file would now fail.
    std::filesystem::remove_all(installation.Folder());

    int row = 0;
    for (auto _ : state)
    {
        CJ8FXBundle* bundle = manager.TriggerFX(table.GetRowByIndex(row)->id, {});
        if (!bundle->GetPart(0))
            state.SkipWithError("an effect was not preloaded");
        manager.StopFX(bundle->GetHandle(), true);
        manager.Tick();
        // Back to 0 after the last row; an empty table has already returned above.
        row = (row + 1) % table.Count();
    }
}
BENCHMARK(StartEffect)->Name("Effects/Start");
const Figure kStart = Figure::Under("Effects/Start", 20us);
}  // namespace
