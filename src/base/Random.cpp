/*
 * Below and Unit both draw through Next, so scripted values steer them as well as the shared
 * generator does.
 */
#include "base/Random.h"

#include <random>

namespace Random
{
namespace
{
std::mt19937 g_generator;
std::vector<int> g_scripted;  // the next value is the last
}  // namespace

void Seed(uint32_t seed)
{
    g_generator.seed(seed);
    g_scripted.clear();
}

int Next()
{
    if (g_scripted.empty())
        return static_cast<int>(g_generator() & kMax);
    const int value = g_scripted.back();
    g_scripted.pop_back();
    return value;
}

int Below(int bound)
{
    return bound > 0 ? Next() % bound : 0;
}

float Unit()
{
    return static_cast<float>(Next()) / kMax;
}

void Script(std::vector<int> values)
{
    // Stored backwards so that pop_back hands them out in the order given; earlier leftovers are
    // replaced.
    g_scripted.assign(values.rbegin(), values.rend());
}
}  // namespace Random
