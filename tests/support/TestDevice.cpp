/*
 * Gives drawing tests a window with a device, a record of the draw calls, and ways to compare and
 * keep pixels. A saved picture goes both to a PNG file and to the journey record, where the texts
 * shown in that part of the screen accompany it.
 */
#include "tests/support/TestDevice.h"

#include "tests/support/JourneyRecord.h"
#include "tests/support/Paths.h"
#include "tests/support/ShownTexts.h"

#include <fmt/format.h>
#include <fstream>
#include <stdexcept>

DrawRecorder::DrawRecorder(gfx::Device& device) : m_device(device)
{
    // The observer refers to this recorder, which in turn holds the device by reference, so the
    // device has to outlive the recorder.
    device.SetDrawObserver([this](const gfx::DrawCall& call) {
        const auto bytes = call.vertices.Bytes();
        // Vertices and indices are copied and the state is taken at the time of the call, so later
        // draws do not change what was recorded.
        draws.push_back({call.primitive,
                         m_device.State(),
                         call.vertices.Format(),
                         {bytes.begin(), bytes.end()},
                         {call.indices.begin(), call.indices.end()}});
    });
}

DrawRecorder::~DrawRecorder()
{
    m_device.SetDrawObserver({});
}

TestDevice::TestDevice(platform::WindowKind kind, Size size)
    : m_window(platform::Window::Create({.title = "Test", .size = size, .kind = kind})),
      m_device(m_window ? gfx::Device::Create(*m_window) : nullptr)
{
    // Reached for a missing window as well, since the device is then null too.
    if (!m_device)
        throw std::runtime_error("no graphics device could be made");
}

Color PixelAt(gfx::Device& device, int x, int y)
{
    return device.ReadBackBuffer().At(x, y);
}

testing::AssertionResult ColorNear(Color actual, Color expected, int tolerance)
{
    for (const auto channel : {RedOf, GreenOf, BlueOf})
    {
        // The tolerance itself still passes, and alpha is ignored: with 2, 122030 is near 102030
        // but 132030 is not.
        if (std::abs(channel(actual) - channel(expected)) > tolerance)
        {
            return testing::AssertionFailure()
                   << fmt::format("{:06X} is not near {:06X}", WithAlpha(actual, 0), WithAlpha(expected, 0));
        }
    }
    return testing::AssertionSuccess();
}

platform::Image Cropped(const platform::Image& image, const Rect& area)
{
    platform::Image part(area.Width(), area.Height());
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x)
            part.At(x, y) = image.At(area.left + x, area.top + y);
    return part;
}

void SaveShot(gfx::Device& device, std::string_view name)
{
    SaveShot(device.ReadBackBuffer(), name);
}

void SaveShot(const platform::Image& image, std::string_view name, Point corner)
{
    const auto png = platform::EncodePng(image);
    std::ofstream file(ShotPath(fmt::format("{}.png", name)), std::ios::binary);
    file.write(reinterpret_cast<const char*>(png.data()), std::ssize(png));
    EXPECT_TRUE(file.good()) << "the picture " << name << " could not be written";
    // The corner says where the image lies on the screen: one of 200 by 100 at (300, 50) collects
    // the texts from there to (500, 150).
    journey_record::AddPicture(name, image, ShownTexts(Rect::At(corner, {image.width, image.height})));
}
