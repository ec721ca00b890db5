#pragma once

#include "base/Clock.h"
#include "ui/ChildBinder.h"

#include <algorithm>

// What turns in a game of chance: frames of which one is shown, and three pairs of lights that blink around
// them. The game decides how the frames follow each other.
class Spinner
{
public:
    // Hides them all.
    void Bind(std::span<CJ8UIImage* const> frames, std::span<CJ8UIImage* const> lights)
    {
        m_frames.assign(frames.begin(), frames.end());
        m_lights.assign(lights.begin(), lights.end());
        HideAll();
    }

    void Start(size_t first, float interval)
    {
        frame = first;
        m_interval = interval;
        m_turnedAt = m_startedAt = GetElapsedTime();
    }

    // Goes on by one frame when that is due, and waits that much longer for the next. False when it is not.
    bool Turn(float change)
    {
        if (GetElapsedTime() - m_turnedAt <= m_interval)
            return false;
        m_turnedAt = GetElapsedTime();
        ++frame;
        SlowDown(change);
        return true;
    }
    void SlowDown(float change) { m_interval = std::max(0.0f, m_interval + change); }

    void Show(bool blinks)
    {
        constexpr float kSecondsPerPair = 0.06f;
        constexpr uint8_t kHalfSeen = 127;
        HideAll();
        if (frame < m_frames.size())
            m_frames[frame]->SetVisible(true);

        const size_t pairs = m_lights.size() / 2;
        if (!blinks || pairs == 0)
            return;
        const size_t lit = ToInt<size_t>((GetElapsedTime() - m_startedAt) / kSecondsPerPair) % pairs;
        for (CJ8UIImage* light : {m_lights[lit], m_lights[lit + pairs]})
        {
            light->SetVisible(true);
            light->SetAlpha(kHalfSeen);
        }
    }
    void ShowToo(size_t other) { m_frames.at(other)->SetVisible(true); }

    size_t frame = 0;

private:
    void HideAll()
    {
        for (const auto* images : {&m_frames, &m_lights})
            for (CJ8UIImage* image : *images)
                image->SetVisible(false);
    }

    std::vector<CJ8UIImage*> m_frames;
    std::vector<CJ8UIImage*> m_lights;
    float m_interval = 0;
    TimePoint m_turnedAt;
    TimePoint m_startedAt;
};
