/*
 * Reads a skeleton with its mounts, effects, poses and clips from an outline, and turns it into
 * binary files. The constructor does all the reading, joints first, because the other lines look
 * them up by name; a pose must also stand before the lines that use it. Clips are sampled one
 * after another onto one shared timeline, made of the joints' rotation keys and the root
 * positions. JointFile writes that timeline, while a clip's record holds only its place on it.
 * ClipFile then puts the records in numbered order.
 */
#include "sandbox/builder/Rig.h"

#include "sandbox/builder/Solids.h"

#include <fmt/format.h>

namespace
{
constexpr float kFramesPerSecond = 30;
constexpr int32_t kNone = -1;

// The values go into the file as they are, so the order matters.
enum class KeyKind : int32_t
{
    Vector,
    Rotation,
};

enum class MountEvent : int32_t
{
    Draw = 2,
    Sheathe = 3,
};

struct PoseKey
{
    float frame;
    // A turn in degrees for each joint, in the order of m_joints, then the root's move as one more
    // entry at the end.
    std::vector<Vector3> pose;
};

// The slope of a curve at a key. It is level where the curve turns, so that no joint swings past a key.
float Slope(float before, float at, float after, float span)
{
    // For 0, 10, 30 over a span of 20 the slope is 1.5. For 0, 10, 5 the differences have opposite
    // signs, so it is 0; an equal neighbour gives 0 too.
    return (at - before) * (after - at) > 0 ? (after - before) / span : 0;
}

// A smooth way between keys 1 and 2 of four.
std::vector<Vector3> Interpolate(const PoseKey* keys, float frame)
{
    // Never 0, since AddClip makes the keys' frames rise.
    const float span = keys[2].frame - keys[1].frame;
    const float t = (frame - keys[1].frame) / span;
    std::vector<Vector3> pose(keys->pose.size());
    for (size_t i = 0; i < pose.size(); ++i)
    {
        for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
        {
            const float from = keys[1].pose[i].*axis;
            const float to = keys[2].pose[i].*axis;
            // Where AddOuterKeys merely repeated an end key, one difference is 0, so a clip that
            // does not loop starts and ends level.
            const float leaving = Slope(keys[0].pose[i].*axis, from, to, keys[2].frame - keys[0].frame);
            const float arriving = Slope(from, to, keys[3].pose[i].*axis, keys[3].frame - keys[1].frame);
            // A cubic Hermite curve: the first part eases from one key to the other, the second
            // bends it to the two slopes and vanishes at both ends. So t = 0 gives exactly from,
            // and t = 1 exactly to.
            pose[i].*axis =
                Lerp(from, to, t * t * (3 - 2 * t)) + span * t * (1 - t) * (leaving * (1 - t) - arriving * t);
        }
    }
    return pose;
}

// Closes a loop, and gives the first and the last key the neighbours that Interpolate looks at.
void AddOuterKeys(std::vector<PoseKey>& keys, float loopLength)
{
    // Copied before the list changes, as growing it can move its elements.
    PoseKey before = keys.front();
    PoseKey after = keys.back();
    if (loopLength > 0)
    {
        // Keys at 0, 10, 20 with a loop of 30 become -10, 0, 10, 20, 30, 40, where 30 repeats the
        // pose of 0. With a single key, keys[1] is the copy just added.
        keys.push_back({loopLength, keys.front().pose});
        before = {after.frame - loopLength, after.pose};
        after = {keys[1].frame + loopLength, keys[1].pose};
    }
    keys.insert(keys.begin(), before);
    keys.push_back(after);
}

// What else plays with a clip, from a frame on.
struct Cue
{
    float frame = 0;
    int32_t id = kNone;
};

// The option's frame counts from the clip's start and is moved onto the shared timeline. Without
// the option the cue keeps frame 0 and the id kNone.
Cue ReadCue(const Node& clip, std::string_view option, float start)
{
    if (!clip.Has(option))
        return {};
    const std::vector<float> numbers = clip.Numbers(option, 2);
    return {start + numbers[0], static_cast<int32_t>(numbers[1])};
}

// The order of the writes is the file's layout. The start and end are frames of the shared
// timeline, both inclusive.
Bytes ClipRecord(const Node& clip, float start, float end)
{
    constexpr float kVersion = -5;
    constexpr size_t kCues = 4;  // of each kind, of which the sample uses one
    const Cue sound = ReadCue(clip, "sound", start);
    const Cue effect = ReadCue(clip, "effect", start);
    const auto writeFramePair = [&](ByteWriter& out, std::string_view option) {
        std::vector<float> frames = clip.Numbers(option);
        for (float& frame : frames)
            frame += frame != 0 ? start : 0;  // 0 is none
        // Fills up with 0, or none. For a clip that starts at 100, the single number 5 becomes 105
        // and 0.
        frames.resize(2);
        out.Array(frames);
    };

    ByteWriter out;
    out.F32(kVersion).F32(clip.Number("hold", 0)).F32(start).F32(end).F32(kFramesPerSecond);
    writeFramePair(out, "trail");
    // The frames not named here are 0, and their ids below are kNone.
    out.Array(std::array<float, kCues>{sound.frame});
    out.F32(clip.Number("blend", 0.1f)).I32(clip.Has("loop"));
    writeFramePair(out, "events");
    out.I32(0).Text32(clip.Argument(0));  // no speed segments
    out.Array(std::array<float, kCues>{effect.frame});
    for (const int32_t id : {effect.id, sound.id})
        out.I32(id).I32(kNone).I32(kNone).I32(kNone);

    // This count must match the number of entries that the loop below writes.
    out.I32(clip.Has("draw") + clip.Has("sheathe"));
    for (const auto& event : {std::pair{"draw", MountEvent::Draw}, std::pair{"sheathe", MountEvent::Sheathe}})
    {
        if (clip.Has(event.first))
            out.F32(start + clip.Number(event.first, 0)).Write(event.second).I32(0).I32(0);
    }
    return out.Data();
}

// The kind must fit the Key type, as nothing here checks one against the other.
template <class Key>
void WriteKeyList(ByteWriter& out, KeyKind kind, const std::vector<Key>& keys)
{
    out.I32(static_cast<int32_t>(keys.size())).Write(kind).F32(kFramesPerSecond).Array(keys);
}

// The last number tells whether key lists follow, so the caller must write them exactly when
// hasKeys is true.
ByteWriter& WriteJointHead(ByteWriter& out, std::string_view name, const Vector3& offset, bool hasKeys)
{
    return out.Text32(name).Write(offset).Write(Quaternion{}).Write(Vector3{1, 1, 1}).I32(hasKeys);
}
}  // namespace

