#pragma once

#include "base/Math.h"
#include "platform/gfx/Vertex.h"

#include <array>

class ByteReader;
struct CameraState;

// Two crossed quads whose top corners sway.
class GrassTuft
{
public:
    // The normal points up, so that a tuft takes the light of the ground around it.
    using Vertex = gfx::NormalUvVertex;
    static constexpr size_t kVertexCount = 8;
    static constexpr std::array<uint16_t, 12> kIndices{0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7};
    static constexpr size_t kMinFileSize = 24;

    void Read(ByteReader& in, bool withSway);
    // Turns the tuft by a random angle and puts its tops at rest.
    void Build();

    const Vector3& GetPosition() const { return m_position; }
    int32_t GetKindId() const { return m_kindId; }

    bool IsInView(const CameraState& camera) const;
    void Sway(float seconds);
    void WriteVertices(std::span<Vertex, kVertexCount> vertices) const;

private:
    struct Top
    {
        Vector3 rest, current, target, velocity;
    };

    Vector3 RandomOffset() const;
    void SetTopVelocity(Top& top) const;

    Vector3 m_position{};
    float m_width = 1;
    float m_height = 1;
    int32_t m_kindId = 0;
    float m_swayStrength = 0;
    float m_swayTime = 0;  // seconds from one target to the next
    std::array<Top, 4> m_tops{};
};
