#pragma once

// Before a function with a hot loop: it is compiled for processors with AVX2 too, and the program takes the
// version that suits the machine when it starts. What it calls must be inlined, or stays as it is.
#if defined(__x86_64__) && !defined(__clang__)
#define WIDE_VECTORS [[gnu::target_clones("arch=x86-64-v3", "default")]]
#else
#define WIDE_VECTORS
#endif
