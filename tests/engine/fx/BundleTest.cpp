/*
 * Tests effect bundles from the file to the screen: loading and saving, the life of their parts,
 * the drawing of meshes, and the managers that start bundles by number or by name. Bundles are
 * built as text from slots and loaded through the fixture. Each Frame call advances the clock,
 * ticks and returns the draws, so the tests see time pass in exact steps. Unless a slot says
 * otherwise, a part lives for 2 s and then fades out for 0.5 s.
 */
#include "engine/fx/FXBundleList.h"
#include "engine/fx/FXRef.h"
#include "engine/fx/J8FXManager.h"
#include "engine/fx/J8FXVtxAniMeshPart.h"
#include "engine/sound/J8SoundMgr.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "tests/engine/fx/EffectTest.h"

using namespace records;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
using Vertex = gfx::NormalColorUvVertex;

// Supplies a mesh, a good and a damaged bundle file, and a table that gives the two bundles their
// effect numbers.
class Bundle : public EffectTest
{
protected:
    Bundle()
    {
        Write("m", kEffectMesh);
        Write("a.fxb", BundleOf({{}}));
        // Effect 7 is "a.fxb" with the click sound, and effect 8 "bad.fxb".
        Write("Data\\tb_FX_Table.tbl", "04000000 06000000 06000000 07000000 06000000  02000000"
                                       "00000000 07000000 05000000 'a.fxb' 28230000"
                                       "01000000 08000000 07000000 'bad.fxb' 00000000");
        // The file ends right after its version, so any attempt to load it fails and is logged.
        Write("bad.fxb", "02000000");
    }

    // Loads the slots and begins to play them from time zero. A failed assertion here leaves this
    // function but not the test that called it.
    void Start(const std::vector<MeshSlot>& slots)
    {
        ASSERT_TRUE(Load(BundleOf(slots)));
        bundle.Reset();
        bundle.Restart();
    }
};

TEST_F(Bundle, SavesWhatItLoaded)
{
    // The three slots cover the current layout with its loop flag before the mesh, the previous
    // one with the flag after the mesh, and a colour table of 64 hexadecimal, or 100, entries.
    const std::string file = BundleOf({
        {.startTime = "0000003F", .velocity = "0000803F 00000040 0000003F", .loop = "01"},
        {.versions = "01 03", .extras = "01000000 02000000 03000000", .loop = "", .oldLoop = "01"},
        {.blending = "02000000 04000000 0000803F 00000040 82050000",
         .colors = "01 64000000" + Repeat("11223344", 100),
         .rotation = "0000803F 00000000 00000040"},
    });
    ASSERT_TRUE(Load(file));
    // Passing the text through Hex and ToHex removes its spaces and quoted strings, so that both
    // sides are written alike.
    EXPECT_EQ(Saved(), ToHex(Hex(file)));

    // The second slot has its loop flag in the old place, and it must count all the same.
    EXPECT_TRUE(bundle.GetPart(1)->IsEndless());
    const FXPartRecord& third = bundle.GetPart(2)->GetRecord();
    // The two times after the blend factors are the fade-out, here 1, and then the fade-in, here
    // 2.
    EXPECT_EQ(third.fadeIn, 2);
    EXPECT_TRUE(!third.render.blending && !third.render.depthTest && !third.render.depthWrite &&
                third.render.lighting && third.render.cull == gfx::Cull::CounterClockwise);
}

TEST_F(Bundle, OlderFilesAreSavedUnderTheVersionsOfTheLayoutWritten)
{
    const MeshSlot oldest{.versions = "00 01",
                          .blending = "00000000  05000000 06000000 0000003F 00000000",
                          .extras = "",
                          .loop = "",
                          .oldLoop = "01",
                          .rotation = ""};
    // The oldest layout lacks the flags, the extras and the rotation. Saving fills in C6 and zeros
    // for them and raises the versions from 00 01 to 01 03, not to the newest 01 04, because the
    // loop flag stays behind the mesh.
    const MeshSlot raised{.versions = "01 03",
                          .blending = "05000000 06000000 0000003F 00000000 C6000000",
                          .loop = "",
                          .oldLoop = "01"};
    // Code 63 is unknown and takes up one slot: one mesh, one unknown and 14 empty slots make 16.
    // It is saved as an empty slot.
    ASSERT_TRUE(Load("01000000 00007A44 0000803F 00" + oldest.Text() + "63000000" + Repeat(kEmptySlot, 14)));
    EXPECT_EQ(Saved(), ToHex(Hex(BundleOf({raised}))));

    // The first version has eight slots, and nothing follows the codes that it does not know.
    ASSERT_TRUE(Load("00000000 00007A44 0000803F 00  05000000 06000000 FFFFFFFF" + Repeat(kEmptySlot, 5)));
    // Three unknown codes and five empty slots were read, and 16 empty slots are written.
    EXPECT_EQ(Saved(), ToHex(Hex(BundleOf({}))));
}

