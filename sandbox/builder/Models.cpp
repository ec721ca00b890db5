// Builds sandbox/content/models/*.model into characters, their parts and plugs, and props.

#include "sandbox/builder/Rig.h"
#include "sandbox/builder/Solids.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kNone = -1;

// An empty name stays an empty path instead of becoming a path with nothing but an extension. For
// "hero" and "j8chr" the result is Character\Chr\hero.j8chr.
std::string CharacterFile(std::string_view name, std::string_view extension)
{
    return name.empty() ? "" : fmt::format("Character\\Chr\\{}.{}", name, extension);
}

// What the clips of a rig start.
std::string EffectFile(std::string_view rig)
{
    return CharacterFile(rig, "j8FXPlug");
}

// The second argument of a part or plug is its texture, and a node without it fails.
std::string CharacterTexture(const Node& node)
{
    return fmt::format("Character\\Txtr\\{}.dxt", node.Argument(1));
}

std::string PropFile(std::string_view name, std::string_view extension)
{
    return fmt::format("world\\Obj\\{}.{}", name, extension);
}

int32_t CountOf(const auto& items)
{
    return static_cast<int32_t>(items.size());
}

// Writes a name, a default position and rotation, and one scale for all three axes. It returns the
// writer so that callers can go on with the fields that follow.
ByteWriter& WriteTransform(ByteWriter& out, std::string_view name, float scale = 1)
{
    out.Text32(name).Write(Vector3{}).Write(Quaternion{}).Write(Vector3{scale, scale, scale});
    return out.Text32("");  // no key set
}

// Character parts, plugs and the meshes of props share this block, so its layout cannot change for
// one of them alone. The outline decides just the sway and unlit bits; the rest is constant.
ByteWriter& WriteDrawState(ByteWriter& out, const Node& node)
{
    constexpr uint32_t kSway = 0x20;
    constexpr uint32_t kNoLighting = 0x40;
    constexpr int32_t kModulateDiffuseAndTexture[] = {4, 0, 2};
    constexpr int32_t kBlendByAlpha[] = {5, 6};
    constexpr ColorF kDiffuse{1, 1, 1, 1};
    constexpr ColorF kAmbient{0.8f, 0.8f, 0.8f, 1};
    constexpr ColorF kDark{0, 0, 0, 1};
    out.Write(kDiffuse).Write(kAmbient).Write(kDark).Write(kDark).F32(0).Array(kModulateDiffuseAndTexture);
    return out.U32((node.Has("sway") ? kSway : 0) | (node.Has("unlit") ? kNoLighting : 0))
        .Array(kBlendByAlpha);
}

// A progressive mesh without splits, whose one level holds at any distance.
Bytes RigidMeshFile(const Node& node)
{
    const SolidMesh mesh(node);
    ByteWriter out;
    out.Text32("").I32(0).I32(0);
    // Without splits the base mesh is the whole mesh, so the same two counts are written twice.
    for (int wholeThenBase = 0; wholeThenBase < 2; ++wholeThenBase)
        out.I32(CountOf(mesh.vertices)).I32(CountOf(mesh.indices));
    for (const SolidMesh::Vertex& vertex : mesh.vertices)
        out.Write(vertex.position).Write(vertex.normal).Write(vertex.uv);
    // After the indices comes a single level: its distance is the largest float, and it uses all
    // the vertices.
    out.Array(mesh.indices).I32(1).F32(std::numeric_limits<float>::max()).I32(CountOf(mesh.vertices));
    return out.Data();
}

// Takes the same solids as a visible mesh but keeps positions and indices alone.
Bytes CollisionMeshFile(const Node& node)
{
    const SolidMesh mesh(node);
    ByteWriter out;
    out.Text32("").I32(CountOf(mesh.vertices));
    for (const SolidMesh::Vertex& vertex : mesh.vertices)
        out.Write(vertex.position);
    return out.I32(CountOf(mesh.indices)).Array(mesh.indices).Data();
}

