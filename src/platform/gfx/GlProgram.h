#pragma once

#include <epoxy/gl.h>
#include <string_view>

namespace gfx
{

// A linked pair of shaders. One that does not compile is logged and has the handle 0.
class GlProgram
{
public:
    GlProgram(std::string_view vertexSource, std::string_view fragmentSource);
    ~GlProgram();

    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    GLuint Handle() const { return m_handle; }

    // -1 for a uniform that the shaders do not read.
    GLint Find(const char* uniform) const { return m_handle ? glGetUniformLocation(m_handle, uniform) : -1; }

private:
    GLuint m_handle;
};

}  // namespace gfx
