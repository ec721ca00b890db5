/*
 * Plays effect parts of each kind and checks what reaches the device. Start turns a PartSlot into
 * bundle bytes, loads them and starts a copy; After advances that copy and returns the last
 * frame's vertices in world space. The tests compare these vertices, the recorded draws and the
 * log with figures worked out by hand, or save what was loaded and compare the bytes. Start has to
 * come before After, as both work on the fixture's bundle.
 */
#include "base/Random.h"
#include "engine/fx/J8FXLightningPart.h"
#include "engine/fx/J8FXShape.h"
#include "tests/engine/fx/EffectTest.h"
#include "tests/engine/fx/PartRecords.h"

using namespace records;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
using Vertices = std::vector<gfx::ColorUvVertex>;

class FXPart : public EffectTest
{
protected:
    FXPart()
    {
        Write("t0001.dxt", kTexture);
        Write("p", kProgressiveMesh);
        Write("s", Shape{}.Text());
        Write("fx\\k", kKeySet);
        // The fixture writes the keys as fx\k, not under the folder named here, so a test that
        // plays this shape relies on the keys being looked up beside the shape file.
        Write("fx\\keyed", Shape{.keys = "elsewhere\\k"}.Text());
    }

    // Plays a copy, as the effect manager does.
    void Start(const PartSlot& slot, const Vector3& position = {}, const Vector3* direction = nullptr)
    {
        const Bytes bytes = Hex(slot.File());
        LoadContext file(bytes);
        CJ8FXBundle prototype;
        // AtEnd catches a record with bytes too many. ASSERT_TRUE returns from the function it
        // stands in, so this helper must return void, and the calling test goes on after a
        // failure.
        ASSERT_TRUE(prototype.Load(file) && file.AtEnd());
        bundle.CopyFrom(prototype);
        bundle.Reset();
        bundle.Start(1, position, direction);
    }

    // What so many frames later is drawn, in world space.
    Vertices After(float seconds, int frames = 1)
    {
        // Each frame replaces draws, so only the last one is returned.
        for (int frame = 0; frame < frames; ++frame)
            draws = Frame(bundle, seconds);

        Vertices vertices;
        for (const RecordedDraw& draw : draws)
        {
            for (gfx::ColorUvVertex vertex : draw.Vertices<gfx::ColorUvVertex>())
            {
                vertex.position *= draw.state.world;
                vertices.push_back(vertex);
            }
        }
        return vertices;
    }

    // Corners 0 and 2 lie opposite each other. With nothing drawn, at() throws instead of reading
    // past the end.
    static Vector3 Center(const Vertices& quad)
    {
        return Lerp(quad.at(0).position, quad.at(2).position, 0.5f);
    }

    std::vector<RecordedDraw> draws;
};

const Vector3 kEast{1, 0, 0};

// Optional fields are filled too, mostly with differing numbers, so that a value dropped or saved
// in the wrong place changes the text. Type 9 carries no values and has to survive as it is.
std::vector<PartSlot> FullRecords()
{
    return {
        Emitter{.sizes = F({1, 2}),
                .lives = F({3, 4}),
                .box = F({1, 2, 3, 4, 5, 6}),
                .type = I(2) + F({7, 8, 9}),
                .motion = F({1, 2, 3, 4}),
                .colors = kColorTable,
                .path = "01" + F({12}) + NameField("s"),
                .alignedAndFollow = "01 00"}
            .Slot(),
        Emitter{.type = I(9), .alignedAndFollow = "00 01"}.Slot(),
        Billboard{3, "00", 5, "01" + F({1, 2, 3}), "00", F({4, 5, 6, 7}), kColorTable}.Slot(),
        Model{"s", "01" + F({1, 2}), F({3, 4, 5}), "01", F({6, 7, 8}), F({9}), F({2, 3, 4}), kColorTable}
            .Slot(),
        Decal{F({1, 2, 3, 4}), F({5}), kColorTable}.Slot(),
        Lightning{F({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}), 9, 3, 1, 2, 3, kColorTable}.Slot(),
    };
}

