/*
 * Packs the set into four 64-bit words, filled in the constructor and tested with one shift;
 * IsOneOf compares against a short list instead.
 */
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>

// A constant set of the codes 0 to 255, written as single codes and ranges: CodeSet{65, {151, 154}, 250}.
class CodeSet
{
public:
    struct Range
    {
        constexpr Range(uint8_t code) : first(code), last(code) {}
        constexpr Range(uint8_t from, uint8_t to) : first(from), last(to) {}

        uint8_t first;
        uint8_t last;
    };

    constexpr CodeSet(std::initializer_list<Range> ranges)
    {
        // The counter is wider than a byte, so a range ending at 255 still stops.
        for (const Range& range : ranges)
            for (unsigned code = range.first; code <= range.last; ++code)
                m_bits[code / 64] |= uint64_t{1} << (code % 64);
    }

    constexpr bool Holds(int64_t code) const
    {
        // The bounds are checked before the array is indexed. Code 151 is bit 23 of word 2.
        return code >= 0 && code <= 255 && (m_bits[static_cast<size_t>(code / 64)] >> (code % 64) & 1) != 0;
    }

private:
    std::array<uint64_t, 4> m_bits{};
};

template <class Value, class... Choices>
constexpr bool IsOneOf(const Value& value, const Choices&... choices)
{
    return ((value == choices) || ...);
}
