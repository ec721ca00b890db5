#pragma once

#include "platform/gfx/Vertex.h"

#include <array>

namespace gfx
{
class Device;
}

// The stars, which come out one by one, the brightest first.
class CJ8SkyStars
{
public:
    static constexpr int kMaxCount = 200;

    // Scatters them anew; none is out.
    void Init();

    int GetCount() const { return m_count; }
    void SetCount(int count, float seconds);

    void Tick();
    void Render(gfx::Device& device) const;

private:
    std::array<gfx::ColorVertex, kMaxCount> m_stars;
    int m_count = 0;
    int m_targetCount = 0;
    float m_secondsPerStar = 0;  // 0 while the count stands
    float m_gathered = 0;
};
