#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/Image.h"

#include <vector>

// A picture being painted. It starts transparent.
class Canvas
{
public:
    // What is painted past the edge of a tiling canvas comes in at the opposite edge.
    Canvas(Size size, bool tiling);

    Size GetSize() const { return m_size; }
    bool IsTiling() const { return m_tiling; }

    void Paint(Point pixel, const ColorF& color, float coverage);
    void Erase(Point pixel, float coverage);

    platform::Image ToImage() const;

private:
    ColorF* At(Point pixel);

    Size m_size;
    bool m_tiling;
    std::vector<ColorF> m_pixels;  // premultiplied by alpha
};
