/*
 * Loads shapes, their parts and effect plugs from records and checks how they are placed, drawn,
 * picked and animated. A part owns meshes that fade in, change texture, face the camera, sway or
 * turn translucent; a shape carries parts and effects and plays clips over its frames. The effect
 * tests hang plugs on joints, equipment or plain matrices. Time comes from the global
 * g_fFrameTime, which stays set until it is changed, so it must be set before a tick or an update
 * of a plug list.
 */
#include "base/Random.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Texture.h"
#include "engine/core/J8VMesh.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXPart.h"
#include "tests/engine/character/ShapeFiles.h"
#include "tests/support/TestDevice.h"

using namespace shape_files;

namespace
{
using Shapes = ShapeFixture;
using EffectPlugging = ShapeFixture;

// Half a turn about y, which negates x and z and leaves y alone.
const Quaternion kHalfTurn{0, 1, 0, 0};

void TickBy(CJ8Transform& thing, float seconds)
{
    g_fFrameTime = seconds;
    thing.Tick();
}

TEST_F(Shapes, PartLoadsItsMeshesAndBuildsBoxesAroundThem)
{
    CJ8ShapePart part;
    // The first mesh has no file and the second starts at x = 10, so the box ends at 10 + 4 = 14
    // but still reaches back to 0.
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0, 0, ""), SubMesh(0, 10)})));
    EXPECT_EQ(part.GetZoneValues().pickValue, 2);
    EXPECT_EQ(part.GetZoneValues().valueB, 5);
    EXPECT_THAT(part.GetBox().min, IsAt(0, 0, 0));
    EXPECT_THAT(part.GetBox().max, IsAt(14, 4, 2));

    // Moving the part must not move its collision mesh, which is built in the part's own space: y
    // still starts at 0 below.
    part.PosSet(0, 50, 0);
    part.ReCalcMatrix();
    ASSERT_TRUE(part.BuildCollisionBoxes());
    // Eight corners and twelve triangles are one box, so the mesh without a file gets none.
    EXPECT_EQ(part.GetCollisionMesh()->Vertices().size(), 8u);
    EXPECT_EQ(part.GetCollisionMesh()->Indices().size(), 36u);
    EXPECT_THAT(part.GetCollisionMesh()->CalcBounds().min, IsAt(10, 0, 0));
}

TEST_F(Shapes, AFileThatIsCutShortFails)
{
    const auto expectEveryCutToFail = [](CJ8FileObject&& object, const std::string& fields) {
        const Bytes bytes = Hex(fields);
        // The cuts start with an empty file and fall every seven bytes, inside fields as well as
        // between them. The same object is loaded each time, so a failed load must leave it fit
        // for the next.
        for (size_t size = 0; size < bytes.size(); size += 7)
        {
            LoadContext file(ByteSpan(bytes).first(size));
            EXPECT_FALSE(object.Load(file)) << size;
        }
    };
    expectEveryCutToFail(CJ8ShapePart(), ShapePart());
    expectEveryCutToFail(CJ8Shape(), Shape());
}

TEST_F(Shapes, PartFadesInAnimatesItsTextureAndIsCulled)
{
    CJ8ShapePart part;
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0x44)})));
    const CJ8ShapePartMesh& mesh = part.Meshes()[0];
    DrawRecorder recorder(m_engine.Device());

    // The opacity rises by one in a second, so it is 0.25 here. The texture changes ten times a
    // second: 0.25 seconds is picture 2 of 0 to 2, and 0.31 seconds, after the next tick, is back
    // at picture 0.
    TickBy(part, 0.25f);
    EXPECT_EQ(mesh.GetTexture()->GetFileName(), "t0000.dxt");
    part.RenderAlpha();
    part.Render();
    ASSERT_EQ(recorder.draws.size(), 2u);
    const gfx::RenderState& fading = recorder.draws[0].state;
    EXPECT_TRUE(fading.blending);
    EXPECT_EQ(fading.material.diffuse.a, 0.25f);
    EXPECT_EQ(fading.material.power, 0);
    EXPECT_EQ(fading.cull, gfx::Cull::None);
    EXPECT_FALSE(fading.lighting);
    EXPECT_FALSE(recorder.draws[1].state.blending);

    TickBy(part, 0.06f);
    EXPECT_EQ(mesh.GetTexture()->GetFileName(), "skin.dxt");

    // The camera now looks away from the part, and the count of draws must stay at 2.
    Look({0, 1, -10}, {0, 1, -20});
    TickBy(part, 0.1f);
    part.Render();
    EXPECT_EQ(recorder.draws.size(), 2u);
}

