#pragma once

#include <cstdint>
#include <vector>

// The program's one source of chance. Not for secrets.
namespace Random
{
constexpr int kMax = 32767;

void Seed(uint32_t seed);
// 0 to kMax.
int Next();
// Next() modulo `bound`; 0 when the bound is not positive.
int Below(int bound);
// 0 to 1, both included.
float Unit();

// Makes Next give these values before it goes on with its own. For tests.
void Script(std::vector<int> values);
}  // namespace Random
