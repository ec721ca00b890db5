// Every solid is a tube through a row of rings; models/solids.inc makes boxes and balls of it.

#include "sandbox/builder/Solids.h"

#include "sandbox/builder/Noise.h"

namespace
{
using Vertex = SolidMesh::Vertex;

// Marks a solid without a palette cell, which gets tiled texture coordinates instead.
constexpr int kNoCell = -1;
constexpr int kPaletteColumns = 4;
constexpr int kFewestFarSides = 4;
constexpr size_t kMaxVertices = 0xFFFF;

// What a line hands down to those below it.
struct Style
{
    // Takes points from the solid's own space into the model; points are multiplied from the left.
    Matrix44 placement;
    std::vector<std::string> joints;
    float weight = 1;
    int sides = 8;
    int cell = kNoCell;
    float tile = 1;
    float roughness = 0;
    bool flat = false;
    bool mirrored = false;
};

void ReadJoints(const Node& node, Style& style)
{
    // Without the option the inherited joints and weight stay. Naming joints replaces both: two
    // joints share evenly unless weight= says otherwise, and a single one gets 1.
    if (!node.Has("joint"))
        return;
    style.joints = Split(node.Text("joint"), ',');
    if (style.joints.empty() || style.joints.size() > 2)
        node.Fail("a vertex follows one joint or two");
    style.weight = style.joints.size() == 2 ? node.Number("weight", 0.5f) : 1;
}

Style Inherit(const Node& node, Style style)
{
    // The line's own scale, turn and shift come first, then those of the lines above it.
    style.placement = Matrix44::Compose(node.Vector("scale", {1, 1, 1}),
                                        RotationFromDegrees(node.Vector("turn", {})), node.Vector("at", {})) *
                      style.placement;
    style.sides = node.Int("sides", style.sides);
    style.cell = node.Int("cell", style.cell);
    style.tile = node.Number("tile", style.tile);
    style.roughness = node.Number("rough", style.roughness);
    // Flatness can be switched on further down but not off again.
    style.flat |= node.Has("flat");
    ReadJoints(node, style);
    return style;
}

Style Mirrored(Style style)
{
    // The flip stands before the mirror line's own placement, so it acts in that line's space. A
    // child at x = 2 below a mirror at x = 5 appears at 7 and, flipped, at -2 + 5 = 3.
    style.placement = Matrix44::Scaling({-1, 1, 1}) * style.placement;
    // A mirror within a mirror flips twice, which restores the winding and the joint names.
    style.mirrored = !style.mirrored;
    return style;
}

class Tube
{
public:
    Tube(const Node& node, const Style& style) : m_style(style)
    {
        if (node.children.size() < 2 || style.sides < 3)
            node.Fail("a tube needs two rings and three sides");
        // The axis runs from the first ring's centre to the last one's, and all rings lie square
        // to it, even where the tube bends between them.
        const Vector3 along = (node.children.back().Vector(0) - node.children.front().Vector(0)).Normalized();
        // The helper must not be parallel to the axis, or the cross product would vanish. For an
        // upright tube m_first becomes +x and m_second -z, so a ring's first radius is its extent
        // in x and the second in z.
        const Vector3 side = std::abs(along.x) > 0.9f ? Vector3{0, 0, 1} : Vector3{1, 0, 0};
        m_second = along.Cross(side).Normalized();
        m_first = m_second.Cross(along);

        for (const Node& ring : node.children)
            AddRing(ring);
        JoinRings();
        // Tiled coordinates depend on the face's normal, so faces can't share vertices there. This
        // must precede ComputeNormals, which would otherwise smooth across the edges, and MapTiles
        // needs the finished normals.
        if (style.flat || style.cell == kNoCell)
            SeparateFaces();
        ComputeNormals();
        if (style.cell == kNoCell)
            MapTiles();
        else
            MapCell();
    }

    void AppendTo(SolidMesh& mesh) const
    {
        // The indices go in before the vertices, while the mesh's size is still the offset of this
        // tube's first vertex.
        for (const size_t corner : m_corners)
            mesh.indices.push_back(static_cast<uint16_t>(mesh.vertices.size() + corner));
        mesh.vertices.insert(mesh.vertices.end(), m_vertices.begin(), m_vertices.end());
    }

private:
    struct Ring
    {
        size_t first;
        size_t count;  // 1 where the tube comes to a point

