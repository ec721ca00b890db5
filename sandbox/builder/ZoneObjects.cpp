/*
 * Stands the parts of a zone on its land and writes them with their collision triangles as one
 * file. Both `place` and `forest` lines end in Place, which records a part, adds triangles for its
 * box, roof and deck, and changes the tiles under box and deck. The lines work in order on the
 * same tiles, so a forest keeps off what was built before it. Parts point into the zone and the
 * land is held by reference, so both must outlive the object.
 */
#include "sandbox/builder/ZoneObjects.h"

#include "base/Geometry.h"
#include "sandbox/builder/Noise.h"

namespace
{
constexpr int kCellSize = 16;
constexpr int kSubCellSize = 4;
constexpr int kSubCells = kCellSize / kSubCellSize;

// One square of the file's grid, holding indices into m_parts and m_collision. The vertices are
// split over 4 by 4 sub-cells, three for each triangle.
struct FileCell
{
    std::vector<uint16_t> parts;
    std::array<std::vector<int32_t>, kSubCells * kSubCells> vertices;
    bool used = false;
};

// A deck is an arch along its z.
float DeckHeight(const Vector3& size, float z)
{
    // This is 1 at the ends and beyond, so the height never falls below 0. For a deck 2 high and
    // 20 long, z = 5 gives 0.5 and a height of 1.5.
    const float fromMiddle = std::min(1.0f, std::abs(2 * z / size.z));
    return size.y * (1 - fromMiddle * fromMiddle);
}
}  // namespace

ZoneObjects::ZoneObjects(const Node& zone, ZoneLand& land) : m_zone(zone), m_land(land)
{
    for (const Node& line : zone.children)
    {
        if (line.keyword == "forest")
            Plant(line);
        if (line.keyword != "place")
            continue;
        for (const Vector2 place : PlacesOf(line, 1))
        {
            Place(KindOf(line), {place.x, line.Number("height", land.HeightAt(place)), place.y},
                  ToRadians(line.Number("turn", 0)), line.Number("scale", 1));
        }
    }
}

const Node& ZoneObjects::KindOf(const Node& line) const
{
    for (const Node& kind : m_zone.children)
    {
        if (kind.keyword == "kind" && kind.Argument(0) == line.Argument(0))
            return kind;
    }
    line.Fail("no such kind");
}

// One candidate in each square of a grid, so that a larger zone has the same trees and more.
void ZoneObjects::Plant(const Node& forest)
{
    constexpr float kWoodAcross = 70;
    constexpr float kSunk = 0.15f;
    const Node& kind = KindOf(forest);
    const float spacing = forest.Above0("spacing", 8);
    const float share = forest.Number("share", 0.5f);
    const uint32_t seed = forest.Int("seed", 1);

    const int squares = ToInt(m_land.Extent() / spacing);
    for (int z = 0; z < squares; ++z)
    {
        for (int x = 0; x < squares; ++x)
        {
            // Draws for one square, told apart by `which`. Seeds are 8 apart, so seed 1 uses 8 to
            // 12 and seed 2 uses 16 to 20, with no overlap.
            const auto chance = [&](uint32_t which) { return Hash(seed * 8 + which, x, z); };
            const Vector2 place = Vector2{x + chance(0), z + chance(1)} * spacing;
            const ZoneLand::Cell& cell = m_land.CellAt(place);
            const bool free = cell.clearing == 0 && cell.tile.value == tile_value::kGrass &&
                              cell.tile.Has(tile_flag::kWalkable);
            // The noise sets where woods are and the draw frays their edges. With a share of 0.5
            // and noise of 0.55, a draw of 0.2 gives 0.45 and a tree stands; a draw of 0.6 gives
            // 0.58 and none does.
            if (free &&
                Noise(seed, place.x / kWoodAcross, place.y / kWoodAcross, 2) + (chance(2) - 0.5f) / 3 < share)
                Place(kind, {place.x, m_land.HeightAt(place) - kSunk, place.y}, chance(3) * kTwoPi,
                      0.8f + chance(4) * 0.6f);
        }
    }
}

