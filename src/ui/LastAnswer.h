#pragma once

#include "ui/Pending.h"

#include <algorithm>

// For answers that do not say what they are about, but come in order. Whoever asks again before the first has
// come only wants the last.
class LastAnswer
{
public:
    void OnAsked()
    {
        // What has not been answered for long never will be.
        m_out = m_waits ? m_out + 1 : 1;
        m_waits.Restart();
    }
    // To be called for each answer, a refusal too. Whether it is the one that is wanted.
    bool Arrives()
    {
        m_out = std::max(m_out - 1, 0);
        return m_out == 0;
    }

private:
    int m_out = 0;
    Pending m_waits;
};
