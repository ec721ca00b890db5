/*
 * Checks the terrain's queries, walking, picking, level of detail, visibility and drawing on small
 * height fields, most of them 33 vertices a side. Heights come from a function of the vertex, and
 * cells are 2 units wide unless the file says otherwise, so world coordinates are twice the vertex
 * numbers. Ticking chooses the active patches and their meshes for the camera set by LookAt;
 * queries about heights and tiles need no tick. The last fixture renders offscreen and compares
 * pixels.
 */
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TerrainPVS.h"
#include "engine/world/J8TerrainPatch.h"
#include "engine/world/J8TileMap.h"
#include "tests/engine/core/Records.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

#include <map>
#include <set>

namespace
{
using ground::LookAt;
using Mode = CJ8Terrain::Mode;

// Used to show that bad coordinates and heights are turned away rather than converted to an index.
constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
constexpr float kInfinity = std::numeric_limits<float>::infinity();

// Rough for i below 40 and smooth beyond, so that patches at similar distances still call for
// different detail.
float Hills(float i, float k)
{
    return 20 + 6 * std::sin(i / 9) * std::cos(k / 7) + (i < 40 ? std::sin(i * k) : 0);
}

class Terrain : public testing::Test
{
protected:
    void LoadSimple(ByteWriter heights)
    {
        ASSERT_TRUE(ground::Load(terrain, heights.I32(0).Data(), Mode::Simple));
    }

