#pragma once

#include "engine/world/Tile.h"
#include "sandbox/builder/Outline.h"

#include <array>

// The ground of a zone: its heights, what covers it, and where one can walk.
class ZoneLand
{
public:
    // In the order in which they are drawn over each other.
    enum Layer
    {
        kGrass,
        kEarth,
        kSand,
        kRock,
        kLayerCount,
    };

    struct Cell
    {
        std::array<float, kLayerCount> cover = {1};
        float clearing = 0;  // above 0 nothing is planted
        Tile tile;
    };

    // Shapes the land by the zone's `hills`, `rim`, `flat`, `river` and `road` lines, in their order.
    explicit ZoneLand(const Node& zone);

    int Cells() const { return m_cells; }
    float Extent() const { return m_cells * kTileSize; }
    float WaterLevel() const { return m_waterLevel; }

    // Beyond the edge these give the edge.
    float Vertex(int x, int z) const { return m_heights[VertexIndex(x, z)]; }
    float HeightAt(Vector2 place) const;
    Vector3 NormalAt(int x, int z) const;
    Cell& CellAt(int x, int z) { return m_ground[CellIndex(x, z)]; }
    const Cell& CellAt(int x, int z) const { return m_ground[CellIndex(x, z)]; }
    const Cell& CellAt(Vector2 place) const
    {
        return CellAt(ToInt(place.x / kTileSize), ToInt(place.y / kTileSize));
    }

    static Vector2 CentreOf(int x, int z) { return Vector2{x + 0.5f, z + 0.5f} * kTileSize; }

private:
    size_t VertexIndex(int x, int z) const;
    size_t CellIndex(int x, int z) const;
    template <class Change>
    void Reshape(Change change);
    template <class Change>
    void Cover(Change change);

    void RaiseHills(const Node& line);
    void RaiseRim(const Node& line);
    void Flatten(const Node& line);
    void CarveRiver(const Node& line);
    void LayRoad(const Node& line);
    void Finish();

    int m_cells;
    uint32_t m_seed;
    float m_waterLevel;
    std::vector<float> m_heights;
    std::vector<Cell> m_ground;
};

// The x z pairs that are a line's arguments from `first` on.
std::vector<Vector2> PlacesOf(const Node& line, size_t first = 0);
