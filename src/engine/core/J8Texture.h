#pragma once

#include "base/Geometry.h"
#include "engine/core/J8FileObject.h"
#include "platform/gfx/PixelFormat.h"

#include <memory>
#include <vector>

namespace gfx
{
class Texture;
}

// A picture from a ".dxt" file or from an ordinary image file (".bmp", ".tga"). Shared ones come from
// CJ8Mng<J8Texture>. Loading needs no device.
class J8Texture : public CJ8FileObject
{
public:
    J8Texture();
    ~J8Texture() override;

    void Release() override;

    // A failure, even a missing file, is only logged and leaves the object without a texture.
    bool LoadFromFile(std::string_view fileName, uint32_t option = 0) override;
    // Reads one ".dxt" record and stops behind it, so that several can stand in one file.
    bool LoadTexture(LoadContext& file);
    bool Load(LoadContext& file) override { return LoadTexture(file); }

    // The device's texture, made on first use. Null when nothing is loaded or there is no device.
    gfx::Texture* Get() { return m_texture ? m_texture.get() : CreateDeviceTexture(); }

    // Zero when nothing is loaded.
    Size GetSize() const { return m_size; }
    gfx::PixelFormat GetFormat() const { return m_format; }

    // False without a texture, for a level that it lacks, or while a level is locked.
    bool LockLevel(size_t& pitch, std::span<uint8_t>& bits, int level = 0, bool readOnly = false);
    void UnlockLevel() { m_locked = false; }

private:
    bool LoadPicture(std::span<const uint8_t> file);
    void DropPixels();
    gfx::Texture* CreateDeviceTexture();

    std::unique_ptr<gfx::Texture> m_texture;
    std::vector<uint8_t> m_pendingTexels;  // every level, back to back, until the device takes them
    Size m_size{};
    int m_levelCount = 0;
    gfx::PixelFormat m_format = gfx::PixelFormat::A8R8G8B8;
    bool m_locked = false;
};

// The device's texture behind any kind of pointer to a J8Texture; null for a null one.
template <class Pointer>
gfx::Texture* DeviceTextureOf(const Pointer& texture)
{
    return texture ? texture->Get() : nullptr;
}