TEST_F(Bundle, ADamagedFileLeavesNoParts)
{
    // Eight hexadecimal digits less means that the last four-byte number is missing.
    Write("short", kEffectMesh.substr(0, kEffectMesh.size() - 8));
    // This mesh has its full length, but the part inside it has zero frames, so the loader must
    // look at the count and not just at the end of the data.
    Write("frameless", "01000000 01000000  00000000 00000000 00000000" + Repeat(kZeroVector, 2));
    const std::string good = BundleOf({{}});
    // The lifetime 7FC00000 is a NaN, and the colour count 7FFFFFFF far exceeds the file. In most
    // cases the broken slot follows a good one, which must be dropped as well.
    const std::pair<const char*, std::string> cases[] = {
        {"cut short", good.substr(0, good.size() - 2)},
        {"a lifetime that is no number", BundleOf({{}, {.lifetime = "0000C07F"}})},
        {"more colours than bytes", BundleOf({{}, {.colors = "01 FFFFFF7F"}})},
        {"a mesh cut short", BundleOf({{}, {.mesh = "short"}})},
        {"a mesh without frames", BundleOf({{}, {.mesh = "frameless"}})},
        {"no mesh", BundleOf({{}, {.mesh = ""}})},
    };
    for (const auto& [name, file] : cases)
    {
        EXPECT_FALSE(Load(file)) << name;
        EXPECT_EQ(bundle.GetPart(0), nullptr) << name;
    }
}

TEST_F(Bundle, PartsStartAtTheirTimesAndTheBundleEndsAfterTheLast)
{
    // The first part is drawn in frames 1 to 4 and the second, which starts at 1 s, in frames 2 to
    // 5. Two empty frames follow before the loop sees the bundle idle.
    Start({{}, {.startTime = "0000803F"}});
    std::vector<size_t> drawn;
    while (!bundle.IsIdle() && drawn.size() < 20)
        drawn.push_back(Frame(bundle, 0.5f).size());
    EXPECT_THAT(drawn, ElementsAre(1, 2, 2, 2, 1, 0, 0));
}

TEST_F(Bundle, ALoopingPartPlaysUntilItIsStopped)
{
    Start({{.loop = "01"}});
    Frame(bundle, 5.5f);
    // Two whole rounds of 2 s are taken off 5.5 s in a single step.
    EXPECT_EQ(bundle.GetPart(0)->GetAge(), 1.5f);

    // A soft stop starts the fade-out of 0.5 s: the part is still drawn after half of it and
    // finished after all of it.
    EXPECT_TRUE(bundle.Stop(false));
    EXPECT_EQ(Frame(bundle, 0.25f).size(), 1u) << "fading out";
    Frame(bundle, 0.25f);
    EXPECT_EQ(StateOf(0), FXPartState::Finished);

    bundle.Restart();
    Frame(bundle, 0.25f);
    EXPECT_TRUE(bundle.Stop(true));
    EXPECT_THAT(Frame(bundle, 0.25f), IsEmpty());
    // After the hard stop nothing plays any more, so there is nothing to stop.
    EXPECT_FALSE(bundle.Stop(false));
}

TEST_F(Bundle, OnlyWhatPlaysFadesOutWhenItIsStopped)
{
    // One part has ended by then, one fades, one plays on and one has not begun.
    Start({{.lifetime = "0000803F"}, {}, {.loop = "01"}, {.startTime = "00000041"}});
    for (const float seconds : {1.0f, 1.0f, 0.25f})
        Frame(bundle, seconds);
    // At 2.25 s the second part is halfway through its own fade and the looping one starts to fade
    // now. After 0.2 s both are visible, and after 0.4 s just the looping one.
    EXPECT_TRUE(bundle.Stop(false));
    EXPECT_EQ(Frame(bundle, 0.2f).size(), 2u);
    EXPECT_EQ(Frame(bundle, 0.2f).size(), 1u);
    // If this call began the fade again, the looping part would outlast the next frame and the
    // bundle would not be idle.
    EXPECT_TRUE(bundle.Stop(false)) << "once more changes nothing";
    Frame(bundle, 0.2f);
    Frame(bundle, 0);
    // The last part was due at 8 s. The stop must cancel it, or the bundle would still be waiting.
    EXPECT_TRUE(bundle.IsIdle());
}

