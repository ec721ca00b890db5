// Turns sandbox/content/effects/*.effect into effect bundles and their geometry; docs/sandbox.md lists the
// options, and docs/formats.md the records.

#include "base/ByteWriter.h"
#include "platform/gfx/RenderState.h"
#include "sandbox/builder/EffectMeshes.h"

#include <algorithm>

namespace
{
constexpr int32_t kBundleVersion = 2;
constexpr uint8_t kCommonVersion = 4;
constexpr size_t kSlotCount = 16;
constexpr size_t kNameField = 260;
constexpr int kColorTableSize = 100;
// Blended, two-sided, unlit and unfogged; the colour's alpha counts, and depth is tested but not written.
constexpr uint32_t kTranslucent = 0x1C7;

// Tells which data follow in the particle record: one float for a cone, a vector for a target.
enum EmitterType : int32_t
{
    kCone = 1,
    kToTarget,
};

// One fallback serves for both numbers when the option is missing.
Vector2 Pair(const Node& node, std::string_view option, float fallback = 0)
{
    if (!node.Has(option))
        return {fallback, fallback};
    const std::vector<float> numbers = node.Numbers(option, 2);
    return {numbers[0], numbers[1]};
}

Vector3 Angles(const Node& node, std::string_view option)
{
    // The outline gives degrees and the record holds radians; the factor is the radians of one
    // degree.
    return node.Vector(option, {}) * ToRadians(1);
}

void WriteBox(ByteWriter& out, const Vector3& center, const Vector3& size)
{
    // Stored as two opposite corners: size 2 about the origin gives -1 to 1 on each axis, and size
    // 0 a single point.
    out.Write(center - size / 2).Write(center + size / 2);
}

void WriteColorTable(ByteWriter& out, const Node& node)
{
    // The flag comes first, and count and colours follow it only when it is set, so a part without
    // colours takes a single byte here.
    out.U8(node.Has("colors"));
    if (node.Has("colors"))
        out.I32(kColorTableSize).Array(ColorRamp(node, kColorTableSize));
}

void WriteParticles(ByteWriter& out, const Node& node)
{
    out.I32(node.Int("count", 32)).Write(Pair(node, "size", 1)).Write(Pair(node, "lives", 1));
    WriteBox(out, {}, node.Vector("box", {}));
    out.F32(node.Number("every", 0)).I32(node.Int("burst", 1));
    // With a target the spread is neither read nor written.
    if (node.Has("target"))
        out.I32(kToTarget).Write(node.Vector("target", {}));
    else
        out.I32(kCone).F32(node.Number("spread", 0));
    out.Write(node.Vector("axis", {0, 1, 0})).F32(node.Number("speed", 0)).F32(node.Number("speed-up", 0));
    out.F32(ToRadians(node.Number("whirl", 0))).F32(node.Number("gravity", 0));
    WriteColorTable(out, node);
    out.U8(false).U8(node.Has("aligned")).U8(node.Has("follow"));
}

void WriteBillboard(ByteWriter& out, const Node& node)
{
    out.I32(1).Write(Pair(node, "size", 1)).U8(true).F32(node.Number("pull", 0));
    // The angles are written even when the flag is off, so that the fields behind them keep their
    // places.
    out.U8(node.Has("turn")).Write(Angles(node, "turn")).U8(node.Has("upright"));
    out.Write(Pair(node, "grow")).Write(Pair(node, "grow-more"));
    WriteColorTable(out, node);
}

void WriteModel(ByteWriter& out, const Node& node)
{
    // As with a billboard's turn, the pair follows the flag whether or not the option is there.
    out.FixedText(node.Argument(0), kNameField).U8(node.Has("scroll")).Write(Pair(node, "scroll"));
    out.Write(node.Vector("grow", {})).U8(true).Write(Vector3{});
    out.F32(node.Number("fps", 30)).Write(node.Vector("size", {1, 1, 1}));
    WriteColorTable(out, node);
}

void WriteDecal(ByteWriter& out, const Node& node)
{
    out.Write(Pair(node, "size", 1)).Write(Pair(node, "grow")).Write(Pair(node, "grow-more"));
    out.U8(true).F32(node.Number("lift", 0.1f));
    WriteColorTable(out, node);
}

void WriteLightning(ByteWriter& out, const Node& node)
{
    WriteBox(out, node.Vector("from", {}), node.Vector("box", {}));
    // The far end is a box without size, so it is one fixed point, while `box` widens only the
    // near end.
    WriteBox(out, node.Vector("to", {}), {});
    const Vector2 bends = Pair(node, "bends", 8);
    // The pair is written with its second number first, the reverse of the outline.
    out.I32(ToInt(bends.y)).I32(ToInt(bends.x)).F32(node.Number("travel", 0)).U8(true).U8(false);
    // The outline gives the full size, and the record takes half of it.
    out.F32(node.Number("jitter", 0)).Write(Pair(node, "size", 1) * 0.5f).F32(node.Number("every", 0));
    WriteColorTable(out, node);
}

void WriteMesh(ByteWriter& out, const Node& node)
{
    out.FixedText(node.Argument(0), kNameField).Write(node.Vector("grow", {})).Write(Vector3{});
    out.F32(node.Number("fps", 30)).Write(node.Vector("size", {1, 1, 1}));
    WriteColorTable(out, node);
    out.Write(Angles(node, "turn"));
}

// What WriteSlot needs to know of a kind: the numbers that go into the common part of the record,
// and the function that writes the rest.
struct Kind
{
    uint8_t code;
    uint8_t version;
    bool textured;  // else its argument names geometry, which has its own texture
    void (*write)(ByteWriter&, const Node&);
};

// A new kind of part needs a row here and a writer. The code must not be 0, because BuildBundle
// marks an empty slot with that.
const std::map<std::string_view, Kind> kKinds = {
    {"particles", {1, 6, true, WriteParticles}}, {"billboard", {2, 6, true, WriteBillboard}},
    {"model", {3, 6, false, WriteModel}},        {"decal", {4, 2, true, WriteDecal}},
    {"lightning", {5, 2, true, WriteLightning}}, {"mesh", {6, 1, false, WriteMesh}},
};

void WriteSlot(ByteWriter& out, const Node& node)
{
    // Checked ahead of at(), whose exception would not tell the place in the outline.
    if (!kKinds.contains(node.keyword))
        node.Fail("no such kind of part");
    const Kind& kind = kKinds.at(node.keyword);
    const Vector2 fade = Pair(node, "fade");
    // One adds the part's light to what lies behind it; InvSrcAlpha lets the part cover it.
    const gfx::Blend destBlend = node.Has("solid") ? gfx::Blend::InvSrcAlpha : gfx::Blend::One;

    // The common part has the same fields in the same order for every kind. The code stands in it
    // twice, once ahead of the start time and once behind the life.
    out.I32(kind.code).F32(node.Number("start", 0));
    out.U8(kind.version).U8(kCommonVersion).F32(node.Number("life", 0)).U8(kind.code);
    out.Write(node.Vector("move", {})).Write(node.Vector("accelerate", {})).Write(Angles(node, "spin"));
    out.U8(false).Write(node.Vector("at", {}));
    // A part with its own geometry gets 0 frames and an empty name, but the fields stay.
    out.I32(kind.textured ? node.Int("frames", 1) : 0).F32(node.Number("fps", 30));
    out.FixedText(kind.textured ? node.Argument(0) : "", kNameField);
    out.I32(static_cast<int32_t>(gfx::Blend::SrcAlpha)).I32(static_cast<int32_t>(destBlend));
    // The second number of `fade` goes first.
    out.F32(fade.y).F32(fade.x).U32(kTranslucent);
    out.U32(0).U32(0).U32(node.Has("on-ground")).U8(node.Has("loop"));
    kind.write(out, node);
}

void BuildBundle(const Build& build, const Node& node)
{
    // This must come before the padding is worked out below, where the unsigned difference would
    // wrap round.
    if (node.children.size() > kSlotCount)
        node.Fail("an effect has at most 16 parts");

    ByteWriter out;
    out.I32(kBundleVersion).F32(0).F32(0).U8(node.Has("scaled"));
    for (const Node& part : node.children)
        WriteSlot(out, part);
    // Each slot left over is a lone zero in place of a code: three parts leave 13 slots, or 52
    // bytes.
    out.Zeros((kSlotCount - node.children.size()) * sizeof(int32_t)).U8(node.Has("unturned"));
    build.Write(node.Argument(0), out.Data());
}
}  // namespace

void BuildEffects(const Build& build)
{
    for (const Node& node : ReadOutlines(build, ".effect"))
    {
        if (node.keyword == "effect")
            BuildBundle(build, node);
        else if (node.keyword == "shape")
            BuildEffectShape(build, node);
        else if (node.keyword == "morph")
            BuildEffectMesh(build, node);
        else
            node.Fail("a file holds only effects, shapes and morphs");
        // Comes after the build, when the writers have asked for the options that they know.
        node.RejectUnusedOptions();
    }
}
