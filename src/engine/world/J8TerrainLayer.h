#pragma once

#include "base/Math.h"

#include <memory>
#include <string>
#include <vector>

class J8Texture;
class LoadContext;

namespace gfx
{
class Device;
}

// A repeating ground texture, faded by an alpha texture that spans the whole terrain.
class CJ8TerrainLayer
{
public:
    // As many as a patch's mask can name.
    static constexpr size_t kMaxCount = 32;
    static constexpr size_t kMinFileSize = 86;

    enum class Coverage : uint8_t
    {
        Clear,
        Partial,
        Solid,
    };

    void Read(LoadContext& file, int patchCount);
    // A texture that fails is logged, and the layer goes without it.
    void LoadTextures();

    // How much of what lies beneath the layer hides in each of the terrain's cells; x runs fastest.
    std::vector<Coverage> MeasureCoverage(int cellsPerSide) const;

    void SetStates(gfx::Device& device) const;

private:
    std::string m_colorName;
    std::string m_alphaName;
    Vector2 m_tiling{1, 1};
    std::shared_ptr<J8Texture> m_color;
    std::shared_ptr<J8Texture> m_alpha;
};