TEST_F(Bundle, ACopyMayLeaveOutTheEndlessParts)
{
    ASSERT_TRUE(Load(BundleOf({{.lifetime = "00000000", .loop = "01"}, {}})));
    CJ8FXBundle copy;
    copy.CopyFrom(bundle, true);
    EXPECT_TRUE(copy.IsEndless() && copy.GetPart(0));
    copy.CopyFrom(bundle, false);
    // The part that is kept stays at its index 1 and does not move up into the gap.
    EXPECT_TRUE(!copy.IsEndless() && !copy.GetPart(0) && copy.GetMeshPart(1));
    // A bundle has slots 0 to 15, and an index beyond them gives null.
    EXPECT_EQ(copy.GetPart(16), nullptr);
}

TEST_F(Bundle, AMeshIsPlacedTurnedAndScaledByItsBundle)
{
    Write("old", kOldEffectMesh);
    Start({{.velocity = "00000000 00000000 00000040", .mesh = "old"}});
    const Vector3 east{1, 0, 0};
    // Facing east turns the bundle's z axis to +x, which changes both the way the part flies and
    // the way its mesh lies.
    bundle.Start(kNoEffect, {3, 0, 0}, &east);
    bundle.SetScaled(true);
    bundle.SetScale(2);

    const std::vector<RecordedDraw> draws = Frame(bundle, 0.5f);
    ASSERT_EQ(draws.size(), 1u);
    const gfx::RenderState& state = draws[0].state;
    // The bundle stands at x = 3, and a speed of 2 for 0.5 s adds 1. The corner lies 4 along the
    // mesh's z axis, which the scale doubles to 8: 3 + 1 + 8 = 12. The height stays 1, so the
    // scale applies to the mesh but not to the part's offset.
    EXPECT_THAT(draws[0].Vertices<Vertex>()[0].position * state.world, IsAt(12, 1, 0));
    EXPECT_THAT(*bundle.GetPart(0)->GetPosition(), IsAt(8, 3, -1));
    EXPECT_TRUE(state.blending && !state.depthWrite && state.stages[0].texture);
    EXPECT_EQ(state.destBlend, gfx::Blend::InvSrcAlpha);

    // The camera stands at z = -20 and looks towards +z.
    bundle.SetPosition({0, 0, -100});
    EXPECT_THAT(Frame(bundle, 0.1f), IsEmpty()) << "behind the camera";
}

TEST_F(Bundle, AMeshTakesItsFramesColourOrTheTablesTint)
{
    const auto colorAfter = [&](float seconds) {
        return Frame(bundle, seconds).at(0).Vertices<Vertex>()[0].color;
    };
    // The mesh plays one frame a second, so 0.5 s shows the red frame and 1.5 s the green one.
    Start({{}});
    EXPECT_EQ(colorAfter(0.5f), 0x80FF0000);
    EXPECT_EQ(colorAfter(1), 0x8000FF00u);

    // Entries 25, 50 (which holds the colour before) and 99 of a table that is too long.
    Start({{.colors = "01 66000000" + Repeat("563412FF", 26) + Repeat("00000000", 73) + "EFCDABFF" +
                      Repeat("01010101", 2)}});
    // The age is taken as a share of the lifetime: 0.5 of 2 s is entry 25, and 1 s is entry 50.
    // That one is zero and keeps the colour before it. The table replaces the red of the frame but
    // leaves its alpha of 80.
    EXPECT_EQ(colorAfter(0.5f), 0x80123456);
    EXPECT_EQ(colorAfter(0.5f), 0x80123456);
    // At 2.25 s the lifetime is over, and the index stays at 99 although the table has 102
    // entries.
    EXPECT_EQ(colorAfter(1.25f), 0x80ABCDEF);

    CJ8FXBundle tinted;  // goes on sharing the mesh
    tinted.CopyFrom(bundle);
    // The copy above still holds the mesh, so the new part plays the same one. The table's colour
    // must not linger in it.
    Start({{}});
    EXPECT_EQ(colorAfter(2.25f), kWhite);
}

