#pragma once

#include "base/Geometry.h"
#include "base/TimePoint.h"
#include "platform/gfx/Vertex.h"

#include <array>

// The cool-down overlay of an icon: a shade that a clock hand sweeps away, then a short flash.
class CDelayTimer
{
public:
    static constexpr float kDefaultFlashLength = 0.3f;

    enum class Phase
    {
        Sweep = 0,
        Flash = 1,
    };

    // All that one overlay needs to run in step with another.
    struct State
    {
        TimePoint startTime;
        float duration = 0;  // of the sweep; the flash follows it
        float flashLength = 0;
        bool sweeping = false;
        bool flashing = false;
    };

    // Starts the sweep from its beginning (`restart`) or with `remaining` seconds left.
    void Start(float duration, float remaining, bool restart, float flashLength);
    // The same as of `now`; a remaining time of 0 starts from the beginning.
    void StartRemaining(float length, TimePoint now, float remaining);
    // Only the flash, after the delay.
    void StartFlash(float length, float delay);
    void Reset();

    void Tick();
    // Lays one phase out over a rectangle of this size whose top left corner is at `position`.
    void BuildFan(Point position, const Rect& area, Phase phase);
    // Draws what was laid out last, while a phase runs.
    void Render() const;

    bool IsSweeping() const { return m_state.sweeping; }
    bool IsFlashing() const { return m_state.flashing; }
    // Of the sweep; 0 when it does not run.
    float GetRemaining() const;

    const State& GetState() const { return m_state; }
    void SetState(const State& state);

private:
    // The centre, the hand's end, four corners and twelve o'clock.
    static constexpr size_t kMaxFanVertices = 7;

    void StartSweep(TimePoint startTime, float duration, float flashLength);

    State m_state;
    std::array<gfx::ScreenVertex, kMaxFanVertices> m_fan{};
    size_t m_fanSize = 0;
};
