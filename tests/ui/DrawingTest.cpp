/*
 * Draws windows on a 128 by 128 offscreen device and compares single pixels with the colours that
 * should be there. A test opens its windows from a TestLayout, and ExpectPixels then clears the
 * device, renders the manager and reads the points back. Drawing reaches the device through a
 * global pointer, which the fixture keeps set for exactly as long as the test runs.
 */
#include "base/ByteWriter.h"
#include "engine/core/Device.h"
#include "platform/Files.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/ui/ControlFixture.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIProgress.h"

namespace
{

constexpr Color kRed = 0xFFFF0000;
constexpr Color kGreen = 0xFF00FF00;
constexpr Color kBlue = 0xFF0000FF;

class Drawing : public ControlFixture
{
protected:
    // m_device is a member, so it already exists here, and the destructor body clears the pointer
    // before the device is destroyed.
    Drawing() { g_pD3DDevice = &*m_device; }
    ~Drawing() override { g_pD3DDevice = nullptr; }

    void ExpectPixels(std::initializer_list<std::pair<Point, Color>> pixels)
    {
        m_device->Clear(kBlack);
        manager.Render();
        for (const auto& [point, color] : pixels)
            EXPECT_TRUE(ColorNear(PixelAt(*m_device, point.x, point.y), color)) << point.x << "," << point.y;
        // A render that left blending or the scissor on would spoil whatever is drawn next.
        EXPECT_FALSE(m_device->State().blending || m_device->State().scissorTest);
    }

private:
    TestDevice m_device{platform::WindowKind::Offscreen, {128, 128}};
};

TEST_F(Drawing, LayersLooksClipsAndAlpha)
{
    auto front = Open(TestLayout::Window({}, {TestLayout::Fill("", {0, 0, 20, 20}, kRed)}));
    auto back = Open(TestLayout::Window({}, {TestLayout::Fill("", {0, 0, 40, 20}, kBlue),
                                             TestLayout::Fill("Veil", {0, 30, 40, 40}, 0x80FFFFFF),
                                             TestLayout::Button("", {0, 50, 20, 70})}));
    front->SetLayer(kFrontLayer);
    front->SetClipRect({0, 0, 10, 20});
    // The veil's own alpha of 0x80 is halved again by 128, so white over black gives about 255 / 4
    // = 64, the 0x40 expected below.
    back->GetChildByID("Veil")->SetAlpha(128);

    ExpectPixels({{{9, 19}, kRed},
                  {{10, 0}, kBlue},
                  {{39, 19}, kBlue},
                  {{40, 19}, kBlack},
                  {{39, 20}, kBlack},
                  {{5, 35}, 0xFF404040},
                  {{5, 55}, 0xFF404040}});
    Press({5, 55});
    ExpectPixels({{{5, 55}, 0xFF800000}});
}

TEST_F(Drawing, AFrameKeepsItsEdgesAtAnySize)
{
    const TempInstallation installation;
    ByteWriter texture;
    texture.Text32("").I32(4).I32(4).I32(0).I32(1);
    // Only texels 5, 6, 9 and 10 are green, which makes a red ring one texel wide around a 2 by 2
    // middle.
    for (int texel = 0; texel < 16; ++texel)
        texture.U32(texel % 4 == 0 || texel % 4 == 3 || texel < 4 || texel > 11 ? kRed : kGreen);
    ASSERT_TRUE(platform::SaveFile("frame.dxt", texture.Data()));
    auto window =
        Open(TestLayout::Window({}, {TestLayout::Picture("", {10, 10, 110, 60}, "frame.dxt", {1, 1, 1, 1})}));

    ExpectPixels({{{10, 10}, kRed},
                  {{109, 59}, kRed},
                  {{60, 10}, kRed},
                  {{10, 35}, kRed},
                  {{60, 35}, kGreen},
                  {{110, 35}, kBlack}});
    // A picture whose texture can't be found draws nothing; it must not go on showing the old one.
    window->GetFirstImage()->SetTexture("missing.dxt");
    ExpectPixels({{{60, 35}, kBlack}});
}

TEST_F(Drawing, AProgressBarUncoversBothValues)
{
    constexpr Rect kBar{0, 0, 100, 10};
    const TestLayout layout{.type = UIType::Progress,
                            .id = "Bar",
                            .children = {TestLayout::Fill("", kBar, kBlue, J8UIProgress::kBackground),
                                         TestLayout::Fill("", kBar, kGreen, J8UIProgress::kSecondBar),
                                         TestLayout::Fill("", kBar, kRed, J8UIProgress::kBar)},
                            .ownFields = ByteWriter().I32(0).Data()};
    auto window = Open(TestLayout::Window({}, {layout}));
    window->GetChildByID<J8UIProgress>("Bar")->SetValues(25, 0, 0, 50);

    // The bar is 100 pixels wide, so 25 fills x 0 to 24 in red, 50 shows green from 25 to 49, and
    // the background is left from 50 on.
    ExpectPixels({{{24, 5}, kRed}, {{25, 5}, kGreen}, {{49, 5}, kGreen}, {{50, 5}, kBlue}});
}

}  // namespace
