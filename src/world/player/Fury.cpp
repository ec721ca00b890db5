#include "world/player/Fury.h"

#include "base/Clock.h"
#include "world/player/MyPlayer.h"

bool Fury::IsReady() const
{
    return m_player.m_iSizeState >= kFull && !IsLoose();
}

void Fury::LetLoose(float seconds)
{
    if (!IsReady())
        return;
    m_looseSince = GetElapsedTime();
    m_seconds = seconds;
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
    // What the server has given meanwhile is kept.
    if (m_player.m_iSizeState < kFull)
        return;
    m_player.m_iSizeState = 0;
    m_player.ApplySizeState(0);
    m_player.QueueMotion(Motion::Stand);
}
