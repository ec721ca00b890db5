/*
 * Loads and queries a table with one bit for each combination of camera patch, camera height level
 * and target patch. Load replaces the members only after the whole file was read, and IsVisible
 * looks up the bit that GetBitIndex finds.
 */
#include "engine/world/J8TerrainPVS.h"

#include "base/Math.h"
#include "engine/world/OptionalFile.h"
#include "platform/Files.h"

bool CJ8TerrainPVS::Load(std::string_view fileName)
{
    return platform::FileExists(fileName) &&
           LoadOptionalFile(fileName, [this](ByteReader& in) { return Load(in); });
}

bool CJ8TerrainPVS::Load(ByteReader& in)
{
    if (!in.SkipIf("TERPVS"))
        return false;

    const Size patches{in.I32(), in.I32()};
    const int32_t heightLevels = in.I32();
    const int32_t levelHeight = in.I32();
    // The level height is a divisor in GetHeightLevel, so it must not be 0.
    if (patches.width < 0 || patches.height < 0 || heightLevels < 0 || levelHeight <= 0)
        return false;

    // Counted in double because the product can exceed an int. For 16 x 16 patches and 4 levels it
    // makes 256 * 256 * 4 / 8 = 32768 bytes.
    const double patchCount = static_cast<double>(patches.width) * patches.height;
    Bytes bits = in.Array<uint8_t>(ToInt<int64_t>(std::ceil(patchCount * patchCount * heightLevels / 8)));
    if (in.Failed())
        return false;

    m_patches = patches;
    m_heightLevels = heightLevels;
    m_levelHeight = levelHeight;
    m_bits = std::move(bits);
    return true;
}

int CJ8TerrainPVS::GetHeightLevel(float cameraHeight) const
{
    // With a level height of 510, which is 2 units, a camera at 5 is in level 1275 / 510 = 2.
    return ToInt(cameraHeight * 255) / m_levelHeight;
}

bool CJ8TerrainPVS::IsVisible(Point camera, int heightLevel, Point patch) const
{
    const Rect covered = Rect::At({}, m_patches);
    if (!covered.Contains(camera) || !covered.Contains(patch) || heightLevel < 0 ||
        heightLevel >= m_heightLevels)
        return true;

    const size_t bit = GetBitIndex(camera, heightLevel, patch);
    return (m_bits[bit / 8] >> bit % 8 & 1) != 0;
}

size_t CJ8TerrainPVS::GetBitIndex(Point camera, int heightLevel, Point patch) const
{
    const int64_t columns = m_patches.width;
    const int64_t rows = m_patches.height;
    // The target's x runs fastest and the height level slowest. On a 4 x 4 grid, camera (1, 2) at
    // level 0 is view 9, and patch (3, 1) is bit 151: byte 18, bit 7.
    const int64_t view = camera.x + columns * (camera.y + rows * heightLevel);
    return static_cast<size_t>(patch.x + columns * (patch.y + rows * view));
}
