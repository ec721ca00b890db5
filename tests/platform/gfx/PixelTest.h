#pragma once

#include "tests/support/TestDevice.h"

namespace gfx
{

// A small real device without lighting. The transforms start as identities, so world space is clip space.
class PixelTest : public testing::Test
{
protected:
    static constexpr int kSide = 16;
    static constexpr int kMiddle = kSide / 2;  // its centre is the origin of clip space
    static constexpr Rect kWhole{0, 0, kSide, kSide};
    static constexpr Color kRed = 0xFFFF0000;
    static constexpr Color kGreen = 0xFF00FF00;
    static constexpr Color kBlue = 0xFF0000FF;

    PixelTest() { device.SetLighting(false); }

    // A clockwise fan on exactly these pixels, with the whole texture.
    static std::array<ScreenUvVertex, 4> Quad(const Rect& area, Color color, float z = 0.5f)
    {
        const auto corner = [&](int x, int y, Vector2 uv) {
            return ScreenUvVertex{
                static_cast<float>(x) - 0.5f, static_cast<float>(y) - 0.5f, z, 1, color, uv};
        };
        return {corner(area.left, area.top, {0, 0}), corner(area.right, area.top, {1, 0}),
                corner(area.right, area.bottom, {1, 1}), corner(area.left, area.bottom, {0, 1})};
    }

    // A clockwise fan across clip space whose corners are otherwise all like `vertex`.
    template <class V>
    static std::array<V, 4> Wall(const V& vertex, float halfSide = 1)
    {
        std::array<V, 4> corners{vertex, vertex, vertex, vertex};
        corners[0].position += {-halfSide, halfSide, 0};
        corners[1].position += {halfSide, halfSide, 0};
        corners[2].position += {halfSide, -halfSide, 0};
        corners[3].position += {-halfSide, -halfSide, 0};
        return corners;
    }

    void Fill(const Rect& area, Color color, float z = 0.5f)
    {
        device.Draw(Primitive::TriangleFan, Quad(area, color, z));
    }

    std::unique_ptr<Texture> MakeTexture(Size size, const std::vector<Color>& texels)
    {
        auto texture = device.CreateTexture(size);
        EXPECT_TRUE(texture->Write(texels));
        return texture;
    }

    Color Middle() { return PixelAt(device, kMiddle, kMiddle); }

    // Whether the pixels of this colour are exactly those of the area.
    testing::AssertionResult Covers(Color color, const Rect& area)
    {
        const platform::Image image = device.ReadBackBuffer();
        for (int y = 0; y < image.height; ++y)
        {
            for (int x = 0; x < image.width; ++x)
            {
                if ((image.At(x, y) == color) != area.Contains({x, y}))
                    return testing::AssertionFailure()
                           << "at " << x << ", " << y << ": " << std::hex << image.At(x, y);
            }
        }
        return testing::AssertionSuccess();
    }

    TestDevice owner{platform::WindowKind::Offscreen, {kSide, kSide}};
    Device& device = *owner;
};

}  // namespace gfx
