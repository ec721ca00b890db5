#pragma once

#include "platform/Window.h"
#include "platform/gfx/Device.h"

#include <gtest/gtest.h>
#include <string_view>

// A copy of one draw and the state it was made with.
struct RecordedDraw
{
    gfx::Primitive primitive;
    gfx::RenderState state;
    gfx::VertexFormat format;
    std::vector<std::byte> vertexBytes;
    std::vector<uint16_t> indices;

    // Empty for a vertex type of another format.
    template <gfx::Vertex V>
    std::span<const V> Vertices() const
    {
        return gfx::VertexSpan(format, vertexBytes.data(), vertexBytes.size() / format.Stride()).As<V>();
    }
};

// Keeps every draw that a device makes while the recorder lives.
class DrawRecorder
{
public:
    explicit DrawRecorder(gfx::Device& device);
    ~DrawRecorder();

    DrawRecorder(const DrawRecorder&) = delete;
    DrawRecorder& operator=(const DrawRecorder&) = delete;

    std::vector<RecordedDraw> draws;

private:
    gfx::Device& m_device;
};

// A window and its device. Offscreen draws real pixels; Headless only counts, and starts much faster.
class TestDevice
{
public:
    explicit TestDevice(platform::WindowKind kind, Size size = {1024, 768});

    gfx::Device& operator*() const { return *m_device; }
    gfx::Device* operator->() const { return m_device.get(); }
    platform::Window& GetWindow() const { return *m_window; }

private:
    std::unique_ptr<platform::Window> m_window;
    std::unique_ptr<gfx::Device> m_device;
};

// Reads the whole back buffer: for many pixels, call ReadBackBuffer once.
Color PixelAt(gfx::Device& device, int x, int y);

// Whether red, green and blue each lie within the tolerance: EXPECT_TRUE(ColorNear(pixel, 0x804020)).
testing::AssertionResult ColorNear(Color actual, Color expected, int tolerance = 2);

// That part of a picture, in which the area must lie.
platform::Image Cropped(const platform::Image& image, const Rect& area);

// Writes the back buffer to build/shots/<name>.png; the name may hold folders.
void SaveShot(gfx::Device& device, std::string_view name);
// The corner says which part of the screen the picture is.
void SaveShot(const platform::Image& image, std::string_view name, Point corner = {});
