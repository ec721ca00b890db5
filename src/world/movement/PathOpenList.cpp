/*
 * Keeps the search's open nodes in a short sorted list, backed by an unsorted overflow. Push and
 * Resort place a node in one of the two by its total, and PopBest takes from the sorted list,
 * refilling it only once it is empty. Changing how equal totals are placed changes the routes.
 */
#include "world/movement/PathOpenList.h"

#include <algorithm>

namespace
{
constexpr size_t kSortedCapacity = 9;
}

void CPathOpenList::Push(PathNodeId id, int total)
{
    if (HasRoomFor(total))
        Insert({id, total});
    else
        m_overflow.push_back({id, total});
}

void CPathOpenList::Resort(PathNodeId id, int total)
{
    const auto isNode = [id](const Entry& entry) { return entry.id == id; };
    if (std::erase_if(m_sorted, isNode) == 0)
    {
        // The node must be in one of the two lists, as the result is used without a check.
        const auto waiting = std::find_if(m_overflow.begin(), m_overflow.end(), isNode);
        if (!HasRoomFor(total))
        {
            waiting->total = total;
            return;
        }
        m_overflow.erase(waiting);
    }
    Insert({id, total});
}

PathNodeId CPathOpenList::PopBest()
{
    if (m_sorted.empty())
        Refill();
    if (m_sorted.empty())
        return kNoPathNode;

    const PathNodeId best = m_sorted.back().id;
    m_sorted.pop_back();
    return best;
}

bool CPathOpenList::HasRoomFor(int total) const
{
    // The front holds the worst total. With free places any total is let in, even if a better one
    // waits in the overflow.
    return m_sorted.size() < kSortedCapacity || total <= m_sorted.front().total;
}

void CPathOpenList::Insert(Entry entry)
{
    const auto isBetter = [&](const Entry& other) { return other.total < entry.total; };
    // Goes in behind its equals: 10 added to 12, 10, 7 lands just before 7 and is popped right
    // after it.
    m_sorted.insert(std::find_if(m_sorted.begin(), m_sorted.end(), isBetter), entry);

    if (m_sorted.size() > kSortedCapacity)
    {
        m_overflow.push_back(m_sorted.front());
        m_sorted.erase(m_sorted.begin());
    }
}

void CPathOpenList::Refill()
{
    while (m_sorted.size() < kSortedCapacity && !m_overflow.empty())
    {
        // Searching from the back finds the newest of equal totals first. An older equal is
        // inserted after it, and so is popped before it.
        const auto best = std::min_element(m_overflow.rbegin(), m_overflow.rend(),
                                           [](const Entry& a, const Entry& b) { return a.total < b.total; });
        // Fewer than nine are sorted here, so Insert moves nothing to the overflow and `best`
        // stays valid for the erase.
        Insert(*best);
        m_overflow.erase(std::next(best).base());
    }
}
