/*
 * Loads and clears three key lists as one: after the name record come position, rotation and
 * scale, and the first list that fails stops the rest.
 */
#include "engine/core/J8AnimKeySet.h"

#include <algorithm>

void CJ8AnimKeySet::Release()
{
    m_position.Clear();
    m_rotation.Clear();
    m_scale.Clear();
    CJ8FileObject::Release();
}

bool CJ8AnimKeySet::Load(LoadContext& file)
{
    return CJ8FileObject::Load(file) && LoadLists(file);
}

bool CJ8AnimKeySet::LoadLists(ByteReader& in)
{
    return m_position.Load(in) && m_rotation.Load(in) && m_scale.Load(in);
}

float CJ8AnimKeySet::GetFrameCount() const
{
    return std::max({m_position.GetFrameCount(), m_rotation.GetFrameCount(), m_scale.GetFrameCount()});
}
