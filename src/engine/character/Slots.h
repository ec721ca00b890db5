/*
 * Lets callers index vectors of owned objects with numbers that may be -1 or too large, and walk
 * them without meeting empty slots.
 */
#pragma once

#include <cstddef>
#include <iterator>
#include <memory>
#include <vector>

template <class Range>
bool HasIndex(const Range& range, int index)
{
    return index >= 0 && static_cast<size_t>(index) < std::size(range);
}

// Null outside the vector.
template <class T>
T* SlotAt(const std::vector<std::unique_ptr<T>>& slots, int index)
{
    // Null also for an empty slot inside the vector.
    return HasIndex(slots, index) ? slots[index].get() : nullptr;
}

// Passes over the empty slots.
template <class T, class Visitor>
void ForEachFilled(const std::vector<std::unique_ptr<T>>& slots, Visitor visit)
{
    for (const std::unique_ptr<T>& slot : slots)
    {
        if (slot)
            visit(*slot);
    }
}
