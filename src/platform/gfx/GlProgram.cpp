/*
 * Compiles a vertex and a fragment shader and links them into one program. A compile error is only
 * logged at first; it then makes the link fail, and that is where the handle becomes 0.
 */
#include "platform/gfx/GlProgram.h"

#include "base/Log.h"

namespace gfx
{
namespace
{

constexpr GLsizei kMaxReport = 1024;

void Attach(GLuint program, GLenum kind, std::string_view source)
{
    const GLuint shader = glCreateShader(kind);
    const char* text = source.data();
    // The length is passed along because a string_view need not end in a null character.
    const auto length = static_cast<GLint>(source.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
    {
        char report[kMaxReport]{};
        glGetShaderInfoLog(shader, kMaxReport, nullptr, report);
        WriteLog("Graphics: a shader does not compile: {}", report);
    }

    glAttachShader(program, shader);
    glDeleteShader(shader);  // it lives on as long as the program
}

}  // namespace

GlProgram::GlProgram(std::string_view vertexSource, std::string_view fragmentSource)
    : m_handle(glCreateProgram())
{
    Attach(m_handle, GL_VERTEX_SHADER, vertexSource);
    Attach(m_handle, GL_FRAGMENT_SHADER, fragmentSource);
    glLinkProgram(m_handle);

    GLint linked = GL_FALSE;
    glGetProgramiv(m_handle, GL_LINK_STATUS, &linked);
    if (!linked)
    {
        char report[kMaxReport]{};
        glGetProgramInfoLog(m_handle, kMaxReport, nullptr, report);
        WriteLog("Graphics: shaders do not link: {}", report);
        glDeleteProgram(m_handle);
        m_handle = 0;
        return;
    }

    // Sampler `textureN` reads unit N in all our shaders.
    GLint previous = 0;
    // glUniform1i writes to the program in use, so ours is put in place for a moment. The previous
    // one must come back, since GlPipeline remembers it as current.
    glGetIntegerv(GL_CURRENT_PROGRAM, &previous);
    glUseProgram(m_handle);
    // Unit 0 needs no call, as uniforms start at 0. A location of -1 is ignored.
    glUniform1i(Find("texture1"), 1);
    glUseProgram(static_cast<GLuint>(previous));
}

GlProgram::~GlProgram()
{
    // OpenGL ignores the handle 0 of a failed program.
    glDeleteProgram(m_handle);
}

}  // namespace gfx
