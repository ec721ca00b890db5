#pragma once

#include "engine/core/J8Texture.h"

#include <string_view>

// The fade that covers the screen between two scenes.
class CDissolve
{
public:
    enum class Direction
    {
        ToTransparent = 0,
        ToOpaque = 1,
    };

    enum class Mode
    {
        Plain,  // black
        Texture,
    };

    CDissolve(std::string_view textureFile, float duration);

    void Tick(float seconds);
    // Draws nothing while no time has elapsed. It is the drawing that finds the fade finished.
    void Render();

    bool IsFinished() const { return m_finished; }
    float GetElapsed() const { return m_elapsed; }
    float GetDuration() const { return m_duration; }

    void SetFinished(bool finished) { m_finished = finished; }
    void SetDirection(Direction direction) { m_direction = direction; }
    void SetElapsed(float seconds) { m_elapsed = seconds; }
    void SetDuration(float seconds) { m_duration = seconds; }
    void SetMode(Mode mode) { m_mode = mode; }

private:
    J8Texture m_texture;
    float m_duration;
    float m_elapsed = 0;
    Direction m_direction = Direction::ToOpaque;
    Mode m_mode = Mode::Texture;
    bool m_finished = false;
};
