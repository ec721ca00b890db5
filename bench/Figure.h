#pragma once

#include <chrono>
#include <string>

// What a benchmark must reach. Each is declared beside its benchmark and judged after the run:
//
//     BENCHMARK(LoadTable)->Name("Table/Load");
//     const Figure kLoad = Figure::Under("Table/Load", 100ms);
struct Figure
{
    static Figure Under(std::string name, std::chrono::duration<double> time);
    // For a time that depends on the machine. The processor's time in the fastest round is compared, on which
    // other programs have the least effect.
    static Figure AtMostTimes(std::string name, double factor, std::string floor);
    static Figure RateAtLeast(std::string name, double itemsPerSecond);
    static Figure RateAtLeastTimes(std::string name, double factor, std::string floor);
    // A counter that the benchmark sets, such as the allocations of a steady frame.
    static Figure CounterAtMost(std::string name, std::string counter, double limit);

    std::string name;
    std::string counter;  // what is measured; empty for the seconds of one iteration
    bool atLeast = false;
    double limit = 0;
    std::string floor;  // when set, the limit is a multiple of this benchmark's result
};

// Calls of operator new since the program began.
size_t AllocationCount();
