/*
 * Plays clips on a test character and checks the frames, the position of one joint, the events and
 * effects that clips set off, and the level of detail. Two clips are used: a walk that loops and a
 * strike that stops at its end. Most tests choose a clip, advance it with Step or Tick, then read
 * the state; the expected numbers depend on the order and length of those steps.
 */
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/fx/J8FXBundle.h"
#include "tests/engine/character/CharacterFiles.h"
#include "tests/engine/fx/BundleRecords.h"

namespace
{
constexpr int kWalk = 0;
constexpr int kStrike = 1;

class CharacterAnimation : public CharacterFixture
{
protected:
    // Joint 1 moves along x in both clips, so its x shows which clip drives it and how far that
    // has come.
    Vector3 Hand() const { return m_hero.GetJointMatrix(1)->GetPos(); }
};
}  // namespace

TEST_F(CharacterAnimation, LoopsOrHoldsItsLastFrame)
{
    EXPECT_EQ(m_hero.SetAnimation(kWalk, false, false, 0), -1);
    Step(0.5f);
    EXPECT_THAT(Hand(), IsAt(1.5, 2, 0));
    // This step passes the end of the loop, which starts again at frame 0 and not at the time left
    // over. A loop does not count its ends.
    Step(0.6f);
    EXPECT_EQ(m_hero.Primary().frame, 0);
    EXPECT_EQ(m_hero.Primary().endCount, 0);

    // There is no clip 2. The walk stays current, as the next call shows by returning it as the
    // clip before.
    EXPECT_EQ(m_hero.SetAnimation(2), -1);
    EXPECT_EQ(m_hero.SetAnimation(kStrike, false, false, 0), kWalk);
    m_hero.SetSpeed(2);
    Step(0.45f);
    Step(0.1f);
    // Arriving at the last frame does not count as the end yet; the step after it does.
    Step(0.1f);
    EXPECT_EQ(m_hero.Primary().frame, 60);
    EXPECT_EQ(m_hero.Primary().endCount, 0);
    Step(0.1f);
    EXPECT_GT(m_hero.Primary().endCount, 0);
}

TEST_F(CharacterAnimation, BlendsIntoANewClipButNotIntoTheSameLoop)
{
    m_hero.SetAnimation(kWalk, false, false, 0);
    // Choosing the loop that is playing already must not start a blend.
    m_hero.SetAnimation(kWalk);
    EXPECT_EQ(m_hero.Primary().blendTime, 0);

    Step(0.1f);
    m_hero.SetAnimation(kStrike);
    Step(0.125f);
    // The strike is at frame 30 while the hand is still on its way from the walk's pose. After the
    // tick below the strike alone places it.
    EXPECT_EQ(m_hero.Primary().frame, 30);
    EXPECT_THAT(Hand(), IsAt(1.5, 2, 0));

    m_hero.Tick(50);
    EXPECT_THAT(Hand(), IsAt(5, 2, 0));
}

TEST(AnimState, PlaysASegmentAtItsOwnSpeedInEveryRound)
{
    const J8AnimClip clip{
        .endFrame = 60, .frameRate = 10, .loop = true, .segments = {{10, 20, 0.5f}, {40, 50, 2}}};
    AnimState state;
    state.clip = &clip;
    // Set by hand, as the state is used here without a character that would choose the first
    // segment.
    state.segment = clip.segments[0];

    // A step of one second is 10 frames, 5 in the first segment and 20 in the second. The speed is
    // that of the place where the step begins: from 40 it leads to 60, although the segment ends
    // at 50. The list runs through twice to show that the first segment applies again after the
    // loop.
    for (const float frame : {10, 15, 20, 30, 40, 60, 0, 10, 15, 20, 30, 40, 60})
    {
        state.AdvancePrimary(1);
        EXPECT_EQ(state.frame, frame);
    }
}

TEST_F(CharacterAnimation, TheSecondaryLayerDrivesItsJointsAndFadesOut)
{
    m_hero.SetAnimation(kWalk, false, false, 0);
    // The layer is filled in directly, beside the walk that goes on in the primary one. Half a
    // second later the hand follows the strike at 4.5, not the walk at 1.5.
    m_hero.Secondary().clip = m_hero.GetAnimClip(kStrike);
    m_hero.Secondary().frame = 30;
    Step(0.5f);
    EXPECT_THAT(Hand(), IsAt(4.5, 2, 0));

    Step(0.6f);
    Step(0.3f);
    EXPECT_EQ(m_hero.Secondary().clip, nullptr);
    // The walk alone again. It began anew in the step of 0.6 and is 0.3 seconds in, which at 1.5
    // for half a second makes 0.9.
    EXPECT_THAT(Hand(), IsAt(0.9, 2, 0));
}