TEST_F(Shapes, PartTurnsTranslucentOnlyWhileItHidesThePlayer)
{
    m_engine.Device().Resize({400, 300});
    CJ8ShapePart part;
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0x44)})));

    // The face leans back. From the side it is nearer than the part's origin, and the player may stand
    // between them.
    Look({6, 1, -6}, {1, 1, 0});
    // The eye is sqrt(36 + 1 + 36) = 8.54 from the origin. The player is put at 8.44, nearer than
    // the origin, and must still count as hidden.
    part.SetViewBlockDistance(part.GetPos().Distance(g_CameraState.eye) - 0.1f);
    TickBy(part, 1);
    EXPECT_EQ(part.Meshes()[0].GetRenderFlags(), 0x2001u);
    DrawRecorder recorder(m_engine.Device());
    // The translucent part is only queued here and is drawn when the queue is rendered.
    part.RenderAlpha();
    EXPECT_TRUE(recorder.draws.empty());
    CJ8AlphaPrimitiveMgr::Render();
    ASSERT_EQ(recorder.draws.size(), 1u);
    EXPECT_EQ(AlphaOf(recorder.draws[0].state.textureFactor), 128);
    EXPECT_FALSE(recorder.draws[0].state.depthWrite) << "it hides the names of what lies behind it";

    part.SetViewBlockDistance(5);
    TickBy(part, 1);
    EXPECT_EQ(part.Meshes()[0].GetRenderFlags(), 0x44u) << "the player stands before it";

    // The view runs level at height 6, above the mesh, which ends at 4. With a height of 0 nothing
    // is in the way; with 6 the part blocks.
    Look({6, 6, -6}, {1, 6, 0});
    for (const float height : {0.0f, 6.0f})
    {
        part.SetViewBlockDistance(20, height);
        TickBy(part, 1);
        EXPECT_EQ(part.IsBlocking(), height > 0) << "only the head is free";
    }

    // The part of a shape is not asked whether it hides anybody.
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0x2001)})));
    EXPECT_EQ(part.Meshes()[0].GetRenderFlags(), 0u) << "it was saved while it hid the player";
}

TEST_F(Shapes, TurnedPartIsPicked)
{
    CJ8ShapePart part;
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0, 10), SubMesh()})));
    // A quarter turn about z takes x to y and y to -x, so the mesh at the origin now covers x from
    // -4 to 0, and the other one lies above it, from y = 10.
    part.RotSet(Quaternion::RotationAxis({0, 0, 1}, kPi / 2));
    part.ReCalcMatrix();

    Vector3 hit, normal;
    Look({-1, 2, -10}, {-1, 2, 0});
    ASSERT_EQ(part.Pick(false, 512, 384, &hit, &normal), 1);
    // The hit at (-1, 2) is (2, 1) before the turn. The leaning face has z = y / 2, hence 0.5. Its
    // normal leaned up along y and now leans along -x.
    EXPECT_THAT(hit, IsAt(-1, 2, 0.5));
    EXPECT_THAT(normal, IsAt(-0.447, 0, -0.894));
    EXPECT_EQ(part.Pick(true, 1000, 384), CJ8ShapePart::kMissed);
}

TEST_F(Shapes, MeshesFaceTheCameraAndSway)
{
    CJ8ShapePart part;
    ASSERT_TRUE(LoadFields(part, ShapePart({SubMesh(0x8), SubMesh(0x20)})));
    part.RotSet(Quaternion::RotationAxis({0, 1, 0}, 1));
    part.ReCalcMatrix();
    // The eye is 10 units from the origin, so eye / -10 is the unit vector from the eye to the
    // mesh. The mesh's z axis must follow it on all four sides, although the part itself is
    // turned.
    for (const Vector3& eye : {Vector3{10, 0, 0}, Vector3{-10, 0, 0}, Vector3{0, 0, 10}, Vector3{0, 0, -10}})
    {
        Look(eye, {});
        TickBy(part, 0);
        EXPECT_TRUE(part.Meshes()[0].GetMatrix().Row(2).IsNear(eye / -10, 0.001f));
    }

    // The turn is taken back so that the mesh's matrix shows the sway alone.
    part.RotSet(Quaternion{});
    part.ReCalcMatrix();
    // The sway draws random numbers; scripting them just before the ticks makes the expected
    // angles fixed.
    Random::Script({80, 99});
    TickBy(part, 4);
    TickBy(part, 0.25f);
    const Vector3 expected = Matrix44::RotationXYZ({0.01f, 0.004f, 0.01f}).Row(1);
    EXPECT_TRUE(part.Meshes()[1].GetMatrix().Row(1).IsNear(expected));
}

