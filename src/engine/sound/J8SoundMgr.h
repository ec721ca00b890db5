#pragma once

#include "base/Math.h"
#include "data/J8TableBase.h"
#include "data/rows/EffectRows.h"
#include "engine/sound/SoundLevels.h"
#include "platform/AudioDevice.h"

#include <memory>
#include <string_view>
#include <vector>

class CJ8SoundObject;

// The handle of no sound.
constexpr int kNoSound = -1;

// Plays sounds and music, by file name or by their id in the sound table. A handle that names no live
// sound is ignored.
class CJ8SoundMgr
{
public:
    static constexpr size_t kMaxSounds = 32;

    // Reads the sound table and the settings. Nothing plays until OpenDriver.
    CJ8SoundMgr();
    CJ8SoundMgr(const CJ8SoundMgr&) = delete;
    CJ8SoundMgr& operator=(const CJ8SoundMgr&) = delete;
    ~CJ8SoundMgr();

    void LoadSettings();
    void OpenDriver(platform::AudioOutput output = platform::AudioOutput::Speakers);
    void Close();
    platform::AudioDevice* GetDriver() const { return m_driver.get(); }

    // Deletes the sounds that have finished and do not loop.
    void Tick();
    size_t GetCount() const { return m_sounds.size(); }

    // Plays once; kNoSound when it cannot, or too many are heard. A name with ".wav" is a sample, which
    // can be placed; any other is streamed as music.
    int PlaySound(std::string_view fileName, const Vector3* position = nullptr);
    int PlaySoundByID(int soundId, const Vector3* position = nullptr);
    // Deletes the sound and makes the handle kNoSound.
    void StopSound(int& handle);
    // Pauses a stream, but ends a sample.
    void HaltSound(int handle);
    // Resumes a paused stream; starts anything else anew.
    void StartSound(int handle);
    // A sound plays once or for ever.
    void SetSoundLoopCount(int handle, bool loop);
    // Above 0 while the sound lives.
    int GetSoundStatus(int handle) const;
    float GetVolume(int handle) const;

    // The first is heard at once. The second is heard from the next sample on, and in those that never end.
    void SetBGMVolume(float volume);
    void SetSFXVolume(float volume);
    float GetSFXVolume() const { return m_levels.effectVolume; }
    // How far the samples opened from now on carry.
    void SetSFXDistances(float silentAt) { m_levels.silentDistance = silentAt; }

    void SetListenerPosition(const Vector3& position);
    void SetListenerOrientation(const Vector3& front, const Vector3& up);

private:
    CJ8SoundObject* CreateSound(std::string_view fileName);
    // Ends one that plays out of earshot. False when there is none.
    bool MakeRoom();
    CJ8SoundObject* FindSound(int handle) const;
    int NewHandle();

    J8TableBase<SoundTableRow> m_table;
    SoundLevels m_levels;
    Vector3 m_listener;
    std::unique_ptr<platform::AudioDevice> m_driver;
    std::vector<std::unique_ptr<CJ8SoundObject>> m_sounds;
    int m_lastHandle = kNoSound;
};

inline CJ8SoundMgr* g_pSoundMgr = nullptr;