// Writes one level of detail. Positions and normals are interleaved, the texture coordinates
// follow as a run of their own, then the indices, and last the joints and weights of the vertices
// in the same order as before.
void WriteSkin(ByteWriter& out, const Node& node, SolidMesh::Detail detail, const Rig& rig)
{
    const SolidMesh mesh(node, detail);
    out.Text32("").I32(CountOf(mesh.vertices)).I32(CountOf(mesh.indices));
    for (const SolidMesh::Vertex& vertex : mesh.vertices)
        out.Write(vertex.position).Write(vertex.normal);
    for (const SolidMesh::Vertex& vertex : mesh.vertices)
        out.Write(vertex.uv);
    out.Array(mesh.indices);
    for (const SolidMesh::Vertex& vertex : mesh.vertices)
    {
        // A vertex without a joint would have nothing to move it, so the part is refused.
        if (vertex.joints.empty())
            node.Fail("every solid of a part follows a joint");
        out.I32(CountOf(vertex.joints));
        for (const std::string& joint : vertex.joints)
            out.I32(rig.JointIndex(joint, node));
        // The second weight is not stored but derived, so that a pair adds up to 1: 0.7 for the
        // first joint leaves 0.3 for the second.
        out.F32(vertex.weight);
        if (vertex.joints.size() > 1)
            out.F32(1 - vertex.weight);
    }
}

// Writes one model node after another and remembers the rigs it has met. Clips, parts and
// characters look their rig up by name, so a rig has to pass through Write before anything that
// refers to it.
class ModelWriter
{
public:
    explicit ModelWriter(const Build& build) : m_build(build) {}

    void Write(const Node& node)
    {
        // The keyword selects the member function; a new kind of model needs an entry here.
        static const std::map<std::string_view, void (ModelWriter::*)(const Node&)> kWriters = {
            {"rig", &ModelWriter::WriteRig},
            {"clips", &ModelWriter::WriteClips},
            {"part", &ModelWriter::WritePart},
            {"plug", &ModelWriter::WritePlug},
            {"character", &ModelWriter::WriteCharacter},
            {"prop", &ModelWriter::WriteProp},
        };
        if (!kWriters.contains(node.keyword))
            node.Fail("this is no kind of model");
        (this->*kWriters.at(node.keyword))(node);
        // The getters note which options were read, so this can only follow the writer. The node's
        // files have been handed to the build by then.
        node.RejectUnusedOptions();
    }

private:
    // The result refers into m_rigs. It stays valid while more rigs are added, because a map does
    // not move its elements.
    const Rig& RigOf(const Node& node) const
    {
        const auto found = m_rigs.find(node.Text("rig"));
        if (found == m_rigs.end())
            node.Fail("rig= names no rig");
        return found->second;
    }

    void WriteRig(const Node& node)
    {
        // The rig is kept for the nodes that follow, and its own files are made from the kept one.
        const Rig& rig = m_rigs.emplace(node.Argument(0), node).first->second;
        m_build.Write(CharacterFile(node.Argument(0), "j8Joint"), rig.JointFile(0));
        // WriteCharacter names this file under the same condition; if the two tests differed, a
        // character could name a file that was not written.
        if (rig.HasEffects())
            m_build.Write(EffectFile(node.Argument(0)), rig.EffectFile());
    }

    // Clips are filed under their own name. A character without clips= looks for clips named like
    // its rig, so that name serves as the default set.
    void WriteClips(const Node& node)
    {
        m_build.Write(CharacterFile(node.Argument(0), "j8Anim"), RigOf(node).ClipFile(node));
    }

