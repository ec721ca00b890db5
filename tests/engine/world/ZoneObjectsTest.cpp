/*
 * Loads a small zone from text that the test composes and checks what the zone draws, ticks,
 * collides with and picks. ZoneFile holds the parts of that text as fields, so a test replaces one
 * field and leaves the rest in order. The fixture loads the default file before each test, and
 * Stream then plays one frame: it sets the frame time, streams around a point and renders. Tests
 * of height, sweeps and picking ask the loaded zone directly, without streaming first. The
 * expected numbers follow from the few triangles and placements in ZoneFile, so a change there
 * shifts them.
 */
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/world/J8ShapeMgr.h"
#include "tests/engine/character/ShapeFiles.h"
#include "tests/support/TestDevice.h"

using namespace shape_files;
using records::Repeat;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
std::string Standing(float x, float z, float scale = 1)
{
    return Floats({x, 0, z, scale, scale, scale, 0, 0, 0, 1});
}

// One row of eight cells. Part 0, which is always drawn, owns a floor at height 10, a roof at 30 and a wall
// at z = 8 that faces -z, all in the first cell. Part 1 stands in cells 3 and 4 with the object, and owns a
// second wall at z = 4. The character stands in the last cell.
struct ZoneFile
{
    // 128 units over eight cells makes a cell 16 units wide. It holds four by four sub-cells of 4
    // units, so x = 62 lies in cell 3 and x = 120 in cell 7. Whoever changes the width must keep
    // the cell count in step, as the sweep test does: 768 / 16 = 48 cells, which is 8 plus 40
    // extra.
    std::string size = Floats({128, 16});
    std::string ranges = Ints({3, 0, 9, 12});
    std::string events = "01000001" + Ints({1, -1}) + Floats({60, 0, 8, 1, 2, 0.5f});
    int extraCells = 0;  // bare ones, at the row's end
    float characterScale = 1;

    std::string Text() const
    {
        const std::string triangles =
            Ints({4}) + Floats({0, 10, 0, 0, 10, 16, 16, 10, 0}) + Floats({0, 30, 0, 0, 30, 16, 16, 30, 0}) +
            Floats({0, 0, 8, 0, 9, 8, 9, 0, 8}) + Floats({0, 0, 4, 0, 9, 4, 9, 0, 4});
        // The first column of sub-cells lists every triangle, and one whose vertex does not exist.
        const std::string row = Ints({5, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 0, 1, 12}) + Ints({0, 0, -1});
        const std::string noTriangles = Repeat(Ints({0}), 16);
        const std::string shared = Ints({1}) + "0100 0100  0100 0000  0000" + noTriangles;
        const std::string cells = Ints({1}) + "0200 0000 0900  0000  0000" + Repeat(row, 4) + Ints({0, 0}) +
                                  shared + shared + Ints({0, 0, 1}) + "0000  0000  0100 0000" + noTriangles +
                                  Repeat(Ints({1}) + "0000  0000  0000" + noTriangles, extraCells);
        const std::string parts = Ints({2}) + Standing(0, 8) + Ints({-1, 0, 0, 0, 0, 0}) + Name("wall.part") +
                                  Standing(62, 8) + Ints({0, 7, 0, 0, 0, 0}) + Name("wall.part");
        return size + triangles + cells + ranges + events + parts + Ints({1}) + Standing(62, 12) + Ints({0}) +
               Name("hut.j8shape") + Ints({1}) + Standing(120, 8, characterScale) + Name("hero.j8chr");
    }
};

class ZoneObjects : public ShapeFixture
{
protected:
    void SetUp() override
    {
        ShapeFixture::SetUp();
        ASSERT_TRUE(LoadFields(m_zone, ZoneFile{}.Text()));
    }

    // Gives the number of opaque draws.
    size_t Stream(float x, float seconds)
    {
        // This global keeps its value after the call, and a later step that passes no time of its
        // own runs on it.
        g_fFrameTime = seconds;
        const Vector3 center{x, 0, 8};
        m_zone.UpdateStreaming(&center);
        // The reset stands after streaming, so the count covers Render alone.
        m_engine.Device().ResetStats();
        m_zone.Render();
        CJ8AlphaPrimitiveMgr::Clear();
        return m_engine.Device().Stats().draws;
    }

    CJ8ShapeMgr m_zone;
};

TEST_F(ZoneObjects, DamagedFilesLeaveTheZoneEmpty)
{
    // The default file from SetUp logs this and has loaded all the same: a bad reference is
    // reported without failing the load.
    EXPECT_TRUE(m_log.Contains("Shape Index is invalid"));
    EXPECT_TRUE(
        LoadFields(m_zone, ZoneFile{.events = "01000000" + Ints({1, -1}) + Floats({0, 0, 0})}.Text()));
    EXPECT_TRUE(LoadFields(m_zone, Repeat(Ints({0}), 8)));

    const std::string whole = ZoneFile{}.Text();
    for (const std::string& fields :
         {ZoneFile{.size = Floats({4097, 16})}.Text(), ZoneFile{.size = Floats({NAN, 16})}.Text(),
          ZoneFile{.ranges = Ints({2, 9, 0})}.Text(), ZoneFile{.events = "FFFFFF01"}.Text(),
          whole.substr(0, whole.size() - 2)})
    {
        // The whole file goes in first each time. The null part and the missing height then show
        // that a failed load also clears what was there before.
        ASSERT_TRUE(LoadFields(m_zone, whole));
        EXPECT_FALSE(LoadFields(m_zone, fields));
        EXPECT_EQ(m_zone.GetPart(0), nullptr);
        EXPECT_EQ(m_zone.GetHeight({1, 0, 1}, 0), kNoHeight);
    }
}