Rig::Rig(const Node& source)
{
    if (source.children.empty() || source.children.front().keyword != "joint")
        source.Fail("a rig starts with its root joint");
    AddJoint(source.children.front(), {});
    // Frame 0 of the timeline is the root at rest, so the first clip starts at frame 1.
    m_rootPositions.push_back(m_joints.front().position);

    for (auto node = source.children.begin() + 1; node != source.children.end(); ++node)
    {
        if (node->keyword == "mount")
            AddMount(*node);
        else if (node->keyword == "effect")
            m_effects.push_back({node->Argument(0), JointIndex(node->Argument(1), *node)});
        else if (node->keyword == "pose")
            m_poses[node->Argument(0)] = ReadPose(*node);
        else if (node->keyword == "clip")
            AddClip(*node);
        else
            node->Fail("mounts, effects, poses and clips follow the root joint");
    }
}

// The index is also the joint's place in the file that JointFile writes. If a name occurs twice,
// the first joint is found.
int Rig::JointIndex(std::string_view name, const Node& user) const
{
    for (size_t i = 0; i < m_joints.size(); ++i)
    {
        if (m_joints[i].name == name)
            return static_cast<int>(i);
    }
    user.Fail(fmt::format("there is no joint \"{}\"", name));
}

// A missing mount is no failure here; WriteMounts writes it as kNone.
int Rig::MountIndex(std::string_view name) const
{
    const auto found = std::find_if(m_mounts.begin(), m_mounts.end(),
                                    [&](const Mount& mount) { return mount.name == name; });
    return found == m_mounts.end() ? kNone : static_cast<int>(found - m_mounts.begin());
}

// Adds a parent right before its children, depth first. JointFile writes the same order, with
// child counts that tell the tree.
void Rig::AddJoint(const Node& node, Vector3 parentPosition)
{
    // The source gives positions in the space of the whole rig, the file needs them from the
    // parent: 14 under a parent at 10 becomes 4.
    const Vector3 position = node.Vector(1);
    m_joints.push_back(
        {node.Argument(0), position, position - parentPosition, static_cast<int>(node.children.size())});
    for (const Node& child : node.children)
        AddJoint(child, position);
}