        // Wraps round the ring: with 8 sides, side 8 is corner 0 again. In a ring of one vertex
        // each side gives that vertex.
        size_t operator[](int side) const { return first + side % count; }
    };

    void AddRing(const Node& node)
    {
        if (node.keyword != "ring")
            node.Fail("a tube holds only rings");
        Style style = m_style;
        ReadJoints(node, style);
        // Joint names are written for the unmirrored side and swapped only here, after the ring's
        // own joints have been read.
        if (style.mirrored)
            std::transform(style.joints.begin(), style.joints.end(), style.joints.begin(), MirroredJoint);

        // The radii reach the middles of the sides, so that four sides make a box of that size.
        const float step = kTwoPi / style.sides;
        // With four sides the step is 90 degrees and reach 1 / cos 45 = 1.414, which puts the
        // corners of a ring of radius 1 at 1 and -1 on both axes.
        const float reach = 1 / std::cos(step / 2);
        const Vector3 center = node.Vector(0);
        const Vector3 first = m_first * (node.Number(3) * reach);
        const Vector3 second = m_second * (node.Number(node.arguments.size() > 4 ? 4 : 3) * reach);
        // The two vectors are perpendicular, so their sum is zero only if both radii are.
        const int count = first + second == Vector3{} ? 1 : style.sides;

        m_rings.push_back({m_vertices.size(), static_cast<size_t>(count)});
        for (int side = 0; side < count; ++side)
        {
            // The half step turns the middle of a side, not a corner, towards the axes.
            const float angle = step * (side + 0.5f);
            const Vector3 point = center + first * std::cos(angle) + second * std::sin(angle);
            m_vertices.push_back({Roughened(point * style.placement), {}, {}, style.joints, style.weight});
        }
    }

    Vector3 Roughened(const Vector3& point) const
    {
        // The shift depends only on the placed position, in hundredths, so vertices at the same
        // place move together and touching solids don't come apart.
        const auto shift = [&](uint32_t axis) {
            return Hash(axis, ToInt((point.x + point.y) * 100), ToInt(point.z * 100)) * 2 - 1;
        };
        return m_style.roughness > 0 ? point + Vector3{shift(1), shift(2), shift(3)} * m_style.roughness
                                     : point;
    }

    void JoinRings()
    {
        for (size_t i = 1; i < m_rings.size(); ++i)
        {
            const Ring& from = m_rings[i - 1];
            const Ring& to = m_rings[i];
            for (int side = 0; side < m_style.sides; ++side)
            {
                // Each side is a quad of two triangles. Where one ring is a point, one of the two
                // has no area and AddFace drops it.
                AddFace(from[side], from[side + 1], to[side + 1]);
                AddFace(from[side], to[side + 1], to[side]);
            }
        }
        // The ends are closed with fans around corner 0, wound in opposite directions so that both
        // face outwards. At a point the fan collapses and is dropped.
        for (int side = 2; side < m_style.sides; ++side)
        {
            AddFace(m_rings.front()[0], m_rings.front()[side], m_rings.front()[side - 1]);
            AddFace(m_rings.back()[0], m_rings.back()[side - 1], m_rings.back()[side]);
        }
    }

    void AddFace(size_t a, size_t b, size_t c)
    {
        constexpr float kNoArea = 1e-7f;
        // A reflection turns the winding round; swapping two corners turns it back.
        if (m_style.mirrored)
            std::swap(b, c);
        if (AreaNormal(a, b, c).Magnitude() > kNoArea)
            m_corners.insert(m_corners.end(), {a, b, c});
    }

    Vector3 AreaNormal(size_t a, size_t b, size_t c) const
    {
        // The result is twice as long as the triangle's area, so larger faces count for more in a
        // shared vertex's normal.
        const Vector3& origin = m_vertices[a].position;
        return (m_vertices[b].position - origin).Cross(m_vertices[c].position - origin);
    }

    void SeparateFaces()
    {
        std::vector<Vertex> separate;
        for (size_t& corner : m_corners)
        {
            // Each corner gets a copy of its vertex, and vertices that no face uses fall away.
            separate.push_back(m_vertices[corner]);
            corner = separate.size() - 1;
        }
        m_vertices = std::move(separate);
    }

