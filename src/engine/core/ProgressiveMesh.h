#pragma once

#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

class ByteReader;

// What a progressive mesh file holds behind its name record: a coarse mesh, and the vertex splits that
// refine it step by step.
class ProgressiveMesh
{
public:
    // Up to this distance the mesh is shown with so many vertices.
    struct DetailRange
    {
        float distance = 0;
        int32_t vertexCount = 0;
    };

    // False, leaving the mesh empty, for a damaged record.
    bool Read(ByteReader& in);

    std::span<const gfx::NormalUvVertex> Vertices() const { return m_vertices; }
    // As stored: nothing about them is checked.
    std::span<const DetailRange> DetailRanges() const { return m_detailRanges; }

    // The triangle list after as many splits as the vertex count allows. A triangle that names a vertex
    // which does not exist is left out.
    std::vector<uint16_t> BuildIndices(size_t vertexCount) const;
    std::vector<uint16_t> BuildFullIndices() const { return BuildIndices(m_vertices.size()); }

private:
    struct Split
    {
        int32_t addedIndices = 0;
        int32_t fixUpCount = 0;
        int32_t addedVertices = 0;
        int32_t firstFixUp = 0;
        bool continues = false;  // belongs with the split before it
    };

    void ReadSplits(ByteReader& in, size_t count);
    bool AreSplitsSound() const;
    int64_t ApplySplits(std::vector<uint16_t>& indices, int64_t vertexLimit) const;

    std::vector<gfx::NormalUvVertex> m_vertices;
    std::vector<uint16_t> m_indices;
    std::vector<Split> m_splits;
    std::vector<uint32_t> m_fixUps;  // positions in the index list
    std::vector<DetailRange> m_detailRanges;
    int32_t m_baseVertexCount = 0;
    int32_t m_baseIndexCount = 0;
};
