#pragma once

#include "base/Math.h"

#include <string_view>

// Plays sounds and music, by file name or by their id in the sound table.
class CJ8SoundMgr
{
public:
    CJ8SoundMgr();
    ~CJ8SoundMgr();

    void OpenDriver();
    void Tick();
    int PlaySound(std::string_view fileName, const Vector3* position = nullptr);
    int PlaySoundByID(int soundId, const Vector3* position = nullptr);
    void StopSound(int& handle);
    void SetSFXVolume(float volume);
    void SetBGMVolume(float volume);
    void SetListenerPosition(const Vector3& position);
    void SetListenerOrientation(const Vector3& front, const Vector3& up);
};

inline CJ8SoundMgr* g_pSoundMgr = nullptr;
