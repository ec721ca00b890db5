#pragma once

#include "base/Geometry.h"
#include "engine/core/BoundingBox.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"
#include "platform/gfx/Vertex.h"

#include <array>
#include <vector>

class CJ8Terrain;
class CJ8TileMap;
class J8Texture;

namespace gfx
{
class Device;
}

// The water surface at one corner of a tile, as it lies in the file.
struct RiverCell
{
    float height = -100;
    Color color = 0;
};

// A zone's rivers and ponds: the ".pod" file. Water is drawn over the terrain's water tiles.
class CJ8River2 : public CJ8FileObject
{
public:
    // Also forgets the terrain, and so does loading.
    void Release() override;
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;

    // The terrain must outlive the river, or be replaced.
    void SetTerrain(const CJ8Terrain* terrain);

    // kNoHeight where there is no water.
    float GetHeight(float x, float z) const;

    // Moves the caustics on by the frame time, and draws.
    void Render(bool lit = false);

private:
    static constexpr size_t kCausticsFrames = 32;

    // The water tiles of a square of the zone, so that a frame need not look at the dry ones.
    struct Block
    {
        std::vector<Point> tiles;
        BoundingBox bounds;
    };

    void LoadCaustics(uint32_t option);
    void FindWater(const CJ8TileMap& tileMap);
    Rect ViewWindow() const;
    void DrawWater(gfx::Device& device);
    void AppendTile(Point tile);
    void Flush(gfx::Device& device);
    gfx::NormalColorUvVertex CornerAt(int x, int z) const;

    std::vector<RiverCell> m_cells;  // z runs fastest
    int m_size = 0;
    const CJ8Terrain* m_terrain = nullptr;
    std::array<ResourceRef<J8Texture>, kCausticsFrames> m_caustics;
    float m_frame = 0;

    const CJ8TileMap* m_searchedMap = nullptr;  // the one that the blocks were made from
    std::vector<Block> m_blocks;
    int m_blockCount = 0;  // along a side
    std::vector<gfx::NormalColorUvVertex> m_vertices;
    std::vector<uint16_t> m_indices;
};
