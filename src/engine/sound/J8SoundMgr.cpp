/*
 * Owns the audio device and the sounds that play on it, and gives callers of its play methods a
 * handle instead of a pointer. Playing creates the sound, places it, sets its volume and starts
 * it; later calls look the handle up and leave the sounds alone when it is unknown. Tick has to be
 * called regularly, as it drops the finished sounds, which until then still take up room. Sounds
 * are cleared before the device they were opened on goes away.
 */
#include "engine/sound/J8SoundMgr.h"

#include "base/Log.h"
#include "engine/sound/J8SoundSample.h"
#include "engine/sound/J8SoundStream.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"

#include <algorithm>

namespace
{
constexpr int kHighestHandle = 0x3FFFFFFF;
constexpr std::string_view kSection = "SOUND";

float ReadVolume(CIniFile& file, std::string_view key)
{
    // The default is written as text first, so that the file shows it with its decimal point.
    file.GetString(kSection, key, "1.0");
    // A value outside the range is brought to its nearer end: 1.5 gives 1, and -0.2 gives 0.
    return std::clamp(file.GetFloat(kSection, key, 1), 0.0f, 1.0f);
}
}  // namespace

CJ8SoundMgr::CJ8SoundMgr()
{
    // No device is opened here. Until OpenDriver has run, the play methods give kNoSound.
    g_pSoundMgr = this;
    m_table.OpenFromFolder();
    LoadSettings();
}

CJ8SoundMgr::~CJ8SoundMgr()
{
    // Cleared first, so nothing that runs during Close can reach the manager through the global.
    g_pSoundMgr = nullptr;
    Close();
}

void CJ8SoundMgr::LoadSettings()
{
    CIniFile file(kSharedSettingsFile);

    // These change nothing here; reading them puts them into a file that lacks them.
    file.GetInt(kSection, "STEREO", 2);
    file.GetInt(kSection, "BIT", 16);
    file.GetInt(kSection, "RATE", 22050);
    file.GetInt(kSection, "LISTENER", 0);
    ReadVolume(file, "MASTERVOLUME");
    file.GetInt(kSection, "SFXMINVOLDIST", 6);

    SetSFXDistances(static_cast<float>(file.GetInt(kSection, "SFXMAXVOLDIST", 32)));
    SetSFXVolume(ReadVolume(file, "SFXVOLUME"));
    SetBGMVolume(ReadVolume(file, "BGMVOLUME"));
}

void CJ8SoundMgr::OpenDriver(platform::AudioOutput output)
{
    // Only one device may exist at a time.
    m_sounds.clear();
    // Needs its own step: in the assignment below, the new device is built before the old one
    // would be destroyed.
    m_driver.reset();
    m_driver = std::make_unique<platform::AudioDevice>(output);
}

void CJ8SoundMgr::Close()
{
    WriteLog("sound closing");
    m_sounds.clear();
    m_driver.reset();
    WriteLog("sound end");
}

void CJ8SoundMgr::Tick()
{
    // A looping sound is kept even if it reports its end. Once a sound is erased, its handle is
    // unknown to the other methods.
    std::erase_if(m_sounds, [](const auto& sound) { return sound->IsFinished() && !sound->IsLooping(); });
}

int CJ8SoundMgr::PlaySound(std::string_view fileName, const Vector3* position)
{
    CJ8SoundObject* sound = CreateSound(fileName);
    if (!sound)
        return kNoSound;

    // Placed and levelled first, or its first moment would be heard too loud.
    if (position)
        sound->Set3DPosition(*position);
    sound->SetVolume(1);
    sound->Start();
    return sound->GetHandle();
}

int CJ8SoundMgr::PlaySoundByID(int soundId, const Vector3* position)
{
    const SoundTableRow* row = m_table.Find(soundId);
    return row ? PlaySound(row->file, position) : kNoSound;
}

