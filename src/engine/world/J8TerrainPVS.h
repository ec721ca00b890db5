#pragma once

#include "base/Bytes.h"
#include "base/Geometry.h"

#include <string_view>

class ByteReader;

// Which patches the ground itself hides from where: the ".pvs" file. Rows count from the highest z.
class CJ8TerrainPVS
{
public:
    // A missing file is usual, and not logged.
    bool Load(std::string_view fileName);
    bool Load(ByteReader& in);

    int GetHeightLevel(float cameraHeight) const;
    // True also for whatever the set does not cover.
    bool IsVisible(Point camera, int heightLevel, Point patch) const;

private:
    size_t GetBitIndex(Point camera, int heightLevel, Point patch) const;

    Size m_patches;
    int m_heightLevels = 0;
    int m_levelHeight = 1;  // in 255ths of a world unit
    Bytes m_bits;
};
