/*
 * Tests what reaches the screen from the alpha queue, the 2D helpers, the fade, the cool-down
 * timer and the colour correction. The queue's order and batching are read from recorded draws,
 * while the Pixels tests render to a small offscreen target and read single pixels back. Queue
 * fills entries of the shared alpha primitive manager, which draws and empties them in Render.
 * Blended results depend on what lies beneath, so the pixel tests clear the target before each new
 * picture.
 */
#include "base/Clock.h"
#include "engine/core/DelayTimer.h"
#include "engine/core/Dissolve.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8ColorCorrection.h"
#include "engine/core/ScreenDraw.h"
#include "settings/OptionMgr.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

#include <gmock/gmock.h>

namespace
{
using Quad = std::array<gfx::ColorVertex, 4>;

// Covers the screen while view and projection are the identity.
Quad ScreenQuad(Color color)
{
    // The corners run clockwise from the top left, the order in which a triangle fan makes two
    // triangles of them.
    return {{{{-1, 1, 0.5f}, color}, {{1, 1, 0.5f}, color}, {{1, -1, 0.5f}, color}, {{-1, -1, 0.5f}, color}}};
}

// Needs a free place in the queue, because the result of Add is used without a check. Callers keep
// the quad alive until Render and may still change the returned entry before it.
AlphaPrimitive& Queue(gfx::VertexSpan quad, float depth)
{
    AlphaPrimitive& entry = *CJ8AlphaPrimitiveMgr::Add();
    entry.depth = depth;
    entry.flags = render_flag::kNoLighting;
    entry.primitive = gfx::Primitive::TriangleFan;
    entry.vertices = quad;
    return entry;
}

TEST(AlphaQueue, DrawsBackToFrontWithEqualNeighboursTogether)
{
    TestEngine engine;
    DrawRecorder recorder(engine.Device());
    // Fog has to be on beforehand, or the kNoFog entry could not be told from its neighbours.
    engine.Device().SetFog(true);
    // Each quad's colour is its expected place in the drawing order. Quads 1 and 2 share the depth
    // 2.5 and must keep the order in which they were queued.
    const Quad quads[] = {ScreenQuad(0), ScreenQuad(1), ScreenQuad(2),
                          ScreenQuad(3), ScreenQuad(4), ScreenQuad(5)};
    Queue(quads[5], -300);
    Queue(quads[1], 2.5f);
    Queue(quads[3], 0).flags |= render_flag::kNoFog | render_flag::kNoDepthWrite;
    Queue(quads[2], 2.5f);
    Queue(quads[0], 1000);
    Queue(quads[4], -1);
    CJ8AlphaPrimitiveMgr::Render();

    std::vector<Color> order;
    for (const RecordedDraw& draw : recorder.draws)
    {
        // Each fan of four vertices comes out as six indices, so every sixth index begins another
        // quad, even where several share one draw.
        for (size_t i = 0; i < draw.indices.size(); i += 6)
            order.push_back(draw.Vertices<gfx::ColorVertex>()[draw.indices[i]].color);
    }
    EXPECT_THAT(order, testing::ElementsAre(0, 1, 2, 3, 4, 5));
    // Quad 3 has flags of its own and splits the batch: 0 to 2, then 3, then 4 and 5. The third
    // draw must have fog and depth writing back.
    ASSERT_EQ(recorder.draws.size(), 3u);
    EXPECT_FALSE(recorder.draws[1].state.fog || recorder.draws[1].state.depthWrite);
    EXPECT_TRUE(recorder.draws[2].state.fog && recorder.draws[2].state.depthWrite);
    EXPECT_FALSE(engine.Device().State().blending);
    EXPECT_EQ(CJ8AlphaPrimitiveMgr::GetCount(), 0u);
}

TEST(AlphaQueue, AFullQueueRefusesMoreAndDrawsAllItHas)
{
    TestEngine engine;
    LogCapture log;
    const Quad quad = ScreenQuad(kWhite);
    // A NAN depth compares false with everything, which can upset a sort. Every seventh entry has
    // one, and none may be lost.
    for (size_t i = 0; i < CJ8AlphaPrimitiveMgr::kCapacity; ++i)
        Queue(quad, i % 7 == 0 ? NAN : static_cast<float>(i));
    EXPECT_FALSE(CJ8AlphaPrimitiveMgr::AddOrLog());
    EXPECT_FALSE(CJ8AlphaPrimitiveMgr::AddOrLog());
    // Two refusals leave one line in the log, so a full queue does not repeat its message.
    EXPECT_EQ(log.LinesWith("Alpha primitive buffer").size(), 1u);

    CJ8AlphaPrimitiveMgr::Render();
    EXPECT_EQ(engine.Device().Stats().primitives, 2 * CJ8AlphaPrimitiveMgr::kCapacity);
}

// The members are built in this order: the installation exists before the engine starts and
// outlives it. The target is 32 x 32, so valid coordinates run from 0 to 31.
class Pixels : public testing::Test
{
protected:
    Pixels() { m_engine.Engine().Clear(kBlack); }

