#pragma once

#include <optional>
#include <string>

// A looping piece of music that remembers where it was paused. Its owner stops it.
class AreaMusic
{
public:
    AreaMusic() = default;
    // An empty name is no music.
    explicit AreaMusic(std::string fileName) : m_fileName(std::move(fileName)) {}

    const std::string& GetFileName() const { return m_fileName; }
    // Also true for a file that cannot be played, which is thus not tried again in every frame.
    bool IsPlaying() const { return m_playing; }
    std::optional<int> GetSound() const { return m_sound; }

    // Starts or resumes it.
    void Play();
    void Pause();
    // Deletes the sound, so that the next Play starts from the beginning.
    void Stop();
    // Stops a music that is not playing and cannot be resumed either.
    void StopIfEnded();

private:
    std::string m_fileName;
    std::optional<int> m_sound;
    bool m_playing = false;
};
