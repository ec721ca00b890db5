/*
 * Times one frame of a full particle effect and counts its heap allocations and draw calls. An
 * effect file is written to a temporary installation, loaded and run until it has settled; then
 * the same frame function is timed. Limits are set on time, allocations and draws.
 */
#include "base/Clock.h"
#include "bench/Figure.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/fx/J8FXBundle.h"
#include "platform/Files.h"
#include "tests/engine/fx/PartRecords.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace
{
// Sixteen whirling fountains. They have a few particles to spare, so that the queue is full although some
// die in every frame.
Bytes Fountains()
{
    using namespace records;
    const Emitter emitter{.count = 1050,
                          .sizes = F({0.1f, 0.3f}),
                          .lives = F({1, 2}),
                          .box = F({-3, 0, -3, 3, 1, 3}),
                          .bursts = F({0}) + I(1050),
                          .type = I(1) + F({60}),
                          .axis = F({0, 1, 0}),
                          .motion = F({5, -1, 2, 4})};
    PartSlot slot = emitter.Slot();
    slot.lifetime = 0;
    slot.fadeOutAndIn = F({0.3f, 0.1f});
    return Hex(slot.File(CJ8FXBundle::kMaxParts));
}

void PlayParticles(benchmark::State& state)
{
    const TempInstallation installation;
    TestEngine engine;
    CJ8Camera().Apply();
    platform::SaveFile("t0000.dxt", Hex(records::kTexture));
    platform::SaveFile("fountains.fxb", Fountains());
    CJ8FXBundle bundle;
    if (!bundle.LoadFromFile("fountains.fxb"))
        return state.SkipWithError("the effect did not load");

    const auto playFrame = [&] {
        g_fFrameTime = 1.0f / 60;
        // Statistics start anew with the frame, so the draws and quads reported at the end are
        // those of the last frame alone.
        engine.Device().ResetStats();
        bundle.Tick();
        bundle.Render();
        CJ8AlphaPrimitiveMgr::Render();
    };
    bundle.Restart();
    // 200 frames of 1/60 s are about 3.3 s, longer than the longest life of 2, so timing starts
    // after the first particles have gone.
    for (int frame = 0; frame < 200; ++frame)
        playFrame();

    size_t allocations = 0;
    for (auto _ : state)
    {
        const size_t before = AllocationCount();
        playFrame();
        // Summed over the timed frames, so the limit of 0 fails if even one of them allocates.
        allocations += AllocationCount() - before;
    }
    state.counters["allocations"] = static_cast<double>(allocations);
    state.counters["draws"] = static_cast<double>(engine.Device().Stats().draws);
    // Two triangles make a quad.
    state.counters["quads"] = static_cast<double>(engine.Device().Stats().primitives) / 2;
}
BENCHMARK(PlayParticles)->Name("Effects/Particles");
const Figure kTime = Figure::Under("Effects/Particles", 4ms);
const Figure kAllocations = Figure::CounterAtMost("Effects/Particles", "allocations", 0);
const Figure kDraws = Figure::CounterAtMost("Effects/Particles", "draws", 16);
}  // namespace
