#pragma once

#include "platform/gfx/RenderState.h"

#include <epoxy/gl.h>
#include <optional>

namespace gfx
{

// OpenGL's own switches and bindings, as a value. The defaults draw a plain copy.
struct GlSettings
{
    struct Blending
    {
        GLenum source = GL_ONE;
        GLenum dest = GL_ZERO;

        bool operator==(const Blending&) const = default;
    };

    struct Stencil
    {
        GLenum compare = GL_ALWAYS;
        GLint reference = 0;
        GLenum pass = GL_KEEP;

        bool operator==(const Stencil&) const = default;
    };

    // All but the program, the textures and the samplers.
    static GlSettings For(const RenderState& state, Size backBuffer);

    GLuint program = 0;
    std::array<GLuint, kStageCount> textures{};
    std::array<GLuint, kStageCount> samplers{};
    Viewport viewport{};
    std::optional<Rect> scissor{};
    std::optional<GLenum> depthCompare{};
    bool depthWrite = true;
    std::optional<GLenum> culledFace{};
    Blending blending{};
    Stencil stencil{};
    bool wireframe = false;
    float pointSize = 1;
};

// Remembers what the driver was told, and tells it only what differs.
class GlPipeline
{
public:
    void Apply(const GlSettings& next);

    // Binds a texture to a unit that no shader reads, for filling it.
    void BindForUpload(GLuint texture);

    void DeleteTexture(GLuint texture);

private:
    template <class T>
    bool Take(T& current, const T& next)
    {
        if (m_known && current == next)
            return false;
        current = next;
        return true;
    }

    void ApplyBindings(const GlSettings& next);
    void ApplyArea(const GlSettings& next);
    void ApplyTests(const GlSettings& next);
    void ApplyDrawing(const GlSettings& next);

    GlSettings m_current;
    bool m_known = false;
};

}  // namespace gfx
