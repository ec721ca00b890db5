/*
 * Feeds vertices and indices to OpenGL and issues the draw. BindVertices and BindIndices choose
 * the source, a buffer that the call names or a stream that its data is appended to, and return
 * the first element's place in it. That place is passed to the draw itself, so the attribute
 * pointers can stay at the start of the buffer. The bound buffers and the vertex format are
 * remembered, and draws that share them skip the set-up. One vertex array stays bound throughout
 * and holds it all.
 */
#include "platform/gfx/GlGeometry.h"

#include "platform/gfx/ShaderSource.h"

#include <cstring>
#include <utility>

namespace gfx
{
namespace
{

// The least that a stream allocates; a single larger append gets storage of its own size.
constexpr size_t kStreamBytes = 1 << 20;

// Filling goes through this target, which leaves the bindings that draws use alone.
constexpr GLenum kUploadTarget = GL_COPY_WRITE_BUFFER;

GLenum ToGl(Primitive primitive)
{
    switch (primitive)
    {
    case Primitive::PointList: return GL_POINTS;
    case Primitive::LineList: return GL_LINES;
    case Primitive::LineStrip: return GL_LINE_STRIP;
    case Primitive::TriangleStrip: return GL_TRIANGLE_STRIP;
    case Primitive::TriangleFan: return GL_TRIANGLE_FAN;
    default: return GL_TRIANGLES;
    }
}

const void* AsOffset(size_t bytes)
{
    return reinterpret_cast<const void*>(bytes);  // NOLINT(performance-no-int-to-ptr): OpenGL wants it so
}

}  // namespace

GlGeometry::GlGeometry()
{
    glGenVertexArrays(1, &m_vertexArray);
    // The core profile cannot draw without a vertex array. The streams get only names here: their
    // capacity of 0 makes the first Append allocate.
    glBindVertexArray(m_vertexArray);
    glGenBuffers(1, &m_vertices.buffer);
    glGenBuffers(1, &m_indices.buffer);
}

GlGeometry::~GlGeometry()
{
    glDeleteBuffers(1, &m_indices.buffer);
    glDeleteBuffers(1, &m_vertices.buffer);
    glDeleteVertexArrays(1, &m_vertexArray);
}

GLuint GlGeometry::Upload(GLuint buffer, std::span<const std::byte> bytes)
{
    // Must be decided before a handle is filled in below: a first upload counts as static, a
    // repeated one as a sign of more to come.
    const GLenum usage = buffer ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
    if (!buffer)
        glGenBuffers(1, &buffer);
    glBindBuffer(kUploadTarget, buffer);
    glBufferData(kUploadTarget, std::ssize(bytes), bytes.data(), usage);
    return buffer;
}

void GlGeometry::Delete(GLuint buffer)
{
    // The driver unbinds it, and may give the same handle to the next buffer.
    glDeleteBuffers(1, &buffer);
    // If the old number stayed, PointAt would take a new buffer with the same handle for one that
    // is already bound.
    if (m_boundVertices == buffer)
        m_boundVertices = 0;
    if (m_boundIndices == buffer)
        m_boundIndices = 0;
}

void GlGeometry::Draw(const DrawCall& call)
{
    const auto firstVertex = static_cast<GLint>(BindVertices(call));
    const auto elements = static_cast<GLsizei>(call.Elements());
    if (call.indices.empty())
    {
        glDrawArrays(ToGl(call.primitive), firstVertex, elements);
        return;
    }

    const size_t firstIndex = BindIndices(call);
    // Indices count from the call's own first vertex, hence the range from 0, and OpenGL adds
    // firstVertex to each: index 2 with firstVertex 100 reads vertex 102. The index offset is in
    // bytes, so firstIndex 30 becomes 60.
    glDrawRangeElementsBaseVertex(ToGl(call.primitive), 0, static_cast<GLuint>(call.vertices.Count() - 1),
                                  elements, GL_UNSIGNED_SHORT, AsOffset(firstIndex * sizeof(uint16_t)),
                                  firstVertex);
}

size_t GlGeometry::BindVertices(const DrawCall& call)
{
    const VertexFormat format = call.vertices.Format();
    if (!call.vertexBuffer)
    {
        const size_t first = m_vertices.Append(call.vertices.Bytes(), format.Stride());
        PointAt(m_vertices.buffer, format);
        return first;
    }

    PointAt(call.vertexBuffer->Handle(), format);
    // The call's vertices are a view into the buffer's own, so the distance between the two starts
    // gives the first vertex: 96 bytes at a stride of 24 is vertex 4.
    const auto skipped = call.vertices.Bytes().data() - call.vertexBuffer->Vertices().Bytes().data();
    return static_cast<size_t>(skipped) / format.Stride();
}

size_t GlGeometry::BindIndices(const DrawCall& call)
{
    const size_t first = call.indexBuffer
                             ? static_cast<size_t>(call.indices.data() - call.indexBuffer->Indices().data())
                             : m_indices.Append(std::as_bytes(call.indices), sizeof(uint16_t));
    const GLuint buffer = call.indexBuffer ? call.indexBuffer->Handle() : m_indices.buffer;
    // Stores the new handle and compares the old one in a single step.
    if (std::exchange(m_boundIndices, buffer) != buffer)
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    return first;
}

void GlGeometry::PointAt(GLuint buffer, VertexFormat format)
{
    // The format has to match too, since two formats may share one buffer, as they do in the
    // vertex stream.
    if (buffer == m_boundVertices && format == m_boundFormat)
        return;

    m_boundVertices = buffer;
    m_boundFormat = format;
    // glVertexAttribPointer takes its buffer from this binding, so it has to come before the
    // pointers.
    glBindBuffer(GL_ARRAY_BUFFER, buffer);

    const auto point = [&](Attribute attribute, bool present, GLint size, GLenum type, size_t offset) {
        if (!present)
            return glDisableVertexAttribArray(attribute);
        glEnableVertexAttribArray(attribute);
        // Anything but floats is normalised: a colour byte of 255 reaches the shader as 1.
        glVertexAttribPointer(attribute, size, type, type != GL_FLOAT, static_cast<GLsizei>(format.Stride()),
                              AsOffset(offset));
    };
    point(kPositionAttribute, true, format.screenSpace ? 4 : 3, GL_FLOAT, 0);
    point(kNormalAttribute, format.normal, 3, GL_FLOAT, format.NormalOffset());
    // GL_BGRA in place of a size means four bytes with blue first, put in order on the way to the
    // shader.
    point(kColorAttribute, format.color, GL_BGRA, GL_UNSIGNED_BYTE, format.ColorOffset());
    point(kUv0Attribute, format.uvSets > 0, 2, GL_FLOAT, format.UvOffset(0));
    point(kUv1Attribute, format.uvSets > 1, 2, GL_FLOAT, format.UvOffset(1));
}

size_t GlGeometry::Stream::Append(std::span<const std::byte> bytes, size_t elementSize)
{
    glBindBuffer(kUploadTarget, buffer);
    // Rounds up to a whole element, because draws can only start at one. With 100 bytes used and
    // elements of 24, first is 5 and the data goes to byte 120.
    size_t first = (used + elementSize - 1) / elementSize;
    if (first * elementSize + bytes.size() > capacity)
    {
        // Fresh storage: draws that are under way keep the old one, so nothing has to wait for them.
        capacity = std::max(kStreamBytes, bytes.size());
        glBufferData(kUploadTarget, static_cast<GLsizeiptr>(capacity), nullptr, GL_STREAM_DRAW);
        first = 0;
    }

    // Unsynchronised writing works because the stream only moves forward: no draw has been given
    // this range since the storage was made.
    constexpr GLbitfield kAccess = GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT;
    const size_t offset = first * elementSize;
    if (void* target =
            glMapBufferRange(kUploadTarget, static_cast<GLintptr>(offset), std::ssize(bytes), kAccess))
    {
        std::memcpy(target, bytes.data(), bytes.size());
        glUnmapBuffer(kUploadTarget);
    }
    // Left unrounded, as the next append may have another element size and rounds for itself.
    used = offset + bytes.size();
    return first;
}

}  // namespace gfx
