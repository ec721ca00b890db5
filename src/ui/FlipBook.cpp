/*
 * Plays frames by the clock, with at most one of them visible.
 */
#include "ui/FlipBook.h"

#include "base/Clock.h"

void FlipBook::Start(float secondsPerFrame)
{
    m_secondsPerFrame = secondsPerFrame;
    m_startedAt = GetElapsedTime();
    Show(0);
}

void FlipBook::Raise()
{
    // Linking a frame to its own parent again puts it in front; going in order keeps the frames'
    // own order.
    for (CJ8UIBase* frame : m_frames)
        frame->SetParent(frame->GetParent());
}

void FlipBook::Stop()
{
    m_secondsPerFrame = 0;
    // No frame has this index, so all are hidden.
    Show(m_frames.size());
}

void FlipBook::Show(size_t frame)
{
    m_shown = frame;
    for (size_t i = 0; i < m_frames.size(); ++i)
        m_frames[i]->SetVisible(i == frame);
}

bool FlipBook::Tick()
{
    if (!IsRunning())
        return false;

    // With 0.06 seconds a frame, 0.2 seconds give frame 3.
    const auto due = static_cast<size_t>((GetElapsedTime() - m_startedAt) / m_secondsPerFrame);
    if (due >= m_frames.size())
    {
        Stop();
        return true;
    }
    if (due != m_shown)
        Show(due);
    return false;
}
