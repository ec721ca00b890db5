#pragma once

#include "engine/core/J8Object.h"
#include "engine/core/ResourceRef.h"
#include "engine/world/J8SkyFader.h"

#include <array>
#include <optional>

class J8Texture;

namespace gfx
{
class Device;
class Texture;
}  // namespace gfx

// Two layers of cloud that drift over a flat-topped pyramid above the camera. Each shows one of six
// types of cloud.
class CJ8SkyCloud
{
public:
    static constexpr int kTypeCount = 6;

    void Init(const std::array<std::string, kTypeCount>& textureNames, ResourceSet set);

    CJ8SkyColorFader& FirstColor() { return m_first.color; }
    CJ8SkyColorFader& SecondColor() { return m_second.color; }

    // Cross-fades to two types, one at a time and always on the second layer. Ignored unless both exist.
    void ChangeTypes(int a, int b, float seconds);
    std::pair<int, int> GetTypes() const { return {m_first.type, m_second.type}; }
    // Loaded on first use; null when that fails.
    const gfx::Texture* GetTexture(int type);

    void Tick();
    void Render(gfx::Device& device);

private:
    struct Layer
    {
        int type = 0;
        CJ8SkyColorFader color{kWhite};
        Vector2 offset{};  // of the texture
    };

    struct Change
    {
        int type = 0;
        std::optional<int> nextType{};  // follows in a second change of the same length
        float length = 0;
        float remaining = 0;
        CJ8SkyColorFader oldCover{kWhite};  // its alpha is that of the type that goes
    };

    void StartChange(int type, std::optional<int> nextType, float seconds);
    void Drift();
    void TickChange();
    void DrawLayer(gfx::Device& device, int type, Color color, Vector2 offset);

    std::array<std::string, kTypeCount> m_textureNames;
    std::array<std::optional<ResourceRef<J8Texture>>, kTypeCount> m_textures;  // empty until it is tried
    ResourceSet m_resourceSet = ResourceSet::Zone;

    Layer m_first{.type = 0};
    Layer m_second{.type = 1};
    std::optional<Change> m_change;
    float m_gathered = 0;
};
