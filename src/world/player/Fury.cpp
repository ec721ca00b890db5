#include "world/player/Fury.h"

#include "base/Clock.h"
#include "world/player/MyPlayer.h"

bool Fury::IsReady() const
{
    return m_player.m_iFuryState >= kFull && !IsLoose();
}

void Fury::LetLoose(float seconds)
{
    if (!IsReady())
        return;
    m_looseSince = GetElapsedTime();
    m_seconds = seconds;
    // The gauge is spent now, and may fill again meanwhile. A form may have come before the answer.
    if (m_player.m_iFuryState == kFull)
        m_player.m_iFuryState = 0;
}

float Fury::SecondsLeft() const
{
    return m_looseSince ? std::max(m_seconds - (GetElapsedTime() - *m_looseSince), 0.0f) : 0;
}

void Fury::Tick()
{
    if (!IsLoose() || (SecondsLeft() > 0 && !m_player.IsDyingOrDead()))
        return;

    m_looseSince.reset();
    if (m_player.m_iFuryState <= kFull)
        return;
    m_player.m_iFuryState = 0;
    m_player.ApplySizeState(0);
    m_player.QueueMotion(Motion::Stand);
}
