/*
 * Times a path search round a wall on an open map. The start is first moved back as far as a path
 * is still found. The second map has sixteen times the tiles, yet may take only 1.5 times as long.
 */
#include "bench/Figure.h"
#include "world/movement/PathGrid.h"

#include <benchmark/benchmark.h>

namespace
{
using namespace std::chrono_literals;

void Search(benchmark::State& state, int size)
{
    const int middle = size / 2;
    CPathGrid grid;
    grid.GetTileMap().Create(size);
    for (int x = 0; x < size; ++x)
    {
        for (int z = 0; z < size; ++z)
        {
            // Nine tiles: z from middle - 4 to middle + 4.
            const bool wall = x == middle && std::abs(z - middle) <= 4;
            grid.GetTileMap().GetTile(x, z)->flags = wall ? 0 : tile_flag::kWalkable;
        }
    }
    grid.OnMapLoaded();

    // From as far before the wall as the limit of 200 steps allows.
    const Vector3 goal = GridCell{middle + 3, middle}.Centre();
    Vector3 start = GridCell{middle - 1, middle}.Centre();
    // Tries one tile further back and keeps the step only if a path is found.
    for (const Vector3 back{kTileSize, 0, 0}; !grid.FindPath(start - back, goal).empty();)
        start -= back;

    for (auto _ : state)
        benchmark::DoNotOptimize(grid.FindPath(start, goal));
    state.counters["cells"] = (goal.x - start.x) / kTileSize;
}

BENCHMARK_CAPTURE(Search, , 320)->Name("Path/Search");
BENCHMARK_CAPTURE(Search, , 1280)->Name("Path/Search/Wide");
const Figure kSearch = Figure::Under("Path/Search", 100us);
const Figure kWide = Figure::AtMostTimes("Path/Search/Wide", 1.5, "Path/Search");
}  // namespace
