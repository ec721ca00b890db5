/*
 * Runs a cool-down sweep and the flash after it from a single start time, and lays each out as a
 * triangle fan. The Start functions fill the state, Tick moves it from sweep to flash to rest,
 * BuildFan computes the vertices from the clock and Render draws the last ones built. SetState
 * empties the fan, so after any start or reset nothing is drawn until BuildFan has run again.
 */
#include "engine/core/DelayTimer.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/Device.h"
#include "engine/core/ScreenDraw.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
constexpr Color kShade = 0xA0000000;
constexpr float kFlashOpacity = 0.8f;

// The corners of the square from -1 to 1, clockwise, with the part of a turn at which the hand meets them.
struct Corner
{
    Vector2 point;
    float turn;
};
constexpr Corner kCorners[] = {{{1, -1}, 0.125f}, {{1, 1}, 0.375f}, {{-1, 1}, 0.625f}, {{-1, -1}, 0.875f}};

// Where the hand meets that square's edge.
Vector2 HandEnd(float turn)
{
    // Turn 0 points to (0, -1), which is up on a screen whose y grows downwards, and turns run
    // clockwise from there.
    const Vector2 direction{std::sin(turn * kTwoPi), -std::cos(turn * kTwoPi)};
    // Dividing by the larger component stretches the direction to the square's edge: an eighth of
    // a turn, about (0.71, -0.71), becomes (1, -1).
    return direction * (1 / std::max(std::abs(direction.x), std::abs(direction.y)));
}

float Progress(float elapsed, float length)
{
    // A phase without length counts as complete, which also avoids the division by zero.
    return length > 0 ? std::clamp(elapsed / length, 0.0f, 1.0f) : 1.0f;
}
}  // namespace

void CDelayTimer::Start(float duration, float remaining, bool restart, float flashLength)
{
    // Moves the start into the past: with 4 of 10 seconds remaining, the sweep began 6 seconds
    // ago.
    StartSweep(GetElapsedTime() - (restart ? 0 : duration - remaining), duration, flashLength);
}

void CDelayTimer::StartRemaining(float length, TimePoint now, float remaining)
{
    StartSweep(now - (remaining > 0 ? length - remaining : 0), length, kDefaultFlashLength);
}

void CDelayTimer::StartSweep(TimePoint startTime, float duration, float flashLength)
{
    // A duration of zero or less is only logged, and whatever was running goes on.
    if (duration > 0)
        SetState(
            {.startTime = startTime, .duration = duration, .flashLength = flashLength, .sweeping = true});
    else
        WriteLog("딜레이 시간이 이상하게 나왔다.");
}

void CDelayTimer::StartFlash(float length, float delay)
{
    // The delay takes the place of the sweep's duration, since Tick and BuildFan both count the
    // flash from the end of that duration.
    SetState({.startTime = GetElapsedTime(), .duration = delay, .flashLength = length, .flashing = true});
}

void CDelayTimer::Reset()
{
    SetState({});
}

void CDelayTimer::SetState(const State& state)
{
    m_state = state;
    m_fanSize = 0;
}

void CDelayTimer::Tick()
{
    if (!m_state.sweeping && !m_state.flashing)
        return;

    const float elapsed = GetElapsedTime() - m_state.startTime;
    // The flash is tested after this in the same call, so one long frame can end both phases: with
    // a sweep of 5 seconds and a flash of 0.3, an elapsed time of 6 leaves neither running.
    if (m_state.sweeping && elapsed >= m_state.duration)
    {
        m_state.sweeping = false;
        m_state.flashing = true;
    }
    if (m_state.flashing && elapsed >= m_state.duration + m_state.flashLength)
        m_state.flashing = false;
}

float CDelayTimer::GetRemaining() const
{
    // The sweep's flag stays set until the next Tick, so the difference may already be negative.
    return m_state.sweeping ? std::max(m_state.startTime + m_state.duration - GetElapsedTime(), 0.0f) : 0;
}

void CDelayTimer::BuildFan(Point position, const Rect& area, Phase phase)
{
    m_fanSize = 0;
    const float elapsed = GetElapsedTime() - m_state.startTime;
    float sweptTurn = 0;
    Color color = kShade;
    // The phase is the caller's choice and is not checked against the state. A flash whose delay
    // has not yet passed leaves the fan empty.
    if (phase == Phase::Sweep)
        sweptTurn = Progress(elapsed, m_state.duration);
    else if (elapsed >= m_state.duration)
        color = WithAlpha(kWhite, ToChannel(kFlashOpacity *
                                            (1 - Progress(elapsed - m_state.duration, m_state.flashLength))));
    else
        return;

    const auto add = [&](Vector2 point) {
        m_fan[m_fanSize++] = {
            .x = ToScreenEdge(position.x) + (point.x + 1) * static_cast<float>(area.Width()) / 2,
            .y = ToScreenEdge(position.y) + (point.y + 1) * static_cast<float>(area.Height()) / 2,
            .color = color};
    };
    // The fan covers what the hand has still to sweep: the centre, the hand's end, the corners
    // ahead of it and twelve o'clock. At a quarter turn three corners remain, which makes six
    // vertices; at turn 0 all four do, which fills the array's seven.
    add({0, 0});
    add(HandEnd(sweptTurn));
    for (const Corner& corner : kCorners)
    {
        if (corner.turn > sweptTurn)
            add(corner.point);
    }
    add(HandEnd(0));
}

void CDelayTimer::Render() const
{
    if (!g_pD3DDevice || m_fanSize == 0 || (!m_state.sweeping && !m_state.flashing))
        return;
    gfx::StateScope scope(*g_pD3DDevice);
    SetScreenStates(*g_pD3DDevice);
    g_pD3DDevice->Draw(gfx::Primitive::TriangleFan, std::span(m_fan).first(m_fanSize));
}
