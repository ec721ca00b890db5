/*
 * Fades a number or a colour from its current value to a target over a given time, in coarse steps
 * driven by the frame time.
 */
#pragma once

#include "base/Clock.h"
#include "base/Color.h"
#include "base/Math.h"

inline float FadeBetween(float from, float to, float progress)
{
    return Lerp(from, to, progress);
}

inline Color FadeBetween(Color from, Color to, float progress)
{
    // The difference is signed, so channels can fall as well: from 200 to 100 at 0.25 gives 175.
    // Progress must stay within 0 to 1, or a channel would spill into its neighbour.
    const auto channel = [&](uint8_t (*of)(Color)) {
        return static_cast<uint32_t>(of(from) + ToInt(progress * static_cast<float>(of(to) - of(from))));
    };
    return Argb(channel(AlphaOf), channel(RedOf), channel(GreenOf), channel(BlueOf));
}

// A value that moves towards a target with the frame time, about ten times a second.
template <class T>
class CJ8SkyFader
{
public:
    explicit CJ8SkyFader(T value) : m_current(value), m_start(value), m_target(value) {}

    T Get() const { return m_current; }

    void SetTarget(T target, float seconds = 0)
    {
        // A fresh fader has rate 0, which ends any running fade on the target. Otherwise the fade
        // starts from the current value, so a new target causes no jump.
        if (target == m_current || seconds <= 0)
        {
            *this = CJ8SkyFader(target);
            return;
        }
        m_start = m_current;
        m_target = target;
        m_progress = 0;
        m_rate = 1 / seconds;
    }

    // Skips to that part of the fade; anything outside 0..1 is ignored.
    void SetProgress(float progress)
    {
        if (progress == 1)
            SetTarget(m_target);
        else if (progress >= 0 && progress < 1)
        {
            // Get shows the new progress only after the next Tick.
            m_progress = progress;
            m_gathered = 0;
        }
    }

    void Tick()
    {
        if (m_rate == 0)
            return;

        m_gathered += g_fFrameTime;
        if (m_gathered > kStepSeconds)
        {
            // Frames of 0.03 s gather to 0.12 before a step is taken; in a fade of 2 seconds that
            // adds 0.06.
            m_progress += m_gathered * m_rate;
            m_gathered = 0;
        }
        if (m_progress > 1)
            SetTarget(m_target);
        else
            m_current = FadeBetween(m_start, m_target, m_progress);
    }

private:
    static constexpr float kStepSeconds = 0.1f;

    T m_current;
    T m_start;
    T m_target;
    float m_progress = 0;
    float m_rate = 0;  // progress a second; 0 while no fade runs
    float m_gathered = 0;
};

using CJ8SkyColorFader = CJ8SkyFader<Color>;
using CJ8SkyFloatFader = CJ8SkyFader<float>;
