/*
 * Turns a progressive mesh into plain vertex and index lists at full detail, with a box around
 * them.
 */
#include "engine/fx/FXPMesh.h"

#include "base/Log.h"
#include "engine/core/ProgressiveMesh.h"

void FXPMesh::Release()
{
    m_vertices.clear();
    m_indices.clear();
    m_bounds = {};
    CJ8FileObject::Release();
}

bool FXPMesh::Load(LoadContext& file)
{
    ProgressiveMesh mesh;
    if (!CJ8FileObject::Load(file) || !mesh.Read(file))
        return false;

    m_vertices.clear();
    // Normals are dropped and each vertex starts out white, since the drawn vertex type holds a
    // colour instead.
    for (const gfx::NormalUvVertex& vertex : mesh.Vertices())
        m_vertices.push_back({vertex.position, kWhite, vertex.uv});
    m_indices = mesh.BuildFullIndices();
    m_bounds = BoundingBox::Around(m_vertices);
    return true;
}

bool FXPMesh::Save(ByteWriter&)
{
    WriteLog("이거 호출하면 빈파일이 생성됨..");
    return false;
}