void ZoneObjects::Place(const Node& kind, Vector3 position, float yaw, float scale)
{
    // Comes before the triangles are added, so that firstVertex is where they begin. A part
    // without triangles has the same firstVertex as the next one.
    m_parts.push_back({&kind, position, yaw, scale, m_collision.size()});
    const Matrix44 world =
        Matrix44::Compose({scale, scale, scale}, Quaternion::RotationAxis({0, 1, 0}, yaw), position);
    if (kind.Has("box"))
        AddBox(kind.Vector("box", {}), world);
    if (const Vector3 roof = kind.Vector("roof", {}); kind.Has("roof"))
        AddRoof(kind.Vector("box", {}), {.ridge = roof.x, .height = roof.y, .eaves = roof.z}, world);
    // Comes after the box, as a deck opens tiles that a box bars.
    if (kind.Has("deck"))
        AddDeck(kind.Vector("deck", {}), world);
}

// Tests the centre of each tile in the object's own space, so a turned footprint needs no special
// case, and hands that local place to `change`. Height plays no part, as objects turn only about
// y.
template <class Change>
void ZoneObjects::ChangeTilesUnder(const Vector3& size, const Matrix44& world, Change change)
{
    const Matrix44 toLocal = world.Inverse();
    const float scale = world.Row(0).Magnitude();
    // What is thinner than a tile still takes the tile that it stands on.
    const float halfX = std::max(size.x, kTileSize / scale) / 2;
    const float halfZ = std::max(size.z, kTileSize / scale) / 2;
    // The two half sides together are never less than the half diagonal, so this square holds the
    // footprint at any turn.
    const int reach = ToInt((halfX + halfZ) * scale / kTileSize) + 1;
    const Point middle = {ToInt(world.GetPos().x / kTileSize), ToInt(world.GetPos().z / kTileSize)};

    for (int z = middle.y - reach; z <= middle.y + reach; ++z)
    {
        for (int x = middle.x - reach; x <= middle.x + reach; ++x)
        {
            const Vector2 centre = ZoneLand::CentreOf(x, z);
            const Vector3 local = Vector3{centre.x, 0, centre.y} * toLocal;
            if (std::abs(local.x) <= halfX && std::abs(local.z) <= halfZ)
                change(m_land.CellAt(x, z).tile, local);
        }
    }
}

// The corners must go round the quad, as it is cut into triangles 0 1 2 and 0 2 3. All of
// m_collision is made here, so its size stays a multiple of three, which WriteCells relies on.
void ZoneObjects::AddQuad(const std::array<Vector3, 4>& corners, const Matrix44& world)
{
    for (const int corner : {0, 1, 2, 0, 2, 3})
        m_collision.push_back(corners[corner] * world);
}

std::array<Vector3, 4> ZoneObjects::CornersOf(const Vector3& size, float y)
{
    const float x = size.x / 2;
    const float z = size.z / 2;
    return {Vector3{-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z}};
}

// Makes four sides without top or bottom, rising from y = 0. Clearing all the flags bars the tiles
// to walkers and to later trees.
void ZoneObjects::AddBox(const Vector3& size, const Matrix44& world)
{
    const Vector3 up = {0, size.y, 0};
    const std::array<Vector3, 4> foot = CornersOf(size, 0);
    for (size_t i = 0; i < foot.size(); ++i)
    {
        const Vector3& next = foot[(i + 1) % foot.size()];
        AddQuad({foot[i], next, next + up, foot[i] + up}, world);
    }
    ChangeTilesUnder(size, world, [](Tile& tile, const Vector3&) { tile.flags = 0; });
}