void Rig::AddMount(const Node& node)
{
    const int joint = JointIndex(node.Argument(1), node);
    m_mounts.push_back({node.Argument(0), joint, node.Vector(2) - m_joints[joint].position,
                        RotationFromDegrees(node.Vector("turn", {}))});
}

// The arguments after the first name poses that add up; the line's own turns replace theirs.
Rig::Pose Rig::ReadPose(const Node& node) const
{
    // The extra entry at the end is the root's move.
    Pose pose(m_joints.size() + 1);
    for (size_t argument = 1; argument < node.arguments.size(); ++argument)
    {
        const auto base = m_poses.find(node.arguments[argument]);
        if (base == m_poses.end())
            node.Fail(fmt::format("there is no pose \"{}\"", node.arguments[argument]));
        // Adds entry by entry, the move included: turns of 10 and 20 degrees about an axis make
        // 30.
        std::transform(pose.begin(), pose.end(), base->second.begin(), pose.begin(), std::plus());
    }
    // Apart from mirror and move, an option's name is taken as a joint, so a misspelt one fails in
    // JointIndex.
    for (const auto& option : node.options)
    {
        if (option.first == "mirror")
            continue;
        std::vector<float> values = node.Numbers(option.first);
        // Numbers left out count as 0.
        values.resize(3);
        Vector3& target = option.first == "move" ? pose.back() : pose[JointIndex(option.first, node)];
        target = {values[0], values[1], values[2]};
    }
    // Mirrors last, so the line's own turns change sides as well.
    return node.Has("mirror") ? MirroredPose(pose, node) : pose;
}

Rig::Pose Rig::MirroredPose(const Pose& pose, const Node& user) const
{
    Pose mirrored;
    // Each joint takes the turn of its opposite, reflected across the plane x = 0: {10, 20, 30}
    // becomes {10, -20, -30}. The move below is a direction, not a turn, so there only x changes
    // its sign.
    for (const Joint& joint : m_joints)
        mirrored.push_back(pose[JointIndex(MirroredJoint(joint.name), user)].Modulate({1, -1, -1}));
    mirrored.push_back(pose.back().Modulate({-1, 1, 1}));
    return mirrored;
}

void Rig::AddClip(const Node& node)
{
    std::vector<PoseKey> keys;
    for (const Node& key : node.children)
    {
        const auto frame = static_cast<float>(key.Int(0));
        // Strictly rising frames keep the spans in Interpolate above 0.
        if (keys.empty() ? frame != 0 : frame <= keys.back().frame)
            key.Fail("the keys' frames rise from 0");
        keys.push_back({frame, ReadPose(key)});
    }
    const float loopLength = node.Number("loop", 0);
    // A loop can do with one key, since AddOuterKeys adds the closing one.
    if (keys.size() < (node.Has("loop") ? 1 : 2) || (node.Has("loop") && loopLength <= keys.back().frame))
        node.Fail("a clip needs two keys, or a loop that ends after its last key");
    AddOuterKeys(keys, loopLength);

    const auto start = static_cast<float>(m_rootPositions.size());
    // The very last key is only a neighbour for the slopes. This is the last one that is played,
    // which in a loop is the closing key.
    const PoseKey& last = keys[keys.size() - 2];
    size_t segment = 0;
    for (float frame = 0; frame <= last.frame; ++frame)
    {
        // One step is enough, as frames go up by one and keys are at least one apart. A frame
        // right on a key still belongs to the segment that ends there. Stopping at last.frame
        // keeps segment + 3 within the keys.
        segment += frame > keys[segment + 2].frame;
        AddFrame(Interpolate(&keys[segment], frame));
    }
    // A clip of 20 frames takes 21 samples: if it starts at 1 it ends at 21, and the next one
    // starts at 22.
    m_clipRecords[node.Argument(0)] = ClipRecord(node, start, start + last.frame);
}

// Every joint and the root get one entry per call, which keeps a frame number valid for all of
// them.
void Rig::AddFrame(const Pose& pose)
{
    for (size_t i = 0; i < m_joints.size(); ++i)
        m_joints[i].keys.push_back(RotationFromDegrees(pose[i]));
    m_rootPositions.push_back(m_joints.front().position + pose.back());
}

