/*
 * Runs a character's frame: chooses its level of detail, steps the animation, poses the joints,
 * then moves the throw weapons, trails and effects that depend on the pose. The joint tree is
 * shared between characters, so each pose is copied from it into the character's own matrices at
 * once. A new skeleton first gets its inverse bind matrices and its box, and only then the
 * buffers, collision mesh and effects built on them.
 */
#include "engine/character/J8Chr.h"

#include "base/Log.h"
#include "base/Prefetch.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8Joint.h"
#include "engine/character/J8SkinDecal.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/character/Slots.h"
#include "engine/core/CameraState.h"
#include "engine/core/J8VMesh.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace
{
constexpr float kFarLevelDistance = 25;
constexpr float kLookAtHeight = 1.5f;
constexpr float kHeadHeight = 1.8f;
constexpr float kViewMargin = 2;

// The flesh around the joints.
constexpr float kSideMargin = 0.15f;
constexpr float kTopMargin = 0.25f;

// Keeps one joint with a wild position from swelling the measured box.
bool IsSensible(const Vector3& position)
{
    constexpr float kFarthest = 1'000'000;
    return position.IsNear({}, kFarthest);
}
}  // namespace

CJ8Chr::CJ8Chr()
{
    AddType(ObjectType::Character);
}

// Defined here because the header only declares the types that its unique pointers own, and
// deleting them needs the full definitions.
CJ8Chr::~CJ8Chr() = default;

void CJ8Chr::Tick(float frame)
{
    if (!m_rootJoint)
    {
        m_level = kCulled;
        return;
    }

    if (IsOutOfSight() || IsOutOfView(m_position, m_position))
        m_level = kCulled;
    else if (m_options.levelByDistance && m_position.Distance(g_CameraState.eye) > kFarLevelDistance)
        m_level = kFarLevel;
    else
        m_level = kNearLevel;

    // Frames advance even when culled, so a character that comes back into view is at the right
    // point of its clip.
    StepFrames(frame);
    if (m_level != kCulled)
        TickPose(frame);
    // After the pose, whose matrices it reads, and also when culled, so that a thrown weapon flies
    // on out of sight.
    TickThrowWeapons(frame);
    if (m_level != kCulled)
        TickTrailsAndEffects();
}

void CJ8Chr::Prefetch() const
{
    // This is the level last set, so when called ahead of Tick it skips a character that the
    // previous frame culled.
    if (m_level == kCulled)
        return;

    PrefetchElements(m_jointMatrices);
    ForEachFilled(m_parts, [](const CJ8CPart& part) { part.Prefetch(); });
    ForEachFilled(m_plugs, [](const CJ8CPlug& plug) { plug.Prefetch(); });
    ForEachFilled(m_throwWeapons, [](const CJ8ThrowWeapon& mount) { mount.Prefetch(); });
    PrefetchBytes(m_fxPlugs.get(), sizeof(CJ8FXPlugList));
    PrefetchBytes(m_actionEffects.get(), sizeof(CJ8FXPlugList));
}

void CJ8Chr::PrefetchLists() const
{
    PrefetchElements(m_parts);
    PrefetchElements(m_plugs);
    PrefetchElements(m_throwWeapons);
}

void CJ8Chr::TickAttached(float frame)
{
    // Set first, so that each early return leaves the character culled.
    m_level = kCulled;
    if (!m_rootJoint)
        return;
    if (!m_parent)
        WriteLog(" ^^");

    const Vector3 position = m_parent ? m_parent->GetPos() + m_position : m_position;
    const Vector3 scale = m_parent ? m_parent->GetScale().Modulate(m_scale) : m_scale;
    // With a radius of 1, a largest scale of 2 and a far distance of 100, the limit is 1 * 2 * 2 +
    // 100 = 104.
    const float sight = m_radius * std::max({scale.x, scale.y, scale.z}) * 2 + g_CameraState.farDistance;

    StepFrames(frame);
    if (position.Distance(g_CameraState.eye) > sight || IsOutOfView(m_position, position))
        return;

    m_level = m_position.Distance(g_CameraState.eye) > kFarLevelDistance ? kFarLevel : kNearLevel;
    TickPose(frame);
    TickTrailsAndEffects();
}

bool CJ8Chr::IsOutOfSight() const
{
    // These kinds are exempt from both distance limits, whatever the options say.
    if (std::count(kKindsSeenFromAfar.begin(), kKindsSeenFromAfar.end(), m_options.ownerKind) > 0)
        return false;

    const float distance = m_position.Distance(g_CameraState.lookAt - Vector3{0, kLookAtHeight, 0});
    // Checked first, so it wins over noDistanceCull when both are set.
    if (m_options.cullAtFarDistance)
        return distance > g_CameraState.farDistance;
    return !m_options.noDistanceCull && distance > g_CameraState.characterSight;
}

