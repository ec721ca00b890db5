/*
 * Turns texture files into texels in memory and hands them to the device only when the texture is
 * first asked for. Loading fills a pending buffer and records the size, format and level count
 * that describe it. The first Get then creates the device texture, copies the levels in and gives
 * the buffer up, and level locks work on the device texture from there on.
 */
#include "engine/core/J8Texture.h"

#include "base/Log.h"
#include "engine/core/Device.h"
#include "platform/Files.h"
#include "platform/Image.h"
#include "platform/gfx/Device.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace
{
bool IsValidSide(int side)
{
    return side >= 1 && side <= gfx::Texture::kMaxSide;
}

int MaxLevelCount(Size size)
{
    // One level for each halving until the longer side is 1: 256 x 64 allows 9, from 256 down to
    // 1.
    return static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(size.width, size.height))));
}

size_t BytesOfLevels(gfx::PixelFormat format, Size size, int levelCount)
{
    // A side that has reached 1 stays there while the other goes on: 4 x 1 with three levels
    // counts 4 x 1, 2 x 1 and 1 x 1.
    size_t total = 0;
    for (int level = 0; level < levelCount; ++level)
        total +=
            gfx::ImageBytes(format, {std::max(size.width >> level, 1), std::max(size.height >> level, 1)});
    return total;
}
}  // namespace

J8Texture::J8Texture()
{
    AddType(ObjectType::Texture);
}

J8Texture::~J8Texture() = default;

void J8Texture::Release()
{
    DropPixels();
    CJ8FileObject::Release();
}

void J8Texture::DropPixels()
{
    m_texture.reset();
    m_pendingTexels = Bytes();
    m_size = {};
    m_levelCount = 0;
    m_locked = false;
}

bool J8Texture::LoadFromFile(std::string_view fileName, uint32_t option)
{
    SetFileName(fileName);
    DropPixels();

    if (const std::optional<Bytes> bytes = platform::ReadFile(GetFileName()))
    {
        LoadContext file(*bytes, option);
        if (GetFileName().ends_with(".dxt") ? LoadTexture(file) : LoadPicture(*bytes))
            return true;
    }
    WriteLog("J8Texture - Failed to load texture({})", GetFileName());
    return false;
}

bool J8Texture::LoadTexture(LoadContext& file)
{
    DropPixels();
    CJ8FileObject::Load(file);
    // Braces evaluate from left to right, so the width is read before the height.
    const Size size{file.I32(), file.I32()};
    const uint32_t formatNumber = file.U32();
    const int levelCount = file.I32();

    // The cap comes before the cast, so that a number such as 256 becomes 255 and cannot wrap to a
    // small, known format.
    const auto format = static_cast<gfx::PixelFormat>(std::min<uint32_t>(formatNumber, UINT8_MAX));
    if (!IsValidSide(size.width) || !IsValidSide(size.height) || !gfx::IsKnown(format) || levelCount < 1 ||
        levelCount > MaxLevelCount(size))
    {
        file.Fail();
        return false;
    }

    const ByteSpan texels = file.Take(BytesOfLevels(format, size, levelCount));
    if (file.Failed())
        return false;

    m_pendingTexels.assign(texels.begin(), texels.end());
    m_size = size;
    m_format = format;
    m_levelCount = levelCount;
    return true;
}

bool J8Texture::LoadPicture(std::span<const uint8_t> file)
{
    const std::optional<platform::Image> image = platform::DecodeImage(file);
    if (!image)
        return false;

    // Nothing here drops an older device texture, which Get would go on returning; LoadFromFile
    // does that first.
    const auto* texels = reinterpret_cast<const uint8_t*>(image->pixels.data());
    m_pendingTexels.assign(texels, texels + image->pixels.size() * sizeof(Color));
    m_size = {image->width, image->height};
    m_format = gfx::PixelFormat::A8R8G8B8;
    m_levelCount = 1;
    return true;
}

gfx::Texture* J8Texture::CreateDeviceTexture()
{
    if (m_pendingTexels.empty() || !g_pD3DDevice)
        return nullptr;

    // The buffer is given up whether or not the device can make the texture, so a failed creation
    // is not tried again before the next load.
    const Bytes texels = std::exchange(m_pendingTexels, {});
    m_texture = g_pD3DDevice->CreateTexture(m_size, m_format, m_levelCount);
    ByteReader levels(texels);
    for (int level = 0; m_texture && level < m_texture->LevelCount(); ++level)
    {
        const std::span<uint8_t> target = m_texture->Lock(level);
        const ByteSpan source = levels.Take(target.size());
        std::copy(source.begin(), source.end(), target.begin());
    }
    return m_texture.get();
}

bool J8Texture::LockLevel(size_t& pitch, std::span<uint8_t>& bits, int level, bool readOnly)
{
    // Get may create the device texture here, so a lock also works straight after loading.
    gfx::Texture* texture = Get();
    if (!texture || m_locked || level < 0 || level >= texture->LevelCount())
        return false;

    // Only a lock for writing makes the device upload the level again.
    const ByteSpan texels = readOnly ? texture->Read(level) : texture->Lock(level);
    bits = {const_cast<uint8_t*>(texels.data()), texels.size()};
    pitch = texture->Pitch(level);
    m_locked = true;
    return true;
}
