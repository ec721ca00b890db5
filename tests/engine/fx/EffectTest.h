/*
 * Gives effect tests an engine without real time, a camera, a texture and a bundle to work on.
 * Text in the notation of Hex becomes files or is loaded directly, and Frame turns a step of time
 * into a list of draws. Effects passed to Frame need a Tick and a Render method.
 */
#pragma once

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXPart.h"
#include "platform/Files.h"
#include "tests/engine/fx/BundleRecords.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

// A bundle at the origin, seen from (0, 0, -20).
class EffectTest : public testing::Test
{
protected:
    EffectTest()
    {
        Write("t0000.dxt", records::kTexture);

        ground::LookAt({0, 0, -20}, {0, 0, 0});
        g_CameraState.characterSight = 50;
    }

    static void Write(const char* name, const std::string& text) { platform::SaveFile(name, Hex(text)); }

    // Succeeds only if the bundle also took the last byte, so a loader that stops too early fails.
    bool Load(const std::string& text)
    {
        const Bytes bytes = Hex(text);
        LoadContext file(bytes);
        return bundle.Load(file) && file.AtEnd();
    }

    std::string Saved()
    {
        ByteWriter file;
        EXPECT_TRUE(bundle.Save(file));
        return ToHex(file.Data());
    }

    // What one frame of this length draws.
    template <class Effects>
    std::vector<RecordedDraw> Frame(Effects& effects, float seconds)
    {
        // The clock moves first because Tick works with the new frame time. The recorder starts
        // after Tick, and the manager of transparent primitives renders last, so that its draws
        // are recorded too.
        clock.AdvanceFrame(seconds);
        effects.Tick();
        DrawRecorder recorder(engine.Device());
        effects.Render();
        CJ8AlphaPrimitiveMgr::Render();
        return recorder.draws;
    }

    FXPartState StateOf(size_t part) const { return bundle.GetPart(part)->GetState(); }

    // Members are destroyed in reverse order, so the bundle goes first, while the engine and the
    // files still exist.
    TempInstallation installation{TempInstallation::Contents::Sample};
    DrivenClock clock;
    TestEngine engine;
    LogCapture log;
    CJ8FXBundle bundle;
};
