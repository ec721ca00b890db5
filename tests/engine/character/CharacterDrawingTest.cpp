/*
 * Draws a loaded character through a recording device and checks the render states, matrices and
 * vertices of the recorded draws. A test poses the hero with Tick or Step, renders it and reads
 * the draws by index, so drawing order counts: the skinned body comes first and the sword second.
 * The recorder is never cleared here, so indices run on through several renders in one test.
 * Trails and effect sprites go to a static alpha primitive queue instead, which some tests count.
 * Many expected positions follow from the hand's height of 2 and its x of a tenth of the frame.
 */
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8SkinDecal.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Skin.h"
#include "tests/engine/character/CharacterFiles.h"
#include "tests/engine/fx/PartRecords.h"
#include "tests/support/TestDevice.h"

using namespace character_files;

namespace
{
class CharacterDrawing : public CharacterFixture
{
protected:
    // The first skin's second vertex, which follows the hand by half.
    Vector3 DrawnVertex(size_t draw = 0) const
    {
        // The recorded vertices are already deformed but not yet moved by the world matrix, so the
        // result is in the character's own space. An index beyond the recorded draws throws here.
        return m_recorder.draws.at(draw).Vertices<gfx::NormalUvVertex>()[1].position;
    }

    const gfx::RenderState& DrawnState(size_t draw = 0) const { return m_recorder.draws.at(draw).state; }

    // The engine belongs to the base class, so it is built before the recorder and destroyed after
    // it.
    DrawRecorder m_recorder{m_engine.Device()};
};
}  // namespace

TEST_F(CharacterDrawing, EachCharacterShowsItsOwnPoseThroughSharedSkins)
{
    CJ8Chr other;
    m_hero.CopyTo(other);
    other.PosSet(0, 0, 30);
    other.ReCalcMatrix();
    // Both characters are posed before either is drawn. As they share skins, a deformation done
    // while ticking would leave the second pose in both pictures.
    m_hero.Tick(20);
    other.Tick(40);
    const gfx::RenderState before = m_engine.Device().State();
    m_hero.Render();
    other.Render();

    ASSERT_EQ(m_recorder.draws.size(), 4u);
    // At frame 20 the hand is at (2, 2, 0) and half of that is (1, 1, 0); the sword follows the
    // hand in full. The other character's frame 40 gives 4 and 2 along x, and its z of 30 shows
    // only in the world matrix.
    EXPECT_THAT(DrawnVertex(0), IsAt(1, 1, 0));
    EXPECT_THAT(DrawnState(1).world.GetPos(), IsAt(2, 2, 0));
    EXPECT_THAT(DrawnVertex(2), IsAt(2, 1, 0)) << "the far level falls back to the only skin";
    EXPECT_THAT(DrawnState(3).world.GetPos(), IsAt(4, 2, 30));
    EXPECT_EQ(m_engine.Device().State().stages, before.stages);
}

TEST_F(CharacterDrawing, CutsOutWhenOpaqueAndBlendsWhenNot)
{
    m_hero.Tick(0);
    m_hero.Render();
    m_hero.SetOpacity(0.5f);
    m_hero.Render();

    // Draws 0 and 1 are the body and the sword of the opaque render, and draw 2 is the body again
    // at half opacity. The factor's alpha is 0.5 * 255 = 127.5, rounded up to 128.
    EXPECT_FALSE(DrawnState(0).blending);
    EXPECT_EQ(DrawnState(0).alphaReference, 15);
    EXPECT_EQ(DrawnState(0).cull, gfx::Cull::None);
    EXPECT_EQ(DrawnState(1).alphaReference, 95);
    EXPECT_TRUE(DrawnState(2).blending);
    EXPECT_EQ(DrawnState(2).cull, gfx::Cull::CounterClockwise);
    EXPECT_EQ(DrawnState(2).stages[0].alpha.arg1, gfx::StageArg::Factor);
    EXPECT_EQ(AlphaOf(DrawnState(2).textureFactor), 128);
}

