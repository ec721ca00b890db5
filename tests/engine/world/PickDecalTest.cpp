/*
 * Drives the pick decal with a tiny ring effect and checks which texture it draws and when it
 * stops. The fixture writes the files before Init, and each Frame advances the clock, ticks,
 * renders and returns that frame's draws alone.
 */
#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/world/J8PickDecal.h"
#include "tests/engine/fx/BundleRecords.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

namespace
{
class PickDecal : public testing::Test
{
protected:
    PickDecal()
    {
        // The blue texture is 4 wide and the red one 8, so the width alone tells which of them a
        // draw uses.
        ground::SaveTexture("fx\\shape\\txtr\\pick_01_bl_st.dxt", {4, 1}, std::vector(4, kWhite));
        ground::SaveTexture("fx\\shape\\txtr\\pick_01_re_no.dxt", {8, 1}, std::vector(8, kWhite));
        platform::SaveFile("t0000.dxt", Hex(records::kTexture));
        platform::SaveFile("m", Hex(records::kEffectMesh));
        platform::SaveFile("ring.fxb", Hex(records::BundleOf({{.lifetime = "00000000", .loop = "01"}})));
        ground::LookAt({0, 0, -20}, {});
        decal.Init();
    }

    std::vector<RecordedDraw> Frame(float seconds = 0.01f)
    {
        clock.AdvanceFrame(seconds);
        // A new recorder for each frame keeps earlier draws out of the result. The alpha primitive
        // manager has to render before the draws are copied out.
        DrawRecorder recorder(engine.Device());
        decal.Tick();
        decal.Render();
        CJ8AlphaPrimitiveMgr::Render();
        return recorder.draws;
    }

    TempInstallation installation;
    DrivenClock clock;
    TestEngine engine;
    CJ8PickDecal decal;
};

TEST_F(PickDecal, TheRingTakesItsKindsTextureUntilItExpires)
{
    decal.LoadCursor("ring.fxb");
    Frame();
    EXPECT_TRUE(decal.IsTargetInactive()) << "the program's first tick expires it";
    EXPECT_TRUE(Frame().empty());

    decal.SetTargetInactive(false);
    decal.SetKind(CJ8PickDecal::Kind::Blue);
    // After reactivation, frames of 4 and 5 seconds leave the ring active, and one more second, 10
    // in all, expires it. A missing draw makes at(0) throw instead of reading past the end.
    EXPECT_EQ(Frame(4).at(0).state.stages[0].texture->Width(), 4);
    decal.SetKind(CJ8PickDecal::Kind::Red);
    EXPECT_EQ(Frame(5).at(0).state.stages[0].texture->Width(), 8);
    EXPECT_FALSE(decal.IsTargetInactive());
    Frame(1);
    EXPECT_TRUE(decal.IsTargetInactive());
}

TEST_F(PickDecal, TheSkillDecalIsDrawnOnlyWhileShown)
{
    decal.LoadSkillDecal("ring.fxb");
    EXPECT_TRUE(Frame().empty());
    decal.ShowSkillDecal(true);
    EXPECT_EQ(Frame().size(), 1u);
}

TEST_F(PickDecal, ADamagedEffectIsReportedAndDrawsNothing)
{
    const LogCapture log;
    platform::SaveFile("bad.fxb", Hex("02000000"));
    decal.LoadCursor("bad.fxb");
    EXPECT_TRUE(log.Contains("Cursor 파일을 찾을 수 없습니다."));
    // With no effect loaded, setting the kind and the scale must still be harmless.
    decal.SetKind(CJ8PickDecal::Kind::Grey);
    decal.SetTargetScale(2);
    EXPECT_TRUE(Frame().empty());
}
}  // namespace
