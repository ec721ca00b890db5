/*
 * Starts the whole program through the smoke script and reads its start time and memory from the
 * line that the script reports. The script measures the time, so it is passed on as manual time,
 * with a single iteration.
 */
#include "bench/Figure.h"
#include "tests/support/Paths.h"

#include <benchmark/benchmark.h>

#include <cstdio>

namespace
{
using namespace std::chrono_literals;

// The real program in a window, which the smoke test plays into the world and measures from outside.
void StartProgram(benchmark::State& state)
{
    std::filesystem::current_path(SourceFolder());
    setenv("BUILD", BuildFolder().c_str(), true);
    for (auto _ : state)
    {
        FILE* report = popen("scripts/on_spare_display.sh scripts/smoke.sh", "r");
        int milliseconds = 0;
        int megabytes = 0;
        const bool read = report && std::fscanf(report, "%d ms to the log-in screen, %d MB", &milliseconds,
                                                &megabytes) == 2;
        // pclose comes before the check of read, so the pipe is closed even when the report could
        // not be parsed.
        if (!report || pclose(report) != 0 || !read)
            return state.SkipWithError("the program did not get into the world");

        state.SetIterationTime(milliseconds / 1000.0);
        state.counters["MB"] = megabytes;
    }
}
BENCHMARK(StartProgram)->Name("Program/Start")->Iterations(1)->UseManualTime();

const Figure kStart = Figure::Under("Program/Start", 1250ms);
const Figure kMemory = Figure::CounterAtMost("Program/Start", "MB", 400);
}  // namespace
