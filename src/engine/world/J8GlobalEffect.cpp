/*
 * Runs the particles of a weather effect in a box that wraps around x and z of 0 and the height of
 * the eye. A subclass's Create calls Begin for the number of particles and places them itself.
 * After that, Tick advances the fade and has the subclass move the visible particles, and Render
 * has it draw them. Fading changes how many are visible, not how strong each one is.
 */
#include "engine/world/J8GlobalEffect.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
// How far a drop's streak or a flake's circle reaches out of the box.
constexpr float kOverhang = 1.5f;

// Moves a value that has left the range by whole lengths back into it.
float WrapInto(float value, float middle, float length)
{
    // With a middle of 0 and a length of 20, a value of 17 is 7 outside and moves one length to
    // -3; 35 is 25 outside and moves two lengths to -5.
    const float outside = std::abs(value - middle) - length / 2;
    if (!(outside > 0))
        return value;
    return value - std::copysign((std::trunc(outside / length) + 1) * length, value - middle);
}
}  // namespace

void CJ8GlobalEffect::Release()
{
    m_settings = {};
    m_count = 0;
    SetFade(0, true);
    CJ8Object::Release();
}

size_t CJ8GlobalEffect::Begin(const Settings& settings, std::string_view name)
{
    Release();
    // Follows Release, which sets the fade length back to 0.
    SetFade(settings.fadeInSeconds, true);

    const float volume = settings.width * settings.width * settings.height;
    // The negated test refuses a volume that is not a number as well as one of 0 or less.
    if (!(volume > 0))
    {
        WriteLog("{} volume is less than 0", name);
        return 0;
    }
    m_settings = settings;
    // A box 40 wide and 20 high with a density of 0.1 gets 3200 particles. The type limits the
    // count to 65535.
    m_count = ToInt<uint16_t>(volume * settings.density);
    return m_count;
}

void CJ8GlobalEffect::SetFade(float seconds, bool fadeIn)
{
    // What has only begun to fall dwindles from there, and never first grows to its full strength.
    const float missing =
        m_count > 0 ? 1 - static_cast<float>(GetVisibleCount()) / static_cast<float>(m_count) : 0;
    m_fadingIn = fadeIn;
    m_fadeLength = seconds;
    // With 25 of 100 visible, 0.75 is missing, so a fade-out of 4 seconds begins at 3 and lasts 1
    // more. The visible count above depends on the former fade and must be taken before these
    // fields change.
    m_fadeElapsed = fadeIn ? 0 : missing * seconds;
}

size_t CJ8GlobalEffect::GetVisibleCount() const
{
    // This also catches a length of 0, which must not reach the division below.
    if (m_fadeElapsed >= m_fadeLength)
        return m_fadingIn ? m_count : 0;

    const float done = m_fadeElapsed / m_fadeLength;
    return std::min(ToInt<size_t>(static_cast<float>(m_count) * (m_fadingIn ? done : 1 - done)), m_count);
}

float CJ8GlobalEffect::RandomPart()
{
    constexpr int kSteps = 10000;
    return static_cast<float>(Random::Below(kSteps)) / kSteps;
}

Vector3 CJ8GlobalEffect::RandomPlace() const
{
    const Vector3 unit{RandomPart() - 0.5f, RandomPart() - 0.5f, RandomPart() - 0.5f};
    return unit.Modulate({m_settings.width, m_settings.height, m_settings.width});
}

bool CJ8GlobalEffect::Fall(Vector3& position) const
{
    const float level = g_CameraState.eye.y;
    position += m_settings.velocity * g_fFrameTime;
    // Tested before the wrap, which lifts the particle back into the box.
    const bool fellOut = position.y < level - m_settings.height / 2;

    // A particle that fell out gets a new x and z, so it does not come down in the same column
    // again. Its height is only wrapped, which keeps the distance it fell past the bottom.
    const Vector3 across = fellOut ? RandomPlace() : position;
    position = {WrapInto(across.x, 0, m_settings.width), WrapInto(position.y, level, m_settings.height),
                WrapInto(across.z, 0, m_settings.width)};
    return fellOut;
}

void CJ8GlobalEffect::Tick()
{
    m_fadeElapsed = std::min(m_fadeElapsed + g_fFrameTime, m_fadeLength);
    Move(GetVisibleCount());
}

void CJ8GlobalEffect::Render(const Vector3& center)
{
    const size_t count = GetVisibleCount();
    // Half the diagonal is the radius of a sphere around the whole box.
    const float radius =
        Vector3{m_settings.width, m_settings.height, m_settings.width}.Magnitude() / 2 + kOverhang;
    if (count == 0 || !g_pD3DDevice ||
        g_CameraState.IsOutOfView({center.x, g_CameraState.eye.y, center.z}, radius))
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Translation(center));
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetLighting(false);
    device.SetDepthWrite(false);
    Draw(device, count);
}
