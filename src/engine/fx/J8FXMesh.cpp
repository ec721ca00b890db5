/*
 * Plays several vertex-animated sub-meshes as one, with a common frame and a common box for each
 * frame. A template comes from Load, and CreateInstance gives a part its own mesh with as many
 * sub-meshes but a single box. UpdateInstance then fills that instance from the template's current
 * frame, after which the instance can be drawn. The setters hand their value to each sub-mesh.
 */
#include "engine/fx/J8FXMesh.h"

namespace
{
constexpr size_t kSmallestSubMeshRecord = 28;
}

void CJ8FXMesh::Release()
{
    m_subMeshes.clear();
    m_bounds.clear();
}

bool CJ8FXMesh::Load(LoadContext& file)
{
    Release();

    const int32_t first = file.I32();  // a negative one is a version
    // A file that starts with -2 and then 30 has 30 frames, and so has one that starts with 30.
    const int32_t frameCount = first < 0 ? file.I32() : first;
    m_subMeshes.resize(file.Count32(kSmallestSubMeshRecord));
    for (vtxanimesh& subMesh : m_subMeshes)
    {
        subMesh.SetFileName(GetFileName());
        subMesh.SetResourceSet(GetResourceSet());
        // Leaving here keeps m_bounds empty, so a mesh that failed reports no frames.
        if (!subMesh.Load(file) || subMesh.GetFrameCount() == 0)
            return false;
    }

    // The stored boxes are not trusted.
    m_bounds.resize(file.CheckCount(frameCount, sizeof(BoundingBox)));
    file.Skip(m_bounds.size() * sizeof(BoundingBox));
    // Needs m_bounds at its full size, because the frame count is taken from it.
    ComputeBounds();
    return !file.Failed();
}

void CJ8FXMesh::ComputeBounds()
{
    constexpr Vector3 kFarAway{100000, 100000, 100000};
    for (int frame = 0; frame < GetFrameCount(); ++frame)
    {
        // Starts inside out, so the first real box replaces both corners. It stays so for a frame
        // in which no sub-mesh has a box.
        BoundingBox all{kFarAway, -kFarAway};
        for (const vtxanimesh& subMesh : m_subMeshes)
            if (const BoundingBox* box = subMesh.GetBounds(frame))
                all = {all.min.Min(box->min), all.max.Max(box->max)};
        m_bounds[frame] = all;
    }
}

CJ8FXMesh CJ8FXMesh::CreateInstance() const
{
    CJ8FXMesh instance;
    // One box means one frame, and m_frame stays 0, so GetCenter reads the box that UpdateInstance
    // stores.
    instance.m_bounds.resize(1);
    instance.m_subMeshes.reserve(m_subMeshes.size());
    for (const vtxanimesh& subMesh : m_subMeshes)
        instance.m_subMeshes.push_back(subMesh.CreateInstance());
    return instance;
}

BoundingBox CJ8FXMesh::CurrentBounds() const
{
    // A frame out of range gives a default box, which also covers an empty mesh.
    return m_frame >= 0 && m_frame < GetFrameCount() ? m_bounds[m_frame] : BoundingBox{};
}

Vector3 CJ8FXMesh::GetCenter() const
{
    return CurrentBounds().Center();
}

void CJ8FXMesh::SetFrameRGB(int frame, Color color)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.SetFrameRGB(frame, color);
}

void CJ8FXMesh::ApplyFrameColour(int frame)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.ApplyFrameColour(frame);
}

void CJ8FXMesh::SetTexture(const ResourceRef<J8Texture>& texture)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.SetTexture(texture);
}

void CJ8FXMesh::SetRenderSwitches(const FXRenderSwitches& switches)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.SetRenderSwitches(switches);
}

void CJ8FXMesh::SetGroundFollow(bool follow)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.SetGroundFollow(follow);
}

void CJ8FXMesh::SetFollowShapes(bool follow)
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.SetFollowShapes(follow);
}

bool CJ8FXMesh::UpdateInstance(const Matrix44& world, CJ8FXMesh& instance)
{
    if (instance.m_subMeshes.size() != m_subMeshes.size())
        return false;

    for (size_t i = 0; i < m_subMeshes.size(); ++i)
        if (!m_subMeshes[i].Prepare(world, m_frame, instance.m_subMeshes[i]))
            return false;

    // Only its centre is asked for, so two corners are enough.
    const BoundingBox box = CurrentBounds();
    // A rotation may leave min above max, but the midpoint of the two moved corners is still the
    // moved centre.
    instance.m_bounds.assign(1, {box.min * world, box.max * world});
    return true;
}

void CJ8FXMesh::Render()
{
    for (vtxanimesh& subMesh : m_subMeshes)
        subMesh.Draw();
}