    void ComputeNormals()
    {
        for (size_t face = 0; face < m_corners.size(); face += 3)
        {
            const Vector3 normal = AreaNormal(m_corners[face], m_corners[face + 1], m_corners[face + 2]);
            for (size_t corner = face; corner < face + 3; ++corner)
                m_vertices[m_corners[corner]].normal += normal;
        }
        for (Vertex& vertex : m_vertices)
            vertex.normal.Normalize();
    }

    // The texture lies level on each face, so that its columns run down a roof or a wall.
    void MapTiles()
    {
        for (Vertex& vertex : m_vertices)
        {
            // On a wall facing +z, right is -x and down is -y. On a level face the cross product
            // vanishes, so x stands in.
            const Vector3 level = vertex.normal.Cross({0, 1, 0});
            const Vector3 right = level.Magnitude() > 0.01f ? level.Normalized() : Vector3{1, 0, 0};
            const Vector3 down = vertex.normal.Cross(right);
            vertex.uv = Vector2{vertex.position.Dot(right), vertex.position.Dot(down)} * (1 / m_style.tile);
        }
    }

    // The solid's height spans the middle of its cell, clear of the neighbours that filtering would mix in.
    void MapCell()
    {
        constexpr float kMargin = 0.2f;
        float top = std::numeric_limits<float>::lowest();
        float bottom = std::numeric_limits<float>::max();
        for (const Vertex& vertex : m_vertices)
        {
            top = std::max(top, vertex.position.y);
            bottom = std::min(bottom, vertex.position.y);
        }
        // Cell 5 is column 1, row 1: u is 1.5 / 4 = 0.375, and v runs from 1.2 / 4 = 0.3 at the
        // top to 1.8 / 4 = 0.45 at the bottom.
        const int column = m_style.cell % kPaletteColumns;
        const int row = m_style.cell / kPaletteColumns;
        for (Vertex& vertex : m_vertices)
        {
            const float depth = top > bottom ? (top - vertex.position.y) / (top - bottom) : 0;
            vertex.uv =
                Vector2{column + 0.5f, row + Lerp(kMargin, 1 - kMargin, depth)} * (1.0f / kPaletteColumns);
        }
    }

    Style m_style;
    Vector3 m_first;
    Vector3 m_second;
    std::vector<Ring> m_rings;
    std::vector<Vertex> m_vertices;
    std::vector<size_t> m_corners;
};

void AddSolids(const Node& parent, const Style& inherited, SolidMesh::Detail detail, SolidMesh& mesh)
{
    const bool far = detail == SolidMesh::Detail::Far;
    for (const Node& node : parent.children)
    {
        // A marked group or mirror is left out with everything below it.
        if (node.Has("detail") && far)
            continue;

        Style style = Inherit(node, inherited);
        if (node.keyword == "tube")
        {
            // Half the sides, but no fewer than four unless the tube had fewer already: 12 become
            // 6, 6 become 4, and 3 stay 3.
            if (far)
                style.sides = std::min(style.sides, std::max(style.sides / 2, kFewestFarSides));
            Tube(node, style).AppendTo(mesh);
        }
        else if (node.keyword == "group")
            AddSolids(node, style, detail, mesh);
        else if (node.keyword == "mirror")
        {
            AddSolids(node, style, detail, mesh);
            AddSolids(node, Mirrored(style), detail, mesh);
        }
        else
            node.Fail("this is no solid");
    }
}
}  // namespace

SolidMesh::SolidMesh(const Node& parent, Detail detail)
{
    AddSolids(parent, Inherit(parent, {}), detail, *this);
    // Indices have 16 bits and have already been narrowed by now, so a larger mesh must not get
    // past this point.
    if (vertices.size() > kMaxVertices)
        parent.Fail("too many vertices");
}

Quaternion RotationFromDegrees(const Vector3& degrees)
{
    return Quaternion::RotationYawPitchRoll(ToRadians(degrees.y), ToRadians(degrees.x), ToRadians(degrees.z));
}

std::string MirroredJoint(std::string name)
{
    if (name.ends_with("_l"))
        name.back() = 'r';
    else if (name.ends_with("_r"))
        name.back() = 'l';
    return name;
}
