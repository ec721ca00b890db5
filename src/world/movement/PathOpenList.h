#pragma once

#include "world/movement/PathNodeMap.h"

#include <vector>

// The nodes that a search has yet to look at. Only nine are kept in order and the rest wait until those
// are used up, so the node taken is not always the very best. Routes are sent to the server, and they
// depend on this and on the order of equals.
class CPathOpenList
{
public:
    void Push(PathNodeId id, int total);
    // For a node of this list whose total has fallen.
    void Resort(PathNodeId id, int total);
    // kNoPathNode when the list is empty.
    PathNodeId PopBest();

private:
    struct Entry
    {
        PathNodeId id;
        int total;
    };

    bool HasRoomFor(int total) const;
    void Insert(Entry entry);
    void Refill();

    std::vector<Entry> m_sorted;    // the best last, and of equals the newest
    std::vector<Entry> m_overflow;  // the newest last
};
