/*
 * Moves the vertices of a mesh with its joints, on the processor. Load keeps the rest positions in
 * m_influences, apart from the vertices that are drawn, so each Deform starts from the rest pose
 * and rounding errors do not pile up. FindStretches groups neighbouring vertices with the same
 * joints, and DeformStretches walks vertices, influences and weights in step through these groups.
 * Deform changes positions only, and Draw then sends the vertices as they stand.
 */
#include "engine/core/J8Skin.h"

#include "engine/core/Device.h"
#include "engine/core/MeshReader.h"
#include "platform/gfx/Device.h"

#include <cstring>

namespace
{
using Float4 = float __attribute__((vector_size(16)));

// Copied by memcpy because a matrix row need not have the 16-byte alignment of the vector type.
Float4 RowOf(const Matrix44& matrix, int row)
{
    Float4 values;
    std::memcpy(&values, matrix.m[row], sizeof values);
    return values;
}

// A matrix in SIMD registers.
struct Rows
{
    explicit Rows(const Matrix44& matrix)
        : x(RowOf(matrix, 0)), y(RowOf(matrix, 1)), z(RowOf(matrix, 2)), offset(RowOf(matrix, 3))
    {}

    // Treats the point as a row vector with a fourth component of 1. With an identity matrix whose
    // offset row is (10, 0, 0), the point (1, 2, 3) becomes (11, 2, 3). The brackets leave two
    // halves that do not wait for each other.
    Float4 Transform(const Vector3& point) const
    {
        return (x * point.x + y * point.y) + (z * point.z + offset);
    }

    Float4 x, y, z, offset;
};

// Drops the fourth lane, which carries no part of the position.
Vector3 ToVector(Float4 values)
{
    return {values[0], values[1], values[2]};
}
}  // namespace

CJ8Skin::CJ8Skin() = default;
CJ8Skin::~CJ8Skin() = default;

void CJ8Skin::Release()
{
    Clear();
    CJ8FileObject::Release();
}

// Empties the geometry but keeps the name, so Load can use it both before reading and after a
// failure.
void CJ8Skin::Clear()
{
    m_vertices.clear();
    m_indices.clear();
    m_indexBuffer.reset();
    m_influences.clear();
    m_weights.clear();
    m_stretches.clear();
    m_requiredJointCount = 0;
}

bool CJ8Skin::Load(LoadContext& file)
{
    Clear();
    CJ8FileObject::Load(file);
    const int vertexCount = file.I32();
    const int indexCount = file.I32();
    const std::vector<StoredVertex> vertices = ReadVertices<StoredVertex>(file, vertexCount);

    m_vertices.reserve(vertices.size());
    for (const StoredVertex& vertex : vertices)
        m_vertices.push_back({vertex.position, vertex.normal, file.Finite<Vector2>()});
    m_indices = ReadTriangleIndices(file, indexCount, vertices.size());
    // Needs the finished vertices, whose positions it copies as the rest pose.
    LoadInfluences(file);
    FindStretches();

    if (file.Failed())
        Clear();
    return !file.Failed();
}

void CJ8Skin::LoadInfluences(LoadContext& file)
{
    m_influences.reserve(m_vertices.size());
    for (const gfx::NormalUvVertex& vertex : m_vertices)
    {
        const size_t count = file.Count32(sizeof(JointWeight));
        m_influences.push_back({vertex.position, static_cast<uint32_t>(count)});

        // The entries of all vertices lie in one array, in vertex order. The span is taken after
        // the resize, which may move the array.
        m_weights.resize(m_weights.size() + count);
        const std::span<JointWeight> weights = std::span(m_weights).last(count);
        // The record holds all the joints of a vertex and then all its weights, hence two passes.
        for (JointWeight& entry : weights)
        {
            const int32_t joint = file.I32();
            // A negative number would wrap to a huge joint; failing the file makes Load discard
            // the whole skin.
            if (joint < 0)
                file.Fail();
            entry.joint = static_cast<uint32_t>(joint);
            // The highest joint plus one: joints 2 and 7 give 8. Deform compares this with the
            // matrices it is given, so the inner loops need no check.
            m_requiredJointCount = std::max(m_requiredJointCount, size_t{entry.joint} + 1);
        }
        for (JointWeight& entry : weights)
            entry.weight = file.FiniteF32();

        // A single joint carries its vertex alone, whatever weight is stored.
        if (count == 1)
            weights.front().weight = 1;
    }
}

