#pragma once

#include "engine/core/ResourceRef.h"
#include "engine/world/J8GlobalEffect.h"
#include "platform/gfx/Vertex.h"

#include <array>
#include <vector>

class J8Texture;

// Snow: each flake is an upright textured triangle that circles slowly as it falls.
class CJ8GESnow : public CJ8GlobalEffect
{
public:
    void Release() override;
    // The particle size is the width of a flake.
    void Create(const Settings& settings);

private:
    struct Flake
    {
        Vector3 position;
        std::array<Vector3, 3> corners;  // from its middle
        float spin = 0;                  // where it is on its circle
    };

    // Gives it a random spin and facing; its tip and its base are so many widths from its middle.
    void Shape(Flake& flake, float tip, float base) const;
    void Move(size_t count) override;
    void Draw(gfx::Device& device, size_t count) const override;

    std::vector<Flake> m_flakes;
    std::vector<gfx::UvVertex> m_vertices;  // of the flakes that were moved last
    ResourceRef<J8Texture> m_texture;
};
