#pragma once

#include "engine/core/J8AnimKey.h"
#include "engine/core/J8Transform.h"

#include <memory>
#include <vector>

// A joint and the joints below it (".j8joint"). A tree is shared through CJ8Mng<CJ8Joint>, so its
// matrices hold only the pose that was asked for last: a character copies them out at once.
class CJ8Joint : public CJ8Transform
{
public:
    CJ8Joint() { AddType(ObjectType::Joint); }

    void Release() override;
    bool Load(LoadContext& file) override;

    // Poses this joint and all below it.
    void Tick(float frame) override;
    bool ApplyKeys(float frame) override;
    // Rotation, then scale, then position, then the parent's matrix, which must be current.
    void ReCalcMatrix() override;

    // These two pose this joint alone.
    void Pose(float frame);
    void BlendFrames(float frameA, float frameB, float weightA);
    // Poses this joint and those above it.
    void PoseFromRoot(float frame);

    void AddChild(std::unique_ptr<CJ8Joint> child);
    CJ8Joint* GetParent() const { return m_parent; }

    // Joints are numbered depth first, this one being 0.
    int CountJoints() const;
    CJ8Joint* FindByIndex(int index);
    void ListJoints(std::vector<CJ8Joint*>& joints);

private:
    bool LoadTree(LoadContext& file, int depth);

    Quaternion m_extraRotation;  // follows the joint's own, and counts only while it has keys
    CJ8AnimKey m_extraRotationKeys;
    CJ8Joint* m_parent = nullptr;
    std::vector<std::unique_ptr<CJ8Joint>> m_children;
};
