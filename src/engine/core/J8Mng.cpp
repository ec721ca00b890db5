/*
 * Shares resources through weak references, so a manager finds an object but does not keep it
 * alive. Each manager enters itself in one list, which lets the functions for a whole set work
 * without knowing the resource types. An expired entry stays in its map until it is cleaned up,
 * cleared or replaced.
 */
#include "engine/core/J8Mng.h"

#include "base/Log.h"

#include <algorithm>
#include <vector>

namespace
{
std::vector<CJ8MngBase*>& AllManagers()
{
    // Completed inside the first manager's constructor, so it outlives the static managers, whose
    // destructors still erase from it at exit.
    static std::vector<CJ8MngBase*> managers;
    return managers;
}

void DeleteAllOfSet(ResourceSet set)
{
    for (CJ8MngBase* manager : AllManagers())
    {
        if (manager->GetResourceSet() == set)
            manager->DeleteAll();
    }
}
}  // namespace

CJ8MngBase::CJ8MngBase(ResourceSet set) : m_set(set)
{
    AllManagers().push_back(this);
}

CJ8MngBase::~CJ8MngBase()
{
    std::erase(AllManagers(), this);
}

size_t CJ8MngBase::GetCount() const
{
    const auto isInUse = [](const auto& entry) { return !entry.second.expired(); };
    return static_cast<size_t>(std::count_if(m_resources.begin(), m_resources.end(), isInUse));
}

void CJ8MngBase::CleanUp()
{
    std::erase_if(m_resources, [](const auto& entry) { return entry.second.expired(); });
}

bool CJ8MngBase::SaveAll()
{
    bool savedAll = true;
    for (const auto& entry : m_resources)
    {
        // The lock keeps the object alive while it is written, and one failure does not stop the
        // rest.
        if (const ResourceRef<CJ8FileObject> resource = entry.second.lock())
            savedAll &= resource->SaveToFile();
    }
    return savedAll;
}

ResourceRef<CJ8FileObject> CJ8MngBase::Find(std::string_view fileName) const
{
    const auto found = m_resources.find(NormalizeFileName(fileName));
    // An expired entry yields null too, so GetOrLoad reads the file again.
    return found == m_resources.end() ? nullptr : found->second.lock();
}

bool CJ8MngBase::Add(const ResourceRef<CJ8FileObject>& object)
{
    if (!object || object->GetFileName().empty())
    {
        WriteLog("CJ8Mng::Add - only an object with a file name can be shared");
        return false;
    }
    // Replaces an entry of the same name; the older object lives on with its users.
    m_resources[object->GetFileName()] = object;
    return true;
}

void DeleteAllEngineResources()
{
    DeleteAllOfSet(ResourceSet::Zone);
}

void DeleteAllKeptResources()
{
    DeleteAllOfSet(ResourceSet::Kept);
}

void CleanUpResources()
{
    for (CJ8MngBase* manager : AllManagers())
        manager->CleanUp();
}
