#pragma once

#include <algorithm>

// The pages of a list that shows so many entries at a time.
//
//     for (int row = 0; row < m_pages.Shown(); ++row)
//         ShowEntry(row, entries[m_pages.First() + row]);
struct Pager
{
    int perPage;
    int count = 0;
    int page = 0;

    // An empty list has one page.
    int PageCount() const { return std::max(1, (count + perPage - 1) / perPage); }
    // Of the page's first entry.
    int First() const { return page * perPage; }
    int Shown() const { return std::clamp(count - First(), 0, perPage); }

    // Keeps the page within the list. False when it stays the same.
    bool ShowPage(int wanted)
    {
        const int before = page;
        page = std::clamp(wanted, 0, PageCount() - 1);
        return page != before;
    }
    bool Turn(int by) { return ShowPage(page + by); }
    void SetCount(int entries)
    {
        count = entries;
        ShowPage(page);
    }
};
