/*
 * Keeps a square grid of tiles, column after column in x, and reads and writes it as a file. Load
 * empties the map first and fills it only when the data has passed its checks, so a failed load
 * leaves an empty map.
 */
#include "engine/world/J8TileMap.h"

#include "base/ByteWriter.h"
#include "base/Math.h"

#include <algorithm>

int CJ8TileMap::IndexOf(float coordinate)
{
    return std::isnan(coordinate) ? -1 : ToInt(coordinate / kTileSize);
}

void CJ8TileMap::Release()
{
    m_tiles = {};
    m_size = 0;
    m_toolBytes = 0;
}

bool CJ8TileMap::Load(LoadContext& file)
{
    Release();

    file.Skip(sizeof(int32_t));
    const int32_t size = file.I32();
    const uint16_t toolBytes = file.U16();
    if (size <= 0)
        return false;

    // Multiplied in 64 bits: a size of 50000 means 2.5 billion tiles, more than an int can hold.
    std::vector<Tile> tiles = file.Array<Tile>(int64_t{size} * size);
    const auto hasHeights = [](const Tile& tile) {
        return std::isfinite(tile.lowerHeight) && std::isfinite(tile.upperHeight);
    };
    if (file.Failed() || !std::all_of(tiles.begin(), tiles.end(), hasHeights))
        return false;

    m_tiles = std::move(tiles);
    m_size = size;
    m_toolBytes = toolBytes;
    return true;
}

bool CJ8TileMap::Save(ByteWriter& file)
{
    file.I32(0).I32(m_size).U16(m_toolBytes).Array(m_tiles);
    return m_size > 0;
}

void CJ8TileMap::Create(int size)
{
    m_size = std::max(size, 0);
    m_tiles.assign(static_cast<size_t>(m_size) * m_size, {});
}
