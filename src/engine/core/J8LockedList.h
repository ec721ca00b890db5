#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"

#include <deque>
#include <string>

// A part or plug that a character wanted but did not find in the cache.
struct LoadRequest
{
    enum class Kind
    {
        Part = 1,
        Plug = 2,
    };

    ResourceRef<CJ8FileObject> standIn;  // what is shown in the meantime, if anything
    std::string fileName;
    int slot = 0;
    Kind kind = Kind::Part;
    ResourceSet set = ResourceSet::Zone;
};

// The list of deferred loads. Only the main thread touches it, so it needs no lock.
class CJ8LockedList
{
public:
    void Push(LoadRequest request) { m_requests.push_back(std::move(request)); }
    void Clear() { m_requests.clear(); }
    void PopFirst() { m_requests.pop_front(); }
    bool IsEmpty() const { return m_requests.empty(); }
    const std::deque<LoadRequest>& GetRequests() const { return m_requests; }

private:
    std::deque<LoadRequest> m_requests;
};

// LoadNextQueuedFile serves these requests; the engine discards what is left when it shuts down.
inline CJ8LockedList g_ThreadBuffer;
