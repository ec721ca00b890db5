/*
 * Judges a move by laying the stone on a copy of the board and counting the open threes through
 * it, and searches for a free cell by putting each candidate to the same test.
 */
#include "windows/events/BoardRules.h"

#include <algorithm>

namespace
{
constexpr uint8_t kOwnStone = 1;
constexpr int kOpenThree = 3;

constexpr Point Along(Point from, Point step, int count)
{
    return {from.x + step.x * count, from.y + step.y * count};
}

// Three own stones in a row, the new one among them, with a free cell at each end.
bool HasOpenThree(const BoardCells& cells, Point cell, Point step)
{
    // Steps back over stones to the free cell before the row. With stones at x = 4 and 5, a new
    // one at 6 and a step of -1, it stops at 3; then 4 to 6 must be own and 7 free.
    int back = 1;
    while (back <= kOpenThree && cells.Holds(Along(cell, step, back)) &&
           !cells.IsFree(Along(cell, step, back)))
        ++back;
    const Point end = Along(cell, step, back);
    if (back > kOpenThree || !cells.IsFree(end))
        return false;

    for (int i = 1; i <= kOpenThree; ++i)
        if (const Point next = Along(end, step, -i); !cells.Holds(next) || cells[next] != kOwnStone)
            return false;
    return cells.IsFree(Along(end, step, -kOpenThree - 1));
}
}  // namespace

bool IsLegalMove(BoardCells cells, Point cell)
{
    cells[cell] = kOwnStone;
    // Four directions are enough, as each line is examined on both sides of the stone.
    constexpr Point kLines[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}};
    return std::ranges::count_if(kLines, [&](Point step) { return HasOpenThree(cells, cell, step); }) <= 1;
}

// Ring after ring, each from its upper left corner down, right, up and left again.
std::optional<Point> FindFreeCell(const BoardCells& cells, Point around)
{
    // Radius 0 is left out, so the point itself is never offered.
    for (int radius = 1; radius < kBoardSide; ++radius)
    {
        const auto [left, top] = around - Point{radius, radius};
        const auto [right, bottom] = around + Point{radius, radius};
        const Point sides[][2] = {{{left, top}, {0, 1}},
                                  {{left, bottom}, {1, 0}},
                                  {{right, bottom}, {0, -1}},
                                  {{right, top}, {-1, 0}}};
        for (const auto& [start, step] : sides)
            for (int i = 0; i < 2 * radius; ++i)
                if (const Point cell = Along(start, step, i); cells.IsFree(cell) && IsLegalMove(cells, cell))
                    return cell;
    }
    return std::nullopt;
}
