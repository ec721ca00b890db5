/*
 * Times sorting and drawing the guild window. The member list arrives as a packet before the
 * timing starts, and the window is made visible and sorted once; each round then sorts by place
 * again and renders while a UIDrawState is alive.
 */
#include "bench/Figure.h"
#include "tests/support/GuildBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "ui/UIDraw.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/shell/UIHandler.h"

#include <benchmark/benchmark.h>

namespace
{
// A list of 500 members is sorted by the place where each of them is, and drawn.
void Sort(benchmark::State& state)
{
    TestWorld world;
    std::vector<MunpaMember> members;
    // The names come out scattered and all different, as 1009 is prime. Places repeat every 7 * 31
    // = 217 members, so the sort also meets equal ones.
    for (int32_t id = 0; id < 500; ++id)
        members.push_back({.id = id,
                           .name = "Member" + std::to_string(id * 7919 % 1009),
                           .level = static_cast<uint32_t>(id % 200),
                           .online = static_cast<uint8_t>(id % 2),
                           .zoneId = id % 7,
                           .location = "Street " + std::to_string(id % 31)});
    world.Receive(ToHex(OwnGuildBody(1, "White Peak", members)));
    CUIMunpaSimple_ex& window = *g_pUIHandler->GetUIMunpaSimple_ex();
    window.SetVisible(true);
    window.SortBy(GuildColumn::Place);

    for (auto _ : state)
    {
        window.SortBy(GuildColumn::Place);
        const UIDrawState drawing;
        window.Render();
    }
}

BENCHMARK(Sort)->Name("Guild/Sort")->Unit(benchmark::kMillisecond);
const Figure kSort = Figure::Under("Guild/Sort", std::chrono::milliseconds(2));
}  // namespace
