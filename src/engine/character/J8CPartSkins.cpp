/*
 * Reads a part's skins, one per level of detail, from a single file in order of level. Loading is
 * all or nothing, and a lookup gives a skin for whatever level is asked.
 */
#include "engine/character/J8CPartSkins.h"

#include "base/Log.h"

#include <algorithm>

void CJ8CPartSkins::Release()
{
    ReleaseSkins();
    CJ8FileObject::Release();
}

void CJ8CPartSkins::ReleaseSkins()
{
    for (CJ8Skin& skin : m_skins)
        skin.Release();
}

bool CJ8CPartSkins::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    for (int level = 0; level < kLevelCount; ++level)
    {
        if (!m_skins[level].Load(file))
        {
            // Drops the levels read before the failing one as well.
            ReleaseSkins();
            WriteLog("PartSkins load failed : {}    {}", GetFileName(), level);
            return false;
        }
    }
    return true;
}

CJ8Skin& CJ8CPartSkins::GetSkin(int level)
{
    // Level 7, or an empty level 2, gives level 0, which may itself be empty.
    const bool exists = level >= 0 && level < kLevelCount && m_skins[level].GetVertexCount() > 0;
    return m_skins[exists ? level : 0];
}

size_t CJ8CPartSkins::GetRequiredJointCount() const
{
    size_t count = 0;
    for (const CJ8Skin& skin : m_skins)
        count = std::max(count, skin.GetRequiredJointCount());
    return count;
}
