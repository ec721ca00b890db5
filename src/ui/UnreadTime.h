#pragma once

#include "base/Clock.h"

// What is pressed this soon after something has come up was meant for something else: for the chat, or for
// what was there before.
class UnreadTime
{
public:
    void Start(float seconds = 0.5f) { m_end = GetElapsedTime() + seconds; }
    void Skip() { m_end = {}; }
    bool IsOver() const { return GetElapsedTime() >= m_end; }

private:
    TimePoint m_end;
};
