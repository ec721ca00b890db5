/*
 * Keeps a texture's pixels in memory, one byte array per mip level, and records for each level the
 * rectangle that has changed. Lock marks a whole level and Write only the area it copies; both go
 * through MarkArea, which also marks the resource itself as changed. ForgetChanges empties the
 * rectangles, so that the next change starts a new one.
 */
#include "platform/gfx/Texture.h"

#include "platform/gfx/Device.h"

#include <algorithm>
#include <cstring>

namespace gfx
{
namespace
{

Rect Whole(Size size)
{
    return {0, 0, size.width, size.height};
}

}  // namespace

Texture::Texture(Device& device, Size size, PixelFormat format, int levels)
    : Resource(device, Kind::Texture), m_format(format)
{
    // Each side halves but stops at 1: 8x2 is followed by 4x1, 2x1 and 1x1. A request for
    // kAllLevels (0) never equals the count, which is at least 1 here, so the chain runs down to
    // 1x1.
    for (;;)
    {
        m_levels.push_back({size, std::vector<uint8_t>(ImageBytes(format, size)), Whole(size)});
        if (LevelCount() == levels || (size.width == 1 && size.height == 1))
            break;
        size = {std::max(size.width / 2, 1), std::max(size.height / 2, 1)};
    }
}

Texture::~Texture()
{
    if (Owner())
        Owner()->Unbind(*this);
}

Size Texture::LevelSize(int level) const
{
    return HasLevel(level) ? m_levels[level].size : Size{};
}

std::span<const uint8_t> Texture::Read(int level) const
{
    if (!HasLevel(level))
        return {};
    return m_levels[level].bytes;
}

std::span<uint8_t> Texture::Lock(int level)
{
    if (!HasLevel(level))
        return {};

    MarkArea(m_levels[level], Whole(LevelSize(level)));
    return m_levels[level].bytes;
}

std::vector<Color> Texture::Decode(int level) const
{
    return DecodePixels(m_format, LevelSize(level), Read(level));
}

bool Texture::Write(std::span<const Color> pixels, int level)
{
    return Write(Whole(LevelSize(level)), pixels, level);
}

bool Texture::Write(const Rect& area, std::span<const Color> pixels, int level)
{
    if (m_format != PixelFormat::A8R8G8B8 && m_format != PixelFormat::X8R8G8B8)
        return false;
    // A missing level has no size, so no area passes this test and the index below is valid.
    if (area.IsEmpty() || area.Intersection(Whole(LevelSize(level))) != area)
        return false;

    const auto columns = static_cast<size_t>(area.Width());
    if (pixels.size() < columns * area.Height())
        return false;

    Level& target = m_levels[level];
    for (int y = area.top; y < area.bottom; ++y)
    {
        std::memcpy(&target.bytes[y * Pitch(level) + area.left * sizeof(Color)],
                    &pixels[(y - area.top) * columns], columns * sizeof(Color));
    }
    MarkArea(target, area);
    return true;
}

void Texture::MarkArea(Level& level, const Rect& area)
{
    // An empty rectangle must not join the union, or its zeros would stretch the result to the top
    // left corner.
    const Rect before = level.changed.IsEmpty() ? area : level.changed;
    level.changed = {std::min(before.left, area.left), std::min(before.top, area.top),
                     std::max(before.right, area.right), std::max(before.bottom, area.bottom)};
    MarkChanged();
}

void Texture::ForgetChanges() const
{
    for (const Level& level : m_levels)
        level.changed = {};
}

}  // namespace gfx
