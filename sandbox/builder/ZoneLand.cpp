/*
 * Turns the lines of a zone into a grid of heights and a grid of cells. The constructor starts
 * from a level floor and lets the shaping lines change it, through Reshape for the vertices and
 * Cover for the cells. A line works on what the lines before it left, so their order changes the
 * result. Finish runs last, as it works out steep rock and the tiles from the settled land.
 */
#include "sandbox/builder/ZoneLand.h"

#include "sandbox/builder/Noise.h"
#include "sandbox/builder/SegmentDistance.h"

namespace
{
constexpr float kSteepestWalk = 0.78f;  // the upward part of the ground's normal
constexpr float kDeepestWade = 0.5f;

// 0 at `from`, 1 at `to`, smooth between.
float Ramp(float value, float from, float to)
{
    // `from` may be the larger one, and the ramp then falls: Ramp(24, 38, 10) has t = -14 / -28
    // and gives 0.5. The two must differ, as their difference divides.
    const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

float DistanceToPath(Vector2 place, const std::vector<Vector2>& path)
{
    float nearest = (place - path[0]).Magnitude();
    for (size_t i = 1; i < path.size(); ++i)
        nearest = std::min(nearest, SegmentDistance(place, path[i - 1], path[i]));
    return nearest;
}
}  // namespace

std::vector<Vector2> PlacesOf(const Node& line, size_t first)
{
    std::vector<Vector2> places;
    // The first pair is read even if there are no arguments for it, so the list is never empty and
    // DistanceToPath can count on path[0].
    for (size_t i = first; i == first || i < line.arguments.size(); i += 2)
        places.push_back({line.Number(i), line.Number(i + 1)});
    return places;
}

// Heights lie on the corners of the cells, one more each way: 128 cells a side make 129 * 129
// heights. m_cells must stay declared before the grids that it sizes.
ZoneLand::ZoneLand(const Node& zone)
    : m_cells(ToInt(zone.Above0("cells", 128))), m_seed(zone.Int("seed", 1)),
      m_waterLevel(zone.Number("water", 0)),
      m_heights(static_cast<size_t>(m_cells + 1) * (m_cells + 1), zone.Number("floor", 10)),
      m_ground(static_cast<size_t>(m_cells) * m_cells)
{
    for (const Node& line : zone.children)
    {
        if (line.keyword == "hills")
            RaiseHills(line);
        else if (line.keyword == "rim")
            RaiseRim(line);
        else if (line.keyword == "flat")
            Flatten(line);
        else if (line.keyword == "river")
            CarveRiver(line);
        else if (line.keyword == "road")
            LayRoad(line);
    }
    Finish();
}

size_t ZoneLand::VertexIndex(int x, int z) const
{
    return static_cast<size_t>(std::clamp(z, 0, m_cells)) * (m_cells + 1) + std::clamp(x, 0, m_cells);
}

size_t ZoneLand::CellIndex(int x, int z) const
{
    return static_cast<size_t>(std::clamp(z, 0, m_cells - 1)) * m_cells + std::clamp(x, 0, m_cells - 1);
}

// Blends the four corners of a cell, along x and then along z, which is the y of a Vector2. With
// 10 and 12 on one side, 14 and 16 on the other, a place half way in x and a quarter in z gets 11
// and 15, then 12.
float ZoneLand::HeightAt(Vector2 place) const
{
    const Vector2 grid = place * (1 / kTileSize);
    const int x = ToInt(grid.x);
    const int z = ToInt(grid.y);
    return Lerp(Lerp(Vertex(x, z), Vertex(x + 1, z), grid.x - x),
                Lerp(Vertex(x, z + 1), Vertex(x + 1, z + 1), grid.x - x), grid.y - z);
}

// Uses the rise to the next vertex in x and in z. At the far edge Vertex repeats the last height,
// so that rise counts as 0.
Vector3 ZoneLand::NormalAt(int x, int z) const
{
    return Vector3{Vertex(x, z) - Vertex(x + 1, z), kTileSize, Vertex(x, z) - Vertex(x, z + 1)}.Normalized();
}

template <class Change>
void ZoneLand::Reshape(Change change)
{
    for (int z = 0; z <= m_cells; ++z)
    {
        for (int x = 0; x <= m_cells; ++x)
            change(Vector2{x * kTileSize, z * kTileSize}, m_heights[VertexIndex(x, z)]);
    }
}

template <class Change>
void ZoneLand::Cover(Change change)
{
    for (int z = 0; z < m_cells; ++z)
    {
        for (int x = 0; x < m_cells; ++x)
            change(CentreOf(x, z), CellAt(x, z));
    }
}

void ZoneLand::RaiseHills(const Node& line)
{
    const float height = line.Number("height", 5);
    const float across = line.Above0("across", 60);
    Reshape([&](Vector2 p, float& y) {
        y += height * Ramp(Noise(m_seed, p.x / across, p.y / across, 3), 0.25f, 0.85f);
    });
}

// The ground reaches full height a quarter of the width from the edge. Rock cover is 0.5 at half
// the width, and Finish bars the cells from there outwards: 30 units for a width of 60.
void ZoneLand::RaiseRim(const Node& line)
{
    constexpr float kPeakSpacing = 45;
    const float height = line.Number("height", 40);
    const float width = line.Number("width", 60);
    const auto toEdge = [this](Vector2 p) { return std::min({p.x, p.y, Extent() - p.x, Extent() - p.y}); };
    Reshape([&](Vector2 p, float& y) {
        if (toEdge(p) < width)
            y += height * Ramp(toEdge(p), width, width / 4) * 2 *
                 Noise(m_seed + 9, p.x / kPeakSpacing, p.y / kPeakSpacing);
    });
    // The slopes are bare rock anyway; this keeps a gentle pass from leading out of the zone.
    Cover([&](Vector2 p, Cell& cell) { cell.cover[kRock] = Ramp(toEdge(p), width * 0.6f, width * 0.4f); });
}

void ZoneLand::Flatten(const Node& line)
{
    constexpr float kEasing = 28;
    const std::vector<Vector2> path = PlacesOf(line);
    const float radius = line.Number("radius", 10);
    // Without a height the line takes that of the ground at its first point, read before Reshape
    // alters it.
    const float height = line.Number("height", HeightAt(path[0]));
    Reshape([&](Vector2 p, float& y) {
        y = Lerp(y, height, Ramp(DistanceToPath(p, path), radius + kEasing, radius));
    });
    Cover([&](Vector2 p, Cell& cell) { cell.clearing += DistanceToPath(p, path) < radius ? 1 : 0; });
}

// The bed is full within half - 2 of the path and ends at half + 3.5, so a width of 8 gives 2 and
// 7.5. The sand is wider, full to 5 and gone at 8.5. Ground lower than the bed is raised to it.
void ZoneLand::CarveRiver(const Node& line)
{
    constexpr float kBank = 3.5f;
    const std::vector<Vector2> path = PlacesOf(line);
    const float half = line.Number("width", 8) / 2;
    const float bed = m_waterLevel - line.Number("depth", 1.5f);
    Reshape([&](Vector2 p, float& y) {
        y = Lerp(y, bed, Ramp(DistanceToPath(p, path), half + kBank, half - 2));
    });
    Cover([&](Vector2 p, Cell& cell) {
        cell.cover[kSand] =
            std::max(cell.cover[kSand], Ramp(DistanceToPath(p, path), half + kBank + 1, half + 1));
    });
}

void ZoneLand::LayRoad(const Node& line)
{
    const std::vector<Vector2> path = PlacesOf(line);
    const float half = line.Number("width", 4) / 2;
    Cover([&](Vector2 p, Cell& cell) {
        const float distance = DistanceToPath(p, path);
        if (distance > half + 5)
            return;
        const float ragged = distance + 2 * Noise(m_seed, p.x / 5, p.y / 5, 1) - 1;
        cell.cover[kEarth] = std::max(cell.cover[kEarth], Ramp(ragged, half + 1.5f, half - 0.5f));
        // Nothing is planted within 5 units of the road's edge, even where no earth shows.
        cell.clearing += 1;
    });
}

void ZoneLand::Finish()
{
    for (int z = 0; z < m_cells; ++z)
    {
        for (int x = 0; x < m_cells; ++x)
        {
            Cell& cell = CellAt(x, z);
            const float upward = NormalAt(x, z).y;
            const float height = HeightAt(CentreOf(x, z));
            const float lowest =
                std::min({Vertex(x, z), Vertex(x + 1, z), Vertex(x, z + 1), Vertex(x + 1, z + 1)});
            // Decided before the slope adds its rock below. At an upward part of 0.80 that rock is
            // about 0.74, so a test made afterwards would bar ground that may be walked.
            const bool passable =
                upward > kSteepestWalk && cell.cover[kRock] < 0.5f && height > m_waterLevel - kDeepestWade;
            // Sandy cells up to 3 above the water get no rock for their slope, so a steep river
            // bank stays sand.
            if (cell.cover[kSand] == 0 || height > m_waterLevel + 3)
                cell.cover[kRock] =
                    std::max(cell.cover[kRock], Ramp(upward, kSteepestWalk + 0.1f, kSteepestWalk - 0.02f));

            cell.tile.lowerHeight = cell.tile.upperHeight = height;
            cell.tile.flags = passable ? tile_flag::kWalkable | tile_flag::kArcPassable : 0;
            // One corner under water is enough for water, while passable goes by the centre, so
            // shallows are water that can still be walked.
            cell.tile.value = lowest < m_waterLevel       ? tile_value::kWater
                              : cell.cover[kSand] > 0.5f  ? tile_value::kSand
                              : cell.cover[kEarth] > 0.5f ? tile_value::kEarth
                                                          : tile_value::kGrass;
        }
    }
}
