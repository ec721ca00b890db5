#pragma once

#include "base/Clock.h"

#include <optional>

class ByteWriter;

// A request whose answer is awaited, and the one way to hold something back until it comes:
//
//     if (m_request.Ask(Request(Command::Example)))
//         m_button->SetUsable(false);
//
// Whatever answers it, a refusal too, calls End. Without an answer it stands in the way for no longer than
// `limit` seconds, and never past a death, a change of place or the end of the game.
class Pending
{
public:
    explicit Pending(float limit) : m_limit(limit) {}

    // Sends the request, unless one is out. False also where requests are held back: then nothing is awaited.
    bool Ask(const ByteWriter& request);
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

    float m_limit;
    std::optional<float> m_begun;
    int m_era = 0;
};