TEST_F(ZoneObjects, ThingsInSeveralCellsTickOnceAndFadeOutInTheRing)
{
    Look({62, 2, -10}, {62, 2, 8});
    m_zone.SetViewRange(64);
    CJ8ShapePart* part = m_zone.GetPart(1);
    // Part 1 lies in two cells. Alpha grows by one a second, so one tick gives 0.75, while a tick
    // for each cell would have carried it beyond that. Part 0 is drawn too but is not among the
    // visible parts.
    Stream(62, 0.75f);
    EXPECT_THAT(m_zone.GetVisibleParts(), ElementsAre(part));
    EXPECT_EQ(m_zone.GetVisibleObjects().size(), 1u);
    EXPECT_EQ(part->GetAlpha(), 0.75f);

    // From here the window begins at cell 3, and its inner part at cell 5.
    EXPECT_GT(Stream(110, 0.5f), 0u);
    EXPECT_EQ(part->GetAlpha(), 0.25f);
    EXPECT_EQ(Stream(110, 0.5f), 0u);
    EXPECT_THAT(m_zone.GetVisibleObjects(), IsEmpty());

    // The frame time is still 0.5 from the last Stream, so alpha climbs from 0 to 0.5. Had the
    // fade gone below zero, to 0.25 - 0.5 = -0.25, it would be 0.25 here.
    m_zone.UpdateVisible(nullptr);
    EXPECT_THAT(m_zone.GetVisibleParts(), ElementsAre(part));
    EXPECT_EQ(part->GetAlpha(), 0.5f);
}

TEST_F(ZoneObjects, AlwaysDrawnPartsAndCharactersShowFromAnyDistance)
{
    m_zone.SetViewRange(0);
    Look({0, 2, -10}, {0, 2, 8});
    EXPECT_EQ(Stream(3000, 0.1f), 1u);
    // Neither a far center nor NaN hides part 0, but turning the camera away does.
    Look({0, 2, -10}, {0, 2, -20});
    EXPECT_EQ(Stream(NAN, 0.1f), 0u);
    Look({120, 2, -10}, {120, 2, 8});
    EXPECT_GT(Stream(3000, 0.1f), 0u);
}

TEST_F(ZoneObjects, ACharacterDoesNotFadeAsOneComesNear)
{
    m_zone.SetViewRange(40);
    Look({120, 2, -10}, {120, 2, 8});
    // At 0.1 seconds a step, a character that faded in would be at a low alpha and drawn with
    // blending in the first frames after it came within range.
    for (const float x : {3000.0f, 140.0f, 120.0f})
    {
        const DrawRecorder recorder(m_engine.Device());
        Stream(x, 0.1f);
        ASSERT_FALSE(recorder.draws.empty()) << x;
        EXPECT_FALSE(recorder.draws.front().state.blending) << x;
    }
}

TEST_F(ZoneObjects, AGiantCharacterShowsWhileItsFeetAreOutOfView)
{
    Look({120, 60, -10}, {120, 60, 8});
    EXPECT_EQ(Stream(3000, 0.1f), 0u);
    // The camera looks level at a height of 60, far above the feet at 0. At scale 60 the body
    // reaches into view, so the visibility test has to take the scale into account.
    ASSERT_TRUE(LoadFields(m_zone, ZoneFile{.characterScale = 60}.Text()));
    EXPECT_GT(Stream(3000, 0.1f), 0u);
}

TEST_F(ZoneObjects, AnEventSwaysItsPartAwayFromTheCenter)
{
    CJ8ShapePart& part = *m_zone.GetPart(1);
    m_zone.SetCenter({50, 5, 8});
    // The event sits at (60, 0, 8), exactly 3 units below the point given. A radius of 2.9 misses
    // it, and one of 3 just includes it.
    m_zone.ActivateNear({60, 3, 8}, 2.9f, false);
    EXPECT_FALSE(part.IsSwaying());

    m_zone.ActivateNear({60, 3, 8}, 3, false);
    g_fFrameTime = 0.25f;
    part.Tick();
    // With false a sway in progress goes on from where it is, and with true it starts over. The
    // offset points along +x because the center is at x = 50 and the part beyond it; the center's
    // height of 5 adds nothing.
    m_zone.ActivateEvent(false);
    EXPECT_THAT(part.GetSwayOffset(), IsAt(0.5, 0, 0));
    m_zone.ActivateEvent(true);
    EXPECT_THAT(part.GetSwayOffset(), IsAt(0, 0, 0));
}