TEST_F(Bundle, HoweverManyPlayAMeshItsTexturesChangeAtTheirOwnPace)
{
    const std::string texture = "01000000 09000000 't0000.dxt'";
    std::string mesh = kEffectMesh;
    // The search text must match the spacing in the shared record exactly. If it is not found,
    // replace throws.
    mesh.replace(mesh.find(texture), texture.size(), "02000000 09000000 't0000.dxt' 09000000 't0001.dxt'");
    Write("t0001.dxt", kTexture);
    Write("flicker", mesh);
    Start({{.mesh = "flicker"}, {.mesh = "flicker"}});

    // Textures change 30 times a second, so one step is due per frame. If both parts moved the
    // shared mesh on, two steps would lead back to the same one of the two textures and the first
    // check would fail.
    const auto shown = [this] { return Frame(bundle, 1 / 30.0f).at(0).state.stages[0].texture; };
    const gfx::Texture* first = shown();
    EXPECT_NE(shown(), first);
    EXPECT_EQ(shown(), first);
}

TEST_F(Bundle, AMeshCanBeLaidOnTheGround)
{
    // The 1 in the last of the extra fields lays the mesh on the ground.
    Start({{.blending = "02000000 02000000 00000000 00000000 C6000000",
            .extras = "00000000 00000000 01000000"}});
    // Each call plays another 0.1 s. The calls of this test together stay well below the lifetime
    // of 2 s, so there is a draw to look at each time.
    const auto cornerAt = [&](size_t index) {
        const RecordedDraw draw = Frame(bundle, 0.1f).at(0);
        EXPECT_FALSE(draw.state.blending);
        return draw.Vertices<Vertex>()[index].position * draw.state.world;
    };
    bundle.SetPosition({2, 0, 1});
    EXPECT_THAT(cornerAt(0), IsAt(2, 1, 5)) << "without a zone";

    // A slope as high as x, and a roof at 9 over the second row of sub-cells.
    CJ8Terrain terrain;
    // Grid points are 2 units apart, so a height of 2 * i makes the ground as high as x.
    ByteWriter slope = ground::Heights(33, [](float i, float) { return 2 * i; });
    ASSERT_TRUE(ground::Load(terrain, slope.I32(0).Data(), CJ8Terrain::Mode::Simple));
    CJ8ShapeMgr objects;
    ASSERT_TRUE(ground::Load(objects, Hex("00008041 00008041  01000000"
                                          "00000000 00001041 00008040  00000000 00001041 00004041"
                                          "00000041 00001041 00008040  01000000 0000 0000 0000" +
                                          Repeat("00000000", 4) + "01000000  00000000 01000000 02000000" +
                                          Repeat("00000000", 11 + 5))));

    // The ground at x = 2 is 2 high, and the mesh floats 0.2 above it.
    EXPECT_THAT(cornerAt(0), IsAt(2, 2.2, 5));
    bundle.GetMeshPart(0)->SetFollowShapes(true);
    EXPECT_THAT(cornerAt(0), IsAt(2, 2.2, 5)) << "under the roof";
    // From a height of 7 the roof at 9 is taken, while from 0 it was ignored.
    bundle.SetPosition({2, 7, 1});
    EXPECT_THAT(cornerAt(0), IsAt(2, 9.2, 5));
    // Corners are placed one by one. This one, at z = 1, is outside the roof, which begins at z =
    // 4, and lies on the slope at x = 3.
    EXPECT_THAT(cornerAt(2), IsAt(3, 3.2, 1));
    bundle.SetPosition({-5, 0, 1});
    EXPECT_THAT(cornerAt(0), IsAt(-5, 1, 5)) << "off the map";
}