TEST_F(Shapes, ShapeCarriesWhatLoadedAndSkipsTheRest)
{
    CJ8Shape shape;
    ASSERT_TRUE(LoadFields(shape, Shape()));
    // The second part's file is damaged, yet the shape loads and keeps an empty place, so the
    // indices of its other parts hold.
    EXPECT_EQ(shape.GetPart(1), nullptr);
    EXPECT_EQ(shape.GetPartHeight(), 4);

    shape.PosSet(0, 0, 5);
    shape.RotSet(kHalfTurn);
    shape.ReCalcMatrix();
    shape.CalcWorldBox();
    // The half turn makes x run from -4 to 0 and z from -2 to 0, and the position adds 5 to z.
    EXPECT_THAT(shape.GetWorldBox().min, IsAt(-4, 0, 3));
    EXPECT_THAT(shape.GetWorldBox().max, IsAt(0, 4, 5));

    TickBy(shape, 0.5f);
    // One unit along x from the first part turns into -1 and moves with the shape to z = 5. The
    // second effect has no part to follow and stays at the origin.
    EXPECT_THAT(shape.GetFXPlugList()->GetPlug(0)->GetBundle()->GetPosition(), IsAt(-1, 0, 5));
    EXPECT_THAT(shape.GetFXPlugList()->GetPlug(1)->GetBundle()->GetPosition(), IsAt(0, 0, 0));
    DrawRecorder recorder(m_engine.Device());
    shape.RenderAlpha();
    ASSERT_GE(recorder.draws.size(), 2u);
    EXPECT_EQ(recorder.draws[0].state.material.diffuse.a, 0.5f);
    // Drops what the shape has queued, since the queue is static and would outlive it.
    CJ8AlphaPrimitiveMgr::Clear();
}

TEST_F(Shapes, ShapePlaysItsClips)
{
    const struct
    {
        int clip;
        float afterTwoSeconds, afterFour;
    } cases[] = {{0, 25, 5}, {1, 28, 28}, {2, 25, 0}};
    for (const auto& c : cases)
    {
        CJ8Shape shape;
        ASSERT_TRUE(LoadFields(shape, Shape(Ints({2, 1}) + Floats({5, 40}) + Ints({2}) + Floats({20, 28}))));
        shape.SetClip(c.clip);
        TickBy(shape, 2);
        EXPECT_EQ(shape.GetFrame(), c.afterTwoSeconds) << c.clip;
        TickBy(shape, 2);
        EXPECT_EQ(shape.GetFrame(), c.afterFour) << c.clip;
        EXPECT_EQ(shape.IsClipFinished(), c.clip == 1);
    }
}

TEST_F(EffectPlugging, EveryVersionOfTheRecordLoads)
{
    // Three floats, then a matrix with -1, 1, -1 on its diagonal, which is the same half turn as
    // kHalfTurn.
    const std::string matrix = Floats({9, 9, 9, -1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1});
    // The word holds the joint in two bytes with the low one first, then the flags, then the
    // version. Versions 00 and 80 store a matrix, 01 a quaternion, and 02 a quaternion and an id;
    // without an id the plug has -1.
    const struct
    {
        const char* jointWord;
        std::string rest;
        int joint, id;
    } cases[] = {
        {"FFFF 03 00", matrix, -1, -1},
        {"0700 03 80", matrix, 7, -1},
        {"0700 03 01", Floats({0, 1, 0, 0}), 7, -1},
        {"0700 03 02", Floats({0, 1, 0, 0}) + Ints({9}), 7, 9},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.jointWord);
        CJ8FXPlug plug;
        // The named file holds no effect. The plug must load all the same and simply have no
        // bundle.
        ASSERT_TRUE(
            LoadFields(plug, Name("") + Name("damaged.part") + c.jointWord + Floats({1, 2, 3}) + c.rest));
        const CJ8FXPlug::Options& options = plug.GetOptions();
        EXPECT_EQ(options.jointIndex, c.joint);
        EXPECT_EQ(options.id, c.id);
        EXPECT_TRUE(options.followJointRotation && options.keepFollowing && !options.useOwnerRotation);
        EXPECT_EQ(plug.GetRot(), kHalfTurn);
        EXPECT_EQ(plug.GetBundle(), nullptr);
    }
}

TEST_F(EffectPlugging, EffectsFollowTheirJointAsTheirFlagsSay)
{
    CJ8FXPlugList list;
    // The plugs differ in their flags: none, 02 to keep following, and 06 to take the owner's turn
    // as well. The last one names joint 9, which the character lacks.
    ASSERT_TRUE(LoadFields(list, Name("") + Ints({4}) + EffectPlug("0100 00 02") + EffectPlug("0100 02 02") +
                                     EffectPlug("0100 06 02") + EffectPlug("0900 02 02")));
    list.StartAll();
    m_hero.RotSet(kHalfTurn);
    // Two updates are needed to tell the plugs apart: one that does not keep following stays at z
    // = 1, where the first update put it.
    for (const float z : {1.0f, 3.0f})
    {
        m_hero.PosSet(0, 0, z);
        m_hero.ReCalcMatrix();
        Step(0);
        list.UpdateByCharacter(m_hero);
    }
    const auto place = [&](int index) { return list.GetPlug(index)->GetBundle()->GetPosition(); };
    EXPECT_THAT(place(0), IsAt(1, 2, 1));
    EXPECT_THAT(place(1), IsAt(1, 2, 3));
    // The owner's half turn applies to the offset, so one unit along x becomes -1.
    EXPECT_THAT(place(2), IsAt(-1, 2, 3));
    EXPECT_THAT(place(3), IsAt(0, 0, 0));
}

