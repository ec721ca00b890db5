/*
 * Measures what the device layer costs on top of raw OpenGL. The same two lists of quads, three
 * full-screen layers for filling and 5000 small ones for draw calls, go through ThroughDevice and
 * InBareOpenGl, which each set up their own window and textures and hand a frame to TimeFrames.
 * VariantOf tells both which texture and blend a quad has, so that they go through the same
 * states. The figures at the end limit the ratio.
 */
#include "bench/Figure.h"
#include "platform/gfx/GlProgram.h"
#include "tests/support/TestDevice.h"

#include <benchmark/benchmark.h>

// Each floor does the same work as its benchmark in bare OpenGL. Both wait for the picture to be finished.
namespace
{

constexpr Size kScreen{1024, 768};
constexpr int kTextureSide = 256;
constexpr size_t kQuadsPerState = 10;

using Quad = std::array<gfx::ScreenUvVertex, 4>;

Quad MakeQuad(const Rect& area)
{
    const auto corner = [](int x, int y, Vector2 uv) {
        return gfx::ScreenUvVertex{static_cast<float>(x), static_cast<float>(y), 0, 1, 0xC0FFE0C0, uv};
    };
    // The corners go round the quad, since both paths draw it as a triangle fan.
    return {corner(area.left, area.top, {0, 0}), corner(area.right, area.top, {1, 0}),
            corner(area.right, area.bottom, {1, 1}), corner(area.left, area.bottom, {0, 1})};
}

std::vector<Quad> FullScreenLayers()
{
    // All three have an index below 10, so they share one texture and one blend.
    return std::vector(3, MakeQuad(Rect::At({}, kScreen)));
}

std::vector<Quad> SmallQuads()
{
    std::vector<Quad> quads;
    // A hundred to a row, 10 apart across and 15 down: the last, number 4999, starts at 990, 735
    // and still fits the screen.
    for (int i = 0; i < 5000; ++i)
        quads.push_back(MakeQuad(Rect::At({i % 100 * 10, i / 100 * 15}, {8, 8})));
    return quads;
}

std::vector<Color> Texels(uint32_t variant)
{
    std::vector<Color> texels(kTextureSide * kTextureSide);
    for (uint32_t i = 0; i < texels.size(); ++i)
        texels[i] = Argb(0x80, i, i / kTextureSide, variant * 255);
    return texels;
}

// Which of the two textures and the two blends a quad is drawn with.
size_t VariantOf(size_t quad)
{
    // Quads 0 to 9 give 0, 10 to 19 give 1, 20 to 29 give 0 again.
    return quad / kQuadsPerState % 2;
}

template <class Frame>
void TimeFrames(benchmark::State& state, Frame frame)
{
    frame();  // compiles the shaders
    for (auto _ : state)
        frame();
}

void ThroughDevice(benchmark::State& state, const std::vector<Quad>& quads)
{
    const TestDevice device(platform::WindowKind::Offscreen, kScreen);
    std::unique_ptr<gfx::Texture> textures[2];
    for (uint32_t variant = 0; variant < 2; ++variant)
    {
        textures[variant] = device->CreateTexture({kTextureSide, kTextureSide});
        textures[variant]->Write(Texels(variant));
    }

    device->SetDepthTest(false);
    TimeFrames(state, [&] {
        for (size_t i = 0; i < quads.size(); ++i)
        {
            // State is set for each quad here but once in ten in the floor, so the ratio includes
            // what the device makes of repeated states.
            gfx::StateScope scope(*device);
            device->SetModulatedTexture(textures[VariantOf(i)].get());
            device->SetBlend(gfx::Blend::SrcAlpha, VariantOf(i) ? gfx::Blend::One : gfx::Blend::InvSrcAlpha);
            device->Draw(gfx::Primitive::TriangleFan, quads[i]);
        }
        device->Finish();
    });
}

// Turns pixels into clip space with half the screen's size: x 0 and 1024 become -1 and 1, y 0 and
// 768 become 1 and -1. The numbers must follow kScreen, and the locations those in
// BindFloorVertices.
constexpr std::string_view kFloorVertexShader = R"(#version 330 core
layout(location = 0) in vec4 position;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 uv;
out vec4 diffuse;
out vec2 coords;
void main()
{
    gl_Position = vec4(position.xy / vec2(512, -384) + vec2(-1, 1), 0, 1);
    diffuse = color;
    coords = uv;
})";

