#pragma once

#include "base/TimePoint.h"

#include <optional>

class CMyPlayer;

// Fights fill the local player's fury, which m_iFuryState counts. A fury skill lets the full fury loose,
// which then lasts for as long as the skill says, or until death.
class Fury
{
public:
    static constexpr int kFull = 200;

    explicit Fury(CMyPlayer& player) : m_player(player) {}

    // Full, and not let loose yet.
    bool IsReady() const;
    // Nothing happens while it is not ready.
    void LetLoose(float seconds);
    bool IsLoose() const { return m_looseSince.has_value(); }
    float Seconds() const { return m_seconds; }
    float SecondsLeft() const;
    void Tick();

private:
    CMyPlayer& m_player;
    std::optional<TimePoint> m_looseSince;
    float m_seconds = 0;
};