    // A part is a small file that names a texture and a skin. With like= it borrows the skin of
    // another part and writes none: a part "redcoat" with like=coat names
    // Character\Chr\coat.j8cskin. Such a part needs no solids or rig of its own.
    void WritePart(const Node& node)
    {
        const std::string& name = node.Argument(0);
        const std::string skinsFile = CharacterFile(node.Text("like", name), "j8cskin");
        if (!node.Has("like"))
        {
            ByteWriter skins;
            skins.Text32(name);
            WriteSkin(skins, node, SolidMesh::Detail::Near, RigOf(node));
            WriteSkin(skins, node, SolidMesh::Detail::Far, RigOf(node));
            // The skin file has four levels: the near and the far one above, and two empty ones
            // that are just a blank name and two zero counts.
            for (int unusedLevel = 0; unusedLevel < 2; ++unusedLevel)
                skins.Text32("").I32(0).I32(0);
            m_build.Write(skinsFile, skins.Data());
        }

        ByteWriter out;
        WriteDrawState(out.Text32(name).I32(0), node);
        out.Text32(CharacterTexture(node)).Text32(skinsFile).U8(false);  // no effects
        m_build.Write(CharacterFile(name, "j8cpart"), out.Data());
    }

    // A plug has a rigid mesh instead of a skin, so it asks for no rig. As with parts, like=
    // reuses the mesh file of another plug.
    void WritePlug(const Node& node)
    {
        constexpr int32_t kVersionWithTrailTexture = 0x30000;
        constexpr int32_t kNoSecondStage[] = {1, 1, 2, 0, 0, 0};
        constexpr int32_t kTrailSamples = 16;
        const std::string& name = node.Argument(0);
        const std::string meshFile = CharacterFile(node.Text("like", name), "j8pmesh");
        if (!node.Has("like"))
            m_build.Write(meshFile, RigidMeshFile(node));

        ByteWriter out;
        out.Text32(name).I32(kVersionWithTrailTexture).I32(node.Int("mount", 0)).Write(Vector3{});
        WriteDrawState(out, node).Array(kNoSecondStage);
        out.Text32(meshFile).Text32(CharacterTexture(node)).Text32("");
        // The sample count tells whether a trail follows: the colour, the two numbers and the text
        // after it are written only when it is not 0. A bare +trail has the value 1, which stands
        // for both numbers.
        out.I32(node.Has("trail") ? kTrailSamples : 0);
        if (node.Has("trail"))
            out.U32(node.GetColor("color", kWhite)).Array(node.Numbers("trail", 2)).Text32("");
        m_build.Write(CharacterFile(name, "j8cplug"), out.U8(false).Data());  // no effects
    }

    // Writes a count and then the paths. Split gives no pieces for an empty text, so an absent
    // list becomes a plain 0.
    static void WriteNames(ByteWriter& out, const std::vector<std::string>& names, std::string_view extension)
    {
        out.I32(CountOf(names));
        for (const std::string& name : names)
            out.Text32(CharacterFile(name, extension));
    }

    // On the chest, for a guild's costume.
    static void WriteEmblemPlace(ByteWriter& out, const Rig& rig, const Node& node)
    {
        constexpr int32_t kClothes = 0;
        constexpr int32_t kFollowsJoint = 0;
        constexpr float kSize = 0.17f;
        // Written as 1 or 0. After a 0 the record ends, and the rig is not searched for a chest.
        out.I32(node.Has("emblem"));
        if (!node.Has("emblem"))
            return;
        out.I32(kClothes).Text32("emblem").Write(Vector3{0, 1.3f, -0.1f});
        out.Write(Vector3{0, 0, -1}).Write(Vector3{0, 1, 0}).I32(kFollowsJoint);
        out.I32(rig.JointIndex("chest", node)).F32(kSize).F32(kSize).F32(kSize).U8(true);
    }

