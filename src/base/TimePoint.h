#pragma once

#include <compare>

// A reading of the program's clock. It stays fine for as long as the program runs; a float, which is enough
// for the length between two readings, would move in visible steps after a day.
//
//     const TimePoint start = GetElapsedTime();
//     const float length = GetElapsedTime() - start;
//
// One that is not set is the program's start.
class TimePoint
{
public:
    constexpr TimePoint() = default;
    constexpr explicit TimePoint(double seconds) : m_seconds(seconds) {}

    constexpr double Seconds() const { return m_seconds; }

    constexpr bool operator==(const TimePoint&) const = default;
    constexpr auto operator<=>(const TimePoint& other) const { return m_seconds <=> other.m_seconds; }

    friend constexpr TimePoint operator+(TimePoint point, double seconds)
    {
        return TimePoint{point.m_seconds + seconds};
    }
    friend constexpr TimePoint operator-(TimePoint point, double seconds)
    {
        return TimePoint{point.m_seconds - seconds};
    }
    friend constexpr float operator-(TimePoint later, TimePoint earlier)
    {
        return static_cast<float>(later.m_seconds - earlier.m_seconds);
    }

private:
    double m_seconds = 0;
};
