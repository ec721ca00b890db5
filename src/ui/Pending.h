#pragma once

#include "base/Clock.h"

#include <optional>

// A request whose answer is awaited. When none has come after `limit` seconds, it no longer stands in the
// way.
//
//     if (m_request.Begin())
//         SendCommand(Request(Command::Example));
class Pending
{
public:
    explicit Pending(float limit) : m_limit(limit) {}

    bool IsOut() const { return m_begun && GetElapsedTime() - *m_begun <= m_limit; }
    // False while one is out.
    bool Begin()
    {
        if (IsOut())
            return false;
        m_begun = GetElapsedTime();
        return true;
    }
    void End() { m_begun.reset(); }

private:
    float m_limit;
    std::optional<float> m_begun;
};