TEST_F(CharacterDrawing, TheSecondTextureIsAShineOrAScrollingOverlay)
{
    // Saved in lower case and asked for in mixed case below, so the shine must be recognised
    // whatever the case of its name.
    Save("character\\txtr\\specular.dxt", records::kTexture);
    CJ8CPart& part = *m_hero.GetPart(0);
    g_fFrameTime = 2.5f;
    part.SetTexture("skin.dxt");
    part.Render(0, 1, false);
    part.SetTexture("Character\\Txtr\\Specular.dxt");
    part.Render(0, 1, false);
    // The same shine texture with the last argument true must leave the second stage switched off.
    part.Render(0, 1, true);

    EXPECT_EQ(DrawnState(0).stages[1].color.op, gfx::StageOp::Add);
    EXPECT_THAT(DrawnState(0).textureMatrices[1].Row(2), IsAt(0.25, 0.25, 1));
    EXPECT_EQ(DrawnState(1).stages[1].coords, gfx::TexCoords::CameraNormal);
    EXPECT_EQ(DrawnState(2).stages[1].color.op, gfx::StageOp::Disable);
}

TEST_F(CharacterDrawing, ASwordLeavesAFadingTrailWithinItsClipsWindow)
{
    m_hero.SetAnimation(1);
    // The clip's trail window is frames 30 to 50, so frame 55 queues nothing and frame 40 queues
    // one strip.
    m_hero.Tick(55);
    m_hero.Render();
    EXPECT_EQ(CJ8AlphaPrimitiveMgr::GetCount(), 0u);
    m_hero.Tick(40);
    m_hero.Render();
    EXPECT_EQ(CJ8AlphaPrimitiveMgr::GetCount(), 1u);

    const auto strip = m_hero.GetPlug(0)->Trail().Vertices();
    // The colour drops by a quarter of its full value per sample while alpha stays at FF: blue
    // goes FF, BF, 7F, 3F. The odd vertices run from bright to dim.
    const Color colors[] = {0xFF8080FF, 0xFF6060BF, 0xFF40407F, 0xFF20203F};
    for (size_t i = 0; i < std::size(colors); ++i)
        EXPECT_EQ(strip[2 * i + 1].color, colors[i]);
    EXPECT_EQ(strip[0].color, 0xFF20203F);
    // The hand is at (4, 2, 0) in frame 40, and the blade's trail spans 1 to 2 above it. Vertex 0
    // is thus the newest inner point at height 3. Vertex 7 is the oldest outer point at height 4,
    // left 0.06 behind, which is what the hand covers in 0.6 frames.
    EXPECT_THAT(strip[0].position, IsAt(4, 3, 0));
    EXPECT_THAT(strip[7].position, IsAt(3.94, 4, 0));
}

TEST_F(CharacterDrawing, AnAfterimageIsFiveGhostsAndLeavesTheCharacterWhereItWas)
{
    // Without the sword each ghost is a single draw, so the draw index is also the ghost's index.
    m_hero.PlugAlloc(0);
    m_hero.SetAnimation(0);
    m_hero.Tick(10);
    m_hero.StartAfterimage();
    m_hero.RenderAfterimage();

    const float opacities[] = {1, 1 / 4.0f, 1 / 6.0f, 1 / 6.0f, 1 / 4.0f};
    ASSERT_EQ(m_recorder.draws.size(), std::size(opacities));
    for (size_t i = 0; i < std::size(opacities); ++i)
        EXPECT_FLOAT_EQ(DrawnState(i).material.diffuse.a, opacities[i]);
    EXPECT_THAT(DrawnState(0).world.GetPos(), IsAt(0, 0, 0.4));
    // The ghosts are drawn from other poses and places, so the frame and the matrix must be put
    // back afterwards.
    EXPECT_EQ(m_hero.Primary().frame, 10);
    EXPECT_THAT(m_hero.GetMatrix().GetPos(), IsAt(0, 0, 0));

    m_hero.SetOpacity(0.5f);
    m_hero.StartAfterimage();
    m_hero.RenderAfterimage();
    // Draws 0 to 4 belong to the first afterimage, so draw 5 is the solid ghost of the second.
    EXPECT_FLOAT_EQ(DrawnState(5).material.diffuse.a, 0.5f) << "who is a shade stays one";

    // The rest of a clip that is held lasts as long as without ghosts.
    g_fFrameTime = 0.1f;
    m_hero.SetAnimation(1);
    m_hero.Tick(60);
    m_hero.StartAfterimage();
    EXPECT_EQ(m_hero.Primary().holdTime, 0.5f);

    // So does the blend into the next clip.
    m_hero.SetAnimation(0);
    m_hero.Tick();
    m_hero.StartAfterimage();
    m_hero.RenderAfterimage();
    EXPECT_GT(m_hero.Primary().blendTime, m_hero.Primary().blendElapsed);
}

