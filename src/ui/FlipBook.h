#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

// An effect of which a layout has every frame as an image of its own. It shows one after the other.
//
//     m_effect.Bind(bind.Images<15>("Img_Effect_%d"));
//     m_effect.Start(0.06f);
//     if (m_effect.Tick())  // in the window's Tick
//         SendRequest();
class FlipBook
{
public:
    // Hides the frames.
    template <class Frames>
    void Bind(const Frames& frames)
    {
        m_frames.assign(frames.begin(), frames.end());
        Stop();
    }
    void Start(float secondsPerFrame);
    // In front of the icons that have come since the layout was read.
    void Raise();
    void Stop();
    bool IsRunning() const { return m_secondsPerFrame > 0; }
    // Shows the frame that is due by the clock, however long the last tick took. True once, when all are
    // over.
    bool Tick();

private:
    void Show(size_t frame);

    std::vector<CJ8UIBase*> m_frames;
    size_t m_shown = 0;
    float m_secondsPerFrame = 0;
    TimePoint m_startedAt;
};
