#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"

#include <array>
#include <string>
#include <string_view>
#include <unordered_map>

// A cache of prototypes by file name, with one map for each resource set. Unlike a resource manager
// it keeps what it has loaded until it is emptied; callers usually copy the prototype.
template <class T>
class CResManager
{
public:
    // Makes and loads one prototype; null when that fails.
    using Loader = std::unique_ptr<T> (*)(std::string_view fileName, ResourceSet set);

    explicit CResManager(Loader loader = &LoadPrototype) : m_loader(loader) {}

    // Never loads: null when the file is not cached.
    ResourceRef<T> Find(std::string_view fileName, ResourceSet set = ResourceSet::Zone) const
    {
        const Map& map = m_maps[IndexOf(set)];
        const auto found = map.find(NormalizeFileName(fileName));
        return found == map.end() ? nullptr : found->second;
    }

    // Null when the file cannot be loaded, or is not cached and `lookupOnly` is set.
    ResourceRef<T> GetOrLoad(std::string_view fileName, ResourceSet set = ResourceSet::Zone,
                             bool lookupOnly = false)
    {
        ResourceRef<T> cached = Find(fileName, set);
        if (cached || lookupOnly || fileName.empty())
            return cached;
        return Add(fileName, m_loader(fileName, set), set);
    }

    ResourceRef<T> Get(std::string_view fileName, ResourceSet set = ResourceSet::Zone)
    {
        return GetOrLoad(fileName, set);
    }

    // Stores the object unless the name is taken, and returns what the cache then holds.
    ResourceRef<T> Add(std::string_view fileName, std::unique_ptr<T> object,
                       ResourceSet set = ResourceSet::Zone)
    {
        if (!object)
            return nullptr;
        Map& map = m_maps[IndexOf(set)];
        return map.try_emplace(NormalizeFileName(fileName), std::move(object)).first->second;
    }

    size_t GetCount(ResourceSet set) const { return m_maps[IndexOf(set)].size(); }

    void Release(ResourceSet set) { m_maps[IndexOf(set)].clear(); }

    void ReleaseAll()
    {
        Release(ResourceSet::Zone);
        Release(ResourceSet::Kept);
    }

private:
    using Map = std::unordered_map<std::string, ResourceRef<T>>;

    static size_t IndexOf(ResourceSet set) { return set == ResourceSet::Kept ? 1 : 0; }

    static std::unique_ptr<T> LoadPrototype(std::string_view fileName, ResourceSet set)
    {
        auto object = std::make_unique<T>();
        object->SetResourceSet(set);
        if (!object->LoadFromFile(fileName))
            return nullptr;
        return object;
    }

    std::array<Map, 2> m_maps;
    Loader m_loader;
};
