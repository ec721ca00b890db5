#pragma once

#include "base/Math.h"

#include <optional>

// The region cell that the local player is in, and the eight around it: what the server reports about.
class RegionWindow
{
public:
    // Nothing for a cell outside the terrain.
    static std::optional<RegionWindow> Around(int cellX, int cellZ);

    // Edges included.
    bool Contains(const Vector3& position) const
    {
        return position.x >= m_min.x && position.x <= m_max.x && position.z >= m_min.z &&
               position.z <= m_max.z;
    }

private:
    Vector3 m_min;
    Vector3 m_max;
};
