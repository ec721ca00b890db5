/*
 * Keeps the picture in an offscreen framebuffer and copies it to the window, flipped and, when a
 * ramp is set, through a lookup texture. The constructor and CopyToWindow leave that framebuffer
 * bound, and Resize and Read rely on it. Resize must have succeeded before there is a picture to
 * copy or read.
 */
#include "platform/gfx/GlBackBuffer.h"

namespace gfx
{
namespace
{

// One triangle that covers the window.
constexpr std::string_view kRampVertexShader = R"(#version 330 core
out vec2 coords;

void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    coords = vec2(corner.x, 1.0 - corner.y);
    gl_Position = vec4(corner * 2.0 - 1.0, 0, 1);
}
)";

constexpr std::string_view kRampFragmentShader = R"(#version 330 core
uniform sampler2D texture0;
uniform sampler2D texture1;
in vec2 coords;
out vec4 pixel;

vec4 Ramp(float value)
{
    return texelFetch(texture1, ivec2(value * 255.0 + 0.5, 0), 0);
}

void main()
{
    vec4 drawn = texture(texture0, coords);
    pixel = vec4(Ramp(drawn.r).r, Ramp(drawn.g).g, Ramp(drawn.b).b, 1);
}
)";

}  // namespace

GlBackBuffer::GlBackBuffer(GlPipeline& pipeline) : m_pipeline(pipeline)
{
    glGenFramebuffers(1, &m_framebuffer);
    glGenRenderbuffers(1, &m_depthStencil);
    glGenTextures(1, &m_color);
    glGenTextures(1, &m_ramp);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glDisable(GL_DITHER);
}

GlBackBuffer::~GlBackBuffer()
{
    glDeleteFramebuffers(1, &m_framebuffer);
    glDeleteRenderbuffers(1, &m_depthStencil);
    m_pipeline.DeleteTexture(m_color);
    m_pipeline.DeleteTexture(m_ramp);
}

bool GlBackBuffer::Resize(Size size)
{
    const bool resized = Allocate(size);
    // If the new size fails, the former one is allocated again so that drawing can go on, yet the
    // result is still false. Without a former size there is nothing to fall back on.
    if (resized)
        m_size = size;
    else if (m_size == Size{} || !Allocate(m_size))
        return false;

    // glClear obeys the scissor and the write masks, so the pipeline's default state is applied
    // first. The new storage has undefined contents until it is cleared.
    m_pipeline.Apply({});
    glClearColor(0, 0, 0, 1);
    glClearDepth(1);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    return resized;
}

bool GlBackBuffer::Allocate(Size size)
{
    FillTexture(m_color, size, nullptr);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_color, 0);

    glBindRenderbuffer(GL_RENDERBUFFER, m_depthStencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, size.width, size.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depthStencil);
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void GlBackBuffer::FillTexture(GLuint texture, Size size, const Color* pixels)
{
    m_pipeline.BindForUpload(texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.width, size.height, 0, GL_BGRA, GL_UNSIGNED_BYTE, pixels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

void GlBackBuffer::SetGammaRamp(const GammaRamp& ramp)
{
    m_rampChangesColors = ramp != GammaRamp{};
    if (!m_rampChangesColors)
        return;

    std::array<Color, std::tuple_size_v<GammaCurve>> texels{};
    for (size_t value = 0; value < texels.size(); ++value)
        texels[value] = Argb(255, ramp.red[value], ramp.green[value], ramp.blue[value]);
    FillTexture(m_ramp, {static_cast<int>(texels.size()), 1}, texels.data());

    // Built once, when the first ramp that changes colours arrives; later ramps only refill the
    // texture.
    if (!m_rampProgram)
        m_rampProgram.emplace(kRampVertexShader, kRampFragmentShader);
}

void GlBackBuffer::CopyToWindow(Size window)
{
    // Only the draw binding moves to the window; the read binding stays on the offscreen
    // framebuffer, which is the source of the blit.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    if (m_rampChangesColors && m_rampProgram->Handle())
    {
        m_pipeline.Apply({.program = m_rampProgram->Handle(),
                          .textures = {m_color, m_ramp},
                          .viewport = {0, 0, window.width, window.height}});
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    else
    {
        m_pipeline.Apply({});
        // The target's top and bottom are swapped because row 0 of the framebuffer is the top of
        // the picture, while a window's row 0 is its bottom. Linear filtering is used only when
        // the picture is stretched.
        glBlitFramebuffer(0, 0, m_size.width, m_size.height, 0, window.height, window.width, 0,
                          GL_COLOR_BUFFER_BIT, window == m_size ? GL_NEAREST : GL_LINEAR);
    }
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_framebuffer);
}

void GlBackBuffer::Read(platform::Image& image) const
{
    // The rows already run from the top, so they need no flip here.
    glReadPixels(0, 0, image.width, image.height, GL_BGRA, GL_UNSIGNED_BYTE, image.pixels.data());
}

}  // namespace gfx
