#pragma once

#include "engine/core/ResourceRef.h"

#include <string>
#include <vector>

class CJ8FileObject;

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
};

// The list of deferred loads. Only the main thread touches it, so it needs no lock.
class CJ8LockedList
{
public:
    void Push(LoadRequest request) { m_requests.push_back(std::move(request)); }
    void Clear() { m_requests.clear(); }
    const std::vector<LoadRequest>& GetRequests() const { return m_requests; }

private:
    std::vector<LoadRequest> m_requests;
};

// Nothing serves these requests; the engine discards them when it shuts down.
inline CJ8LockedList g_ThreadBuffer;
