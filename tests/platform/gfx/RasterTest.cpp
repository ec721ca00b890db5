/*
 * Draws small shapes into a 16 by 16 back buffer and checks what reaches it: coverage, cutting,
 * culling, depth, stencil, blending, merging and presenting. A typical test sets state on the
 * device, draws through the fixture's helpers and lets Covers compare the whole image, so a stray
 * pixel fails just as a missing one does. State, depth and stencil carry over from one draw to the
 * next, so the order of steps within a test matters. Loops over cases therefore clear or restore
 * what the last case left.
 */
#include "tests/platform/gfx/PixelTest.h"

#include <climits>
#include <epoxy/gl.h>

namespace gfx
{

using DeviceRaster = PixelTest;

TEST_F(DeviceRaster, AScreenQuadLandsOnExactlyItsPixels)
{
    // Corners on whole numbers run through pixel centres: the top and left ones belong to the quad.
    const ScreenVertex whole[] = {{3, 2}, {9, 2}, {9, 5}, {3, 5}};
    // The expected rectangle leaves out its right and bottom edges: columns 3 to 8 and rows 2 to
    // 4, 18 pixels.
    device.Draw(Primitive::TriangleFan, whole);
    EXPECT_TRUE(Covers(kWhite, {3, 2, 9, 5}));

    const std::vector<Color> texels = {kRed, kGreen, kBlue, kWhite, 0xFF102030, 0xFF405060};
    const auto texture = MakeTexture({3, 2}, texels);
    device.SetTexture(0, texture.get());
    // Three by two texels on three by two pixels. Quad moves its corners by half a pixel, so
    // column 10 samples u = (10 - 9.5) / 3 = 1/6, the centre of the first texel, where filtering
    // has nothing to mix in.
    Fill({10, 7, 13, 9}, kWhite);

    const platform::Image image = device.ReadBackBuffer();
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(image.At(10 + i % 3, 7 + i / 3), texels[i]) << "texel " << i;
}

TEST_F(DeviceRaster, ViewportAndScissorCutDrawsAndClears)
{
    // A viewport is given as position and size, a Rect by its edges: 4 + 8 = 12 and 2 + 12 = 14.
    device.SetViewport({4, 2, 8, 12});
    device.Clear(kBlue);
    EXPECT_TRUE(Covers(kBlue, {4, 2, 12, 14}));

    // The wall spans 0 to 1 on both axes of clip space. The viewport's centre is pixel (8, 8), so
    // that is its upper right quarter.
    device.Draw(Primitive::TriangleFan, Wall(ColorVertex{{0.5f, 0.5f, 0}, kRed}, 0.5f));
    EXPECT_TRUE(Covers(kRed, {8, 2, 12, 8})) << "clip space spans the viewport, y up";

    Fill({0, 10, 6, 16}, kGreen);
    EXPECT_TRUE(Covers(kGreen, {4, 10, 6, 14})) << "screen vertices are cut, not moved";

    // The scissor is given by its edges and may begin outside the target. What remains is its
    // overlap with the viewport, from column 4 instead of -5.
    device.SetScissor({-5, 3, 7, 6});
    Fill(kWhole, kWhite, 0);
    EXPECT_TRUE(Covers(kWhite, {4, 3, 7, 6}));

    // A clear with its own rectangle is still cut by both: columns 6 to 15 shrink to column 6,
    // rows 0 to 4 to rows 3 and 4.
    device.Clear({.color = 0xFF123456}, Rect{6, 0, 16, 5});
    EXPECT_TRUE(Covers(0xFF123456, {6, 3, 7, 5}));
}

TEST_F(DeviceRaster, CullsByWindingInEveryKindOfTriangles)
{
    const auto fan = Quad(kWhole, kWhite);
    // A strip zigzags, so the last two corners of the fan change places. Its second triangle is
    // wound the other way by nature and has to count as clockwise all the same.
    const ScreenUvVertex strip[] = {fan[0], fan[1], fan[3], fan[2]};
    const uint16_t backwards[] = {2, 1, 0, 3, 2, 0};

    const struct
    {
        // Given as numbers to pin the stored values: 2 drops clockwise triangles, 3 the others,
        // and an unknown 77 culls nothing, like 1.
        Cull cull;
        bool clockwise, counterClockwise;
    } cases[] = {
        {Cull{1}, true, true},
        {Cull{2}, false, true},
        {Cull{3}, true, false},
        {Cull{77}, true, true},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(static_cast<int>(c.cull));
        device.SetCull(c.cull);
        const auto expect = [&](bool drawn) {
            EXPECT_TRUE(Covers(kWhite, drawn ? kWhole : Rect{}));
            // Depth has to be reset along with the colour: the wall lies at depth 0 and would
            // otherwise hide the indexed quad at 0.5.
            device.Clear(kBlack);
        };
        device.Draw(Primitive::TriangleStrip, strip);
        expect(c.clockwise);
        device.Draw(Primitive::TriangleFan, Wall(PositionVertex{}));
        expect(c.clockwise);
        device.DrawIndexed(Primitive::TriangleList, fan, backwards);
        expect(c.counterClockwise);
    }
}

TEST_F(DeviceRaster, DepthIsTestedWrittenAndClipped)
{
    device.Draw(Primitive::TriangleFan, Wall(ColorVertex{{0, 0, 0.5f}, kRed}));
    Fill(kWhole, kGreen, 0.51f);
    device.Draw(Primitive::TriangleFan, Wall(ColorVertex{{0, 0, -0.1f}, kGreen}));
    EXPECT_EQ(Middle(), kRed) << "one is behind, the other before the near plane";

    // The green quad at 0.1 is drawn but must leave the stored depth at 0.5. Had it been written,
    // the blue one at 0.49 would fail the test against 0.1.
    device.SetDepthWrite(false);
    Fill(kWhole, kGreen, 0.1f);
    Fill(kWhole, kBlue, 0.49f);
    EXPECT_EQ(Middle(), kBlue);

    device.SetDepthTest(false);
    Fill(kWhole, kWhite, 0.9f);
    EXPECT_EQ(Middle(), kWhite);

    // Depth goes back to 1 in one corner only. Elsewhere 0.5 is still stored, so red at 0.9 passes
    // in the corner alone.
    device.Clear({.depth = 1.0f}, Rect{0, 0, 4, 4});
    device.SetDepthTest(true);
    Fill(kWhole, kRed, 0.9f);
    EXPECT_TRUE(Covers(kRed, {0, 0, 4, 4})) << "clearing works while depth writes are off";
}

TEST_F(DeviceRaster, StencilLetsEachPixelDarkenOnce)
{
    device.Clear(kWhite);
    device.SetBlend(Blend::SrcAlpha, Blend::InvSrcAlpha);
    // The first draw on a pixel finds 0, passes and raises it to 1, which shuts out later draws
    // until the stencil is cleared.
    device.SetStencil(Compare::Equal, 0, StencilOp::Increment);
    Fill({0, 0, 10, 16}, 0x55000000);
    // Columns 6 to 9 are covered twice. An alpha of 0x55 is a third, so one layer turns 255 into
    // 170 (0xAA), while a second would give about 113.
    Fill({6, 0, 16, 16}, 0x55000000);
    EXPECT_TRUE(Covers(0xFFAAAAAA, kWhole));

    device.Clear({.stencil = 0}, Rect{0, 0, 2, 2});
    Fill(kWhole, kRed);
    EXPECT_TRUE(Covers(kRed, {0, 0, 2, 2}));
}

TEST_F(DeviceRaster, BlendsByTheStoredNumbers)
{
    // The source is (0.2, 0.4, 0.8) with alpha 0.4, the destination (0.6, 0.2, 0.4).
    const struct
    {
        uint8_t source, dest;
        Color expected;
    } cases[] = {
        {1, 2, 0x993366},  {2, 2, 0xCC99FF},  {3, 1, 0x0A29A3},  {4, 1, 0x293D29},   {5, 6, 0x70478F},
        {5, 2, 0xAD5CB8},  {7, 8, 0x3366CC},  {9, 1, 0x1F1452},  {10, 1, 0x14527A},  {1, 3, 0x1F1452},
        {11, 2, 0x993366}, {12, 1, 0x70478F}, {13, 1, 0x5C52A3}, {0, 200, 0x3366CC},
    };
    for (const auto& c : cases)
    {
        // The clear colour has alpha 0, yet destination alpha must count as 1: that is why the
        // pair 7, 8 yields the pure source. For 5, 6 red is 0.4 x 0.2 + 0.6 x 0.6 = 0.44, or 0x70.
        // Factors 12 and 13 override the destination factor, and the unknown pair 0, 200 draws as
        // if blending were off.
        device.Clear(0x00993366);
        device.SetBlend(Blend{c.source}, Blend{c.dest});
        Fill(kWhole, 0x663366CC);
        // The plus sign promotes the bytes to int, or they would be printed as characters.
        EXPECT_TRUE(ColorNear(Middle(), c.expected)) << +c.source << ", " << +c.dest;
    }
}

TEST_F(DeviceRaster, AlphaTestIsExactAtItsReference)
{
    const struct
    {
        Compare compare;
        Rect drawn;
    } cases[] = {
        {Compare::GreaterEqual, {1, 0, 3, 1}},
        {Compare::Greater, {2, 0, 3, 1}},
        {Compare::Equal, {1, 0, 2, 1}},
        {Compare::Less, {0, 0, 1, 1}},
        {Compare::Never, {}},
        {Compare{0}, {0, 0, 3, 1}},
    };
    for (const auto& c : cases)
    {
        device.Clear(kBlack);
        device.SetAlphaTest(c.compare, 15);
        // Pixels 0, 1 and 2 get alpha 14, 15 and 16, one below, at and above the reference, so an
        // error of a single step shows. Comparison 0 is unknown and lets all three through.
        for (int x = 0; x < 3; ++x)
            Fill({x, 0, x + 1, 1}, WithAlpha(kWhite, 14 + x));
        EXPECT_TRUE(Covers(kWhite, c.drawn)) << static_cast<int>(c.compare);
    }
}

TEST_F(DeviceRaster, DrawsPointsLinesAndWires)
{
    device.SetPointSize(5);
    device.Draw(Primitive::PointList, std::array{ScreenVertex{4, 5, 0, 1, kRed}});
    // Five pixels centred on (4, 5) reach two to each side: columns 2 to 6, rows 3 to 7.
    EXPECT_TRUE(Covers(kRed, {2, 3, 7, 8}));

    // The strip's inner vertex at 6 must leave no gap: its first segment omits that pixel and the
    // second one begins there.
    const ScreenVertex line[] = {{2, 12, 0, 1, kGreen}, {6, 12, 0, 1, kGreen}, {11, 12, 0, 1, kGreen}};
    device.Draw(Primitive::LineStrip, line);
    EXPECT_TRUE(Covers(kGreen, {2, 12, 11, 13})) << "a line leaves out its last pixel";

    device.Clear(kBlack);
    device.SetWireframe(true);
    device.Draw(Primitive::TriangleList, std::array<ScreenVertex, 3>{{{1, 1}, {14, 1}, {1, 14}}});
    // One pixel on the top edge is drawn, while one well inside (4 + 4 is far below the slanted
    // edge's 15) stays black.
    EXPECT_EQ(PixelAt(device, 5, 1), kWhite);
    EXPECT_EQ(PixelAt(device, 4, 4), kBlack);
}

TEST_F(DeviceRaster, MergesOnlyDrawsThatShareTheirState)
{
    for (int i = 0; i < 3000; ++i)
    {
        // Depth testing is switched off and restored around each quad. Draws have to be compared
        // by the state they are made with, not by whether something was set in between, or nothing
        // would merge.
        StateScope scope(device);
        device.SetDepthTest(false);
        Fill(kWhole, i < 2999 ? kRed : kGreen);
    }
    // Reading the pixel carries out the waiting draws, so it has to come before the count of
    // driver draws. Green on top also shows that merging kept the order.
    EXPECT_EQ(Middle(), kGreen);
    EXPECT_EQ(device.Stats().driverDraws, 2u) << "12,000 vertices fill one batch and start another";

    // Changing or destroying a texture must not reach back to the draws that are waiting.
    auto texture = MakeTexture({1, 1}, {kRed});
    device.SetTexture(0, texture.get());
    Fill({0, 0, 2, 2}, kWhite);
    texture->Write(std::array{kBlue});
    Fill({2, 0, 4, 2}, kWhite);
    // The texture is still set on stage 0 when it dies. Later draws must behave as if none were
    // set and show the plain white of the vertices.
    texture.reset();
    Fill({4, 0, 6, 2}, kWhite);
    // The new texture may get the freed one's address, so a device that recognised textures by
    // pointer alone could take the two for the same.
    texture = MakeTexture({1, 1}, {0xFF123456});
    device.SetTexture(0, texture.get());
    Fill({6, 0, 8, 2}, kWhite);

    EXPECT_TRUE(Covers(kRed, {0, 0, 2, 2}));
    EXPECT_TRUE(Covers(kBlue, {2, 0, 4, 2}));
    EXPECT_TRUE(Covers(kWhite, {4, 0, 6, 2}));
    EXPECT_TRUE(Covers(0xFF123456, {6, 0, 8, 2}));
}

TEST_F(DeviceRaster, DrawsRangesOfLargeBuffersAndSeesTheirChanges)
{
    // Too many vertices to be merged; all but one quad's are without area.
    auto vertices = device.CreateVertexBuffer(ScreenUvVertex::kFormat, 1000);
    // The first three indices make a triangle without area, so a draw that ignores its starting
    // index shows nothing for it.
    auto indices = device.CreateIndexBuffer(std::array<uint16_t, 9>{9, 9, 9, 0, 1, 2, 0, 2, 3});
    const auto place = [&](const Rect& area, Color color) {
        const auto quad = Quad(area, color);
        std::copy(quad.begin(), quad.end(), vertices->Lock<ScreenUvVertex>().begin() + 500);
    };

    place({1, 1, 4, 4}, kRed);
    // Skips three indices, uses six and adds 500 to each, so index 0 reads vertex 500.
    device.DrawIndexed(Primitive::TriangleList, *vertices, *indices, 3, 6, 500);
    place({5, 1, 8, 4}, kGreen);
    // The slice begins at vertex 500, so the indices need no offset. All nine are used, and the
    // three 9s collapse on vertex 509.
    device.DrawIndexed(Primitive::TriangleList, vertices->Vertices().Slice(500, 500), indices->Indices());
    place({9, 1, 12, 4}, kBlue);
    device.Draw(Primitive::TriangleFan, *vertices, 500, 4);

    vertices.reset();
    // The new buffer may take the old one's address, and nothing cached for the old contents may
    // be drawn. The lambda holds the pointer by reference and so fills the new buffer.
    vertices = device.CreateVertexBuffer(ScreenUvVertex::kFormat, 1000);
    place({1, 8, 4, 12}, kWhite);
    device.DrawIndexed(Primitive::TriangleList, *vertices, *indices, 3, 6, 500);

    EXPECT_TRUE(Covers(kRed, {1, 1, 4, 4}));
    EXPECT_TRUE(Covers(kGreen, {5, 1, 8, 4}));
    EXPECT_TRUE(Covers(kBlue, {9, 1, 12, 4}));
    EXPECT_TRUE(Covers(kWhite, {1, 8, 4, 12}));
}

TEST_F(DeviceRaster, PresentsUprightThroughTheGammaRamp)
{
    const auto shown = [&](int x, int y) {
        GLint backBuffer = 0;
        Color pixel = 0;
        // The binding is put back afterwards because the device draws and reads through its own
        // framebuffer. GL counts rows from the bottom, so row 3 is read at 16 - 1 - 3 = 12. This
        // holds only while the window is kSide high.
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &backBuffer);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
        glReadPixels(x, kSide - 1 - y, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &pixel);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, backBuffer);
        return pixel;
    };

    device.SetScissor({0, 0, 4, 4});
    Fill(kWhole, 0xFF606060);
    device.Present();
    EXPECT_TRUE(ColorNear(shown(3, 3), 0x606060, 0));
    EXPECT_TRUE(ColorNear(shown(3, 4), 0, 0));

    device.SetGammaRamp({MakeGammaCurve(32), MakeGammaCurve(0, 2), MakeGammaCurve(0, 1, 0.5f)});
    device.Present();
    // From 0x60 = 96 the curves make 96 + 32 = 128, (96 - 127.5) x 2 + 127.5 = 64.5 and 255 x (96
    // / 255)² = 36.1.
    EXPECT_TRUE(ColorNear(shown(3, 3), 0x804124, 1));
    // This pixel lies outside the scissor but still gets the red curve's floor of 32, so
    // presenting must ignore the scissor.
    EXPECT_TRUE(ColorNear(shown(3, 4), 0x200000, 0));
    EXPECT_TRUE(Covers(0xFF606060, {0, 0, 4, 4})) << "the back buffer stays as drawn";

    ASSERT_TRUE(device.Resize({40, 20}));
    EXPECT_FALSE(device.Resize({0, 20}));
    device.DisableScissor();
    // Lies wholly outside the old 16 by 16 area, so it also shows that the refused size left 40 by
    // 20 in force.
    Fill({30, 15, 40, 20}, kRed);
    EXPECT_TRUE(Covers(kRed, {30, 15, 40, 20}));
}