TEST_F(FXPart, SavesWhatItLoadedAndRefusesLess)
{
    for (const PartSlot& slot : FullRecords())
    {
        SCOPED_TRACE(slot.kind);
        Start(slot);
        EXPECT_EQ(Saved(), ToHex(Hex(slot.File())));

        const std::string text = ToHex(Hex("02000000 00007A44 0000803F 00" + slot.Text()));
        EXPECT_FALSE(Load(text.substr(0, text.size() - 2)));
    }
}

TEST_F(FXPart, BringsOldAndSenselessRecordsUpToDate)
{
    Write("big", Shape{.scale = F({2, 3, 4})}.Text());
    const std::string noBoxes = Repeat(kZeroVector, 4);
    // Each pair is a record as stored and as it must be saved, in the newest version. An empty
    // member leaves its field out of the old layout. A single size 2 becomes the range 2 to 2, and
    // a model without a scale takes 2, 3, 4 from its shape. Of 101 colours 100 are kept, bends of
    // 500 and 900 both become 98, and negative ones become 0.
    const std::pair<PartSlot, PartSlot> cases[] = {
        {Emitter{.sizes = F({2}), .alignedAndFollow = ""}.Slot("03"), Emitter{}.Slot()},
        {Emitter{.alignedAndFollow = ""}.Slot("04"), Emitter{}.Slot()},
        {Emitter{.alignedAndFollow = "01"}.Slot("05"), Emitter{.alignedAndFollow = "01 00"}.Slot()},
        {Emitter{.colors = "01 65000000 0000FFFF" + Repeat("00FF00FF", 100)}.Slot(),
         Emitter{.colors = kColorTable}.Slot()},
        {Billboard{1, "01", 0, "", "", "", ""}.Slot("02"), Billboard{}.Slot()},
        {Billboard{1, "01", 0, "", "01", "", ""}.Slot("03"), Billboard{.upright = "01"}.Slot()},
        {Billboard{.fixedRotation = "", .colors = ""}.Slot("04"), Billboard{}.Slot()},
        {Billboard{.fixedRotation = ""}.Slot("05"), Billboard{}.Slot()},
        {Model{.loop = "", .scaleAcceleration = "", .frameRate = "", .scale = "", .colors = ""}.Slot("01"),
         Model{}.Slot()},
        {Model{.scaleAcceleration = "", .frameRate = "", .scale = "", .colors = ""}.Slot("02"),
         Model{}.Slot()},
        {Model{.frameRate = "", .scale = "", .colors = ""}.Slot("03"), Model{}.Slot()},
        {Model{.shape = "big", .scale = "", .colors = ""}.Slot("04"),
         Model{.shape = "big", .scale = F({2, 3, 4})}.Slot()},
        {Model{.colors = ""}.Slot("05"), Model{}.Slot()},
        {Decal{.height = "", .colors = ""}.Slot("00"), Decal{}.Slot()},
        {Decal{.colors = ""}.Slot("01"), Decal{}.Slot()},
        {Lightning{.boxes = "", .colors = ""}.Slot("00"), Lightning{.boxes = noBoxes}.Slot()},
        {Lightning{.boxes = ""}.Slot("01"), Lightning{.boxes = noBoxes}.Slot()},
        {Lightning{.maxBends = 500, .minBends = 900}.Slot(),
         Lightning{.maxBends = 98, .minBends = 98}.Slot()},
        {Lightning{.maxBends = -1, .minBends = -5}.Slot(), Lightning{}.Slot()},
    };
    for (const auto& [stored, saved] : cases)
    {
        SCOPED_TRACE(stored.kind + " " + stored.version);
        Start(stored);
        EXPECT_EQ(Saved(), ToHex(Hex(saved.File())));
        After(0.1f, 2);
    }
    EXPECT_EQ(engine.Device().Stats().refusedDraws, 0u);
    // The fields are those of the version 03 case above, so the version alone causes the refusal.
    EXPECT_FALSE(Load(Emitter{.sizes = F({2}), .alignedAndFollow = ""}.Slot("02").File()));
}

