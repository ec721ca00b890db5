#pragma once

#include "base/Geometry.h"
#include "base/Math.h"

#include <array>
#include <cstdint>

// The picture that a firework draws in the sky: coloured dots, as they travel.
struct FireworkDesign
{
    static constexpr int kSide = 16;

    // The column and the row of a cell. Its colour is 0 to 7.
    bool HasDot(Point cell) const;
    uint8_t ColourOf(Point cell) const;
    void SetCell(Point cell, bool dot, uint8_t colour);

    uint8_t burst = 0;
    std::array<uint16_t, kSide> rowMasks{};
    std::array<uint32_t, 26> colourWords{};
};

// An effect for each dot, in front of the thrower and high above.
void ShowFireworkPicture(const FireworkDesign& design, const Vector3& start, const Vector3& direction);
