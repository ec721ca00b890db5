/*
 * Times drawing 1200 outlined labels that change place in each frame. One untimed frame comes
 * first, so that work done only once per text is not counted. The timed frames must then neither
 * allocate nor upload a texture.
 */
#include "base/CodePage.h"
#include "bench/Figure.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"
#include "ui/UITextLabel.h"

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace
{

// A crowd's names: every one of them moves on every frame.
void MovingLabels(benchmark::State& state)
{
    const auto device = gfx::Device::CreateCounting();
    g_pD3DDevice = device.get();
    std::vector<CUITextLabel> labels(1200);
    for (size_t i = 0; i < labels.size(); ++i)
    {
        labels[i].SetString(cp949::FromUtf8("떠돌이무사") + std::to_string(i));
        labels[i].AddStyle(text_style::kOutline);
    }

    int step = 0;
    const auto frame = [&] {
        for (CUITextLabel& label : labels)
        {
            // The step runs on over the frames: a label's x moves on by 1200 % 1021 = 179, wrapped
            // at 1021.
            ++step;
            label.PlaceOnScreen({step % 1021, step % 761}, 0.5f);
            label.Render();
        }
        device->Present();
    };
    frame();
    device->ResetStats();

    size_t allocations = 0;
    for (auto _ : state)
    {
        const size_t before = AllocationCount();
        frame();
        allocations += AllocationCount() - before;
    }
    state.counters["allocations"] = static_cast<double>(allocations);
    state.counters["uploads"] = static_cast<double>(device->Stats().textureUploads);
    // The device ends with this function, so the global must not keep its address.
    g_pD3DDevice = nullptr;
}

BENCHMARK(MovingLabels)->Name("UI/Labels");
const Figure kTime = Figure::Under("UI/Labels", 500us);
const Figure kUploads = Figure::CounterAtMost("UI/Labels", "uploads", 0);
const Figure kAllocations = Figure::CounterAtMost("UI/Labels", "allocations", 0);

}  // namespace
