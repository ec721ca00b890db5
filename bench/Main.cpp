// Runs the benchmarks, then prints each beside the figure that it must reach.

#include "bench/Figure.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <new>
#include <optional>
#include <vector>

namespace
{
// Collects the figures, runs the benchmarks and judges the results. The Figure functions run while
// the constants in the benchmark files are initialised, before the benchmarks start, and put each
// figure in one shared list. Judge is handed to the library as its reporter and keeps the results
// by name; when all have run, PrintVerdicts looks up each figure's result and its floor. The exit
// code is 0 when all is met, 1 for a miss or a failed benchmark, 2 for unknown options.
const std::string kRate = "items_per_second";

// Each thread counts for itself, so AllocationCount leaves out what other threads allocate.
thread_local size_t g_allocations = 0;

std::vector<Figure>& Figures()
{
    // Built on first use, so a constant in any file can add to it, in whatever order the files are
    // initialised.
    static std::vector<Figure> figures;
    return figures;
}

Figure Declare(Figure figure)
{
    return Figures().emplace_back(std::move(figure));
}

std::string Show(double value, const std::string& counter)
{
    if (counter == kRate)
        return fmt::format("{:.2f} M/s", value / 1e6);
    if (!counter.empty())
        return fmt::format("{:g} {}", value, counter);
    // Without a counter the value is in seconds: 0.0005 shows as 500.0 us, 0.0021 as 2.10 ms.
    return value < 1e-3 ? fmt::format("{:.1f} us", value * 1e6) : fmt::format("{:.2f} ms", value * 1e3);
}

class Judge : public benchmark::ConsoleReporter
{
public:
    Judge() : ConsoleReporter(OO_None) {}

    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs)
        {
            m_failed |= run.error_occurred;
            if (run.run_type == Run::RT_Iteration && !run.error_occurred)
            {
                // Starts at HUGE_VAL, so that the first round becomes the fastest so far. Medians
                // and other aggregates are not rounds and stay out.
                double& fastest = m_fastest.try_emplace(NameOf(run), HUGE_VAL).first->second;
                fastest = std::min(fastest, run.cpu_accumulated_time / static_cast<double>(run.iterations));
            }
            // Of several rounds only the median counts.
            if (!run.error_occurred && run.repetitions > 1 && run.aggregate_name != "median")
                continue;

            ConsoleReporter::ReportRuns({run});
            if (!run.error_occurred)
                m_runs.insert_or_assign(NameOf(run), run);
        }
    }

    // Prints the figures of the benchmarks that ran; true when all are met.
    bool PrintVerdicts() const
    {
        bool allMet = !m_failed;
        fmt::print("\n");
        for (const Figure& figure : Figures())
        {
            const auto value = Result(figure, figure.name);
            // Without a floor the factor is 1 and the limit stands as given. With one, 1.5 times a
            // floor of 20 us gives 30 us.
            const auto floor = figure.floor.empty() ? 1.0 : Result(figure, figure.floor);
            // A benchmark that a filter left out is passed over and does not count as a miss;
            // neither does a floor that did not run.
            if (!value)
                continue;
            if (!floor)
            {
                fmt::print("{:<6} {:<22} {:>16}   needs {}\n", "-", figure.name, "", figure.floor);
                continue;
            }

            const double limit = figure.limit * *floor;
            const bool met = figure.atLeast ? *value >= limit : *value <= limit;
            const std::string bound =
                figure.floor.empty()
                    ? Show(limit, figure.counter)
                    : fmt::format("{:g} x {} ({}); it is {:.2f} x", figure.limit, figure.floor,
                                  Show(*floor, figure.counter), *value / *floor);
            fmt::print("{:<6} {:<22} {:>16}   {} {}\n", met ? "met" : "MISSED", figure.name,
                       Show(*value, figure.counter), figure.atLeast ? "at least" : "at most", bound);
            allMet &= met;
        }
        return allMet;
    }

private:
    // With its argument, but without the options that the library appends.
    static std::string NameOf(const Run& run)
    {
        // Crowd with the argument 300 gives Crowd/300, while the iterations set for Game/Frame
        // stay out of its name.
        const benchmark::BenchmarkName& name = run.run_name;
        return name.args.empty() ? name.function_name : name.function_name + "/" + name.args;
    }

    // What the figure looks at, of this benchmark.
    std::optional<double> Result(const Figure& figure, const std::string& name) const
    {
        const auto found = m_runs.find(name);
        if (found == m_runs.end())
            return std::nullopt;
        const Run& run = found->second;
        // Throws if the benchmark did not set the counter.
        if (!figure.counter.empty())
            return run.counters.at(figure.counter).value;
        // Wall time for fixed limits, the fastest processor time for limits against a floor, which
        // is measured the same way.
        return figure.floor.empty() ? run.real_accumulated_time / static_cast<double>(run.iterations)
                                    : m_fastest.at(name);
    }

    std::map<std::string, Run> m_runs;
    std::map<std::string, double> m_fastest;  // of all rounds, in seconds of the processor's time
    bool m_failed = false;
};
}  // namespace

Figure Figure::Under(std::string name, std::chrono::duration<double> time)
{
    return Declare({.name = std::move(name), .limit = time.count()});
}

Figure Figure::AtMostTimes(std::string name, double factor, std::string floor)
{
    return Declare({.name = std::move(name), .limit = factor, .floor = std::move(floor)});
}

Figure Figure::RateAtLeast(std::string name, double itemsPerSecond)
{
    return RateAtLeastTimes(std::move(name), itemsPerSecond, "");
}

Figure Figure::RateAtLeastTimes(std::string name, double factor, std::string floor)
{
    // Spelled out, since kRate may not be initialised yet when a constant in another file calls
    // this.
    return Declare({std::move(name), "items_per_second", true, factor, std::move(floor)});
}

Figure Figure::CounterAtMost(std::string name, std::string counter, double limit)
{
    return Declare({.name = std::move(name), .counter = std::move(counter), .limit = limit});
}

size_t AllocationCount()
{
    return g_allocations;
}

// The default new[] calls this one, so arrays are counted too.
[[gnu::noinline]] void* operator new(size_t size)
{
    ++g_allocations;
    // For a size of 0 malloc may return null, which would pass for a lack of memory.
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}

int main(int argc, char** argv)
{
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return 2;

    Judge judge;
    benchmark::RunSpecifiedBenchmarks(&judge);
    benchmark::Shutdown();
    return judge.PrintVerdicts() ? 0 : 1;
}
