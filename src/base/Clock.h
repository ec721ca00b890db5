#pragma once

#include "base/TimePoint.h"

#include <cstdint>
#include <ctime>

// The program's one source of time. It is monotonic, and a DrivenClock takes it over in tests.
namespace Clock
{
int64_t Microseconds();
int64_t Milliseconds();
// The millisecond count in the wrapping 32 bits that packets carry.
uint32_t Ticks();
void Sleep(int64_t milliseconds);

// The calendar, for time stamps and file names.
std::time_t Now();
std::tm LocalTime();
}  // namespace Clock

// Begins with the first call.
TimePoint GetElapsedTime();

// Seconds between the last two frames, written when a frame is presented.
extern float g_fFrameTime;

// While one lives, time stands still but for Advance and Clock::Sleep, and GetElapsedTime starts anew.
class DrivenClock
{
public:
    DrivenClock();
    DrivenClock(const DrivenClock&) = delete;
    DrivenClock& operator=(const DrivenClock&) = delete;
    ~DrivenClock();

    void Advance(double seconds);
    // Advances by one frame of this length and sets g_fFrameTime.
    void AdvanceFrame(float seconds);
};
