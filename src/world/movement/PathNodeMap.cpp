/*
 * Keeps nodes in a list and their ids in a table by cell, so that clearing touches only the cells
 * in use.
 */
#include "world/movement/PathNodeMap.h"

void CPathNodeMap::Reset(int size)
{
    // Must come before m_size changes, because Offset depends on the old size.
    for (const CPathNode& node : m_nodes)
        m_ids[Offset(node.cell)] = kNoPathNode;
    m_nodes.clear();

    m_size = size;
    m_ids.resize(static_cast<size_t>(size) * size, kNoPathNode);
}

PathNodeId CPathNodeMap::Add(const CPathNode& node)
{
    const auto id = static_cast<PathNodeId>(m_nodes.size());
    m_nodes.push_back(node);
    m_ids[Offset(node.cell)] = id;
    return id;
}