// The slopes end at the walls: whoever walked under the eaves would be lifted onto them. The eaves have only
// an underside and an upright edge, which keep a camera out of them if the house stops it. The edge reaches
// lower, since a camera that meets the underside drops almost to the ground.
void ZoneObjects::AddRoof(const Vector3& box, const Roof& roof, const Matrix44& world)
{
    constexpr float kBelowEaves = 0.6f;
    const float top = box.y + roof.height;
    // The height of the slope where it crosses the wall. For box.y 3, box.z 6, a roof 4 high and
    // eaves 1 out, top is 7 and the slope has come 1 of 4 units inwards, so this is 3 + 4 / 4 = 4.
    const float overWalls = std::lerp(box.y, top, roof.eaves / (box.z / 2 + roof.eaves));
    const Vector3 outline = box + Vector3{2 * roof.eaves, 0, 2 * roof.eaves};
    const std::array<Vector3, 4> walls = CornersOf(box, overWalls);
    const std::array<Vector3, 4> eaves = CornersOf(outline, box.y);
    const std::array<Vector3, 4> edgeFoot = CornersOf(outline, box.y - kBelowEaves);
    const std::array<Vector3, 4> edgeTop = CornersOf(outline, overWalls);
    // The ridge runs along x. Two corners at the same end get the same point, so the second
    // triangle of that quad has no area and the end is a single triangle.
    const auto ridgeOver = [&](const Vector3& corner) {
        return Vector3{std::copysign(roof.ridge / 2, corner.x), top, 0};
    };
    for (size_t i = 0; i < walls.size(); ++i)
    {
        const size_t next = (i + 1) % walls.size();
        AddQuad({walls[i], walls[next], ridgeOver(walls[next]), ridgeOver(walls[i])}, world);
        AddQuad({edgeFoot[i], edgeFoot[next], edgeTop[next], edgeTop[i]}, world);
    }
    // Listed backwards, so that it faces down while the slopes face up.
    AddQuad({eaves[3], eaves[2], eaves[1], eaves[0]}, world);
}

void ZoneObjects::AddDeck(const Vector3& size, const Matrix44& world)
{
    constexpr int kSpans = 8;
    constexpr float kThickness = 0.35f;
    constexpr float kPierThickness = 0.7f;
    // The piers start this far below the deck's zero and are taller by as much, so they still end
    // at the deck: for a height of 2 they are 1.5 + 3 = 4.5 tall.
    constexpr float kPierFoot = -3;

    // First, as the deck makes their tiles walkable again.
    for (const float z : {-size.z / 4, size.z / 4})
        AddBox({size.x, DeckHeight(size, z) - kPierFoot, kPierThickness},
               Matrix44::Translation({0, kPierFoot, z}) * world);

    // The sides and the underside keep the camera of whoever is below from going above.
    const Vector3 down = {0, -kThickness, 0};
    const auto edge = [&](int span, float side) {
        const float z = size.z * (static_cast<float>(span) / kSpans - 0.5f);
        return Vector3{side * size.x / 2, DeckHeight(size, z), z};
    };
    for (int span = 0; span < kSpans; ++span)
    {
        const std::array<Vector3, 4> top = {edge(span, -1), edge(span + 1, -1), edge(span + 1, 1),
                                            edge(span, 1)};
        AddQuad(top, world);
        AddQuad({top[3] + down, top[2] + down, top[1] + down, top[0] + down}, world);
        AddQuad({top[0] + down, top[1] + down, top[1], top[0]}, world);
        AddQuad({top[2] + down, top[3] + down, top[3], top[2]}, world);
    }

    // Nobody steps through the railings.
    const float beside = 2 * kTileSize / world.Row(0).Magnitude();
    // Bars a strip one tile wide on each side, whatever the scale. It bars the deck's own tiles
    // too, so it must come before the next call, which opens them.
    ChangeTilesUnder(size + Vector3{beside, 0, 0}, world,
                     [](Tile& tile, const Vector3&) { tile.flags &= ~tile_flag::kWalkable; });
    // The tile's heights now follow the deck, but its value stays, so a tile over a river is still
    // water.
    ChangeTilesUnder(size, world, [&](Tile& tile, const Vector3& local) {
        tile.flags = tile_flag::kWalkable | tile_flag::kArcPassable | tile_flag::kUpperLevel;
        tile.lowerHeight = tile.upperHeight = (Vector3{0, DeckHeight(size, local.z), 0} * world).y;
    });
}

