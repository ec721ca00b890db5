#pragma once

#include "base/Math.h"
#include "engine/core/J8Object.h"

#include <string_view>

namespace gfx
{
class Device;
}

// Particles that fall through a box. Their x and z are relative to where the box is drawn; their height
// is the world's, and the box keeps level with the camera. Fading changes how many of them there are.
class CJ8GlobalEffect : public CJ8Object
{
public:
    struct Settings
    {
        float density = 0;  // particles in a unit of volume
        float width = 0;
        float height = 0;
        float particleSize = 0;
        Vector3 velocity;
        float fadeInSeconds = 0;
    };

    void Release() override;

    void SetFade(float seconds, bool fadeIn);
    // It has faded out.
    bool IsFinished() const { return !m_fadingIn && m_fadeElapsed >= m_fadeLength; }
    // And is not fading out.
    bool IsFallingAt(float density) const { return m_fadingIn && m_settings.density == density; }
    size_t GetVisibleCount() const;
    const Settings& GetSettings() const { return m_settings; }

    void Tick();
    // Nothing where g_CameraState does not see the box. Leaves the device's states as they were.
    void Render(const Vector3& center);

protected:
    // Empties the effect and starts it anew. Gives the number of particles to make.
    size_t Begin(const Settings& settings, std::string_view name);

    // Between 0 and 1.
    static float RandomPart();
    Vector3 RandomPlace() const;
    // One frame's fall. True when the particle left through the floor and came in again at the top.
    bool Fall(Vector3& position) const;

    // Each is about the first `count` particles.
    virtual void Move(size_t count) = 0;
    virtual void Draw(gfx::Device& device, size_t count) const = 0;

private:
    Settings m_settings;
    size_t m_count = 0;
    bool m_fadingIn = true;
    float m_fadeLength = 0;
    float m_fadeElapsed = 0;
};
