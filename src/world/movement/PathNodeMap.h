#pragma once

#include "world/movement/PathRoute.h"

#include <vector>

// A node's place in its CPathNodeMap.
using PathNodeId = int32_t;
constexpr PathNodeId kNoPathNode = -1;

// A cell that a search has reached.
struct CPathNode : RouteNode
{
    bool closed = false;
    int cost = 0;   // of the way from the start
    int total = 0;  // with the estimate of the way on to the goal
    PathNodeId parent = kNoPathNode;
    PathNodeId next = kNoPathNode;  // on the smoothed route
};

// The nodes of one search, found by cell in constant time.
class CPathNodeMap
{
public:
    // Forgets the nodes, at a cost that depends on their number alone while the size stays the same.
    void Reset(int size);
    int GetSize() const { return m_size; }

    // Cells must lie on the grid. Adding a node invalidates references to the others, but not their ids.
    PathNodeId Add(const CPathNode& node);
    PathNodeId Find(GridCell cell) const { return m_ids[Offset(cell)]; }

    CPathNode& operator[](PathNodeId id) { return m_nodes[id]; }
    const CPathNode& operator[](PathNodeId id) const { return m_nodes[id]; }

private:
    size_t Offset(GridCell cell) const { return static_cast<size_t>(cell.x) * m_size + cell.z; }

    std::vector<CPathNode> m_nodes;
    std::vector<PathNodeId> m_ids;
    int m_size = 0;
};