bool CJ8Chr::IsOutOfView(const Vector3& feet, const Vector3& headBase) const
{
    // Two spheres are tested, at the feet and at the head. Both must be outside, so a character
    // seen only in part is still drawn.
    const float radius = m_radius + kViewMargin;
    return g_CameraState.IsOutOfView(feet, radius) &&
           g_CameraState.IsOutOfView(headBase + Vector3{0, kHeadHeight, 0}, radius);
}

void CJ8Chr::StepFrames(float frame)
{
    // Kept before either path below moves the frame, so that the step just made can be told
    // afterwards.
    for (Layer& layer : m_layers)
        layer.state.previousFrame = layer.state.frame;

    if (frame == kAdvanceFrame)
        return AdvanceAnimation();
    // A given frame ends any blend of the primary layer, with both ends of the blend on that
    // frame.
    Primary().frame = Primary().blendFromFrame = frame;
    Primary().blendTime = 0;
}

void CJ8Chr::TickPose(float frame)
{
    if (frame == kAdvanceFrame)
        ComputePose();
    else
        PoseAt(frame);
}

// Showing a given frame, as each ghost of an afterimage does, takes no time: what flies stays where it is.
void CJ8Chr::TickThrowWeapons(float frame)
{
    for (const auto& weapon : m_throwWeapons)
    {
        // A weapon that is idle but not at rest still ticks for a given frame, with the joint
        // matrix just posed.
        const bool ticks = frame == kAdvanceFrame || weapon->GetState() == CJ8ThrowWeapon::State::Idle;
        if (ticks && !weapon->IsAtRest())
            TickThrowWeapon(*weapon);
    }
}

void CJ8Chr::TickThrowWeapon(CJ8ThrowWeapon& weapon) const
{
    // The joint matrix is null when the weapon's index lies outside the skeleton.
    weapon.Tick(&m_matrix, GetJointMatrix(weapon.GetJointIndex()));
}

void CJ8Chr::TickTrailsAndEffects()
{
    UpdateTrails();
    if (m_fxPlugs)
        m_fxPlugs->UpdateByCharacter(*this);
    ForEachFilled(m_parts, [this](CJ8CPart& part) { part.TickFXPlugs(*this); });
}

void CJ8Chr::ReCalcMatrix()
{
    // The base makes the matrix from this character's own transform, and the parent's is then
    // applied to it. The parent's matrix must already be current.
    CJ8Transform::ReCalcMatrix();
    if (m_parent)
        m_matrix *= m_parent->GetMatrix();
}

void CJ8Chr::JointSet(std::string_view fileName)
{
    if (m_rootJoint && m_rootJoint->GetFileName() == fileName)
        return;

    // If this gives null, the rebuild leaves empty joint lists and FinishSkeleton does nothing.
    m_rootJoint = CJ8Mng<CJ8Joint>::Of(GetResourceSet()).GetOrLoad(fileName);
    RebuildJointArrays();
}

void CJ8Chr::RebuildJointArrays()
{
    m_joints.clear();
    if (m_rootJoint)
        m_rootJoint->ListJoints(m_joints);
    m_jointMatrices.resize(m_joints.size());

    // Frame 0 serves as the bind pose, whose inverses skinning needs.
    PoseAt(0);
    // A new array each time, because copies of this character may still hold the old one.
    const auto inverses = std::make_shared<Matrix44[]>(m_joints.size());
    std::ranges::transform(m_jointMatrices, inverses.get(), &Matrix44::Inverse);
    m_inverseBindMatrices = inverses;

    // The box is measured at the start of the first clip and not in the bind pose. The frame is
    // then put back, so a rebuild does not disturb what is playing.
    const float frame = Primary().frame;
    if (const J8AnimClip* firstClip = GetAnimClip(0))
        Primary().frame = firstClip->startFrame;
    UpdateJoints();
    Primary().frame = frame;
    FinishSkeleton();
}

void CJ8Chr::CopySkeletonTo(CJ8Chr& target) const
{
    target.m_rootJoint = m_rootJoint;
    // These point into the tree that the root keeps alive, so both are handed over. They must be
    // set before CopyPoseTo, which leaves at once if the target has no joints.
    target.m_joints = m_joints;
    target.m_jointMatrices = m_jointMatrices;
    target.m_inverseBindMatrices = m_inverseBindMatrices;
    CopyPoseTo(target);
    target.FinishSkeleton();
}

void CJ8Chr::FinishSkeleton()
{
    if (!m_rootJoint)
        return;

    AllocTrailBuffers();
    // Uses the box as it stands, so UpdateJoints or CopyPoseTo must have run before.
    MakeCollisionBox();
    NewActionFXPlugList();
    RefreshFXPlugLists();
}

const Matrix44* CJ8Chr::GetJointMatrix(int index) const
{
    return HasIndex(m_jointMatrices, index) ? &m_jointMatrices[index] : nullptr;
}

CJ8Chr::JointInfo CJ8Chr::GetJointInfo(const Matrix44& world, int index) const
{
    if (index == 0 || !HasIndex(m_joints, index))
        return {};

    // From the character's space to the world: a joint at (0, 1, 0) of an unturned, unscaled
    // character at (5, 0, 0) ends up at (5, 1, 0).
    const Matrix44 matrix = m_jointMatrices[index] * world;
    return {matrix, matrix.GetPos(), m_joints[index]->GetRot(), true};
}

