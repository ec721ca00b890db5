/*
 * Drives the graphics device mostly in a counting form that needs no window, and reads the effects
 * from its state, its statistics and a recorder of draws. Draw calls are cut to whole primitives
 * that fit the buffers or refused when an index leads nowhere, and changed resources are uploaded
 * when next drawn. State scopes nest and undo changes on leaving. Textures and buffers belong to
 * the caller, so both the device and its scopes must cope with their lifetimes. Pixel decoding is
 * tested apart from any device.
 */
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestDevice.h"

namespace gfx
{

TEST(Device, ScopesPutEverythingBack)
{
    const auto device = Device::CreateCounting();
    auto texture = device->CreateTexture({1, 1});
    device->SetTexture(1, texture.get());
    device->SetLight(2, {.range = 1});
    {
        StateScope outer(*device);
        device->SetBlend(Blend::One, Blend::One);
        {
            // The inner scope must bring back what held when it began: range 1, not the 2 set in
            // between, and the blending that ResetState switches off.
            StateScope inner(*device);
            device->SetLight(2, {.range = 2});
            device->SetLight(2, {.range = 3});
            device->ResetState();
            // Both scopes began while the texture was bound, so they must not restore a pointer to
            // it now.
            texture.reset();
        }
        EXPECT_TRUE(device->State().blending);
        EXPECT_EQ(device->Lights()[2].range, 1);
        // The inner scope is over, so this change falls to the outer one, which returns the range
        // to 1.
        device->SetLight(2, {.range = 4});
    }
    EXPECT_FALSE(device->State().blending);
    EXPECT_EQ(device->Lights()[2].range, 1);
    EXPECT_EQ(device->State().stages[1].texture, nullptr) << "a destroyed texture does not come back";
}

TEST(Device, CutsCountsAndRefusesIndicesWithoutAVertex)
{
    LogCapture log;
    const auto device = Device::CreateCounting();
    DrawRecorder recorder(*device);
    const auto vertices = device->CreateVertexBuffer(std::vector<ColorVertex>(5));
    // Four triangles for five vertices: the third names vertex 5, one past the end.
    const auto indices = device->CreateIndexBuffer(std::vector<uint16_t>{0, 1, 2, 2, 3, 4, 0, 5, 1, 0, 0, 0});

    // From vertex 1 four remain, of which three make a whole triangle; below, eight indices are
    // likewise cut to six.
    device->Draw(Primitive::TriangleList, *vertices, 1, 1000);
    device->DrawIndexed(Primitive::TriangleList, *vertices, *indices, 0, 8);
    ASSERT_EQ(recorder.draws.size(), 2u);
    EXPECT_EQ(recorder.draws[0].Vertices<ColorVertex>().size(), 3u);
    EXPECT_EQ(recorder.draws[1].indices.size(), 6u);

    // Starting past the end leaves nothing to draw, which does not count as a refusal.
    device->Draw(Primitive::TriangleFan, *vertices, 99, 4);
    device->DrawIndexed(Primitive::TriangleList, *vertices, *indices, 99);
    EXPECT_EQ(device->Stats().refusedDraws, 0u);

    device->DrawIndexed(Primitive::TriangleList, *vertices, *indices);
    // The first six indices are valid by themselves, but the base vertex 1 turns index 4 into 5.
    device->DrawIndexed(Primitive::TriangleList, *vertices, *indices, 0, 6, 1);
    device->DrawIndexed(Primitive::TriangleList, vertices->Vertices(), indices->Indices());
    device->DrawIndexed(Primitive::TriangleList, vertices->Vertices(), *indices);
    EXPECT_EQ(device->Stats().refusedDraws, 4u);
    EXPECT_EQ(device->Stats().draws, 2u);
    // One triangle from the first draw and two from the second; refused draws add nothing, and the
    // four refusals share one log line.
    EXPECT_EQ(device->Stats().primitives, 3u);
    EXPECT_EQ(log.LinesWith("an index names no vertex").size(), 1u);
}

TEST(Device, CountsResourcesAndUploadsOnlyWhatChanged)
{
    const auto device = Device::CreateCounting();
    auto texture = device->CreateTexture({8, 2}, PixelFormat::A8R8G8B8, 99);
    auto vertices = device->CreateVertexBuffer(ColorVertex::kFormat, 3);
    // The 99 levels asked for end at the smallest size: 8x2, 4x1, 2x1 and 1x1.
    EXPECT_EQ(texture->LevelCount(), 4);

    EXPECT_EQ(device->CreateTexture({0, 4}), nullptr);
    EXPECT_EQ(device->CreateTexture({4, 1 << 30}), nullptr);
    EXPECT_EQ(device->CreateTexture({4, 4}, PixelFormat{99}), nullptr);
    EXPECT_EQ(device->CreateIndexBuffer(SIZE_MAX), nullptr);
    // The levels are 0 to 3, so there is no fourth; the buffer likewise gives no access as a
    // vertex type it wasn't created for.
    EXPECT_TRUE(texture->Lock(4).empty());
    EXPECT_TRUE(vertices->Lock<UvVertex>().empty());
    // The rectangle runs from x 7 to 9 in a texture 8 wide. The next write brings 15 pixels for
    // 16.
    EXPECT_FALSE(texture->Write({7, 0, 9, 1}, std::vector<Color>(2)));
    EXPECT_FALSE(texture->Write(std::vector<Color>(15)));

    device->SetTexture(0, texture.get());
    for (int frame = 0; frame < 3; ++frame)
    {
        // Each lock marks the texture as changed, and the first of the two draws uploads it: three
        // uploads in three frames. The vertices never change after their first upload.
        texture->Lock(1)[0] = 1;
        device->Draw(Primitive::TriangleList, *vertices);
        device->Draw(Primitive::TriangleList, *vertices);
    }
    EXPECT_EQ(device->Stats().textureUploads, 3u);
    EXPECT_EQ(device->Stats().bufferUploads, 1u);

    device->ResetStats();
    texture.reset();
    // ResetStats clears the counters of events, but the live counts still follow the existing
    // objects.
    EXPECT_EQ(device->Stats().liveTextures, 0u);
    EXPECT_EQ(device->Stats().liveBuffers, 1u);
}

TEST(Device, ResourcesMayOutliveIt)
{
    std::unique_ptr<Texture> texture;
    std::unique_ptr<VertexBuffer> vertices;
    for (int round = 0; round < 2; ++round)
    {
        const TestDevice device(platform::WindowKind::Offscreen, {8, 8});
        if (round == 0)
        {
            texture = device->CreateTexture({1, 1});
            vertices = device->CreateVertexBuffer(ScreenUvVertex::kFormat, 3);
        }
        device->SetTexture(0, texture.get());
        device->Draw(Primitive::TriangleList, *vertices);
        // In the second round both resources come from a device that is gone, so the new one draws
        // nothing with them.
        EXPECT_EQ(device->Stats().draws, round == 0 ? 1u : 0u);
    }
    EXPECT_TRUE(texture->Write(std::array{kWhite}));
}

// Units of two bytes are little-endian: 1084 is 0x8410, whose red 16 of 31 widens to 0x84 and
// green 32 of 63 to 0x82. For Dxt1 the order of the two end colours matters: the larger first
// gives two blends in thirds, the smaller first a midpoint and a transparent black. Dxt3 blends in
// thirds either way.
TEST(PixelFormat, DecodesEachFormat)
{
    // The blocks' first row takes the four choices in turn, except for DXT5's alphas: 0, 2, 6 and 7.
    const struct
    {
        PixelFormat format;
        const char* bytes;
        std::vector<Color> row;
    } cases[] = {
        {PixelFormat::A8R8G8B8, "01020304", {0x04030201}},
        {PixelFormat::X8R8G8B8, "01020304", {0xFF030201}},
        {PixelFormat::R5G6B5, "00F8 E007 1084", {0xFFFF0000, 0xFF00FF00, 0xFF848284}},
        {PixelFormat::A1R5G5B5, "007C 1F80", {0x00FF0000, 0xFF0000FF}},
        {PixelFormat::A4R4G4B4, "3412", {0x11223344}},
        {PixelFormat::Dxt1, "00F8 1F00 E4000000", {0xFFFF0000, 0xFF0000FF, 0xFFAA0055, 0xFF5500AA}},
        {PixelFormat::Dxt1, "1F00 00F8 E4000000", {0xFF0000FF, 0xFFFF0000, 0xFF7F007F, 0x00000000}},
        {PixelFormat::Dxt1,
         "00F8 0000 00000000  1F00 0000 00000000",
         {0xFFFF0000, 0xFFFF0000, 0xFFFF0000, 0xFFFF0000, 0xFF0000FF}},
        {PixelFormat::Dxt3,
         "10F8000000000000 1F00 00F8 E4000000",
         {0x000000FF, 0x11FF0000, 0x885500AA, 0xFFAA0055}},
        {PixelFormat::Dxt5,
         "E000 900F00000000 0000 0000 00000000",
         {0xE0000000, 0xC0000000, 0x40000000, 0x20000000}},
        {PixelFormat::Dxt5,
         "0A3C 900F00000000 0000 0000 00000000",
         {0x0A000000, 0x14000000, 0x00000000, 0xFF000000}},
    };
    for (const auto& c : cases)
    {
        const Bytes bytes = Hex(c.bytes);
        // The image is one row high and as wide as the expected row. Block formats still need
        // whole blocks, so five pixels take two of them.
        const Size size{static_cast<int>(c.row.size()), 1};
        EXPECT_EQ(DecodePixels(c.format, size, bytes), c.row) << c.bytes;
        // One byte too few gives no pixels at all rather than a partial row.
        EXPECT_TRUE(DecodePixels(c.format, size, std::span(bytes).first(bytes.size() - 1)).empty());
    }
}

}  // namespace gfx