// The sampler is not assigned, so it keeps its initial 0, the texture unit on which the textures
// are bound.
constexpr std::string_view kFloorFragmentShader = R"(#version 330 core
uniform sampler2D image;
in vec4 diffuse;
in vec2 coords;
out vec4 pixel;
void main()
{
    pixel = texture(image, coords) * diffuse;
})";

void BindFloorVertices()
{
    GLuint vertexArray = 0;
    GLuint buffer = 0;
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    // Room for a single quad, which each draw overwrites.
    glBufferData(GL_ARRAY_BUFFER, sizeof(Quad), nullptr, GL_STREAM_DRAW);

    using Vertex = gfx::ScreenUvVertex;
    const auto point = [](GLuint attribute, GLint size, GLenum type, size_t offset) {
        glEnableVertexAttribArray(attribute);
        // Whatever is not a float is normalised, so a colour byte of 255 reaches the shader as 1;
        // GL_BGRA as a size is allowed only that way.
        glVertexAttribPointer(attribute, size, type, type != GL_FLOAT, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    point(0, 4, GL_FLOAT, offsetof(Vertex, x));
    point(1, GL_BGRA, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    point(2, 2, GL_FLOAT, offsetof(Vertex, uv));
}

GLuint MakeFloorTexture(uint32_t variant)
{
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, kTextureSide, kTextureSide, 0, GL_BGRA, GL_UNSIGNED_BYTE,
                 Texels(variant).data());
    // The default filter wants mipmaps; with level 0 alone the texture would be incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return texture;
}

void InBareOpenGl(benchmark::State& state, const std::vector<Quad>& quads)
{
    const auto window = platform::Window::Create(
        {.title = "Floor", .size = kScreen, .kind = platform::WindowKind::Offscreen});
    if (!window)
        return state.SkipWithError("no OpenGL");

    const gfx::GlProgram program(kFloorVertexShader, kFloorFragmentShader);
    const GLuint textures[] = {MakeFloorTexture(0), MakeFloorTexture(1)};
    BindFloorVertices();
    glUseProgram(program.Handle());
    glViewport(0, 0, kScreen.width, kScreen.height);
    glEnable(GL_BLEND);

    TimeFrames(state, [&] {
        for (size_t i = 0; i < quads.size(); ++i)
        {
            // The variant changes only at multiples of ten, so binding there is enough.
            if (i % kQuadsPerState == 0)
            {
                glBindTexture(GL_TEXTURE_2D, textures[VariantOf(i)]);
                glBlendFunc(GL_SRC_ALPHA, VariantOf(i) ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
            }
            glBufferSubData(GL_ARRAY_BUFFER, 0, sizeof(Quad), quads[i].data());
            glDrawArrays(GL_TRIANGLE_FAN, 0, 4);
        }
        glFinish();
    });
}

// The rasteriser works on threads of its own.
void WholeProcess(benchmark::internal::Benchmark* benchmark)
{
    // AtMostTimes compares processor time, which would otherwise be that of the benchmark's own
    // thread.
    benchmark->MeasureProcessCPUTime()->UseRealTime();
}

BENCHMARK_CAPTURE(ThroughDevice, fill, FullScreenLayers())->Name("Device/Fill")->Apply(WholeProcess);
BENCHMARK_CAPTURE(InBareOpenGl, fill, FullScreenLayers())->Name("Device/Fill/Floor")->Apply(WholeProcess);
BENCHMARK_CAPTURE(ThroughDevice, draws, SmallQuads())->Name("Device/Draws")->Apply(WholeProcess);
BENCHMARK_CAPTURE(InBareOpenGl, draws, SmallQuads())->Name("Device/Draws/Floor")->Apply(WholeProcess);

const Figure kFill = Figure::AtMostTimes("Device/Fill", 1.3, "Device/Fill/Floor");
const Figure kDraws = Figure::AtMostTimes("Device/Draws", 1.5, "Device/Draws/Floor");

}  // namespace
