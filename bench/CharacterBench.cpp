/*
 * Measures how long the engine takes to skin one character and to run a whole frame of 300, each
 * against a floor that does only the plain skinning arithmetic. Stage loads the model; Gather
 * copies it into a crowd, which Frame animates and draws, and whose joint matrices SkinFloor feeds
 * to SkinPlainly. The floors pose their characters once, before the timing starts. The figures at
 * the end compare the pairs, and also demand that a settled frame allocates nothing.
 */
#include "base/Clock.h"
#include "bench/Figure.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8Chr.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/core/J8Skin.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <benchmark/benchmark.h>

namespace
{

constexpr size_t kCrowdSize = 300;
constexpr int kClips[] = {21, 23, 24, 71};  // stand, walk, run, attack

// The sample's dressed swordsman, and a camera that looks down on him.
struct Stage
{
    explicit Stage(benchmark::State& state)
    {
        CJ8Camera camera;
        camera.SetVectors({0, 25, -25}, {0, 0, 0}, {0, 1, 0});
        camera.Apply();
        g_fFrameTime = 1 / 60.0f;

        if (!model.LoadFromFile("Character\\Chr\\swordsman.j8chr"))
            state.SkipWithError("the swordsman did not load");
        model.Tick(10);
    }

    std::vector<const CJ8Skin*> Skins() const
    {
        std::vector<const CJ8Skin*> skins;
        for (int slot = 0; slot < model.GetPartCount(); ++slot)
        {
            if (const CJ8Skin* skin = model.GetPart(slot)->GetSkin(CJ8Chr::kNearLevel))
                skins.push_back(skin);
        }
        return skins;
    }

    // Members are built in this order, before the constructor's body runs: the sample's files and
    // the engine are there when the model loads, and outlive it.
    TempInstallation installation{TempInstallation::Contents::Sample};
    TestEngine engine;
    CJ8Chr model;
};

void Skin(benchmark::State& state)
{
    Stage stage(state);
    for (auto _ : state)
    {
        stage.model.DeformSkins(CJ8Chr::kNearLevel);
        benchmark::ClobberMemory();
    }
}

void SkinPlainly(const CJ8Skin& skin, std::span<const Matrix44> matrices, Vector3* out)
{
    // Each influence is one vertex. The weights of all vertices lie in one run, so entry is not
    // set back between them: with counts of 2 and 3, the first vertex takes entries 0 and 1, the
    // second 2 to 4.
    const CJ8Skin::JointWeight* entry = skin.Weights().data();
    for (const CJ8Skin::Influence& influence : skin.Influences())
    {
        Vector3 sum;
        for (uint32_t i = 0; i < influence.count; ++i, ++entry)
            sum += influence.position * matrices[entry->joint] * entry->weight;
        *out++ = sum;
    }
}

// Twenty by fifteen, all in view and at full detail, no two of them in the same pose.
void Gather(std::span<CJ8Chr> crowd, const CJ8Chr& model)
{
    for (size_t i = 0; i < crowd.size(); ++i)
    {
        CJ8Chr& character = crowd[i];
        model.CopyTo(character);
        character.GetOptions().levelByDistance = false;
        // Columns run from -10 to 9 and rows from -7 to 7: character 299 stands at 9, 7.
        character.PosSet(static_cast<float>(i % 20) - 10, 0, static_cast<float>(i / 20) - 7);
        character.SetSpeed(0.8f + static_cast<float>(i) / 750);
    }
}

void SkinFloor(benchmark::State& state, size_t count)
{
    const Stage stage(state);
    const std::vector<const CJ8Skin*> skins = stage.Skins();
    std::vector<CJ8Chr> crowd(count);
    Gather(crowd, stage.model);
    for (CJ8Chr& character : crowd)
        character.ComputePose();

    // SkinPlainly writes one position for each influence and checks no bounds, so no skin may have
    // more than 65,535.
    std::vector<Vector3> positions(UINT16_MAX);
    for (auto _ : state)
    {
        for (const CJ8Chr& character : crowd)
        {
            for (const CJ8Skin* skin : skins)
                SkinPlainly(*skin, character.GetJointMatrices(), positions.data());
            benchmark::DoNotOptimize(positions.data());
            benchmark::ClobberMemory();
        }
    }
}

void Frame(benchmark::State& state)
{
    Stage stage(state);
    std::vector<CJ8Chr> crowd(kCrowdSize);
    Gather(crowd, stage.model);

    const auto frame = [&crowd] {
        for (size_t i = 0; i < crowd.size(); ++i)
        {
            // A character gets its clip on the first frame, and again once that has ended. Its
            // index picks one of the four, so it keeps the same one.
            if (!crowd[i].Primary().clip || crowd[i].Primary().endCount > 0)
                crowd[i].SetAnimation(kClips[i % std::size(kClips)]);
            crowd[i].ReCalcMatrix();
            crowd[i].Tick();
        }
        for (CJ8Chr& character : crowd)
            character.Render();
        CJ8AlphaPrimitiveMgr::Render();
    };
    for (int i = 0; i < 120; ++i)
        frame();

    stage.engine.Device().ResetStats();
    const size_t allocations = AllocationCount();
    for (auto _ : state)
        frame();
    const auto perFrame = [&state](size_t total) { return static_cast<double>(total) / state.iterations(); };
    // Worked out before the first counter is stored, since a new entry in that map allocates.
    const double allocated = perFrame(AllocationCount() - allocations);
    state.counters["allocations"] = allocated;
    state.counters["triangles"] = perFrame(stage.engine.Device().Stats().primitives);
}

BENCHMARK(Skin)->Name("Character/Skin")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SkinFloor, one, 1)->Name("Character/Skin/Floor")->Unit(benchmark::kMicrosecond);
BENCHMARK(Frame)->Name("Character/Frame")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SkinFloor, crowd, kCrowdSize)->Name("Character/Frame/Floor")->Unit(benchmark::kMillisecond);
const Figure kSkin = Figure::AtMostTimes("Character/Skin", 1.5, "Character/Skin/Floor");
// The floor leaves out posing and drawing, yet the whole frame may take no longer than it.
const Figure kFrame = Figure::AtMostTimes("Character/Frame", 1, "Character/Frame/Floor");
const Figure kFrameAllocations = Figure::CounterAtMost("Character/Frame", "allocations", 0);

}  // namespace