TEST_F(DeviceRaster, SenselessNumbersAreHarmless)
{
    const auto texture = MakeTexture({1, 1}, {kWhite});
    // Each number is cast to the enums unchecked, and the scope undoes the settings before the
    // next one.
    for (const uint8_t number : {0, 17, 255})
    {
        StateScope scope(device);
        device.SetTexture(0, texture.get());
        device.SetTexture(2, texture.get());
        device.SetColorOp(0, StageOp{number}, StageArg::Texture, StageArg{number});
        device.SetTexCoords(0, TexCoords{number});
        device.SetAddress(0, Address{number});
        device.SetFilter(0, Filter{number});
        device.SetDepthCompare(Compare{number});
        device.SetStencil(Compare{number}, 0, StencilOp{number});
        device.SetPointSize(NAN);
        device.SetLighting(true);
        device.SetLight(0, {.type = LightType{number}});
        device.SetLight(8, {});
        device.EnableLight(0, true);
        device.EnableLight(99, true);

        device.Clear(kBlack);
        device.Draw(Primitive::TriangleFan, Wall(NormalUvVertex{{NAN, INFINITY, 0}}));
        // This quad must still arrive in full: the unknown comparisons have to let it pass, and a
        // white texel leaves red as it is.
        Fill(kWhole, kRed);
        device.Draw(Primitive{number}, Quad(kWhole, kBlue));
        // With such a viewport neither the quad nor the clear may touch a pixel, so red remains.
        device.SetViewport({INT_MAX, INT_MIN, INT_MAX, -1});
        Fill(kWhole, kBlue);
        device.Clear(kBlue);
        EXPECT_TRUE(Covers(kRed, kWhole)) << +number;
    }
    // GL keeps an error until it is asked for, so one query covers the whole loop.
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
}

}  // namespace gfx
