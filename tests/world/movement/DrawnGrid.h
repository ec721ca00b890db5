#pragma once

#include "world/movement/PathGrid.h"

#include <algorithm>
#include <string>

// A path grid from a drawing, whose first line is z = 0. What is not drawn is wall.
//   # wall   . ground   ~ only to be jumped over   ^ a ramp   = a bridge over ground   S, G ground
struct DrawnGrid : CPathGrid
{
    static constexpr float kDeckHeight = 5;

    explicit DrawnGrid(const std::vector<std::string>& lines)
    {
        GetTileMap().Create(static_cast<int>(std::max(lines.size(), lines.front().size())));
        for (GridCell cell; cell.z < std::ssize(lines); ++cell.z)
        {
            for (cell.x = 0; cell.x < std::ssize(lines[cell.z]); ++cell.x)
                Draw(cell, lines[cell.z][cell.x]);
        }
        OnMapLoaded();
    }

    void Draw(GridCell cell, char sign)
    {
        using namespace tile_flag;
        Tile& tile = *GetTileMap().GetTile(cell.x, cell.z);
        tile.upperHeight = kDeckHeight;
        tile.flags = sign == '#' ? 0 : sign == '~' ? kArcPassable : kWalkable | kArcPassable;
        tile.flags |= sign == '^' ? kUpperLevel : sign == '=' ? kUpperLevel | kTwoLevels : 0;

        if (sign == 'S')
            start = cell.Centre();
        if (sign == 'G')
            goal = cell.Centre();
    }

    Vector3 start;
    Vector3 goal;
};
