#pragma once

#include <cstdint>

// The builder's chance is a function of its arguments, so that every build gives the same files.

// 0..1, unrelated for different arguments.
float Hash(uint32_t seed, int a, int b = 0);

// Smooth hills of 0..1, one unit across, with finer ones on top. It repeats after the periods.
float Noise(uint32_t seed, float x, float y, int octaves = 4, int periodX = 1 << 16, int periodY = 1 << 16);