    // Ties the other files together: it names the joints, parts, plugs, clips and effects by path
    // and holds none of their contents. The names from parts= and plugs= are turned into paths
    // without a check that those models exist.
    void WriteCharacter(const Node& node)
    {
        constexpr int32_t kVersion = -6;
        constexpr int32_t kNoJointRanges[] = {kNone, kNone, kNone, kNone};
        constexpr int32_t kOwnerValues[4] = {};
        const std::string& name = node.Argument(0);
        const Rig& rig = RigOf(node);
        // With joints= the character gets a joint file under its own name, made with that number;
        // otherwise it shares the file that WriteRig wrote for the rig.
        const std::string jointFile = CharacterFile(node.Has("joints") ? name : node.Text("rig"), "j8Joint");
        if (node.Has("joints"))
            m_build.Write(jointFile, rig.JointFile(node.Int("joints", 0)));

        ByteWriter out;
        WriteTransform(out, name, node.Number("scale", 1)).Text32("").Text32("");  // no collision meshes
        out.I32(kVersion).Text32(jointFile).I32(false);  // parts and plugs are loaded
        WriteNames(out, Split(node.Text("parts"), ','), "j8cpart");
        WriteNames(out, Split(node.Text("plugs"), ','), "j8cplug");
        out.Text32(CharacterFile(node.Text("clips", node.Text("rig")), "j8Anim"));
        out.Array(kNoJointRanges).Array(kOwnerValues).Text32("");  // no lasting effects
        out.Text32(rig.HasEffects() ? EffectFile(node.Text("rig")) : "");
        rig.WriteMounts(out);
        WriteEmblemPlace(out, rig, node);
        m_build.Write(CharacterFile(name, "j8chr"), out.Data());
    }

    // A shape part, as a zone places it, and a shape of that one part.
    void WriteProp(const Node& node)
    {
        constexpr int32_t kZoneValues[5] = {};
        const std::string& name = node.Argument(0);
        std::string collisionFile;
        // The meshes collect in a buffer of their own, because their count goes before them and is
        // known only after the last child.
        ByteWriter meshes;
        int32_t meshCount = 0;
        for (const Node& child : node.children)
        {
            if (child.keyword == "collision")
            {
                // Without a collision child the path stays empty, and the part is written with the
                // empty path.
                collisionFile = PropFile(name, "j8vmesh");
                m_build.Write(collisionFile, CollisionMeshFile(child));
            }
            else if (child.keyword == "mesh")
                WriteSubMesh(meshes, child, PropFile(fmt::format("{}_{}", name, meshCount++), "j8pmesh"));
            else
                child.Fail("a prop holds meshes and a collision mesh");
        }

        ByteWriter part;
        WriteTransform(part, name).Text32(collisionFile).Text32("");
        part.I32(meshCount).Append(meshes.Data()).Array(kZoneValues);
        m_build.Write(PropFile(name, "j8spart"), part.Data());

        // The shape refers to the part by its path, so both must use the same name and extension.
        ByteWriter shape;
        WriteTransform(shape, name).I32(0).F32(0).F32(0).F32(0);  // it stands still
        shape.I32(1).Text32(PropFile(name, "j8spart"));
        shape.I32(0).I32(0).U8(false).I32(0);  // no clips, lights, effects or characters
        m_build.Write(PropFile(name, "j8shape"), shape.Data());
    }

    // Produces two things: the mesh goes to a file of its own, while its path, draw state and
    // texture are added to the caller's buffer.
    void WriteSubMesh(ByteWriter& out, const Node& node, const std::string& meshFile)
    {
        m_build.Write(meshFile, RigidMeshFile(node));
        WriteDrawState(out.Write(Vector3{}).Text32(meshFile), node);
        out.I32(1).F32(0).Text32(fmt::format("world\\Txtr\\{}.dxt", node.Argument(0)));
    }

    // Held by reference, so the build must outlive the writer.
    const Build& m_build;
    // By the rig's first argument, which is what rig= names.
    std::map<std::string, Rig> m_rigs;
};
}  // namespace

void BuildModels(const Build& build)
{
    // Rigs first, so that any file can use them.
    std::vector<Node> nodes = ReadOutlines(build, ".model");
    // The partition is stable, so the other models keep the order of the files and lines they came
    // from.
    std::stable_partition(nodes.begin(), nodes.end(), [](const Node& node) { return node.keyword == "rig"; });

    // One writer serves all the files; otherwise a rig from one file would be unknown in the next.
    ModelWriter writer(build);
    for (const Node& node : nodes)
        writer.Write(node);
}