TEST_F(Bundle, AReferenceToAnEndedEffectNeverReachesALaterOne)
{
    CJ8FXManager manager;
    FXRef first = manager.TriggerFX(7, {});
    const FXRef second = manager.TriggerFX(7, {1, 0, 0});
    // The number has to be read while the effect lives, because the reference is empty later.
    const int32_t handle = first.Get()->GetHandle();
    EXPECT_TRUE(manager.StopFX(handle, true));
    // The frame lets the manager dispose of the stopped effect before the next one starts.
    Frame(manager, 0.1f);

    const FXRef third = manager.TriggerFX(7, {});
    EXPECT_FALSE(first);
    // Neither the old number nor the old reference may stop the third effect, which started after
    // the first had gone.
    EXPECT_FALSE(manager.StopFX(handle, true));
    first.Stop(true);
    EXPECT_THAT(second.Get()->GetPosition(), IsAt(1, 0, 0));
    EXPECT_TRUE(third.Get()->IsPlaying());

    // Five seconds outlast the lifetime of 2 s and the fade.
    for (int i = 0; i < 5; ++i)
        Frame(manager, 1);
    EXPECT_EQ(manager.GetCount(), 0u);
}

TEST_F(Bundle, TheManagerRefusesAFloodOfEffects)
{
    CJ8FXManager manager;
    for (int i = 0; i < 5000; ++i)
        manager.TriggerFX(7, {});
    // The 904 calls beyond the limit are refused, and the log gets one line for them all and not
    // one each.
    EXPECT_EQ(manager.GetCount(), 4096u);
    EXPECT_THAT(log.Lines(), ElementsAre("4096 effects are running; no more start until one ends"));
}

TEST_F(Bundle, TheManagerStartsPreloadedEffectsWithTheirSounds)
{
    CJ8SoundMgr sounds;
    sounds.OpenDriver(platform::AudioOutput::Loopback);
    CJ8FXManager manager;
    std::vector<int> progress;
    manager.PreloadAll(true, [&](int percent) { progress.push_back(percent); });
    EXPECT_THAT(progress, ElementsAre(85));
    EXPECT_THAT(log.Lines(), testing::Contains("bad.fxb - Damaged file"));
    // With the files gone, what follows can succeed only from what was preloaded.
    for (const char* name : {"a.fxb", "m", "t0000.dxt"})
        std::filesystem::remove(installation.Folder() / name);

    log.Clear();
    // The sight distance is 50. The eye is 69 away from the first effect, which is drawn, so the
    // distance is not measured from the eye.
    manager.TriggerFX(7, {0, 0, 49});
    manager.TriggerFX(7, {0, 0, 51});
    EXPECT_EQ(Frame(manager, 0.1f).size(), 1u) << "the second is beyond the sight distance";
    EXPECT_GT(sounds.GetSoundStatus(1), 0);

    EXPECT_EQ(manager.TriggerFX(0, {}), nullptr);
    EXPECT_EQ(manager.TriggerFX(9, {}), nullptr);
    // A damaged bundle still gives an effect that can be referred to. It has nothing to play and
    // is idle after one frame.
    const FXRef damaged = manager.TriggerFX(8, {});
    Frame(manager, 0.1f);
    EXPECT_TRUE(damaged.Get()->IsIdle());
    EXPECT_THAT(log.Lines(), ElementsAre("FX number is invalid. ")) << "the damaged file is not read again";
}

TEST_F(Bundle, AListPlaysWhatIsNamedEveryFrame)
{
    CFXBundleList list;
    log.Clear();
    // Add returns true when it starts an effect and false when it merely keeps one going. Names
    // are compared without regard to case.
    EXPECT_TRUE(list.Add("A.fxb"));
    for (int i = 0; i < 4; ++i)
    {
        EXPECT_FALSE(list.Add("a.FXB"));
        list.Add("bad.fxb");
        EXPECT_THAT(Frame(list, 0.1f).at(0).state.world.GetPos(), IsAt(0, 1, -10));
    }
    // The damaged file was asked for four times but is tried and reported once.
    EXPECT_THAT(log.Lines(), ElementsAre("bad.fxb - Damaged file"));

    // Nobody named the effect since the last frame, so the list drops it at once, without a fade.
    EXPECT_THAT(Frame(list, 0.1f), IsEmpty());
    EXPECT_EQ(list.GetCount(), 0u);

    int starts = 0;
    for (int i = 0; i < 7; ++i)
    {
        starts += list.Add("a.fxb");
        Frame(list, 1);
    }
    // A run takes 2.5 s with its fade and so spans several of the one-second frames. Naming it
    // meanwhile does not start it again.
    EXPECT_EQ(starts, 2) << "one that has ended starts anew";
}
}  // namespace