TEST_F(CharacterDrawing, OnlyTheSolidGhostOfAnAfterimageHasEffects)
{
    character_files::Save("t0000.dxt", records::kTexture);
    character_files::Save("glow.fxb", records::Billboard{}.Slot().File());
    const std::string effects[] = {"glow.fxb"};
    m_hero.AddFXPlugsByName({.fileNames = effects});
    m_hero.GetPart(0)->GetFXPlugList().GetPlug(0)->GetOptions().jointIndex = 1;
    m_hero.AddFXPlugsByName({.fileNames = effects, .ofPlug = true});

    // This clip adds no trail here, so the queue holds effect sprites alone: one from the body and
    // one from the sword. Effects on all five ghosts would have made ten.
    m_hero.SetAnimation(0);
    Step(0.01f);
    m_hero.StartAfterimage();
    m_hero.RenderAfterimage();
    EXPECT_EQ(CJ8AlphaPrimitiveMgr::GetCount(), 2u);
    CJ8AlphaPrimitiveMgr::Clear();
}

TEST_F(CharacterDrawing, ADecalIsCutFromTheBindPoseAndFollowsItsJoint)
{
    m_hero.Tick(20);
    m_hero.DeformSkins(0);
    m_hero.BuildSkinDecal(*m_hero.GetPart(0), 1);
    CJ8SkinDecal& decal = *m_hero.GetSkinDecal(0);
    // Guards the loop and the access to the first vertex below, since an empty decal would pass
    // the loop unnoticed.
    ASSERT_GT(decal.GetTriangleCount(), 0u);
    for (const gfx::NormalUvVertex& vertex : decal.Vertices())
    {
        // The bind pose puts the skin's second vertex at (0, 1, 0), whose coordinates add up to 1.
        // In the pose of frame 20 it is at (1, 1, 0) with a sum of 2, so a decal cut from the
        // posed skin would fail here.
        EXPECT_NEAR(vertex.position.Dot({1, 1, 1}), 0.995, 0.001);
        EXPECT_NEAR(vertex.uv.x, 0.55, 0.551);
    }

    // Copied before rendering, because Render moves the decal's vertices with joint 1, by its full
    // 2 units at frame 20.
    const Vector3 atRest = decal.Vertices()[0].position;
    m_hero.GetOptions().showDecal = true;
    m_hero.SetSkinDecalImage(1, m_engine.Device().CreateTexture({16, 16}).get(), true);
    m_hero.SetOpacity(0.5f);
    m_hero.Render();
    EXPECT_THAT(decal.Vertices()[0].position - atRest, IsAt(2, 0, 0));
    EXPECT_EQ(AlphaOf(DrawnState().stages[0].texture->Decode().back()), 127);

    // Turning the projection round makes the same triangles face away from it, and Build must then
    // keep none of them.
    CJ8SkinDecal::Placement fromBehind = decal.GetPlacement();
    fromBehind.projectionAxis = -fromBehind.projectionAxis;
    decal.SetPlacement(fromBehind);
    decal.Build(*m_hero.GetPart(0)->GetSkin(0));
    EXPECT_EQ(decal.GetTriangleCount(), 0u);
}

