#include "ui/FlipBook.h"

#include "base/Clock.h"

void FlipBook::Start(float secondsPerFrame)
{
    m_secondsPerFrame = secondsPerFrame;
    Show(0);
}

void FlipBook::Stop()
{
    m_secondsPerFrame = 0;
    Show(m_frames.size());
}

void FlipBook::Show(size_t frame)
{
    m_shown = frame;
    m_turnedAt = GetElapsedTime();
    for (size_t i = 0; i < m_frames.size(); ++i)
        m_frames[i]->SetVisible(i == frame);
}

bool FlipBook::Tick()
{
    if (!IsRunning() || GetElapsedTime() - m_turnedAt <= m_secondsPerFrame)
        return false;

    Show(m_shown + 1);
    if (m_shown < m_frames.size())
        return false;
    Stop();
    return true;
}