CJ8SoundObject* CJ8SoundMgr::CreateSound(std::string_view fileName)
{
    // MakeRoom gives up a running sound, so it is asked last and only when the list is full. A
    // missing device or an empty name thus costs no sound.
    if (!m_driver || fileName.empty() || (m_sounds.size() >= kMaxSounds && !MakeRoom()))
        return nullptr;

    std::unique_ptr<CJ8SoundObject> sound;
    // The test is for small letters anywhere in the name. All others, "A.WAV" among them, are
    // streamed.
    if (fileName.find(".wav") != std::string_view::npos)
        sound = std::make_unique<CJ8SoundSample>(NewHandle(), m_levels);
    else
        sound = std::make_unique<CJ8SoundStream>(NewHandle(), m_levels);

    // A sound joins the list only once it is open; one that fails is destroyed on return.
    if (!sound->Open(fileName, *m_driver))
        return nullptr;
    // The list holds owning pointers, so the returned address stays good while the list grows, but
    // only until this sound is erased.
    return m_sounds.emplace_back(std::move(sound)).get();
}

// A distant fight must not silence what happens here.
bool CJ8SoundMgr::MakeRoom()
{
    // New sounds go to the end, so the first match is the oldest. Looping ones are never given up,
    // and when no other is out of earshot the new sound is refused.
    const auto unheard = std::ranges::find_if(m_sounds, [this](const auto& sound) {
        return !sound->IsLooping() && sound->IsOutOfEarshot(m_listener);
    });
    if (unheard == m_sounds.end())
        return false;
    m_sounds.erase(unheard);
    return true;
}

int CJ8SoundMgr::NewHandle()
{
    // After the highest handle the count starts over at 0, and numbers still in use are skipped.
    // An old handle is therefore not given out again until the count has gone all the way round.
    do
        m_lastHandle = m_lastHandle < kHighestHandle ? m_lastHandle + 1 : 0;
    while (FindSound(m_lastHandle));
    return m_lastHandle;
}

CJ8SoundObject* CJ8SoundMgr::FindSound(int handle) const
{
    for (const auto& sound : m_sounds)
        if (sound->GetHandle() == handle)
            return sound.get();
    return nullptr;
}

void CJ8SoundMgr::StopSound(int& handle)
{
    // The caller's handle is cleared even when the sound had already ended, so it cannot later
    // stop another sound that was given the same number.
    std::erase_if(m_sounds, [handle](const auto& sound) { return sound->GetHandle() == handle; });
    handle = kNoSound;
}

void CJ8SoundMgr::HaltSound(int handle)
{
    // The object stays in the list with its handle, so StartSound can find it again; StopSound
    // removes it.
    if (CJ8SoundObject* sound = FindSound(handle))
        sound->Halt();
}

void CJ8SoundMgr::StartSound(int handle)
{
    if (CJ8SoundObject* sound = FindSound(handle))
        sound->Start();
}

void CJ8SoundMgr::SetSoundLoopCount(int handle, bool loop)
{
    // Switches repeating on or off and counts nothing. A looping sound is also spared by Tick and
    // by MakeRoom.
    if (CJ8SoundObject* sound = FindSound(handle))
        sound->SetLooping(loop);
}

int CJ8SoundMgr::GetSoundStatus(int handle) const
{
    // Tells whether the sound is still held, not whether it can be heard: one that has finished
    // counts until the next Tick.
    return FindSound(handle) ? 1 : 0;
}

float CJ8SoundMgr::GetVolume(int handle) const
{
    const CJ8SoundObject* sound = FindSound(handle);
    return sound ? sound->GetVolume() : 0;
}

void CJ8SoundMgr::SetBGMVolume(float volume)
{
    // Stored before the loop, which gives each sound its own volume again so that the new level
    // reaches those already playing.
    m_levels.streamVolume = volume;
    for (const auto& sound : m_sounds)
        sound->SetVolume(sound->GetVolume());
}

void CJ8SoundMgr::SetSFXVolume(float volume)
{
    m_levels.effectVolume = volume;
    // Only looping sounds are given their volume again here; a running sound that plays once is
    // left as it is.
    for (const auto& sound : m_sounds)
        if (sound->IsLooping())
            sound->SetVolume(sound->GetVolume());
}

void CJ8SoundMgr::SetListenerPosition(const Vector3& position)
{
    // Kept even without a device, as MakeRoom measures earshot from here.
    m_listener = position;
    if (m_driver)
        m_driver->SetListenerPosition(position);
}

void CJ8SoundMgr::SetListenerOrientation(const Vector3& front, const Vector3& up)
{
    // The orientation is not stored, so one given before OpenDriver has no effect and has to be
    // given again.
    if (m_driver)
        m_driver->SetListenerOrientation(front, up);
}