    Color At(int x, int y) { return PixelAt(m_engine.Device(), x, y); }

    TempInstallation m_installation;
    TestEngine m_engine{platform::WindowKind::Offscreen, {32, 32}};
    DrivenClock m_clock;
};

TEST_F(Pixels, TheQueueTakesAlphaFromTextureVertexOrFactor)
{
    const auto texture = m_engine.Device().CreateTexture({1, 1});
    texture->Write(std::array<Color, 1>{0x80FFFFFF});
    const Quad quad = ScreenQuad(0x40FF0000);

    struct Case
    {
        uint32_t flags;
        std::optional<uint8_t> factor;
        Color pixel;
    };
    // The texture's alpha 0x80 counts in each case. Alone it leaves red at 0x80; times the vertex
    // alpha 0x40 it gives 0x80 * 0x40 / 0xFF = 0x20; times the factor 0xC0 it gives 0x60.
    for (const Case& c :
         {Case{0, {}, 0x800000}, {render_flag::kDiffuseAlpha, {}, 0x200000}, {0, 0xC0, 0x600000}})
    {
        m_engine.Engine().Clear(kBlack);
        AlphaPrimitive& entry = Queue(quad, 1);
        entry.texture = texture.get();
        entry.flags |= c.flags;
        entry.factorAlpha = c.factor;
        CJ8AlphaPrimitiveMgr::Render();
        EXPECT_TRUE(ColorNear(At(16, 16), c.pixel));
    }
}

TEST_F(Pixels, RectanglesAndPointsLandOnTheirPixels)
{
    DrawRectOutline({2, 2, 10, 10}, 0x80FFFFFF);
    DrawFilledRect({4, 4, 6, 6}, 0xFF00FF00);
    DrawScreenPoints(std::array{gfx::ScreenVertex{.x = 20, .y = 20, .color = 0xFF0000FF}}, 5);

    // Right and bottom edges are exclusive: the outline to 10 ends on pixel 9. It is one pixel
    // wide, so (3, 3) stays black. A point of size 5 at 20 covers 18 to 22.
    const std::pair<Point, Color> expected[] = {
        {{2, 2}, 0x808080}, {{9, 9}, 0x808080}, {{9, 5}, 0x808080}, {{10, 5}, 0},         {{3, 3}, 0},
        {{4, 4}, 0x00FF00}, {{5, 5}, 0x00FF00}, {{6, 5}, 0},        {{18, 22}, 0x0000FF}, {{23, 20}, 0},
    };
    for (const auto& [point, color] : expected)
        EXPECT_TRUE(ColorNear(At(point.x, point.y), color)) << point.x << ", " << point.y;
}

TEST_F(Pixels, TheFadeCoversTheScreenAndFinishesWhenItIsDrawn)
{
    CDissolve fade("missing.bmp", 2);
    // The time adds up over the calls, but the target starts white each time, or earlier fades
    // would darken the result further. The corner pixel shows that the cover reaches the edge.
    const auto shownAfter = [&](float seconds) {
        m_engine.Engine().Clear(kWhite);
        fade.Tick(seconds);
        fade.Render();
        return At(31, 31);
    };
    // A quarter of the 2 seconds has passed, so black covers a quarter and leaves 0xFF * 0.75 =
    // 0xBF. The missing image does not stop the fade.
    EXPECT_TRUE(ColorNear(shownAfter(0.5f), 0xBFBFBF));
    EXPECT_FALSE(fade.IsFinished());
    EXPECT_TRUE(ColorNear(shownAfter(1.6f), 0));
    EXPECT_TRUE(fade.IsFinished());

    fade.SetFinished(false);
    fade.SetDirection(CDissolve::Direction::ToTransparent);
    fade.SetElapsed(0);
    // With no time elapsed nothing is covered, even in this direction. After half a second three
    // quarters of the black remain, which leaves 0x40.
    EXPECT_TRUE(ColorNear(shownAfter(0), kWhite));
    EXPECT_TRUE(ColorNear(shownAfter(0.5f), 0x404040));
}

TEST_F(Pixels, ACoolDownSweepsClockwiseAndThenFlashes)
{
    constexpr Color kIcon = 0xFF808080;
    CDelayTimer timer;
    // The quarters, clockwise from the top right: shaded, plain or bright.
    const auto shownAfter = [&](double seconds) {
        m_clock.Advance(seconds);
        m_engine.Engine().Clear(kIcon);
        timer.Tick();
        // The fan must fill the target from its top left corner: the rectangle gives the size of
        // 32 x 32, and its offset of 100 does not move the fan.
        timer.BuildFan({}, {100, 100, 132, 132},
                       timer.IsSweeping() ? CDelayTimer::Phase::Sweep : CDelayTimer::Phase::Flash);
        timer.Render();
        std::string quarters;
        for (const Color pixel : {At(30, 1), At(30, 30), At(1, 30), At(1, 1)})
            quarters += pixel < kIcon ? '#' : pixel == kIcon ? '.' : '*';
        return quarters;
    };

    timer.Start(0, 0, true, 0.3f);
    EXPECT_EQ(shownAfter(0), "....");
    // With 45 of 60 seconds left, the first quarter is already clear. 30 seconds later 15 are
    // left, which is the last quarter; 15.1 more pass the end and start the flash.
    timer.Start(60, 45, false, 0.3f);
    EXPECT_EQ(shownAfter(0), ".###");
    EXPECT_EQ(shownAfter(30), "...#");
    EXPECT_EQ(shownAfter(15.1), "****");
    EXPECT_EQ(shownAfter(0.3), "....");

    timer.StartRemaining(8, GetElapsedTime(), 0);
    EXPECT_EQ(shownAfter(0), "####");
    // The flash replaces the running sweep at once, but its brightness does not show at time 0.
    timer.StartFlash(0.7f, 0.1f);
    EXPECT_EQ(shownAfter(0), "....");
    EXPECT_EQ(shownAfter(0.5), "****");
}

TEST(ColorCorrection, AppliesToAFullScreenOnly)
{
    TempInstallation installation;
    TestEngine engine;
    COptionMgr options;
    options.color.channels[0].brightness = 10;
    CJ8ColorCorrection::Init(true);
    EXPECT_EQ(engine.Device().GetGammaRamp().red[100], 100);

    // Full screen comes first, so the windowed pass also proves that the ramp goes back from 110
    // to 100. The options are never handed over; the correction finds them by itself.
    for (const bool windowed : {false, true})
    {
        ASSERT_TRUE(engine.Engine().Reset(windowed, 1024, 768));
        CJ8ColorCorrection::ApplyGammaRamp();
        EXPECT_EQ(engine.Device().GetGammaRamp().red[100], windowed ? 100 : 110);
    }
}
}  // namespace
