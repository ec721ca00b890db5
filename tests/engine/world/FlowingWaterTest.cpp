/*
 * Checks how flowing water is loaded, scrolled and drawn. OneStrip writes a file with a single
 * strip, the test moves the clock by hand, and a recorder keeps what Render sends to the device.
 * Each round moves the clock, ticks and renders, in that order.
 */
#include "engine/world/WaterFallMgr.h"

#include "base/Clock.h"
#include "tests/engine/core/Records.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

namespace
{
// From (0, 4, 0), one to the left and two to the right, down to (0, 0, 1), half a unit each way.
Bytes OneStrip(const std::string& speed = "0000003F")
{
    ByteWriter file;
    file.Append(Hex("01000000" + speed +
                    "FFFFFFFF"
                    "00000000 00008040 00000000  00000040 00000000 00000000  0000803F 00000040"
                    "00000000 00000000 0000803F  0000803F 00000000 00000000  0000003F 0000003F"));
    return file.Zeros(96).FixedText("foam.dxt", 255).FixedText("", 255).Zeros(2).Data();
}

class FlowingWater : public testing::Test
{
protected:
    TempInstallation installation;
    TestEngine engine;
    DrivenClock clock;
    CWaterFallMgr water;
};
}  // namespace

TEST_F(FlowingWater, ScrollsItsTextureAlongBothSidesOfAStrip)
{
    // The strip names only foam.dxt; the loader looks for it in this folder.
    ground::SaveTexture("World\\ENV\\foam.dxt", {1, 1}, {kWhite});
    platform::SaveFile("zone.flw", OneStrip());
    ASSERT_TRUE(water.Load("zone.flw"));

    const DrawRecorder recorder(engine.Device());
    // Half a second at speed 0.5 adds 0.25. An offset of exactly 1 is still shown, and the step
    // beyond it starts again at 0, not at 0.25.
    for (const float offset : {0.25f, 0.5f, 0.75f, 1.0f, 0.0f})
    {
        clock.Advance(0.5);
        water.Tick();
        water.Render();
        EXPECT_EQ(recorder.draws.back().Vertices<gfx::UvVertex>()[2].uv, (Vector2{1, 1 - offset}));
    }

    const RecordedDraw& draw = recorder.draws.back();
    const auto corners = draw.Vertices<gfx::UvVertex>();
    EXPECT_THAT(corners[0].position, IsAt(-1, 4, 0));
    EXPECT_THAT(corners[1].position, IsAt(2, 4, 0));
    EXPECT_THAT(corners[2].position, IsAt(0.5f, 0, 1));
    // Two triangles for the front and two for the back make 12 indices.
    EXPECT_EQ(draw.indices.size(), 12u);
    EXPECT_NE(draw.state.stages[0].texture, nullptr);
    EXPECT_FALSE(draw.state.depthWrite);
    // Render has to turn depth writing on again for whatever is drawn next.
    EXPECT_TRUE(engine.Device().State().depthWrite);
}

TEST_F(FlowingWater, IsEmptyAfterAMissingOrDamagedFile)
{
    Bytes cut = OneStrip();
    cut.pop_back();
    platform::SaveFile("cut.flw", cut);
    platform::SaveFile("nan.flw", OneStrip("0000C07F"));

    const LogCapture log;
    for (const char* name : {"missing.flw", "cut.flw", "nan.flw"})
    {
        // A good file is loaded first, so the count of 0 comes from the failed load.
        ASSERT_TRUE(ground::Load(water, OneStrip()));
        EXPECT_FALSE(water.Load(name));
        EXPECT_EQ(water.GetCount(), 0u);
        EXPECT_TRUE(log.Contains(name));
    }
}