TEST_F(CharacterAnimation, ReportsEachEventInTheStepThatReachesIt)
{
    // Sounds and motions belong to the one step that passes them, while the mount stays until
    // another event changes it. From 30 to 47 the sounds 0x1 and 0x1100 join to 0x1101, but of the
    // two motions the later one, 2, remains.
    const struct
    {
        float frame;
        int sounds, motion, mount;
    } steps[] = {
        {30, 0, 0, 0}, {33, 0x1, 0, 1}, {34, 0, 0, 1}, {40, 0x1100, 1, 1},
        {46, 0, 2, 1}, {50, 0, 0, 0},   {30, 0, 0, 0}, {47, 0x1101, 2, 1},  // a long frame meets them all
    };
    m_hero.SetStance(0);
    m_hero.SetAnimation(kStrike);
    for (const auto& step : steps)
    {
        SCOPED_TRACE(step.frame);
        m_hero.Tick(step.frame);
        m_hero.ApplyPassedClipEvent();
        EXPECT_EQ(m_hero.GetSoundEventFlags(), step.sounds);
        EXPECT_EQ(m_hero.GetMotionEvent(), step.motion);
        EXPECT_EQ(m_hero.GetPlug(0)->GetMountIndex(), step.mount);
    }
}

TEST_F(CharacterAnimation, AHeldPlugHasMountsOfItsOwn)
{
    m_hero.PlugAlloc(2);
    // Two plugs were allocated, with the indices 0 and 1, so 2 is refused.
    EXPECT_FALSE(m_hero.SetHeldPlug(2, m_hero.GetPlug(1), false));
    EXPECT_TRUE(m_hero.SetHeldPlug(1, m_hero.GetPlug(1), false));

    m_hero.SwitchPlugMounts(false);
    EXPECT_EQ(m_hero.GetPlug(0)->GetMountIndex(), -1) << "there is no stance yet";
    m_hero.SetStance(4);
    m_hero.SwitchPlugMounts(false);
    EXPECT_EQ(m_hero.GetPlug(0)->GetMountIndex(), 1);
    // Plug 1 is the held one. In the same stance it has mount 0 where the other has 1.
    EXPECT_EQ(m_hero.GetPlug(1)->GetMountIndex(), 0);
}

TEST_F(CharacterAnimation, AnActionEffectReplacesItsEarlierCopyAndGoesWhenEnded)
{
    // One entry is left: the second 0 takes the place of the first, and 1 and -1 add none.
    for (const int index : {0, 0, 1, -1})
        m_hero.TriggerFXPlugByIndex(index);
    EXPECT_EQ(m_hero.GetActionFXPlugList()->GetCount(), 1);
    m_hero.TickFXEvents();
    EXPECT_EQ(m_hero.GetActionFXPlugList()->GetCount(), 0);
}

TEST_F(CharacterAnimation, EachClipStartsTheEndlessPartsOfItsEffectsOnce)
{
    using namespace character_files;
    // A lifetime of 0 with the loop flag set makes a part that does not end by itself.
    const records::MeshSlot endless{.lifetime = "00000000", .loop = "01"};
    Save("t0000.dxt", records::kTexture);
    Save("m", records::kEffectMesh);
    Save("aura.fxb", records::BundleOf({endless}));
    Save("aura.fxplug", EffectPlugs("aura.fxb"));
    CJ8Chr other;
    m_hero.CopyTo(other);
    // Triggers the effect anew and tells whether its endless part was started this time. Asking
    // thus changes the state, and the order of the expectations below matters.
    const auto hasAura = [](CJ8Chr& character) {
        character.TriggerFXPlugByIndex(0);
        return character.GetActionFXPlugList()->GetPlug(0)->GetBundle()->GetPart(0) != nullptr;
    };

    for (CJ8Chr* character : {&m_hero, &other})
    {
        character->SetFXPlugListByName("aura.fxplug");
        character->SetAnimation(kStrike);
    }
    EXPECT_TRUE(hasAura(m_hero));
    EXPECT_TRUE(hasAura(other)) << "whatever those beside it do";
    EXPECT_FALSE(hasAura(m_hero)) << "in the clip's next round";
    // Choosing the clip again counts as a new start, even though it is the same one.
    m_hero.SetAnimation(kStrike);
    EXPECT_TRUE(hasAura(m_hero));
}

TEST_F(CharacterAnimation, ChoosesItsLevelOfDetail)
{
    // At 60 the character is beyond the sight of 50 and is culled, unless its owner kind is 3 or
    // an option exempts it. At -30 kind 3 is culled as well, so distance can't be the reason
    // there.
    const struct
    {
        float z;
        CJ8Chr::Options options;
        int level;
    } cases[] = {
        {0, {}, 0},
        {20, {}, 1},
        {20, {.levelByDistance = false}, 0},
        {-30, {.ownerKind = 3}, -1},
        {60, {}, -1},
        {60, {.ownerKind = 3}, 1},
        {60, {.cullAtFarDistance = true}, 1},
        {60, {.noDistanceCull = true}, 1},
    };
    m_camera.SetCharacterSight(50);
    m_camera.Apply();
    for (const auto& test : cases)
    {
        m_hero.PosSet(0, 0, test.z);
        m_hero.GetOptions() = test.options;
        // No time passes, but the level is chosen again for the new place and options.
        Step(0);
        EXPECT_EQ(m_hero.GetLevel(), test.level) << "case " << &test - cases;
    }

    m_hero.Release();
    Step(0);
    EXPECT_EQ(m_hero.GetLevel(), CJ8Chr::kCulled);
}
