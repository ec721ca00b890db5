/*
 * Checks the colour a pixel ends up with once texture stages, coordinates, mipmaps, fog and lights
 * have been applied. The expected values are worked out by hand from simple fractions, and the
 * drawing is kept to one flat wall, quad or point whose middle pixel tells the result. Most tests
 * run with lighting off, as the fixture sets it. DeviceLighting turns it on and adds a camera, a
 * material and ready-made lights, and its LitBy restores the device after each reading so that
 * cases don't add up.
 */
#include "tests/platform/gfx/PixelTest.h"

namespace gfx
{

using DeviceShading = PixelTest;

TEST_F(DeviceShading, StageOperations)
{
    // The texture is (0.2, 0.4, 0.8) with alpha 0.4, the diffuse colour (0.6, 0.2, 0.4) with alpha 0.8.
    const auto texture = MakeTexture({1, 1}, {0x663366CC});
    device.SetTexture(0, texture.get());
    // Only the factor's alpha of 0.2 matters here. It is the weight in operation 14, where red is
    // 0.2 x 0.2 + 0.6 x 0.8 = 0.52, or 0x85.
    device.SetTextureFactor(0x33000000);

    const struct
    {
        uint8_t op;
        Color expected;
    } cases[] = {
        {1, 0x993366},  {2, 0x3366CC},  {3, 0x993366},  {4, 0x1F1452},  {5, 0x3D29A3},  {6, 0x7A52FF},
        {7, 0xCC99FF},  {8, 0x4C1AB2},  {9, 0x9933FF},  {10, 0x003366}, {11, 0xAD85E0}, {12, 0x475CB8},
        {13, 0x70478F}, {14, 0x853D7A}, {15, 0x8F85FF}, {16, 0x475CB8}, {18, 0x707AF5}, {19, 0x857AB8},
    };
    for (const auto& c : cases)
    {
        // The texture is the first argument, which decides the lopsided operations: 10 gives 0.2 -
        // 0.6, cut to 0, in red. Operation 1 switches the stage off and leaves the diffuse colour.
        // Operations 12 and 16 agree because the current colour entering stage 0 is the diffuse
        // one.
        device.SetColorOp(0, StageOp{c.op}, StageArg::Texture, StageArg::Diffuse);
        Fill(kWhole, 0xCC993366);
        EXPECT_TRUE(ColorNear(Middle(), c.expected)) << "operation " << +c.op;
    }
}

TEST_F(DeviceShading, AlphaAndTheSecondStage)
{
    const auto first = MakeTexture({1, 1}, {0x80FF8000});
    const auto second = MakeTexture({1, 1}, {0x80008040});
    // Each pixel becomes colour times alpha, so a single reading checks both. The back buffer's
    // old contents drop out and needn't be cleared.
    device.SetBlend(Blend::SrcAlpha, Blend::Zero);
    device.SetTextureFactor(0x400000FF);
    const auto drawn = [&] {
        Fill(kWhole, 0xC0FFFFFF);
        return Middle();
    };

    EXPECT_TRUE(ColorNear(drawn(), 0xC0C0C0)) << "no texture: the diffuse colour and alpha";
    device.SetTexture(0, first.get());
    EXPECT_TRUE(ColorNear(drawn(), 0x804000)) << "the texture's alpha";
    device.SetAlphaOp(0, StageOp::Disable);
    EXPECT_TRUE(ColorNear(drawn(), 0xC06000)) << "the diffuse alpha";
    device.SetAlphaOp(0, StageOp::SelectArg1, StageArg::Factor);
    EXPECT_TRUE(ColorNear(drawn(), 0x402000)) << "the factor's alpha";

    device.SetModulatedTexture(first.get());
    device.SetColorOp(1, StageOp::Add, StageArg::Texture, StageArg::Current);
    // The alpha is now a product, 0.5 x 0.75 = 0.375, which turns (1, 0.5, 0) into 0x603000.
    EXPECT_TRUE(ColorNear(drawn(), 0x603000)) << "stage 1 without its texture changes nothing";
    device.SetTexture(1, second.get());
    device.SetAlphaOp(1, StageOp::Modulate, StageArg::Texture, StageArg::Current);
    EXPECT_TRUE(ColorNear(drawn(), 0x30300C)) << "(1, 1, 0.25) at alpha 0.5 x 0.75 x 0.5";
    device.SetColorOp(0, StageOp::Disable);
    EXPECT_TRUE(ColorNear(drawn(), 0xC0C0C0)) << "stage 0 takes stage 1 with it";
}

TEST_F(DeviceShading, TextureCoordinates)
{
    const auto texture = MakeTexture({2, 2}, {kRed, kGreen, kBlue, kWhite});
    device.SetTexture(0, texture.get());
    // With point sampling a coordinate picks one of four texels outright: below 0.5 is left or
    // top, above it right or bottom.
    device.SetFilter(0, Filter::Point);

    Matrix44 scrolled;
    // A two-dimensional set is multiplied as (u, v, 1), so it is the third row that moves it. Here
    // u goes from 0.25 to 1.75, which wraps to 0.75 and mirrors back to 0.25.
    scrolled.SetRow(2, {1.5f, 0, 1});
    // Maps -1..1 to 0..1. The normal's (0.6, -0.64) becomes (0.8, 0.18), the upper right texel.
    const Matrix44 sphere = Matrix44::Scaling({0.5f, 0.5f, 1}) * Matrix44::Translation({0.5f, 0.5f, 0});
    const struct
    {
        const char* name;
        TexCoords coords;
        Matrix44 transform;
        Address address;
        Color expected;
    } cases[] = {
        {"first set", TexCoords::Set0, {}, Address::Wrap, kRed},
        {"second set", TexCoords::Set1, {}, Address::Wrap, kBlue},
        {"the fourth row does not move a set", TexCoords::Set0, Matrix44::Translation({0.5f, 0, 0}),
         Address::Wrap, kRed},
        {"wrap", TexCoords::Set0, scrolled, Address::Wrap, kGreen},
        {"mirror", TexCoords::Set0, scrolled, Address::Mirror, kRed},
        {"clamp", TexCoords::Set0, Matrix44::Scaling({5, 5, 1}), Address::Clamp, kWhite},
        {"border", TexCoords::Set0, scrolled, Address::Border, kBlack},
        {"normal (0.6, -0.64)", TexCoords::CameraNormal, sphere, Address::Clamp, kGreen},
        {"reflection (-0.58, 0.61)", TexCoords::CameraReflection, sphere, Address::Clamp, kBlue},
    };
    device.SetProjection(Matrix44::Orthographic(2, 2, 1, 200));
    for (const auto& c : cases)
    {
        // Each case sets all three, so nothing of the previous one remains.
        device.SetTexCoords(0, c.coords);
        device.SetTextureTransform(0, c.transform);
        device.SetAddress(0, c.address);
        // At a distance of 100 the line of sight is almost exactly (0, 0, 1), even at the corners.
        // Reflected about the normal it gives -2 x 0.48 x 0.6 = -0.58 for x and 2 x 0.48 x 0.64 =
        // 0.61 for y.
        device.Draw(
            Primitive::TriangleFan,
            Wall(NormalUv2Vertex{{0, 0, 100}, {0.6f, -0.64f, 0.48f}, {0.25f, 0.25f}, {0.25f, 0.75f}}));
        EXPECT_EQ(Middle(), c.expected) << c.name;
    }
}

TEST_F(DeviceShading, MipMapsAndPartialUploads)
{
    const auto texture = device.CreateTexture({4, 4}, PixelFormat::X8R8G8B8, Texture::kAllLevels);
    // The format has no alpha, so the zeros stored here must read as 1. Otherwise the blending
    // below would make the red invisible.
    texture->Write(std::vector(16, WithAlpha(kRed, 0)));
    texture->Write(std::vector(4, kGreen), 1);
    device.SetTexture(0, texture.get());
    device.SetBlend(Blend::SrcAlpha, Blend::InvSrcAlpha);

    // Four texels on two pixels in each direction is a reduction by two, which calls for level 1.
    // Without a mip filter the same quad falls back to level 0.
    Fill({0, 0, 2, 2}, kWhite);
    EXPECT_TRUE(Covers(kGreen, {0, 0, 2, 2}));
    device.SetMipFilter(0, Filter::None);
    Fill({0, 0, 2, 2}, kWhite);
    EXPECT_TRUE(Covers(kRed, {0, 0, 2, 2}));

    texture->Write({1, 2, 2, 3}, std::array{kBlue});
    // The two partial writes meet in row 2 of the texture, at columns 1 and 2 to 3. The quad at
    // (8, 8) shows one texel per pixel, so they appear at columns 9 to 11 of row 10.
    texture->Write({2, 2, 4, 3}, std::array{kBlue, kBlue});
    Fill({8, 8, 12, 12}, kWhite);
    EXPECT_TRUE(Covers(kBlue, {9, 10, 12, 11}));
}

TEST_F(DeviceShading, FogGrowsWithTheDepthFromTheCamera)
{
    device.SetView(Matrix44::LookAt({0, 0, -10}, {}, {0, 1, 0}));
    device.SetProjection(Matrix44::Perspective(kPi / 2, 1, 1, 100));
    // Each wall is farther away than the one before, so the depth test would reject all but the
    // first.
    device.SetDepthTest(false);
    device.SetFog(true);
    device.SetFogColor(kBlue);
    device.SetFogRange(20, 60);

    // The camera stands at -10, so a wall at 20 is 30 deep: (30 - 20) / (60 - 20) = 0.25 of the
    // fog. Depths of 10 and 80 lie outside the range and give no fog and full fog.
    const std::pair<float, Color> cases[] = {{0, kRed}, {20, 0xBF0040}, {40, 0x4000BF}, {70, kBlue}};
    for (const auto& [z, expected] : cases)
    {
        device.Draw(Primitive::TriangleFan, Wall(ColorVertex{{0, 0, z}, kRed}, 30));
        EXPECT_TRUE(ColorNear(Middle(), expected)) << z;
    }

    Fill(kWhole, kGreen);
    EXPECT_EQ(Middle(), kGreen) << "screen vertices are never fogged";
}

// One point at the origin faces -z, where the camera is; world and view are not identities, to show that
// lights and normals are carried along.
class DeviceLighting : public PixelTest
{
protected:
    DeviceLighting()
    {
        device.SetLighting(true);
        device.SetPointSize(3);
        // Turns the normal (1, 0, 0) to (0, 0, -1). The scale of 3 would also make it three times
        // as long, and the light as strong, unless it is normalised again.
        device.SetWorld(Matrix44::Scaling({3, 3, 3}) * Matrix44::RotationY(kPi / 2));
        device.SetView(Matrix44::LookAt({0, 0, -10}, {}, {1, 0, 0}));
        device.SetProjection(Matrix44::Perspective(1, 1, 1, 100));
        // Ambient light shows in blue only, which tells it from diffuse light in the results.
        device.SetMaterial({.diffuse = {1, 0.5f, 0.25f, 1}, .ambient = {0, 0, 1, 1}});
    }

