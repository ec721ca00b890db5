#pragma once

#include "engine/world/J8GlobalEffect.h"
#include "platform/gfx/Vertex.h"

#include <vector>

// Rain: each drop is a grey line that is clear at its trailing end.
class CJ8GERain : public CJ8GlobalEffect
{
public:
    void Release() override;
    // The particle size is the length of a drop.
    void Create(const Settings& settings);

private:
    void Move(size_t count) override;
    void Draw(gfx::Device& device, size_t count) const override;

    std::vector<gfx::ColorVertex> m_vertices;  // each drop's tail, which is its position, then its head
    Vector3 m_streak;                          // from the one to the other
};
