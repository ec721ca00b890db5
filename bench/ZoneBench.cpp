/*
 * Times loading a zone and drawing frames in it during a walk. The same walk runs in the valley
 * and in a wide zone that is built just before. A frame in the wide one may take at most 1.3 times
 * as long.
 */
#include "bench/Figure.h"
#include "procedures/GameProc.h"
#include "tests/support/Paths.h"
#include "tests/support/TestClient.h"
#include "tests/support/ZoneScene.h"
#include "world/GameEng.h"

#include <benchmark/benchmark.h>

namespace
{
using namespace std::chrono_literals;

// Each iteration makes a scene and drops it at once, so its teardown is timed too.
void Load(benchmark::State& state)
{
    TestClient client;
    client.Start();
    for (auto _ : state)
        ZoneScene(*CGameProc::s_pEng, "valley");
}

// The wide zone is of no use to players, so it is built here.
bool BuildWideZone(const std::filesystem::path& installation)
{
    const std::string command =
        fmt::format("'{}' zones '{}' '{}'", (BuildFolder() / "make_sample").string(),
                    (SourceFolder() / "bench/content").string(), installation.string());
    return std::system(command.c_str()) == 0;
}

// A walk round the village, looking all about.
void Frame(benchmark::State& state, const std::string& zone)
{
    TestClient client;
    // The zone is written into the client's own folder, before the client starts.
    if (zone == "wide" && !BuildWideZone(client.Folder()))
        return state.SkipWithError("the wide zone could not be built");
    client.Start();

    ZoneScene scene(*CGameProc::s_pEng, zone);
    float angle = 0;
    for (auto _ : state)
    {
        client.GetClock().AdvanceFrame(1.0f / 30);
        // A lap is 2 pi / 0.01, about 628 frames, in which the view turns round three times.
        angle += 0.01f;
        scene.engine.SetYaw(3 * angle);
        scene.Tick(250 + 30 * std::sin(angle), 230 + 30 * std::cos(angle));
        scene.Render();
    }
}

BENCHMARK(Load)->Name("Zone/Load");
BENCHMARK_CAPTURE(Frame, valley, "valley")->Name("Zone/Frame");
BENCHMARK_CAPTURE(Frame, wide, "wide")->Name("Zone/Frame/Wide");
const Figure kLoad = Figure::Under("Zone/Load", 300ms);
const Figure kFrame = Figure::Under("Zone/Frame", 2ms);
const Figure kWide = Figure::AtMostTimes("Zone/Frame/Wide", 1.3, "Zone/Frame");
}  // namespace