// Neighbours in a mesh mostly hang on the same joints.
void CJ8Skin::FindStretches()
{
    const JointWeight* entry = m_weights.data();
    for (const Influence& influence : m_influences)
    {
        const auto haveSameJoint = [](const JointWeight& a, const JointWeight& b) {
            return a.joint == b.joint;
        };
        // The same joints must come in the same order. Vertices on {4}, {4}, {4, 7}, {4, 7}, {7,
        // 4} make stretches of 2, 2 and 1. The first two tests must come first: they ensure that
        // stepping back by this count lands on the previous vertex's entries.
        const bool continues =
            !m_stretches.empty() && m_stretches.back().jointCount == influence.count &&
            std::equal(entry, entry + influence.count, entry - influence.count, haveSameJoint);
        if (!continues)
            m_stretches.push_back({0, influence.count});
        ++m_stretches.back().vertexCount;
        entry += influence.count;
    }
}

bool CJ8Skin::Deform(std::span<const Matrix44> skinMatrices)
{
    // A refused call leaves the vertices in their last pose.
    if (skinMatrices.size() < m_requiredJointCount)
        return false;

    // The processor is asked once, at the first call.
    static const bool s_fuses = __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma");
    s_fuses ? DeformFused(skinMatrices) : DeformStretches(skinMatrices);
    return true;
}

// The same for processors that multiply and add in one step.
[[gnu::target("avx2,fma")]] void CJ8Skin::DeformFused(std::span<const Matrix44> skinMatrices)
{
    // The loop is inlined here, so it is compiled with this function's instruction set; an
    // ordinary call would run the plain code.
    DeformStretches(skinMatrices);
}

// The hottest loop of a crowd. For one joint or two, the matrices are read once for a whole stretch.
[[gnu::always_inline]] inline void CJ8Skin::DeformStretches(std::span<const Matrix44> skinMatrices)
{
    const Influence* influence = m_influences.data();
    const JointWeight* entry = m_weights.data();
    gfx::NormalUvVertex* vertex = m_vertices.data();
    // Each branch must move the pointers past exactly its own stretch, or every later vertex would
    // take the wrong joints.
    for (const Stretch& stretch : m_stretches)
    {
        const gfx::NormalUvVertex* end = vertex + stretch.vertexCount;
        if (stretch.jointCount == 1)
        {
            // The first entry speaks for the whole stretch. The weight is left out because
            // LoadInfluences has set it to 1.
            const Rows joint(skinMatrices[entry->joint]);
            for (; vertex != end; ++vertex, ++influence, ++entry)
                vertex->position = ToVector(joint.Transform(influence->position));
        }
        else if (stretch.jointCount == 2)
        {
            // Each vertex still has its own weights: x values of 4 and 8 with weights 0.75 and
            // 0.25 give 3 + 2 = 5.
            const Rows first(skinMatrices[entry[0].joint]);
            const Rows second(skinMatrices[entry[1].joint]);
            for (; vertex != end; ++vertex, ++influence, entry += 2)
                vertex->position = ToVector(first.Transform(influence->position) * entry[0].weight +
                                            second.Transform(influence->position) * entry[1].weight);
        }
        else if (stretch.jointCount == 0)
        {
            // Vertices without joints keep their loaded position, and entry stays put because they
            // have no entries.
            influence += stretch.vertexCount;
            vertex += stretch.vertexCount;
        }
        else
        {
            for (; vertex != end; ++vertex, ++influence)
            {
                Float4 sum{};
                // Moves entry on by jointCount for each vertex, so the outer loop does not advance
                // it.
                for (const JointWeight* last = entry + stretch.jointCount; entry != last; ++entry)
                    sum += Rows(skinMatrices[entry->joint]).Transform(influence->position) * entry->weight;
                vertex->position = ToVector(sum);
            }
        }
    }
}

void CJ8Skin::Draw()
{
    if (!g_pD3DDevice || m_indices.empty())
        return;

    // The indices change only through Clear, which also drops this buffer, so it can be kept
    // between frames. The vertices change with each Deform and are passed directly.
    if (!m_indexBuffer)
        m_indexBuffer = g_pD3DDevice->CreateIndexBuffer(m_indices);
    if (m_indexBuffer)
        g_pD3DDevice->DrawIndexed(gfx::Primitive::TriangleList, m_vertices, *m_indexBuffer);
}
