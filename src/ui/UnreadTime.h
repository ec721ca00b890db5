#pragma once

#include "base/Clock.h"

// What is pressed this soon after a question has come up by itself was meant for something else: for the
// chat, or for the question before it.
class UnreadTime
{
public:
    void Start() { m_end = GetElapsedTime() + kSeconds; }
    void Skip() { m_end = {}; }
    bool IsOver() const { return GetElapsedTime() >= m_end; }

private:
    static constexpr float kSeconds = 0.5f;

    TimePoint m_end;
};