TEST_F(FXPart, IsQueuedOnlyWhenItBlends)
{
    for (PartSlot slot :
         {Emitter{}.Slot(), Billboard{}.Slot(), Model{}.Slot(), Decal{}.Slot(), Lightning{}.Slot()})
    {
        for (const bool blends : {true, false})
        {
            SCOPED_TRACE(slot.kind);
            // The two values differ in the lowest bit alone, which decides about blending.
            slot.flags = blends ? "C7000000" : "C6000000";
            Start(slot);
            EXPECT_EQ(After(0).at(0).color, kWhite) << "without a fade-in, at age 0";
            ASSERT_THAT(draws, SizeIs(1));
            EXPECT_EQ(draws[0].state.blending, blends);
            EXPECT_EQ(draws[0].state.depthWrite, !blends);
            EXPECT_NE(draws[0].state.stages[0].texture, nullptr);
        }
    }
}

TEST_F(FXPart, NeedsATextureFrameUnlessItIsUntextured)
{
    struct Case
    {
        PartSlot slot;
        bool drawnUntextured;
    };
    for (Case test : {Case{Emitter{}.Slot(), true},
                      {Lightning{}.Slot(), true},
                      {Billboard{}.Slot(), false},
                      {Decal{}.Slot(), false}})
    {
        SCOPED_TRACE(test.slot.kind);
        // With no frames, a part that names a texture is not drawn, whatever its kind here. Only
        // an empty name counts as untextured.
        test.slot.textures = I(0) + F({1}) + NameField("t");
        Start(test.slot);
        EXPECT_THAT(After(0.5f), IsEmpty());
        test.slot.textures = I(0) + F({1}) + NameField("");
        Start(test.slot);
        EXPECT_EQ(!After(0.5f).empty(), test.drawnUntextured);
    }

    // One frame at one a second is over after 1 second, before the lifetime of 2.
    Start(Billboard{.loop = "00"}.Slot());
    EXPECT_THAT(After(0.75f), SizeIs(4));
    EXPECT_THAT(After(0.25f), IsEmpty()) << "past its last frame";
}

TEST_F(FXPart, ParticlesFlyAsTheirEmitterSays)
{
    struct Case
    {
        const char* what;
        Emitter emitter;
        Vector3 place;  // after four steps of a quarter of a second
    };
    // The first frame only emits, so five frames make four moves. Acceleration acts after a move:
    // speed 1 with -2 goes 0.25, then 0.125, and stops at 0.375 instead of turning back. Gravity
    // acts before it: 8 gives speeds 2, 4, 6 and 8, and a quarter of their sum is 5. From (0, 3,
    // 0) the target is 5 away, so one unit of flight is 0.8 along x and 0.6 down.
    const Case cases[] = {
        {"along the axis", {}, {1, 0, 0}},
        {"along +z", {.axis = F({0, 0, 1})}, {0, 0, 1}},
        {"along -z", {.axis = F({0, 0, -3})}, {0, 0, -1}},
        {"braked to a stop", {.motion = F({1, -2, 0, 0})}, {0.375f, 0, 0}},
        {"gaining speed from none", {.motion = F({0, 4, 0, 0})}, {1.5f, 0, 0}},
        {"braked without speed", {.motion = F({0, -4, 0, 0})}, {0, 0, 0}},
        {"falling", {.motion = F({0, 0, 0, 8})}, {0, -5, 0}},
        {"circling", {.box = F({0, 1, 0, 0, 1, 0}), .motion = F({0, 0, kPi / 2, 0})}, {0, 0, 1}},
        {"to a target", {.box = F({0, 3, 0, 0, 3, 0}), .type = I(2) + F({4, 0, 0})}, {0.8f, 2.4f, 0}},
    };
    for (const Case& test : cases)
    {
        Start(test.emitter.Slot());
        EXPECT_THAT(Center(After(0.25f, 5)), IsAt(test.place.x, test.place.y, test.place.z)) << test.what;
    }

    // A tilt of 150 - 90 degrees, turned by 90, from half way along the box's x.
    Start(Emitter{.box = F({0, 0, 0, 4, 4, 4}), .type = I(1) + F({180}), .axis = F({0, 0, 1})}.Slot());
    // The order is tilt, turn, then the box's x, y and z, so an added or moved random draw breaks
    // this script. A tilt of 60 degrees from +z leaves 0.5 along z and 0.866 across.
    Random::Script({150, 90, 50, 0, 0});
    EXPECT_THAT(Center(After(1, 2)), IsAt(2, 0.866, 0.5));
}