void ZoneObjects::WriteCells(ByteWriter& out) const
{
    const int side = ToInt(std::ceil(m_land.Extent() / kCellSize));
    std::vector<FileCell> cells(static_cast<size_t>(side) * side);
    const auto subCell = [&](float units) {
        return std::clamp(ToInt(units / kSubCellSize), 0, side * kSubCells - 1);
    };
    // Takes sub-cells: x = 6 is in cell 1, at 2 within it. Asking marks the cell as used, so ask
    // only to add something.
    const auto cellAt = [&](int x, int z) -> FileCell& {
        FileCell& cell = cells[z / kSubCells * side + x / kSubCells];
        cell.used = true;
        return cell;
    };

    // A part goes only into the cell of its position, a triangle into each sub-cell that its
    // bounding box touches. An index has 16 bits, which limits a zone to 65536 parts.
    for (size_t i = 0; i < m_parts.size(); ++i)
        cellAt(subCell(m_parts[i].position.x), subCell(m_parts[i].position.z))
            .parts.push_back(static_cast<uint16_t>(i));

    for (int32_t first = 0; first < std::ssize(m_collision); first += 3)
    {
        const Vector3 low = m_collision[first].Min(m_collision[first + 1]).Min(m_collision[first + 2]);
        const Vector3 high = m_collision[first].Max(m_collision[first + 1]).Max(m_collision[first + 2]);
        for (int z = subCell(low.z); z <= subCell(high.z); ++z)
        {
            for (int x = subCell(low.x); x <= subCell(high.x); ++x)
            {
                auto& vertices = cellAt(x, z).vertices[z % kSubCells * kSubCells + x % kSubCells];
                vertices.insert(vertices.end(), {first, first + 1, first + 2});
            }
        }
    }

    for (const FileCell& cell : cells)
    {
        out.I32(cell.used);
        if (!cell.used)
            continue;
        out.U16(static_cast<uint16_t>(cell.parts.size()))
            .Array(cell.parts)
            .U16(0)
            .U16(0);  // no objects or characters
        for (const auto& vertices : cell.vertices)
            out.I32(static_cast<int32_t>(vertices.size() / 3)).Array(vertices);
    }
}

ByteWriter ZoneObjects::WriteFile() const
{
    const auto count = static_cast<int32_t>(m_parts.size());
    ByteWriter out;
    out.F32(m_land.Extent())
        .F32(m_land.Extent())
        .I32(static_cast<int32_t>(m_collision.size() / 3))
        .Array(m_collision);
    WriteCells(out);

    // One entry more than there are parts: the triangles of one end where those of the next begin,
    // and the total closes the last. Parts with 24, 0 and 24 vertices give 0, 24, 24, 48.
    out.I32(count + 1);
    for (const Part& part : m_parts)
        out.I32(static_cast<int32_t>(part.firstVertex));
    out.I32(static_cast<int32_t>(m_collision.size())).I32(0);  // no events

    out.I32(count);
    for (const Part& part : m_parts)
    {
        out.Write(part.position).Write(Vector3{part.scale, part.scale, part.scale});
        out.Write(Quaternion::RotationAxis({0, 1, 0}, part.yaw));
        out.Zeros(5 * sizeof(int32_t));  // no group, and nothing to pick
        out.I32(part.kind->Has("always")).Text32(part.kind->Argument(1));
    }
    return out.I32(0).I32(0);  // no objects or characters
}