TEST_F(ZoneObjects, HeightIsThatOfTheFloorNearestToTheReference)
{
    // Between the floor at 10 and the roof at 30 a reference of 20 is a tie, which goes to the
    // floor. (5, 3) is under the triangle, but its sub-cell lists none, and (3, 15) is past the
    // slanted edge, as 3 + 15 > 16. Values such as 1e30 and NaN must be refused before they become
    // a cell index, since that conversion is undefined in C++.
    const struct
    {
        float x, z, reference, height;
    } cases[] = {
        {3, 5, 12, 10},         {3, 5, 28, 30},         {3, 5, 20, 10},        {-3, 5, 0, 10},
        {3, -3, 0, kNoHeight},  {5, 3, 0, kNoHeight},   {3, 15, 0, kNoHeight}, {1e30f, 5, 0, kNoHeight},
        {NAN, 5, 0, kNoHeight}, {3, 5, NAN, kNoHeight},
    };
    for (const auto& c : cases)
        EXPECT_EQ(m_zone.GetHeight({c.x, 0, c.z}, c.reference), c.height) << c.x << ", " << c.z;

    Vector3 normal;
    EXPECT_EQ(m_zone.GetHeight({3, 0, 5}, 28, &normal), 30);
    EXPECT_THAT(normal, IsAt(0, 1, 0));
}

TEST_F(ZoneObjects, OnlyTheFrontOfAnAlwaysDrawnPartStopsASweep)
{
    // The second argument is kept clear ahead of the sweep: from z = 6, 1.5 + 0.5 just reaches the
    // wall at 8, and 1.4 + 0.5 does not. The wall at z = 4 belongs to part 1, which is not always
    // drawn, so it lets the sweep pass.
    const struct
    {
        const char* what;
        Vector3 start;
        float towards, distance;
        bool stopped;
    } cases[] = {
        {"through the loose wall", {1, 1, 1}, 1, 5, false},
        {"within the clearance", {1, 1, 6}, 1, 1.5f, true},
        {"short of it", {1, 1, 6}, 1, 1.4f, false},
        {"from behind", {1, 1, 10}, -1, 5, false},
        {"from the corner", {0, 1, 0}, 1, 10, false},
        {"endless", {1, 1, 6}, 1, INFINITY, false},
        {"from nowhere", {NAN, 1, 6}, 1, 5, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(m_zone.SweepTest(c.start, 0.5f, {0, 0, c.towards}, c.distance), c.stopped) << c.what;

    // Seen from z = 2, the way to the eye at 12 meets the wall at 8, and the eye is put one unit
    // in front of it.
    Vector3 eye{1, 1, 12};
    EXPECT_TRUE(m_zone.CheckCollision(eye, {1, 1, 2}));
    EXPECT_THAT(eye, IsAt(1, 1, 7));

    std::array<const ZoneSubCell*, 16> subCells;
    // The diagonal crosses z = 4, x = 4, z = 8 and x = 8 in turn, which makes four steps and five
    // sub-cells.
    EXPECT_EQ(m_zone.CollectSubCells({1, 0, 2}, {9, 0, 10}, subCells), 5u);

    // A sweep over 128 sub-cells or more finds nothing, not even the wall beside its start.
    ASSERT_TRUE(LoadFields(m_zone, ZoneFile{.size = Floats({768, 16}), .extraCells = 40}.Text()));
    // The line drifts through z = 8 near x = 2, where the wall is. At 4 units each, 500 units
    // cross about 125 sub-cells and 700 about 175, on either side of the limit.
    const Vector3 grazing = Vector3{1, 0, 0.01f}.Normalized();
    EXPECT_TRUE(m_zone.SweepTest({1, 1, 7.99f}, 0.5f, grazing, 500));
    EXPECT_FALSE(m_zone.SweepTest({1, 1, 7.99f}, 0.5f, grazing, 700));
}

TEST_F(ZoneObjects, PickFindsTheNearestTriangleOrPart)
{
    Look({1, 1, -10}, {1, 1, 8});
    Vector3 point;
    const ZonePickResult result = m_zone.Pick(70, 512, 384, {1, 1, 0}, &point);
    EXPECT_EQ(result.iPart, 1);
    EXPECT_EQ(result.iValue, 7);
    EXPECT_THAT(point, IsAt(1, 1, 4));

    // With the player behind that wall, the point is on the one beyond.
    m_zone.Pick(70, 512, 384, {1, 1, 6}, &point);
    EXPECT_THAT(point, IsAt(1, 1, 8));
    // The call names no event. In this test only the picks before it can have chosen the one that
    // sways part 1.
    m_zone.ActivateEvent(false);
    EXPECT_TRUE(m_zone.GetPart(1)->IsSwaying());
    EXPECT_FALSE(m_zone.Pick(70, 0, 384, {}, &point).bFound);

    EXPECT_EQ(m_zone.PickVisiblePart(512, 384, false, &point), m_zone.GetPart(0));
    EXPECT_EQ(m_zone.PickVisiblePart(512, 384, true, &point), nullptr);
}
}  // namespace