TEST_F(FXPart, ParticlesTakeTheBundlesTurnAndScaleAndMayFollowIt)
{
    for (const bool follow : {false, true})
    {
        Start(Emitter{.axis = F({0, 0, 1}), .alignedAndFollow = follow ? "00 01" : "00 00"}.Slot(), {},
              &kEast);
        bundle.SetScaled(true);
        bundle.SetScale(2);
        After(0.5f);
        bundle.SetPosition({0, 5, 0});
        // Half a second at speed 1 and scale 2 moves the centre by 1, along x because the bundle
        // faces east. The quad is 4 across, so its top left corner is 2 to the left and 2 up. A
        // particle that does not follow ignores the bundle's move by 5.
        EXPECT_THAT(After(0.5f).at(0).position, IsAt(1 - 2, 2 + (follow ? 5 : 0), 0));
    }

    Start(Emitter{.axis = F({0, -1, 0}), .alignedAndFollow = "01 00"}.Slot());
    EXPECT_THAT(After(1, 2).at(1).position, IsAt(1, -2, 0)) << "the right edge leads";
}

TEST_F(FXPart, ParticlesFadeDieAndAreUsedAgain)
{
    PartSlot slot = Emitter{.count = 3, .lives = F({0.5f, 0.5f}), .bursts = F({0}) + I(2)}.Slot();
    slot.fadeOutAndIn = F({0.5f, 0.5f});
    slot.lifetime = 0;
    Start(slot);

    // The first burst brings two, the second has room for one. A particle fades in for 0.5
    // seconds, lives for 0.5 and fades out for 0.5, so the first two are gone at age 1.5, in the
    // seventh frame. The next burst comes in the eighth, when the third has gone too.
    const std::pair<size_t, int> frames[] = {{2, 0},   {3, 127}, {3, 255}, {3, 255},
                                             {3, 255}, {3, 127}, {1, 127}, {2, 0}};
    for (const auto& [live, oldestAlpha] : frames)
    {
        const Vertices vertices = After(0.25f);
        EXPECT_EQ(vertices.size(), live * 4);
        EXPECT_EQ(AlphaOf(vertices.at(0).color), oldestAlpha);
        EXPECT_THAT(draws, SizeIs(1));
    }

    bundle.Stop(false);
    EXPECT_THAT(After(0.25f, 5), SizeIs(8)) << "the live ones run out their lives";
    After(0.25f, 3);
    EXPECT_TRUE(bundle.IsIdle());

    // The slot still has its fade times, yet with a table they no longer lengthen the life of 0.5.
    slot.record = Emitter{.lives = F({0.5f, 0.5f}), .colors = kColorTable}.Slot().record;
    Start(slot);
    EXPECT_EQ(After(0.25f).at(0).color, 0xFFFF0000);
    EXPECT_EQ(After(0.25f).at(0).color, 0xFF00FF00);
    EXPECT_THAT(After(0.25f), IsEmpty()) << "a colour table replaces the fades";
}

TEST_F(FXPart, AnEmitterIsNoDenserWithMoreFramesASecond)
{
    for (const float interval : {0.0f, 0.02f, 0.05f})
    {
        // Lives of 9 seconds outlast the two seconds played, so the quads counted are those
        // emitted.
        const PartSlot slot =
            Emitter{.count = 200, .lives = F({9, 9}), .bursts = F({interval}) + I(1)}.Slot();
        std::vector<size_t> counts;
        for (const int rate : {60, 90, 144, 240})
        {
            Start(slot);
            counts.push_back(After(1 / static_cast<float>(rate), 2 * rate).size() / 4);
        }
        EXPECT_THAT(counts,
                    testing::Each(testing::AllOf(testing::Ge(counts[0] - 2), testing::Le(counts[0] + 2))))
            << interval;
    }
}

TEST_F(FXPart, AnEmitterThatIsOverWithinOneLongFrameStillGivesItsBurst)
{
    PartSlot slot = Emitter{.lives = F({0.5f, 0.5f})}.Slot();
    slot.lifetime = 0.05f;
    Start(slot);
    EXPECT_THAT(After(0.1f), SizeIs(4));
    After(0.1f, 7);
    EXPECT_TRUE(bundle.IsIdle());
}