void CJ8Chr::PoseAt(float frame)
{
    for (size_t i = 0; i < m_joints.size(); ++i)
    {
        m_joints[i]->Pose(frame);
        // Copied at once, since the next character to pose the shared tree overwrites it.
        m_jointMatrices[i] = m_joints[i]->GetMatrix();
    }
}

void CJ8Chr::PoseJoints(const AnimState& state, int first, int last)
{
    for (int i = first; i <= last && HasIndex(m_joints, i); ++i)
    {
        // 0.1 elapsed of a blend time of 0.4 gives a weight of 0.25. A blend time of 0 takes the
        // other branch, which avoids dividing by it.
        if (state.blendTime > 0)
            m_joints[i]->BlendFrames(state.frame, state.blendFromFrame, state.blendElapsed / state.blendTime);
        else
            m_joints[i]->Pose(state.frame);
        m_jointMatrices[i] = m_joints[i]->GetMatrix();
    }
}

void CJ8Chr::ComputePose()
{
    // With no joints the last index is -1, and nothing is posed.
    if (!Secondary().clip)
        return PoseJoints(Primary(), 0, static_cast<int>(m_joints.size()) - 1);

    // The root follows the primary clip alone. The layers then pose their own ranges, and where
    // these overlap the secondary wins, being later. A joint in neither range keeps its last
    // matrix.
    PoseJoints(Primary(), 0, 0);
    for (const Layer& layer : m_layers)
    {
        if (layer.firstJoint > 0)
            PoseJoints(layer.state, layer.firstJoint, layer.lastJoint);
    }
}

void CJ8Chr::CopyPoseTo(CJ8Chr& target) const
{
    if (target.m_joints.empty())
        return;

    target.ApplyKeys(target.Primary().frame);
    for (int i = 0; HasIndex(m_joints, i) && HasIndex(target.m_joints, i); ++i)
    {
        const auto drives = [i](const Layer& layer) {
            return layer.firstJoint > 0 && layer.firstJoint <= i && i <= layer.lastJoint;
        };
        // Mirrors ComputePose: while the target plays a secondary clip, joints outside both ranges
        // keep the target's own matrices.
        if (i == 0 || !target.Secondary().clip ||
            std::any_of(target.m_layers.begin(), target.m_layers.end(), drives))
            target.m_jointMatrices[i] = m_jointMatrices[i];
    }

    target.m_box = m_box;
    target.m_radius = m_radius;
    target.m_extents = m_extents;
}

// Poses the shared tree alone: this character's own matrices stay as they are.
BoundingBox CJ8Chr::MeasureJoints()
{
    // Starts empty and not as a zero box, which would pull the origin into the measure.
    std::optional<BoundingBox> box;
    for (CJ8Joint* joint : m_joints)
    {
        joint->Pose(Primary().frame);
        const Vector3 position = joint->GetMatrix().GetPos();
        if (!IsSensible(position))
            continue;
        if (box)
            box->Include(position);
        else
            box = BoundingBox{position, position};
    }

    // With no usable joint this is a zero box plus the margins. The bottom gets none: joints from
    // y = 0 to 1.6 give a box from 0 to 1.85.
    const BoundingBox bare = box.value_or(BoundingBox{});
    return {bare.min - Vector3{kSideMargin, 0, kSideMargin},
            bare.max + Vector3{kSideMargin, kTopMargin, kSideMargin}};
}

void CJ8Chr::UpdateJoints()
{
    if (m_joints.empty())
        return;

    m_box = MeasureJoints();
    // Half the distance from the origin to the farther corner: with corners (-0.5, 0, -0.5) and
    // (0.5, 2, 0.5) that is about 1.06.
    m_radius = 0.5f * std::max(m_box.min.Magnitude(), m_box.max.Magnitude());

    // The box and m_radius stay unscaled; only the extents are scaled, widths included, by the
    // vertical scale.
    m_extents.height = m_box.max.y * m_scale.y;
    m_extents.radius = m_radius * m_scale.y;
    m_extents.horizontalRadius =
        0.5f * std::max(m_box.min.Flat().Magnitude(), m_box.max.Flat().Magnitude()) * m_scale.y;
}

void CJ8Chr::UpdateHeight()
{
    // Box and radius keep their earlier values, so the collision mesh still matches the box.
    if (!m_joints.empty())
        m_extents.height = MeasureHeight();
}

void CJ8Chr::RebuildCollisionBox()
{
    // Must come first, as the mesh is made from the box that this measures.
    UpdateJoints();
    MakeCollisionBox();
}

// Always a new mesh: the old one may be shared with the model that this character was copied from.
void CJ8Chr::MakeCollisionBox()
{
    m_collisionMesh = std::make_shared<J8VMesh>();
    m_collisionMesh->CreateCube(m_box.min, m_box.max);
}
