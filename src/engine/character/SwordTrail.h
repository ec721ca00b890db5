#pragma once

#include "engine/core/J8Texture.h"
#include "engine/core/ResourceRef.h"
#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

// The ribbon that a blade leaves: a strip through the places where it has just been.
class SwordTrail
{
public:
    // Reads nothing but the sample count when that is below 1.
    void Load(LoadContext& file, bool withTextureName, ResourceSet set);
    // An empty name gives the usual texture. A trail too short to be drawn takes none.
    void SetTexture(std::string_view fileName, ResourceSet set);

    int GetSampleCount() const { return m_sampleCount; }
    bool IsOn() const { return m_on; }
    void SetOn(bool on) { m_on = on; }

    // Makes room for the samples and forgets those taken.
    void Alloc();
    // Sample 0 is the newest. The matrix places the blade in the character's own space.
    void SetSample(int index, const Matrix44& blade);
    std::span<const gfx::ColorUvVertex> Vertices() const { return m_vertices; }

    // Hands the strip to the translucent queue, while it is on.
    void Queue(const Matrix44& world, float depth, bool fog) const;

private:
    bool m_on = false;  // comes first: it is all that a frame reads while nothing is swung
    int m_sampleCount = 0;
    Color m_color = kWhite;
    float m_start = 0;  // these two along the blade's y axis
    float m_end = 0;
    ResourceRef<J8Texture> m_texture;
    std::vector<gfx::ColorUvVertex> m_vertices;
};
