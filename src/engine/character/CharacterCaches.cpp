/*
 * Holds the caches of characters, parts and plugs, and fills the last two from the queue
 * g_ThreadBuffer. Characters go through a loader of their own, which gives null when the file
 * cannot be read.
 */
#include "engine/character/CharacterCaches.h"

#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/core/J8LockedList.h"

namespace
{
std::unique_ptr<CJ8Chr> LoadCharacter(std::string_view fileName, ResourceSet set)
{
    auto character = std::make_unique<CJ8Chr>();
    character->SetResourceSet(set);
    if (!character->Load2FromFile(fileName))
        return nullptr;
    return character;
}

// False when there was nothing to read, since many ask for the same file.
template <class T>
bool LoadInto(CResManager<T>& cache, const LoadRequest& request)
{
    if (cache.Find(request.fileName, request.set))
        return false;
    cache.GetOrLoad(request.fileName, request.set);
    return true;
}
}  // namespace

CResManager<CJ8CPart> g_PartResManager;
CResManager<CJ8CPlug> g_PlugsResManager;
CResManager<CJ8Chr> g_ChrResManager(&LoadCharacter);

void LoadNextQueuedFile()
{
    // Requests already in a cache are dropped until one needs reading. PopFirst runs after the
    // body, so the reference to the front stays valid during the load. A load that fails also
    // counts as read and is not queued again.
    for (bool read = false; !read && !g_ThreadBuffer.IsEmpty(); g_ThreadBuffer.PopFirst())
    {
        const LoadRequest& request = g_ThreadBuffer.GetRequests().front();
        read = request.kind == LoadRequest::Kind::Part ? LoadInto(g_PartResManager, request)
                                                       : LoadInto(g_PlugsResManager, request);
    }
}

void ReleaseCharacterCaches()
{
    g_ChrResManager.ReleaseAll();
    g_PartResManager.ReleaseAll();
    g_PlugsResManager.ReleaseAll();
}
