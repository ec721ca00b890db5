#pragma once

#include "engine/core/J8FileObject.h"
#include "engine/world/Tile.h"

#include <vector>

// A zone's square grid of walking and area attributes: the ".cel" file.
class CJ8TileMap : public CJ8FileObject
{
public:
    // The tile index of a world x or z. Less than a tile below zero still gives 0; not a number gives -1.
    static int IndexOf(float coordinate);

    void Release() override;
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;

    // Replaces the map with one of blank tiles.
    void Create(int size);

    // Tiles along a side; 0 when empty.
    int GetSize() const { return m_size; }

    // Null outside the map.
    Tile* GetTile(int x, int z) { return Contains(x, z) ? &m_tiles[Offset(x, z)] : nullptr; }
    const Tile* GetTile(int x, int z) const { return Contains(x, z) ? &m_tiles[Offset(x, z)] : nullptr; }
    const Tile* GetTileAtWorldPos(float x, float z) const { return GetTile(IndexOf(x), IndexOf(z)); }

private:
    bool Contains(int x, int z) const { return x >= 0 && z >= 0 && x < m_size && z < m_size; }
    size_t Offset(int x, int z) const { return static_cast<size_t>(x) * m_size + z; }

    std::vector<Tile> m_tiles;
    int m_size = 0;
    uint16_t m_toolBytes = 0;  // only carried from Load to Save
};