TEST_F(FXPart, ParticlesAreLimitedByTheQueueWithoutComplaint)
{
    // Two emitters each ask for INT32_MAX particles at once. Together they have to stop at the
    // queue's capacity, with four vertices for each entry, before the queue logs a complaint.
    const Bytes bytes = Hex(Emitter{.count = INT32_MAX, .bursts = F({0}) + I(INT32_MAX)}.Slot().File(2));
    LoadContext file(bytes);
    ASSERT_TRUE(bundle.Load(file));
    bundle.Restart();
    EXPECT_THAT(After(0.1f), SizeIs(CJ8AlphaPrimitiveMgr::kCapacity * 4));
    EXPECT_FALSE(log.Contains("Alpha primitive buffer"));
}

TEST_F(FXPart, AnEmitterFollowsTheCentreOfItsPath)
{
    Start(Emitter{.path = "01" + F({1}) + NameField("s")}.Slot(), {0, 0, 10});
    EXPECT_THAT(Center(After(0.5f)), IsAt(2, 2, 11)) << "a shape without keys stands still";

    // At frame 1 of 2: moved to (2, 4, 0) and turned round.
    Start(Emitter{.path = "01" + F({3}) + NameField("fx\\keyed")}.Slot());
    // Rate 3 for one second gives frame 3, which wraps to 1. Turned round, the mesh's centre (2,
    // 2, 1) becomes (-2, 2, -1), and the move is added to that.
    EXPECT_THAT(Center(After(1)), IsAt(0, 6, -1));
}

TEST_F(FXPart, ABillboardIsPlacedAndTurned)
{
    struct Case
    {
        const char* what;
        Billboard billboard;
        Vector3 position;
        Vector3 topRight;
    };
    // The top right corner is (1, 2) from the middle of a quad 2 wide and 4 high. Growth is two
    // speeds, then two accelerations: after one second the size is 2 + 1 + 1 by 4 + 0 + 2, so the
    // corner is at (2, 3). A pull of 50 would pass the eye at z = -20 and is held at -19.2. Beside
    // the camera, an upright quad's width runs along z.
    const Case cases[] = {
        {"facing the camera", {}, {3, 0, 0}, {4, 2, 0}},
        {"growing", {.growth = F({1, 0, 1, 2})}, {}, {2, 3, 0}},
        {"pulled", {.pull = 5}, {}, {1, 2, -5}},
        {"pulled past the eye", {.pull = 50}, {}, {1, 2, -19.2f}},
        {"fixed", {.fixedRotation = "01" + F({kPi / 2, 0, 0})}, {}, {1, 0, 2}},
        {"upright, on the camera's right", {.upright = "01"}, {5, 0, -20}, {5, 2, -19}},
        {"upright, on its left", {.upright = "01"}, {-5, 0, -20}, {-5, 2, -21}},
    };
    for (const Case& test : cases)
    {
        Start(test.billboard.Slot(), test.position);
        EXPECT_THAT(After(1).at(1).position, IsAt(test.topRight.x, test.topRight.y, test.topRight.z))
            << test.what;
    }

    PartSlot slot = Billboard{.quads = 2}.Slot();
    // With this switch the bundle's height of 7 is ignored, and the bottom corners stand just
    // above 0.
    slot.kindSwitch = "01";
    Start(slot, {0, 7, 0});
    const Vertices stack = After(1);
    ASSERT_THAT(stack, SizeIs(8));
    EXPECT_THAT(stack[7].position, IsAt(-1, 0.01, 0)) << "standing on the ground";
}

