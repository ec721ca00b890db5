/*
 * Pairs a shared mesh with a level of its own, so that many instances can show one mesh at
 * different distances. Until Create succeeds, the other calls do nothing or return empty spans.
 */
#include "engine/core/J8PMeshInstance.h"

#include "engine/core/J8Mng.h"

void CJ8PMeshInstance::Release()
{
    m_mesh.reset();
    m_level = CJ8PMesh::kFullLevel;
    CJ8Object::Release();
}

bool CJ8PMeshInstance::Create(std::string_view fileName, uint32_t option)
{
    m_mesh = CJ8Mng<CJ8PMesh>::Of(GetResourceSet()).GetOrLoad(fileName, option);
    // A level chosen for the previous mesh may not exist in this one.
    m_level = CJ8PMesh::kFullLevel;
    return m_mesh != nullptr;
}

void CJ8PMeshInstance::SetDetailByDistance(float distance)
{
    if (m_mesh)
        m_level = m_mesh->LevelForDistance(distance);
}

std::span<const gfx::NormalUvVertex> CJ8PMeshInstance::Vertices() const
{
    return m_mesh ? m_mesh->Vertices() : std::span<const gfx::NormalUvVertex>();
}

std::span<const uint16_t> CJ8PMeshInstance::Indices() const
{
    return m_mesh ? m_mesh->Indices(m_level) : std::span<const uint16_t>();
}

void CJ8PMeshInstance::Draw() const
{
    if (m_mesh)
        m_mesh->Draw(m_level);
}