Bytes Rig::JointFile(int jointCount) const
{
    constexpr int32_t kNoKeys = 0;
    // Spare joints fill the file up to jointCount; a rig that already has as many gets none.
    const int spareCount = std::max(jointCount - static_cast<int>(m_joints.size()), 0);
    ByteWriter out;
    for (const Joint& joint : m_joints)
    {
        const bool isRoot = &joint == &m_joints.front();
        // The root always has keys, since its positions carry the move. Other joints that never
        // turn are written without any.
        const bool moves = isRoot || std::any_of(joint.keys.begin(), joint.keys.end(),
                                                 [](const Quaternion& key) { return key != Quaternion{}; });
        WriteJointHead(out, joint.name, joint.offset, moves);
        if (moves)
        {
            if (isRoot)
                WriteKeyList(out, KeyKind::Vector, m_rootPositions);
            else
                out.I32(kNoKeys);
            WriteKeyList(out, KeyKind::Rotation, joint.keys);
            out.I32(kNoKeys);  // scale
        }
        // Depth first, the last joint has no children of its own, so the spares that follow can
        // hang from it.
        out.I32(kNoKeys).I32(&joint == &m_joints.back() ? spareCount : joint.childCount);
    }
    for (int i = 0; i < spareCount; ++i)
        WriteJointHead(out, "spare", {}, false).I32(kNoKeys).I32(0);
    return out.Data();
}

// play CLIP,CLIP... NUMBER FIRST..LAST: a range takes the clips in turn, and a later line overrules.
Bytes Rig::ClipFile(const Node& list) const
{
    std::map<int, const Bytes*> records;
    for (const Node& play : list.children)
    {
        const std::vector<std::string> names = Split(play.Argument(0), ',');
        for (size_t argument = 1; argument < play.arguments.size(); ++argument)
        {
            // Only the first and last parts count, so a single number is a range of one.
            const std::vector<std::string> range = Split(play.arguments[argument], '.');
            const int first = ToInt(play.ParseNumber(range.at(0)));
            for (int number = first; number <= ToInt(play.ParseNumber(range.back())); ++number)
            {
                // Starts over when the names run out: A,B over 4..7 gives 4 and 6 to A, 5 and 7 to
                // B.
                const std::string& name = names.at((number - first) % names.size());
                if (!m_clipRecords.contains(name))
                    play.Fail(fmt::format("there is no clip \"{}\"", name));
                records[number] = &m_clipRecords.at(name);
            }
        }
    }

    ByteWriter out;
    out.I32(static_cast<int32_t>(records.size()));
    // The numbers must run from 0 without a gap, because the file gives only their count. With 0,
    // 1 and 3 the size is 3, and number 2 fails.
    for (int number = 0; number < static_cast<int>(records.size()); ++number)
    {
        if (!records.contains(number))
            list.Fail(fmt::format("nothing plays as clip {}", number));
        out.Append(*records.at(number));
    }
    return out.Data();
}

Bytes Rig::EffectFile() const
{
    constexpr uint8_t kFollowsJointAndOwner = 2 | 4;
    constexpr int8_t kVersion = 2;
    ByteWriter out;
    out.Text32("").I32(static_cast<int32_t>(m_effects.size()));
    for (const Effect& effect : m_effects)
    {
        // The joint is written as its index, so it relies on JointFile keeping the order of
        // m_joints.
        out.Text32("").Text32(effect.file).U16(static_cast<uint16_t>(effect.joint)).U8(kFollowsJointAndOwner);
        out.I8(kVersion).Write(Vector3{}).Write(Quaternion{}).I32(kNone);
    }
    return out.Data();
}

void Rig::WriteMounts(ByteWriter& out) const
{
    constexpr int kStances = 5;
    out.I32(static_cast<int32_t>(m_mounts.size()));
    for (const Mount& mount : m_mounts)
        out.I32(mount.joint).Write(mount.offset).Write(mount.rotation).Text32(mount.name);
    // All stances get the same five mounts, as indices into the list just written.
    for (int stance = 0; stance < kStances; ++stance)
    {
        out.I32(MountIndex("hand")).I32(MountIndex("back")).I32(kNone);
        out.I32(MountIndex("other_hand")).I32(MountIndex("other_back"));
    }
}
