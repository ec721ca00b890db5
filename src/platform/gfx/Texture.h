#pragma once

#include "platform/gfx/PixelFormat.h"
#include "platform/gfx/Resource.h"

namespace gfx
{

// Made by Device::CreateTexture, all zero. A level that does not exist has no size and no bytes.
class Texture : public Resource
{
public:
    static constexpr int kMaxSide = 8192;
    static constexpr int kAllLevels = 0;

    ~Texture();

    PixelFormat Format() const { return m_format; }
    int Width() const { return LevelSize(0).width; }
    int Height() const { return LevelSize(0).height; }
    int LevelCount() const { return static_cast<int>(m_levels.size()); }
    Size LevelSize(int level) const;
    size_t Pitch(int level = 0) const { return RowPitch(m_format, LevelSize(level).width); }

    // A level's bytes, rows from the top and without gaps.
    std::span<const uint8_t> Read(int level = 0) const;

    // The same for writing. There is no unlocking: write before the next draw, and lock again to write again.
    std::span<uint8_t> Lock(int level = 0);

    // A level as ARGB words, whatever the format.
    std::vector<Color> Decode(int level = 0) const;

    // Replaces all or part of a level of a 32-bit texture; only that part is uploaded again. False, with
    // nothing written, for another format, an area that leaves the level, or too few pixels.
    bool Write(std::span<const Color> pixels, int level = 0);
    bool Write(const Rect& area, std::span<const Color> pixels, int level = 0);

    // The part of a level that the backend has not seen yet.
    Rect ChangedArea(int level) const { return HasLevel(level) ? m_levels[level].changed : Rect{}; }

private:
    friend class Device;

    struct Level
    {
        Size size;
        std::vector<uint8_t> bytes;
        mutable Rect changed;
    };

    Texture(Device& device, Size size, PixelFormat format, int levels);

    bool HasLevel(int level) const { return level >= 0 && level < LevelCount(); }
    void MarkArea(Level& level, const Rect& area);
    void ForgetChanges() const;

    PixelFormat m_format;
    std::vector<Level> m_levels;
};

}  // namespace gfx
