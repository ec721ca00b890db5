#pragma once

#include "platform/gfx/Device.h"

#include <epoxy/gl.h>

namespace gfx
{

// Hands a draw's vertices and indices to OpenGL: from their buffers, or copied from memory into two
// buffers of its own that are filled round and round.
class GlGeometry
{
public:
    GlGeometry();
    ~GlGeometry();

    GlGeometry(const GlGeometry&) = delete;
    GlGeometry& operator=(const GlGeometry&) = delete;

    // Makes the buffer when `buffer` is 0. Returns its handle.
    GLuint Upload(GLuint buffer, std::span<const std::byte> bytes);
    void Delete(GLuint buffer);

    void Draw(const DrawCall& call);

private:
    struct Stream
    {
        GLuint buffer = 0;
        size_t capacity = 0;
        size_t used = 0;

        // Returns where the bytes went, counted in elements.
        size_t Append(std::span<const std::byte> bytes, size_t elementSize);
    };

    size_t BindVertices(const DrawCall& call);
    size_t BindIndices(const DrawCall& call);
    void PointAt(GLuint buffer, VertexFormat format);

    GLuint m_vertexArray = 0;
    Stream m_vertices;
    Stream m_indices;
    GLuint m_boundVertices = 0;
    VertexFormat m_boundFormat;
    GLuint m_boundIndices = 0;
};

}  // namespace gfx
