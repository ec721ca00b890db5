#pragma once

#include "engine/core/J8Object.h"
#include "engine/core/ResourceRef.h"
#include "engine/world/SkySprite.h"

#include <string_view>

class J8Texture;

// The moon: one of the 6 x 4 phases on its texture.
class CJ8SkyMoon
{
public:
    void Init(std::string_view textureName, ResourceSet set);

    int GetPhase() const { return m_phase; }
    // Any number of days: the phases repeat.
    void SetPhase(int phase);
    void SetAngle(float radians) { m_sprite.angle = radians; }

    void Render(gfx::Device& device) const;

private:
    ResourceRef<J8Texture> m_texture;
    SkySprite m_sprite{.angle = kPi, .size = 0.2f};
    int m_phase = 0;
};
