/*
 * Gives a transform two shared meshes, the first of which serves for its bounds and for mouse
 * picking. Load fetches both by name, but the box and radius stay as they were until
 * CalcBoundingBox is called.
 */
#include "engine/character/J8TransformCollision.h"

#include "engine/core/CameraState.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8VMesh.h"

void CJ8TransformCollision::Release()
{
    m_box = {};
    m_radius = 0;
    m_collisionMesh.reset();
    m_secondMesh.reset();
    CJ8Transform::Release();
}

bool CJ8TransformCollision::Load(LoadContext& file)
{
    if (!CJ8Transform::Load(file))
        return false;

    for (ResourceRef<J8VMesh>* mesh : {&m_collisionMesh, &m_secondMesh})
    {
        // An empty name leaves that mesh as it was.
        if (const std::string name = file.ReadName(); !name.empty())
            *mesh = CJ8Mng<J8VMesh>::Of(GetResourceSet()).GetOrLoad(name, file.Option());
    }
    return !file.Failed();
}

bool CJ8TransformCollision::CopyTo(CJ8Transform& target) const
{
    if (auto* other = dynamic_cast<CJ8TransformCollision*>(&target))
    {
        if (m_collisionMesh)
            other->m_collisionMesh = m_collisionMesh;
        // Copied even when null, so the target can lose its second mesh here. A target of another
        // class gets only the base copy.
        other->m_secondMesh = m_secondMesh;
    }
    return CJ8Transform::CopyTo(target);
}

void CJ8TransformCollision::CalcBoundingBox()
{
    m_box = m_collisionMesh ? m_collisionMesh->CalcBounds() : BoundingBox{};
    m_radius = m_box.Radius();
}

int CJ8TransformCollision::Pick(bool, int x, int y, Vector3* hit, Vector3* normal)
{
    // The flag for the box test has no effect: the ray goes straight to the mesh.
    if (!m_collisionMesh)
        return kMissed;

    Vector3 origin;
    Vector3 direction;
    GetPickRay(x, y, origin, direction);
    return m_collisionMesh->Pick(m_matrix, origin, direction, hit, normal) ? 0 : kMissed;
}