TEST_F(FXPart, ADecalLiesLevelTurnsAndShrinksToNothing)
{
    PartSlot slot = Decal{.height = F({0.5f})}.Slot();
    // The slope shortens the decal instead of tilting it: 4/5 of its half length 2 is 1.6. Its y
    // is 100 plus the height 0.5 and a lift of 0.01.
    const Vector3 uphill{0, 3, 4};
    Start(slot, {10, 100, 0}, &uphill);
    EXPECT_THAT(After(0.5f).at(2).position, IsAt(11, 100.51, 1.6));

    // Scale 2 makes the half sizes 2 and 4, and the quarter turn carries (2, 4) to (4, -2). The
    // height is not scaled.
    slot.spin = F({0, kPi / 2, 0});
    Start(slot);
    bundle.SetRotation({});
    bundle.SetScaled(true);
    bundle.SetScale(2);
    EXPECT_THAT(After(1).at(2).position, IsAt(4, 0.51, -2));

    // The width, 2 - 8, is held at 0, and the length 4 - 2 leaves a half of 1.
    Start(Decal{.growth = F({-8, -2, 0, 0})}.Slot());
    EXPECT_THAT(After(1).at(2).position, IsAt(0, 0.01, 1));
}

TEST_F(FXPart, ABoltAgesOnlyOnceItHasArrived)
{
    // Growing takes one second, so at 0.5 the bolt has come from 8 down to 4. Vertices 0 and 1 are
    // its start, 2 and 3 its end; 0 and 3 are opposite, so Center does not suit a bolt.
    PartSlot slot = Lightning{.growth = 1}.Slot();
    slot.fadeOutAndIn = F({5, 0});
    Start(slot);
    const Vertices half = After(0.5f);
    ASSERT_THAT(half, SizeIs(4));
    EXPECT_THAT(half[0].position, IsAt(0.5, 8, 0));
    EXPECT_THAT(half[3].position, IsAt(-0.5, 4, 0));
    EXPECT_THAT(draws[0].indices, testing::ElementsAre(0, 3, 1, 0, 2, 3));

    EXPECT_THAT(After(0.75f, 2).at(3).position, IsAt(-0.5, 0, 0));
    // Two seconds have been played, yet the lifetime of 2 is still whole. The next two frames use
    // it up.
    EXPECT_EQ(bundle.GetPart(0)->GetAge(), 0);
    EXPECT_THAT(After(1), SizeIs(4));
    EXPECT_THAT(After(1), IsEmpty()) << "a bolt does not wait for its fade-out";

    Start(slot);
    // Three frames end at 1.5. The fourth reaches the start time and counts in full, so the bolt
    // is already half grown.
    bundle.SetPartsStartTime(2);
    EXPECT_THAT(After(0.5f, 3), IsEmpty());
    EXPECT_THAT(After(0.5f).at(3).position, IsAt(-0.5, 4, 0)) << "one that starts later grows too";
}

TEST_F(FXPart, ABoltKeepsEachPathForAWhileAndCanBeAimed)
{
    Start(Lightning{.maxBends = 3, .minBends = 1, .jitter = 1, .flicker = 1}.Slot());
    // Both boxes, a wait of 300 ms, one bend, and its jitter.
    Random::Script({0, 0, 0, 0, 0, 0, 300, 0, 0, 50, 50});
    // Two pieces of four vertices each: 4 and 5 are the pair at the bend. It lies half way down,
    // at (0, 4, 0); a draw of 0 shifts x by the whole jitter to -1, and 50 shifts nothing.
    const Vertices first = After(0.2f);
    ASSERT_THAT(first, SizeIs(8));
    EXPECT_THAT(Lerp(first[4].position, first[5].position, 0.5f), IsAt(-1, 4, 0));
    EXPECT_EQ(After(0.2f, 2).at(4).position, first[4].position);
    EXPECT_NE(After(0.2f).at(4).position, first[4].position);

    Start(Lightning{}.Slot(), {1, 2, 3}, &kEast);
    auto& bolt = static_cast<CJ8FXLightningPart&>(*bundle.GetPart(0));
    bolt.SetEndBoxWorld(CJ8FXLightningPart::BoxAround({7, 0, 5}, 0), true);
    After(0.1f);
    EXPECT_THAT(*bolt.GetPosition(), IsAt(7, 0, 5));
}

