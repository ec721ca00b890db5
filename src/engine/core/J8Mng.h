#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"

#include <string>
#include <string_view>
#include <unordered_map>

// The part of a resource manager that does not depend on the resource's type.
class CJ8MngBase
{
public:
    CJ8MngBase(const CJ8MngBase&) = delete;
    CJ8MngBase& operator=(const CJ8MngBase&) = delete;

    ResourceSet GetResourceSet() const { return m_set; }
    bool IsExist(std::string_view fileName) const { return Find(fileName) != nullptr; }
    size_t GetCount() const;

    // Forgets every resource, so that each is loaded afresh. One that is still in use goes when
    // its last user lets go.
    void DeleteAll() { m_resources.clear(); }
    // Drops the entries of resources that nobody uses any more.
    void CleanUp();
    // Writes every resource back to its file; false when any could not be written.
    bool SaveAll();

protected:
    explicit CJ8MngBase(ResourceSet set);
    ~CJ8MngBase();

    ResourceRef<CJ8FileObject> Find(std::string_view fileName) const;
    // Registers the object under its file name. False, with a log line, when there is no object or
    // it has no file name.
    bool Add(const ResourceRef<CJ8FileObject>& object);

private:
    std::unordered_map<std::string, std::weak_ptr<CJ8FileObject>> m_resources;
    ResourceSet m_set;
};

// Shares one loaded T among everyone who asks for the same file:
//
//     m_texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(name, file.Option());
template <class T>
class CJ8Mng final : public CJ8MngBase
{
public:
    // Every type has one manager for each set. They come into being on first use and are emptied
    // with all the others.
    static CJ8Mng& Of(ResourceSet set)
    {
        static CJ8Mng zone(ResourceSet::Zone);
        static CJ8Mng kept(ResourceSet::Kept);
        return set == ResourceSet::Kept ? kept : zone;
    }

    // Null when the file is not loaded.
    ResourceRef<T> Get(std::string_view fileName) const
    {
        return std::static_pointer_cast<T>(Find(fileName));
    }

    // Null for an empty name or a file that cannot be loaded.
    ResourceRef<T> GetOrLoad(std::string_view fileName, uint32_t option = 0)
    {
        if (fileName.empty())
            return nullptr;
        if (ResourceRef<T> loaded = Get(fileName))
            return loaded;

        auto object = std::make_unique<T>();
        object->SetResourceSet(GetResourceSet());
        if (!object->LoadFromFile(fileName, option))
            return nullptr;
        return AddObject(std::move(object));
    }

    // Shares an object that was built in code, in place of any other of its file name. Null when
    // it has no file name.
    ResourceRef<T> AddObject(std::unique_ptr<T> object)
    {
        ResourceRef<T> shared = std::move(object);
        return Add(shared) ? shared : nullptr;
    }

private:
    explicit CJ8Mng(ResourceSet set) : CJ8MngBase(set) {}
};

// Empties every manager of the zone set.
void DeleteAllEngineResources();
// Empties every manager of the kept set.
void DeleteAllKeptResources();
// Runs the clean-up pass of every manager.
void CleanUpResources();
