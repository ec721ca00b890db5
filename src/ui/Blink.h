#pragma once

#include "base/Clock.h"

#include <cmath>
#include <optional>

// The time of something that shows and vanishes in turn. What does not blink is lit.
class Blink
{
public:
    // Begins with a lit phase.
    void Start() { m_start = GetElapsedTime(); }
    void Stop() { m_start.reset(); }
    bool IsRunning() const { return m_start.has_value(); }
    float Seconds() const { return m_start ? GetElapsedTime() - *m_start : 0; }
    bool IsLit(float litSeconds, float period) const { return std::fmod(Seconds(), period) < litSeconds; }

private:
    std::optional<TimePoint> m_start;
};
