/*
 * Supplies time from the steady clock and the system calendar, or from g_drivenNow while a
 * DrivenClock lives. Milliseconds, Ticks and GetElapsedTime all derive from Microseconds, so they
 * switch over together.
 */
#include "base/Clock.h"

#include <chrono>
#include <cmath>
#include <optional>
#include <thread>

namespace
{
constexpr float kFirstFrameTime = 1.0f / 30;
constexpr int64_t kMicrosecondsPerSecond = 1'000'000;

// A driven clock starts well above zero, as a real one does, and on a fixed day.
constexpr int64_t kDrivenStart = 1000 * kMicrosecondsPerSecond;
constexpr std::time_t kDrivenDate = 1'700'000'000;

std::optional<int64_t> g_drivenNow;
std::optional<int64_t> g_elapsedOrigin;
}  // namespace

float g_fFrameTime = kFirstFrameTime;

int64_t Clock::Microseconds()
{
    using namespace std::chrono;
    if (g_drivenNow)
        return *g_drivenNow;
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

int64_t Clock::Milliseconds()
{
    return Microseconds() / 1000;
}

uint32_t Clock::Ticks()
{
    // The cast keeps the low 32 bits, so the count returns to 0 after about 49.7 days; compare
    // ticks by unsigned difference.
    return static_cast<uint32_t>(Milliseconds());
}

void Clock::Sleep(int64_t milliseconds)
{
    // Driven time jumps ahead at once, without blocking the thread.
    if (g_drivenNow)
        *g_drivenNow += milliseconds * 1000;
    else
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

std::time_t Clock::Now()
{
    // Whole driven seconds since the start are added to the fixed day: at 1002.5 seconds the date
    // is kDrivenDate + 2.
    return g_drivenNow ? kDrivenDate + (*g_drivenNow - kDrivenStart) / kMicrosecondsPerSecond
                       : std::time(nullptr);
}

std::tm Clock::LocalTime()
{
    const std::time_t now = Now();
    // localtime returns a pointer to shared storage, hence the copy.
    return *std::localtime(&now);
}

TimePoint GetElapsedTime()
{
    const int64_t now = Clock::Microseconds();
    if (!g_elapsedOrigin)
        g_elapsedOrigin = now;
    return TimePoint{static_cast<double>(now - *g_elapsedOrigin) / kMicrosecondsPerSecond};
}

DrivenClock::DrivenClock()
{
    g_drivenNow = kDrivenStart;
    g_elapsedOrigin = kDrivenStart;
    g_fFrameTime = kFirstFrameTime;
}

DrivenClock::~DrivenClock()
{
    // The origin goes too, since it was measured on the driven clock and means nothing on the
    // steady one.
    g_drivenNow.reset();
    g_elapsedOrigin.reset();
}

void DrivenClock::Advance(double seconds)
{
    *g_drivenNow += std::llround(seconds * kMicrosecondsPerSecond);
}

void DrivenClock::AdvanceFrame(float seconds)
{
    Advance(seconds);
    g_fFrameTime = seconds;
}