    TempInstallation installation;
    TestEngine engine;
    CJ8TileMap tiles;
    CJ8Terrain terrain;
};

TEST_F(Terrain, HeightsFollowEachQuerysDiagonal)
{
    // Level at 10, but for a peak of 18 at vertex (1, 1) and a rise of 2 for each row beyond the eighth.
    LoadSimple(ground::Heights(
        33, [](float i, float k) { return i == 1 && k == 1 ? 18 : 10 + 2 * std::max(k - 8, 0.0f); }));

    // GetHeight splits each cell along the same diagonal; the other query turns it in odd cells.
    // At (2.5, 1) the point is a quarter across and half up the cell, whose upper left corner is
    // the peak. The fixed diagonal gives 10 + 8 * (0.5 - 0.25) = 12, the turned one 10 + 8 * 0.5 =
    // 14. At x = -1 the position still rounds to cell 0, whose slope continues to 10 - 4 = 6.
    const struct
    {
        const char* name;
        float x, z, height, alternating;
    } cases[] = {
        {"on a vertex", 2, 2, 18, 18},
        {"rows ascend with z", 6, 20, 14, 14},
        {"even cell, on the diagonal", 1, 1, 14, 14},
        {"even cell, beside it", 1.5f, 0.5f, 12, 12},
        {"odd cell, near half", 2.5f, 1, 12, 14},
        {"odd cell, far half", 3, 1.5f, 12, 14},
        {"just below zero on a grid line", -1, 0, 6, 6},
        {"a whole cell below zero", -2, 2, kNoHeight, kNoHeight},
        {"on the far border", 64, 2, kNoHeight, kNoHeight},
        {"far away", 3, 1e30f, kNoHeight, kNoHeight},
        {"not a number", kNaN, 3, kNoHeight, kNoHeight},
        {"infinite", 3, -kInfinity, kNoHeight, kNoHeight},
    };
    for (const auto& c : cases)
    {
        EXPECT_FLOAT_EQ(terrain.GetHeight(c.x, c.z), c.height) << c.name;
        EXPECT_FLOAT_EQ(terrain.GetHeightAlternating(c.x, c.z), c.alternating) << c.name;
    }
    EXPECT_FALSE(terrain.IsInside(-1, 2));
    EXPECT_EQ(terrain.GetVertexHeight(34, 2), 18) << "a column beyond the side reads on in the next row";
    EXPECT_EQ(terrain.GetVertexHeight(0, 33), 0);

    // The ground here is at 18. A clearance of 1 lifts the eye to 19 and reports it; for 0.5 the
    // eye is then high enough, so nothing changes.
    Vector3 eye{2, 18.5f, 2};
    EXPECT_TRUE(terrain.KeepAbove(eye, 1));
    EXPECT_THAT(eye, IsAt(2, 19, 2));
    EXPECT_FALSE(terrain.KeepAbove(eye, 0.5f));
}

TEST_F(Terrain, TakesTheCellSizeOnlyAfterTheMarker)
{
    // The marker field is 32 bytes long: 16 of text, a zero and 15 that are ignored. The sizes
    // behind it are separate: 32 cells of 0.5 make 16 units along x, and 32 of 4 make 128 along z.
    LoadSimple(ground::Flat(33).Text("Kestrel-20060509").U8(0).Text("fifteen more...").F32(0.5f).F32(4));
    EXPECT_TRUE(terrain.IsInside(15.9f, 127));
    EXPECT_FALSE(terrain.IsInside(16, 127));
    EXPECT_EQ(terrain.GetExtent(), 16);
    EXPECT_TRUE(terrain.Tick({5, 0, 7}));
    EXPECT_EQ(terrain.GetFocusVertex(), (Point{5, 7})) << "a cell below one unit divides as one";

    // A marker that differs in its last character does not count, and the cells keep their usual
    // size of 2.
    LoadSimple(ground::Flat(33).FixedText("Kestrel-20060510", 32).F32(4).F32(4));
    EXPECT_EQ(terrain.GetCellSize(), 2);
}

TEST_F(Terrain, ADamagedFileIsNamedAndChangesNothing)
{
    // All heights are 7, so any change by a failed load can be seen afterwards.
    LoadSimple(ground::Flat(33, 7));
    // A patch needs 17 vertices a side, so 16 are too few. A side of 60000 means 3600 million
    // heights, more than a signed 32-bit number can count, and has to be refused by comparison
    // with the file's length.
    const std::pair<const char*, ByteWriter> cases[] = {
        {"too small for a patch", ground::Flat(16).I32(0).I32(0)},
        {"not square", ByteWriter().I32(17).I32(18).Zeros(2000)},
        {"larger than the file", ByteWriter().I32(60000).I32(60000).Zeros(2000)},
        {"a height that is no number", ground::Flat(17, kNaN).I32(0).I32(0)},
        {"cell size zero", ground::Flat(17).FixedText("Kestrel-20060509", 32).F32(0).F32(2).I32(0).I32(0)},
        {"negative layer count", ground::Flat(17).I32(-1).I32(0)},
        {"no layer masks", ground::Flat(17).I32(0)},
    };
    for (const auto& [name, file] : cases)
    {
        const LogCapture log;
        platform::SaveFile("bad.ter", file.Data());
        EXPECT_FALSE(terrain.LoadTerrainFile("bad.ter")) << name;
        EXPECT_TRUE(log.Contains("bad.ter")) << name;
        // This point is inside the 64 units of the first terrain but outside the 32 of a terrain
        // with 17 vertices, so a partial replacement would also be noticed.
        EXPECT_EQ(terrain.GetHeight(60, 60), 7) << name;
    }
}

TEST_F(Terrain, TileMapReadsAndWritesItsFile)
{
    const char* body = "02000000 AB CD"
                       "00000000 00000000 0000 00 00  0000803F 00000040 6500 24 03"
                       "00000000 00000000 0000 04 01  00000000 00000000 0000 00 06";
    ASSERT_TRUE(ground::Load(tiles, Hex(std::string("07000000") + body)));

    // Tiles are 2 units wide and stored with z running fastest, so (1.9, 2) is tile (0, 1), the
    // second record.
    const Tile& tile = *tiles.GetTileAtWorldPos(1.9f, 2);
    EXPECT_EQ(tile.lowerHeight, 1);
    EXPECT_EQ(tile.upperHeight, 2);
    EXPECT_EQ(tile.area, 101);
    EXPECT_EQ(tile.flags, tile_flag::kSafeZone | tile_flag::kWalkable);
    EXPECT_EQ(tile.value, tile_value::kWater);
    for (const float outside : {4.0f, -2.0f, 1e30f, kNaN})
        EXPECT_EQ(tiles.GetTileAtWorldPos(outside, 0), nullptr) << outside;

    ByteWriter saved;
    EXPECT_TRUE(tiles.Save(saved));
    // The file's first number, 7, is written back as 0, while the two bytes after the size are
    // kept.
    EXPECT_EQ(saved.Data(), Hex(std::string("00000000") + body));

    // A size that is cut short or far too large for the file fails and leaves an empty map.
    EXPECT_FALSE(ground::Load(tiles, Hex("00000000 00000000 0000")));
    EXPECT_FALSE(ground::Load(tiles, Hex("00000000 FFFFFF7F 0000")));
    EXPECT_EQ(tiles.GetSize(), 0);
}

TEST_F(Terrain, TilesDecideHowFarAWalkGets)
{
    LoadSimple(ground::Flat(33));
    // Without a tile map every query has to answer for itself, so this comes before SetTileMap.
    EXPECT_EQ(terrain.GetTileValue(0, 0), tile_value::kNoTile);
    tiles.Create(33);
    terrain.SetTileMap(&tiles);
    // Walkable and arc-passable tiles let a walk through; the safe zone flag alone does not, so
    // the way along x closes at x = 4.
    terrain.SetTileFlags(0, 0, tile_flag::kWalkable);
    terrain.SetTileFlags(1, 0, tile_flag::kArcPassable);
    terrain.SetTileFlags(2, 0, tile_flag::kSafeZone);

    const Vector3 untouched{-7, -7, -7};
    // The walk advances in steps of one unit: from 0.5 towards 9 it passes 1.5, 2.5 and 3.5, and
    // 4.5 would be the closed tile. The place reached is written only when the way is blocked. The
    // destination's height plays no part, and one that is not a number counts as blocked at the
    // start.
    const struct
    {
        Vector3 destination;
        bool open;
        Vector3 reached;
    } cases[] = {
        {{3.5f, 0, 1}, true, untouched},     {{9, 0, 1}, false, {3.5f, 0, 1}},
        {{0.5f, 0, 9}, false, {0.5f, 0, 1}}, {{0, 0, 0}, true, untouched},
        {{0.5f, 1e15f, 1}, true, untouched}, {{kNaN, 0, 1}, false, {0.5f, 0, 1}},
    };
    for (const auto& c : cases)
    {
        Vector3 reached = untouched;
        EXPECT_EQ(terrain.TraceWalkable({0.5f, 0, 1}, c.destination, reached), c.open) << &c - cases;
        EXPECT_EQ(reached, c.reached) << &c - cases;
    }

    tiles.GetTile(1, 0)->value = tile_value::kWater;
    Vector3 dry{1, 0, 1}, wet{3, 0, 1};
    EXPECT_FALSE(terrain.PlaceOnTerrainTile(dry));
    EXPECT_TRUE(terrain.PlaceOnTerrainTile(wet));
    EXPECT_EQ(wet.y, 5);
    // The first corner depends on whether the cell is odd or even: tile (1, 0) starts at its right
    // edge, tile (1, 1) at its left. The quad floats 0.01 above the ground.
    EXPECT_THAT(terrain.BuildTileQuad(1, 0, kWhite)[0].position, IsAt(4, 5.01, 0));
    EXPECT_THAT(terrain.BuildTileQuad(1, 1, kWhite)[0].position, IsAt(2, 5.01, 4));
}

TEST_F(Terrain, PicksTheNearestGroundFromEverySide)
{
    // A plain at 5 with a ridge of 25 along z at x = 40.
    LoadSimple(ground::Heights(65, [](float i, float) { return i == 20 ? 25.0f : 5.0f; }));

    const struct
    {
        const char* name;
        Vector3 eye, target, hit;
    } cases[] = {
        {"along z", {70, 30, 10}, {75, 5, 90}, {75, 5, 90}},
        {"against x", {120, 30, 100}, {60, 5, 80}, {60, 5, 80}},
        {"from outside", {200, 60, -50}, {90.5f, 5, 41}, {90.5f, 5, 41}},
        {"the ridge is in the way", {9, 20, 51}, {99, 5, 51}, {39, 15, 51}},
        {"straight down", {11.3f, 90, 21}, {11.3f, 5, 21}, {11.3f, 5, 21}},
    };
    for (const auto& c : cases)
    {
        // The tilted up vector keeps the view defined when the camera looks straight down, where a
        // vertical one would be parallel to the line of sight. The picked pixel is the screen's
        // centre, so the ray runs through the target.
        LookAt(c.eye, c.target, {0, 1, 0.1f});
        EXPECT_TRUE(terrain.Pick(512, 384)) << c.name;
        // In the ridge case the ray falls by 15 over 90 units and is at 15 when x = 39, halfway up
        // the ridge's near side, where the ground climbs from 5 to 25.
        EXPECT_TRUE(terrain.GetPickedPos().IsNear(c.hit, 0.01f)) << c.name;
    }

    // One ray misses the terrain, one rises above it and one has no direction. None of them may
    // overwrite the last point picked.
    for (const Vector3 target : {Vector3{-50, 0, 60}, Vector3{60, 50, 60}, Vector3{kNaN, 0, 0}})
    {
        LookAt({-10, 30, 60}, target);
        EXPECT_FALSE(terrain.Pick(512, 384));
    }
    EXPECT_TRUE(terrain.GetPickedPos().IsNear({11.3f, 5, 21}, 0.01f));
}

// Counts how often each edge of the triangles occurs, whichever way round.
std::map<std::array<float, 6>, int> CountEdges(const std::vector<const PatchMesh*>& meshes)
{
    std::map<std::array<float, 6>, int> edges;
    for (const PatchMesh* mesh : meshes)
    {
        const auto indices = mesh->GetIndices(0);
        for (size_t n = 0; n < indices.size(); ++n)
        {
            const Vector3 a = mesh->GetVertices()[indices[n]].position;
            // The next corner of the same triangle: for n = 5 this is 5 - 2 + 0 = 3, which closes
            // the second triangle.
            const Vector3 b = mesh->GetVertices()[indices[n - n % 3 + (n + 1) % 3]].position;
            // The smaller of the two directions is the key, so both neighbours count the same
            // edge. The comparison is exact, so corners that differ even slightly in height count
            // as separate edges.
            ++edges[std::min(std::array{a.x, a.z, a.y, b.x, b.z, b.y},
                             std::array{b.x, b.z, b.y, a.x, a.z, a.y})];
        }
    }
    return edges;
}

TEST_F(Terrain, PatchesOfDifferentDetailMeetWithoutCracks)
{
    LoadSimple(
        ground::Heights(97, [](float i, float k) { return i > 64 ? 20 + k * k / 4000 : Hills(i, k); }));

    for (const Vector3 eye : {Vector3{96, 120, -130}, Vector3{-120, 90, 96}, Vector3{330, 60, 96}})
    {
        LookAt(eye, {96, 20, 96});
        ASSERT_TRUE(terrain.Tick(eye));
        // All 36 patches must be active, because the edges are counted over every patch of the
        // terrain.
        ASSERT_EQ(terrain.GetActivePatchCount(), 36u);

        std::set<int> levels;
        std::vector<const PatchMesh*> meshes;
        for (int n = 0; n < 36; ++n)
        {
            levels.insert(terrain.GetPatch(n % 6, n / 6)->GetLevel());
            meshes.push_back(terrain.GetPatch(n % 6, n / 6)->GetMesh());
        }
        // Without several levels side by side the edge count would pass without testing any seam.
        EXPECT_GE(levels.size(), 3u);

        for (const auto& [edge, count] : CountEdges(meshes))
        {
            // The terrain is 192 units wide, so edges along x or z of 0 or 192 have one triangle
            // and all others two. If one patch splits an edge that its neighbour leaves whole, the
            // pieces count once each and the check fails.
            const bool onBorder = (edge[0] == edge[3] && std::fmod(edge[0], 192) == 0) ||
                                  (edge[1] == edge[4] && std::fmod(edge[1], 192) == 0);
            ASSERT_EQ(count, onBorder ? 1 : 2) << edge[0] << ", " << edge[1];
        }
    }

    LookAt({96, 30, -100}, {96, 30, -200});
    terrain.Tick({kNaN, 0, kInfinity});
    EXPECT_EQ(terrain.GetActivePatchCount(), 0u);
}

TEST_F(Terrain, TheVisibilitySetHidesPatches)
{
    // From camera cell (0, 1), which is the patch at the origin, only the set's patch (1, 0) is hidden.
    platform::SaveFile("test.pvs", Hex("'TERPVS' 02000000 02000000 01000000 00200000  FF FD"));
    // The set file is written before the terrain is loaded, so that loading can find it.
    LoadSimple(ground::Flat(33));

    LookAt({1, 20, 1}, {40, 5, 40});
    terrain.Tick({});
    EXPECT_EQ(terrain.GetActivePatchCount(), 3u);
    // The set counts its rows against z, so its patch (1, 0) is the terrain's (1, 1). Four cells
    // of four bits fill two bytes; cell 2 begins the second, and FD clears its bit 1.
    EXPECT_FALSE(terrain.GetPatch(1, 1)->IsActive());

    // Too high for the set's cells, or outside them, the camera is not covered and nothing is
    // hidden.
    for (const Vector3 uncovered : {Vector3{1, 40, 1}, Vector3{1, 20, -1}})
    {
        LookAt(uncovered, {40, 5, 40});
        terrain.Tick({});
        EXPECT_EQ(terrain.GetActivePatchCount(), 4u);
    }

    CJ8TerrainPVS set;
    // In turn: a wrong signature, no visibility bits, a zero in the last size field, and a side of
    // 65536, whose square is 0 in 32 bits and would seem to need no data.
    for (const char* damaged :
         {"'TERPVX' 01000000 01000000 01000000 01000000 01", "'TERPVS' 01000000 01000000 01000000 01000000",
          "'TERPVS' 01000000 01000000 01000000 00000000 01",
          "'TERPVS' 00000100 00000100 01000000 01000000 01"})
        EXPECT_FALSE(ground::Load(set, Hex(damaged))) << damaged;
}

class TerrainPicture : public testing::Test
{
protected:
    static constexpr Color kRed = 0xFFFF0000, kGreen = 0xFF00FF00, kBlue = 0xFF0000FF;

