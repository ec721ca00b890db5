#pragma once

#include "base/Color.h"
#include "base/Math.h"

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <span>
#include <type_traits>

namespace gfx
{

// What a vertex holds. The members lie in this order without gaps: position, normal, colour, coordinate sets.
struct VertexFormat
{
    bool screenSpace = false;  // x, y in pixels, depth and 1/w; never transformed, lit or fogged
    bool normal = false;
    bool color = false;
    uint8_t uvSets = 0;  // 0 to 2

    constexpr size_t NormalOffset() const { return screenSpace ? 16 : 12; }
    constexpr size_t ColorOffset() const { return NormalOffset() + (normal ? 12 : 0); }
    constexpr size_t UvOffset(size_t set) const { return ColorOffset() + (color ? 4 : 0) + set * 8; }
    constexpr size_t Stride() const { return UvOffset(uvSets); }

    bool operator==(const VertexFormat&) const = default;
};

// Any struct can be drawn that names its format like the ones below.
template <class V>
concept Vertex = std::is_trivially_copyable_v<V> && sizeof(V) == V::kFormat.Stride() && V::kFormat.uvSets <=
                                                                                            2;

struct PositionVertex
{
    static constexpr VertexFormat kFormat{};
    Vector3 position{};
};

struct ColorVertex
{
    static constexpr VertexFormat kFormat{.color = true};
    Vector3 position{};
    Color color = kWhite;
};

struct UvVertex
{
    static constexpr VertexFormat kFormat{.uvSets = 1};
    Vector3 position{};
    Vector2 uv{};
};

struct ColorUvVertex
{
    static constexpr VertexFormat kFormat{.color = true, .uvSets = 1};
    Vector3 position{};
    Color color = kWhite;
    Vector2 uv{};
};

struct NormalUvVertex
{
    static constexpr VertexFormat kFormat{.normal = true, .uvSets = 1};
    Vector3 position{};
    Vector3 normal{};
    Vector2 uv{};
};

struct NormalUv2Vertex
{
    static constexpr VertexFormat kFormat{.normal = true, .uvSets = 2};
    Vector3 position{};
    Vector3 normal{};
    Vector2 uv{};
    Vector2 uv2{};
};

struct NormalColorUvVertex
{
    static constexpr VertexFormat kFormat{.normal = true, .color = true, .uvSets = 1};
    Vector3 position{};
    Vector3 normal{};
    Color color = kWhite;
    Vector2 uv{};
};

// Pixel centres lie on whole numbers, so a quad whose texels must meet pixels exactly is moved by -0.5.
struct ScreenVertex
{
    static constexpr VertexFormat kFormat{.screenSpace = true, .color = true};
    float x = 0, y = 0, z = 0, rhw = 1;
    Color color = kWhite;
};

struct ScreenUvVertex
{
    static constexpr VertexFormat kFormat{.screenSpace = true, .color = true, .uvSets = 1};
    float x = 0, y = 0, z = 0, rhw = 1;
    Color color = kWhite;
    Vector2 uv{};
};

// A view of vertices of any one type. Arrays, vectors and spans of vertices convert to it.
class VertexSpan
{
public:
    VertexSpan() = default;
    VertexSpan(VertexFormat format, const void* data, size_t count)
        : m_data(static_cast<const std::byte*>(data)), m_count(count), m_format(format)
    {}

    template <class Range, Vertex V = std::remove_cvref_t<decltype(*std::data(std::declval<const Range&>()))>>
    VertexSpan(const Range& vertices) : VertexSpan(V::kFormat, std::data(vertices), std::size(vertices))
    {}

    VertexFormat Format() const { return m_format; }
    size_t Count() const { return m_count; }
    std::span<const std::byte> Bytes() const { return {m_data, m_count * m_format.Stride()}; }

    // Cut to the vertices that exist.
    VertexSpan Slice(size_t first, size_t count) const
    {
        if (first >= m_count)
            return {m_format, m_data, 0};
        return {m_format, m_data + first * m_format.Stride(),
                count < m_count - first ? count : m_count - first};
    }

    // Empty when the vertices are of another format.
    template <Vertex V>
    std::span<const V> As() const
    {
        return {reinterpret_cast<const V*>(m_data), V::kFormat == m_format ? m_count : 0};
    }

private:
    const std::byte* m_data = nullptr;
    size_t m_count = 0;
    VertexFormat m_format;
};

}  // namespace gfx