    template <class V = NormalUvVertex>
    Color LitBy(const std::vector<Light>& lights, V vertex = {})
    {
        // Puts back the lights when the reading is done, or those of one case would go on shining
        // in the next.
        StateScope scope(device);
        for (size_t i = 0; i < lights.size(); ++i)
        {
            // Fills the slots from the last one down, so a device that looked only at the first
            // few would fail.
            device.SetLight(kLightCount - 1 - i, lights[i]);
            device.EnableLight(kLightCount - 1 - i, true);
        }
        vertex.normal = {1, 0, 0};
        device.Draw(Primitive::PointList, std::array{vertex});
        return Middle();
    }

    static Light Sun(float strength, Vector3 direction = {0, 0, 1})
    {
        // The direction is the way the light travels: (0, 0, 1) meets a surface facing -z head on.
        return {.diffuse = {strength, strength, strength, 1}, .direction = direction};
    }

    // Five units away, where it arrives at 0.8 of full incidence and is weakened to a half.
    static Light Lamp(float range)
    {
        // From (3, 0, -4) the distance is 5 and the cosine 4 / 5. The attenuation is 0.5 + 0.1 x 5
        // + 0.04 x 25 = 2, so 0.8 / 2 = 0.4 of the light arrives.
        return {.type = LightType::Point,
                .diffuse = {1, 1, 1, 1},
                .position = {3, 0, -4},
                .range = range,
                .attenuation0 = 0.5f,
                .attenuation1 = 0.1f,
                .attenuation2 = 0.04f};
    }

