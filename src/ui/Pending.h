#pragma once

#include "base/Clock.h"

#include <optional>

class ByteWriter;

// A request whose answer is awaited, and the one way to hold something back until it comes:
//
//     if (m_request.SendCommand(Request(Command::Example)))  // false while one is out
//         m_button->SetUsable(false);
//     m_request = SendItemRequest(...);  // holds only if it was really sent
//
// Whatever answers it, a refusal too, calls End. Without an answer it stands in the way for no longer than
// `limit` seconds, and never past a death, a change of place or the end of the game.
class Pending
{
public:
    Pending() = default;
    explicit Pending(float limit) : m_limit(limit) {}

    // Unless one is out. False also when the request is not sent: then nothing is awaited.
    bool SendCommand(const ByteWriter& request);
    bool Send(const ByteWriter& request);

    // By whether something has just been sent.
    Pending& operator=(bool sent);
    explicit operator bool() const { return IsOut(); }
    // For what has been sent otherwise. False while one is out.
    bool Begin();
    void End() { m_begun.reset(); }
    // The next step is awaited.
    void Restart();

    bool IsOut() const;
    // True once, when no answer has come in time.
    bool HasRunOut();

    // Nobody will answer what has been asked until now.
    static void EndAll() { ++s_era; }

private:
    bool IsOfThisEra() const { return m_begun && m_era == s_era; }

    inline static int s_era = 0;

    float m_limit = 5;
    std::optional<TimePoint> m_begun;
    int m_era = 0;
};
