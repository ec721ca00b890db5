#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8Transform.h"

class J8VMesh;

// A placed object that the mouse can hit and that others can collide with.
class CJ8TransformCollision : public CJ8Transform
{
public:
    static constexpr int kMissed = -1;

    CJ8TransformCollision() { AddType(ObjectType::TransformCollision); }

    void Release() override;
    // Leaves the box to CalcBoundingBox.
    bool Load(LoadContext& file) override;
    // The copy shares the meshes. It keeps its own collision mesh when this object has none.
    bool CopyTo(CJ8Transform& target) const override;

    virtual void CalcBoundingBox();
    // 0 when the ray through the pixel hits the collision mesh, else kMissed. The hit is the first in the
    // mesh, not the nearest, and is in world space.
    virtual int Pick(bool skipBoxTest, int x, int y, Vector3* hit = nullptr, Vector3* normal = nullptr);

    // Both in the object's own space.
    const BoundingBox& GetBox() const { return m_box; }
    float GetRadius() const { return m_radius; }

    const ResourceRef<J8VMesh>& GetCollisionMesh() const { return m_collisionMesh; }

protected:
    BoundingBox m_box;
    float m_radius = 0;
    ResourceRef<J8VMesh> m_collisionMesh;
    ResourceRef<J8VMesh> m_secondMesh;
};
