/*
 * Times a frame of a crowded interface: tick, pass a mouse event through the windows, render.
 * Forty windows are laid out in overlapping rows of eight and loaded into one manager, whose
 * device only counts. A first render before the timing takes the texture uploads, since the timed
 * frames may have none.
 */
#include "base/ByteWriter.h"
#include "bench/Figure.h"
#include "engine/core/Device.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestLayout.h"
#include "ui/J8UIManager.h"

#include <benchmark/benchmark.h>

namespace
{
using namespace std::chrono_literals;

constexpr int kWindows = 40;
constexpr int kControlsPerWindow = 50;
constexpr int kTexts = 500;
constexpr int kButtonsPerWindow = 3;
constexpr int kControlsPerButton = 5;

TestLayout BusyWindow(int number)
{
    const Rect region = Rect::At({number % 8 * 100, number / 8 * 100}, {200, 300});
    const auto row = [&](int index) { return Rect::At(region.TopLeft() + Point{4, index * 8}, {190, 14}); };
    // Spreads 500 texts over 40 windows without a remainder: windows 0 to 19 get 12 and windows 20
    // to 39 get 13.
    const int texts = (kTexts + number) / kWindows;
    // What is left of the 50 after the window itself, its texts and 15 for the buttons: 22 or 21
    // pictures.
    const int frames = kControlsPerWindow - 1 - texts - kButtonsPerWindow * kControlsPerButton;

    TestLayout window = TestLayout::Window(region);
    for (int i = 0; i < frames; ++i)
        window.children.push_back(TestLayout::Picture("", row(i), "theme.dxt", {4, 4, 4, 4}));
    for (int i = 0; i < kButtonsPerWindow; ++i)
        window.children.push_back(TestLayout::Button("", row(i)));
    for (int i = 0; i < texts; ++i)
        window.children.push_back(
            TestLayout::Text("", row(i), "Sword of the river, level " + std::to_string(i)));
    return window;
}

void Frame(benchmark::State& state)
{
    const TempInstallation installation;
    // A blank picture of 16 by 16 pixels, four bytes each.
    platform::SaveFile("theme.dxt",
                       ByteWriter().Text32("").I32(16).I32(16).I32(0).I32(1).Zeros(16 * 16 * 4).Data());
    const std::unique_ptr<gfx::Device> device = gfx::Device::CreateCounting();
    g_pD3DDevice = device.get();

    CJ8UIManager manager;
    for (int i = 0; i < kWindows; ++i)
        BusyWindow(i).LoadInto(manager.CreateChild<CJ8UIBase>());
    manager.Render();
    device->ResetStats();

    // Only the rearmost window is under the pointer, so the event passes all of them.
    constexpr Point kPointer{10, 10};
    for (auto _ : state)
    {
        manager.Tick();
        benchmark::DoNotOptimize(manager.MouseProc(0, kPointer, kPointer));
        manager.Render();
    }
    state.counters["uploads"] = static_cast<double>(device->Stats().textureUploads);
    // An average per frame, while the uploads above are the sum over the timed frames.
    state.counters["draws"] = {static_cast<double>(device->Stats().draws),
                               benchmark::Counter::kAvgIterations};
    g_pD3DDevice = nullptr;
}

BENCHMARK(Frame)->Name("UI/Frame");
const Figure kFrameTime = Figure::Under("UI/Frame", 1500us);
const Figure kNoUploads = Figure::CounterAtMost("UI/Frame", "uploads", 0);
}  // namespace
