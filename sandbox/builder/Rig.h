#pragma once

#include "base/ByteWriter.h"
#include "sandbox/builder/Outline.h"

// A skeleton with its mounts and clips. The clips lie one after another in the joints' keys; frame 0 is
// the pose in which the skins are modelled.
class Rig
{
public:
    explicit Rig(const Node& source);

    // Fails `user` when there is no such joint.
    int JointIndex(std::string_view name, const Node& user) const;

    // The last joint gets motionless children until there are `jointCount` joints.
    Bytes JointFile(int jointCount) const;
    // From the `play` lines below `list`.
    Bytes ClipFile(const Node& list) const;
    // The effects that clips start.
    bool HasEffects() const { return !m_effects.empty(); }
    Bytes EffectFile() const;
    // The throw weapons and the mount table of a character file.
    void WriteMounts(ByteWriter& out) const;

private:
    // Each joint's turn in degrees, and last the root's shift.
    using Pose = std::vector<Vector3>;

    struct Joint
    {
        std::string name;
        Vector3 position;  // in the model
        Vector3 offset;    // from the parent
        int childCount = 0;
        std::vector<Quaternion> keys{Quaternion{}};
    };

    struct Mount
    {
        std::string name;
        int joint;
        Vector3 offset;
        Quaternion rotation;
    };

    struct Effect
    {
        std::string file;
        int joint;
    };

    void AddJoint(const Node& node, Vector3 parentPosition);
    void AddMount(const Node& node);
    void AddClip(const Node& node);
    void AddFrame(const Pose& pose);
    Pose ReadPose(const Node& node) const;
    Pose MirroredPose(const Pose& pose, const Node& user) const;
    int MountIndex(std::string_view name) const;

    std::vector<Joint> m_joints;
    std::vector<Vector3> m_rootPositions;
    std::vector<Mount> m_mounts;
    std::vector<Effect> m_effects;
    std::map<std::string, Pose> m_poses;
    std::map<std::string, Bytes> m_clipRecords;
};
