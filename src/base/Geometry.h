/*
 * Integer points, sizes and rectangles as plain values, whose operations return a new value and
 * leave the old one alone. Rectangles that share only an edge have no pixel in common.
 */
#pragma once

#include <algorithm>

// Whole pixels; y grows downwards.
struct Point
{
    int x = 0;
    int y = 0;

    constexpr Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    constexpr Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    bool operator==(const Point&) const = default;
};

struct Size
{
    int width = 0;
    int height = 0;

    bool operator==(const Size&) const = default;
};

// The right and bottom edges lie outside the rectangle.
struct Rect
{
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    static constexpr Rect At(Point corner, Size size)
    {
        return {corner.x, corner.y, corner.x + size.width, corner.y + size.height};
    }

    constexpr int Width() const { return right - left; }
    constexpr int Height() const { return bottom - top; }
    constexpr Size GetSize() const { return {Width(), Height()}; }
    constexpr Point TopLeft() const { return {left, top}; }
    constexpr Point Center() const { return {left + Width() / 2, top + Height() / 2}; }
    // Crossed edges count as empty too, as Intersection and Shrunk can leave them.
    constexpr bool IsEmpty() const { return right <= left || bottom <= top; }
    constexpr bool Contains(Point p) const
    {
        return p.x >= left && p.x < right && p.y >= top && p.y < bottom;
    }

    constexpr Rect Moved(Point by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    // Shrinking a width of 6 by 4 gives -2, not 0; a negative amount grows the rectangle.
    constexpr Rect Shrunk(int by) const { return {left + by, top + by, right - by, bottom - by}; }
    constexpr Rect Intersection(const Rect& other) const
    {
        // Rectangles that do not meet give crossed edges: 0..10 and 20..30 make left 20 and right
        // 10. Test IsEmpty before using the width.
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }

    bool operator==(const Rect&) const = default;
};