    // The point lies at a cosine of 0.8 from its axis.
    static Light Spot(float innerCosine, float outerCosine, float falloff)
    {
        Light light = Lamp(10);
        light.type = LightType::Spot;
        light.direction = {0, 0, 7};
        // Both angles span the whole cone, hence twice the angle from the axis.
        light.theta = 2 * std::acos(innerCosine);
        light.phi = 2 * std::acos(outerCosine);
        light.falloff = falloff;
        return light;
    }
};

TEST_F(DeviceLighting, EachKindOfLight)
{
    const struct
    {
        const char* name;
        std::vector<Light> lights;
        Color expected;
    } cases[] = {
        {"none", {}, 0x000000},
        {"directional", {Sun(1)}, 0xFF8040},
        {"slanting, not of unit length", {Sun(1, {0, 4, 3})}, 0x994C26},
        {"from behind", {Sun(1, {0, 0, -1})}, 0x000000},
        {"its ambient part needs no incidence",
         {{.ambient = {1, 1, 0.4f, 1}, .direction = {0, 0, -1}}},
         0x000066},
        {"above 1", {Sun(3)}, 0xFFFFBF},
        {"below 0", {Sun(2), Sun(-1.5f)}, 0x804020},
        {"point", {Lamp(5.1f)}, 0x66331A},
        {"point out of range", {Lamp(4.9f)}, 0x000000},
        {"inner cone", {Spot(0.7f, 0.6f, 1)}, 0x66331A},
        {"halfway between the cones, squared", {Spot(0.9f, 0.7f, 2)}, 0x1A0D06},
        {"outside the cones", {Spot(0.95f, 0.9f, 0)}, 0x000000},
        {"all eight",
         {Lamp(9), Sun(0.1f), Spot(0.7f, 0.6f, 1), Lamp(1), Sun(0.1f), Lamp(9), Lamp(9), Lamp(9)},
         0xFFFF8C},
    };
    // Light is summed before it is cut to 0..1: 2 - 1.5 leaves 0.5, where cutting each light first
    // would leave 1. Between the cones the cosine counts: (0.8 - 0.7) / (0.9 - 0.7) = 0.5, squared
    // 0.25, times 0.4 is 0.1. The eight lights add up to 2.2, which the material's blue of 0.25
    // turns into 0.55, or 0x8C.
    for (const auto& c : cases)
        EXPECT_TRUE(ColorNear(LitBy(c.lights), c.expected)) << c.name;
}

TEST_F(DeviceLighting, MaterialAndVertexColor)
{
    // The vertex colour takes the place of the material's diffuse colour: half of green, with no
    // trace of the material's red.
    EXPECT_TRUE(ColorNear(LitBy({Sun(0.5f)}, NormalColorUvVertex{.color = kGreen}), 0x008000));

    // The light comes in at a cosine of 0.6, so the halfway vector is at a squared cosine of 0.8.
    Light glossy = Sun(0, {0, 4, 3});
    glossy.specular = {0.5f, 0.5f, 0.5f, 1};
    device.SetAmbient(0xFF808080);
    device.SetMaterial(
        {.ambient = {0, 0, 0.8f, 1}, .specular = {2, 0, 0, 1}, .emissive = {0, 0.2f, 0, 1}, .power = 4});
    // Without highlights there remain the emissive 0.2 in green and the ambient 0.5 x 0.8 = 0.4 in
    // blue.
    EXPECT_TRUE(ColorNear(LitBy({glossy}), 0x003366));
    device.SetSpecular(true);
    // A squared cosine of 0.8 to the power of 4 is 0.8² = 0.64, times 0.5 x 2 gives 0.64 in red,
    // or 0xA3.
    EXPECT_TRUE(ColorNear(LitBy({glossy}), 0xA33366));
}

}  // namespace gfx
