/*
 * Builds surfaces of revolution from outline nodes and writes them as mesh files for effects. Turn
 * makes the vertices and triangles for one moment of the movement, and the writers put them into
 * one of two layouts. A shape takes the surface once, at its first place, and refers by name to
 * the mesh file written beside it. A morph takes it once per frame and stores all frames in one
 * file, with a colour for each from ColorRamp.
 */
#include "sandbox/builder/EffectMeshes.h"

#include "base/ByteWriter.h"
#include "platform/gfx/RenderState.h"
#include "platform/gfx/Vertex.h"

namespace
{
struct Surface
{
    std::vector<gfx::NormalUvVertex> vertices;
    std::vector<uint16_t> indices;
};

// The texture's bottom edge lies on the first ring and its top edge on the last.
Surface Turn(const Node& node, float progress)
{
    const int sides = node.Int("sides", 24);
    const int rings = static_cast<int>(node.children.size());
    // Two rings are also what keeps the division by rings - 1 below from being one by zero.
    if (sides < 3 || rings < 2)
        node.Fail("a surface needs three sides and two rings");

    Surface surface;
    for (int ring = 0; ring < rings; ++ring)
    {
        const Node& line = node.children[ring];
        if (line.keyword != "ring")
            line.Fail("a surface is made of rings");
        // The first number is the ring's radius and the second its height. A ring without `to`
        // stays in place whatever the progress.
        Vector2 place{line.Number(0), line.Number(1)};
        if (line.Has("to"))
            place = Lerp(place, {line.Numbers("to", 2)[0], line.Numbers("to", 2)[1]}, progress);

        // One vertex more than there are sides: the last lies on the first but has the far end of
        // the texture, so that the seam does not run the texture backwards.
        for (int side = 0; side <= sides; ++side)
        {
            const float round = static_cast<float>(side) / sides;
            // The normal is always level, even where the radius changes from ring to ring.
            const Vector3 outward{std::cos(round * kTwoPi), 0, std::sin(round * kTwoPi)};
            const Vector2 uv{round * node.Number("repeat", 1), 1 - static_cast<float>(ring) / (rings - 1)};
            const int here = static_cast<int>(surface.vertices.size());
            surface.vertices.push_back({outward * place.x + Vector3{0, place.y, 0}, outward, uv});
            // The first ring and the first vertex of each ring have no quad behind them to close.
            if (ring == 0 || side == 0)
                continue;

            // The same side on the ring before. With 3 sides, vertex 5 has vertex 1 below it, and
            // its quad becomes the triangles 0, 4, 5 and 0, 5, 1.
            const int below = here - sides - 1;
            for (const int index : {below - 1, here - 1, here, below - 1, here, below})
                surface.indices.push_back(static_cast<uint16_t>(index));
        }
    }
    return surface;
}

Bytes ProgressiveMeshFile(const Surface& surface)
{
    const auto vertexCount = static_cast<int32_t>(surface.vertices.size());
    const auto indexCount = static_cast<int32_t>(surface.indices.size());
    ByteWriter out;
    // Both pairs of counts give the whole surface.
    out.Text32("").I32(0).I32(0).I32(vertexCount).I32(indexCount).I32(vertexCount).I32(indexCount);
    out.Array(surface.vertices).Array(surface.indices).I32(0);
    return out.Data();
}

void WriteIndexedMesh(ByteWriter& out, const Surface& surface)
{
    const auto vertexCount = static_cast<int32_t>(surface.vertices.size());
    // Texture coordinates follow as a list of their own. Each vertex has exactly one pair, so the
    // vertex count and the indices are simply written twice.
    out.Text32("").I32(static_cast<int32_t>(surface.indices.size() / 3)).I32(vertexCount).I32(vertexCount);
    for (const gfx::NormalUvVertex& vertex : surface.vertices)
        out.Write(vertex.position).Write(vertex.normal);
    out.Array(surface.indices);
    for (const gfx::NormalUvVertex& vertex : surface.vertices)
        out.Write(vertex.uv);
    out.Array(surface.indices);
}
}  // namespace

void BuildEffectShape(const Build& build, const Node& node)
{
    const std::string& name = node.Argument(0);
    // Replaces the extension. A name without a dot is kept whole, since substr then runs to the
    // end.
    const std::string meshName = name.substr(0, name.rfind('.')) + ".j8pmesh";
    build.Write(meshName, ProgressiveMeshFile(Turn(node, 0)));

    ByteWriter out;
    out.Text32("").Write(Vector3{}).Write(Quaternion{}).Write(Vector3{1, 1, 1});
    out.Text32("").Text32("").Text32("");  // no keys and no collision meshes
    out.I32(1).Write(Vector3{}).Text32(meshName);
    // The part that plays the shape decides the rest of the draw state, and the texture's frame rate.
    out.Write(gfx::Material{}).Zeros(6 * sizeof(int32_t));
    out.I32(1).F32(0).Text32(node.Argument(1));
    out.Zeros(5 * sizeof(int32_t));
    build.Write(name, out.Data());
}

void BuildEffectMesh(const Build& build, const Node& node)
{
    // Fewer than two frames would make the divisions by frames - 1 here and in ColorRamp fail.
    const int frames = std::max(node.Int("frames", 30), 2);
    ByteWriter out;
    out.I32(frames).I32(1).I32(frames);
    for (int frame = 0; frame < frames; ++frame)
    {
        // The share of the way that is left. With 5 frames, frame 1 has 0.75 left and is already
        // at progress 0.4375; the last frame reaches exactly 1.
        const float left = 1 - static_cast<float>(frame) / (frames - 1);
        WriteIndexedMesh(out, Turn(node, 1 - left * left));  // fast at first, like a burst
    }
    out.I32(1).Text32(node.Argument(1));
    out.I32(frames).Array(ColorRamp(node, frames));
    out.Zeros(frames * 2 * sizeof(Vector3));  // the client measures the frames itself
    build.Write(node.Argument(0), out.Data());
}

std::vector<Color> ColorRamp(const Node& node, int count)
{
    const std::vector<Color> stops = node.Has("colors") ? node.Colors("colors") : std::vector{kWhite};
    std::vector<Color> ramp;
    for (int i = 0; i < count; ++i)
    {
        // Needs a count of at least 2. Three stops over five entries give the positions 0, 0.5, 1,
        // 1.5 and 2.
        const float position = static_cast<float>(i * (stops.size() - 1)) / (count - 1);
        const auto stop = ToInt<size_t>(position);
        // The last entry falls on the last stop, which has no successor and is blended with
        // itself.
        const ColorF next = ColorF::From(stops[std::min(stop + 1, stops.size() - 1)]);
        ramp.push_back(Lerp(ColorF::From(stops[stop]), next, position - stop).ToColor());
    }
    return ramp;
}
