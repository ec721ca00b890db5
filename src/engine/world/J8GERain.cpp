/*
 * Draws each drop as a line of two vertices. Create scatters the drops in the base class's box,
 * Move lets them fall, and Draw takes as many from the front as are visible.
 */
#include "engine/world/J8GERain.h"

#include "platform/gfx/Device.h"

namespace
{
constexpr Color kTailColor = 0x00BFBFBF;
constexpr Color kHeadColor = 0x80BFBFBF;
}  // namespace

void CJ8GERain::Release()
{
    m_vertices.clear();
    CJ8GlobalEffect::Release();
}

void CJ8GERain::Create(const Settings& settings)
{
    m_streak = settings.velocity.Normalized() * settings.particleSize;
    // Begin calls the virtual Release, so the former drops are gone before new ones are added.
    for (size_t left = Begin(settings, "Rain"); left > 0; --left)
    {
        const Vector3 place = RandomPlace();
        m_vertices.push_back({place, kTailColor});
        m_vertices.push_back({place + m_streak, kHeadColor});
    }
}

void CJ8GERain::Move(size_t count)
{
    for (size_t tail = 0; tail < 2 * count; tail += 2)
    {
        Fall(m_vertices[tail].position);
        // The head is derived from the tail, so a drop that wraps is not stretched across the box.
        m_vertices[tail + 1].position = m_vertices[tail].position + m_streak;
    }
}

void CJ8GERain::Draw(gfx::Device& device, size_t count) const
{
    device.SetModulatedTexture(nullptr);
    device.Draw(gfx::Primitive::LineList, std::span(m_vertices).first(2 * count));
}
