/*
 * Loads a tree of joints and works out each one's matrix from animation keys. ApplyKeys puts a
 * frame's values into the joint, and ReCalcMatrix then joins them with the parent's matrix, so a
 * parent must be posed before its children. Tick poses a whole subtree from the top down,
 * PoseFromRoot only the line from the root to one joint, and BlendFrames mixes two frames for a
 * single joint. Parents own their children; the link upwards is a plain pointer.
 */
#include "engine/character/J8Joint.h"

#include "base/Log.h"
#include "engine/core/J8AnimKeySet.h"

#include <algorithm>

namespace
{
// Every walk over the tree recurses, so a file may not make it as deep as it likes.
constexpr int kMaxDepth = 256;
constexpr size_t kSmallestRecord = 56;
constexpr float kMaxScale = 15;

// Weight 1 gives frameA and 0 gives frameB, so 0.25 is a quarter of A. Unless both frames yield a
// value, out keeps what it had.
void Blend(const CJ8AnimKey& keys, float frameA, float frameB, float weightA, Vector3& out)
{
    Vector3 a;
    Vector3 b;
    if (keys.GetVector(frameA, a) && keys.GetVector(frameB, b))
        out = Lerp(b, a, weightA);
}

void Blend(const CJ8AnimKey& keys, float frameA, float frameB, float weightA, Quaternion& out)
{
    Quaternion a;
    Quaternion b;
    if (keys.GetValueAt(frameA, a) && keys.GetValueAt(frameB, b))
        out = Quaternion::Slerp(a, b, 1 - weightA);
}
}  // namespace

void CJ8Joint::Release()
{
    m_extraRotation = {};
    m_extraRotationKeys.Clear();
    m_children.clear();
    m_parent = nullptr;
    CJ8Transform::Release();
}

bool CJ8Joint::Load(LoadContext& file)
{
    m_children.clear();
    return LoadTree(file, 0);
}

bool CJ8Joint::LoadTree(LoadContext& file, int depth)
{
    if (depth > kMaxDepth || !LoadWithInlineKeys(file) || !m_extraRotationKeys.Load(file))
        return false;

    const size_t childCount = file.ReadCount(kSmallestRecord);
    for (size_t i = 0; i < childCount; ++i)
    {
        // AddChild appends, so back() is this new joint. Its whole subtree is read before the next
        // sibling, which is the order FindByIndex counts in.
        AddChild(std::make_unique<CJ8Joint>());
        if (!m_children.back()->LoadTree(file, depth + 1))
            return false;
    }
    return !file.Failed();
}

void CJ8Joint::Tick(float frame)
{
    Pose(frame);
    for (const auto& child : m_children)
        child->Tick(frame);
}

bool CJ8Joint::ApplyKeys(float frame)
{
    // Called first and its result kept, so that neither set of keys can stop the other from being
    // applied.
    const bool keyed = CJ8Transform::ApplyKeys(frame);
    return m_extraRotationKeys.GetValueAt(frame, m_extraRotation) || keyed;
}

void CJ8Joint::ReCalcMatrix()
{
    constexpr Vector3 kUnscaled{1, 1, 1};
    // Files rely on a wild scale counting as none.
    if (std::max({std::abs(m_scale.x), std::abs(m_scale.y), std::abs(m_scale.z)}) > kMaxScale)
        m_scale = kUnscaled;

    Matrix44 local =
        Matrix44::Rotation(m_extraRotationKeys.IsEmpty() ? m_rotation : m_rotation * m_extraRotation);
    if (m_scale != kUnscaled)
        local *= Matrix44::Scaling(m_scale);
    // Set after the scaling, which would otherwise multiply the position too: 10 under a scale of
    // 2 would become 20.
    local.SetPos(m_position);
    m_matrix = m_parent ? local * m_parent->m_matrix : local;
}

void CJ8Joint::Pose(float frame)
{
    ApplyKeys(frame);
    ReCalcMatrix();
}

void CJ8Joint::BlendFrames(float frameA, float frameB, float weightA)
{
    if (m_keySet)
    {
        Blend(m_keySet->PositionKeys(), frameA, frameB, weightA, m_position);
        Blend(m_keySet->RotationKeys(), frameA, frameB, weightA, m_rotation);
        Blend(m_keySet->ScaleKeys(), frameA, frameB, weightA, m_scale);
    }
    Blend(m_extraRotationKeys, frameA, frameB, weightA, m_extraRotation);
    ReCalcMatrix();
}

void CJ8Joint::PoseFromRoot(float frame)
{
    if (m_parent)
        m_parent->PoseFromRoot(frame);
    Pose(frame);
}

void CJ8Joint::AddChild(std::unique_ptr<CJ8Joint> child)
{
    if (!child)
        return WriteLog("Child joint pointer is NULL!");

    child->m_parent = this;
    m_children.push_back(std::move(child));
}

int CJ8Joint::CountJoints() const
{
    int count = 1;
    for (const auto& child : m_children)
        count += child->CountJoints();
    return count;
}

CJ8Joint* CJ8Joint::FindByIndex(int index)
{
    if (index <= 0)
        return index == 0 ? this : nullptr;

    --index;
    // Whole subtrees are stepped over by their size. If the first child heads 3 joints, index 4 is
    // 3 here, then 0 after that child, which makes it the second child itself.
    for (const auto& child : m_children)
    {
        const int count = child->CountJoints();
        if (index < count)
            return child->FindByIndex(index);
        index -= count;
    }
    return nullptr;
}

void CJ8Joint::ListJoints(std::vector<CJ8Joint*>& joints)
{
    joints.push_back(this);
    for (const auto& child : m_children)
        child->ListJoints(joints);
}
