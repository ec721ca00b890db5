/*
 * Scatters a fixed set of points around the camera and draws a growing or shrinking part of it.
 * SetCount turns a wanted count and a duration into a time per star, Tick moves the count at that
 * pace, and Render draws that many from the front of the array.
 */
#include "engine/world/J8SkyStars.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
// The stars lie in a cube around the camera, most of it above the horizon.
constexpr Vector3 kCubeCorner{-5, -2, -5};
constexpr float kLeastDistance = 2;
// Alpha falls with the index: star 0 keeps 255 and star 199 gets 255 - 126 = 129. Drawing from the
// front therefore shows the brightest first.
constexpr float kDimmingPerStar = 0.635f;

Vector3 RandomPlace()
{
    const auto alongEdge = [] { return static_cast<float>(Random::Below(10000)) / 1000; };
    Vector3 place;
    // Places too close to the camera are drawn again.
    do
        place = kCubeCorner + Vector3{alongEdge(), alongEdge(), alongEdge()};
    while (place.Magnitude() < kLeastDistance);
    return place;
}
}  // namespace

void CJ8SkyStars::Init()
{
    *this = {};
    for (size_t i = 0; i < m_stars.size(); ++i)
    {
        const auto dimming = ToInt<uint32_t>(static_cast<float>(i) * kDimmingPerStar);
        m_stars[i] = {RandomPlace(), WithAlpha(kWhite, AlphaOf(kWhite) - dimming)};
    }
}

void CJ8SkyStars::SetCount(int count, float seconds)
{
    m_targetCount = std::clamp(count, 0, kMaxCount);
    if (seconds <= 0)
        m_count = m_targetCount;

    const int change = std::abs(m_targetCount - m_count);
    // No change means 0, which spares the division and makes Tick return early.
    m_secondsPerStar = change == 0 ? 0 : seconds / static_cast<float>(change);
    m_gathered = 0;
}

void CJ8SkyStars::Tick()
{
    if (m_secondsPerStar == 0)
        return;

    m_gathered += g_fFrameTime;
    const int due = ToInt(m_gathered / m_secondsPerStar);
    if (due >= std::abs(m_targetCount - m_count))
    {
        // A duration of 0 lands exactly on the target, so a long frame cannot overshoot it.
        SetCount(m_targetCount, 0);
        return;
    }
    // The unused part of the time is kept: at 0.5 s per star, 1.2 s yields 2 stars and leaves 0.2
    // s.
    m_gathered -= static_cast<float>(due) * m_secondsPerStar;
    m_count += m_targetCount > m_count ? due : -due;
}

void CJ8SkyStars::Render(gfx::Device& device) const
{
    if (m_count == 0)
        return;

    device.SetModulatedTexture(nullptr);
    device.Draw(gfx::Primitive::PointList, std::span(m_stars).first(static_cast<size_t>(m_count)));
}
