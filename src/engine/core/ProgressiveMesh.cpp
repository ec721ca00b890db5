/*
 * Reads a mesh stored with its refinement steps and builds the triangle list for a wanted vertex
 * count. A build copies the stored index list, runs the splits in order, each pointing some
 * positions at the newest vertex, and below full detail cuts the list to the part in use. Read
 * checks the fix-up ranges and positions beforehand, so that building can write without testing
 * them.
 */
#include "engine/core/ProgressiveMesh.h"

#include "engine/core/MeshReader.h"

namespace
{
constexpr size_t kSplitSize = 24;
// Splits may share fix-ups, so a small file could ask for endless work.
constexpr int64_t kMaxFixUpWork = 1 << 22;

void DropBrokenTriangles(std::vector<uint16_t>& indices, size_t vertexCount)
{
    // Compacts in place: kept never passes first, so no unread triangle is overwritten.
    size_t kept = 0;
    for (size_t first = 0; first + 3 <= indices.size(); first += 3)
    {
        if (std::max({indices[first], indices[first + 1], indices[first + 2]}) >= vertexCount)
            continue;
        for (size_t corner = 0; corner < 3; ++corner)
            indices[kept++] = indices[first + corner];
    }
    indices.resize(kept);
}
}  // namespace

bool ProgressiveMesh::Read(ByteReader& in)
{
    const int32_t splitCount = std::max(in.I32(), 0);
    const int32_t fixUpCount = std::max(in.I32(), 0);
    const int32_t vertexCount = std::max(in.I32(), 0);
    const int32_t indexCount = std::max(in.I32(), 0);
    m_baseVertexCount = in.I32();
    m_baseIndexCount = in.I32();

    m_vertices = ReadVertices<gfx::NormalUvVertex>(in, vertexCount);
    m_indices = in.Array<uint16_t>(indexCount);
    ReadSplits(in, in.CheckCount(splitCount, kSplitSize));
    m_fixUps = in.Array<uint32_t>(fixUpCount);
    m_detailRanges = in.Array<DetailRange>(std::max(in.I32(), 0));

    // Without fix-ups the splits change nothing, whatever they say.
    if (m_fixUps.empty())
        m_splits.clear();
    // Must follow the reading of indices and fix-ups, since their sizes bound what a split may
    // touch.
    if (!AreSplitsSound())
        in.Fail();
    if (in.Failed())
        *this = {};
    return !in.Failed();
}

void ProgressiveMesh::ReadSplits(ByteReader& in, size_t count)
{
    m_splits.resize(count);
    for (Split& split : m_splits)
    {
        // Each record gets a reader of its own: the fields end before its 24 bytes do, and the
        // next record must still start right behind them.
        ByteReader record(in.Take(kSplitSize));
        split.addedIndices = record.I32();
        split.fixUpCount = record.I32();
        split.addedVertices = record.I32();
        split.firstFixUp = record.I32();
        record.Skip(sizeof(int32_t));
        split.continues = record.Bool8();
    }
}

bool ProgressiveMesh::AreSplitsSound() const
{
    int64_t work = 0;
    for (const Split& split : m_splits)
    {
        if (split.addedVertices < 0 || split.fixUpCount < 0)
            return false;
        const int64_t end = int64_t{split.firstFixUp} + split.fixUpCount;
        if (split.fixUpCount > 0 && (split.firstFixUp < 0 || end > std::ssize(m_fixUps)))
            return false;
        // Counted for each split, not each stored fix-up: 5000 splits that share 1000 fix-ups make
        // 5,000,000 writes, above the limit of 4,194,304.
        work += split.fixUpCount;
    }
    const auto isInside = [this](uint32_t position) { return position < m_indices.size(); };
    return work <= kMaxFixUpWork && std::all_of(m_fixUps.begin(), m_fixUps.end(), isInside);
}

std::vector<uint16_t> ProgressiveMesh::BuildIndices(size_t vertexCount) const
{
    const size_t vertexLimit = std::min(vertexCount, m_vertices.size());
    std::vector<uint16_t> indices = m_indices;
    const int64_t indexCount = ApplySplits(indices, static_cast<int64_t>(vertexLimit));
    // At the full vertex count the whole stored list is kept. Below it the clamp is needed,
    // because the index counts in the file are not checked against the list's length.
    if (vertexLimit < m_vertices.size() && !m_splits.empty())
        indices.resize(static_cast<size_t>(std::clamp<int64_t>(indexCount, 0, std::ssize(indices))));
    // Tested against all vertices, not the limit, because a continued split may go past the limit.
    DropBrokenTriangles(indices, m_vertices.size());
    return indices;
}

// Returns how many of the indices are in use afterwards.
int64_t ProgressiveMesh::ApplySplits(std::vector<uint16_t>& indices, int64_t vertexLimit) const
{
    constexpr auto kNoVertex = static_cast<int64_t>(kMaxMeshVertices);

    int64_t vertexCount = m_baseVertexCount;
    int64_t indexCount = m_baseIndexCount;
    // With 4 base vertices, splits of one vertex each and a limit of 6, two splits run and the
    // third, which would make 7, ends the loop.
    for (const Split& split : m_splits)
    {
        // A split that belongs with the one before is applied even past the limit: half would leave a hole.
        if (vertexCount + split.addedVertices > vertexLimit && !split.continues)
            break;

        vertexCount += split.addedVertices;
        indexCount += split.addedIndices;
        // A mesh has at most 65535 vertices, so index 65535 names none and its triangles are
        // dropped later. The cap also keeps a larger count from wrapping to a real index in 16
        // bits.
        const int64_t newVertex = vertexCount > 0 ? std::min(vertexCount - 1, kNoVertex) : kNoVertex;
        for (int32_t i = 0; i < split.fixUpCount; ++i)
            indices[m_fixUps[static_cast<size_t>(split.firstFixUp) + i]] = static_cast<uint16_t>(newVertex);
    }
    return indexCount;
}
