#pragma once

#include "base/TimePoint.h"
#include "engine/core/J8Object.h"
#include "engine/core/ResourceRef.h"
#include "platform/gfx/Vertex.h"

#include <array>

class ByteReader;
class J8Texture;

namespace gfx
{
class Device;
}

// A flat band between two cross-sections, along which a texture runs from the first to the second.
class CWaterFall : public CJ8Object
{
public:
    static constexpr size_t kRecordSize = 680;

    // A damaged record fails the reader.
    explicit CWaterFall(ByteReader& in);

    void Release() override { m_textures = {}; }
    void LoadTextures();

    void Tick();
    // Both sides, with the manager's states.
    void Render(gfx::Device& device) const;

private:
    float m_speed = 0;                       // texture lengths a second
    std::array<gfx::UvVertex, 4> m_corners;  // around the band, before any scrolling
    std::array<std::string, 2> m_textureNames;
    std::array<ResourceRef<J8Texture>, 2> m_textures;  // only the first is drawn

    TimePoint m_lastTick;
    float m_offset = 0;
};
