#pragma once

#include <array>
#include <cstdint>
#include <vector>

// The collision triangles that touch a square of 4 by 4 units.
struct ZoneSubCell
{
    static constexpr int kSize = 4;

    // Indices of the zone's collision vertices, all of which exist.
    using Triangle = std::array<uint32_t, 3>;

    std::vector<Triangle> triangles;
};

// What stands on a square of 16 by 16 units. A large thing is listed in several cells.
struct ZoneCell
{
    static constexpr int kSize = 16;
    static constexpr int kSubCellsPerSide = kSize / ZoneSubCell::kSize;

    // Every index names something that exists.
    std::vector<uint16_t> parts;
    std::vector<uint16_t> objects;
    std::vector<uint16_t> characters;
    ZoneSubCell subCells[kSubCellsPerSide][kSubCellsPerSide];  // [x][z]
};
