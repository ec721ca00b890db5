/*
 * Sets off seven effects at staggered moments so that one picture catches each at a chosen age,
 * then checks which kinds of part have drawn something and that all of it is gone in the end.
 * Stage holds the engine, a clock that moves only by Tick, and the effects; its first drawing,
 * made with no effects, is the standard for the last.
 */
#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/fx/J8FXManager.h"
#include "engine/fx/J8FXPart.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

#include <gmock/gmock.h>
#include <set>

namespace
{
constexpr float kFrameSeconds = 1.0f / 60;
constexpr Color kNight = 0xFF141A2A;

struct Exhibit
{
    int32_t number;
    Vector3 position;
    int age;  // in frames, when the picture is taken
};

// The first entry must have the greatest age, because the countdown in the test starts from it. An
// older one further down would never be set off.
constexpr Exhibit kExhibits[] = {
    {506, {-6.5f, 0, 3}, 240}, {503, {-4.6f, 0, -2}, 90}, {505, {-1.2f, 0, 2}, 60},  {502, {4.2f, 0, -2}, 20},
    {504, {3.2f, 0, 3}, 19},   {3, {-0.4f, 0, -3}, 11},   {501, {6.6f, 2.6f, 3}, 8},
};

// The members are built in the order they are declared, so the engine is there before the effects
// and before the camera is applied, and it outlives the effects.
class Stage
{
public:
    Stage()
    {
        CJ8Camera camera;
        camera.SetVectors({0, 4.5f, -9.5f}, {0, 1.6f, 0}, {0, 1, 0});
        camera.Apply();
    }

    CJ8FXManager& Effects() { return m_effects; }

    void Tick()
    {
        m_clock.AdvanceFrame(kFrameSeconds);
        m_effects.Tick();
    }

    platform::Image Draw()
    {
        gfx::Device& device = m_engine.Device();
        device.Clear(kNight);
        device.SetLighting(false);
        // The far edge has the colour of the background, so the ground fades into it without a
        // visible line.
        const gfx::ColorVertex ground[] = {{{-40, 0, -8}, 0xFF2A3230},
                                           {{-40, 0, 14}, kNight},
                                           {{40, 0, 14}, kNight},
                                           {{40, 0, -8}, 0xFF2A3230}};
        device.Draw(gfx::Primitive::TriangleFan, ground);
        // Parts may only queue their primitives here; the call after it draws the queue, so the
        // two must stay in this order.
        m_effects.Render();
        CJ8AlphaPrimitiveMgr::Render();
        return device.ReadBackBuffer();
    }

private:
    TempInstallation m_installation{TempInstallation::Contents::Sample};
    DrivenClock m_clock;
    TestEngine m_engine{platform::WindowKind::Offscreen, {1280, 720}};
    CJ8FXManager m_effects;
};
}  // namespace

TEST(Journey, Effects)
{
    Stage stage;
    const LogCapture log;
    const platform::Image empty = stage.Draw();

    std::vector<const CJ8FXBundle*> bundles;
    for (int framesLeft = kExhibits[0].age; framesLeft > 0; --framesLeft)
    {
        for (const Exhibit& exhibit : kExhibits)
        {
            // Set off before the tick, so an effect of age 8 starts with 8 ticks left and has had
            // exactly 8 when the picture is taken.
            if (exhibit.age == framesLeft)
                bundles.push_back(stage.Effects().TriggerFX(exhibit.number, exhibit.position));
        }
        stage.Tick();
    }
    SaveShot(stage.Draw(), "effects");
    stage.Tick();
    ASSERT_EQ(stage.Effects().GetCount(), std::size(kExhibits));

    std::set<FXPartKind> kinds;
    for (const CJ8FXBundle* bundle : bundles)
    {
        for (size_t slot = 0; CJ8FXPart* part = bundle->GetPart(slot); ++slot)
        {
            // A part counts only if rendering it makes the queue longer, so one that runs but
            // shows nothing does not add its kind.
            const size_t queued = CJ8AlphaPrimitiveMgr::GetCount();
            if (part->IsRunning())
                part->Render();
            if (CJ8AlphaPrimitiveMgr::GetCount() > queued)
                kinds.insert(part->GetKind());
        }
        stage.Effects().StopFX(bundle->GetHandle());
    }
    // The loop above queued primitives without drawing them; left in place, they would turn up in
    // the next picture.
    CJ8AlphaPrimitiveMgr::Clear();
    EXPECT_EQ(kinds.size(), 6u);
    // Stopping lets an effect run out instead of cutting it off, so something must still be
    // visible.
    EXPECT_FALSE(stage.Draw().pixels == empty.pixels);

    // The last petals take a few seconds to land.
    for (float seconds = 0; seconds < 5; seconds += kFrameSeconds)
        stage.Tick();
    EXPECT_EQ(stage.Effects().GetCount(), 0u);
    EXPECT_TRUE(stage.Draw().pixels == empty.pixels);
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}
