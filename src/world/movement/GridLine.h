#pragma once

#include "world/movement/GridCell.h"

#include <cstdint>
#include <cstdlib>
#include <utility>

// Bresenham's line. It runs up its longer axis whichever end is given first, so that the way there and
// the way back cross the same cells.
class GridLine
{
public:
    GridLine(GridCell a, GridCell b)
    {
        const int64_t width = std::abs(int64_t{b.x} - a.x);
        const int64_t depth = std::abs(int64_t{b.z} - a.z);
        const bool alongX = width > depth;
        if (alongX ? b.x < a.x : b.z < a.z)
            std::swap(a, b);

        m_cell = a;
        m_forward = alongX ? GridCell{1, 0} : GridCell{0, 1};
        m_sideways = alongX ? GridCell{0, b.z < a.z ? -1 : 1} : GridCell{b.x < a.x ? -1 : 1, 0};
        m_major = m_stepsLeft = alongX ? width : depth;
        m_minor = alongX ? depth : width;
        m_error = 2 * m_minor - m_major;
    }

    GridCell Cell() const { return m_cell; }
    bool IsAtEnd() const { return m_stepsLeft == 0; }

    // A diagonal step passes between the cell ahead and the cell beside.
    bool IsNextDiagonal() const { return m_error >= 0; }
    GridCell Ahead() const { return m_cell + m_forward; }
    GridCell Beside() const { return m_cell + m_sideways; }

    void Advance()
    {
        if (IsNextDiagonal())
        {
            m_cell = Beside();
            m_error -= 2 * m_major;
        }
        m_cell = Ahead();
        m_error += 2 * m_minor;
        --m_stepsLeft;
    }

private:
    GridCell m_cell;
    GridCell m_forward;
    GridCell m_sideways;
    int64_t m_major;
    int64_t m_minor;
    int64_t m_error;
    int64_t m_stepsLeft;
};
