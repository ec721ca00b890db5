/*
 * Times two pieces of the drawing core on made-up data: deforming one skin, and filling and
 * rendering the queue of transparent primitives. The skin is loaded from a record written in
 * memory. The queue gets one untimed frame first, so that what it allocates once does not count
 * against its limit of zero.
 */
#include "base/ByteWriter.h"
#include "base/Random.h"
#include "bench/Figure.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Skin.h"
#include "tests/support/TestEngine.h"

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace
{
// A character's worth: two of 24 joints move each vertex.
void DeformSkin(benchmark::State& state)
{
    constexpr int kVertices = 1500;
    constexpr int kJoints = 24;

    ByteWriter record;
    record.Text32("").I32(kVertices).I32(0).Zeros(kVertices * sizeof(gfx::NormalUvVertex));
    // Per vertex: the number of joints, their two indices, then their weights, which add up to 1.
    for (int i = 0; i < kVertices; ++i)
        record.I32(2).I32(Random::Below(kJoints)).I32(Random::Below(kJoints)).F32(0.25f).F32(0.75f);
    LoadContext file(record.Data());
    CJ8Skin skin;
    skin.Load(file);

    const std::vector<Matrix44> joints(kJoints, Matrix44::RotationY(1));
    for (auto _ : state)
    {
        skin.Deform(joints);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(DeformSkin)->Name("Skin/Deform");
const Figure kDeform = Figure::Under("Skin/Deform", 10us);

// A full queue of particles at random depths, all in one state.
void DrawAlphaQueue(benchmark::State& state)
{
    TestEngine engine;
    const std::vector<std::array<gfx::ColorUvVertex, 4>> quads(CJ8AlphaPrimitiveMgr::kCapacity);
    std::vector<float> depths(quads.size());
    for (float& depth : depths)
        depth = Random::Unit() * 100;

    const auto drawFrame = [&] {
        for (size_t i = 0; i < quads.size(); ++i)
        {
            // The list is as long as the queue's capacity. The result of Add is used unchecked, so
            // a frame must not add more, and Render must come before the next one.
            AlphaPrimitive& entry = *CJ8AlphaPrimitiveMgr::Add();
            entry.depth = depths[i];
            entry.flags = render_flag::kNoLighting | render_flag::kNoDepthWrite;
            entry.primitive = gfx::Primitive::TriangleFan;
            entry.vertices = quads[i];
        }
        CJ8AlphaPrimitiveMgr::Render();
    };

    drawFrame();
    size_t allocations = 0;
    for (auto _ : state)
    {
        const size_t before = AllocationCount();
        drawFrame();
        allocations += AllocationCount() - before;
    }
    // A total over all rounds, so the limit of 0 allows not even one allocation in any of them.
    state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(DrawAlphaQueue)->Name("AlphaQueue/Full");
const Figure kQueueTime = Figure::Under("AlphaQueue/Full", 2ms);
const Figure kQueueAllocations = Figure::CounterAtMost("AlphaQueue/Full", "allocations", 0);
}  // namespace
