/*
 * Keeps one sound handle across pauses: Play resumes the sound while a handle is held and opens
 * the file only when there is none.
 */
#include "engine/world/AreaMusic.h"

#include "engine/sound/J8SoundMgr.h"

void AreaMusic::Play()
{
    if (m_playing || m_fileName.empty() || !g_pSoundMgr)
        return;
    // It waits for its turn.
    if (!m_sound && g_pSoundMgr->GetCount() >= CJ8SoundMgr::kMaxSounds)
        return;

    m_playing = true;
    if (m_sound)
        g_pSoundMgr->StartSound(*m_sound);
    else if (const int sound = g_pSoundMgr->PlaySound(m_fileName); sound != kNoSound)
    {
        g_pSoundMgr->SetSoundLoopCount(sound, true);
        m_sound = sound;
    }
}

void AreaMusic::Pause()
{
    if (m_playing && m_sound && g_pSoundMgr)
        g_pSoundMgr->HaltSound(*m_sound);
    m_playing = false;
}

void AreaMusic::Stop()
{
    if (m_sound && g_pSoundMgr)
        g_pSoundMgr->StopSound(*m_sound);
    // StopSound leaves kNoSound in the optional, which Play would still take for a sound to
    // resume.
    m_sound.reset();
    m_playing = false;
}

void AreaMusic::StopIfEnded()
{
    if (!m_playing && m_sound && g_pSoundMgr && g_pSoundMgr->GetSoundStatus(*m_sound) <= 0)
        Stop();
}