TEST_F(EffectPlugging, EquipmentTakesTwoEffects)
{
    const std::string effects[] = {"a.fxb", "a.fxb", "a.fxb"};
    for (const bool ofPlug : {false, true})
        m_hero.AddFXPlugsByName({.fileNames = effects, .ofPlug = ofPlug});
    const CJ8FXPlugList& onPart = *m_hero.GetPart(0)->FindFXPlugList();
    // Three names were given, and the third is not taken.
    ASSERT_EQ(m_hero.GetPlug(0)->FindFXPlugList()->GetCount(), 2);

    m_hero.PlayPartEffects();
    EXPECT_EQ(onPart.GetPlug(0)->GetBundle()->GetPart(0)->GetState(), FXPartState::Playing);

    for (const int slot : {0, 1})
        m_hero.RemovePartFXPlug(0, true, slot);
    EXPECT_EQ(m_hero.GetPlug(0)->FindFXPlugList(), nullptr);
}

TEST_F(EffectPlugging, EffectsOnEquipmentPlayNoFasterUnderAnAfterimage)
{
    const std::string effect[] = {"a.fxb"};
    // Gives one piece of equipment an effect, runs two frames with or without an afterimage, and
    // returns the effect's age. The effect is taken off at the end so that the next run starts
    // from zero.
    const auto ageAfterTwoFrames = [&](bool ofPlug, bool afterimage) {
        m_hero.AddFXPlugsByName({.fileNames = effect, .ofPlug = ofPlug});
        const FXPlugHolder* holder = m_hero.GetPart(0);
        if (ofPlug)
            holder = m_hero.GetPlug(0);
        CJ8FXPlug& glow = *holder->FindFXPlugList()->GetPlug(0);
        glow.GetOptions().jointIndex = 1;
        for (int frame = 0; frame < 2; ++frame)
        {
            Step(0.01f);
            if (afterimage)
            {
                m_hero.StartAfterimage();
                m_hero.RenderAfterimage();
            }
            else
                m_hero.Render();
        }
        // Read before the plug is removed, because glow refers to that plug.
        const float age = glow.GetBundle()->GetPart(0)->GetAge();
        m_hero.RemovePartFXPlug(0, ofPlug, 0);
        return age;
    };

    m_hero.SetAnimation(0);
    for (const bool ofPlug : {false, true})
    {
        const float usual = ageAfterTwoFrames(ofPlug, false);
        // Without this, an effect that never advanced would pass the comparison below. An
        // afterimage draws five ghosts a frame, and the effect must still age only once.
        EXPECT_GT(usual, 0);
        EXPECT_EQ(ageAfterTwoFrames(ofPlug, true), usual);
    }
}

TEST_F(EffectPlugging, CopiesKeepTheirSerialsAndStoppedEffectsFadeOut)
{
    CJ8FXPlugList source, list;
    ASSERT_TRUE(LoadFields(source, Name("") + Ints({3}) + EffectPlug("0000 00 02") +
                                       EffectPlug("0000 00 02") + EffectPlug("0000 00 02", -1)));
    source.CopyTo(list);
    list.StartAll();
    g_fFrameTime = 0.1f;
    list.UpdateByMatrix({});

    // An id of -1 means none and matches nothing, so the third plug plays on. Both plugs with id 5
    // are stopped gently and must have faded out after ten updates of 0.1 seconds.
    list.StopById(-1, true);
    list.StopById(5, false);
    for (int frame = 0; frame < 10; ++frame)
        list.UpdateByMatrix({});
    EXPECT_TRUE(list.GetPlug(0)->GetBundle()->IsIdle());
    EXPECT_TRUE(list.GetPlug(1)->GetBundle()->IsIdle());
    EXPECT_TRUE(list.GetPlug(2)->GetBundle()->IsPlaying());

    // The slots hold indices into the list. Removing plug 1 turns the slot that named it into -1,
    // and the slot for plug 2 becomes 1 as that plug moves up. The serial comes from the source
    // list, so it finds the plug only if copying kept it.
    list.GetSlots() = {1, 2};
    list.RemoveBySerial(source.GetPlug(1)->GetSerial());
    EXPECT_EQ(list.GetCount(), 2);
    EXPECT_THAT(list.GetSlots(), testing::ElementsAre(-1, 1));
}
}  // namespace
