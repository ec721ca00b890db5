#pragma once

#include "engine/core/J8FileObject.h"
#include "platform/gfx/Vertex.h"

#include <memory>
#include <span>
#include <vector>

namespace gfx
{
class IndexBuffer;
}

// A mesh that joints deform. It is shared, so each character deforms it just before drawing it.
class CJ8Skin : public CJ8FileObject
{
public:
    struct JointWeight
    {
        uint32_t joint = 0;
        float weight = 0;
    };

    // One for each vertex: where it is in the bind pose, and how many joints move it.
    struct Influence
    {
        Vector3 position{};
        uint32_t count = 0;
    };

    CJ8Skin();
    ~CJ8Skin() override;

    void Release() override;
    bool Load(LoadContext& file) override;

    size_t GetVertexCount() const { return m_vertices.size(); }
    // As Deform left them. Normals stay those of the bind pose.
    std::span<const gfx::NormalUvVertex> Vertices() const { return m_vertices; }
    // A triangle list; every index names a vertex.
    std::span<const uint16_t> Indices() const { return m_indices; }
    std::span<const Influence> Influences() const { return m_influences; }
    // The influences' joints, one vertex after the other.
    std::span<const JointWeight> Weights() const { return m_weights; }

    // How many joints a skeleton needs to move this skin: the highest index in use plus one.
    size_t GetRequiredJointCount() const { return m_requiredJointCount; }

    // Takes one matrix for each joint: its inverse bind matrix times its current matrix. False, moving
    // nothing, when there are too few.
    bool Deform(std::span<const Matrix44> skinMatrices);

    // With the device's current states.
    void Draw();

private:
    // Consecutive vertices that the same joints move.
    struct Stretch
    {
        uint32_t vertexCount = 0;
        uint32_t jointCount = 0;
    };

    void Clear();
    void LoadInfluences(LoadContext& file);
    void FindStretches();
    void DeformStretches(std::span<const Matrix44> skinMatrices);
    void DeformFused(std::span<const Matrix44> skinMatrices);

    std::vector<gfx::NormalUvVertex> m_vertices;
    std::vector<uint16_t> m_indices;
    std::unique_ptr<gfx::IndexBuffer> m_indexBuffer;  // made by the first draw
    std::vector<Influence> m_influences;
    std::vector<JointWeight> m_weights;
    std::vector<Stretch> m_stretches;
    size_t m_requiredJointCount = 0;
};
