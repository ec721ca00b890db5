#pragma once

#include "platform/Image.h"
#include "platform/gfx/GammaRamp.h"
#include "platform/gfx/GlPipeline.h"
#include "platform/gfx/GlProgram.h"

namespace gfx
{

// The picture being drawn, kept apart from the window: it outlasts a swap, can be read while the window
// is covered, and passes through the gamma ramp on its way out. Its top row comes first, so pixel
// numbers and the rule for pixels on an edge need no turning round.
class GlBackBuffer
{
public:
    explicit GlBackBuffer(GlPipeline& pipeline);
    ~GlBackBuffer();

    GlBackBuffer(const GlBackBuffer&) = delete;
    GlBackBuffer& operator=(const GlBackBuffer&) = delete;

    Size GetSize() const { return m_size; }

    // Leaves it black. On failure the old size stays.
    bool Resize(Size size);

    void SetGammaRamp(const GammaRamp& ramp);
    void CopyToWindow(Size window);
    void Read(platform::Image& image) const;

private:
    bool Allocate(Size size);
    void FillTexture(GLuint texture, Size size, const Color* pixels);

    GlPipeline& m_pipeline;
    Size m_size;
    GLuint m_framebuffer = 0;
    GLuint m_color = 0;
    GLuint m_depthStencil = 0;
    GLuint m_ramp = 0;
    std::optional<GlProgram> m_rampProgram;  // made when first needed
    bool m_rampChangesColors = false;
};

}  // namespace gfx