    // From above, with x to the right and z upwards.
    void Draw()
    {
        LookAt({32, 66, 32}, {32, 5, 32}, {0, 0, 1});
        engine.Device().Clear(kBlack);
        // Lighting is off so that pixels show the textures' own colours, and the statistics are
        // reset after clearing so that they count the terrain alone.
        engine.Device().SetLighting(false);
        engine.Device().ResetStats();
        terrain.Tick({});
        terrain.Render();
    }

    Color Pixel(int x, int y) const { return PixelAt(engine.Device(), x, y); }

    TempInstallation installation;
    TestEngine engine{platform::WindowKind::Offscreen, {64, 64}};
    CJ8Terrain terrain;
};

TEST_F(TerrainPicture, BlendsLayersAndSkipsWhatCannotShow)
{
    ground::SaveTexture("red.dxt", {1, 1}, {kRed});
    ground::SaveTexture("green.dxt", {1, 1}, {kGreen});
    ground::SaveTexture("blue.dxt", {1, 1}, {kBlue});
    ground::SaveTexture("half.dxt", {1, 1}, {0x80FFFFFF});
    // The last texel is transparent and lets the layer below show at the southern end; the others
    // are solid.
    ground::SaveTexture("north.dxt", {1, 4}, {kWhite, kWhite, kWhite, 0x00FFFFFF});

    ByteWriter file = ground::Flat(33).I32(3);
    file.Text32("red.dxt").Text32("").F32(0).F32(0).Zeros(70);
    file.Text32("green.dxt").Text32("north.dxt").F32(4).F32(4).Zeros(70);
    file.Text32("blue.dxt").Text32("half.dxt").F32(1).F32(1).Zeros(70);
    // One mask for each patch, x running fastest, with bit 0 for the first layer. Patch (1, 0) has
    // 0b101: red and blue, but no green.
    file.I32(0b011).I32(0b101).I32(0b011).I32(0b111);
    ASSERT_TRUE(ground::Load(terrain, file.Data(), Mode::Full));
    Draw();

    EXPECT_TRUE(ColorNear(Pixel(16, 60), kRed));
    EXPECT_TRUE(ColorNear(Pixel(16, 10), kGreen));
    // Half-transparent blue over red keeps 0x7F of the red and adds 0x80 of the blue; over green
    // it does the same.
    EXPECT_TRUE(ColorNear(Pixel(48, 36), 0x7F0080)) << "the mask leaves the green out";
    EXPECT_TRUE(ColorNear(Pixel(48, 10), 0x007F80));
    EXPECT_EQ(engine.Device().Stats().draws, 3u) << "flat patches go together";
    // Red is drawn for the two southern patches, green for three and blue for two, with two
    // triangles each. The northern patches also list red, but the solid green hides it.
    EXPECT_EQ(engine.Device().Stats().primitives, 2u * (2 + 3 + 2)) << "no red under solid green";
    EXPECT_FALSE(engine.Device().State().blending);
}

TEST_F(TerrainPicture, SimpleModeSpreadsTheDetailTexture)
{
    ground::SaveTexture("detail.dxt", {1, 4}, {kRed, kRed, kBlue, kBlue});
    platform::SaveFile(
        "zone.ter", ground::Heights(33, [](float i, float k) { return 5 + std::sin(i * k); }).I32(9).Data());
    ASSERT_TRUE(terrain.LoadTerrainFileSimple("zone.ter"));
    ASSERT_TRUE(terrain.LoadDetailTextures("detail.dxt"));

    Draw();
    // The second Draw has to rebuild whatever the device held, so the pixels below prove the
    // recovery as well.
    terrain.ReleaseDeviceObjects();
    Draw();
    EXPECT_TRUE(ColorNear(Pixel(20, 48), kRed));
    EXPECT_TRUE(ColorNear(Pixel(20, 16), kBlue));
}
}  // namespace
