#pragma once

#include <cstddef>

// A large crowd does not fit the cache, and each of its characters is many scattered objects. Asking for
// them while the character before is still being worked on hides the wait.

inline void PrefetchBytes(const void* start, size_t size)
{
    constexpr size_t kCacheLine = 64;
    for (size_t offset = 0; start && offset < size; offset += kCacheLine)
        __builtin_prefetch(static_cast<const char*>(start) + offset);
}

template <class Vector>
void PrefetchElements(const Vector& elements)
{
    PrefetchBytes(elements.data(), elements.size() * sizeof(elements[0]));
}