TEST_F(FXPart, AModelGrowsScrollsAndCountsItsPositionTwice)
{
    PartSlot slot = Model{.scroll = "01" + F({1, 2}),
                          .scaleVelocity = F({2, 0, -9}),
                          .scaleAcceleration = F({0, 1 / 30.0f, 0})}
                        .Slot();
    slot.position = F({1, 0, 0});
    slot.fadeOutAndIn = F({0, 2});
    slot.flags = "C6000000";
    // The second run would differ if the first had changed the shape.
    for (int copy = 0; copy < 2; ++copy)
    {
        Start(slot);
        const gfx::ColorUvVertex corner = After(0.5f, 2).at(3);  // (4, 4, 2) in the mesh
        // The position is added before scaling and again after it. Scale x is 1 + 2, the
        // acceleration alone takes y to 2.5, and z, 1 - 9, is held at 0.
        EXPECT_THAT(corner.position, IsAt((4 + 1) * 3 + 1, 4 * 2.5, 0));
        EXPECT_EQ(corner.uv, (Vector2{1, 1})) << "one and two whole pictures further on";
        EXPECT_EQ(corner.color, 0x7FFFFFFFu);
        EXPECT_TRUE(draws[0].state.blending) << "while it fades, even a solid model blends";
        EXPECT_THAT(draws[0].indices, testing::ElementsAre(0, 1, 3, 0, 3, 2));
    }
}

TEST_F(FXPart, AModelPlaysItsShape)
{
    // Two keys: frame 2.5 wraps at the last of them.
    Start(Model{.shape = "fx\\keyed", .frameRate = F({2.5f})}.Slot());
    EXPECT_THAT(After(1).at(0).position, IsAt(1, 2, 0));

    Write("facing", Shape{.flags = "08000000"}.Text());
    Start(Model{.shape = "facing"}.Slot(), {5, 0, -20});
    EXPECT_THAT(After(1).at(2).position, IsAt(5, 0, -24));

    Write("flip", Shape{.textures = I(2) + F({10}) + Name("t0000.dxt") + Name("t0001.dxt")}.Text());
    for (const bool loops : {false, true})
    {
        PartSlot slot = Model{.shape = "flip", .loop = loops ? "01" : "00"}.Slot();
        slot.lifetime = 0;
        Start(slot);
        EXPECT_THAT(After(1.5f), SizeIs(4));
        EXPECT_THAT(After(1), SizeIs(loops ? 4 : 0));
    }

    Start(Model{}.Slot(), {0, 0, -100});
    EXPECT_THAT(After(1), IsEmpty()) << "behind the camera";

    // One part over the limit of 16 leaves the whole shape undrawn, not just the last part.
    for (const size_t parts : {16, 17})
    {
        Write("many", Shape{.parts = parts}.Text());
        Start(Model{}.Slot());  // lets go of the shape, so that it is read again
        Start(Model{.shape = "many"}.Slot());
        EXPECT_THAT(After(1), SizeIs(parts == 16 ? 64 : 0));
    }

    Write("broken", Shape{.mesh = ""}.Text());
    Start(Model{.shape = "broken"}.Slot());
    EXPECT_THAT(After(1), IsEmpty());
    EXPECT_TRUE(log.Contains("broken"));
}

TEST_F(FXPart, AShapeSavesWhatItLoadedButAMeshRefuses)
{
    const std::string gap = I(2) + F({5}) + Name("") + Name("t0001.dxt");
    // A bare key name is saved with the shape's folder in front, and a shape without a version
    // field is saved with version 0.
    const std::pair<Shape, Shape> cases[] = {
        {{.keys = "k", .parts = 2, .textures = gap}, {.keys = "fx\\k", .parts = 2, .textures = gap}},
        {{.version = ""}, {.version = "'kestrel0' 00000000"}},
    };
    for (const auto& [stored, saved] : cases)
    {
        Write("fx\\figure", stored.Text());
        CJ8FXShape shape;
        ASSERT_TRUE(shape.LoadFromFile("fx\\figure"));
        ByteWriter file;
        EXPECT_TRUE(shape.Save(file));
        EXPECT_EQ(ToHex(file.Data()), ToHex(Hex(saved.Text())));
    }

    FXPMesh mesh;
    ASSERT_TRUE(mesh.LoadFromFile("p"));
    // The refused save must leave the file loadable.
    EXPECT_FALSE(mesh.SaveToFile());
    EXPECT_TRUE(mesh.LoadFromFile("p"));
}
}  // namespace