TEST_F(CharacterDrawing, APreviewHasItsOwnViewAndDisturbsNothing)
{
    m_hero.PosSet(5, 0, 30);
    m_hero.ReCalcMatrix();
    m_hero.Tick(0);
    m_hero.SetOpacity(0.5f);

    PreviewRequest request{
        .area = {2000, 0, 2100, 100}, .targetJoint = 1, .distance = 4, .fovDivisor = 4, .frame = 20};
    m_hero.RenderInRect(request);
    // The screen is 1024 wide, so an area that starts at x = 2000 is refused with a log entry and
    // draws nothing. The single draw asserted below therefore comes from the second request.
    EXPECT_TRUE(m_log.Contains("out of bounds (Render-Rect)"));
    request.area = {1000, 0, 1100, 100};
    m_hero.RenderInRect(request);

    ASSERT_EQ(m_recorder.draws.size(), 1u);
    EXPECT_EQ(DrawnState().viewport, (gfx::Viewport{1000, 0, 100, 100}));
    // Frame 20 puts joint 1 at (2, 2, 0), and the preview's view must centre it at the requested
    // distance of 4, wherever the character stands in the world.
    EXPECT_THAT((Vector3{2, 2, 0} * DrawnState().world * DrawnState().view), IsAt(0, 0, 4));
    EXPECT_THAT(DrawnVertex(), IsAt(1, 1, 0));
    EXPECT_FALSE(DrawnState().blending);

    m_hero.RenderInRectFacing({.area = request.area});
    // Here the area is cut at the screen's edge, 1024 - 1000 = 24, whereas RenderInRect kept the
    // full width of 100.
    EXPECT_EQ(DrawnState(1).viewport, (gfx::Viewport{1000, 0, 24, 100}));
    EXPECT_FALSE(DrawnState(1).lighting);

    EXPECT_EQ(m_hero.GetLevel(), CJ8Chr::kFarLevel);
    EXPECT_EQ(m_hero.Primary().frame, 0);
    EXPECT_EQ(m_engine.Device().State().viewport.width, 1024);
}

TEST_F(CharacterDrawing, EffectsTurnToThePreviewWhereverTheWorldsCameraIs)
{
    using namespace records;
    for (const char* texture : {"t0000.dxt", "t0001.dxt"})
        character_files::Save(texture, kTexture);
    character_files::Save("p", kProgressiveMesh);
    character_files::Save("s", records::Shape{}.Text());
    character_files::Save("m", kEffectMesh);
    character_files::Save("glow.fxb", "02000000 00007A44 0000803F 00" + Billboard{}.Slot().Text() +
                                          Emitter{}.Slot().Text() + Model{}.Slot().Text() +
                                          MeshSlot{}.Text() + Repeat(kEmptySlot, 12) + "00");
    const std::string effects[] = {"glow.fxb"};
    m_hero.AddFXPlugsByName({.fileNames = effects});
    m_hero.GetPart(0)->GetFXPlugList().GetPlug(0)->GetOptions().jointIndex = 1;
    m_hero.AddFXPlugsByName({.fileNames = effects, .ofPlug = true});
    // This camera stands far off and looks along x, so a sprite turned to it instead of to the
    // preview would show unequal depths below.
    m_camera.SetVectors({500, 1, 0}, {600, 1, 0}, {0, 1, 0});
    m_camera.Apply();

    g_fFrameTime = 0.01f;
    m_hero.TickPreview(0);
    int flatCorners = 0, solids = 0;
    m_hero.RenderInRectFacing({.area = {0, 0, 100, 100}, .yaw = 1, .scale = 2});
    m_hero.RenderInRect({.area = {0, 0, 100, 100}, .distance = 8, .fovDivisor = 4, .yaw = 1});
    for (const RecordedDraw& draw : m_recorder.draws)
    {
        const Matrix44 toView = draw.state.world * draw.state.view;
        if (!draw.state.blending)
            continue;
        // Sprites are written in world space and drawn with an identity world matrix; solid
        // effects bring a matrix of their own.
        if (draw.state.world != Matrix44::Identity())
        {
            ++solids;
            continue;
        }
        const auto corners = draw.Vertices<gfx::ColorUvVertex>();
        for (size_t i = 0; i < corners.size(); ++i, ++flatCorners)
        {
            const Vector3 seen = corners[i].position * toView;
            // i / 4 * 4 is the first corner of the same quad, for example 4 for corner 6. Equal
            // depth at all four corners means the quad faces the viewer.
            EXPECT_NEAR(seen.z, (corners[i / 4 * 4].position * toView).z, 0.001f);
            EXPECT_LT(std::abs(seen.x), 5) << "on the figure";
        }
    }
    // The first picture shows the effects of the body and the sword, the second those of the body
    // alone: three times two quads of four corners make 24. The solids are three models plus two
    // meshes, as a mesh is not repeated in the second picture.
    EXPECT_EQ(flatCorners, 24) << "the second picture leaves out what is carried";
    EXPECT_EQ(solids, 5) << "and a mesh is drawn once a tick";
    EXPECT_THAT(g_CameraState.eye, IsAt(500, 1, 0));
}
